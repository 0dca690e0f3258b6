#include "sample/server/guard.h"

#include "common/digest.h"
#include "engine/core/random.h"
#include "game/net/picture_question.h"
#include "game/protocol/chat_messages.h"
#include "game/protocol/error_codes.h"
#include "game/protocol/item_messages.h"
#include "game/protocol/market_messages.h"
#include "game/protocol/script_messages.h"
#include "game/protocol/session_messages.h"
#include "game/protocol/shop_messages.h"
#include "game/protocol/trade_messages.h"
#include "game/protocol/treasure_house_messages.h"
#include "game/util/values/custom_map.h"
#include "sample/server/feature.h"
#include "sample/server/players.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>

#include "game/protocol/tables.h" // behind all others

namespace protocol {
RECORD(SampleLock, (str<64>, password)) // a digest of the client's digest
}

namespace sample {
namespace {

using namespace protocol;

struct Opened {
    bool isOpen = false; // since the login
};

struct Lanterns {
    u16 seed = 0;
    std::array<int, 2> burning{};
    bool isAsked = false;
};

std::string TextOf(const std::vector<PARAM_INFO>& values, size_t index)
{
    if (index >= values.size() || values[index].value.size() < 2)
        return {};
    return {values[index].value.begin() + 2, values[index].value.end()};
}

std::string Kept(const std::string& digest)
{
    return common::Md5Hex("lantern:" + digest);
}

void TellOpen(Client& client)
{
    CustomMap values;
    values.SetInt("set_lock_pwd", client.Get<Opened>().isOpen);
    ObjCustomNtf ntf;
    ntf.obj_guid = client.session->role;
    values.Serialize(ntf.info);
    client.Send(ntf);
}

// A paper lantern; a burning one is filled with light.
void Draw(PictureQuestion::Picture& picture, int cell, bool burns)
{
    constexpr int kSide = PictureQuestion::kSide;
    const float lean = float(engine::Random::Int(-8, 8)) / 60, size = float(engine::Random::Int(17, 22));
    const auto set = [&](int x, int y) {
        const int bit = cell * kSide * kSide + y * kSide + x;
        picture[size_t(bit / 8)] |= u8(0x80 >> bit % 8);
    };
    for (int y = 0; y < kSide; ++y)
        for (int x = 0; x < kSide; ++x) {
            const float dy = float(y) - 32, dx = float(x) - 32 - lean * dy;
            const float away = std::hypot(dx / size, dy / (size * 1.15f));
            const bool isFrame = away < 1 && away > 0.86f;
            const bool isRib = away < 1 && std::abs(std::fmod(dy + 64, 10.f)) < 1.3f;
            const bool isString = std::abs(dx) < 1 && dy < -size && dy > -size * 1.15f - 8;
            const bool isFlame = burns && std::hypot(dx / 6, (dy - 2) / 11) < 1;
            if (isFrame || isRib != isFlame || isString)
                set(x, y);
        }
}

void OnPicks(Client& client, const CaptchaAck& answer)
{
    constexpr u8 kAnother = 255;
    Lanterns& lanterns = client.Get<Lanterns>();
    if (!lanterns.isAsked)
        return;
    if (answer.check1 == kAnother && answer.check2 == kAnother)
        return Guard::Ask(client);
    bool isRight = answer.value1.size() == 17;
    std::array<int, 2> picks{answer.check1, answer.check2};
    for (size_t i = 0; isRight && i < picks.size(); ++i) {
        i32 point[2];
        std::memcpy(point, answer.value1.data() + 1 + i * sizeof point, sizeof point);
        const i32 offset = PictureQuestion::OffsetOf(lanterns.seed);
        isRight = (point[1] - offset) / PictureQuestion::kSide * PictureQuestion::kColumns +
                      (point[0] - offset) / PictureQuestion::kSide ==
                  picks[i];
    }
    if (picks[0] > picks[1])
        std::swap(picks[0], picks[1]);
    RelationChatNtf line;
    line.type = 1;
    line.chat_message.role_name = "巡夜人:30:0:1:1";
    if (isRight && picks == lanterns.burning) {
        lanterns.isAsked = false;
        line.chat_message.message = "有人在，放心了。";
    } else {
        line.chat_message.message = "再看看，哪两盏灯亮着？";
        Guard::Ask(client);
    }
    client.Send(line);
}

// Whoever comes again is locked.
void OnLeaves(Client& client)
{
    client.Get<Opened>() = {};
}

const Enter s_guard{{.inWorld = {On(OnPicks)}, .forbids = Guard::Forbids, .leaves = OnLeaves}};

} // namespace

void Guard::Ask(Client& client)
{
    Lanterns& lanterns = client.Get<Lanterns>();
    lanterns.isAsked = true;
    lanterns.seed = u16(engine::Random::Int(1, 65535));
    const int first = engine::Random::Int(0, 6);
    lanterns.burning = {first, engine::Random::Int(first + 1, 7)};
    PictureQuestion::Picture picture{};
    for (int cell = 0; cell < PictureQuestion::kCells; ++cell)
        Draw(picture, cell, cell == lanterns.burning[0] || cell == lanterns.burning[1]);
    const std::string data = PictureQuestion::Pack(lanterns.seed, picture);
    CaptchaReq question;
    question.seed = lanterns.seed;
    question.timeout = 60;
    question.value.assign(data.begin(), data.end());
    client.Send(question);
}

bool Guard::Forbids(Client& client, const Layout& request)
{
    static const Layout* const s_locked[] = {
        &ItemDrop::kLayout,        &TradeNpcSell::kLayout,  &TradeP2PArrange::kLayout,
        &TradeP2PGold::kLayout,    &TradeStall::kLayout,    &TradeStallSell::kLayout,
        &DelegateSellCmd::kLayout, &MarketSellCmd::kLayout, &CangBaoGeSellItemReq3::kLayout,
    };
    if (client.Get<Opened>().isOpen || client.OfRole<SampleLock>().password.empty() ||
        !std::ranges::count(s_locked, &request))
        return false;
    client.Refuse(ERR_LOCKSWITCH);
    return true;
}

CUSTOM_INFO Guard::Marks(Client& client)
{
    CustomMap values;
    if (!client.OfRole<SampleLock>().password.empty())
        values.SetStr("_lock_pwd", "1");
    values.SetInt("set_lock_pwd", client.Get<Opened>().isOpen);
    CUSTOM_INFO marks;
    values.Serialize(marks);
    return marks;
}

std::optional<std::string> Guard::Answer(Client& client, const std::string& script,
                                         const std::vector<PARAM_INFO>& values)
{
    if (!client.IsInWorld()) // what is opened without a role would still be open for the one that comes
        return std::nullopt;
    SampleLock& lock = client.OfRole<SampleLock>();
    const std::string given = Kept(TextOf(values, 0));
    const auto refuse = [&client](const std::string& why) { // the form only waits for another try
        Players::Tell(client, why);
        return why;
    };
    if (script == "设置密码") {
        if (!lock.password.empty())
            return refuse("已经有密码了。");
        lock.password = given;
        client.Get<Opened>().isOpen = true;
    } else if (script == "修改密码" || script == "取消密码保护" || script == "解锁") {
        if (lock.password != given)
            return refuse("密码不对。");
        if (script == "修改密码")
            lock.password = Kept(TextOf(values, 1));
        else if (script == "取消密码保护")
            lock.password.clear();
        client.Get<Opened>().isOpen = true;
    } else {
        return std::nullopt;
    }
    TellOpen(client);
    return "";
}

} // namespace sample
