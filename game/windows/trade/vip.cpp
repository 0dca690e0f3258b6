#include "game/windows/trade/vip.h"

#include "common/text.h"
#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/framework/modules.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_image.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/gui_tip.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/lua/lua_manager.h"
#include "game/net/net_module.h"

#include <fmt/format.h>

#include <algorithm>

using namespace protocol;

namespace {

constexpr const char* kLevelDialog = "VipLevelSel";

const bool s_knowsVipWnd = GUIFormManager::Know<VipWnd>();

VipWnd* Open()
{
    return GUIFormManager::Instance().GetClass<VipWnd>();
}

std::string In(const char* name, int number)
{
    return name + std::to_string(number);
}

// Whoever has a tip says more about itself when it opens.
template <class Fill>
void SetUpTip(RDWndBase* control, const char* function, Fill fill)
{
    if (!control)
        return;
    control->SetTipFunction(function);
    control->SetOnInitTip([fill](EventDataD& data) {
        if (auto* const tip = dynamic_cast<GUITip*>(UIManager::The().GetWndHandle(int(data.lParam))))
            fill(*tip);
    });
}

} // namespace

VipWnd::VipWnd(const std::string& ID) : TradeDialog(ID)
{
    constexpr RDPoint kPlaces[m_PageSize] = {{52, 220}, {139, 219}, {228, 220}, {318, 221},
                                             {52, 356}, {140, 356}, {229, 356}, {318, 356}};
    LuaManager& scripts = LuaManager::Instance();
    m_FilterLower = scripts.GetLuaGlobal("VIPFilterLevelLower", false);
    PutInMiddle();
    for (int i = 0; i < m_PageSize; ++i) {
        RDPoint place = kPlaces[i];
        if (RDWndBase* const given = Part(In("VipAction", i))) {
            place = given->GetPosM();
            given->CloseM();
        }
        auto* const action = new VipAction(In("VipAction", i), this);
        action->SetPosM(place.x, place.y);
        action->SetVisibleM(false);
    }
    if (auto* const text = Part<RDWndRichEdit>("Desc")) {
        text->SetEditEnable(false);
        text->SetCanRevMsg(false);
        text->SetDefaultTextColor(RDColor(192, 139, 99, 255).Color());
        text->SetTextM(scripts.GetLuaGlobal(
            "VIPPanelDescription",
            "您好，这个是VIP功能！专区购买VIP等级可以享受<=需求VIP等级的所有功能，也可以单独购买单个功能！"));
    }
    OnChildUp("BtnPrev", [this] { ShowPage(m_CurPage - 1); });
    OnChildUp("BtnNext", [this] { ShowPage(m_CurPage + 1); });
    OnChildUp("BtnBuyVip", [] {
        if (RDWndBase* const open = UIManager::The().GetDeskTopM()->FindChildM(kLevelDialog))
            open->CloseM();
        else
            new VipLevelSel(kLevelDialog);
    });
    for (int level = 0; level < kLevels; ++level) {
        ShowChild(In("VIP", level), false);
        SetUpTip(Part(In("VIP", level)), "tipLayoutFunctionVipLevel", [this](GUITip& tip) {
            tip.AddParam("level", m_Level);
            tip.AddParam("time", m_RemainTime - GetPassedTime());
        });
        EnableChild(In("BtnFilter", level), false); // until the actions are known
        OnChildUp(In("BtnFilter", level), [this, level] {
            m_LevelFilter = level;
            ShowFilter();
        });
        if (RDWndBase* const image = Part(In("ImgFilter", level)))
            image->SetCanRevMsg(false);
    }
    ShowPage(0);
    AskForActions();
}

void VipWnd::UpDatedataM()
{
    if (AsksAnew())
        AskForActions();
    TradeDialog::UpDatedataM();
}

void VipWnd::AskForActions()
{
    Modules::Net()->Send(VipItemListReq());
}

const VIP_LEVEL* VipWnd::FindLevel(int level) const
{
    const auto found = m_VipLevelInfo.find(uint16_t(level));
    return found == m_VipLevelInfo.end() ? nullptr : &found->second;
}

// ---- What the server says

void VipWnd::ShowActions(const VipItemListAck& actions)
{
    enum : u8 { kForever = 1, kForATime = 2 }; // VIP_ITEM::enable
    Modules::Net()->Send(VipLevelListReq());
    for (const VIP_ITEM& item : actions.items)
        m_Items[item.id] = {item.enable == kForever || item.enable == kForATime,
                            item.enable == kForATime ? int(item.remain) : -1, item.price};
    m_Level = actions.vip_level < kLevels ? actions.vip_level : 0;
    for (int level = 0; level < kLevels; ++level)
        ShowChild(In("VIP", level), level == m_Level);
    m_RemainTime = actions.remain ? int(actions.remain) : -1;
    if (m_PassedTime < 0)
        AddTimer(GetGUIID(), 1000, [this](int) { OnSecond(); });
    m_PassedTime = 0;
    SortActions();
    m_LevelFilter = std::clamp(m_LevelFilter, 0, kLevels - 1);
    ShowFilter();
}

void VipWnd::ShowLevels(const VipLevelListAck& levels)
{
    for (const VIP_LEVEL& level : levels.levels)
        m_VipLevelInfo[level.level] = level;
}

void VipWnd::OnSecond()
{
    ++m_PassedTime;
    if (m_checkAt && m_PassedTime >= *m_checkAt)
        AskForActions();
}

// ---- The list

// Those that can be used first, each kind as the table orders it.
void VipWnd::SortActions()
{
    const VipshopDBMgr& rows = VipshopDBMgr::Instance();
    m_ItemList.clear();
    m_checkAt.reset();
    for (const auto& [id, info] : m_Items) {
        if (!rows.Get(id))
            continue;
        m_ItemList.push_back(id);
        if (info.time != -1)
            m_checkAt = std::min(m_checkAt.value_or(INT32_MAX), info.time + 1);
    }
    std::ranges::stable_sort(m_ItemList, {},
                             [&](uint16_t id) { return std::pair(!m_Items[id].active, rows.Get(id)->Index); });
}

void VipWnd::ShowFilter()
{
    constexpr int64_t kUsual = 1931800008, kChosen = 1931800009, kTooHigh = 1931800010;
    for (int level = 0; level < kLevels; ++level) {
        const bool isChosen = level == m_LevelFilter, isTooHigh = !isChosen && level > m_Level;
        EnableChild(In("BtnFilter", level), true);
        if (auto* const button = Part<RDWndButton>(In("BtnFilter", level)))
            for (const int status : {status_normal, status_mouseOn, status_down})
                button->SetTexture(status, isChosen ? kChosen : isTooHigh ? kTooHigh : kUsual);
        if (auto* const image = Part<RDWndImage>(In("ImgFilter", level)))
            image->SetGrayImage(isTooHigh);
    }
    m_ShowList.clear();
    std::ranges::copy_if(m_ItemList, std::back_inserter(m_ShowList), [&](uint16_t id) {
        const int level = VipshopDBMgr::Instance().Get(id)->Level;
        return m_LevelFilter == 0 || level == m_LevelFilter || (m_FilterLower && level != 0 && level < m_LevelFilter);
    });
    ShowPage(m_CurPage);
}

void VipWnd::ShowPage(int page)
{
    const int last = std::max(int(m_ShowList.size()) - 1, 0) / m_PageSize;
    m_CurPage = std::clamp(page, 0, last);
    EnableChild("BtnPrev", m_CurPage != 0);
    EnableChild("BtnNext", m_CurPage != last);
    SetChildText("EditPage", fmt::format("{}/{}", m_CurPage + 1, last + 1));
    for (int i = 0; i < m_PageSize; ++i) {
        const size_t index = size_t(m_CurPage * m_PageSize + i);
        auto* const action = Part<VipAction>(In("VipAction", i));
        if (!action)
            continue;
        action->SetVisibleM(index < m_ShowList.size());
        if (index < m_ShowList.size())
            action->SetActionInfo(m_ShowList[index], m_Items[m_ShowList[index]]);
    }
}

// ---- An action

VipAction::VipAction(const std::string& ID, RDWndBase* parent) : TradeDialog(ID, parent, "VipAction")
{
    SetUpTip(Part("Icon"), "tipLayoutFunctionVipAction", [this](GUITip& tip) { FillTip(tip); });
    OnChildUp("Button", [this] { Press(); });
}

void VipAction::SetActionInfo(uint16_t id, const VipWnd::INFO& info)
{
    m_ActionId = id;
    m_info = info;
    const VipshopDB* const row = VipshopDBMgr::Instance().Get(id);
    if (auto* const icon = Part<RDWndImage>("Icon")) {
        icon->SetImageID(row ? row->Icon : 0);
        icon->SetGrayImage(!info.active);
    }
    SetChildText("Button", row ? row->Name : "");
}

void VipAction::Press()
{
    if (m_info.active)
        return Modules::Net()->Send(VipItemApplyReq{m_ActionId}), void();
    const VipshopDB* const row = VipshopDBMgr::Instance().Get(m_ActionId);
    Ask(row ? common::FillText(LanguageText(446), {m_info.price, row->Name})
            : common::FillText(LanguageText(447), {m_info.price}),
        [this, id = m_ActionId, price = m_info.price] {
            if (m_ActionId == id && m_info.price == price && !m_info.active)
                Modules::Net()->Send(VipItemBuyReq{id});
        });
}

void VipAction::FillTip(GUITip& tip) const
{
    const VipshopDB* const row = VipshopDBMgr::Instance().Get(m_ActionId);
    const VipWnd* const window = Open();
    tip.AddParam("name", row ? row->Name : "未知");
    tip.AddParam("desc", row ? row->desc : "未知");
    tip.AddParam("level", row ? int(row->Level) : 0);
    tip.AddParam("active", std::string(row && m_info.active ? "已激活" : "未激活"));
    tip.AddParam("leavetime", row && window && m_info.time != -1 ? m_info.time - window->GetPassedTime() : -1);
    tip.AddParam("price", row ? row->Price : 0);
    tip.AddParam("time", row ? row->Time : 0);
}

// ---- A level

VipLevelSel::VipLevelSel(const std::string& ID) : TradeDialog(ID)
{
    PutInMiddle();
    for (int i = 0; i < kChoices; ++i) {
        OnChildUp(In("ImgLvl", i), [this, i] { Choose(i); });
        if (RDWndBase* const label = Part(In("Edit", i)))
            label->SetCanRevMsg(false);
        SetChildText(In("Edit", i), common::FillText(LanguageText(448), {i + 1}));
    }
    if (RDWndBase* const back = Part("ImgBack"))
        back->SetCanRevMsg(false);
    Choose(-1);
    OnChildUp("BtnOk", [this] { Buy(); });
}

void VipLevelSel::Choose(int index)
{
    const LuaManager& scripts = LuaManager::Instance();
    const uint32_t usual = scripts.GetLuaGlobal("VipLevelSel_NormalColor", RDColor(168, 121, 77, 255).Color()),
                   chosen = scripts.GetLuaGlobal("VipLevelSel_SelectColor", RDColor(255, 149, 1, 255).Color());
    for (int i = 0; i < kChoices; ++i) {
        // The picture of the chosen one stands behind the usual one.
        if (RDWndBase* const image = Part(In("ImgLvl", i)); image && (i == index) != (i == m_SelectIndex))
            image->SetImageID(image->GetImageID() + (i == index ? 1 : -1));
        if (RDWndBase* const label = Part(In("Edit", i)))
            label->SetTextColorM(i == index ? chosen : usual);
    }
    m_SelectIndex = index;
}

void VipLevelSel::Buy()
{
    constexpr uint32_t kDay = 86400;
    const VipWnd* const window = Open();
    const int level = m_SelectIndex + 1;
    if (m_SelectIndex < 0)
        return MessageBox::Tell(LanguageText(89));
    if (!window)
        return;
    const int own = window->GetLevel();
    if (level <= own)
        return MessageBox::Tell(own == kChoices ? LanguageText(441)
                                                : LanguageText(442) + std::to_string(own) + LanguageText(443));
    const VIP_LEVEL* const offer = window->FindLevel(level);
    if (!offer || offer->price == 0)
        return MessageBox::Tell(LanguageText(87));
    Ask(common::FillText(LanguageText(444) + LanguageText(445), {own, level, offer->price, offer->times / kDay}),
        [level, price = offer->price] {
            const VipWnd* const open = Open();
            const VIP_LEVEL* const now = open ? open->FindLevel(level) : nullptr;
            if (now && now->price == price)
                Modules::Net()->Send(VipLevelBuyReq{u16(level)});
        });
}
