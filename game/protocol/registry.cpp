/*
 * Keeps pointers to the layouts that the message tables enter before main, and finds them by name
 * or by module and protocol id. Records are entered by name only, so the lookup by number and the
 * list of messages leave them out. The layouts are not copied, so they and their names must live
 * as long as the program.
 */
#include "game/protocol/registry.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <unordered_map>

namespace protocol {
namespace {

struct Entries {
    std::vector<std::vector<const Layout*>> byNumber; // [module][protocol]
    std::unordered_map<std::string_view, const Layout*> byName;
};

Entries& All()
{
    // Made on first use, because tables in other source files call Enter during their static
    // initialization, whose order across files is not fixed.
    static Entries entries;
    return entries;
}

[[noreturn]] void Clash(const Layout& layout)
{
    std::fprintf(stderr, "message %.*s (%u/%u) is declared twice, or its number is taken\n", int(layout.name.size()),
                 layout.name.data(), layout.module, layout.protocol);
    std::abort();
}

} // namespace

const Layout* Registry::Find(u16 module, u16 protocol)
{
    const auto& modules = All().byNumber;
    // Numbers beyond the table and gaps inside it both give null.
    return module < modules.size() && protocol < modules[module].size() ? modules[module][protocol] : nullptr;
}

const Layout* Registry::Find(std::string_view name)
{
    const auto found = All().byName.find(name);
    return found == All().byName.end() ? nullptr : found->second;
}

std::vector<const Layout*> Registry::Messages()
{
    std::vector<const Layout*> messages;
    // Gaps between the numbers are null pointers, which the filter drops.
    for (const auto& protocols : All().byNumber)
        std::copy_if(protocols.begin(), protocols.end(), std::back_inserter(messages),
                     [](const Layout* layout) { return layout; });
    return messages;
}

bool Registry::Enter(const Layout& layout)
{
    // The name is claimed first, for records too, so a record and a message cannot share one.
    if (!All().byName.emplace(layout.name, &layout).second)
        Clash(layout);
    if (!layout.isMessage)
        return true;
    // The tables grow to fit: message 3/27 needs at least 4 modules and 28 places in the last, and
    // new places start as null, which means free.
    auto& modules = All().byNumber;
    if (modules.size() <= layout.module)
        modules.resize(layout.module + 1);
    auto& protocols = modules[layout.module];
    if (protocols.size() <= layout.protocol)
        protocols.resize(layout.protocol + 1);
    if (protocols[layout.protocol])
        Clash(layout);
    protocols[layout.protocol] = &layout;
    return true;
}

} // namespace protocol
