#include "game/windows/forge/equiment_identify.h"

#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/data/skill_tables.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/gui_form_manager.h"
#include "game/lua/lua_help.h"

#include <fmt/format.h>

namespace {

constexpr int kAttributes = 3;
enum : uint8_t { material_identify = 3 }; // ItemDB::SubType of materials

const ForgeWork& Work()
{
    static const ForgeWork work{.kind = ITEMWINDOW_IDENTIFY,
                                .form = "鉴定表单",
                                .missing = {209, 208},
                                .notOwn = 211,
                                .notEnoughGold = 162,
                                .buttons = {"OK"},
                                .pictures = {"IdentifyOK", "Attr1OK", "Attr2OK", "Attr3OK"}};
    return work;
}

const bool s_knowsEquimentIdentify = GUIFormManager::Know<EquimentIdentify>();

} // namespace

EquimentIdentify::EquimentIdentify(const std::string& ID) : ForgeWindow(ID, ::Work())
{
    OnChildClick("OK", [this] { Identify(); });
    for (int i = 0; i < kAttributes; ++i) {
        EnableChild(fmt::format("AttrName{}", i), false);
        EnableChild(fmt::format("AttrVal{}", i), false);
    }
    EnableChild("CostMoneyEdit", false);
    if (auto* const cost = Part<RDWndEdit>("CostMoneyEdit"))
        cost->SetBNumber(true);
}

int EquimentIdentify::Refusal(int cell, const Thing& thing) const
{
    if (cell == 1)
        return thing.row.Type == item_type_material && thing.row.SubType == material_identify ? kTakes : Ignored;
    return thing.row.Identify ? kTakes : 210;
}

std::vector<int> EquimentIdentify::Identified() const
{
    std::vector<int> found;
    if (const std::optional<Thing> thing = ThingIn(0))
        for (int i = 0; i < kAttributes; ++i) {
            const protocol::Property64& one = thing->equip.Identifies[size_t(i)];
            if (one.attr_name != 0 && one.attr_value > 0 && AttDBMgr::Instance().Get(one.attr_name))
                found.push_back(i);
        }
    return found;
}

void EquimentIdentify::ShowCosts()
{
    const RDColor colours[] = {{255, 255, 255, 255}, {22, 226, 171, 255}, {240, 65, 64, 255}};
    const std::optional<Thing> thing = ThingIn(0);
    const std::vector<int> identified = Identified();
    for (int i = 0; i < kAttributes; ++i) {
        SetChildText(fmt::format("AttrName{}", i), "");
        SetChildText(fmt::format("AttrVal{}", i), "");
    }
    for (const int i : identified) {
        const protocol::Property64& one = thing->equip.Identifies[size_t(i)];
        const std::string name = fmt::format("AttrName{}", i);
        SetChildText(name, AttDBMgr::Instance().Get(one.attr_name)->ChinaName);
        SetChildText(fmt::format("AttrVal{}", i), fmt::format("+{}", one.attr_value));
        if (RDWndBase* const label = GetChildM(name))
            label->SetTextColorM(colours[identified.size() - 1].Color());
    }
    SetChildText("CostMoneyEdit", std::to_string(thing ? LuaHelp::Instance().GetEquipmentIdentifyGold() : 0));
}

void EquimentIdentify::Identify()
{
    if (!HasAll() || !CanPay(LuaHelp::Instance().GetEquipmentIdentifyGold()))
        return;
    Request request;
    if (const size_t count = Identified().size(); count >= 2)
        request.question =
            fmt::format("{}“#COLORCOLOR_RED#{}#COLOREND#”{}", LanguageText(212), count, LanguageText(213));
    Submit(std::move(request), [this] { Identify(); });
}

void EquimentIdentify::OnUpdataItem()
{
    ForgeWindow::OnUpdataItem();
    if (!ThingIn(0))
        return;
    for (const int i : Identified())
        Play(fmt::format("Attr{}OK", i + 1));
    Play("IdentifyOK");
}
