#include "game/windows/main/player_header_info.h"

#include "common/text.h"
#include "game/base/timer_manager.h"
#include "game/data/language_texts.h"
#include "game/data/look_tables.h"
#include "game/data/skill_tables.h"
#include "game/gui/hud.h"
#include "game/player/player_self.h"
#include "game/player/tools.h"
#include "game/roles/player.h"
#include "game/windows/main/buff_info.h"

#include <fmt/format.h>

HUD_PART(PlayerHeaderInfo);
HUD_PART(MobileBuffPanel);

PlayerHeaderInfo::PlayerHeaderInfo(const std::string& ID, RDWndBase* parent) : HudWindow(ID, parent)
{
    NoteNews();
    Build("PlayerHeaderInfo");
    MakeLabel("PlayerName");
    MakeLabel("PlayerLevel");
    if (auto* portrait = Part<RDWndImage>("HeaderImage"))
        portrait->SetFitSize(true);
    CalSize();
}

void PlayerHeaderInfo::UpDatedataM()
{
    if (const Player* role = PlayerSelf::Get()) {
        if (TakeNews() || m_shownRole != role->GetID())
            ShowRole(*role);
        ShowBuffCount(*role);
    }
    RDWndBase::UpDatedataM();
}

void PlayerHeaderInfo::ShowRole(const Player& role)
{
    using namespace protocol;
    m_shownRole = role.GetID();
    const AvatarDB* look = TurnedInto(role);
    const auto& values = role.m_RoleProperty.Property;
    SetChildText("PlayerName", look && look->NameShow && look->ModifyName ? look->Name : role.name());
    SetChildText("PlayerLevel",
                 std::to_string(look && look->ChangeLevel ? int64_t(look->ChangeLevel) : values[role_level]));
    if (auto* portrait = Part<RDWndImage>("HeaderImage"))
        portrait->SetImageID(look && look->ModifyHead
                                 ? int64_t(look->Head)
                                 : Tools::GetTeamHeaderImageID(int32_t(role.m_RoleProperty.Header), role.Gender()));
    constexpr struct {
        const char *bar, *text;
        role_attr value, most;
    } kBars[] = {{"PlayerHP", "HPEdit", role_hp, role_max_hp},
                 {"PlayerMP", "MPEdit", role_mp, role_max_mp},
                 {"PlayerInnerForce", "InnerForceEdit", role_inner_force, role_max_inner_force}};
    for (const auto& bar : kBars) {
        FillBar(bar.bar, ShareOf(values[bar.value], values[bar.most]));
        WritePair(bar.text, values[bar.value], values[bar.most]);
    }
}

void PlayerHeaderInfo::ShowBuffCount(const Player& role)
{
    int count = 0;
    ForEachShownBuff(role, [&](const RoleBuffState&, const BuffDB&) { ++count; });
    if (std::exchange(m_shownBuffs, count) == count)
        return;
    SetChildText("BuffButton", common::FillText(LanguageText(MultiLanguageManager::SPRINTF_TEXT + 31), {count}));
    SetChildText("BuffButton2", fmt::format("BUFFX{}", count));
}

// ---- MobileBuffPanel

void MobileBuffPanel::Row::Show(bool on) const
{
    for (RDWndBase* control : {static_cast<RDWndBase*>(icon.Get()), static_cast<RDWndBase*>(line.Get()), name.Get(),
                               time.Get(), description.Get()})
        if (control && control->GetVisibleM() != on)
            control->SetVisibleM(on);
}

MobileBuffPanel::MobileBuffPanel(const std::string& ID, RDWndBase* parent) : HudWindow(ID, parent)
{
    Build("MobileBuffPanel");
    m_pBackImage = Part("Img_Bg");
    RDWndBase* back = m_pBackImage.Get();
    if (!back)
        return;
    for (size_t i = 0; i < kMost; ++i) {
        const auto find = [&](const char* name) { return back->FindChildM(fmt::format("{}{}", name, i + 1)); };
        m_rows[i] = {dynamic_cast<RDWndImage*>(find("BuffImage")), dynamic_cast<RDWndImage*>(find("Line")),
                     find("BuffName"), find("BuffTime"), find("BuffDesc")};
    }
    Refresh();
}

void MobileBuffPanel::UpDatedataM()
{
    const uint32_t now = TimerManager::Instance().g_curTime;
    if (now - m_LastUpdataTick >= 501) {
        m_LastUpdataTick = now;
        Refresh();
    }
    RDWndBase::UpDatedataM();
}

void MobileBuffPanel::Refresh()
{
    RDWndBase* back = m_pBackImage.Get();
    if (!back)
        return;
    const auto write = [](const WndRef& control, std::string text) {
        if (RDWndBase* there = control.Get(); there && there->GetTextM() != text)
            there->SetTextM(std::move(text));
    };
    size_t shown = 0;
    if (const Player* role = PlayerSelf::Get()) {
        const auto show = [&](const RoleBuffState& state, const BuffDB& buff) {
            if (shown == kMost)
                return;
            const Row& row = m_rows[shown++];
            if (RDWndImage* icon = row.icon.Get())
                icon->SetImageID(buff.Icon);
            write(row.name, buff.Name);
            write(row.time, BuffTime::Of(state, buff).Text());
            write(row.description, WithBreaksAs(buff.Tips, "\n"));
            row.Show(true);
        };
        ForEachShownBuff(*role, std::ref(show)); // without room of its own
    }
    for (size_t i = shown; i < kMost; ++i)
        m_rows[i].Show(false);
    if (back->GetVisibleM() != (shown > 0))
        back->SetVisibleM(shown > 0);
}
