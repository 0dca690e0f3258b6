#include "sample/server/attacks.h"

#include "engine/core/random.h"
#include "game/protocol/frame.h"
#include "game/protocol/registry.h"

#include <algorithm>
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

void MakeWorse(const Field& field, void* object, u64 role)
{
    u8* const at = static_cast<u8*>(object) + field.offset;
    if (field.amount != Amount::One || field.isCount)
        return;
    if (field.kind == Kind::Text && Roll(4) == 0) {
        const std::string_view text = kTexts[Roll(std::size(kTexts))];
        *reinterpret_cast<std::string*>(at) = text.size() < field.limit ? text : "#";
    } else if (field.kind == Kind::Number && field.width == 8 && field.name.ends_with("guid") && Roll(2)) {
        std::memcpy(at, &role, sizeof role);
    } else if (field.kind == Kind::Number && Roll(3) == 0) {
        const u64 value = Extreme(field.width);
        std::memcpy(at, &value, field.width);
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
    for (const Field& field : kind.fields)
        MakeWorse(field, message.Get(), role);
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
