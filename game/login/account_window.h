// What the windows around an account have in common: registering, binding a phone, setting a new password. A panel of
// the window's script holds their controls, they ask the register service, and whoever succeeds is logged in.
#pragma once

#include "game/gui/controls/game_window.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/leaves_by_key.h"
#include "game/login/register.h"

#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

class AccountWindow : public GameWindow, public LeavesByKey {
public:
    // Whether it is one of the boxes for passwords. No script gets their text.
    bool IsPassWordEdit(const RDWndBase* edit) const;
    // All that are open, when their login is under way.
    static void CloseAll();
    void LeaveByKey() override { BackToLogin(); }

protected:
    // The script is named like its panel, which is empty when it can't be built.
    AccountWindow(const std::string& ID, const char* panel, std::initializer_list<const char*> passwords);
    bool IsBuilt() const { return m_panel != nullptr; }

    // ---- Controls by their names in the panel. One that the script leaves out is passed over.

    std::string At(std::string_view control) const { return std::string(m_panel) + "\\" + std::string(control); }
    // The hint goes as soon as the field is touched.
    void HideHint(std::string_view edit, std::string_view hint);

    // An account's name, without the blank that keyboards put behind a word that they propose.
    std::string AccountIn(std::string_view edit) const;

    // ---- What is typed. The first two tell the player what is wrong; a wrong phone or code says so too.

    bool CheckPhone(const std::string& phone) const;
    bool CheckCode(const std::string& code) const;

    // A button that sends codes counts down by its script, which reads whether one went out, also when the service
    // has refused it.
    void MarkCodeButton(std::string_view button, bool isSent);

    // ---- Where it goes on

    void ShowReply(const GatewayReply& reply) const; // why it didn't work
    static void Prompt(int text);                    // a line over the game
    void LogIn(const std::string& account, const std::string& password);
    void BackToLogin();
    // What these controls do, and the back key.
    void LeadBack(std::initializer_list<const char*> controls);
    template <class Window>
    void GoTo() // in this one's place
    {
        GUIFormManager::Instance().ShowClass<Window>();
        CloseM();
    }
    static void ShowAgeLimit();

    Register m_Register;

private:
    const char* m_panel = nullptr;
    std::vector<std::string> m_passwords;
};
