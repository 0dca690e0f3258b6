#include "game/login/create_role.h"

#include "game/data/language_texts.h"
#include "game/data/name_lists.h"
#include "game/data/prohibited_words.h"
#include "game/framework/managers.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/gui_form_manager.h"
#include "game/login/age_limit.h"
#include "game/login/leave_game.h"
#include "game/login/select_role.h"
#include "game/login/select_role_scene.h"
#include "game/lua/lua_manager.h"
#include "game/net/net_module.h"
#include "game/protocol/login_messages.h"
#include "game/session/game_status.h"

CreateRole::CreateRole(const std::string& ID) : LoginWindow(ID)
{
    SetVisibleM(false); // until the scene behind it is there
    SelectRoleSceneManager::Instance().SetShowIdle(false);
    GUIFormManager::Instance().CloseClass<AgeLimit>();
    OpenScript("CreateRole");
    OnChildClick("Create", [this] { Create(); });
    OnChildClick("Back", [this] { Back(); });
    if (auto* const name = Part<RDWndEdit>("RoleName")) {
        constexpr int kLongest = 14;
        name->SetMaxCharNum(kLongest);
        name->SetActiveM(true);
    }
    const auto drawName = [this] { SetChildText("RoleName", NameManager::Instance().RandomName(m_Gender)); };
    OnChildClick("Randombutton", drawName);
    for (int job = 1; job <= 4; ++job) {
        const std::string number = std::to_string(job - 1);
        const auto choose = [this, job](EventDataD&) { SelectJob(job); };
        OnChildClick("RoleCreate" + number, choose);
        for (const std::string& label : {"RoleTextBG" + number, "RoleTextBG" + number + "\\Text"})
            if (RDWndBase* const text = GetChildM(label))
                text->SetOnLButtonDown(choose);
    }
    const auto chooseGender = [this, drawName](int gender) {
        if (m_Gender == gender)
            return;
        SelectGender(gender);
        drawName();
    };
    OnChildClick("ButtonMale", [chooseGender] { chooseGender(1); });
    OnChildClick("ButtonFemale", [chooseGender] { chooseGender(2); });
    drawName();
    SelectJob(LuaManager::Instance().GetLuaGlobal("DefaultJob", 1));
}

// By its buttons, which show it.
void CreateRole::Choose(const Choice& choice)
{
    m_RoleNum = choice.roles;
    m_CreateRole = choice.isAskedFor;
    for (const std::string& button : {"RoleCreate" + std::to_string(choice.job - 1),
                                      std::string(choice.gender == 1 ? "ButtonMale" : "ButtonFemale")})
        for (const int event : {mouse_lbUp, mouse_lbClick})
            if (RDWndBase* const pressed = Part(button))
                pressed->RaiseEventM(event);
    SetChildText("RoleName", choice.name);
}

void CreateRole::SelectJob(int job)
{
    m_SelectJob = job;
    SelectRoleSceneManager::Instance().SetRole(job, m_Gender);
}

void CreateRole::SelectGender(int gender)
{
    m_Gender = gender;
    SelectRoleSceneManager::Instance().SetRole(m_SelectJob, gender);
}

void CreateRole::Create()
{
    const std::string name = ChildText("RoleName");
    if (name.find(' ') != std::string::npos)
        return MessageBox::Tell(LanguageText(297));
    GameStatus::Instance().m_PlayerSelfName = name;
    if (!m_CreateRole)
        m_CreateRole = RequestNewRole(name, m_SelectJob, m_Gender);
}

bool CreateRole::IsEnterGameWithCreatedRole()
{
    return LuaManager::Instance().GetLuaGlobal("CreateRole_EnterGameWithCreatedRole", 0) != 0;
}

void CreateRole::EnterGameWithCreatedRole(uint64_t guid)
{
    GameStatus::Instance().m_ShowSelectRole = false;
    EnterRequest::Send(guid);
}

void CreateRole::Back()
{
    if (m_RoleNum > 0)
        Client::Instance().FSM.Transition(GameState::SelectRole);
    else
        LeaveGame::BackFromRoles();
}

void CreateRole::UpDatedataM()
{
    EnterRequest::Watch(10503, "F(CreateRole:UpDatedataM) game net disconnected for CreateRole timeout");
    EnableChild("Create", !GameStatus::Instance().m_WaitEnterGame);
    LoginWindow::UpDatedataM();
}

void CreateRole::CloseM()
{
    LoginWindow::CloseM();
    SelectRoleSceneManager::Instance().Close();
}

bool RequestNewRole(const std::string& name, int job, int gender, int hair, int hairColor, int head)
{
    if (name.empty() || ProhibitWordCfgMgr::Instance().IsBanAccountWordRegex(name)) {
        MessageBox::Tell(LanguageText(184));
        return false;
    }
    protocol::CreateRoleReq request;
    protocol::ROLE_BRIEF_INFO& role = request.createrole;
    role.name = name;
    role.job = uint8_t(job);
    role.gender = uint8_t(gender);
    role.hair = uint8_t(hair);
    role.hair_color = uint8_t(hairColor);
    role.head = uint8_t(head);
    return Modules::Net()->Send(request);
}
