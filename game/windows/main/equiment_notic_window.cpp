// Warns of worn things: an icon for those that are low, another one for those that are nearly broken, each with their
// number. Its tip names them.
#include "game/gui/controls/wnd_button.h"
#include "game/gui/gui_tip.h"
#include "game/gui/hud.h"
#include "game/gui/ui_manager.h"
#include "game/lua/lua_manager.h"
#include "game/settings/basic_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/stores/bag.h"
#include "game/windows/main/hud_window.h"

#include <fmt/format.h>

#include <array>

namespace {

class EquimentNoticWindow : public HudWindow {
public:
    EquimentNoticWindow(const std::string& ID, RDWndBase* parent) : HudWindow(ID, parent)
    {
        if (!LuaManager::Instance().GetLuaGlobal("ShowBrokenEquipTip", false))
            return;
        m_icons = {AddIcon("RedIcon", 1902700053, 50), AddIcon("YellowIcon", 1902700052, 20)};
        CalSize();
    }

    void UpDatedataM() override
    {
        std::array<int, std::size(kGrades)> counts{};
        if (GameSettingParse::Instance().GetGameBasicSetting()->m_BasicSettingData[SHOWDURABILITY])
            for (const EquimentDurabilityNotice& notice : GameItemData::Instance().GetBrokenEquimentList())
                for (size_t i = 0; i < counts.size(); ++i)
                    counts[i] += BagTools::GetYelloRedStatus(notice) == kGrades[i];
        for (size_t i = 0; i < counts.size(); ++i)
            if (RDWndBase* icon = m_icons[i].Get()) {
                if (icon->GetVisibleM() != (counts[i] > 0))
                    icon->SetVisibleM(counts[i] > 0);
                if (std::exchange(m_shown[i], counts[i]) != counts[i])
                    icon->SetTextM(std::to_string(counts[i]));
            }
        HudWindow::UpDatedataM();
    }

private:
    static constexpr BagTools::Wear kGrades[] = {BagTools::Red, BagTools::Yellow};

    WndRef AddIcon(const char* name, int64_t picture, int x)
    {
        auto* icon = new RDWndButton(name, this, picture, x, 0, 28, 28);
        icon->SetOneState();
        icon->ButtonSetSelectRange(64, 64); // a finger's; where the two meet, both say the same
        icon->SetButtonShine(true);
        icon->SetVisibleM(false);
        icon->SetTipFunction("tipLayoutFunctionBrokenEquip");
        icon->SetOnInitTip([](EventDataD& data) { FillTip(int(data.lParam)); });
        const auto repair = [](EventDataD&) {
            LuaManager::Instance().RunLuaString("UI:Lua_GenForm('装备修理')", "装备修理");
        };
        icon->SetOnRButtonUp(repair);
        icon->SetOnLButtonDbClick(repair);
        icon->TakeTouches(DoubleTap); // a finger that stays there reads the tip
        return icon;
    }

    // The worst come first, numbered from 1.
    static void FillTip(int window)
    {
        auto* tip = dynamic_cast<GUITip*>(UIManager::The().GetWndHandle(window));
        if (!tip)
            return;
        int number = 0;
        for (const BagTools::Wear grade : kGrades)
            for (const EquimentDurabilityNotice& notice : GameItemData::Instance().GetBrokenEquimentList()) {
                if (BagTools::GetYelloRedStatus(notice) != grade)
                    continue;
                const std::string key = std::to_string(++number);
                tip->AddParam(key, grade == BagTools::Red ? "RED" : "YELLOW");
                tip->AddParam(key + "NAME", notice.EquimentName);
                tip->AddParam(key + "CURDRAB", notice.CurDrab);
                tip->AddParam(key + "MAXDRAB", notice.MaxDrab);
            }
    }

    std::array<WndRef, std::size(kGrades)> m_icons;
    std::array<int, std::size(kGrades)> m_shown{};
};

HUD_PART(EquimentNoticWindow);

} // namespace
