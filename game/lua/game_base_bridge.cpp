#include "game/lua/game_base_bridge.h"

#include <algorithm>

namespace {

bool IsOn(std::string_view key)
{
    return LuaManager::Instance().GetLuaGlobal(key, false);
}

} // namespace

bool GameBaseBridge::RockerMoveCancelAutoAttack()
{
    static const bool isOn = IsOn("RockerMoveCancelAutoAttack");
    return isOn;
}

bool GameBaseBridge::IsAddChatPrefix()
{
    static const bool isOn = IsOn("IsAddChatPrefix");
    return isOn;
}

bool GameBaseBridge::MobileNpcTalkSendEvent()
{
    static const bool isOn = IsOn("MobileNpcTalkSendEvent");
    return isOn;
}

uint32_t GameBaseBridge::GetMonsterNameColorByLevel(int level)
{
    constexpr uint32_t kByLevel[] = {0xffffffff, 0xff00ffff, 0xff00b7d4, 0xff0086c8,
                                     0xff6d6dcd, 0xff4b4be3, 0xff0033ff, 0xff0008c5};
    const uint32_t told = Hook("GetMonsterNameColorByLevel", 0u, level);
    return told ? told : kByLevel[size_t(std::clamp(level, 0, int(std::size(kByLevel)) - 1))];
}

GameBaseBridge::ChatSender GameBaseBridge::CustomChatSenderName(int channel, std::string_view sender, int level,
                                                                int vip, bool isOwn)
{
    const auto answer = Hook("GetCustomChatSenderName", LuaTable(), std::to_string(channel), sender, level, vip, isOwn);
    ChatSender as;
    for (int i = 1; i <= answer.Length(); ++i) // the last of each kind counts
        if (answer.IsText(i))
            as.name = answer.Get<std::string>(i);
        else
            as.isShown = answer.Get<bool>(i, as.isShown);
    return as;
}

GameBaseBridge::StallTitle GameBaseBridge::OnPlayerStallTitleInit()
{
    const auto value = [](std::string_view key, auto missing) {
        return LuaManager::Instance().GetLuaGlobal(key, missing);
    };
    return {.normal = {value("NormalStallTitleImageID", "1902000049"), value("NormalStallTitleFontColor", "WHITE")},
            .highlighted = {value("HighLightStallTitleImageID", "1902000045"),
                            value("HighLightStallTitleFontColor", "WHITE")},
            .cared = {value("CareStallTitleImageID", "1902000045"), value("CareStallTitleFontColor", "WHITE")},
            .font = value("StallNameFont", "system"),
            .padding = value("StallBackImagePadding", 10),
            .xOffset = value("StallTitleImageXOffset", 0),
            .yOffset = value("StallTitleImageYOffset", 0)};
}
