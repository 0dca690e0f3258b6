// What a cell makes of fingers, and the tips of items.
#include "game/base/now.h"
#include "game/cells/wnd_item_ctrl.h"
#include "game/data/item_tables.h"
#include "game/data/skill_tables.h"
#include "game/gui/app_delegate.h"
#include "game/gui/gui_tip.h"
#include "game/gui/gui_tuning.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/gui/window_script.h"
#include "game/lua/lua_manager.h"
#include "game/settings/basic_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/util/layer_util.h"

#include "engine/gfx/camera.h"
#include "engine/gfx/render_target.h"

#include <algorithm>
#include <cstdlib>

namespace {

constexpr const char* kPanel = "GUITipPanel";
constexpr int kTipStep = 370; // from tip to tip

const bool s_fillsSetContentSize = GUITip::SetContentSize.Fill([](RDWndBase& clip, std::function<RDSize()> size) {
    if (auto* const dialog = dynamic_cast<RDWndDialog*>(&clip))
        dialog->contentSize = std::move(size);
});

} // namespace

GUITipPanel::GUITipPanel(std::string ID, RDWndBase* parent) : RDWndDialog(std::move(ID), parent, 0, 0, 0)
{
    OpenWindowScript(*this, kPanel);
    if (parent != UIManager::The().GetCapture())
        UIManager::The().PushPopUpDialogM(*this);
}

// Its cells may show the next one at once.
void GUITipPanel::CloseM()
{
    ForEachChild([](RDWndBase& child) {
        if (const auto* const tip = dynamic_cast<GUITip*>(&child))
            if (RDWndBase* const cell = tip->m_Owner.Get())
                cell->ClearTips(child);
    });
    RDWndDialog::CloseM();
}

// Tips are as large as what their scripts put into them.
bool GUITipPanel::YieldsAt(RDPoint screen)
{
    const auto isHit = [screen](const auto& self, const RDWndBase& window) -> bool {
        bool hit = false;
        window.ForEachChild([&](RDWndBase& child) {
            const RDPoint point = child.ChangeScreenToClientM(screen.x, screen.y);
            hit |= child.GetVisibleM() && child.IsLiveM() && (child.PtInWindowM(point.x, point.y) || self(self, child));
        });
        return hit;
    };
    return !isHit(isHit, *this);
}

RDSize GUITipPanel::SizeOfTips()
{
    const RDWndBase* const desktop = UIManager::The().GetDeskTopM();
    const RDWndBase* const panel = desktop ? desktop->FindChildM(kPanel) : nullptr;
    RDSize size;
    for (const char* const ID : {"GUITipBase0", "GUITipBase1", "GUITipBase2"})
        if (const auto* const tip = panel ? panel->Part<GUITip>(ID) : nullptr) {
            size.cx = std::max(size.cx, tip->GetTipWidth());
            size.cy = std::max(size.cy, tip->GetTipHeight());
        }
    return size;
}

// ---- Fingers

bool RDWndItemCtrl::LButtonDownM(uint32_t, RDPoint point, int)
{
    m_DownPosInScreen = GetPosInScreenM(point.x, point.y);
    return false;
}

bool RDWndItemCtrl::LButtonUpM(uint32_t flags, RDPoint point, int)
{
    constexpr int kSlop = 25;
    constexpr uint32_t kSecondTap = 299, kBetweenDoubleTaps = 499;
    const RDPoint moved = GetPosInScreenM(point.x, point.y) - m_DownPosInScreen;
    if (m_DownPosInScreen.x != RD_INT_INF && (std::abs(moved.x) > kSlop || std::abs(moved.y) > kSlop))
        return false; // a scroll or a drag
    if (UIManager::The().MounseLBtnDown())
        return false;
    if (ItemOwner::Player && ItemOwner::Player->m_PackageItemOpState != 0) {
        if (ItemOwner::Player->m_PackageItemOpState == 1)
            MoveItemToHeroPackage();
        return false;
    }
    if (!m_ForceDisableTip && m_ShowTips) {
        m_RenderTip = true;
        m_TipDelayTick = Now();
    }
    const uint32_t since = Now() - std::exchange(m_LastLBtnUpTick, Now());
    if (IsDBClickUseItem() && since <= kSecondTap) {
        m_RenderTip = false;
        if (Now() - m_LastDBClickTick > kBetweenDoubleTaps) {
            m_LastDBClickTick = Now();
            RaiseEventM(mouse_lbDbClick, {this, flags, point});
        }
    }
    return false;
}

bool RDWndItemCtrl::RButtonUpM(uint32_t, RDPoint, int)
{
    if (GetItemData() && m_RButtonUse)
        DoRBtnUP();
    return false;
}

bool RDWndItemCtrl::FocusInM(uint32_t, RDPoint)
{
    m_isChanged |= !m_MouseIn;
    m_MouseIn = true;
    return false;
}

bool RDWndItemCtrl::FocusOutM(uint32_t, RDPoint)
{
    m_isChanged |= m_MouseIn;
    m_MouseIn = false;
    return false;
}

bool RDWndItemCtrl::OnActiveM(bool active)
{
    WndRef& current = UIManager::The().m_CurActiveItemCtrl;
    if (active && GetEnableM())
        current = this;
    else if (current == WndRef(this))
        current = {};
    return false;
}

// ---- Use

bool RDWndItemCtrl::IsBagItem() const
{
    const ItemGUIData* const slot = GetItemData();
    return slot && slot->Type == GUIITEM_ITEM && slot->ItemGUID != 0 && kBagSlots.Has(slot->ItemPos);
}

bool RDWndItemCtrl::MoveItemToHeroPackage()
{
    constexpr const char* kFunction = "OnGUIItemUse";
    return IsBagItem() && LuaManager::Instance().FunctionExist(kFunction) &&
           LuaManager::CallFunctionAndReturn<bool>(kFunction, std::to_string(GetItemData()->ItemGUID));
}

void RDWndItemCtrl::DoRBtnUP()
{
    if (MoveItemToHeroPackage())
        return;
    if (ItemGUIData* const slot = GetItemData(); slot && slot->HasData())
        slot->OnMouseUseItem();
}

// ---- Tips

bool RDWndItemCtrl::CheckDelayTip() const
{
    return IsDBClickUseItem() && Now() - m_TipDelayTick <= uint32_t(std::max(GuiTuning::ItemTipDelayTime, 0));
}

void RDWndItemCtrl::RenderHintM()
{
    const ItemGUIData* const slot = GetItemData();
    if (!slot)
        return RDWndImage::RenderHintM();
    const bool hasTip = slot->IsItem() ? ItemOwner::Player && ItemDBMgr::Instance().Get(uint16_t(slot->ItemID))
                                       : !SkillDBMgr::Instance().Get(uint16_t(slot->ItemID));
    if (!HasTips() && !hasTip)
        RDWndImage::RenderHintM();
}

// What the item's owner wears where the item would go.
std::vector<const ItemGUIData*> RDWndItemCtrl::ThoseToCompare() const
{
    const ItemGUIData& slot = *GetItemData();
    const ItemDB& row = *ItemDBMgr::Instance().Get(uint16_t(slot.ItemID));
    const protocol::ITEM_INFO_64* const item = GameItemData::Instance().GetItemInfoByID(slot.ItemGUID);
    const bool isHeros = item && GameItemData::IsOf(*item, ItemOwner::Hero);
    const bool isOwn = isHeros || (item && GameItemData::IsOf(*item, ItemOwner::Player));
    const bool canCompare = row.Type == item_type_equip && row.SubType != equip_juju;
    if (!m_EnableCompareTips || (slot.GetItemPos() == EQUIMENT_POS && isOwn) ||
        !(canCompare || GuiTuning::CompareFuZhouTip) ||
        !GameSettingParse::Instance().GetGameBasicSetting()->m_BasicSettingData[SHOWEQUIPCMPHINT])
        return {};
    std::vector<const ItemGUIData*> worn;
    const GUIDataManager& slots = GUIDataManager::Instance();
    for (const ItemGUIDataCL& one : (isHeros ? slots.m_HeroEquiment : slots.m_RoleEquiment).Data) {
        const ItemDB* const other = one.HasData() ? ItemDBMgr::Instance().Get(uint16_t(one.ItemID)) : nullptr;
        if (other && other->SubType == row.SubType)
            worn.push_back(&one);
    }
    return worn;
}

void RDWndItemCtrl::InitItemTip(GUITipPanel* capture)
{
    const ItemGUIData* const slot = GetItemData();
    RDWndBase* const desktop = RDGetWndDeskTop();
    if (!ItemOwner::Player || !slot || !desktop || !ItemDBMgr::Instance().Get(uint16_t(slot->ItemID)))
        return;
    std::vector<const ItemGUIData*> items{slot};
    if (!capture)
        for (const ItemGUIData* const worn : ThoseToCompare())
            items.push_back(worn);

    RDWndBase* panel = capture ? capture : desktop->FindChildM(kPanel);
    if (!panel || !panel->IsLiveM())
        panel = new GUITipPanel(kPanel, desktop);
    if (!capture)
        desktop->SetLocalZOrder(*panel, m_bTipsShowInTop ? 99 : 2);

    ClearTips();
    const int count = int(items.size()), width = int(AppDelegate::GetWinSize().x);
    const int left = (width - count * kTipStep) / 2, top = panel->GetPosM().y;
    std::vector<GUITip*> tips;
    int height = 0;
    for (int i = 0; i < count; ++i) {
        auto* const tip =
            new GUITip("GUITipBase" + std::to_string(i), panel, left + i * kTipStep, top, *items[size_t(i)], {}, this);
        tip->SetLayoutFunction("tipLayoutFunctionProp");
        tip->LayoutText();
        tip->SetDrawGrow(GuiTuning::TipsDrawGrow);
        height = std::max(height, tip->GetTipHeight());
        tips.push_back(tip);
        if (!capture)
            AddTips(*tip);
    }
    if (GuiTuning::TipCmpSameHeight)
        for (GUITip* const tip : tips)
            tip->SetTipHeight(height);
    if (GuiTuning::TipMarginX != 1) {
        const int step = kTipStep + GuiTuning::TipMarginX, all = count * step - GuiTuning::TipMarginX;
        int x = std::max(left + all > width ? width - all : left, 0);
        for (GUITip* const tip : tips) {
            tip->SetPosM(x, top);
            x += step;
        }
    }
    if (capture) {
        GUITip& tip = *tips.front();
        const RDWndBase* const back = tip.FindChildM("BackImage");
        const RDPoint corner = back ? back->GetPosM() : RDPoint();
        capture->SetPosM(0, 0);
        tip.SetPosM(-corner.x, -corner.y);
        tip.ShowCaptureContent();
        m_CaptureTip = &tip;
    }
}

void RDWndItemCtrl::UpdateTips()
{
    const RDWndBase* const desktop = RDGetWndDeskTop();
    if (const RDWndBase* const panel = HasTips() && desktop ? desktop->FindChildM(kPanel) : nullptr)
        panel->ForEachChild([this](RDWndBase& child) {
            if (auto* const tip = dynamic_cast<GUITip*>(&child); tip && tip->m_Owner == this)
                tip->LayoutText();
        });
}

// ---- A picture of the tip

void RDWndItemCtrl::SetCapture()
{
    RDCanvas* const canvas = UIManager::The().CreateCapture();
    RDWndBase* panel = canvas->FindChildM(kPanel);
    if (!panel)
        panel = new GUITipPanel(kPanel, canvas);
    panel->SetSizeM(GetDeviceWidth(), GetDeviceHeight());
    panel->SetGoLayer(int(eLayer::UIChannel3));
    if (auto* const tips = dynamic_cast<GUITipPanel*>(panel))
        InitItemTip(tips);
}

std::optional<std::string> RDWndItemCtrl::CaptureCamera()
{
    const auto* const tip = static_cast<const GUITip*>(m_CaptureTip.Get());
    const RDSize size = tip ? tip->GetTipSize() : RDSize();
    engine::Camera* const camera = UIManager::The().CreateCapture()->CameraComponent();
    if (size.cx == 0 || size.cy == 0 || !camera)
        return std::nullopt;
    if (tip->transform)
        tip->transform->Owner().SetLayerOfAll(int(eLayer::UIChannel3));
    camera->target = engine::RenderTarget::Temporary({size.cx, size.cy}, false);
    camera->target->Clear();
    camera->Render();
    std::string png = camera->target->ReadPixels().EncodePng();
    camera->target = nullptr;
    return png;
}
