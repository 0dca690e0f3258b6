// What the launcher shows before the game has windows: texts, buttons, fields and bars on a plain panel over the whole
// screen. Places count from the upper left corner of a screen of 1280 x 720.
//
//     LauncherPanel panel("DownloadUI");
//     panel.AddText("downloadFileName", {400, 360, 480, 30}, "");
//     panel.AddButton("ReturnButton", {40, 640, 160, 44}, "返回", [this] { … });
//
// The panel goes with its object; a button may end it.
#pragma once

#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/text.h"

#include <functional>
#include <string>

class LauncherPanel {
public:
    struct Place {
        float x, y, width, height;
    };

    explicit LauncherPanel(const char* name);
    ~LauncherPanel();
    LauncherPanel(const LauncherPanel&) = delete;
    LauncherPanel& operator=(const LauncherPanel&) = delete;

    engine::ui::Text& AddText(const std::string& name, Place place, const std::string& text, int size = 20);
    // Grows from the left with its fill.
    engine::ui::Image& AddBar(const std::string& name, Place place);
    engine::ui::Image& AddPicture(const std::string& name, Place place);
    engine::ui::InputField& AddField(const std::string& name, Place place, bool isSecret = false);

    // A button whose look tells whether it is chosen.
    class Choice {
    public:
        bool IsChosen() const { return m_isChosen; }
        void SetChosen(bool on);
        void SetEnabled(bool on);

    private:
        friend class LauncherPanel;
        engine::Ref<engine::ui::Image> m_back;
        engine::Ref<engine::ui::Button> m_button;
        bool m_isChosen = false;
    };
    Choice AddButton(const std::string& name, Place place, const std::string& text, std::function<void()> onClick);

private:
    engine::GameObject& Add(const std::string& name, Place place, engine::ui::Box* parent = nullptr);

    engine::Ref<engine::ui::Canvas> m_canvas;
    engine::Ref<engine::ui::InputModule> m_input;
};
