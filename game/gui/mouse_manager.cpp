#include "game/gui/mouse_manager.h"

#include "common/file.h"
#include "game/base/debug.h"
#include "game/base/not_built.h"
#include "game/base/timer_manager.h"
#include "game/gui/convert_image_id.h"
#include "game/gui/top_layer.h"
#include "game/gui/ui_manager.h"
#include "game/index/resource_index.h"
#include "game/util/files/path_utility.h"
#include "game/util/values/utility.h"

#include <algorithm>
#include <utility>

namespace {

constexpr std::array<std::string_view, MOUSESTATUS_MAX> kCursorImages = [] {
    std::array<std::string_view, MOUSESTATUS_MAX> names;
    names[MOUSESTATUS_NORMAL] = names[MOUSESTATUS_DROPGOLD] = "normal";
    names[MOUSESTATUS_NORMAL_DOWN] = names[MOUSESTATUS_DROPGOLD_DOWN] = "normal_down";
    names[MOUSESTATUS_NORMAL_RANDOM] = "normal_random";
    names[MOUSESTATUS_ATTACK] = "attack";
    names[MOUSESTATUS_ATTACK_DOWN] = "attack_down";
    names[MOUSESTATUS_CATCHHORSE] = "catchhorse";
    names[MOUSESTATUS_CATCHHORSE_DOWN] = "catchhorse_down";
    names[MOUSESTATUS_DIALOG] = "dialog1,dialog2,dialog3,dialog4";
    names[MOUSESTATUS_DIALOG_DOWN] = "dialog_down1,dialog_down2,dialog_down3,dialog_down4";
    names[MOUSESTATUS_ENCHANT] = "enchant";
    names[MOUSESTATUS_ENCHANT_DOWN] = "enchant_down";
    names[MOUSESTATUS_MINE] = "mine";
    names[MOUSESTATUS_MINE_DOWN] = "mine_down";
    names[MOUSESTATUS_PICKUP] = "pickup";
    names[MOUSESTATUS_PICKUP_DOWN] = "pickup_down";
    names[MOUSESTATUS_REPAIR] = "repair";
    names[MOUSESTATUS_REPAIR_DOWN] = names[MOUSESTATUS_REPAIR_SELECT_DOWN_DUMMY] = "repair_down";
    names[MOUSESTATUS_REPAIR_SELECT] = "repair_select";
    names[MOUSESTATUS_SEARCH] = "search";
    names[MOUSESTATUS_SEARCH_DOWN] = "search_down";
    names[MOUSESTATUS_SPLIT] = "split";
    names[MOUSESTATUS_SPLIT_DOWN] = "split_down";
    names[MOUSESTATUS_TRADE] = "trade";
    names[MOUSESTATUS_TRADE_DOWN] = "trade_down";
    names[MOUSESTATUS_ENHANCE] =
        "enhance1,enhance2,enhance3,enhance4,enhance5,enhance6,enhance7,enhance8,enhance9,enhance10";
    names[MOUSESTATUS_ENHANCE_DOWN] =
        "enhance_down1,enhance_down2,enhance_down3,enhance_down4,enhance_down5,enhance_down6,enhance_down7,"
        "enhance_down8,enhance_down9,enhance_down10";
    return names;
}();

} // namespace

// ---- Looks

eMouseStatusType MouseStatusDefine::GetMouseUpStatusTypeFromAnyType(eMouseStatusType type)
{
    if (type < MOUSESTATUS_NORMAL_END)
        return std::min(type, MOUSESTATUS_NORMAL);
    return eMouseStatusType(type % 2 ? type : type - 1);
}

eMouseStatusType MouseStatusDefine::GetMouseDownStatusTypeFromAnyType(eMouseStatusType type)
{
    if (type < MOUSESTATUS_NORMAL_END)
        return type == MOUSESTATUS_INVALID ? type : MOUSESTATUS_NORMAL_DOWN;
    return eMouseStatusType(type % 2 ? type + 1 : type);
}

bool MouseManager::SetMouseStatus(int type)
{
    if (type < 0 || type >= MOUSESTATUS_MAX)
        return false;
    m_isNewCursor |= type != m_CurMouseStatus;
    m_CurMouseStatus = eMouseStatusType(type);
    return true;
}

bool MouseManager::InitMouseCursorList()
{
    if (std::exchange(m_IsMouseCursorInited, true))
        return false;
    for (size_t type = 0; type < kCursorImages.size(); ++type) {
        Utility::Texts names;
        Utility::SplitStringBy(kCursorImages[type], names, ',');
        for (const std::string& name : names) {
            const std::optional<std::string> bytes =
                common::ReadFile(PathUtility::GetStreamAssetPath("Cursor/" + name + ".png"));
            std::string error;
            if (std::optional<engine::Picture> picture = bytes ? engine::Picture::Decode(*bytes, error) : std::nullopt)
                m_hCursor[type].push_back(std::move(*picture));
            else if (bytes)
                CDebug::LogError("Cursor/{}.png: {}", name, error);
        }
    }
    return true;
}

void MouseManager::ClearMouseStatue()
{
    if (m_CurMouseStatus == MOUSESTATUS_SPLIT)
        SetMouseStatus(MOUSESTATUS_NORMAL);
}

bool MouseManager::OnMouseMove(glm::vec2 point, bool isRockTouch)
{
    m_MousePos = point;
    if (!isRockTouch)
        m_MouseScenePos = point;
    return false;
}

// ---- The dragged item

void MouseManager::SetMouseGUIItem(const ItemGUIData* item)
{
    if (!item)
        return m_MouseGUIItemData.ClearData();
    if (Items && item->ItemID != 0)
        Items->PlayItemSound(item->ItemID, true);
    m_MouseGUIItemData.Copy(*item);
    m_LBtnDownTick = TimerManager::Instance().g_curTime;
    m_ClickItemPos = {int(m_MousePos.x), int(m_MousePos.y)};
}

void MouseManager::PutMouseGUIItem(const ItemGUIData* item)
{
    const int itemID = item ? item->ItemID : 0; // it may be the held one
    m_MouseGUIItemData.ClearData();
    if (Items && (itemID & 0xffff) != 0)
        Items->PlayItemSound(itemID, false);
}

void MouseManager::ClearMouseGUIItem()
{
    if (!HasMouseGUIItemData())
        return;
    if (Items && m_MouseGUIItemData.GetItemPos() != SKILLBAR_POS)
        Items->InvalidateGUIData();
    m_MouseGUIItemData.ClearData();
}

bool MouseManager::RestoreDrag()
{
    if (!HasMouseGUIItemData() || !m_MouseGUIItemData.GUIDInvalidata() || m_MouseGUIItemData.ImageID <= 0)
        return false;
    m_MouseGUIItemData.ClearData();
    if (Items) {
        Items->InvalidateGUIData();
        Items->UpdataItemToUI();
    }
    return true;
}

bool MouseManager::GameSenceOnLBtnUp()
{
    if (!HasMouseGUIItemData())
        return false;
    if (!Items) {
        NotBuilt("dropping items into the scene");
        return false;
    }
    if (!Items->PackItemCanDrag())
        return false;
    ItemGUIDataCL item;
    item.Copy(m_MouseGUIItemData);
    m_MouseGUIItemData.ClearData();
    GameSenceOnLBtnUp(item);
    Items->InvalidateGUIData(); // it lies in its cell until the server says otherwise
    return true;
}

void MouseManager::GameSenceOnLBtnUp(const ItemGUIData& item)
{
    if (!Items)
        return NotBuilt("dropping items into the scene");
    constexpr int kFirstPackSite = 22;
    if (item.Type == GUIITEM_ITEM && item.GetItemPos() != PACKAGE_POS) {
        Items->TellOnlyFromPack();
        return Items->InvalidateGUIData();
    }
    if (item.ItemLock || Items->IsCustomLockItem(item.ItemGUID))
        return;
    switch (Items->GetOwner(item.ItemGUID)) {
    case MouseItems::Owner::None:
        break;
    case MouseItems::Owner::Player:
        Items->OnReqItem(item.ItemGUID);
        break;
    case MouseItems::Owner::Hero:
        if (Items->GetAllowDropHeroPackageItem())
            Items->OnReqHeroItem(item.ItemGUID);
        else if (const std::optional<int> slot = Items->FindEmptyPackSlot())
            Items->MoveHeroItem(item.ItemGUID, *slot + kFirstPackSite);
        break;
    }
}

void MouseManager::SetMouseImageInfo(MouseImageInfo info)
{
    info.ImageID = ConvertImageId::GetSkillIconImageID(info.ImageID);
    m_MouseImageInfo = info;
}

void MouseManager::RenderMouseImg()
{
    constexpr int kOffset = -30;
    TopLayer* top = UIManager::The().GetTopLayer();
    if (!top)
        return;
    // Phones have no pointer; on a desktop computer this one takes the place of the system's.
    if (std::exchange(m_isNewCursor, false)) {
        InitMouseCursorList();
        top->SetCursor(m_hCursor[size_t(m_CurMouseStatus)]);
    }
    if (m_MouseImageInfo.ImageID != 0)
        return top->DrawMouse(m_CurMouse.x + kOffset, m_CurMouse.y + kOffset, m_MouseImageInfo.ImageID, 1);
    const int64_t image = HasMouseGUIItemData() ? m_MouseGUIItemData.ImageID : 0;
    if (image == 0)
        return top->DrawMouse(0, 0, 0, 1);
    int offset = kOffset;
    float scale = 1;
    if (const GUIAtlas* picture = GUIAtlasDataPool::Instance().Get(image);
        picture && picture->Width > 0 && m_MouseItemWidth >= 1) {
        offset = -(m_MouseItemWidth / 2);
        scale = float(m_MouseItemWidth) / float(picture->Width);
    }
    top->DrawMouse(m_CurMouse.x + offset, m_CurMouse.y + offset, image, scale);
}
