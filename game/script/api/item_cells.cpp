// GUI and UI: item cells, and the tip that is being laid out.
#include "game/cells/quality_colors.h"
#include "game/cells/wnd_item_ctrl.h"
#include "game/gui/gui_tip.h"
#include "game/lua/lua_help.h"
#include "game/script/api/guid_argument.h"
#include "game/script/api/slot_fields.h"
#include "game/script/api/window_arguments.h"
#include "game/stores/game_item_data.h"

namespace {

using Cell = RDWndItemCtrl;
using Look = RDWndItemCtrl::Look;
using CellArg = Wnd<Cell>;

// A field of the cell's looks, set and read under these names.
template <auto Member>
GuiMember Set(const char* name)
{
    using Value = std::remove_cvref_t<decltype(Look().*Member)>;
    return ::Member(name, [](CellArg cell, Value value) { cell->SetLook(Member, value); });
}
template <auto Member>
GuiMember Get(const char* name)
{
    return ::Member(name, [](CellArg cell) { return cell->GetLook().*Member; });
}
template <auto Field>
GuiMember SetField(const char* name)
{
    using Value = std::remove_cvref_t<decltype(std::declval<Cell>().*Field)>;
    return Member(name, [](CellArg cell, Value value) { cell.window->*Field = value; });
}
template <auto Field>
GuiMember GetField(const char* name)
{
    return Member(name, [](CellArg cell) { return cell.window->*Field; });
}

int Create(Root0 parent, TextOrNil ID, int64_t image, int x, int y, int width, int height)
{
    if (!ID.data())
        return 0;
    auto* const cell = new Cell(std::string(ID), parent.window, image, 0xffffffff, x, y, width, height);
    cell->SetItemDataAutoManager(true);
    return cell->GetGUIID();
}

uint32_t HandleOf(const Cell& cell)
{
    return cell.GetItemData() ? cell.GetItemData()->Handle : 0;
}

const GuiMembers s_cells = {
    Member("ItemCtrlCreate", Create),
    {Member("WndGetItemGUIDataHandle", [](Forced<Cell> cell) { return HandleOf(*cell); }),
     Member("WndGetItemGUIDataHandle",
            [](Cur<Cell> cell) { return cell->GetItemData() && Return(cell->GetItemData()->Handle); })},
    Gui<&Cell::SetItemDataAutoManager>("ItemCtrlSetItemDataAutoManager"),
    Gui<&Cell::GetItemDataAutoManager>("ItemCtrlGetItemDataAutoManager"),
    Member("ItemCtrlGetGUIData", [](CellArg cell) { return HandleOf(*cell); }),
    Member("ItemCtrlSetGUIData",
           [](CellArg cell, uint32_t handle) {
               if (const ItemGUIData* const slot = ItemGUIData::GetItemGUIData(handle))
                   cell->SetItemInfoData(*slot);
           }),
    Member("ItemCtrlClearItemData",
           [](CellArg cell) {
               if (ItemGUIData* const slot = cell->GetItemData())
                   slot->ClearData();
           }),
    Member("ItemCtrlSetGUIDataPropByType",
           [](CellArg cell, int property) {
               SetSlotField(HandleOf(*cell), property);
               return cell->GetItemData() != nullptr;
           }),
    Member("ItemCtrlGetGUIDataPropByType",
           [](CellArg cell, int property) {
               GetSlotField(HandleOf(*cell), property);
               return cell->GetItemData() != nullptr;
           }),
    SetField<&Cell::m_DefaultIconID>("ItemCtrlSetDefaultImage"),
    GetField<&Cell::m_DefaultIconID>("ItemCtrlGetDefaultImage"),
    SetField<&Cell::m_RButtonUse>("ItemCtrlSetRBtnUse"),
    GetField<&Cell::m_RButtonUse>("ItemCtrlGetRBtnUse"),
    SetField<&Cell::m_TopImage>("ItemCtrlSetTopImageID"),
    GetField<&Cell::m_TopImage>("ItemCtrlGetTopImageID"),
    SetField<&Cell::m_ForceDisableTip>("ItemCtrlSetForceDisableTip"),
    GetField<&Cell::m_ForceDisableTip>("ItemCtrlGetForceDisableTip"),
    SetField<&Cell::m_bTipsShowInTop>("ItemCtrlSetTipsShowInTop"),
    SetField<&Cell::m_EnableCompareTips>("ItemCtrlEnableCompareTips"),
    Set<&Look::BigIconType>("ItemCtrlSetBigIcon"),
    Get<&Look::BigIconType>("ItemCtrlGetBigIcon"),
    Set<&Look::FrontImage>("ItemCtrlSetFrontImageID"),
    Get<&Look::FrontImage>("ItemCtrlGetFrontImageID"),
    Set<&Look::BackImage>("ItemCtrlSetBackImageID"),
    Get<&Look::BackImage>("ItemCtrlGetBackImageID"),
    Set<&Look::BackImageIsAdapt>("ItemCtrlSetBackImageIsAdapt"),
    Set<&Look::HighlightImage>("ItemCtrlSetHighlightImageID"),
    Get<&Look::HighlightImage>("ItemCtrlGetHighlightImageID"),
    Set<&Look::IconImageType>("ItemCtrlSetIconImageType"),
    Get<&Look::IconImageType>("ItemCtrlGetIconImageType"),
    Set<&Look::ShowItemCount>("ItemCtrlSetShowItemCount"),
    Get<&Look::ShowItemCount>("ItemCtrlIsShowItemCount"),
    Set<&Look::ShowQualityArrow>("ItemCtrlSetShowQualityArrow"),
    Set<&Look::ShowLockImage>("ItemCtrlSetShowLockImage"),
    Set<&Look::ShowQualityBG>("RDItemCtrlShowQualityBG"),
    Set<&Look::CountColor>("RDItemCtrlTextColor"),
    Member("ItemCtrlSetBigIconOffset", [](CellArg cell, int x, int y) { cell->m_BigIconOffset = {x, y}; }),
    Member("ItemCtrlGetBigIconOffset",
           [](CellArg cell) { return ReturnTable(cell->m_BigIconOffset.x, cell->m_BigIconOffset.y); }),
    Member("ItemCtrlSetFrontImageOffset",
           [](CellArg cell, int x, int y) { cell->SetLook(&Look::FrontOffset, RDPoint{x, y}); }),
    Member("ItemCtrlSetIconSize",
           [](CellArg cell, int width, int height) { cell->SetLook(&Look::IconSize, RDSize{width, height}); }),
    Member("ItemCtrlSetRefineLevelPos",
           [](CellArg cell, int x, int y) { cell->SetLook(&Look::RefineLevelPos, RDPoint{x, y}); }),
    Member("ItemCtrlSetEffectImageID",
           [](CellArg cell, int64_t image, float scale) {
               cell->SetLook(&Look::EffectImage, image);
               cell->SetLook(&Look::EffectScale, scale);
           }),
    Member("ItemCtrlSetJson", [](CellArg cell, TextOrNil json) { cell->SetItemJson(json); }),
    Gui<static_cast<void (RDWndBase::*)()>(&RDWndBase::ClearTips), Cell>("ItemCtrlClearTips"),
    Member("ItemCtrlSetNumberConfig",
           [](CellArg cell, TextOrNil font, int x, int y) {
               cell->SetLook(&Look::Number, ItemNumberConfig{x, y, std::string(font)});
               return true;
           }),
    Member("ItemCtrlGetNumberConfig",
           [](CellArg cell) {
               const ItemNumberConfig& number = cell->GetLook().Number;
               return ReturnTable(number.font, number.offsetX, number.offsetY);
           }),
    Gui<&RDWndImage::SetImageColor, Cell>("ItemCtrlSetColor"),
    Gui<&RDWndImage::GetImageColor, Cell>("ItemCtrlGetColor"),
    // As large as the tips in it, which come and go.
    Member("WndSetTipsContent",
           [](Wnd<RDWndDialog> dialog, bool on) { dialog->contentSize = on ? GUITipPanel::SizeOfTips : nullptr; }),
    // Nothing is drawn with it.
    Member("ItemCtrlSetInvalidLockData", [](Forced<Cell>, uint32_t, int, int) {}),
    Member("ItemCtrlSetCanDrag",
           [](Wnd<> window, bool on) {
               window->SetMustInRect(on);
               window->SetDragItemIn(on);
           }),
    Member("ItemCtrlSetQualityImage",
           [](int64_t image, int x, int y, int scaleX, int scaleY) {
               Cell::s_QualityArrow = {image, x, y, float(scaleX) / 10000, float(scaleY) / 10000};
           }),
    Member("ItemCtrlSetLockImage",
           [](int64_t image, int x, int y, int scaleX, int scaleY) {
               Cell::s_ItemCtrlLock = {image, x, y, float(scaleX) / 10000, float(scaleY) / 10000};
           }),
};

const ClMembers s_shared = {
    Member("SetQualityImageData",
           [](TextOrNil color, int64_t frame, int64_t background) { QualityColors::Set(color, frame, background); }),
    Member("SetQualityImageDataEx",
           [](TextOrNil json) {
               const std::string problem = QualityColors::SetFromJson(json);
               Return(problem);
               return problem.empty();
           }),
    Member("SetAnimIconScale",
           [](int64_t id, float scale, bool adapts) { Cell::m_AnimIconScaleData[id] = {scale, adapts}; }),
    Member("GetAnimIconScale",
           [](int64_t id) {
               const auto found = Cell::m_AnimIconScaleData.find(id);
               return found == Cell::m_AnimIconScaleData.end() ? 1.f : found->second.Scale;
           }),
    Member("RemoveAnimIconScale", [](int64_t id) { Cell::m_AnimIconScaleData.erase(id); }),
};

// ---- The current cell

void ShowTipByID(uint32_t handle, ScriptGuid guid, ScriptGuid owner, ScriptGuid itemId)
{
    auto* const cell = dynamic_cast<Cell*>(UIManager::The().GetWndHandle(int(handle)));
    if (!cell)
        return;
    if (cell->SetItemInfoByID(guid, owner, int(itemId.value)))
        cell->m_bTipsShowInTop = cell->m_RenderTip = true;
    else
        GameItemData::Instance().SetTipsItem(*cell);
}

const UiMembers s_currentCell = {
    Ui<&Cell::SetItemDataAutoManager>("Lua_RDItemCtrlSetItemDataAutoManager"),
    Member("Lua_RDItemCtrlSetRBtnUse", [](Cur<Cell> cell, bool on) { return cell->m_RButtonUse = on, true; }),
    Member("Lua_RDItemCtrlGetGUIData",
           [](Cur<Cell> cell) { return cell->GetItemData() && Return(cell->GetItemData()->Handle); }),
    Member("Lua_RDItemCtrlGetGUIDataPropByType",
           [](Cur<Cell> cell, int property) { return GetSlotField(HandleOf(*cell), property); }),
    Member("Lua_RDItemCtrlSetGUIDataPropByType",
           [](Cur<Cell> cell, int property) { return SetSlotField(HandleOf(*cell), property); }),
    Member("Lua_RDItemCtrlSetBigIcon",
           [](Cur<Cell> cell, bool on) { return cell->SetLook(&Look::BigIconType, on ? 10 : 0), true; }),
    Member("Lua_RDItemCtrlSetBigIconOffset",
           [](Cur<Cell> cell, int x, int y) { return cell->m_BigIconOffset = {x, y}, true; }),
    Ui<&Cell::UpdateRefineAnimate>("Lua_RDItemCtrlUpdateRefineAnimate"),
    Member("Lua_RDItemCtrlSetFrontImageID",
           [](Cur<Cell> cell, int64_t image) { return cell->SetLook(&Look::FrontImage, image), true; }),
    Member("Lua_RDItemCtrlSetBackImageID",
           [](Cur<Cell> cell, int64_t image) { return cell->SetLook(&Look::BackImage, image), true; }),
    Member("Lua_RDItemCtrlSetHighlightImageID",
           [](Cur<Cell> cell, int64_t image) { return cell->SetLook(&Look::HighlightImage, image), true; }),
    Member("Lua_RDItemCtrlSetEffectImageID",
           [](Cur<Cell> cell, int64_t image, float scale) {
               cell->SetLook(&Look::EffectImage, image);
               cell->SetLook(&Look::EffectScale, scale);
               return true;
           }),
    Member("Lua_RDItemCtrlSetJson", [](Cur<Cell> cell, TextOrNil json) { return cell->SetItemJson(json); }),
    Member("Lua_RDItemCtrlClearTips", [](Cur<Cell> cell) { return cell->ClearTips(), true; }),
    Member("Lua_RDItemCtrlSetRenderTipUI", [](Cur<Cell> cell, bool on) { cell->m_RenderTip = on; }),
    Member("Lua_RDItemCtrlShowTipUIByItemID", ShowTipByID),
    Member("Lua_RDItemCtrlShowQualityBG", [](Forced<Cell> cell, bool on) { cell->SetLook(&Look::ShowQualityBG, on); }),
};

// ---- The current tip

struct CurTip {
    GUITip* tip;
    bool IsMissing() const { return !tip; }
    GUITip* operator->() const { return tip; }
};

} // namespace

template <>
struct ScriptArgument<CurTip> {
    static constexpr int kTakes = 0;
    static CurTip Read(lua_State*, int)
    {
        return {dynamic_cast<GUITip*>(UIManager::The().GetWndHandle(LuaHelp::Instance().GetCurTipPtr()))};
    }
};

namespace {

const UiMembers s_tips = {
    Member("Lua_TipSetWidth", [](CurTip tip, int width) { return tip->SetTipWidth(width), true; }),
    Member("Lua_TipSetHeight", [](CurTip tip, int height) { return tip->SetTipHeight(height), true; }),
    Member("Lua_TipGetWidth", [](CurTip tip) { return Return(tip->GetTipWidth()); }),
    Member("Lua_TipGetHeight", [](CurTip tip) { return Return(tip->GetTipHeight()); }),
    Member("Lua_TipSetTipPosX", [](CurTip tip, int x) { return tip->SetTipPos({x, tip->GetTipPos().y}), true; }),
    Member("Lua_TipSetTipPosY", [](CurTip tip, int y) { return tip->SetTipPos({tip->GetTipPos().x, y}), true; }),
    Member("Lua_TipGetTipPosX", [](CurTip tip) { return Return(tip->GetTipPos().x); }),
    Member("Lua_TipGetTipPosY", [](CurTip tip) { return Return(tip->GetTipPos().y); }),
    Member("Lua_TipSetLayoutFunction",
           [](CurTip tip, TextOrNil function) { return tip->SetLayoutFunction(std::string(function)), true; }),
    Member("Lua_TipSetStaticInfo",
           [](CurTip tip, TextOrNil info) { return tip->SetStaticInfo(std::string(info)), true; }),
    Nothing<>("Lua_TipLayoutText"),
    Nothing<int>("Lua_TipSetLayoutTimer"),
    Member("Lua_TipAddLine", [](CurTip tip, int x, int y, int length, int /*height*/,
                                uint32_t color) { return tip->AddLine(x, y, length, color), true; }),
    Member("Lua_TipAddText",
           [](CurTip tip, TextOrNil info, int x, int y, uint32_t color, TextOrNil font) {
               return tip->AddText(std::string(info), x, y, color, std::string(font)), true;
           }),
    Member("Lua_TipAddImage", [](CurTip tip, int64_t image, int x, int y, uint32_t color, int width,
                                 int height) { return tip->AddImage(image, x, y, color, width, height), true; }),
};

} // namespace
