// Asks for a line of text. What happens with it depends on the box's type: a request to a feature, a message to the
// server made of the text, or the answer to the server's own question. The layout or script "InputBox" builds its look.
#pragma once

#include "game/base/door.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/wnd_ref.h"

#include <array>
#include <string>

enum eInputBoxType : int {
    eInputBoxType_AllyAdd,
    eInputBoxType_EnemyAdd,
    eInputBoxType_MemberAdd,
    eInputBoxType_FamilyInputName,
    eInputBoxType_TitleCreate,
    eInputBoxType_TitleEdit, // of the title in the window's param
    eInputBoxType_FamilyQuit,
    eInputBoxType_BeKick,
    eInputBoxType_AddFriendReq,
    eInputBoxType_AddTeamPlayer,
    eInputBoxType_DelTeamPlayer,
    eInputBoxType_ExchangeMoney,
    eInputBoxType_FamilyWarReq,
    eInputBoxType_CastleWarReq,
    eInputBoxType_ApprenticeMaster,
    eInputBoxType_ReqMarry,
    eInputBoxType_DropGold,
    eInputBoxType_SAVEMONEY,
    eInputBoxType_OUTMONEY,
    eInputBoxType_SERVERINPUTBOX,
    eInputBoxType_BlockListAdd,
};
enum eInputBoxStyle : int { eInputBoxStyle_None, eInputBoxStyle_PopDlg };

class InputBox : public RDWndBase {
public:
    InputBox(std::string ID, RDWndBase* parent, eInputBoxType type, eInputBoxStyle style = eInputBoxStyle_PopDlg);
    // The usual one, in front of everything.
    static InputBox& Open(eInputBoxType type, int longest, std::string title);

    // For a player's name.
    static void AskForName(eInputBoxType type, std::string title, std::string name = {});

    void SetInputBoxTitle(std::string title);
    void SetInputBoxText(std::string text);
    void SetTextMaxCharNum(int width);
    void SetServerInputBoxID(int id) { m_ServerInputBoxID = id; } // of the server's question

    void ConfirmBtn_OnLButtonUp();
    void CancelBtn_OnLButtonUp();

    // What a feature does with the text. False keeps the box open for another try.
    struct Request {
        eInputBoxType type;
        Door<bool(InputBox&, const std::string& text)> send;
    };
    static inline std::array<Request, 12> Requests{{
        {eInputBoxType_AllyAdd, Door<bool(InputBox&, const std::string&)>{"allied families"}},
        {eInputBoxType_EnemyAdd, Door<bool(InputBox&, const std::string&)>{"hostile families"}},
        {eInputBoxType_MemberAdd, Door<bool(InputBox&, const std::string&)>{"inviting into the family"}},
        {eInputBoxType_FamilyInputName, Door<bool(InputBox&, const std::string&)>{"naming a new family"}},
        {eInputBoxType_TitleCreate, Door<bool(InputBox&, const std::string&)>{"new titles in the family"}},
        {eInputBoxType_TitleEdit, Door<bool(InputBox&, const std::string&)>{"renaming titles in the family"}},
        {eInputBoxType_FamilyQuit, Door<bool(InputBox&, const std::string&)>{"leaving the family"}},
        {eInputBoxType_BeKick, Door<bool(InputBox&, const std::string&)>{"words after leaving the family"}},
        {eInputBoxType_AddFriendReq, Door<bool(InputBox&, const std::string&)>{"asking for a friend"}},
        {eInputBoxType_AddTeamPlayer, Door<bool(InputBox&, const std::string&)>{"inviting into the team"}},
        {eInputBoxType_DelTeamPlayer, Door<bool(InputBox&, const std::string&)>{"sending away from the team"}},
        {eInputBoxType_BlockListAdd, Door<bool(InputBox&, const std::string&)>{"blocking someone in the chat"}},
    }};
    static bool FillRequest(eInputBoxType type, Door<bool(InputBox&, const std::string&)>::Call send);
    static inline Door<int64_t()> PlayerMoney{"the player's money"};

protected:
    void OnDestroy() override;

private:
    bool Submit(const std::string& text); // whether the box closes

    RefTo<RDWndEdit> m_pTitleEdit, m_pTextEdit;
    eInputBoxType m_Type;
    int m_ServerInputBoxID = 0;
};
