#include "game/windows/forge/horse_windows.h"

#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/gui_form_manager.h"
#include "game/lua/lua_help.h"
#include "game/player/tools.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"

using namespace protocol;

namespace {

enum : uint8_t { material_horse = 16, material_identify_horse }; // ItemDB::SubType of materials

const ForgeWork& Identifying()
{
    static const ForgeWork work{.kind = ITEMWINDOW_HORSEIDENTIFY,
                                .form = "开光表单",
                                .missing = {166, 169},
                                .notOwn = 166,
                                .notEnoughGold = 162,
                                .buttons = {"Identify"},
                                .pictures = {"TX0", "TX1"},
                                .longest = 5000};
    return work;
}

const ForgeWork& Restoring()
{
    static const ForgeWork work{.kind = ITEMWINDOW_HORSERESTORE,
                                .form = "归元表单",
                                .missing = {164, 163},
                                .notOwn = 161,
                                .notEnoughGold = 162,
                                .buttons = {"Restore"}};
    return work;
}

const bool s_knowsHorseIdentify = GUIFormManager::Know<HorseIdentify>() && GUIFormManager::Know<HorseRestore>();

bool IsMount(const ItemDB& row)
{
    return row.Type == item_type_equip && row.SubType == equip_mount;
}

void Describe(RDWndRichEdit* field, int text)
{
    if (!field)
        return;
    field->SetEditEnable(false);
    field->SetCanRevMsg(false);
    field->SetCurColor(RDColor(153, 148, 38, 255));
    field->AppendString(LanguageText(text));
}

} // namespace

// ---- What is in them

HorseIdentify::HorseIdentify(const std::string& ID) : ForgeWindow(ID, Identifying())
{
    OnChildClick("Identify", [this] { Identify(); });
    EnableChild("Price", false);
    for (const auto& [name, text] : {std::pair("Desc", 173), {"Desc1", 172}, {"Desc2", 171}, {"Desc3", 170}})
        Describe(Part<RDWndRichEdit>(name), text);
}

int HorseIdentify::CellFor(const Thing& thing, int droppedOn) const
{
    return droppedOn >= 0 ? droppedOn
                          : thing.row.Type == item_type_material && thing.row.SubType == material_identify_horse;
}

int HorseIdentify::Refusal(int cell, const Thing& thing) const
{
    if (!GameItemData::IsInPackage(thing.item))
        return 167;
    const bool isMaterial = thing.row.Type == item_type_material;
    if (cell == 1)
        return isMaterial && thing.row.SubType == material_identify_horse ? kTakes : Ignored;
    if (IsMount(thing.row) || (isMaterial && thing.row.SubType == material_horse))
        return kTakes;
    return Cell(0).HasData() ? Ignored : 166;
}

void HorseIdentify::MoveToHorseCtrl(int site)
{
    TakeOut(0);
    GameItemData::Instance().UpdataItemToUI();
    const ItemGUIDataCL* const slot = GUIDataManager::Instance().m_PackageData.At(site);
    const ItemDB* const row = slot && slot->HasData() ? ItemDBMgr::Instance().Get(uint16_t(slot->ItemID)) : nullptr;
    if (row && IsMount(*row))
        PutIn(*slot, 0);
}

void HorseIdentify::ShowCosts()
{
    RDWndBase* const field = GetChildM("Price");
    if (!field)
        return;
    const int price = LuaHelp::Instance().GetHorseIdentifyGold();
    const RDColor enough(0, 255, 0, 255), tooLittle(255, 0, 0, 255), white(0xffffffff);
    SetChildText("Price", ItemIn(0) ? std::to_string(price) + " " + LanguageText(437) : "0");
    field->SetTextColorM((!ItemIn(0) ? white : Tools::GetPlayerSelfMoney() >= price ? enough : tooLittle).Color());
}

void HorseIdentify::Identify()
{
    if (!HasAll() || !CanPay(LuaHelp::Instance().GetHorseIdentifyGold()))
        return;
    Request request;
    if (IsMount(ThingIn(0)->row)) { // it was identified before
        request.function = "main2";
        request.question = LanguageText(168);
    }
    Submit(std::move(request), [this] { Identify(); });
}

void HorseIdentify::OnAnswer(bool isDone)
{
    Forget();
    Play(isDone ? "TX1" : "TX0");
}

// ---- Rest

HorseRestore::HorseRestore(const std::string& ID) : ForgeWindow(ID, Restoring())
{
    OnChildClick("Restore", [this] { Restore(); });
    EnableChild("Price", false);
    Describe(Part<RDWndRichEdit>("Desc"), 165);
}

int HorseRestore::CellFor(const Thing& thing, int droppedOn) const
{
    return droppedOn >= 0 ? droppedOn : thing.row.KeyName == LanguageText(159);
}

int HorseRestore::Refusal(int cell, const Thing& thing) const
{
    if (!GameItemData::IsInPackage(thing.item))
        return Ignored;
    if (cell == 1)
        return thing.row.Type == item_type_sundries && thing.row.KeyName == LanguageText(159) ? kTakes : Ignored;
    return IsMount(thing.row) ? kTakes : Cell(0).HasData() ? Ignored : 160;
}

void HorseRestore::ShowCosts()
{
    SetChildText("Price", std::to_string(ItemIn(0) ? LuaHelp::Instance().GetHorseRestoreGold() : 0));
}

void HorseRestore::Restore()
{
    if (HasAll() && CanPay(LuaHelp::Instance().GetHorseRestoreGold()))
        Submit({}, [this] { Restore(); });
}
