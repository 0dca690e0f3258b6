#include "game/windows/main/defend_windows.h"

// The security lock: a password of the player's own that guards his things. An icon beside his head leads to it, a
// panel to its four forms. The server knows whether the role is locked; what is typed goes there as a digest.
#include "common/digest.h"
#include "common/encoding.h"
#include "game/data/language_texts.h"
#include "game/gui/controls/game_window.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/hud.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/net/submit_form.h"
#include "game/player/player_self.h"
#include "game/protocol/protocol_tools.h"
#include "game/session/game_status.h"
#include "game/stores/chat_data.h"
#include "game/stores/line_watch.h"
#include "game/stores/server_notices.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <iterator>
#include <span>
#include <string>
#include <vector>

namespace {

constexpr uint32_t kCopper = 0xffc08b63, kPale = 0xbcc0bcbc;

bool HasPassword()
{
    return GameStatus::Instance().m_DefendPasswordState;
}

bool IsLocked()
{
    return PlayerSelf::Get() && GameStatus::Instance().m_DefendLockState;
}

RDWndBase* OpenWindow(std::string_view ID)
{
    RDWndBase* window = UIManager::The().GetDeskTopM()->FindChildM(ID);
    return window && window->IsLiveM() ? window : nullptr;
}

// ---- The forms

struct Field {
    const char *edit, *label;
    int caption, missing; // numbers of texts
};

struct Form {
    const char *window, *script;
    int description, done;
    std::array<Field, 3> fields; // up to the old password, the new one, and that again
    int tooShort = 0, tooLong = 0, differs = 0;

    int Count() const
    {
        return int(std::ranges::count_if(fields, [](const Field& field) { return field.edit; }));
    }
};

constexpr Form kForms[] = {
    {"DefendSetpsd",
     "设置密码",
     284,
     281,
     {{{"EditPassword", "Password", 283, 279}, {"EditPasswordC", "PasswordC", 282, 513}}},
     485,
     484,
     512},
    {"DefendModifypsd",
     "修改密码",
     295,
     291,
     {{{"EditPasswordO", "PasswordO", 294, 516},
       {"EditPassword", "Password", 293, 293},
       {"EditPasswordC", "PasswordC", 292, 515}}},
     487,
     486,
     514},
    {"DefendRemovepsd", "取消密码保护", 286, 285, {{{"EditPassword", "Password", 279, 279}}}},
    {"DefendUnlock", "解锁", 280, 277, {{{"EditPassword", "Password", 279, 279}}}},
};
enum Step { ToSet, ToModify, ToRemove, ToUnlock };

class LockForm : public GameWindow {
public:
    explicit LockForm(const Form& form) : GameWindow(form.window), m_form(form)
    {
        constexpr int kLongest = 20;
        Build();
        SetIsESCClose(true);
        AddFlagsM(flg_wndBase_autoTop);
        Label("Desc", form.description);
        for (int i = 0; i < form.Count(); ++i) {
            Label(form.fields[size_t(i)].label, form.fields[size_t(i)].caption);
            if (RDWndEdit* edit = Edit(i)) {
                edit->SetIsPassWord(true);
                edit->SetMaxCharNum(kLongest);
            }
        }
        for (const char* name : {"Close", "Cancel"})
            OnChildClick(name, [this] { CloseM(); });
        OnChildClick("Ok", [this] { Submit(); });
    }

    void OnResult(const std::string& result);

    // Typing goes to the first field once the window is open.
    void UpDatedataM() override
    {
        if (!m_isReady && (GetMagicUIType() == 0 || IsMagicEnd()) && !IsEndClose()) {
            m_isReady = true;
            if (RDWndEdit* first = Edit(0))
                first->SetActiveM(true);
        }
        if (m_line.WasCut())
            EnableChild("Ok", true);
        GameWindow::UpDatedataM();
    }

private:
    RDWndEdit* Edit(int field) const { return Part<RDWndEdit>(m_form.fields[size_t(field)].edit); }

    void Label(const char* name, int text)
    {
        RDWndBase* label = FindChildM(name);
        if (auto* rich = dynamic_cast<RDWndRichEdit*>(label)) {
            rich->SetTextColorM(kCopper);
            rich->AppendString(LanguageText(text));
        } else if (label) {
            label->SetTextM(LanguageText(text));
        }
        if (label)
            label->SetCanRevMsg(false);
    }

    void Refuse(const std::string& text) const
    {
        auto* box = new MessageBox(fmt::format("{}_MessageBox", GetIDM()), MESSAGE_DEFAULT, MESSAGE_STYLE_OK);
        box->SetIsESCClose(true);
        box->SetMessageText(text);
    }

    // Empty when all is well. The old password has whatever length it has.
    std::string FaultOf(std::span<const std::string> typed) const
    {
        constexpr size_t kShortest = 4, kLongest = 8;
        const bool repeats = m_form.differs != 0;
        for (size_t i = 0; i < typed.size(); ++i) {
            if (typed[i].empty())
                return LanguageText(m_form.fields[i].missing);
            const size_t length = common::Utf16Length(typed[i]);
            const bool isNew = repeats && i + 2 == typed.size();
            if (isNew && (length < kShortest || length > kLongest))
                return length < kShortest ? fmt::format("{}{}。", LanguageText(m_form.tooShort), kShortest)
                                          : fmt::format("{}{}。", LanguageText(m_form.tooLong), kLongest);
            if (isNew && typed[i].find(' ') != std::string::npos) // pasted with it, he wouldn't know of it
                return "密码里不能有空格。";
        }
        return repeats && typed.back() != typed[typed.size() - 2] ? LanguageText(m_form.differs) : std::string();
    }

    void Submit()
    {
        std::vector<std::string> typed;
        for (int i = 0; i < m_form.Count(); ++i)
            typed.push_back(Edit(i) ? Edit(i)->GetTextM() : std::string());
        const std::string fault = FaultOf(typed);
        if (fault.empty() || m_form.differs == 0)
            for (int i = 0; i < m_form.Count(); ++i)
                if (RDWndEdit* edit = Edit(i))
                    edit->SetTextM("");
        if (!fault.empty())
            return Refuse(fault);
        protocol::SubmitForm form{.script_name = m_form.script, .function_name = "main"};
        if (m_form.differs != 0)
            typed.pop_back();
        for (const std::string& password : typed)
            form.info.push_back(protocol::ProtocolTools::GetParmInfo(common::Md5Hex(password)));
        SendSubmitForm(std::move(form));
        EnableChild("Ok", false);
    }

    const Form& m_form;
    bool m_isReady = false;
    LineWatch m_line;
};

void Toggle(const Form& form)
{
    if (RDWndBase* open = OpenWindow(form.window))
        open->CloseOrBringUp();
    else
        new LockForm(form);
}

// ---- The panel

class DefendPanel : public GameWindow {
public:
    DefendPanel() : GameWindow("DefendPanel")
    {
        Build();
        SetIsESCClose(true);
        AddFlagsM(flg_wndBase_autoTop);
        for (const char* name : {"Close", "Cancel"})
            OnChildClick(name, [this] { CloseM(); });
        UpdateButtonStatus();
    }

    void UpdateButtonStatus()
    {
        Offer("BtnSet", HasPassword() ? 290 : 289, true, kForms[HasPassword() ? ToModify : ToSet]);
        Offer("BtnUnlock", 288, HasPassword() && IsLocked(), kForms[ToUnlock]);
        Offer("BtnRemove", 287, HasPassword(), kForms[ToRemove]);
    }

private:
    void Offer(const char* name, int caption, bool on, const Form& form)
    {
        RDWndBase* button = FindChildM(name);
        if (!button)
            return;
        button->SetTextM(LanguageText(caption));
        button->SetTextColorM(on ? kCopper : kPale);
        button->SetEnableM(on);
        button->SetOnLButtonClick([&form](EventDataD&) { Toggle(form); });
    }
};

// ---- The icon beside the player's head

class DefendIcon : public GameWindow {
public:
    DefendIcon(const std::string& ID, RDWndBase* parent) : GameWindow(ID, parent)
    {
        Build();
        if (auto* button = Part<RDWndButton>("BtnDefend")) {
            button->SetButtonShine(true);
            button->SetOnLButtonClick([this](EventDataD&) { OnTap(); });
        }
    }
    bool PtInWindowM(int, int) override { return false; } // only its button is touched

private:
    void OnTap()
    {
        if (!HasPassword())
            Toggle(kForms[ToSet]);
        else if (IsLocked())
            Toggle(kForms[ToUnlock]);
        else
            CloseM();
    }
};

HUD_PART(DefendIcon);

void LockForm::OnResult(const std::string& result)
{
    if (!result.empty()) {
        EnableChild("Ok", true);
        m_isReady = false;
        return;
    }
    const auto which = &m_form - kForms;
    if (which == ToSet || which == ToRemove)
        GameStatus::Instance().m_DefendPasswordState = which == ToSet;
    CloseM();
    RDWndBase* icon = Hud::Find("DefendIcon");
    const bool isOpen = PlayerSelf::Get() && !IsLocked();
    if (which == ToUnlock && !(icon && isOpen))
        return;
    if (icon && isOpen && which != ToRemove)
        icon->CloseM();
    ChatDataMgr::Instance().AddSystemInfo(LanguageText(m_form.done));
    if (auto* panel = dynamic_cast<DefendPanel*>(OpenWindow("DefendPanel")))
        panel->UpdateButtonStatus();
}

// ---- What the server asks for and answers

void Show(const std::string& form)
{
    if (form == kForms[ToUnlock].script) {
        if (!OpenWindow(kForms[ToUnlock].window))
            new LockForm(kForms[ToUnlock]);
    } else if (!OpenWindow("DefendPanel")) {
        new DefendPanel;
    }
}

void Answer(const std::string& script, const std::string& result)
{
    const auto form = std::ranges::find(kForms, script, &Form::script);
    if (form != std::end(kForms))
        if (auto* window = dynamic_cast<LockForm*>(OpenWindow(form->window)))
            window->OnResult(result);
}

} // namespace

void ToggleDefendWindow()
{
    if (!HasPassword() || IsLocked())
        Toggle(kForms[HasPassword() ? ToUnlock : ToSet]);
    else if (RDWndBase* open = OpenWindow("DefendPanel"))
        open->CloseOrBringUp();
    else
        new DefendPanel;
}

namespace {

const bool s_fillsShowLock = ServerNotices::ShowLock.Fill(Show) && ServerNotices::AnswerLock.Fill(Answer);

} // namespace
