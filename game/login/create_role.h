// A new role: one of four jobs, a gender and a name.
#pragma once

#include "game/login/login_window.h"

#include <cstdint>
#include <string>

class CreateRole : public LoginWindow {
public:
    explicit CreateRole(const std::string& ID);

    int m_RoleNum = 0;         // those that the account has
    bool m_CreateRole = false; // the request waits for its answer

    // What was typed and chosen, again in a window that takes this one's place.
    struct Choice {
        std::string name;
        int job, gender, roles;
        bool isAskedFor;
    };
    Choice Chosen() const { return {ChildText("RoleName"), m_SelectJob, m_Gender, m_RoleNum, m_CreateRole}; }
    void Choose(const Choice& choice);

    void SelectJob(int job);
    void SelectGender(int gender);
    void EnterGameWithCreatedRole(uint64_t guid);
    // The scripts want a new role to enter at once.
    static bool IsEnterGameWithCreatedRole();

    void UpDatedataM() override;
    void CloseM() override;

private:
    void Create();
    void Back();

    int m_SelectJob = -1;
    int m_Gender = 1; // 1 male, 2 female
};

// Asks the server for a role. False, with a box, for a name that can't be.
bool RequestNewRole(const std::string& name, int job, int gender, int hair = 0, int hairColor = 0, int head = 0);
