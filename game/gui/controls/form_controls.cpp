#include "game/gui/controls/form_controls.h"

#include "game/base/not_built.h"
#include "game/gui/control_factory.h"
#include "game/gui/gui_events.h"
#include "game/util/values/string_parse.h"
#include "game/util/values/utility.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

constexpr FormRow<RDWndBase> kWnd[] = {
    {"x", [](RDWndBase& w, FormValue v) { w.SetPosM(Utility::Atoi(v), w.GetPosM().y); }},
    {"y", [](RDWndBase& w, FormValue v) { w.SetPosM(w.GetPosM().x, Utility::Atoi(v)); }},
    {"w", [](RDWndBase& w, FormValue v) { w.SetSizeM(Utility::Atoi(v), w.GetSizeM().cy); }},
    {"h", [](RDWndBase& w, FormValue v) { w.SetSizeM(w.GetSizeM().cx, Utility::Atoi(v)); }},
    {"esc_close", [](RDWndBase& w, FormValue v) { Switch(v, [&](bool on) { w.SetIsESCClose(on); }); }},
    {"drag",
     [](RDWndBase& w, FormValue v) { Switch(v, [&](bool on) { on ? w.SetMoveWithLBM() : w.SetNoMoveWithBM(); }); }},
    {"revmsg", [](RDWndBase& w, FormValue v) { Switch(v, [&](bool on) { w.SetCanRevMsg(on); }); }},
    {"enable", [](RDWndBase& w, FormValue v) { Switch(v, [&](bool on) { w.SetEnableM(on); }); }},
    {"visible", [](RDWndBase& w, FormValue v) { Switch(v, [&](bool on) { w.SetVisibleM(on); }); }},
    {"param", [](RDWndBase& w, FormValue v) { w.SetWndParam(uint32_t(Utility::Atoi(v))); }},
    {"tip", [](RDWndBase& w, FormValue v) { w.SetHint(v); }},
    {"tipex", [](RDWndBase& w, FormValue v) { w.SetTipInfo(v); }},
};

} // namespace

RDWndBase* MakeFormControl(const CTRL_DEFINE::Kind& kind, const std::string& ID, RDWndBase* parent,
                           const FormValues& values)
{
    if (const ControlKind* built = ControlFactory::Find(kind.type); built && built->fromForm)
        return built->fromForm(ID, parent, values);
    NotBuilt(fmt::format("the control {} in forms", kind.name));
    return nullptr;
}

void UpdateFormControl(RDWndBase& window, const CTRL_DEFINE::Kind& kind, const FormValues& values)
{
    ApplyForm(window, values, kWnd);
    if (const ControlKind* built = ControlFactory::Find(kind.type); built && built->update)
        built->update(window, values);

    const auto has = [](const auto& names, std::string_view name) {
        return std::ranges::find(names, name) != names.end();
    };
    for (const auto& [name, value] : values) {
        const auto own = std::ranges::find(kind.events, name, &CTRL_DEFINE::Event::name);
        if (has(CTRL_DEFINE::WndAttributes(), name))
            continue;
        if (const std::optional<int> event = RDGUIEventDefine::Find(name))
            window.RegistScriptEvent(*event, value);
        else if (has(kind.attributes, name))
            continue;
        else if (own != kind.events.end())
            window.RegistScriptEvent(own->id, value);
        else
            window.AddWndProperty(name, value);
    }
}
