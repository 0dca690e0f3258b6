#include "game/windows/main/skill_hot_key_wnd.h"

#include "game/data/skill_tables.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_image.h"
#include "game/stores/gui_data_manager.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

constexpr const char* kName = "SkillHotKey";
constexpr size_t kAllKeys = std::tuple_size_v<decltype(SkillHotKeyData::HotKeySkill)>; // the button behind the keys'

} // namespace

void SkillHotKey::Toggle(RDWndBase& page, const RDWndBase& button, uint16_t skill, std::function<void()> changed)
{
    constexpr int kBelow = 20;
    if (RDWndBase* open = page.FindChildM(kName))
        return open->CloseM();
    auto* panel = new SkillHotKey(page, skill, std::move(changed));
    panel->SetPosM(button.GetPosM().x, button.GetPosM().y + kBelow);
}

SkillHotKey::SkillHotKey(RDWndBase& page, uint16_t skill, std::function<void()> changed)
    : GameWindow(kName, &page), m_skill(skill), m_changed(std::move(changed))
{
    Build();
    ModifyWndProperty(this, WndMovable | WndClosesByEsc);
    if (RDWndBase* back = FindChildM("GUI_0"))
        back->SetCanRevMsg(false);
    for (size_t key = 0; key <= kAllKeys; ++key)
        OnChildClick(fmt::format("Key{}", key), [this, key] { Choose(key); });
    OnChildClick("Close", [this] { CloseM(); });
    const SkillDB* row = SkillDBMgr::Instance().Get(skill);
    if (auto* icon = Part<RDWndImage>("SkillImage"); icon && row) {
        icon->SetFitSize(true);
        icon->SetImageID(row->Icon);
        icon->SetCanRevMsg(false);
    }
    if (RDWndBase* tip = FindChildM("SkillHotKeyTipRE"); tip && row)
        tip->SetTextM(fmt::format("为技能《 {} 》设置快捷键", row->Name));
}

// A skill has one key at most; the key's skill before loses it.
void SkillHotKey::Choose(size_t key)
{
    auto& keys = GUIDataManager::Instance().m_SkillHotKey.HotKeySkill;
    std::ranges::replace(keys, m_skill, uint16_t(0));
    if (key < keys.size())
        keys[key] = m_skill;
    if (m_changed)
        m_changed();
    CloseM();
}
