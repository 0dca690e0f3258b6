// The words of forms that scripts and servers build windows from: kinds of controls, their attributes and events.
#pragma once

#include <span>
#include <string_view>

enum eCtrlType : int {
    CtrlNone,
    CtrlWnd,
    CtrlDialog,
    CtrlButton,
    CtrlCheck,
    CtrlRadio,
    CtrlImage,
    CtrlEdit,
    CtrlRichEdit,
    CtrlStatic,
    CtrlItemCtrl,
    CtrlComboBox,
};

class CTRL_DEFINE {
public:
    struct Event {
        std::string_view name;
        int id; // EventDefine
    };
    struct Kind {
        std::string_view name;
        eCtrlType type;
        std::span<const std::string_view> attributes; // beside WndAttributes
        std::span<const Event> events;                // beside those of all windows
    };

    // None for an unknown name.
    static const Kind* Find(std::string_view name);
    static std::span<const Kind> Kinds();
    static std::span<const std::string_view> WndAttributes();

    // Letter case counts. A text may be neither.
    static bool FORMVAL_TRUE(std::string_view text) { return text == "1" || text == "true"; }
    static bool FORMVAL_FALSE(std::string_view text) { return text == "0" || text == "false"; }
};
