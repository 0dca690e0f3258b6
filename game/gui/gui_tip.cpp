#include "game/gui/gui_tip.h"

#include "game/base/not_built.h"

GUITip::GUITip(std::string ID) : RDWndBase(std::move(ID), RDGetWndDeskTop())
{
    SetCanRevMsg(false);
}

void GUITip::LayoutText()
{
    NotBuilt("the layout of tips");
}
