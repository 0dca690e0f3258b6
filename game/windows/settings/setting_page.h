// A page of the settings. Its layout builds the controls; here each is tied to what it shows and changes. There is no
// "save": what the player chooses holds at once.
//
//     class GameItemSetting : public SettingPage {
//     public:
//         explicit GameItemSetting(RDWndBase* layer) : SettingPage("GameItemSetting", layer)
//         {
//             TieCheck("CheckGold", [] { return Choices().m_Gold; }, [](bool on) { Choices().m_Gold = on; });
//         }
//     };
#pragma once

#include "game/gui/controls/game_window.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

class SettingPage : public GameWindow {
public:
    SettingPage(const std::string& ID, RDWndBase* layer);
    // Shows what is stored now.
    void Refresh();

protected:
    // A layout may leave out any control. While there is no value it shows what the layout says.
    template <class T>
    using Get = std::function<std::optional<T>()>;
    template <class T>
    using Set = std::function<void(T)>;
    void TieCheck(const std::string& control, Get<bool> get, Set<bool> set);
    void TieNumber(const std::string& control, Get<int> get, Set<int> set); // digits only
    void TieText(const std::string& control, Get<std::string> get, Set<std::string> set);
    void TieSlider(const std::string& control, Get<int> get, Set<int> set); // 0 to 100
    // Its lines are the page's; the value is the index of one.
    void TieChoice(const std::string& control, Get<int> get, Set<int> set);

private:
    template <class Control, class T>
    void Tie(const std::string& name, int event, Get<T> get, Set<T> set, void (*show)(Control&, const T&),
             T (*read)(const Control&));

    std::vector<std::function<void()>> m_shows;
};
