// The titles that a role has, and those that it might earn. One of them can be worn over the head; whether it is, the
// server says.
#pragma once

#include "game/windows/role/role_page.h"

#include <cstdint>
#include <string>
#include <vector>

struct TitleDB;

class TitlePage : public RolePage {
public:
    void UpDatedataM() override;

protected:
    struct Title {
        const TitleDB* row;
        bool isOwned;
    };
    TitlePage(const std::string& ID, RDWndBase* parent, Whose whose);
    // Those of the role come first. The chosen one may have another place than before, or none.
    virtual void ShowList(const std::vector<Title>& titles) = 0;
    void Choose(uint16_t id);
    uint16_t Chosen() const { return m_chosen; }

private:
    const std::vector<int32_t>& Owned() const;
    const Title* Find(uint16_t id) const;
    void TitleDataUpdata();
    void ShowDescription() const;
    void Wear(uint16_t id) const;
    void ShowRole(const PlayerSelf& role) override;

    std::vector<int32_t> m_owned; // as they are shown
    std::vector<Title> m_titles;
    uint16_t m_chosen = 0;
    bool m_isListed = false;
};

// Each title has a button.
class PlayerTitle : public TitlePage {
public:
    PlayerTitle(const std::string& ID, RDWndBase* parent);

private:
    void ShowList(const std::vector<Title>& titles) override;
    RDWndBase* Button(int number) const;

    uint32_t m_textColor = 0; // of those that he has
};

// Each title is a line.
class HeroTitle : public TitlePage {
public:
    HeroTitle(const std::string& ID, RDWndBase* parent);

private:
    void ShowList(const std::vector<Title>& titles) override;
};
