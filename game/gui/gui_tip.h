// A window that explains another one: the tip of an item cell, a skill, a button.
#pragma once

#include "game/gui/wnd_base.h"

#include <string>

class GUITip : public RDWndBase {
public:
    explicit GUITip(std::string ID);

    WndRef m_Owner;

    // What it says: a fixed text, or what a script function lays out.
    void SetStaticInfo(std::string text) { m_StaticInfo = std::move(text); }
    void SetLayoutFunction(std::string function) { m_LayoutFunction = std::move(function); }
    void LayoutText();

private:
    std::string m_StaticInfo, m_LayoutFunction;
};
