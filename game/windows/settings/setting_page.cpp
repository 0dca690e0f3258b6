#include "game/windows/settings/setting_page.h"

#include "game/gui/controls/wnd_check.h"
#include "game/gui/controls/wnd_combo_box.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_slider.h"

SettingPage::SettingPage(const std::string& ID, RDWndBase* layer) : GameWindow(ID, layer)
{
    Build();
}

void SettingPage::Refresh()
{
    for (const std::function<void()>& show : m_shows)
        show();
}

template <class Control, class T>
void SettingPage::Tie(const std::string& name, int event, Get<T> get, Set<T> set, void (*show)(Control&, const T&),
                      T (*read)(const Control&))
{
    const RefTo<Control> control = Part<Control>(name);
    if (!control)
        return;
    m_shows.push_back([control, get = std::move(get), show] {
        Control* const shown = control.Get();
        if (const std::optional<T> value = shown ? get() : std::nullopt)
            show(*shown, *value);
    });
    m_shows.back()();
    control.Get()->SetEventM(event, [set = std::move(set), read](EventDataD& data) {
        set(read(static_cast<const Control&>(*data.sender)));
    });
}

void SettingPage::TieCheck(const std::string& control, Get<bool> get, Set<bool> set)
{
    Tie<RDWndCheck, bool>(
        control, check_change, std::move(get), std::move(set),
        [](RDWndCheck& box, const bool& isOn) { box.SetCheckM(isOn); },
        [](const RDWndCheck& box) { return box.GetCheckM(); });
}

void SettingPage::TieNumber(const std::string& control, Get<int> get, Set<int> set)
{
    if (auto* const edit = Part<RDWndEdit>(control))
        edit->SetBNumber(true);
    Tie<RDWndEdit, int>(
        control, str_change, std::move(get), std::move(set),
        [](RDWndEdit& edit, const int& value) { edit.SetCurString(std::to_string(value)); },
        [](const RDWndEdit& edit) { return edit.GetInt(); });
}

void SettingPage::TieText(const std::string& control, Get<std::string> get, Set<std::string> set)
{
    Tie<RDWndEdit, std::string>(
        control, str_change, std::move(get), std::move(set),
        [](RDWndEdit& edit, const std::string& text) { edit.SetCurString(text); },
        [](const RDWndEdit& edit) { return edit.GetCurString(); });
}

void SettingPage::TieSlider(const std::string& control, Get<int> get, Set<int> set)
{
    Tie<RDWndSlider, int>(
        control, slid_on_percentage_changed, std::move(get), std::move(set),
        [](RDWndSlider& slider, const int& percent) { slider.SetPercent(percent); },
        [](const RDWndSlider& slider) { return slider.GetPercent(); });
}

void SettingPage::TieChoice(const std::string& control, Get<int> get, Set<int> set)
{
    Tie<RDWndComboBox, int>(
        control, combo_str_change, std::move(get), std::move(set),
        [](RDWndComboBox& box, const int& index) { box.SetCurSelect(index); },
        [](const RDWndComboBox& box) { return box.GetCurSelect(); });
}
