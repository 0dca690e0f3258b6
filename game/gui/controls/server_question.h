// The server's own question: a text, and one or two buttons of which the server hears the pressed one's place. Closing
// it in another way answers nothing. The layout or script "ServerReqMessageBox" builds its look.
#pragma once

#include "game/gui/first_glance.h"
#include "game/gui/wnd_base.h"

#include <cstdint>
#include <string>
#include <vector>

class ServerReqMessageBox : public RDWndBase {
public:
    static constexpr const char* kName = "SeverReqMessageBox";

    explicit ServerReqMessageBox(uint32_t dialogId);

    // The text with its buttons as the server writes it: "Go on?#BUTTON1#Yes#BUTTONEND##BUTTON2#No#BUTTONEND#".
    void SetQuestion(std::string_view question);

    bool OnKeyDownM(uint32_t key) override;

private:
    void SetButtonData(const std::vector<std::string>& names);
    void Answer(int button);

    const uint32_t m_CurMessageBoxServerID;
    FirstGlance m_glance;
    bool m_UseLua = true;
};
