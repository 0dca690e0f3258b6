#include "game/gui/controls/form_controls.h"

#include "game/base/not_built.h"
#include "game/gui/color_utility.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_check.h"
#include "game/gui/controls/wnd_dialog.h"
#include "game/gui/controls/wnd_image.h"
#include "game/util/values/string_parse.h"
#include "game/util/values/utility.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

using Value = const std::string&;

// What is neither true nor false changes nothing.
template <class Set>
void Switch(Value value, Set set)
{
    if (CTRL_DEFINE::FORMVAL_TRUE(value))
        set(true);
    else if (CTRL_DEFINE::FORMVAL_FALSE(value))
        set(false);
}

uint32_t Color(Value value)
{
    return ColorUtility::GetColor(value).Color();
}

// One attribute of a kind of control. They are applied in the order of their table.
template <class Control>
struct Row {
    std::string_view name;
    void (*set)(Control& control, Value value);
};

template <class Control, size_t Count>
void Apply(RDWndBase& window, const FormValues& values, const Row<Control> (&rows)[Count])
{
    auto* control = dynamic_cast<Control*>(&window);
    for (const Row<Control>& row : rows)
        for (const auto& [name, value] : values)
            if (control && name == row.name)
                row.set(*control, value);
}

constexpr Row<RDWndBase> Wnd[] = {
    {"x", [](RDWndBase& w, Value v) { w.SetPosM(Utility::Atoi(v), w.GetPosM().y); }},
    {"y", [](RDWndBase& w, Value v) { w.SetPosM(w.GetPosM().x, Utility::Atoi(v)); }},
    {"w", [](RDWndBase& w, Value v) { w.SetSizeM(Utility::Atoi(v), w.GetSizeM().cy); }},
    {"h", [](RDWndBase& w, Value v) { w.SetSizeM(w.GetSizeM().cx, Utility::Atoi(v)); }},
    {"esc_close", [](RDWndBase& w, Value v) { Switch(v, [&](bool on) { w.SetIsESCClose(on); }); }},
    {"drag", [](RDWndBase& w, Value v) { Switch(v, [&](bool on) { on ? w.SetMoveWithLBM() : w.SetNoMoveWithBM(); }); }},
    {"revmsg", [](RDWndBase& w, Value v) { Switch(v, [&](bool on) { w.SetCanRevMsg(on); }); }},
    {"enable", [](RDWndBase& w, Value v) { Switch(v, [&](bool on) { w.SetEnableM(on); }); }},
    {"visible", [](RDWndBase& w, Value v) { Switch(v, [&](bool on) { w.SetVisibleM(on); }); }},
    {"param", [](RDWndBase& w, Value v) { w.SetWndParam(uint32_t(Utility::Atoi(v))); }},
    {"tip", [](RDWndBase& w, Value v) { w.SetHint(v); }},
    {"tipex", [](RDWndBase& w, Value v) { w.SetTipInfo(v); }},
};

constexpr Row<RDWndButton> Button[] = {
    {"image", [](RDWndButton& b, Value v) { b.SetImageID(ConvertUtil::ToInt64(v)); }},
    {"text", [](RDWndButton& b, Value v) { b.SetTextM(v); }},
    {"text_color", [](RDWndButton& b, Value v) { b.SetTextColorM(Color(v)); }},
    {"page_btn", [](RDWndButton& b, Value v) { Switch(v, [&](bool on) { b.SetIsActivePageBtn(on); }); }},
    {"shine", [](RDWndButton& b, Value v) { Switch(v, [&](bool on) { b.SetButtonShine(on); }); }},
};

constexpr Row<RDWndCheck> Check[] = {
    {"image", [](RDWndCheck& c, Value v) { c.SetImageID(ConvertUtil::ToInt64(v)); }},
    {"text", [](RDWndCheck& c, Value v) { c.SetText(v); }},
    {"text_color", [](RDWndCheck& c, Value v) { c.SetTextColorM(Color(v)); }},
    {"checked", [](RDWndCheck& c, Value v) { Switch(v, [&](bool on) { c.SetCheckM(on); }); }},
    {"auto_change", [](RDWndCheck& c, Value v) { Switch(v, [&](bool on) { c.SetAutoChange(on); }); }},
};

constexpr Row<RDWndRadio> Radio[] = {
    {"image", [](RDWndRadio& r, Value v) { r.SetImageID(ConvertUtil::ToInt64(v)); }},
};

constexpr Row<RDWndImage> Image[] = {
    {"image_color", [](RDWndImage& i, Value v) { i.SetImageColor(Color(v)); }},
    {"check_point", [](RDWndImage& i, Value v) { i.SetCheckTexturePoint(Utility::Atoi(v)); }},
    {"gray", [](RDWndImage& i, Value v) { Switch(v, [&](bool on) { i.SetGrayImage(on); }); }},
    {"fitsize", [](RDWndImage& i, Value v) { Switch(v, [&](bool on) { i.SetFitSize(on); }); }},
};

// A frame of nine pictures; any other number of them is none.
void SetFrame(RDWndImage& image, std::string list)
{
    Utility::Texts ids;
    Utility::Erase(list, ' ');
    Utility::SplitStringBy(list, ids, ',');
    Utility::EraseEmptyStr(ids);
    const auto id = [&](size_t place) { return ConvertUtil::ToInt64(ids[place]); };
    if (ids.size() == 9)
        image.SetAroundImage(id(0), id(1), id(2), id(3), id(4), id(5), id(6), id(7), id(8));
}

void UpdateImage(RDWndBase& window, const FormValues& values)
{
    Apply(window, values, Image);
    auto* image = dynamic_cast<RDWndImage*>(&window);
    const std::string_view ids = FindFormValue(values, "image"), type = FindFormValue(values, "type");
    if (!image || ids.empty())
        return;
    const int64_t id = ConvertUtil::ToInt64(ids);
    if (type == "around" || (type.empty() && ids.find(',') != ids.npos)) {
        SetFrame(*image, std::string(ids));
    } else if (type == "animate") {
        if (id != 0) {
            image->SetImageID(id);
            image->SetAnimateEnable(true, 100);
        }
    } else {
        const RDSize size = image->GetSizeM();
        image->SetImageID(id);
        if (type == "flat") {
            image->SetImageDrawType(RDWndImage::image_flat);
            image->SetSizeM(size.cx, size.cy);
        }
    }
}

// ---- How they are made

RDWndBase* MakeWnd(const std::string& ID, RDWndBase* parent, const FormValues& values)
{
    if (CTRL_DEFINE::FORMVAL_TRUE(FindFormValue(values, "scroll"))) {
        NotBuilt("windows with scroll bars in forms");
        return nullptr;
    }
    if (!CTRL_DEFINE::FORMVAL_TRUE(FindFormValue(values, "scrolldlg")))
        return new RDWndBase(ID, parent);
    auto* dialog = new RDWndDialog(ID, parent, 0, 0, 0);
    dialog->SetFlagsM(flg_wndBase_useBkBuffer);
    return dialog;
}

RDWndBase* MakeButton(const std::string& ID, RDWndBase* parent, const FormValues&)
{
    auto* button = new RDWndButton(ID, parent, 0, 0, 0, RDWndBase::RD_INT_INF, RDWndBase::RD_INT_INF);
    button->SetTextColorM(0xffffffff);
    return button;
}

RDWndBase* MakeCheck(const std::string& ID, RDWndBase* parent, const FormValues&)
{
    return new RDWndCheck(ID, parent, 0, "checkBox", 0, 0);
}

RDWndBase* MakeRadio(const std::string& ID, RDWndBase* parent, const FormValues&)
{
    return new RDWndRadio(ID, parent, 0, 0, 0);
}

RDWndBase* MakeImage(const std::string& ID, RDWndBase* parent, const FormValues&)
{
    auto* image = new RDWndImage(ID, parent, 0, RDColor(0xffffffff), 0, 0, 0, 0);
    image->SetCheckTexturePoint(0);
    image->SetCanRevMsg(false);
    return image;
}

constexpr struct {
    eCtrlType type;
    RDWndBase* (*make)(const std::string& ID, RDWndBase* parent, const FormValues& values);
    void (*update)(RDWndBase& window, const FormValues& values);
} Built[] = {
    {CtrlWnd, MakeWnd, [](RDWndBase&, const FormValues&) {}},
    {CtrlButton, MakeButton, [](RDWndBase& window, const FormValues& values) { Apply(window, values, Button); }},
    {CtrlCheck, MakeCheck, [](RDWndBase& window, const FormValues& values) { Apply(window, values, Check); }},
    {CtrlRadio, MakeRadio, [](RDWndBase& window, const FormValues& values) { Apply(window, values, Radio); }},
    {CtrlImage, MakeImage, UpdateImage},
};

auto FindBuilt(const CTRL_DEFINE::Kind& kind)
{
    return std::ranges::find_if(Built, [&](const auto& built) { return built.type == kind.type; });
}

} // namespace

std::string_view FindFormValue(const FormValues& values, std::string_view name)
{
    const auto found = std::ranges::find(values, name, &FormValues::value_type::first);
    return found == values.end() ? std::string_view() : found->second;
}

RDWndBase* MakeFormControl(const CTRL_DEFINE::Kind& kind, const std::string& ID, RDWndBase* parent,
                           const FormValues& values)
{
    const auto* built = FindBuilt(kind);
    if (built != std::end(Built))
        return built->make(ID, parent, values);
    NotBuilt(fmt::format("the control {} in forms", kind.name));
    return nullptr;
}

void UpdateFormControl(RDWndBase& window, const CTRL_DEFINE::Kind& kind, const FormValues& values)
{
    Apply(window, values, Wnd);
    if (const auto* built = FindBuilt(kind); built != std::end(Built))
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
