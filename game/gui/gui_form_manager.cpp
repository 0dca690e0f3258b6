#include "game/gui/gui_form_manager.h"

#include "common/type_name.h"
#include "game/base/debug.h"
#include "game/base/not_built.h"
#include "game/gui/color_utility.h"
#include "game/gui/hud.h"
#include "game/gui/mouse_manager.h"
#include "game/gui/paged_window.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/net/net_module.h"
#include "game/protocol/ranking_messages.h"
#include "game/session/game_status.h"

#include <algorithm>
#include <memory>
#include <utility>

namespace {

// The scripts hear of these.
constexpr std::pair<std::string_view, int> kWatched[] = {
    {"GameMainInterface", LUA_EVENT_INITRESCOMPLETE},
    {"Package", LUA_EVENT_OPENPAKAGEGUI},
    {"BigMapWindow", LUA_EVENT_OPENBIGMAPGUI},
    {"SystemSet", LUA_EVENT_OPENSYSSETGUI},
    {"FriendWindow", LUA_EVENT_OPENFRIENDGUI},
    {"FamilyWnd", LUA_EVENT_OPENFAMILYGUI},
    {"VipWnd", LUA_EVENT_OPENVIPGUI},
    {"MailListWnd", LUA_EVENT_OPENMAILGUI},
    {"QuestDlg", LUA_EVENT_OPENQUESTGUI},
    {"RoleGUI", LUA_EVENT_OPENROLEGUI},
    {"Campaign", LUA_EVENT_OPENBIGCAMPAIGNGUI},
    {"WareHouse", LUA_EVENT_OPENWAREHOUSEGUI},
    {"AdvWareHouse", LUA_EVENT_OPENADVWAREHOUSEGUI},
    {"GameMall", LUA_EVENT_OPENGAMEMALLGUI},
    {"GameSettingDlg", LUA_EVENT_OPENGAMESETTINGGUI},
    {"HeroGUI", LUA_EVENT_OPENHEROGUI},
    {"HeroPackage", LUA_EVENT_OPENHEROPACKAGE},
    {"RankWnd", LUA_EVENT_OPENRANKGUI},
};

// What scripts and servers call them.
constexpr std::pair<std::string_view, std::string_view> kNamed[] = {
    {"包裹", "Package"},          {"大地图", "BigMapWindow"}, {"人物面板", "RoleGUI"},    {"任务面板", "QuestDlg"},
    {"邮件", "MailWnd"},          {"技能", "RoleGUI"},        {"系统设置", "SystemSet"},  {"仓库", "WareHouse"},
    {"高级仓库", "AdvWareHouse"}, {"商城", "GameMall"},       {"VIP", "VipWnd"},          {"排行榜", "RankWnd"},
    {"活动", "Campaign"},         {"成就", "AchieveWnd"},     {"辅助", "GameSettingDlg"},
};

// Empty for a name that nobody has.
std::string_view ClassNamed(std::string_view name)
{
    const auto found = std::ranges::find(kNamed, name, &std::pair<std::string_view, std::string_view>::first);
    return found == std::end(kNamed) ? std::string_view() : found->second;
}

// In the order in which they close.
constexpr std::string_view kOfTheScene[] = {
    "CreateRole",
    "SelectRole",
    "QuestDlg",
    "RoleGUI",
    "GameMainInterface",
    "Package",
    "BigMapWindow",
    "NpcTalk",
    "NpcShop",
    "TeamWnd",
    "WareHouse",
    "AdvWareHouse",
    "FriendWindow",
    "ChatBlockListWnd",
    "ItemExchange",
    "FamilyWnd",
    "FamilyApplierWnd",
    "FamilyNoticeEditWnd",
    "FamilyTitleWnd",
    "FamilyListWnd",
    "VipWnd",
    "RankWnd",
    "GameSettingDlg",
    "WorldMapWnd",
    "MailListWnd",
    "MailWnd",
    "MarketBuy",
    "MarketSell",
    "DelegateBuy",
    "DelegateSell",
    "GameMall",
    "GameStall",
    "DealerWnd",
    "Campaign",
    "EquimentEnhance",
    "EquimentIdentify",
    "EnhanceTransfer",
    "HorseIdentify",
    "HorseRestore",
    "EnhanceChange",
    "AchieveWnd",
    "TaskOperationDlg",
    "CampaignLeft",
    "EquimentEnhance2",
    "FixSellItemGUI",
    "HeroGUI",
    "PaymentWnd",
    "GameStallUpload",
    "AutoPathWnd",
    "RegisterAccountWnd",
    "RegisterPhoneWnd",
    "BindPhoneWnd",
    "RetakePasswordWnd",
    "PhoneLoginWnd",
    "BindPhoneWnd2",
    "NewAntiWnd",
    "AgeLimit",
    "CBGDealerWnd",
    "QuestionWnd",
};

} // namespace

int GUIFormManager::EventOf(std::string_view className)
{
    const auto found = std::ranges::find(kWatched, className, &std::pair<std::string_view, int>::first);
    return found == std::end(kWatched) ? 0 : found->second;
}

// ---- By name

std::map<std::string, GUIFormManager::Known, std::less<>>& GUIFormManager::AllKnown()
{
    static auto& all = *new std::map<std::string, Known, std::less<>>;
    return all;
}

bool GUIFormManager::AddKnown(std::type_index type, Known known)
{
    return AllKnown().insert_or_assign(common::ShortTypeName(type), known).second;
}

// None for a window that nobody has built.
const GUIFormManager::Known* GUIFormManager::FindKnown(std::string_view className)
{
    const auto found = AllKnown().find(className);
    if (found != AllKnown().end())
        return &found->second;
    NotBuilt(fmt::format("the window {}", className));
    return nullptr;
}

void GUIFormManager::ShowByName(std::string_view className) const
{
    if (const Known* window = FindKnown(className))
        window->show();
}

void GUIFormManager::CloseByName(std::string_view className) const
{
    if (const Known* window = FindKnown(className))
        window->close();
}

RDWndBase* GUIFormManager::GetByName(std::string_view className) const
{
    const Known* window = FindKnown(className);
    return window ? window->get() : nullptr;
}

RDWndBase* GUIFormManager::GetToClose(std::string_view className) const
{
    RDWndBase* const window = GetByName(className);
    return window && !window->IsSought() ? window : nullptr;
}

void GUIFormManager::ToggleByName(std::string_view className) const
{
    if (const Known* window = FindKnown(className))
        GetToClose(className) ? window->close() : window->show();
}

void GUIFormManager::ActiveItemWindow(int kind)
{
    const auto last = std::find_if(m_ItemWindowTypeList.rbegin(), m_ItemWindowTypeList.rend(),
                                   [&](const auto& window) { return window.first == kind; });
    if (last != m_ItemWindowTypeList.rend())
        std::rotate(m_ItemWindowTypeList.begin(), last.base() - 1, last.base());
}

void GUIFormManager::CloseItemWindow(int kind)
{
    std::erase_if(m_ItemWindowTypeList, [&](const auto& window) { return window.first == kind; });
}

// ---- By class

// One that closed by itself counts as none.
RDWndBase* GUIFormManager::Find(std::type_index type) const
{
    const auto found = m_pClassMap.find(type);
    RDWndBase* window = found == m_pClassMap.end() ? nullptr : found->second.Get();
    return window && window->IsLiveM() ? window : nullptr;
}

void GUIFormManager::Show(std::type_index type, const std::function<RDWndBase*(const std::string& ID)>& make)
{
    if (RDWndBase* open = Find(type)) {
        open->Relive(); // it may be closing
        // A player who asks for it again has lost sight of it: it comes on top as if it were new.
        RDWndBase* const parent = UIManager::The().IsPlayerHeard() ? open->GetParentM() : nullptr;
        if (parent && parent->DelChildFromListM(open->GetIDM()) && parent->AddChildM(open))
            parent->MoveTempChildLstToChildLst(); // at once: another finger may be on its way to it
        return;
    }
    const std::string name = common::ShortTypeName(type);
    Guarded(name + " can't be opened: ", [&] {
        const int event = EventOf(name);
        RDWndBase* window = nullptr;
        if (const RDCanvas* desktop = UIManager::The().GetDeskTopM(); event != 0 && desktop)
            window = desktop->FindChildM(name);
        if (window && window->IsLiveM() && std::type_index(typeid(*window)) == type)
            window->Relive(); // it may be closing
        else
            window = make(name);
        m_pClassMap[type] = window;
        if (event != 0)
            GameGUIDataBridge::Instance().OnGameLuaEvent(event);
    });
}

RDWndBase* GUIFormManager::Find(std::string_view className) const
{
    for (const auto& [type, window] : m_pClassMap)
        if (common::ShortTypeName(type) == className)
            return Find(type);
    return nullptr;
}

void GUIFormManager::Close(std::string_view className)
{
    RDWndBase* window = Find(className);
    if (window)
        window->CloseM();
    std::erase_if(m_pClassMap, [&](const auto& one) { return common::ShortTypeName(one.first) == className; });
}

void GUIFormManager::ShowWndByName(std::string_view name) const
{
    const bool isForbidden = name == "大地图" && GameStatus::Instance().m_ForbidShowBigMap;
    if (name == "排行榜")
        return RequestRanks();
    const std::string_view className = ClassNamed(name);
    if (className == "RoleGUI")
        PagedWindow::Show(className, name == "技能" ? RolePages::Skills : RolePages::Equipment);
    else if (!className.empty() && !isForbidden)
        ShowByName(className);
}

void GUIFormManager::RequestRanks()
{
    if (NetModule* const net = Modules::Net())
        net->Send(protocol::ToplistReq{.type = 0});
}

void GUIFormManager::CloseWndByName(std::string_view name) const
{
    if (const std::string_view className = ClassNamed(name); !className.empty())
        CloseByName(className);
}

RDWndBase* GUIFormManager::GetWndByName(std::string_view name) const
{
    if (name == "主界面")
        return Hud::Find("GameMainBar");
    if (name == "任务追踪面板")
        return Hud::Find("TaskWindow");
    const std::string_view className = ClassNamed(name);
    return className.empty() ? nullptr : GetByName(className);
}

// ---- Leaving the world

void GUIFormManager::CloseAllPopUpDialog()
{
    UIManager& windows = UIManager::The();
    while (RDWndBase* dialog = windows.GetCurPopUpDialogM()) {
        windows.PopPopUpDialogM(*dialog);
        dialog->CloseM();
    }
}

void GUIFormManager::CloseAllSenceGUI()
{
    CloseAllPopUpDialog();
    for (const std::string_view className : kOfTheScene)
        Close(className);
    RDCanvas* desktop = UIManager::The().GetDeskTopM();
    if (!desktop)
        return;
    for (const char* ID : {"GUITipPanel", "TimerGift"})
        if (RDWndBase* window = desktop->FindChildM(ID))
            window->CloseM();
    MouseManager::Instance().SetMouseGUIItem(nullptr);
    UIManager::The().CloseAllESCWindow();
    desktop->CloseAllChildMExcludeServerSelect();
}

// ---- Colours

GUIFormManager::ColorMap& GUIFormManager::GetColorMap()
{
    if (m_ColorMap.empty())
        m_ColorMap = {
            {1, ColorUtility::WORLD_FILLCOLOR},
            {2, ColorUtility::SYS_FILLCOLOR},
            {3, {255, 0, 255, 255}},
            {4, {0, 30, 255, 255}},
            {5, {10, 90, 0, 255}},
            {6, {244, 137, 205, 255}},
            {7, {255, 255, 255, 255}},
            {8, {0, 0, 132, 255}},
            {9, {115, 207, 255, 255}},
            {10, {232, 124, 45, 255}},
            {11, {0, 0, 0, 0}},
            {12, {0, 0, 0, 255}},
            {13, {21, 134, 21, 255}},
        };
    return m_ColorMap;
}

RDColor GUIFormManager::GetColor(int number)
{
    const auto found = GetColorMap().find(number);
    return found == GetColorMap().end() ? RDColor(0) : found->second;
}
