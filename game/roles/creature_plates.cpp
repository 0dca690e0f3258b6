// Names and bars over monsters and people.
#include "game/data/creature_tables.h"
#include "game/data/look_tables.h"
#include "game/index/font_config.h"
#include "game/index/resource_index.h"
#include "game/lua/game_base_bridge.h"
#include "game/roles/npc.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_effects.h"
#include "game/roles/role_manager.h"
#include "game/roles/role_plate.h"
#include "game/settings/basic_setting.h"

#include <algorithm>

using namespace protocol;

namespace {

constexpr uint8_t kNormal = 1, kBoss = 4; // MonsterDB::Type

// Calls `line` with each part of a name, in which "\n" is spelt out.
template <class Line>
void ForLines(std::string_view name, Line line)
{
    for (int i = 0; !name.empty(); ++i) {
        const size_t end = std::min(name.find("\\n"), name.size());
        line(i, name.substr(0, end));
        name.remove_prefix(std::min(end + 2, name.size()));
    }
}

// Some buffs colour the name: those that tame it before those that enrage it, and both before others.
RDColor BuffColor(const std::vector<RoleBuffState>& buffs, RDColor color)
{
    bool isTamed = false;
    for (size_t i = buffs.size(); i-- > 0;) {
        const RoleBuffState& buff = buffs[i];
        if (buff.BuffID >= 75 && buff.BuffID <= 77)
            return buff.NameColor ? RDColor(buff.NameColor) : ColorUtility::COLOR_RED;
        if (isTamed)
            continue;
        if (buff.BuffID >= 72 && buff.BuffID <= 74) {
            isTamed = true;
            color = buff.NameColor ? RDColor(buff.NameColor) : ColorUtility::COLOR_YELLOW;
        } else if (buff.NameColor) {
            return RDColor(buff.NameColor);
        }
    }
    return color;
}

} // namespace

void Monster::Render(bool show)
{
    const RoleManager& roles = *Managers::Role();
    RolePlate& plate = Plate();
    const Role* const self = roles.m_ShowHpHeight ? roles.GetPlayerSelf() : nullptr;
    const glm::vec3 head = self ? GetPosition() + glm::vec3(0, self->Height, 0) : HeadPoint();
    const glm::vec3 nameAt = roles.m_MonsterTextPosType ? head : (head + GetPosition()) / 2.f;
    if (!plate.IsDue(*this, show)) {
        plate.Follow(nameAt, head);
        return plate.m_Talk.RenderTalkBubble(head, 0, m_BubbleOffsetY + 20, Now());
    }
    const MonsterDB* const kind = GetMonsterDB();
    if (!kind)
        return;
    const RoleDataManager& settings = RoleDataManager::Instance();
    const bool isSelected = roles.GetCurSelect() == this;
    if (plate.WantsMark())
        plate.RenderMark(head, GetMonsterName(), IsAlive());
    if (!show || (IsDead && !isSelected)) {
        plate.m_pName.SetVisibleM(false);
        plate.m_pHp.SetVisibleM(false);
        return plate.m_Talk.Hide();
    }

    const FontInfo* const font = FontCfgDataPool::Instance().Get(settings.ROLE_FONTNAME);
    const int lineHeight = font ? font->GetHeight() : 0;
    const AvatarDB* const shape = GetAvatarData();
    Overhead& overhead = Overhead::The();
    overhead.Layer(OverheadLayer::Name).Add(plate.m_pName);
    plate.m_pName.SetPos(nameAt);
    const int y = kind->NameVerticalOffset, x = kind->NameHorizontalOffset;
    const bool showsLevel = roles.m_MonsterShowLevel && !shape;

    // ---- The name: a servant's says whose it is
    const bool hasMaster = !m_MasterName.empty();
    const bool isNamed =
        hasMaster ? isSelected || ((IsMyServant() || (roles.m_ShowPetName && settings.SHOW_ACCOMPANYNAME)) &&
                                   !IsOn(HIDEPETNAME) && GetShowPlayerNameVisibleInSetting())
        : shape   ? shape->NameShow && (isSelected || (shape->AvatarType && GetShowPlayerNameVisibleInSetting()))
                  : IsOn(SHOWMONSTERNAME) || isSelected || kind->Type != kNormal;
    plate.m_pName.SetVisibleM(isNamed);
    if (isNamed) {
        const RDColor color = GetNameColor();
        const std::string name = GetMonsterName();
        plate.m_pName.SetCurFont(settings.ROLE_FONTNAME);
        plate.m_pName.BeginLayout();
        if (hasMaster) {
            fmt::basic_memory_buffer<char, 200> words;
            fmt::format_to(std::back_inserter(words), "{}({})", name, m_MasterName);
            plate.m_pName.WTextOut(x, y, {words.data(), words.size()}, color, kMasterNameText);
        } else {
            ForLines(name, [&](int line, std::string_view text) {
                plate.m_pName.WTextOut(x, y + line * (lineHeight + 2), text, color,
                                       line ? kMultiNameText + line - 1 : int(kNameText));
            });
        }
        if (showsLevel) {
            char level[16];
            const auto end = fmt::format_to(level, "Lv.{}", GetMonsterLevel());
            plate.m_pName.WTextOut(x, 2 * y - lineHeight, {level, size_t(end - level)}, color, kLevelText);
        }
        plate.m_pName.EndLayout();
    }

    // ---- The bar lies over the name
    const auto& record = m_RoleProperty.Property;
    const int64_t health = record[role_hp], most = record[role_max_hp];
    const bool isFocused = isSelected || (IsOn(SHOWHPIMAGE) && health < most) || roles.IsPlayersTarget(*this);
    const bool mayShow = (!shape || shape->HpShow) && kind->ShowHP != 1 && kind->ShowHP != '1' && !GetHideHpInSetting();
    plate.m_pHp.SetVisibleM(IsAlive() && mayShow && most > 0 &&
                            (isFocused || kind->Type == kBoss || settings.AlwaysShowMonsterHP));
    if (plate.m_pHp.GetVisibleM()) {
        plate.m_pHp.SetPos(head);
        const int above = std::min(isNamed ? showsLevel ? 2 * y - lineHeight : y : 0, 0);
        RolePlate::ShowBar(plate.m_pHp, roles.m_MonsterHPBackImage, roles.m_MonsterHPImage, kind->HPVerticalOffset - 3,
                           health, most);
        plate.m_pHp.SetDrawOffset(above - 10);
        plate.m_pHp.SetCurFont(settings.ROLE_FONTNAME);
        if (m_ShowHpText && (isFocused || kind->Type == kBoss))
            plate.m_pHp.SetHp({health, most, 0, 0, false, roles.m_ShowMonsterHpPercentage, roles.m_WrapMonsterHp},
                              above + kind->HPVerticalOffset + settings.HPTEXTOFFSETY - 25);
        else
            plate.m_pHp.ClearText();
    }
    plate.m_Talk.RenderTalkBubble(head, 0, m_BubbleOffsetY + 20, Now());
}

// The scripts colour it by the level that the server sent, else its kind has a colour.
RDColor Monster::GetNameColor()
{
    if (std::exchange(m_LevelColor.level, m_MonsterLevel) != m_MonsterLevel)
        m_LevelColor.color = RDColor(GameBaseBridge::GetMonsterNameColorByLevel(m_MonsterLevel));
    const MonsterDB* const kind = GetMonsterDB();
    const bool isPlain = m_LevelColor.color == ColorUtility::COLOR_WHITE;
    return BuffColor(m_RoleBuffInfo,
                     isPlain && kind && kind->NameColor ? RDColor(kind->NameColor) : m_LevelColor.color);
}

void Npc::Render(bool show)
{
    const NpcDB* const kind = GetNpcDB();
    if (!kind || IsDead)
        return;
    const RoleManager& roles = *Managers::Role();
    const RoleDataManager& settings = RoleDataManager::Instance();
    const FontInfo* const font = FontCfgDataPool::Instance().Get(settings.NPC_FONTNAME);
    RolePlate& plate = Plate();
    const glm::vec3 head = HeadPoint();
    Overhead::The().Layer(OverheadLayer::NpcName).Add(plate.m_pName);
    plate.m_pName.SetPos(head);
    plate.m_pName.SetVisibleM(show);
    if (font && plate.IsDue(*this, show)) {
        constexpr int kLine = 20;
        const RDColor color = kind->NameColor      ? RDColor(kind->NameColor)
                              : IsOn(HIGHLIGHTNPC) ? settings.NPC_NAME_COLOR
                                                   : ColorUtility::COLOR_WHITE_CONST;
        const int x = kind->NameHorizontalOffset;
        const int y = settings.NPC_NAME_VOFFSET + kind->NameVerticalOffset + kind->NameVerticalOffsetMObile;
        plate.m_pName.SetCurFont(settings.NPC_FONTNAME);
        plate.m_pName.BeginLayout();
        int next = -kLine;
        if (kind->NameImage) {
            const GUIAtlas* const picture = GUIAtlasDataPool::Instance().Get(int64_t(kind->NameImage));
            plate.m_pName.DrawSprite(x, y - (picture ? picture->Height : 0), int64_t(kind->NameImage), kNpcNameImg);
            next = 0;
        } else {
            for (size_t line = 0; line < m_nameLines.size(); ++line, next += kLine)
                plate.m_pName.WTextOut(x, y + next, m_nameLines[line], color,
                                       line ? kNpcMultiNameText + int(line) : int(kNpcNameText));
        }
        if (roles.m_ShowNpcSubName && !kind->Subname.empty() && kind->Subname != "0")
            plate.m_pName.WTextOut(x, y + next + 2, kind->Subname, roles.m_NpcSubNameColor, kNpcSubNameText)
                .SetCurFont("ItemName");
        plate.m_pName.EndLayout();
    }
    if (const uint32_t magic = HeadMagic(); magic != m_HeadMagicID) {
        m_HeadMagicID = magic;
        RoleEffects::Remove(m_HeadMagic);
        m_HeadMagic = magic ? RoleEffects::Add(*this, magic, true) : 0;
    }
    plate.m_Talk.RenderTalkBubble(head, 0, m_BubbleOffsetY, Now());
}
