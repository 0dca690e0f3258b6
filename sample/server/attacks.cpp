#include "sample/server/attacks.h"

#include "engine/core/random.h"
#include "game/data/item_tables.h"
#include "game/data/skill_tables.h"
#include "game/protocol/frame.h"
#include "game/protocol/registry.h"

#include <algorithm>
#include <array>
#include <cstring>

using namespace protocol;

namespace sample {
namespace {

int Roll(int below)
{
    return engine::Random::Int(0, below - 1);
}

// The ends of a number's range and what lies beside them.
u64 Extreme(u8 width)
{
    const u64 highest = ~u64(0) >> (64 - 8 * width), lowest = highest / 2 + 1; // as a number with a sign
    const u64 ends[] = {0, 1, highest, highest - 1, lowest, lowest - 1};
    return ends[Roll(std::size(ends))];
}

constexpr const char* kTexts[] = {
    "#UILINK<STR:奖励,WND:窗口打开网页,PARAM:127.0.0.1>#",
    "#IMAGE<ID=1857010011>#",
    "#POS<X:-99999,Y:99999>#",
    "#LINK<",
    "<form ><a>{0}{1}{99}%s%n",
    "99999999999999999999",
    "-2147483648",
    "../../../etc/passwd",
};

constexpr std::string_view kEnds[] = {"EnterGSAck", "EnterMapNtf", "ExitGSAck", "KickRoleNtf", "MigrateRoleDataNtf"};

// Numbers that mean something reach code that others never see: what stands in the tables, and the first of any kind.
u64 Meaningful()
{
    const auto anyOf = [](const auto& rows) {
        return rows.empty() ? 0 : u64(std::next(rows.begin(), Roll(int(rows.size())))->first);
    };
    switch (Roll(5)) {
    case 0:
        return anyOf(ItemDBMgr::Instance().Data());
    case 1:
        return anyOf(SkillDBMgr::Instance().Data());
    case 2:
        return anyOf(BuffDBMgr::Instance().Data());
    default:
        return u64(Roll(Roll(2) ? 12 : 250));
    }
}

// The player's own, or one that was told before: it comes, does something and goes. Some are 0, or his own in another
// kind.
u64 Guid(u64 role)
{
    static std::array<u64, 12> told{};
    u64& one = told[size_t(Roll(int(told.size())))];
    if (one == 0 || Roll(8) == 0)
        one = u64(Roll(9)) << 60 | (Roll(4) ? u64(Roll(6)) : role); // of all kinds
    return Roll(3) ? one : role;
}

void MakeWorse(const Field& field, u8* at, u64 role)
{
    if (field.kind == Kind::Text && Roll(4) == 0) {
        const std::string_view text = kTexts[Roll(std::size(kTexts))];
        *reinterpret_cast<std::string*>(at) = text.size() < field.limit ? text : "#";
    } else if (field.kind == Kind::Number && field.width == 8 && !field.isSigned && Roll(4)) {
        const u64 guid = Guid(role);
        std::memcpy(at, &guid, sizeof guid);
    } else if (field.kind == Kind::Number && Roll(3)) {
        const u64 value = Roll(2) ? Extreme(field.width) : Meaningful();
        std::memcpy(at, &value, field.width);
    }
}

void MakeWorse(const Layout& layout, void* object, u64 role)
{
    for (const Field& field : layout.fields) {
        u8* const at = static_cast<u8*>(object) + field.offset;
        Array::Elements elements{at, field.amount == Amount::One ? 1 : field.fixed};
        if (field.amount == Amount::Counted)
            elements = field.array->elements(at);
        for (size_t i = 0; i < elements.size && !field.isCount; ++i) {
            u8* const element = static_cast<u8*>(elements.first) + i * field.stride;
            field.record ? MakeWorse(*field.record, element, role) : MakeWorse(field, element, role);
        }
    }
}

} // namespace

std::string_view AppendRandomFrame(Buffer& out, u64 role)
{
    constexpr u16 kLogin = 1;
    static const std::vector<const Layout*> kinds = [] {
        std::vector<const Layout*> all = Registry::Messages();
        std::erase_if(all, [](const Layout* kind) { // these end the stay in the world, and with it the attack
            return kind->module == kLogin || std::ranges::count(kEnds, kind->name) > 0;
        });
        return all;
    }();
    const Layout& kind = *kinds[size_t(Roll(int(kinds.size())))];
    const AnyMessage message(kind);
    FillRandom(kind, message.Get(), engine::Random::Source());
    MakeWorse(kind, message.Get(), role);
    AppendFrame(kind, message.Get(), out);
    return kind.name;
}

std::vector<u8> Damaged(Bytes frame)
{
    std::vector<u8> damaged(frame.begin(), frame.end());
    const auto anywhere = [&] { return Roll(int(damaged.size())); };
    switch (Roll(3)) {
    case 0:
        for (int left = 1 + Roll(4); left > 0; --left)
            damaged[size_t(anywhere())] = u8(Roll(256));
        break;
    case 1:
        damaged.resize(size_t(anywhere()));
        break;
    default:
        damaged.insert(damaged.end(), frame.begin(), frame.end());
    }
    return damaged;
}

} // namespace sample
