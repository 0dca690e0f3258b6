// Which form of the servers belongs to which window of the forge.
#include "game/stores/forge_forms.h"

#include "game/gui/gui_form_manager.h"
#include "game/util/values/utility.h"
#include "game/windows/forge/forge_window.h"
#include "game/windows/forge/horse_windows.h"

#include <algorithm>

namespace {

constexpr struct Form {
    std::string_view name;
    const char* window;
    bool mayStay;     // there is another one with "Ex", whose window stays when the player walks away
    bool isOwnMatter; // scripts don't hear of its answers
} kForms[] = {
    {"精炼表单", "EquimentEnhance", true, false},  {"精炼表单2", "EquimentEnhance2", true, false},
    {"鉴定表单", "EquimentIdentify", true, false}, {"精炼转移表单", "EnhanceTransfer", true, false},
    {"精炼改变表单", "EnhanceChange", true, true}, {"开光表单", "HorseIdentify", true, true},
    {"归元表单", "HorseRestore", false, false},
};

ForgeWindow* OpenFor(std::string_view form)
{
    const auto found =
        std::ranges::find_if(ForgeWindow::Open(), [&](const ForgeWindow* one) { return one->Work().form == form; });
    return found == ForgeWindow::Open().end() ? nullptr : *found;
}

bool Show(const std::string& name, const std::string& content)
{
    if (name == "开光成功表单") {
        auto* const window = dynamic_cast<HorseIdentify*>(OpenFor("开光表单"));
        if (window && !content.empty())
            window->MoveToHorseCtrl(Utility::Atoi(content));
        return true;
    }
    const bool stays = name.ends_with("Ex");
    const std::string plain = name.substr(0, name.size() - (stays ? 2 : 0));
    const auto form = std::ranges::find(kForms, plain, &Form::name);
    if (form == std::end(kForms) || (stays && !form->mayStay))
        return false;
    GUIFormManager::Instance().ShowByName(form->window);
    if (ForgeWindow* const window = OpenFor(plain); window && stays)
        window->SetAutoClose(false);
    return true;
}

bool Answer(const std::string& name, const std::string& result)
{
    if (ForgeWindow* const window = OpenFor(name))
        window->OnAnswer(result.empty());
    const auto form = std::ranges::find(kForms, name, &Form::name);
    return form != std::end(kForms) && form->isOwnMatter;
}

const bool s_fillsShow = ForgeForms::Show.Fill(Show) && ForgeForms::Answer.Fill(Answer) && ForgeForms::Forget.Fill([] {
    for (ForgeWindow* const window : ForgeWindow::Open())
        window->Forget();
});

} // namespace
