#include "game/protocol/handlers.h"

#include "game/protocol/registry.h"

#include <fmt/format.h>

#include <deque>
#include <memory>
#include <vector>

namespace protocol {
namespace {

// A message that grew beyond this isn't kept for the next one.
constexpr size_t kLargestKept = 16 << 10;

struct Entry {
    std::vector<std::shared_ptr<const std::function<void(void*)>>> handlers;
    std::vector<AnyMessage> idle; // more than one only when a handler dispatches the same message again
};

// [module][protocol]; entries never move, since handlers may add others.
std::vector<std::deque<Entry>>& All()
{
    static std::vector<std::deque<Entry>> all;
    return all;
}

} // namespace

void Handlers::Add(const Layout& layout, std::function<void(void*)> handler)
{
    auto& modules = All();
    if (modules.size() <= layout.module)
        modules.resize(layout.module + 1);
    auto& entries = modules[layout.module];
    while (entries.size() <= layout.protocol)
        entries.emplace_back();
    entries[layout.protocol].handlers.push_back(std::make_shared<const std::function<void(void*)>>(std::move(handler)));
}

bool Handlers::Dispatch(u16 module, u16 protocol, Bytes body, std::string& fault)
{
    auto& modules = All();
    Entry* const entry =
        module < modules.size() && protocol < modules[module].size() ? &modules[module][protocol] : nullptr;
    if (!entry || entry->handlers.empty()) {
        if (Registry::Find(module, protocol))
            return true;
        fault = fmt::format("there is no message {}/{}", module, protocol);
        return false;
    }

    AnyMessage message;
    if (entry->idle.empty()) {
        message = AnyMessage(*Registry::Find(module, protocol));
    } else {
        message = std::move(entry->idle.back());
        entry->idle.pop_back();
    }
    const bool isDecoded = Decode(message.GetLayout(), message.Get(), body, &fault);
    if (isDecoded)
        for (size_t i = 0; i < entry->handlers.size(); ++i) {
            const auto handler = entry->handlers[i]; // stays while it runs
            (*handler)(message.Get());
        }
    if (body.size() <= kLargestKept)
        entry->idle.push_back(std::move(message));
    return isDecoded;
}

void Handlers::Clear()
{
    for (auto& entries : All())
        for (Entry& entry : entries)
            entry.handlers.clear();
}

} // namespace protocol
