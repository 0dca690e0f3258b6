// What a form says of a control: its attributes by name, and tables of what each of them does.
//
//     constexpr FormRow<RDWndButton> kRows[] = {
//         {"text", [](RDWndButton& b, FormValue v) { b.SetTextM(v); }},
//         {"shine", [](RDWndButton& b, FormValue v) { Switch(v, [&](bool on) { b.SetButtonShine(on); }); }},
//     };
//     ApplyForm(window, values, kRows);
#pragma once

#include "game/gui/color_utility.h"
#include "game/gui/ctrl_define.h"
#include "game/gui/wnd_base.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// As its element has them.
using FormValues = std::vector<std::pair<std::string, std::string>>;
using FormValue = const std::string&;

// Empty when there is no such attribute.
inline std::string_view FindFormValue(const FormValues& values, std::string_view name)
{
    const auto found = std::ranges::find(values, name, &FormValues::value_type::first);
    return found == values.end() ? std::string_view() : found->second;
}

// What is neither true nor false changes nothing.
template <class Set>
void Switch(FormValue value, Set set)
{
    if (CTRL_DEFINE::FORMVAL_TRUE(value))
        set(true);
    else if (CTRL_DEFINE::FORMVAL_FALSE(value))
        set(false);
}

inline uint32_t FormColor(FormValue value)
{
    return ColorUtility::GetColor(value).Color();
}

template <class Control>
struct FormRow {
    std::string_view name;
    void (*set)(Control& control, FormValue value);
};

// In the order of the table. A window of another class takes none of it.
template <class Control, size_t Count>
void ApplyForm(RDWndBase& window, const FormValues& values, const FormRow<Control> (&rows)[Count])
{
    auto* control = dynamic_cast<Control*>(&window);
    for (const FormRow<Control>& row : rows)
        for (const auto& [name, value] : values)
            if (control && name == row.name)
                row.set(*control, value);
}
