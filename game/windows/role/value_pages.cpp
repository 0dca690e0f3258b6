#include "game/windows/role/value_pages.h"

#include "game/data/language_texts.h"
#include "game/protocol/script_messages.h"

#include <fmt/format.h>

#include <array>
#include <cmath>

using namespace protocol;

namespace {

std::string SignedPercent(int64_t value)
{
    return fmt::format("{:+}%", value);
}

// ---- Properties

struct ValueRow {
    const char* edit;
    enum { Plain, OfMost, Range } kind;
    role_attr value, most = value; // of a range, the lower one first
};
constexpr ValueRow kValues[] = {
    {"HPEdit", ValueRow::OfMost, role_hp, role_max_hp},
    {"MPEdit", ValueRow::OfMost, role_mp, role_max_mp},
    {"WeightEdit", ValueRow::OfMost, role_weight, role_max_weight},
    {"RoleWareWeightEdit", ValueRow::OfMost, role_equip_weight, role_max_equip_weight},
    {"HandPowerEdit", ValueRow::OfMost, role_brawn, role_max_brawn},
    {"PhyDefEdit", ValueRow::Range, role_min_phy_def, role_max_phy_def},
    {"PhyAttacEdit", ValueRow::Range, role_min_phy_atk, role_max_phy_atk},
    {"MagicAttacEdit", ValueRow::Range, role_min_mag_atk, role_max_mag_atk},
    {"DaoAttacEdit", ValueRow::Range, role_min_tao_atk, role_max_tao_atk},
    {"MagicDefineEdit", ValueRow::Range, role_min_mag_def, role_max_mag_def},
    {"HitEdit", ValueRow::Plain, role_hit},
    {"MissEdit", ValueRow::Plain, role_miss},
    {"ExtremAtcEdit", ValueRow::Plain, role_burst},
    {"RoleLucky", ValueRow::Plain, role_luck_curse},
};

// In the order of "Edit0", "Edit1"…
constexpr const char* HEROPRONAME[] = {"职  业:", "经验值:", "生命值:", "魔法值:", "物  攻:", "魔  攻:", "道  攻:",
                                       "物  防:", "魔  防:", "命  中:", "闪  避:", "幸  运:", "暴  击:", "腕  力:"};

} // namespace

PropertyPage::PropertyPage(const std::string& ID, RDWndBase* parent, Whose whose) : RolePage(ID, parent, whose)
{
    const bool hasLayout = BuildPage();
    if (whose == Whose::Hero)
        LabelHeros();
    if (!hasLayout && whose == Whose::Player)
        return;
    for (const ValueRow& row : kValues)
        MakeShown(row.edit);
    MakeShown("ExpEdit");
    MakeShown("JobEdit");
}

void PropertyPage::LabelHeros() const
{
    constexpr int kLeft = -4, kUp = -3; // of the text in its background
    for (size_t i = 0; i < std::size(HEROPRONAME); ++i)
        if (RDWndBase* const label = Part(fmt::format("Edit{}", i))) {
            label->SetEnableM(false);
            label->SetTextColorM(RDColor(178, 151, 124, 255).Color());
            label->SetTextM(HEROPRONAME[i]);
        }
    for (const ValueRow& row : kValues)
        if (auto* const edit = Part<RDWndEdit>(row.edit))
            edit->SetEditImageOffset(kLeft, kUp);
    if (auto* const job = Part<RDWndEdit>("JobEdit"))
        job->SetEditImageOffset(kLeft, kUp);
}

void PropertyPage::ShowRole(const PlayerSelf& role)
{
    const bool isHero = m_whose == Whose::Hero;
    for (const ValueRow& row : kValues) {
        const int64_t value = role.GetProperty(row.value), most = role.GetProperty(row.most);
        const char* const between = row.kind == ValueRow::OfMost ? (isHero ? "/" : " / ") : (isHero ? "-" : " - ");
        if (Part(row.edit))
            SetChildText(row.edit, row.kind == ValueRow::Plain ? std::to_string(value)
                                                               : fmt::format("{}{}{}", value, between, most));
    }
    if (isHero) {
        if (const std::string& job = ProfessionOf(role.GetProperty(role_job)); !job.empty())
            SetChildText("JobEdit", job);
        return ShowHerosBars(role);
    }
    if (const std::optional<Growth> growth = GrowthOf(role))
        SetChildText("ExpEdit", fmt::format("{} / {}", role.GetProperty(role_exp), growth->UpgradeExp));
}

void PropertyPage::ShowHerosBars(const PlayerSelf& hero) const
{
    constexpr int kTexts = MultiLanguageManager::SPRINTF_TEXT, kHintWidth = 200;
    constexpr struct {
        const char* picture;
        role_attr value, most;
        int text;
        bool ofNothing; // is shown too
    } kBars[] = {{"RoleWareWeight", role_equip_weight, role_max_equip_weight, kTexts + 38, true},
                 {"WeightImage", role_weight, role_max_weight, kTexts + 37, true},
                 {"HPImage", role_hp, role_max_hp, kTexts + 36, false},
                 {"MPImage", role_mp, role_max_mp, kTexts + 35, false}};
    for (const auto& bar : kBars) {
        RDWndBase* const picture = Part(bar.picture);
        const int64_t value = hero.GetProperty(bar.value), most = hero.GetProperty(bar.most);
        if (!picture || (most == 0 && !bar.ofNothing))
            continue;
        FillBar(bar.picture, RatioOf(value, most));
        picture->SetHint(fmt::format("{}{} / {}", LanguageText(bar.text), value, most));
    }
    RDWndBase* const picture = Part("ExpImage");
    const std::optional<Growth> growth = picture ? GrowthOf(hero) : std::nullopt;
    if (!growth)
        return;
    const int64_t experience = hero.GetProperty(role_exp), needed = growth->UpgradeExp;
    FillBar("ExpImage", needed ? RatioOf(experience, needed) : 1);
    picture->ClearHint();
    if (needed == 0)
        return;
    picture->SetHintWidth(kHintWidth);
    picture->AddHint("经验：");
    picture->AddHint(fmt::format("{} / {}", experience, needed));
    picture->AddHint(fmt::format("{:.7g}%", float(experience) * 100 / float(needed)));
}

// ---- Status

StatusPage::StatusPage(const std::string& ID, RDWndBase* parent, Whose whose) : RolePage(ID, parent, whose)
{
    BuildPage();
    for (int i = 0, count = GetChildCount(); i < count; ++i)
        MakeShown(fmt::format("Edit{}", i));
}

std::string StatusPage::RecoveryText(int64_t value, int64_t usual)
{
    if (usual == 0)
        return "+0%";
    const float more = float(value) * 100 / float(usual) - 100;
    return fmt::format("{}{}%", more >= 0 ? "+" : "-", int64_t(std::abs(more)));
}

void StatusPage::ShowRole(const PlayerSelf& role)
{
    const std::optional<Growth> growth = GrowthOf(role);
    if (!growth)
        return;
    const auto write = [this](int edit, std::string text) {
        SetChildText(fmt::format("Edit{}", edit), std::move(text));
    };
    if (const std::string& job = ProfessionOf(role.GetProperty(role_job)); !job.empty())
        write(0, job);
    if (const PlayerSelf* const self = PlayerSelf::Get()) // the hero has none of his own
        write(1, std::to_string(self->GetPrestigeData()));
    write(2, fmt::format("{} / {}", role.GetProperty(role_exp), growth->UpgradeExp));
    write(4, RecoveryText(role.GetProperty(role_hp_rec), growth->HPRec));
    write(5, RecoveryText(role.GetProperty(role_mp_rec), growth->MPRec));
    write(6, RecoveryText(role.GetProperty(role_poison_rec), growth->Poison));
    write(7, SignedPercent(role.GetProperty(role_attack_speed_pct)));
    write(8, SignedPercent(role.GetProperty(role_move_speed_pct)));
    constexpr int kElements = 10, kFirstEdit = 9; // attack with the five, then defence
    for (int i = 0; i < kElements; ++i)
        write(kFirstEdit + i, std::to_string(role.GetProperty(role_attr(role_ele_1_atk + i))));
    if (m_whose == Whose::Hero)
        return;
    write(19, fmt::format("{} / {}", role.GetProperty(role_hp), role.GetProperty(role_max_hp)));
    write(20, fmt::format("{} / {}", role.GetProperty(role_mp), role.GetProperty(role_max_mp)));
}

// ---- Other values

OtherPage::OtherPage(const std::string& ID, RDWndBase* parent, Whose whose) : RolePage(ID, parent, whose)
{
    constexpr int kHerosIntimacy = MultiLanguageManager::U8TEXT + 148, kHerosGlory = kHerosIntimacy - 1;
    BuildPage();
    const bool isHero = whose == Whose::Hero;
    if (isHero)
        SetCanRevMsg(false);
    const std::array<std::string, 3> labels =
        isHero ? std::array<std::string, 3>{LanguageText(kHerosIntimacy), LanguageText(kHerosGlory)}
               : std::array<std::string, 3>{"亲密度：", "荣耀值：", "PK值："};
    for (size_t i = 0; i < labels.size() - isHero; ++i) {
        const std::string label = fmt::format("TEXT{}", i), value = fmt::format("Edit{}", i);
        if (RDWndBase* const text = Part(label)) {
            text->SetTextColorM(RDColor(210, 202, 102, 255).Color());
            text->SetTextM(labels[i]);
        }
        if (auto* const edit = Part<RDWndEdit>(value))
            edit->SetBNumber(true);
        SetChildText(value, "0");
        for (const std::string& ID : {label, value, fmt::format("EditBK{}", i)})
            if (RDWndBase* const control = Part(ID)) {
                control->SetEnableM(false);
                control->SetCanRevMsg(false);
            }
    }
    if (PlayerSelf* const role = Owner())
        role->SendPkg(PlayerCustomReq()); // for what isn't known yet
}

void OtherPage::ShowRole(const PlayerSelf& role)
{
    SetChildText("Edit0", std::to_string(role.m_RoleProperty.LoverRelation));
    SetChildText("Edit1", std::to_string(role.m_RoleProperty.Glory));
    if (m_whose == Whose::Player)
        SetChildText("Edit2", std::to_string(role.GetProperty(role_pk)));
}
