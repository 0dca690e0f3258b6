// The choice of a role: up to three in their places, deleted ones that can come back, and the ways on and back.
#pragma once

#include "game/login/login_window.h"
#include "game/protocol/role_records.h"

#include <array>
#include <cstdint>
#include <vector>

class SelectRole : public LoginWindow {
public:
    using Role = protocol::ROLE_INFO_LOCAL;
    static constexpr int SELECTR_ROLE_COUNT = 3;

    explicit SelectRole(const std::string& ID);

    // ---- What the login server says

    void ClearRole();
    void AddSelectRole(const Role& role);
    void AddRecoverRole(const Role& role) { m_RecoverRoleList.push_back(role); }
    void SetSelectRoleGUID(uint64_t guid);
    void DeleteRole(uint64_t guid);
    void OnReconverRole(uint64_t guid);

    // ---- What the player and the scripts do

    void OnSelect(int index, bool keepsScene = false); // none for a place without a role
    void OnLButEnterGame();
    void OnLButCreateRole();
    void OnDeletRole(int index); // asks first
    void ResetRole_OnLButtonUp();
    void Back_OnLButtonUp();
    const std::vector<Role>& GetSelectRoleList() const { return m_SelectRoleList; }
    const std::vector<Role>& GetRecoverRoleList() const { return m_RecoverRoleList; }

    void UpDatedataM() override;
    void CloseM() override;

private:
    void ShowRole(int place);
    void EnterGame(const Role& role);
    void TellScripts() const;

    std::vector<Role> m_SelectRoleList, m_RecoverRoleList;
    int m_SelecltIndex = -1;
    bool m_isListed = false; // until then nobody knows which places are free
};

// Deleted roles are kept for some days.
constexpr bool CanBeRecovered(const protocol::ROLE_BRIEF_INFO& role)
{
    return role.status == 2 || role.status == 4;
}
constexpr bool IsListed(const protocol::ROLE_BRIEF_INFO& role)
{
    return role.status != 3;
}

// One entry at a time is asked for; an answer that doesn't come within ten seconds ends the connection.
class EnterRequest {
public:
    static void Send(uint64_t role);
    // Once a frame, while a window waits for it.
    static void Watch(int cloudReport, const char* cloudText);
};
