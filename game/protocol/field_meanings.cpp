/*
 * Gives meaning to fields whose layout alone doesn't tell it: chat senders, texts sent as bytes,
 * and names chosen by players. For names, GivenNames searches a layout once and keeps a tree of
 * the places that hold them; MakePlain follows that tree through a message and passes the texts to
 * Neutralise. MakeNamesPlain does the same for protobuf messages by reflection, with no tree to
 * prepare. Both change the message in place, so they have to run before its names are used.
 */
#include "game/protocol/field_meanings.h"

#include "common/encoding.h"
#include "game/protocol/layout.h"
#include "game/util/files/gzip_utility.h"
#include "game/util/values/string_parse.h"
#include "game/util/values/utility.h"

#include <google/protobuf/message.h>

#include <algorithm>

namespace protocol {
namespace {

// Matched whole and with case, for layouts and protobuf messages alike. A plain "name" is absent
// because the two callers decide on it differently.
constexpr std::string_view kGivenNames[] = {
    "applicant_name", "buyer",          "buyer_name",  "family",       "family1",      "family2",
    "family_name",    "family_title",   "invite_name", "invitee_name", "inviter_name", "joiner",
    "kicker_name",    "kill_name",      "leader_name", "master_name",  "own_family",   "player_name",
    "requestor_name", "responsor_name", "role1_name",  "role2_name",   "role_name",    "rolename",
    "room_name",      "self_name",      "seller",      "sender",       "stall_name",   "target_name",
};

bool IsGiven(std::string_view field)
{
    return std::ranges::count(kGivenNames, field) > 0;
}

// A plain "name" may be a map's, a table's or an item's. Who has an id beside it is a person or a family.
bool IsGivenName(const Layout& layout, size_t index)
{
    const auto isGuid = [&](size_t at) {
        // For the first field, index - 1 wraps to the largest size_t, which the bounds check
        // rejects.
        return at < layout.fields.size() && layout.fields[at].name.ends_with("guid");
    };
    const std::string_view name = layout.fields[index].name;
    return IsGiven(name) || (name == "name" && (isGuid(index - 1) || isGuid(index + 1)));
}

// Codes begin with a large letter, "_" or the number of a picture, which needs its end. A "\n" would begin a line.
void Neutralise(std::string& name)
{
    // Without the cast, the bytes of Chinese characters would be negative where char is signed and
    // would count as controls.
    const auto isControl = [](char c) { return u8(c) < ' ' || c == 0x7f; };
    if (std::ranges::none_of(name, [&](char c) { return c == '#' || c == '\\' || isControl(c); }))
        return; // nearly all
    // Controls go first: one between a backslash and an "n" would otherwise hide a "\n" that its
    // removal then forms.
    std::erase_if(name, isControl);
    // Each search starts at the front again, since an erasure can join a new "\n" from the
    // characters around it.
    for (size_t at = 0; (at = name.find("\\n")) != name.npos;)
        name.erase(at, 2);
    for (size_t at = name.find('#'); at != name.npos; at = name.find('#', at + 1)) {
        const char next = at + 1 < name.size() ? name[at + 1] : '\0';
        // A digit counts only if another "#" follows somewhere: "a#5#" changes, "a#12" doesn't.
        const bool isNumber = next >= '0' && next <= '9' && name.find('#', at + 1) != name.npos;
        if (isNumber || next == '_' || (next >= 'A' && next <= 'Z'))
            name.replace(at, 1, "＃");
    }
}

} // namespace

GivenNames::GivenNames(const Layout& layout) : m_places(Find(layout)) {}

// The places point into the layout's fields, so the layout must outlive the result. Records
// without names inside are left out, which spares MakePlain the walk through them.
std::vector<GivenNames::Place> GivenNames::Find(const Layout& layout)
{
    std::vector<Place> places;
    for (size_t i = 0; i < layout.fields.size(); ++i) {
        const Field& field = layout.fields[i];
        if (field.kind == Kind::Text && IsGivenName(layout, i))
            places.push_back({&field, {}});
        else if (field.kind == Kind::Record)
            if (std::vector<Place> inner = Find(*field.record); !inner.empty())
                places.push_back({&field, std::move(inner)});
    }
    return places;
}

void GivenNames::MakePlain(const std::vector<Place>& places, void* object)
{
    for (const auto& [field, inner] : places) {
        u8* const at = static_cast<u8*>(object) + field->offset;
        // This start suits a single value or a fixed array, which lie in the object itself. A
        // counted array is asked for its own start and size.
        Array::Elements elements{at, field->amount == Amount::One ? 1 : field->fixed};
        if (field->amount == Amount::Counted)
            elements = field->array->elements(at);
        for (size_t i = 0; i < elements.size; ++i) {
            void* const element = static_cast<u8*>(elements.first) + i * field->stride;
            if (field->kind == Kind::Text)
                Neutralise(*static_cast<std::string*>(element));
            else
                MakePlain(inner, element);
        }
    }
}

void MakeNamesPlain(google::protobuf::Message& message)
{
    using google::protobuf::FieldDescriptor;
    const google::protobuf::Reflection& access = *message.GetReflection();
    for (int at = 0; at < message.GetDescriptor()->field_count(); ++at) {
        const FieldDescriptor* const field = message.GetDescriptor()->field(at);
        if (field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) {
            for (int i = 0; field->is_repeated() && i < access.FieldSize(message, field); ++i)
                MakeNamesPlain(*access.MutableRepeatedMessage(&message, field, i));
            // MutableMessage would create an absent submessage, so HasField is asked first.
            if (!field->is_repeated() && access.HasField(message, field))
                MakeNamesPlain(*access.MutableMessage(&message, field));
        } else if (field->cpp_type() == FieldDescriptor::CPPTYPE_STRING && !field->is_repeated() &&
                   (field->name() == "name" || IsGiven(field->name()))) {
            // Here a plain "name" counts even without a guid beside it.
            std::string name = access.GetString(message, field);
            Neutralise(name);
            access.SetString(&message, field, std::move(name));
        }
    }
}

ChatSender ReadSender(std::string_view descriptor)
{
    Utility::Texts parts;
    Utility::SplitStringBy(descriptor, parts, ':');
    ChatSender sender;
    // The count lets a caller tell a level of 0 that was sent from one that is merely the default.
    sender.parts = parts.size();
    if (parts.size() >= 1)
        sender.name = parts[0];
    if (parts.size() >= 3) {
        sender.level = Utility::Atoi(parts[1]);
        sender.vip = Utility::Atoi(parts[2]);
    }
    if (parts.size() >= 5) {
        sender.gender = Utility::Atoi(parts[3]);
        sender.job = Utility::Atoi(parts[4]);
    }
    return sender;
}

std::string BlockText(std::string_view block)
{
    return StringParseUtility::SbytesToStr({reinterpret_cast<const i8*>(block.data()), block.size()});
}

std::optional<std::string> PackedText(std::string_view bytes, i8 comp)
{
    // Cleaning comes after unpacking in the other branch, because packed bytes aren't text yet.
    if (comp != 1)
        return common::CleanUtf8(std::string(bytes));
    std::optional<std::string> text = GZipUtility::ZlibUncompress(bytes);
    if (text)
        text = common::CleanUtf8(std::move(*text));
    return text;
}

} // namespace protocol
