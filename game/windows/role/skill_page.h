// What the player or his hero can do, and what his class could learn besides, in pages of rows. The player carries
// skills from here onto his bars and gives them keys; those of the hero are switched on and off.
//
// A layout may leave out any control of a row: "Skill0", "Name0", "Level0", "Edit0", "Image0" and what the class names.
#pragma once

#include "game/stores/slot_collections.h"
#include "game/windows/role/role_page.h"

#include <array>
#include <cstdint>
#include <deque>
#include <vector>

struct SkillDB;

class SkillPage : public RolePage {
public:
    void UpDatedataM() override;
    void UpdataPage(int page);

    // "0.5" for a half: three places at most, without zeros at the end.
    static std::string RateText(uint32_t value, uint32_t most);

protected:
    struct Entry {
        const SkillDB* row = nullptr;           // none for one that has no place here: its row stays empty
        const PlayerSkillInfo* skill = nullptr; // none when he hasn't learned it
    };
    struct Kind {
        int rows, most; // of a page; and the last place that is shown
        uint8_t panel;  // SkillDB::HeroOrMasterPanel; 3 is both
        bool lastFirst; // by their places
    };
    SkillPage(const std::string& ID, RDWndBase* parent, Whose whose, Kind kind);

    // Named after its row; none when the layout left it out.
    template <class T = RDWndBase>
    T* OfRow(const char* name, int row) const
    {
        const RDWndBase* const rows = FindChildM("RoleSkillClipWnd");
        return dynamic_cast<T*>((rows ? rows : this)->FindChildM(name + std::to_string(row)));
    }
    void WriteRow(const char* name, int row, std::string text) const;
    const Entry* At(int row) const; // of the page that is seen; none behind the last one
    // Without an entry the row is empty.
    virtual void ShowRow(int row, const Entry* entry) = 0;
    std::string LevelText(const SkillDB& skill) const;
    void Refresh() { UpdataPage(m_CurPage); }

    const Kind m_kind;

private:
    void UpdataSkill(PlayerSelf& role);
    void AddUnknown(const PlayerSelf& role);
    void Turn(int by);

    std::vector<PlayerSkillInfo> m_skills; // as they are shown, in their order
    std::vector<Entry> m_entries;
    std::deque<ItemGUIDataCL> m_slots; // of the rows
    const int m_SkillLevel;            // is added to a skill's own
    int m_CurPage = 0, m_PageCount = 1;
    bool m_isListed = false;
};

class RoleSkill : public SkillPage {
public:
    RoleSkill(const std::string& ID, RDWndBase* parent);
    void UpDatedataM() override;

protected:
    void OnDestroy() override;

private:
    static Kind Measure();
    void ShowRow(int row, const Entry* entry) override;
    void ShowKey(int row, const Entry* entry) const;
    void ChooseKey(int row);
    void PickUp(int row) const;

    std::array<int64_t, SkillHotKeyData::SIZE + 1> m_KeyImgVec; // without a key, then one for each
    std::array<uint16_t, SkillHotKeyData::SIZE> m_shownKeys{};
};

class HeroSkill : public SkillPage {
public:
    HeroSkill(const std::string& ID, RDWndBase* parent);

private:
    void ShowRow(int row, const Entry* entry) override;
    void Switch(int row) const;
};
