#include "game/cells/wnd_item_ctrl.h"

#include "game/base/now.h"
#include "game/data/item_tables.h"
#include "game/data/skill_tables.h"
#include "game/gui/control_factory.h"
#include "game/gui/ui_manager.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/protocol/item_messages.h"
#include "game/stores/game_item_data.h"
#include "game/stores/item_json.h"
#include "game/stores/item_util.h"
#include "game/util/values/custom_map.h"
#include "game/util/values/utility.h"

#include <utility>

namespace {

GameItemData& Store()
{
    return GameItemData::Instance();
}

// The next item that comes may be the one that a cell waits for.
const bool s_fillsShowsItem = GameItemData::ShowsItem.Fill([](RDWndBase& window, const protocol::ITEM_INFO_64& item) {
    auto* const cell = dynamic_cast<RDWndItemCtrl*>(&window);
    if (!cell || !cell->SetItemInfoByID(item.guid, item.role, item.id))
        return false;
    cell->m_bTipsShowInTop = cell->m_RenderTip = true;
    return true;
});

} // namespace

GUI_CONTROL(ItemCell){
    .layout = ENUM_UITYPE_ITEMCTRL,
    .fromLayout = [](const UIWndProperty& record, RDWndBase* parent) -> RDWndBase* {
        return new RDWndItemCtrl(record.UIID, parent, record.ImageID, 0xffffffff, record.PosX, record.PosY,
                                 record.SizeX, record.SizeY);
    },
};

RDWndItemCtrl::RDWndItemCtrl(std::string ID, RDWndBase* parent, int64_t backImage, uint32_t textColor, int x, int y,
                             int width, int height, uint32_t flags)
    : RDWndImage(std::move(ID), parent, 0, RDColor(textColor), x, y, width, height, flags)
{
    UIType = ENUM_UITYPE_ITEMCTRL;
    m_look.BackImage = backImage;
    SetFitSize(true);
    SetSizeM(width, height);
}

void RDWndItemCtrl::OnDestroy()
{
    if (RDWndBase* const tip = m_CaptureTip.Get())
        tip->CloseM();
    ClearItemInfo();
    m_IconTexture.Clear();
    m_EffectTexture.Clear();
    m_ItemTexture.Clear();
    RDWndImage::OnDestroy();
}

UIWndProperty RDWndItemCtrl::GetUIWndProperty() const
{
    UIWndProperty record = RDWndBase::GetUIWndProperty();
    record.UIType = ENUM_UITYPE_ITEMCTRL;
    record.SizeX = m_UISize.cx;
    record.SizeY = m_UISize.cy;
    record.WndParam = {m_RButtonUse, GetWndParam()};
    return record;
}

void RDWndItemCtrl::UpdataByProperty(const UIWndProperty& record)
{
    RDWndBase::UpdataByProperty(record);
    m_RButtonUse = record.WndParam[0] != 0;
}

// ---- What it shows

void RDWndItemCtrl::Bind(ItemGUIData* slot, bool wasEmpty)
{
    if (wasEmpty && slot) // nothing has moved in
        m_shown = *slot;
    m_item = SlotRef(slot);
    m_isChanged = true;
}

void RDWndItemCtrl::SetItemInfo(ItemGUIData* slot)
{
    if (slot != GetItemData()) {
        const bool wasEmpty = !GetItemData();
        ClearItemInfo();
        Bind(slot, wasEmpty);
        ClearTips();
    }
    if (slot)
        ShowRow(*slot);
}

void RDWndItemCtrl::SetItemInfoData(const ItemGUIData& slot)
{
    if (!m_own)
        return SetItemInfo(const_cast<ItemGUIData*>(&slot));
    if (&slot != m_own.get()) {
        std::unique_ptr<ItemGUIData> copy = slot.Copy();
        Bind(copy.get(), false);
        m_own = std::move(copy);
    }
    ShowRow(*m_own);
    ClearTips();
}

// The picture comes from the tables.
void RDWndItemCtrl::ShowRow(ItemGUIData& slot)
{
    SetEnableM(true);
    m_EnableSelect = true;
    const ItemDB* const item = slot.IsItem() ? ItemDBMgr::Instance().Get(uint16_t(slot.ItemID)) : nullptr;
    const SkillDB* const skill =
        slot.Type == GUIITEM_SKILL ? SkillDBMgr::Instance().Get(uint16_t(slot.ItemID)) : nullptr;
    if (slot.ItemID == 0)
        return;
    if (item)
        slot.ImageID = m_look.IconImageType != 0 ? item->TipsIcon : item->Icon;
    if (skill)
        slot.ImageID = skill->Icon;
    if (skill && skill->Type == skill_type_passive)
        m_RButtonUse = m_EnableSelect = false;
}

void RDWndItemCtrl::SetItemDataAutoManager(bool on)
{
    if (on == GetItemDataAutoManager())
        return;
    if (on)
        SetItemInfo(&OwnSlot());
    else
        ClearItemInfo();
}

ItemGUIData& RDWndItemCtrl::OwnSlot()
{
    if (!GetItemData()) {
        m_own = std::make_unique<ItemGUIData>();
        m_own->ClearData();
        Bind(m_own.get(), true);
    }
    return *GetItemData();
}

void RDWndItemCtrl::ClearItemInfo()
{
    m_item = {};
    m_own.reset();
    ForgetJson();
    m_isChanged = true;
}

void RDWndItemCtrl::ForgetJson()
{
    if (const uint64_t guid = std::exchange(m_JsonTempGUID, 0))
        Store().DelTempItem(guid);
    m_JsonString.clear();
    m_JsonGUID = 0;
}

void RDWndItemCtrl::Fill(const protocol::ITEM_INFO_64& item, const ItemDB& row)
{
    ItemGUIData& slot = OwnSlot();
    slot.ClearData();
    slot.ImageID = row.Icon;
    slot.Invalidate = true;
    slot.ItemCount = item.amount;
    slot.ItemGUID = item.guid;
    slot.ItemPos = item.site;
    slot.ItemID = item.id;
}

bool RDWndItemCtrl::SetItemJson(std::string_view json)
{
    protocol::ITEM_INFO_64 item;
    if (!GameItemJson::Json2Item(item, json) || item.guid == 0)
        return false;
    const ItemDB* const row = ItemDBMgr::Instance().Get(item.id);
    if (!row)
        return false;
    const std::string text(json); // it may be the cell's own
    if (m_JsonTempGUID != item.guid)
        ForgetJson();
    Fill(item, *row);
    m_JsonString = text;
    m_JsonGUID = item.guid;
    if (!Store().GetItemInfoByID(item.guid)) {
        m_JsonTempGUID = item.guid;
        Store().AddTempItem(std::move(item));
    }
    return true;
}

bool RDWndItemCtrl::SetItemInfoByID(uint64_t guid, uint64_t ownerGuid, int itemId)
{
    constexpr uint32_t kPause = 500;
    if (const protocol::ITEM_INFO_64* const item = Store().GetItemInfoByID(guid)) {
        const ItemDB* const row = ItemDBMgr::Instance().Get(item->id);
        if (!row)
            return false;
        if (guid != m_JsonGUID)
            ForgetJson();
        Fill(*item, *row);
        return true;
    }
    if (ownerGuid != 0) {
        if (ItemOwner::Player && (!m_hasAsked || Now() - m_LastSendItemReqTick > kPause)) {
            protocol::ItemTip request;
            request.owner_guid = ownerGuid;
            request.item_guid = guid;
            ItemOwner::Player->SendPkg(request);
            m_LastSendItemReqTick = Now();
            m_hasAsked = true;
        }
        return false;
    }
    const ItemDB* const row = ItemDBMgr::Instance().Get(uint16_t(itemId));
    if (!row)
        return false;
    ForgetJson();
    ItemGUIData& slot = OwnSlot();
    slot.ClearData();
    slot.ImageID = row->Icon;
    slot.Invalidate = true;
    slot.ItemID = itemId;
    return true;
}

// A text's item belongs to nobody: the store may forget it while the cell still shows it.
void RDWndItemCtrl::KeepJsonItem()
{
    if (m_JsonGUID != 0 && !Store().GetItemInfoByID(m_JsonGUID)) {
        m_JsonTempGUID = 0;
        SetItemJson(std::string(m_JsonString));
    }
}

void RDWndItemCtrl::TellOfMoves()
{
    const ItemGUIData* const slot = GetItemData();
    if (!slot ||
        (slot->ImageID == m_shown.ImageID && slot->ItemID == m_shown.ItemID && slot->ItemGUID == m_shown.ItemGUID))
        return;
    m_shown.ImageID = slot->ImageID;
    m_shown.ItemID = slot->ItemID;
    const uint64_t left = std::exchange(m_shown.ItemGUID, slot->ItemGUID);
    m_isChanged = true;
    if (slot->ItemID == 0)
        ClearTips();
    const bool hasCome = slot->ImageID != 0;
    const uint32_t handle = slot->Handle;
    GameGUIDataBridge::Instance().OnGameLuaEvent(hasCome ? LUA_EVENT_ITEMCTRLIN : LUA_EVENT_ITEMCTRLOUT, GetGUIID(),
                                                 slot->ItemID, hasCome ? slot->ItemGUID : left);
    RaiseEventM(hasCome ? Item_MoveIn : Item_MoveOut, {this, handle, {}});
}

// ---- States

void RDWndItemCtrl::SetSelect(bool on)
{
    m_isChanged |= on != m_bSelect;
    m_bSelect = on;
}

void RDWndItemCtrl::SetPareparedState(bool on)
{
    m_isChanged |= on != m_PareparedState;
    m_PareparedState = on;
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_SKILLRELEASING, GetGUIID(), on);
}

void RDWndItemCtrl::UpdateRefineAnimate()
{
    const ItemGUIData* const slot = GetItemData();
    const protocol::ITEM_INFO_64* const item = slot ? Store().GetItemInfoByID(slot->ItemGUID) : nullptr;
    int64_t image = 0;
    if (item) {
        CustomMap custom;
        custom.Deserialize(item->custom);
        image = custom.GetInt(slot->GetItemPos() == EQUIMENT_POS ? "_ee_" : "_be_");
        const int level = ItemUtil::GetItemExt(item).RefineLevel;
        if (image == 0 && level > 0) {
            const size_t step = level <= 5 ? 0 : level <= 10 ? 1 : 2;
            Utility::Texts images;
            Utility::SplitStringBy(LuaManager::Instance().GetLuaGlobal("RefineImage", ""), images, ',');
            image = images.size() == 3 ? Utility::Atoll(images[step]) : 1096000100 + int64_t(step) * 100;
        }
    }
    SetLook(&Look::EffectImage, image);
    SetLook(&Look::EffectScale, LuaManager::Instance().GetLuaGlobal("RegineImageScale", 0.65f));
}
