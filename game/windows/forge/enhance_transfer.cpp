#include "game/windows/forge/enhance_transfer.h"

#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/gui/gui_form_manager.h"
#include "game/lua/lua_help.h"
#include "game/windows/forge/grades.h"

#include <fmt/format.h>

namespace {

enum Cells { From, Stone, To };
enum : uint8_t { material_transfer = 13 }; // ItemDB::SubType of materials

constexpr MaterialGrades kStones{.names = 252, .tooLow = 245};

const ForgeWork& Work()
{
    static const ForgeWork work{.kind = ITEMWINDOW_ENHANCETRANSFER,
                                .form = "精炼转移表单",
                                .missing = {251, 250, 249},
                                .notOwn = 237,
                                .notEnoughGold = 244,
                                .buttons = {"Transfer"}};
    return work;
}

const bool s_knowsEnhanceTransfer = GUIFormManager::Know<EnhanceTransfer>();

// "[5级][攻击]"
std::string Shown(const protocol::Equip64& equip)
{
    return fmt::format("#COLORCOLOR_RED#[{}{}][{}]#COLOREND#", equip.RefineLevel, LanguageText(477),
                       LuaHelp::Instance().GetEnhanceTypeStrByType(equip.RefineData.attr_name));
}

} // namespace

EnhanceTransfer::EnhanceTransfer(const std::string& ID) : ForgeWindow(ID, ::Work())
{
    OnChildClick("Transfer", [this] { Transfer(); });
    SetChildText("Money", std::to_string(LuaHelp::Instance().GetEnhanceTransferGold()));
    EnableChild("Money", false);
}

// Refined equipment is what its level is taken from, until there is such a one; a second tap turns them round.
int EnhanceTransfer::CellFor(const Thing& thing, int droppedOn) const
{
    if (droppedOn >= 0)
        return droppedOn;
    if (thing.row.Type == item_type_material && thing.row.SubType == material_transfer)
        return Stone;
    if (thing.row.Type != item_type_equip)
        return -1;
    if (thing.equip.RefineLevel == 0 || Cell(From).ItemGUID == thing.item.guid)
        return To;
    return Cell(To).ItemGUID != thing.item.guid && Cell(From).HasData() && !Cell(To).HasData() ? To : From;
}

int EnhanceTransfer::Refusal(int cell, const Thing& thing) const
{
    if (cell == Stone) {
        const bool isStone = thing.row.Type == item_type_material && thing.row.SubType == material_transfer;
        return !isStone ? Ignored : kStones.Find(thing.row.Name) < 0 ? 236 : kTakes;
    }
    if (thing.row.Type != item_type_equip)
        return 238;
    return cell == From && thing.equip.RefineLevel == 0 ? 239 : kTakes;
}

void EnhanceTransfer::Transfer()
{
    if (!HasAll())
        return;
    const Thing from = *ThingIn(From), to = *ThingIn(To);
    if (from.row.Type != to.row.Type || from.row.SubType != to.row.SubType)
        return Tell(248);
    if (from.equip.RefineLevel < to.equip.RefineLevel)
        return Tell(247);
    if (!kStones.Suffices(ThingIn(Stone)->row.Name, from.equip.RefineLevel) ||
        !CanPay(LuaHelp::Instance().GetEnhanceTransferGold()))
        return;
    Request request;
    if (to.equip.RefineLevel > 0)
        request.question = LanguageText(240) + Shown(to.equip) + "，" + LanguageText(241) + Shown(from.equip) +
                           LanguageText(242) + LanguageText(243);
    Submit(std::move(request), [this] { Transfer(); });
}
