// The session: who is logged in through what, how far the client is on its way into the game, and the switches that the
// game server hands down. Most parts read or write a few of these. Main thread only.
#pragma once

#include "game/base/door.h"
#include "game/base/owner.h"

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

enum LAUNCHER_TYPE : int {
    LAUNCHER_TYPE_NORMAL,
    LAUNCHER_TYPE_FERN,
    LAUNCHER_TYPE_MV,
    LAUNCHER_TYPE_KWZ,
    LAUNCHER_TYPE_KWZ_JVQ,
    LAUNCHER_TYPE_CLOUD
};

// What the servers tell after each login.
struct StatusOfAccount {
    int m_DisableRunHP = 0; // a role runs only with at least so much health
    bool m_GeWeiCiShaEnable = false;
    bool m_ClassicalNPCTalk = true;
    bool m_EnableUseRemoteWarehouse = false;
    bool m_DisallowRemoteAutoPick = false;
    bool m_UseCryptedForm = false;
    uint32_t m_NPCTalkDistance = 9; // in tiles
    bool m_UseServerBillIn = false;
    bool m_UseSmartCiSha = false;
    int m_CangbaogeStatus = 0;
    int m_UseSpellNtf2 = 0;
    bool m_UseSmartChase = false;
    bool m_DisableClientFollow = false;
    bool m_CanRunWhenOverWeight = false;
    bool m_EnableUseCountUnlimited = false;
    bool m_ToggleAutoBattleLogic = false;
    bool m_CloudClientContinueFight = false;
    uint64_t m_ServerVersion = 0;

    std::array<uint8_t, 32> m_SubmitFormCheckBuff{}; // that the next form must answer
    int m_SubFormCount = 0;
    std::string m_UnionID;
    bool m_IsBindPhone = false;
    bool m_AppStorePaySence = false;
};

struct StatusOfRole {
    bool m_IsRefreshData = false; // after a login in the middle of the game
    bool m_ShowTeamMemberWindow = true;
    bool m_ShowAllItemName = false;
    bool m_PickUpAllItem = false;
    bool m_NoPickUpWhenMonstersAround = false;
    int m_CustomMonsterDistance = 0; // for that test
    int m_MobilePracticeSkillID = 0;
    bool m_AutoPopCampaign = false;
    bool m_PopCampaignSecondPage = false;
    bool m_MAPLinkAutoAtk = false;
    int m_DefendPasswordState = 0; // of the security lock
    int m_DefendLockState = 0;
};

struct StatusOfMap {
    int64_t m_LittleMapID = 0;
    bool m_ForbidShowBigMap = false;
};

class GameStatus : public Singleton<GameStatus>,
                   public Owned<Owner::Account, StatusOfAccount>,
                   public Owned<Owner::Role, StatusOfRole>,
                   public Owned<Owner::Map, StatusOfMap> {
public:
    // --- Launcher, account and login ---
    LAUNCHER_TYPE m_LauncherType = LAUNCHER_TYPE_NORMAL;
    std::string m_OemPlatform;
    std::string m_PlatformName; // "webrj" marks the web launcher
    std::string m_PCOemPlatform;
    std::string m_Package = "com.trova.veltor";
    std::string m_UserNameStr;   // handed over by the launcher, for the login with a token
    std::string m_UserTockenStr; // secret: never logged
    std::string m_LoginUserName; // logs in
    std::string m_CurUserName;   // typed or chosen
    std::string m_NickName;
    std::string m_CharName; // the role to enter with at once
    std::string m_CurServerName;
    std::string m_LoginUrl;
    std::string m_TraceId; // of the launcher's start
    std::string m_KwzGameUpdateWndName;
    std::string m_RjPoint; // promoter point
    bool autoLogin = false;
    bool firstTimeToLaunchGame = false; // until a login window has used it
    uint32_t m_CurLoginUserID = 0;
    uint32_t m_UserID = 0;
    std::vector<uint8_t> m_LoginMD5Buff; // digest of account and password
    int m_LoginAdditionInfoStatus = 0;
    int m_UnHandleLoginReqCount = 0; // login requests without an answer yet; no new one while there are any
    bool m_IsPhoneLogin = false;
    bool m_TryReConnectGate = true;
    int m_JumpServerStatus = 0;
    bool ServerSelectAutoReconnect = false;
    bool SelectRoleAuotReconnect = false;
    bool m_ConfirmPK = false;

    // --- Progress into the game ---
    bool m_IsEnterGame = false;
    bool m_HasEnterGS = false;    // the game server was entered: leaving is an exit, no mere logout
    bool m_IsQuitingGame = false; // no reconnection meanwhile
    bool m_IsSendExitGame = true; // tell the servers when leaving
    bool m_ShowSelectRole = false;
    bool m_WaitEnterGame = false;
    bool m_WaitPlayerSelfAppear = false;
    bool m_IsEnterMap = false;
    bool m_NetInitEnd = false;
    uint32_t m_WaitQuiteToGameTick = 0;
    int m_SelectRoleIdx = 0;
    uint64_t m_PlayerSelfID = 0;  // the role that plays; 0 until it is in the world
    std::string m_PlayerSelfName; // of the role that was chosen last

    // Stores the switch that the game server knows by this name; false for an unknown name.
    bool SetSwitch(std::string_view name, int64_t value);

    // --- Display and control ---
    float m_SenceScale = 1;
    int m_DefaultScreenSizeIndex = 0;
    bool m_ShowDarkMask = true;
    int m_ShowDarkMaskIgnoreDB = -1; // -1: as the map's table says
    int m_ShowPlayerHP = -1;         // -1: the default
    float m_RushActionRate = 1;
    bool m_IsHeroHeadShow = true;
    bool m_PressWalk = false;
    bool m_PressRun = false;
    bool m_NewOcclude = false;
    bool m_LittleMapLockAspect = false;
    bool m_IsEditHotKey = false;
    bool m_EnableDebugCloud = false;
    bool m_ShowPayWebView = false;
    std::string m_AuthorText;
    std::map<int, std::vector<int>> m_SkillLockList;
    int m_XuanRenSndID = 0; // sounds of the screens before the game
    int m_TitleSndID = 0;
    int m_SelRoleImageSndID = 0;

    // The nearest of the scales that the scene knows: 1, 1.25, 1.5, 2.
    void SetSceneScale(float scale);
    bool CanOpenUrlWhenExit() const { return m_LauncherType == LAUNCHER_TYPE_NORMAL; }
    bool IsKwz() const
    {
        return m_LauncherType == LAUNCHER_TYPE_MV || m_LauncherType == LAUNCHER_TYPE_KWZ ||
               m_LauncherType == LAUNCHER_TYPE_KWZ_JVQ;
    }
    // Payment pages learn from their address which package the user has and, enciphered, who he is. Only the hosts of
    // the server list's payment and complaint pages and of the built-in payment pages are told.
    void UrlAddSubPackageID(std::string& url) const;
    void AddParamToPayUrl(std::string& url) const;
    static std::string EncryptPayParam(std::string_view text);
    std::string m_DefPayUrls; // the built-in payment pages; the room of the web addresses fills it in

    // The server that the client is connected to; empty and "0" without one.
    static inline Door<std::string()> m_ConnectIP{"the address of the connected server"};
    static inline Door<std::string()> m_ConnectPort{"the port of the connected server"};

    // Tells the login server through which launcher and package the user came. Before each login request.
    static inline Door<void()> SendClientAdditionalInfo{"telling the servers where the user came from"};

    // "1,10,11|2,20": groups by their first number. An empty text changes nothing.
    void SetSkillLockList(std::string_view text);
};
extern template class Singleton<GameStatus>;
