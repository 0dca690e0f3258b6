/*
 * Carries Protocol Buffers messages inside framed wrappers, one wrapper type for each server. On
 * the way out, Wrap picks the wrapper by the message's package and Pack fills it. On the way in,
 * the functions that Unwrap registers with Handlers pass number and bytes to Handle, which finds
 * the entry, parses and calls the handlers. Both ways rest on the number in the schema, and all
 * servers share one map of entries, which Add fills.
 */
#include "game/protocol/tunnel.h"

#include "game/protocol/field_meanings.h"
#include "game/protocol/handlers.h"
#include "game/protocol/tunnel_messages.h"

#include "Extend.pb.h"

#include <fmt/format.h>

#include <map>
#include <memory>
#include <stdexcept>
#include <string_view>
#include <vector>

namespace protocol {
namespace {

namespace pb = google::protobuf;

// What is known of one message number. Handlers take the base type and Tunnel::On casts it back,
// which holds because `message` is made from the descriptor the handler was added with.
struct Entry {
    const Layout* wrapper;                // of its server; what comes in another's isn't its word
    std::unique_ptr<pb::Message> message; // read again and again into the same memory
    std::vector<std::function<void(const pb::Message&)>> handlers;
    bool isInUse = false;
};

// By number. They don't repeat among the servers.
std::map<u16, Entry>& Entries()
{
    // A std::map leaves its entries in place, so a reference to one stays good while a handler
    // adds other messages.
    static std::map<u16, Entry> entries;
    return entries;
}

void Parse(pb::Message& message, Bytes data)
{
    // ParseFromArray clears the message first, so nothing of the previous one is left in the
    // reused memory. On failure the exception leaves before any handler is called.
    if (!message.ParseFromArray(data.data(), int(data.size())))
        throw std::runtime_error(fmt::format("{} can't be read", message.GetTypeName()));
    MakeNamesPlain(message);
}

// Any package but the three named ones falls to ProtobufRobotCtl.
const Layout& WrapperOf(const pb::Descriptor& message)
{
    const std::string_view package = message.file()->package();
    return package == "pb.ClientGS"   ? ProtobufClientGS::kLayout
           : package == "pb.ClientCS" ? ProtobufClientCS::kLayout
           : package == "pb.ClientDB" ? ProtobufClientDB::kLayout
                                      : ProtobufRobotCtl::kLayout;
}

void Handle(const Layout& wrapper, u16 number, Bytes data)
{
    const auto found = Entries().find(number);
    // Layouts are compared by address. A known number in another server's wrapper is dropped as
    // silently as an unknown one.
    if (found == Entries().end() || found->second.wrapper != &wrapper)
        return;
    Entry& entry = found->second;
    if (entry.isInUse) { // its handler caused the same message again
        // Parsing into the shared message would change what the outer handler is still reading.
        const std::unique_ptr<pb::Message> message(entry.message->New());
        Parse(*message, data);
        for (size_t i = 0; i < entry.handlers.size(); ++i)
            entry.handlers[i](*message);
        return;
    }
    // Parse and the handlers may throw, so a destructor resets the flag. Left set, it would make
    // each later message of this number allocate a new object.
    struct Use {
        Entry& entry;
        explicit Use(Entry& entry) : entry(entry) { entry.isInUse = true; }
        ~Use() { entry.isInUse = false; }
    } const use(entry);
    Parse(*entry.message, data);
    for (size_t i = 0; i < entry.handlers.size(); ++i)
        entry.handlers[i](*entry.message);
}

template <class Wrapper>
void Unwrap()
{
    Handlers::On<Wrapper>([](Wrapper& wrapper) { Handle(Wrapper::kLayout, wrapper.proto_id, wrapper.data); });
}

template <class Wrapper>
AnyMessage Pack(u16 number, const pb::Message& message, size_t size)
{
    AnyMessage packed(Wrapper::kLayout);
    Wrapper& wrapper = *packed.As<Wrapper>();
    wrapper.proto_id = number;
    wrapper.size = u16(size);
    wrapper.data.resize(size);
    message.SerializeToArray(wrapper.data.data(), int(size));
    return packed;
}

} // namespace

u16 Tunnel::NumberOf(const pb::Descriptor& message)
{
    // Read from the schema's MsgID option through the descriptor, so no message object is needed.
    return u16(message.options().GetExtension(::pb::Extend::MsgID));
}

AnyMessage Tunnel::Wrap(const pb::Message& message)
{
    const u16 number = NumberOf(*message.GetDescriptor());
    const size_t size = message.ByteSizeLong();
    if (number == 0 || size > 0xffff)
        return {};
    const Layout& wrapper = WrapperOf(*message.GetDescriptor());
    // The package is known only at run time, but Pack needs the wrapper as a type, so the layout's
    // address is turned back into one.
    if (&wrapper == &ProtobufClientGS::kLayout)
        return Pack<ProtobufClientGS>(number, message, size);
    if (&wrapper == &ProtobufClientCS::kLayout)
        return Pack<ProtobufClientCS>(number, message, size);
    if (&wrapper == &ProtobufClientDB::kLayout)
        return Pack<ProtobufClientDB>(number, message, size);
    return Pack<ProtobufRobotCtl>(number, message, size);
}

void Tunnel::Add(const pb::Descriptor& message, std::function<void(const pb::Message&)> handler)
{
    // An empty map means the first Add, or the first after Clear: only then are the four wrappers
    // registered with Handlers.
    if (Entries().empty()) {
        Unwrap<ProtobufClientDB>();
        Unwrap<ProtobufClientCS>();
        Unwrap<ProtobufClientGS>();
        Unwrap<ProtobufRobotCtl>();
    }
    Entry& entry = Entries()[NumberOf(message)];
    entry.wrapper = &WrapperOf(message);
    // The factory's prototype is the shared default instance, which mustn't be written to; New
    // makes one that can be. Further handlers of the same message share it.
    if (!entry.message)
        entry.message.reset(pb::MessageFactory::generated_factory()->GetPrototype(&message)->New());
    entry.handlers.push_back(std::move(handler));
}

void Tunnel::Clear()
{
    Entries().clear();
}

} // namespace protocol
