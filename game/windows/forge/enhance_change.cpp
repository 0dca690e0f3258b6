#include "game/windows/forge/enhance_change.h"

#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/gui/gui_form_manager.h"
#include "game/lua/lua_help.h"
#include "game/windows/forge/grades.h"
#include "game/windows/forge/refining.h"

#include <fmt/format.h>

namespace {

constexpr MaterialGrades kEssences{.names = 272, .tooLow = 262};

const ForgeWork& Work()
{
    static const ForgeWork work{.kind = ITEMWINDOW_ENHANCECHANGE,
                                .form = "精炼改变表单",
                                .missing = {269, 268},
                                .notOwn = 260,
                                .notEnoughGold = 267,
                                .buttons = {"ChangeBtn"},
                                .pictures = {"EnhanceOK", "EnhanceFail"}};
    return work;
}

const bool s_knowsEnhanceChange = GUIFormManager::Know<EnhanceChange>();

} // namespace

EnhanceChange::EnhanceChange(const std::string& ID) : ForgeWindow(ID, ::Work())
{
    OnChildClick("ChangeBtn", [this] { Change(); });
    const RDColor gold(218, 172, 110, 255), grey(151, 146, 130, 255);
    for (const auto& [name, colour, text] :
         {std::tuple("NeedMoneyST", gold, 271), {"PutEquipST", grey, 270}, {"PutMatST", grey, 268}})
        if (RDWndBase* const label = GetChildM(name)) {
            label->SetTextColorM(colour.Color());
            label->SetEnableM(false);
            label->SetTextM(LanguageText(text));
        }
    SetChildText("Money", std::to_string(LuaHelp::Instance().GetEnhanceChangeGold()));
    EnableChild("Money", false);
}

// Each thing has only one place, wherever it was dropped.
int EnhanceChange::CellFor(const Thing& thing, int) const
{
    return thing.row.Type == item_type_material;
}

int EnhanceChange::Refusal(int cell, const Thing& thing) const
{
    if (cell == 1)
        return kEssences.Find(thing.row.KeyName) < 0 ? 256 : kTakes;
    if (thing.row.Type != item_type_equip)
        return 259;
    return !RefineKinds::CanRefine(thing.row) ? 258 : thing.equip.RefineLevel == 0 ? 257 : kTakes;
}

void EnhanceChange::Change()
{
    if (!HasAll())
        return;
    const Thing thing = *ThingIn(0);
    const int level = thing.equip.RefineLevel, kind = thing.equip.RefineData.attr_name;
    if (level == 0)
        return Tell(257);
    if (!CanPay(LuaHelp::Instance().GetEnhanceChangeGold()))
        return;
    const std::string chosen = RefineKinds::Chosen(*this, "EnhanceType");
    if (chosen.empty())
        return;
    if (chosen == RefineKinds::NameOf(kind))
        return Tell(264);
    if (!kEssences.Suffices(ThingIn(1)->row.Name, level))
        return;
    Submit({.values = {std::to_string(RefineKinds::IdOf(chosen))},
            .question = fmt::format("{}#COLORCOLOR_RED#[{}]#COLOREND#{}#COLORCOLOR_RED#[{}]#COLOREND#{}",
                                    LanguageText(261), LuaHelp::Instance().GetEnhanceTypeStrByType(kind),
                                    LanguageText(265), chosen, LanguageText(266))},
           [this] { Change(); });
}

void EnhanceChange::OnAnswer(bool isDone)
{
    Forget();
    Play(isDone ? "EnhanceOK" : "EnhanceFail");
}
