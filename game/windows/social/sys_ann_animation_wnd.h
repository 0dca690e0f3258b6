// Announcements that scripts let spring up in the middle of the screen. Each stays for two seconds, and newer ones push
// it up.
#pragma once

#include "game/gui/wnd_base.h"

#include <string>

class SysAnnAnimationWnd : public RDWndBase {
public:
    explicit SysAnnAnimationWnd(const std::string& ID);
    // The scripts' "CreateSysAnnItem" may build it in another way; the number is for them.
    void AddMsg(const std::string& text, int param);
};
