#include "game/windows/forge/refining.h"

#include "common/text.h"
#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/gui_form_manager.h"
#include "game/lua/lua_help.h"
#include "game/stores/item_util.h"

#include <fmt/format.h>

#include <algorithm>

using namespace protocol;

// What tells the two windows apart.
struct RefineWindow::Style {
    ForgeWork work;
    int (LuaHelp::*levels)() const;
    int (LuaHelp::*stones)(int level) const;
    int (LuaHelp::*gold)(int level) const;
    const char *stonesField, *goldField;
    bool asksRow;         // the item table says which equipment may be refined
    bool alwaysWantsGoal; // also for a single try
    bool hasLuck;
};

namespace {

enum : uint8_t { material_refine = 10, material_lucky = 21 }; // ItemDB::SubType of materials

const RefineWindow::Style& First()
{
    static const RefineWindow::Style style{.work = {.kind = ITEMWINDOW_EHANCE,
                                                    .form = "精炼表单",
                                                    .missing = {225, 224},
                                                    .notOwn = 229,
                                                    .notEnoughGold = 162,
                                                    .buttons = {"Enhance", "AutoEnhance"},
                                                    .pictures = {"EnhanceOK", "EnhanceFail"}},
                                           .levels = &LuaHelp::GetEquipmentEnhanceLevels,
                                           .stones = &LuaHelp::GetEquipmentEnhanceStoneByLevel,
                                           .gold = &LuaHelp::GetEquipmentEnhanceGoldByLevel,
                                           .stonesField = "PearNum",
                                           .goldField = "Money",
                                           .asksRow = false,
                                           .alwaysWantsGoal = true,
                                           .hasLuck = false};
    return style;
}

const RefineWindow::Style& Second()
{
    static const RefineWindow::Style style{.work = {.kind = ITEMWINDOW_EHANCE2,
                                                    .form = "精炼表单2",
                                                    .missing = {225, 224, 0},
                                                    .notOwn = 229,
                                                    .notEnoughGold = 162,
                                                    .buttons = {"Enhance", "AutoEnhance"},
                                                    .pictures = {"EnhanceOK", "EnhanceFail"}},
                                           .levels = &LuaHelp::GetEquipmentEnhance2Levels,
                                           .stones = &LuaHelp::GetEquipmentEnhance2StoneByLevel,
                                           .gold = &LuaHelp::GetEquipmentEnhance2GoldByLevel,
                                           .stonesField = "EditItem1Num",
                                           .goldField = "EditMoney",
                                           .asksRow = true,
                                           .alwaysWantsGoal = false,
                                           .hasLuck = true};
    return style;
}

const bool s_knowsEquimentEnhance = GUIFormManager::Know<EquimentEnhance>() && GUIFormManager::Know<EquimentEnhance2>();

std::vector<EnhanceType> Kinds()
{
    std::vector<EnhanceType> kinds;
    LuaHelp::Instance().GetEnhanceTypeStr(kinds);
    std::ranges::reverse(kinds); // the last one of a name or number counts
    return kinds;
}

} // namespace

// ---- Kinds

bool RefineKinds::CanRefine(const ItemDB& row)
{
    std::vector<ItemCanEnhanceType> equipment;
    LuaHelp::Instance().GetItemCanEnhanceTypes(equipment);
    return row.Type == item_type_equip &&
           std::ranges::find(equipment, int(row.SubType), &ItemCanEnhanceType::_TypeID) != equipment.end();
}

int RefineKinds::IdOf(const std::string& name)
{
    const auto kinds = Kinds();
    const auto found = std::ranges::find(kinds, name, &EnhanceType::_TypeName);
    return found == kinds.end() ? 0 : found->_TypeID;
}

std::string RefineKinds::NameOf(int id)
{
    const auto kinds = Kinds();
    const auto found = std::ranges::find(kinds, id, &EnhanceType::_TypeID);
    return found == kinds.end() ? std::to_string(id) : found->_TypeName;
}

std::string RefineKinds::Chosen(const RDWndBase& window, std::string_view control)
{
    const RDWndBase* const field = window.GetChildM(control);
    const std::string name = field ? field->GetTextM() : "";
    if (!name.empty() && name != LanguageText(235) && name != LanguageText(221))
        return name;
    MessageBox::Tell(LanguageText(220));
    return {};
}

// ---- The windows

EquimentEnhance::EquimentEnhance(const std::string& ID) : RefineWindow(ID, First()) {}

EquimentEnhance2::EquimentEnhance2(const std::string& ID) : RefineWindow(ID, Second())
{
    const RDColor light(214, 170, 113, 255), dark(149, 127, 102, 255);
    const struct {
        const char* name;
        const RDColor& colour;
        int text; // 0: its own
    } labels[] = {{"EditItem1Num", light, 0},   {"EditMoney", light, 0}, {"EditSuccessPct", light, 0},
                  {"StcSuccessPct", dark, 234}, {"StcMoney", dark, 233}, {"StcItem0", light, 232},
                  {"StcItem1", light, 231},     {"StcItem2", light, 230}};
    for (const auto& [name, colour, text] : labels)
        if (RDWndBase* const label = GetChildM(name)) {
            label->SetTextColorM(colour.Color());
            label->SetEnableM(false);
            if (text != 0)
                label->SetTextM(LanguageText(text));
        }
    if (auto* const description = Part<RDWndRichEdit>("RichEditDesc")) {
        description->AddFlagsM(flg_wndBase_useBkBuffer);
        description->SetEditEnable(false);
        const RDColor before = description->GetCurColor();
        description->SetCurColor(dark);
        description->AppendString(LuaHelp::Instance().GetEquipmentEnhanceDesc());
        description->ChangeLine(false);
        description->SetCurColor(before);
    }
}

RefineWindow::RefineWindow(const std::string& ID, const Style& style) : ForgeWindow(ID, style.work), m_style(style)
{
    if (const RDWndBase* const frame = FindChildM("GUI_2"))
        SetSizeM(frame->GetSizeM().cx, frame->GetSizeM().cy);
    OnChildClick("Enhance", [this] { Press(false); });
    OnChildClick("AutoEnhance", [this] { Press(true); });
    for (const char* const name : {style.stonesField, style.goldField})
        if (RDWndBase* const field = GetChildM(name)) {
            field->SetEnableM(false);
            if (name == style.stonesField)
                field->AddFlagsM(flg_dlgEdit_textInCenter);
        }
}

int RefineWindow::CellFor(const Thing& thing, int droppedOn) const
{
    if (droppedOn >= 0 || !m_style.hasLuck)
        return ForgeWindow::CellFor(thing, droppedOn);
    const bool isMaterial = thing.row.Type == item_type_material;
    return isMaterial && thing.row.SubType == material_lucky ? 2 : isMaterial && thing.row.SubType == material_refine;
}

int RefineWindow::Refusal(int cell, const Thing& thing) const
{
    if (cell > 0)
        return thing.row.Type == item_type_material &&
                       thing.row.SubType == (cell == 1 ? material_refine : material_lucky)
                   ? kTakes
                   : Ignored;
    if (thing.row.Type != item_type_equip)
        return 228;
    if (thing.equip.RefineLevel >= (LuaHelp::Instance().*m_style.levels)())
        return 227;
    return RefineKinds::CanRefine(thing.row) && (thing.row.CanRefine || !m_style.asksRow) ? kTakes : 226;
}

void RefineWindow::ShowCosts()
{
    const LuaHelp& scripts = LuaHelp::Instance();
    const std::optional<Thing> thing = ThingIn(0);
    const int level = thing ? thing->equip.RefineLevel : 0;
    const std::string nothing = m_style.hasLuck ? "" : "0";
    SetChildText(m_style.stonesField, thing ? std::to_string((scripts.*m_style.stones)(level)) : nothing);
    SetChildText(m_style.goldField, std::to_string(thing ? (scripts.*m_style.gold)(level) : 0));
    if (!m_style.hasLuck)
        return;
    int chance = thing ? scripts.GetEquipmentEnhance2SuccessPctByLevel(level) / 100 : 0;
    if (const std::optional<Thing> luck = ThingIn(2); thing && luck)
        chance += scripts.GetXinyunPctAddByItemID(luck->item.id) / 100;
    SetChildText("EditSuccessPct", fmt::format("{}%", std::min(chance, 100)));
}

// ---- Refining

void RefineWindow::Press(bool isAutomatic)
{
    DelTimer(TimerStep);
    m_AutoEnhance = isAutomatic;
    Refine(false);
}

void RefineWindow::Refine(bool isStep)
{
    if ((isStep && !m_AutoEnhance) || !HasAll())
        return;
    const LuaHelp& scripts = LuaHelp::Instance();
    const Equip64 equip = ThingIn(0)->equip;
    const int level = equip.RefineLevel, kind = equip.RefineData.attr_name;
    if (!isStep && level >= (scripts.*m_style.levels)())
        return Tell(223);
    if ((scripts.*m_style.stones)(level) > ItemIn(1)->amount)
        return Tell(222);
    if (!CanPay((scripts.*m_style.gold)(level)))
        return;
    const std::string chosen = RefineKinds::Chosen(*this, "EnhaceTypeEdit");
    if (chosen.empty() || !HasGoal(level, isStep))
        return;
    const int wanted = RefineKinds::IdOf(chosen);
    Request request{.values = {std::to_string(wanted)}};
    if (kind != 0 && kind != wanted)
        request.question = fmt::format("{}“#COLORCOLOR_RED#{}#COLOREND#”{}“#COLORCOLOR_RED#{}#COLOREND#”！",
                                       LanguageText(215), RefineKinds::NameOf(kind), LanguageText(214), chosen);
    m_CurRefineLevel = level;
    Submit(std::move(request), [this, isStep] { Refine(isStep); });
}

// The level that automatic refining stops at.
bool RefineWindow::HasGoal(int level, bool isStep) const
{
    if (!m_AutoEnhance && !m_style.alwaysWantsGoal)
        return true;
    const RDWndBase* const field = GetChildM("AutoEnhanceLevelEdit");
    const std::optional<int> goal = field ? common::WholeNumber<int>(field->GetTextM()) : std::nullopt;
    if (field && !goal) {
        Tell(218);
        return false;
    }
    if (!m_AutoEnhance || goal > level)
        return true;
    Tell(isStep ? 217 : 216);
    return false;
}

void RefineWindow::OnUpdataItem()
{
    ForgeWindow::OnUpdataItem();
    const std::optional<Thing> thing = ThingIn(0);
    if (!thing)
        return;
    const int level = thing->equip.RefineLevel;
    Play(m_CurRefineLevel < level ? "EnhanceOK" : "EnhanceFail");
    if (m_AutoEnhance && level < (LuaHelp::Instance().*m_style.levels)()) {
        Sleep();
        After(TimerStep, 1000, [this] {
            Wake();
            Refine(true);
        });
    }
}
