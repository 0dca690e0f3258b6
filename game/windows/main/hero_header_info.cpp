// The head of the player's hero, which is there while he is out. What is dropped on it from the player's bag goes into
// the hero's.
#include "game/base/timer_manager.h"
#include "game/cells/item_window.h"
#include "game/data/growth_tables.h"
#include "game/data/language_texts.h"
#include "game/gui/hud.h"
#include "game/gui/mouse_manager.h"
#include "game/player/hero_companion.h"
#include "game/player/tools.h"
#include "game/stores/bag.h"
#include "game/stores/game_data_obsever.h"
#include "game/stores/prompts.h"
#include "game/windows/main/buff_info.h"

#include <fmt/format.h>

#include <array>

namespace {

using namespace protocol;

constexpr int kTexts = MultiLanguageManager::SPRINTF_TEXT, kOtherTexts = MultiLanguageManager::U8TEXT;

class HeroHeaderInfo : public HudWindow, private RolePropertyObsever {
public:
    HeroHeaderInfo(const std::string& ID, RDWndBase* parent) : HudWindow(ID, parent)
    {
        Build("HeroHeadInfo");
        CalSize();
        SetMoveWithLBM();
        MakeLabel("Level");
        MakeLabel("RoleName");
        for (const char* name : {"GUI_2", "HeaderImage", "RoleInnerForce"})
            if (RDWndBase* control = Part(name))
                control->SetCanRevMsg(false);
        for (const char* name : {"HeaderImage", "DummyImage"})
            if (auto* picture = Part<RDWndImage>(name)) {
                picture->SetCheckTexturePoint(0);
                picture->SetFitSize(true);
            }
        if (RDWndBase* drop = Part("DummyImage")) {
            drop->SetVisibleM(false);
            drop->SetDragItemIn(true);
            drop->SetOnLButtonUp([](EventDataD&) { TakeItem(); });
        }
        BuffRow::HidePlaces(*this);
    }

    // Beside the portrait presses are for the world.
    bool PtInWindowM(int x, int y) override { return RDRect(8, 3, 56, 48).PtInRect(x, y); }

    void UpDatedataM() override
    {
        const ItemGUIDataCL& carried = MouseManager::Instance().GetMouseGUIItemData();
        ShowChild("DummyImage", carried.HasData() && carried.GUIDInvalidata());
        if (const PlayerHeroCL* hero = PlayerHeroCL::Get()) {
            if (std::exchange(m_isStale, false))
                ShowHero(*hero);
            m_buffs.Show(*this, hero);
            const int64_t force = hero->GetProperty(role_inner_force), most = hero->GetProperty(role_max_inner_force);
            if (most != 0)
                FillBar("RoleInnerForce", std::min(GlideTo(m_RealTimeInnerForce, force, 0.08f) / float(most), 1.f));
            WritePair("InnerForceEdit", force, most);
        }
        HudWindow::UpDatedataM();
    }

private:
    void UpdataRoleProperty() override {}
    void UpdataHeroProperty() override { m_isStale = true; }

    static void TakeItem()
    {
        constexpr int kIsFull = kOtherTexts + 149;
        const ItemGUIDataCL* carried = ItemWindow::Dropped();
        if (!carried)
            return;
        const ITEM_INFO_64* item = GameItemData::Instance().GetItemInfoByID(carried->ItemGUID);
        const bool isPlayers = item && GameItemData::IsOf(*item, ItemOwner::Player);
        const bool isGiven = isPlayers && BagTools::GiveToHero(item->guid);
        if (isPlayers && !isGiven)
            Prompts::AddSysMsg(LanguageText(kIsFull));
        isGiven ? MouseManager::Instance().PutMouseGUIItem(nullptr) : void(MouseManager::Instance().RestoreDrag());
    }

    void ShowHero(const PlayerHeroCL& hero)
    {
        constexpr int kFirstJob = kOtherTexts + 150;
        SetChildText("Level", std::to_string(hero.GetProperty(role_level)));
        SetChildText("RoleName", hero.name());
        const int64_t portrait = Tools::GetTeamHeaderImageID(int32_t(hero.m_RoleProperty.Header), hero.Gender());
        if (auto* picture = Part<RDWndImage>("HeaderImage"); picture && portrait)
            picture->SetImageID(portrait);
        if (const int64_t job = hero.GetProperty(role_job); job >= job_warrior && job <= job_tao)
            SetChildText("HeroJob", LanguageText(kFirstJob + int(job - job_warrior)));

        const int64_t health = hero.GetProperty(role_hp), mostHealth = hero.GetProperty(role_max_hp);
        const int64_t mana = hero.GetProperty(role_mp), mostMana = hero.GetProperty(role_max_mp);
        const HeroDB* growth =
            HeroDBMgr::Instance().Get(uint32_t(hero.GetProperty(role_level)), uint8_t(hero.GetProperty(role_job)));
        const int64_t experience = hero.GetProperty(role_exp), needed = growth ? int64_t(growth->UpgradeExp) : 0;
        if (mostHealth != 0)
            FillBar("RoleHP", ShareOf(health, mostHealth));
        if (mostMana != 0)
            FillBar("RoleMP", ShareOf(mana, mostMana));
        if (growth)
            FillBar("RoleEXP", ShareOf(experience, needed, 1));
        WritePair("HPEdit", health, mostHealth);
        if (mostMana != 0)
            WritePair("MPEdit", mana, mostMana);
        if (mostHealth != 0 && mostMana != 0 && growth)
            ShowHints({fmt::format("{} {} / {}", LanguageText(kTexts + 40), health, mostHealth),
                       fmt::format("{} {} / {}", LanguageText(kTexts + 41), mana, mostMana),
                       fmt::format("{}{:.7g}%", LanguageText(kTexts + 39),
                                   needed ? float(experience) * 100 / float(needed) : 100.f)});
    }

    // All bars say the same.
    void ShowHints(const std::array<std::string, 3>& lines) const
    {
        constexpr int kWidth = 150;
        for (const char* name : {"RoleHP", "RoleMP", "RoleEXP"})
            if (RDWndBase* bar = Part(name)) {
                bar->SetHintWidth(kWidth);
                bar->ClearHint();
                for (const std::string& line : lines)
                    bar->AddHint(line);
            }
    }

    bool m_isStale = true;
    float m_RealTimeInnerForce = -1;
    BuffRow m_buffs;
};

HUD_PART(HeroHeaderInfo);

} // namespace
