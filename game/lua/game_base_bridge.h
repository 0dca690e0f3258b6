// How the scripts change the client's ways: by switches and values in their table LuaGlobal, and by functions that they
// may define. Each is asked anew, unless its comment says otherwise; what the scripts don't say is the default.
#pragma once

#include "game/lua/lua_manager.h"

#include <cstdint>
#include <string>
#include <string_view>

class GameBaseBridge {
public:
    // What the scripts' function answers. Where there is none, or it fails, it is `otherwise`; failures are logged.
    template <class T, class... Args>
    static T Hook(std::string_view function, T otherwise, const Args&... args)
    {
        LuaCall call(function, LuaCall::Missing::Quiet);
        if (!call)
            return otherwise;
        (call.Push(args), ...);
        if (!call.Run(1))
            return otherwise;
        try {
            return lua::Read<T>(call.State(), -1);
        } catch (const ScriptError& error) {
            lua::LogWrongKind(function, error);
            return otherwise;
        }
    }

#define SCRIPT_VALUE(Type, Member, key, missing)                                                                       \
    static Type Member() { return LuaManager::Instance().GetLuaGlobal(key, missing); }
#define SCRIPT_SWITCH(name) SCRIPT_VALUE(bool, name, #name, false)

    // ---- Roles and fights
    SCRIPT_SWITCH(MonsterShowLevel)
    SCRIPT_SWITCH(ShowMonsterHpPercentage)
    SCRIPT_SWITCH(TalkBubbleUseEnter)
    SCRIPT_SWITCH(ReturnIfTriggerComboxR)
    SCRIPT_SWITCH(RushSkillFailedShake) // a rush that the server refuses is seen all the same
    SCRIPT_SWITCH(UseAllProtectItem)    // potions for several needs serve when the proper ones are used up
    SCRIPT_VALUE(int32_t, PlayerTextPosOffset, "PlayerTextPosOffset", 0)
    SCRIPT_VALUE(int64_t, GetRoleMarkImageID, "RoleMarkImageID", int64_t(0))

    // ---- Items
    SCRIPT_SWITCH(EnableCustomFilterMethods)
    SCRIPT_SWITCH(AutoUnPackItem)
    SCRIPT_VALUE(bool, GetAllowDropHeroPackageItem, "AllowDropHeroPackageItem", false)

    // ---- Windows
    SCRIPT_SWITCH(IsEnableAnnouncementShow)
    SCRIPT_SWITCH(TaskWindowUseNewLine)
    SCRIPT_SWITCH(SkillBarTranslucentWhenSkillDeleted) // else its place becomes free
    SCRIPT_SWITCH(LimitQuickBarRepeatPlacement)
    SCRIPT_SWITCH(BigMapShowBossReliveTime)
    SCRIPT_SWITCH(MobileIsShowFamilyList)
    SCRIPT_SWITCH(NcRechargeUsePaymentWnd)
    SCRIPT_SWITCH(ChatWindowUseBufferLock)
    SCRIPT_VALUE(uint32_t, CBGSellWndItemsCount, "CBGSellWndItemsCount", 5u)
    SCRIPT_VALUE(std::string, GetCBGUploadItemIconGID, "CBGUploadItemIconGID", "16 14")
    SCRIPT_VALUE(int32_t, SpeakerWindowMessageShowDuration, "SpeakerWindowMessageShowDuration", 10000) // milliseconds
    SCRIPT_VALUE(int64_t, BigMapPlayerselfPosImg, "BigMapPlayerselfPosImg", int64_t(1859900011))
    SCRIPT_VALUE(int64_t, BigMapPlayerselfTwinkingImg, "BigMapPlayerselfTwinkingImg", int64_t(0))
    static bool GetForceAcceptMainTask() { return LuaManager::Instance().GetLuaGlobal("ForceAcceptMainTask", 1) != 0; }

    // ---- Sticks and texts
    SCRIPT_SWITCH(RockerMoveCancelAutoPickup)
    SCRIPT_SWITCH(OnlyWalk)
    SCRIPT_SWITCH(ShowTwoRocker)
    SCRIPT_SWITCH(UseGamePad)
    SCRIPT_SWITCH(CorrectFontHeight)
    SCRIPT_SWITCH(CorrectFontWidth)

#undef SCRIPT_SWITCH
#undef SCRIPT_VALUE

    // The first answer holds as long as the program runs.
    static bool RockerMoveCancelAutoAttack();
    static bool IsAddChatPrefix();
    static bool MobileNpcTalkSendEvent();

    // ---- Functions. Colours are 0xaarrggbb.

    static uint32_t GetMonsterNameColorByLevel(int level);
    static int GetMonsterBubbleOffsetY(int monster) { return Hook("GetMonsterBubbleOffsetY", 0, monster); }
    static int GetNpcBubbleOffsetY(int npc) { return Hook("GetNpcBubbleOffsetY", 0, npc); }
    static int GetVIPLevelImagesCount() { return Hook("GetVIPLevelImagesCount", 0); }
    static uint32_t GetVIPLevelImages(int level)
    {
        return Hook("GetVIPLevelImages", level >= 1 && level <= 10 ? 1857010056u + uint32_t(level) : 0u, level);
    }
    static float GetVIPLevelImageScale(int level) { return Hook("GetVIPLevelImageScale", 1.f, level); }
    static int GetVIPImageXOffset(int level) { return Hook("GetVIPImageXOffset", 0, level); }
    static int GetVIPImageYOffset(int level) { return Hook("GetVIPImageYOffset", 0, level); }

    // False drops the line.
    static bool PreProcessChatRecord(int channel, int type, std::string_view text, std::string_view sender)
    {
        return Hook("PreProcessChatRecord", true, channel, type, text, sender);
    }
    struct ChatSender {
        bool isShown = true;
        std::string name; // in place of the sender's own, unless it is empty
    };
    static ChatSender CustomChatSenderName(int channel, std::string_view sender, int level, int vip, bool isOwn);

    // Of what was sold (1) or bought (2) at a stall. Empty leaves it to the game.
    static std::string GetCustomStallLog(int kind, std::string_view other, int64_t amount, std::string_view item,
                                         int64_t price, int priceType)
    {
        return Hook("GetCustomStallLog", std::string(), kind, other, amount, item, price, priceType);
    }
    static std::string PayMoneyUrlAppend() { return Hook("PayMoneyUrlAppend", std::string()); }
    static bool IsNeedUseProtectItem(uint64_t role, int item)
    {
        return Hook("IsNeedUseProtectItem", true, std::to_string(role), item);
    }
    static bool FamilyAddAllyVerify(std::string_view family) { return Hook("FamilyAddAllyVerify", false, family); }

    // ---- The sign over a player's stall

    struct StallTitle {
        struct Look {
            std::string images; // one, or several with commas between them
            std::string colour;
        } normal, highlighted, cared; // the last for stalls that the player cares about
        std::string font;
        int padding, xOffset, yOffset;
    };
    static StallTitle OnPlayerStallTitleInit();
};
