#include "game/windows/social/family_warehouse.h"

#include "game/cells/wnd_item_ctrl.h"
#include "game/data/item_tables.h"
#include "game/gui/controls/wnd_check.h"
#include "game/net/submit_form.h"
#include "game/protocol/protocol_tools.h"
#include "game/roles/role_manager.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/stores/item_json.h"
#include "game/util/values/custom_map.h"
#include "game/util/values/number_text.h"
#include "game/util/values/utility.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace {

struct GridNames {
    const char *cell, *mark, *page, *previous, *next;
};
constexpr GridNames kNames[] = {
    {"myItem", "myItemBkImg", "warehouseMyPgEdit", "warehouseMyPgUpBtn", "warehouseMyPgDownBtn"},
    {"warehouseItem", "warehouseItemBkImg", "warehousePgEdit", "warehousePgUpBtn", "warehousePgDownBtn"},
};

std::string Numbered(const char* name, int number)
{
    return name + std::to_string(number);
}

// What the family gives or wants for it. None when the item's values can't be read.
std::optional<int32_t> ContributionOf(const protocol::ITEM_INFO_64& item)
{
    CustomMap values;
    return values.Deserialize(item.custom) ? std::optional(values.GetInt("item_contri")) : std::nullopt;
}

// The objects between quotes, which needn't be of one kind.
std::vector<std::string_view> QuotedObjects(std::string_view text)
{
    const auto isQuote = [&](size_t i) { return i < text.size() && (text[i] == '"' || text[i] == '\''); };
    std::vector<std::string_view> objects;
    for (size_t begin = text.find('{'); begin != text.npos; begin = text.find('{', begin + 1)) {
        if (begin == 0 || !isQuote(begin - 1))
            continue;
        size_t end = text.find('}', begin + 2);
        while (end != text.npos && !isQuote(end + 1))
            end = text.find('}', end + 1);
        if (end == text.npos)
            break;
        objects.push_back(text.substr(begin, end + 1 - begin));
        begin = end;
    }
    return objects;
}

} // namespace

FamilyWarehouse::FamilyWarehouse(const std::string& ID, RDWndBase* parent)
    : FamilyDialog(ID, parent, "FamilyWnd_Warehouse")
{
    for (const Side side : {Own, Family})
        SetUp(side);
    for (const char* const filter : {"showCanExchangeCB", "showSelfClassCB"})
        if (auto* const check = Part<RDWndCheck>(filter))
            check->SetOnCheckChange([this](EventDataD&) { Draw(Family); });
    OnChildUp("donateMoneyBtn", [this] {
        RDWndBase* const amount = Part("donateMoneyEdit");
        if (!amount)
            return;
        Submit("donateMoney", {amount->GetTextM().empty() ? "0" : amount->GetTextM()});
        amount->SetTextM(""); // a second tap gives nothing more
    });
    OnChildUp("donateEquipBtn", [this] { Move(Own, m_grids[Own].selected); });
    OnChildUp("exchangeItem", [this] { Move(Family, m_grids[Family].selected); });
    OnChildUp("destroyItem", [this] {
        if (const uint64_t thing = m_grids[Family].selected)
            Submit("destroyItem", {Utility::GUID2Str(std::to_string(thing))});
        ClearSelectItem();
    });
    SelfItemDataUpdate();
    GetWareHouseItemList();
}

void FamilyWarehouse::SetUp(Side side)
{
    const GridNames& names = kNames[side];
    OnChildUp(names.previous, [this, side] { Turn(side, -1); });
    OnChildUp(names.next, [this, side] { Turn(side, 1); });
    for (int number = 1; auto* const cell = Part<RDWndItemCtrl>(Numbered(names.cell, number)); ++number) {
        cell->SetLook(&RDWndItemCtrl::Look::IconImageType, 1);
        cell->m_RButtonUse = cell->m_LDBButtonUse = false;
        const auto move = [this, side, number](EventDataD&) { Move(side, ThingIn(side, number)); };
        cell->SetOnLButtonDbClick(move);
        cell->SetOnRButtonUp(move);
        cell->SetOnLButtonUp([this, side, number](EventDataD&) { Select(side, number); });
    }
}

// ---- What the server's script does

void FamilyWarehouse::Submit(const char* function, const std::vector<std::string>& parameters) const
{
    protocol::SubmitForm form{.script_name = "行会", .function_name = function};
    for (const std::string& parameter : parameters)
        form.info.push_back(protocol::ProtocolTools::GetParmInfo(parameter));
    SendSubmitForm(std::move(form));
}

void FamilyWarehouse::GetWareHouseItemList() const
{
    Submit("getFamilyWarehouseList", {Utility::GUID2Str(std::to_string(Families().GetBasicInfo().family_guid))});
}

void FamilyWarehouse::Move(Side from, uint64_t thing)
{
    if (thing != 0)
        Submit(from == Own ? "selfToFamily" : "familyToSelf",
               {Utility::GUID2Str(std::to_string(Families().GetBasicInfo().family_guid)),
                Utility::GUID2Str(std::to_string(thing))});
    ClearSelectItem();
}

void FamilyWarehouse::OnSubmitFormAck2(const std::string& content)
{
    if (content == "SUCCESSFULLY CONTRIBUTION")
        GetWareHouseItemList();
}

void FamilyWarehouse::PlayerContributionUpdate(const std::string& content)
{
    constexpr double kMost = 2147483647;
    const double whole = std::floor(NumberOr(content, 0.0));
    m_Contribution = whole >= -kMost && whole <= kMost ? int(whole) : 0;
    SetChildText("donateScoreEdit", content);
}

void FamilyWarehouse::FamilyDataUpdate(std::string content)
{
    std::erase_if(content, [](char c) { return c == '\\' || c == '\n'; });
    m_grids[Family].shown.clear();
    m_FamilyItemLst.clear();
    for (const std::string_view object : QuotedObjects(content)) {
        auto stored = std::make_unique<Stored>();
        const bool isRead = GameItemJson::Json2Item(stored->item, object);
        const ItemDB* const row = isRead ? ItemDBMgr::Instance().Get(stored->item.id) : nullptr;
        if (!row)
            continue;
        ItemGUIDataCL& slot = stored->slot;
        slot.Invalidate = true;
        slot.ImageID = row->Icon;
        slot.ItemCount = stored->item.amount;
        slot.ItemPos = 0;
        slot.ItemGUID = stored->item.guid;
        slot.ItemID = stored->item.id;
        m_FamilyItemLst.push_back(std::move(stored));
    }
    Draw(Family);
}

// ---- What is shown

void FamilyWarehouse::SelfItemDataUpdate()
{
    std::vector<ItemGUIData*>& shown = m_grids[Own].shown;
    shown.clear();
    for (ItemGUIDataCL& slot : GUIDataManager::Instance().m_PackageData.Data) {
        const protocol::ITEM_INFO_64* const item = GameItemData::Instance().GetItemInfoByID(slot.ItemGUID);
        const ItemDB* const row = item ? ItemDBMgr::Instance().Get(item->id) : nullptr;
        if (row && row->Type == item_type_equip && ContributionOf(*item).value_or(0) > 0)
            shown.push_back(&slot);
    }
    Draw(Own);
}

bool FamilyWarehouse::IsWanted(const protocol::ITEM_INFO_64& item) const
{
    const auto isChecked = [this](const char* filter) {
        const auto* const check = Part<RDWndCheck>(filter);
        return check && check->GetCheckM();
    };
    const Player* const self = Managers::Role()->GetPlayerSelf();
    const ItemDB* const row = ItemDBMgr::Instance().Get(item.id);
    if (isChecked("showSelfClassCB") && self && row && row->Job != self->m_RoleProperty.Property[protocol::role_job])
        return false;
    return !isChecked("showCanExchangeCB") || ContributionOf(item).value_or(0) <= m_Contribution;
}

void FamilyWarehouse::FilterStored()
{
    std::vector<ItemGUIData*>& shown = m_grids[Family].shown;
    shown.clear();
    for (const auto& stored : m_FamilyItemLst)
        if (IsWanted(stored->item))
            shown.push_back(&stored->slot);
}

void FamilyWarehouse::Draw(Side side)
{
    const GridNames& names = kNames[side];
    Grid& grid = m_grids[side];
    ClearSelectItem();
    if (side == Family)
        FilterStored();
    std::vector<RDWndItemCtrl*> cells;
    while (auto* const cell = Part<RDWndItemCtrl>(Numbered(names.cell, int(cells.size()) + 1)))
        cells.push_back(cell);
    if (cells.empty())
        return;
    grid.pages = int(grid.shown.size() / cells.size()) + 1;
    size_t next = cells.size() * size_t(grid.page - 1);
    for (RDWndItemCtrl* const cell : cells) {
        const bool isFilled = next < grid.shown.size();
        cell->SetItemInfo(isFilled ? grid.shown[next] : &m_EmptyItem);
        if (isFilled)
            cell->UpdateRefineAnimate();
        ++next;
    }
    SetChildText(names.page, fmt::format("{}/{}", grid.page, grid.pages));
    EnableChild(names.previous, grid.page > 1);
    EnableChild(names.next, grid.page < grid.pages);
}

void FamilyWarehouse::Turn(Side side, int step)
{
    Grid& grid = m_grids[side];
    if (const int page = grid.page + step; page > 0 && page <= grid.pages)
        grid.page = page;
    Draw(side);
}

// ---- The chosen ones

uint64_t FamilyWarehouse::ThingIn(Side side, int cell) const
{
    const auto* const control = Part<RDWndItemCtrl>(Numbered(kNames[side].cell, cell));
    const ItemGUIData* const slot = control ? control->GetItemData() : nullptr;
    return slot ? slot->ItemGUID : 0;
}

void FamilyWarehouse::Select(Side side, int cell)
{
    ClearSelectItem();
    const uint64_t thing = ThingIn(side, cell);
    if (thing == 0)
        return;
    m_grids[side].selectedCell = cell;
    m_grids[side].selected = thing;
    ShowChild(Numbered(kNames[side].mark, cell), true);
}

void FamilyWarehouse::ClearSelectItem()
{
    for (const Side side : {Own, Family}) {
        ShowChild(Numbered(kNames[side].mark, m_grids[side].selectedCell), false);
        m_grids[side].selectedCell = 0;
        m_grids[side].selected = 0;
    }
}
