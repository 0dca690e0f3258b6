#include "game/windows/main/hud_window.h"

#include "game/data/language_texts.h"
#include "game/data/look_tables.h"
#include "game/gui/controls/game_window.h"
#include "game/roles/role.h"

#include <fmt/format.h>

#include <algorithm>

float ShareOf(int64_t part, int64_t whole, float ofNothing)
{
    return whole > 0 ? std::clamp(float(double(part) / double(whole)), 0.f, 1.f) : ofNothing;
}

float GlideTo(float& shown, int64_t value, float share)
{
    if (shown < 0)
        shown = float(value);
    else if (int64_t(shown) != value)
        shown += (float(value) - shown) * share;
    return shown;
}

bool HudWindow::Build(std::string_view script)
{
    return OpenWindowScript(*this, script);
}

void HudWindow::WritePair(std::string_view ID, int64_t value, int64_t most) const
{
    if (Part(ID))
        SetChildText(ID, fmt::format("{}/{}", value, most));
}

void HudWindow::FillBar(std::string_view ID, float share) const
{
    if (auto* picture = Part<RDWndImage>(ID))
        picture->SetDrawRect(0, share, 0, 1);
}

void HudWindow::FillGlobe(std::string_view ID, float share) const
{
    if (auto* picture = Part<RDWndImage>(ID))
        picture->SetDrawRect(0, 1, 1 - share, 1);
}

void HudWindow::MakeLabel(std::string_view ID) const
{
    if (RDWndBase* control = Part(ID)) {
        control->SetCanRevMsg(false);
        control->SetEnableM(false);
        control->AddFlagsM(flg_dlgEdit_textInCenter);
    }
}

std::string WithBreaksAs(std::string_view text, std::string_view lineBreak)
{
    std::string result(text);
    for (size_t at = 0; (at = result.find("\\n", at)) != result.npos; at += lineBreak.size())
        result.replace(at, 2, lineBreak);
    return result;
}

const AvatarDB* TurnedInto(const Role& role)
{
    return role.InAvatarBuffState() ? AvatarDBMgr::Instance().Get(role.m_AvatarModuleID) : nullptr;
}
