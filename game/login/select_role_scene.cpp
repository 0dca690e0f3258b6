#include "game/login/select_role_scene.h"

#include "game/base/not_built.h"
#include "game/gui/gui_form_manager.h"
#include "game/login/create_role.h"
#include "game/login/select_role.h"
#include "game/login/title_music.h"

void SelectRoleSceneManager::Show()
{
    NotBuilt("the scene behind the choice of roles");
    if (SelectRole* const choice = GUIFormManager::Instance().GetClass<SelectRole>())
        choice->SetVisibleM(true);
    if (CreateRole* const creation = GUIFormManager::Instance().GetClass<CreateRole>())
        creation->SetVisibleM(true);
    PlayChooseRoleMusic();
}

void SelectRoleSceneManager::Hide() {}

void SelectRoleSceneManager::Close()
{
    m_Job = m_Gender = 0;
}

void SelectRoleSceneManager::Release()
{
    Close();
}

void SelectRoleSceneManager::SetRole(int job, int gender)
{
    m_Job = job;
    m_Gender = gender;
}
