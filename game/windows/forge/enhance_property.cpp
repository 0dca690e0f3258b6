#include "game/windows/forge/enhance_property.h"

#include "game/base/debug.h"
#include "game/framework/modules.h"
#include "game/gui/color_utility.h"
#include "game/gui/gui_form_manager.h"
#include "game/lua/lua_manager.h"
#include "game/net/net_module.h"
#include "game/player/player_self.h"
#include "game/protocol/role_messages.h"

#include <fmt/format.h>

#include <algorithm>

using namespace protocol;

namespace {

constexpr role_attr kPoints[] = {role_point_hp,      role_point_mp,      role_point_phy_atk, role_point_mag_atk,
                                 role_point_tao_atk, role_point_phy_def, role_point_mag_def, role_point};

const bool s_knowsEnhanceProperty = GUIFormManager::Know<EnhanceProperty>();

int64_t QuickStep()
{
    return std::max(LuaManager::Instance().GetLuaGlobal("QuickAddPointCount", 100), 1);
}

} // namespace

EnhanceProperty::EnhanceProperty(const std::string& ID) : GameWindow(ID)
{
    AddFlagsM(flg_wndBase_autoTop);
    Build();
    ModifyWndProperty(this, WndMovable | WndClosesByEsc);
    DoDialogOpen();
    OnChildUp("Close", [this] { CloseM(); });
    OnChildUp("Cancle", [this] { CloseM(); });
    OnChildUp("OK", [this] { Send(); });
    for (int i = 0; i < kAttributes; ++i) {
        const std::string number = std::to_string(i);
        OnChildUp("Add" + number, [this, i] { Move(i, 1); });
        OnChildUp("EAdd" + number, [this, i] { Move(i, QuickStep()); });
        OnChildUp("Sub" + number, [this, i] { Move(i, -1); });
        OnChildUp("ESub" + number, [this, i] { Move(i, -QuickStep()); });
    }
    for (int i = 0; i <= kAttributes; ++i)
        if (RDWndBase* const field = FindChildM(fmt::format("Edit{}", i))) {
            field->SetEnableM(false);
            field->AddFlagsM(flg_dlgEdit_textInCenter);
        }
    m_PropertyPoint.fill(-1); // so that the first ones are news
    UpdataRoleProperty();
}

void EnhanceProperty::OnDestroy()
{
    DoDialogClose();
    GameWindow::OnDestroy();
}

// What was moved and not sent is lost when the server's numbers change.
void EnhanceProperty::UpdataRoleProperty()
{
    const PlayerSelf* const player = PlayerSelf::Get();
    Points points;
    for (size_t i = 0; i < points.size(); ++i)
        points[i] = player ? player->GetProperty(kPoints[i]) : 0;
    if (!player || points == m_PropertyPoint)
        return;
    m_PropertyPoint = m_CurLeftPoint = points;
    Show();
}

void EnhanceProperty::Move(int attribute, int64_t points)
{
    int64_t& here = m_CurLeftPoint[size_t(attribute)];
    int64_t& free = m_CurLeftPoint[kFree];
    const int64_t added = here - m_PropertyPoint[size_t(attribute)];
    points =
        points > 0 ? std::min(points, std::max<int64_t>(free, 0)) : -std::min(-points, std::max<int64_t>(added, 0));
    here += points;
    free -= points;
    Show();
}

void EnhanceProperty::Show()
{
    constexpr int kAsItWas = 7, kMoved = 10; // of the colour table
    for (size_t i = 0; i < m_CurLeftPoint.size(); ++i)
        if (RDWndBase* const field = FindChildM(fmt::format("Edit{}", i))) {
            field->SetTextM(std::to_string(m_CurLeftPoint[i]));
            const bool isMoved = int(i) != kFree && m_CurLeftPoint[i] != m_PropertyPoint[i];
            field->SetTextColorM(ColorUtility::COLORTABLE[isMoved ? kMoved : kAsItWas].Color());
        }
}

void EnhanceProperty::Send()
{
    if (!PlayerSelf::Get())
        return;
    const auto more = [this](int i) { return i32(m_CurLeftPoint[size_t(i)] - m_PropertyPoint[size_t(i)]); };
    const RoleAddPointEx all{more(0), more(1), more(2), more(3), more(4), more(5), more(6)};
    // Old servers know only this one; it has the low eight bits.
    Modules::Net()->Send(RoleAddPoint{u8(all.hp), u8(all.mp), u8(all.phy_atk), u8(all.mag_atk), u8(all.tao_atk),
                                      u8(all.phy_def), u8(all.mag_def)});
    Modules::Net()->Send(all);
    CDebug::Log("发送属性强化包");
    m_PropertyPoint = m_CurLeftPoint; // a second tap has nothing more to spend
    Show();
}
