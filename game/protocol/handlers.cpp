#include "game/protocol/handlers.h"

#include "game/protocol/field_meanings.h"
#include "game/protocol/registry.h"

#include <fmt/format.h>

#include <array>
#include <list>
#include <memory>
#include <utility>

namespace protocol {
namespace {

// A message that grew beyond this isn't kept for the next one.
constexpr size_t kLargestKept = 16 << 10;

struct Entry {
    explicit Entry(const Layout& layout) : message(layout), names(layout) {}

    std::list<std::function<void(void*)>> handlers; // a running one may add others
    AnyMessage message;                             // read again and again into the same memory
    const GivenNames names;
    bool isInUse = false;

    bool Handle(const AnyMessage& target, Bytes body, std::string& fault)
    {
        if (!Decode(target.GetLayout(), target.Get(), body, &fault))
            return false;
        names.MakePlain(target.Get());
        for (const auto& handler : handlers)
            handler(target.Get());
        return true;
    }
};

// By module and protocol id. Ready before any code runs, since handlers may be registered before main.
constexpr size_t kModules = 32, kProtocols = 1024;
constinit std::array<std::array<std::unique_ptr<Entry>, kProtocols>, kModules> s_entries;

Entry* Find(u16 module, u16 protocol)
{
    return module < kModules && protocol < kProtocols ? s_entries[module][protocol].get() : nullptr;
}

} // namespace

void Handlers::Add(const Layout& layout, std::function<void(void*)> handler)
{
    auto& entry = s_entries.at(layout.module).at(layout.protocol);
    if (!entry)
        entry = std::make_unique<Entry>(layout);
    entry->handlers.push_back(std::move(handler));
}

bool Handlers::Dispatch(u16 module, u16 protocol, Bytes body, std::string& fault)
{
    Entry* const entry = Find(module, protocol);
    if (!entry || entry->handlers.empty()) {
        if (Registry::Find(module, protocol))
            return true;
        fault = fmt::format("there is no message {}/{}", module, protocol);
        return false;
    }
    if (entry->isInUse) // its handler dispatches the same message again
        return entry->Handle(AnyMessage(entry->message.GetLayout()), body, fault);

    struct Use {
        Entry& entry;
        explicit Use(Entry& entry) : entry(entry) { entry.isInUse = true; }
        ~Use() { entry.isInUse = false; }
    } const use(*entry);
    const bool isHandled = entry->Handle(entry->message, body, fault);
    if (body.size() > kLargestKept)
        entry->message = AnyMessage(entry->message.GetLayout());
    return isHandled;
}

void Handlers::Call(const Layout& layout, void* message)
{
    if (Entry* const entry = Find(layout.module, layout.protocol))
        for (const auto& handler : entry->handlers)
            handler(message);
}

bool Handlers::HasAny(const Layout& layout)
{
    const Entry* const entry = Find(layout.module, layout.protocol);
    return entry && !entry->handlers.empty();
}

void Handlers::Forward(const Layout& from, const Layout& to, ConvertMessage convert)
{
    // The converted message keeps its memory for the next one; a handler that dispatches the same again gets its own.
    auto kept = std::make_shared<AnyMessage>(to);
    Add(from, [&from, &to, convert, kept](void* message) {
        if (!HasAny(to))
            return;
        AnyMessage converted = std::exchange(*kept, AnyMessage());
        if (!converted)
            converted = AnyMessage(to);
        convert(from, message, to, converted.Get());
        Call(to, converted.Get());
        *kept = std::move(converted);
    });
}

void Handlers::Clear()
{
    for (auto& entries : s_entries)
        for (const auto& entry : entries)
            if (entry)
                entry->handlers.clear();
}

} // namespace protocol
