// Builds windows from forms: XML texts that describe controls inside windows that exist, and carry scripts that decide
// whether they may be shown. They are ".laye" files of the layout pack, or come from the servers' dialogs and scripts.
//
//     GUICtrlFactory form;
//     form.SetParam("7#name=sword");
//     if (form.ParseFile("Shop.laye")) {
//         form.RunScript();
//         form.CreateAllCtrls();
//     }
//
// The controls outlive it. Main thread only.
#pragma once

#include "game/gui/controls/form_controls.h"
#include "game/gui/wnd_ref.h"

#include <deque>
#include <string>
#include <string_view>
#include <vector>

namespace pugi {
class xml_node;
}

class GUICtrlFactory {
public:
    GUICtrlFactory(); // the form's scripts have no parameters yet
    // Texts with "#" between them, "\#" is one inside. Scripts find them in FormParam, by place and, for "name=value",
    // by name. Before the form is read.
    void SetParam(std::string text);

    // False, with a log line, for what is no form.
    bool ParseFile(const std::string& name);
    bool ParseString(std::string_view text);
    bool IsValid() const { return m_Valid; }
    // What stands in elements that are no controls: the text of a dialog.
    const std::string& GetUnknowText() const { return m_UnknowText; }

    // First the conditions, as long as they hold; then the others.
    void RunScript();
    bool IsLegal() const { return m_Legal; } // no condition failed
    void CreateAllCtrls();

private:
    struct Ctrl {
        const CTRL_DEFINE::Kind* kind;
        std::string parent, ID; // the parent as a path
        FormValues values;
        Ctrl* above = nullptr;
        std::vector<Ctrl*> below;
        WndRef window;

        std::string Path() const { return parent.empty() ? ID : parent + "," + ID; }
    };
    void ParseChildren(const pugi::xml_node& element, const std::string& path, int depth);
    void Group();
    void Create(Ctrl& ctrl, int depth);
    void Announce(const Ctrl& ctrl, int window) const;

    std::string m_FilePath, m_CtrlParam, m_UnknowText;
    std::vector<std::string> m_PreScripts, m_Scripts;
    std::deque<Ctrl> m_Ctrls; // in the order of the text
    bool m_Valid = false, m_Legal = true;
};
