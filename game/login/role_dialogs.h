// Two dialogs over the choice of roles: whether a role is really to go, and which deleted one is to come back.
#pragma once

#include "game/login/login_window.h"
#include "game/protocol/role_records.h"

#include <vector>

class DeleteRoleWnd : public LoginWindow {
public:
    DeleteRoleWnd(const std::string& ID, RDWndBase& parent, uint64_t guid, const std::string& roleName);
};

class RecoverRoleList : public LoginWindow {
public:
    using Roles = std::vector<protocol::ROLE_INFO_LOCAL>;

    RecoverRoleList(const std::string& ID, RDWndBase& parent);
    void UpdateRoleList(const Roles& roles);

private:
    void Select(int row);
    void Recover();
    RDWndBase* Row(int row);

    Roles m_roles;
    int m_SelectIndex = -1;
};
