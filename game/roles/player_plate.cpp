// Names, bars and the rest over players.
#include "game/base/timer_manager.h"
#include "game/data/language_texts.h"
#include "game/data/look_tables.h"
#include "game/data/prohibited_words.h"
#include "game/data/quest_tables.h"
#include "game/index/font_config.h"
#include "game/index/resource_index.h"
#include "game/roles/player.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"
#include "game/roles/role_plate.h"
#include "game/session/game_status.h"
#include "game/settings/basic_setting.h"
#include "game/util/guid_utility.h"

#include "engine/core/input.h"

#include <algorithm>

using namespace protocol;

namespace {

// Texts and pictures beside and around names hang by the middle of their left edge.
template <class Item>
Item& HangLeft(Item& item)
{
    item.SetPivot(0, 0.5f);
    return item;
}

int WidthOf(const std::string& font, std::string_view text)
{
    const FontInfo* const info = FontCfgDataPool::Instance().Get(font);
    return info && !text.empty() ? info->GetStrWidth(text) : 0;
}

int WidthOf(int64_t image)
{
    const GUIAtlas* const picture = image ? GUIAtlasDataPool::Instance().Get(image) : nullptr;
    return picture ? picture->Width : 0;
}

using Words = fmt::basic_memory_buffer<char, 200>;

template <class... Parts>
std::string_view Join(Words& words, const Parts&... parts)
{
    words.clear();
    (words.append(std::string_view(parts)), ...);
    return {words.data(), words.size()};
}

} // namespace

// What is shown now, and at which height.
struct PlayerPlate::Lines {
    enum Line { Title, Master, Spouse, Alias, Family, Stall, Name, Custom, Count };
    std::array<int, Count> y{};
    std::array<bool, Count> exists{};
};

PlayerPlate::PlayerPlate()
{
    const RoleDataManager& settings = RoleDataManager::Instance();
    m_pName.SetCurFont(settings.ROLE_FONTNAME);
    for (SceneHead* const bar : {&m_pHp, &m_pMp, &m_pForce}) {
        bar->SetCurFont(settings.ROLE_HP_FONT);
        bar->SetVisibleM(false);
    }
}

void PlayerPlate::Render(Player& player, const glm::vec3& foot, const glm::vec3& head, bool show)
{
    RoleManager& roles = *Managers::Role();
    const RoleDataManager& settings = RoleDataManager::Instance();
    Overhead& overhead = Overhead::The();
    const glm::vec3 nameAt = roles.m_PlayerTextPosType ? head : (foot + head) / 2.f;
    m_UIBindToRole.Render(overhead.Layer(OverheadLayer::Name), head);
    if (!IsDue(player, show)) {
        Follow(nameAt, head);
        for (SceneHead* const bar : {&m_pMp, &m_pForce})
            if (bar->GetVisibleM())
                bar->SetPos(head);
        if (m_PlayerStallTitle && m_PlayerStallTitle->GetVisibleM()) {
            m_PlayerStallTitle->SetPos(head);
            m_PlayerStallTitle->Draw();
        }
        return;
    }
    const bool keepsStall = player.GetInStallState() && (show || roles.m_ShowStallTitle);
    overhead.Layer(OverheadLayer::Name).Add(m_pName);
    m_pName.SetPos(nameAt);
    m_pName.SetVisibleM(show);
    if (keepsStall) {
        if (!m_PlayerStallTitle)
            m_PlayerStallTitle = std::make_unique<ScenePlayerStallTitle>();
        overhead.Layer(OverheadLayer::Stall).Add(*m_PlayerStallTitle);
        m_PlayerStallTitle->SetPos(head);
        m_PlayerStallTitle->SetStallName(player.DBID, player.m_StallName);
        m_PlayerStallTitle->SetHighLight(engine::Input::IsHovering() ? RoleManager::IsUnderPointer(player)
                                                                     : roles.GetCurSelect() == &player);
        m_PlayerStallTitle->Draw();
    }
    if (m_PlayerStallTitle)
        m_PlayerStallTitle->SetVisibleM(keepsStall);

    const FontInfo* const font = FontCfgDataPool::Instance().Get(settings.ROLE_FONTNAME);
    const int lineHeight = font ? font->GetHeight() + 1 : 0;
    if (font) {
        const int base = roles.m_PlayerTextOffsetBasic;
        Lines lines;
        const bool isHero = GUIDUtility::IS_DUMMY_GUID(player.DBID);
        const bool othersShown = roles.m_ShowPlayerOtherNamesWhenSelected && roles.GetCurSelect() == &player;
        const AvatarDB* const shape = player.GetAvatarData();
        const CRoleProperty& record = player.m_RoleProperty;
        const bool hasRelations = othersShown || Role::IsOn(SHOWALIAS);
        const auto shapeShows = [shape](auto AvatarDB::* field) { return !shape || shape->*field; };
        lines.exists[Lines::Stall] = keepsStall;
        lines.exists[Lines::Family] = !isHero && roles.m_ShowPlayerFamilyName &&
                                      (othersShown || Role::IsOn(SHOWFAMILYNAME)) && shapeShows(&AvatarDB::GuildShow) &&
                                      !(record.family_name.empty() && player.m_CastleNameShow.empty());
        lines.exists[Lines::Alias] = !isHero && roles.m_ShowPlayerALiasName && hasRelations && !record.alias.empty();
        lines.exists[Lines::Master] = !isHero && roles.m_ShowPlayerMasterName && hasRelations &&
                                      shapeShows(&AvatarDB::MasterApprenticeShow) && !record.master_name.empty();
        lines.exists[Lines::Spouse] = !isHero && roles.m_ShowPlayerSpouseName && hasRelations &&
                                      shapeShows(&AvatarDB::SpouseShow) && !record.lover_name.empty();
        lines.exists[Lines::Custom] = (isHero ? roles.m_ShowHeroCustomName : roles.m_ShowPlayerCustomName) &&
                                      hasRelations && shapeShows(&AvatarDB::MasterApprenticeShow);
        if (roles.m_PlayerTextPosType) { // upwards, without gaps
            int top = base - 20;
            lines.y[Lines::Name] = top;
            lines.y[Lines::Custom] = lineHeight + base + settings.CUSTOM_TEXT_OFFSET + 5;
            if (keepsStall) {
                const int height = m_PlayerStallTitle->GetStallHeight();
                top -= height;
                lines.y[Lines::Stall] = top + (height - lineHeight) / 2;
            }
            for (const int line : {Lines::Family, Lines::Alias, Lines::Spouse, Lines::Master})
                if (lines.exists[size_t(line)])
                    lines.y[size_t(line)] = top -= lineHeight;
            lines.y[Lines::Title] = top - 22;
        } else { // downwards, from the name on
            int next = base + (settings.FAMILYNAME_OFFSET ? 0 : lineHeight);
            lines.y[Lines::Name] = base;
            for (const int line : {Lines::Family, Lines::Alias, Lines::Master, Lines::Spouse})
                if (lines.exists[size_t(line)]) {
                    lines.y[size_t(line)] = next;
                    next += lineHeight;
                }
            lines.y[Lines::Custom] = next;
            if (settings.FAMILYNAME_OFFSET)
                lines.y[Lines::Name] =
                    next + (lines.exists[Lines::Custom] ? int(player.m_CustomLines.size()) * lineHeight : 0);
            lines.y[Lines::Title] = roles.m_PlayerHPOffsetBasic + roles.m_PlayerTitleOffsetVertical - 32;
        }
        if (m_PlayerStallTitle)
            m_PlayerStallTitle->SetOffset(0, lines.y[Lines::Stall] + settings.STALLNAMEOFFSET);
        DrawLines(player, lines, show);
    }
    DrawBars(player, lineHeight, show);
    for (SceneHead* const bar : {&m_pHp, &m_pMp, &m_pForce})
        if (bar->GetVisibleM())
            bar->SetPos(head);
}

void PlayerPlate::DrawLines(Player& player, const Lines& lines, bool show)
{
    const RoleManager& roles = *Managers::Role();
    const CRoleProperty& record = player.m_RoleProperty;
    const RDColor& color = player.m_PlayerNameExColor;
    Words words;
    const auto suffix = [](int number) -> const std::string& {
        return MultiLanguageManager::Instance().GetText(MultiLanguageManager::SPRINTF_TEXT + number);
    };
    const auto write = [&](Lines::Line line, std::string_view text, kLayer layer) {
        if (lines.exists[line])
            m_pName.WTextOut(0, lines.y[line], text, color, layer);
    };
    m_pName.BeginLayout();
    const bool castleFirst = roles.m_CastleNameBeforeFamilyName;
    const bool hasTitle = roles.m_ShowFamilyTitle && !record.family_title.empty();
    write(Lines::Family,
          Join(words, castleFirst ? player.m_CastleNameShow : record.family_name,
               castleFirst ? record.family_name : player.m_CastleNameShow, hasTitle ? "[" : "",
               hasTitle ? record.family_title : std::string_view(), hasTitle ? "]" : ""),
          kFamilyText);
    write(Lines::Alias, record.alias, kAliasText);
    write(Lines::Master, Join(words, record.master_name, " ", suffix(8)), kMasterText);
    write(Lines::Spouse, Join(words, record.lover_name, " ", suffix(player.Gender() == gender_female ? 7 : 6)),
          kLoverText);
    if (lines.exists[Lines::Custom]) {
        const FontInfo* const font = FontCfgDataPool::Instance().Get(m_pName.CurFont());
        DrawCustomNames(player, lines.y[Lines::Custom], font ? font->GetHeight() + 1 : 0);
    }
    DrawName(player, lines.y[Lines::Name], show);
    if (show)
        DrawTitle(player, lines.y[Lines::Title]);
    m_pName.EndLayout();
}

int PlayerPlate::DrawCustomNames(const Player& player, int y, int lineHeight)
{
    constexpr int kMostTexts = 9, kMostImages = 10;
    int texts = 0, images = 0;
    for (const std::vector<PlayerCustomName>& line : player.m_CustomLines) {
        int x = 0;
        for (const PlayerCustomName& part : line)
            x -= part.width;
        x /= 2;
        for (const PlayerCustomName& part : line) {
            if (part.image ? images >= kMostImages : texts >= kMostTexts)
                break;
            if (part.image)
                HangLeft(m_pName.DrawSprite(x, y + part.offsetY, part.image, kCustomName + images++));
            else
                HangLeft(m_pName.WTextOut(x, y, part.text, player.m_PlayerNameExColor, kCustomName + texts++));
            x += part.width;
        }
        y += lineHeight;
    }
    return y;
}

void PlayerPlate::DrawName(Player& player, int y, bool show)
{
    const RoleManager& roles = *Managers::Role();
    const RoleDataManager& settings = RoleDataManager::Instance();
    const AvatarDB* const shape = player.GetAvatarData();
    const bool isSelected = roles.GetCurSelect() == &player;
    const bool isWanted = isSelected || player.GetShowPlayerNameVisibleInSetting();
    if (!show || (shape && (!shape->NameShow || (shape->AvatarType ? !isWanted : !isSelected))) ||
        (!shape && !isWanted))
        return;
    const std::string& name = shape && shape->ModifyName ? shape->Name : player.m_RoleProperty.roleName;
    if (name.empty())
        return;
    const int nameWidth = WidthOf(m_pName.CurFont(), name);
    const int width = nameWidth + WidthOf(m_pName.CurFont(), player.m_TextNearName);
    constexpr int kEventWidth = 40;
    const auto level = size_t(std::max<int64_t>(player.m_RoleProperty.Property[role_vip_level], 0));
    const bool hasLevel = level > 0 && level <= settings.m_VipIcons.size() && (!shape || shape->VIPShow);
    const bool hasEvent = !shape && player.m_EventImage.current > 0;
    int x = -width / 2, left = x;
    if (hasEvent) {
        left = hasLevel ? -(width + kEventWidth) / 2 : x - kEventWidth;
        x = left + kEventWidth;
        PlayerNames::EventImage& event = player.m_EventImage;
        const uint32_t now = TimerManager::Instance().g_curTime;
        if (event.interval && now - event.timer > event.interval) {
            event.timer = now;
            event.current = event.current >= event.last ? event.first : event.current + 1;
        }
        HangLeft(m_pName.DrawSprite(left, y, event.current, kVipImage, {event.scaleX, event.scaleY}));
    } else if (hasLevel) {
        const RoleDataManager::VipIcon& icon = settings.m_VipIcons[level - 1];
        if (const int iconWidth = WidthOf(int64_t(icon.image))) {
            const int at = roles.m_PlayerNameCenterInHorizontal ? x - iconWidth : -(width + iconWidth) / 2;
            x = at + iconWidth;
            left = at + icon.offset.x;
            HangLeft(m_pName.DrawSprite(left, y + icon.offset.y, icon.image, kVipImage, glm::vec2(icon.scale)));
        }
    }
    HangLeft(m_pName.WTextOut(x, y, name, player.m_PlayerNameColor, kNameText));
    if (!player.m_TextNearName.empty())
        HangLeft(m_pName.WTextOut(x + nameWidth, y, player.m_TextNearName, player.m_NearNameColor, kNearNameText));

    // From the name outwards.
    for (int side = 0; side < 2; ++side) {
        NameSide& items = player.m_NameSides[size_t(side)];
        if (items.IsEmpty())
            continue;
        const bool isRight = side == 1;
        const int textWidth = WidthOf(m_pName.CurFont(), items.text.text);
        const int imageWidth = WidthOf(items.image.image), magicWidth = WidthOf(items.magic.image);
        int edge = isRight ? x + width : left;
        const auto place = [&](int itemWidth, int offset) {
            if (isRight)
                return std::exchange(edge, edge + itemWidth) + offset;
            return edge += offset - itemWidth;
        };
        int textX = 0, imageX = 0, magicX = 0;
        if (isRight) {
            textX = place(textWidth, items.text.offsetX);
            imageX = place(imageWidth, items.image.offsetX);
            magicX = place(magicWidth, items.magic.offsetX);
        } else {
            magicX = magicWidth ? place(magicWidth, items.magic.offsetX) : 0;
            imageX = imageWidth ? place(imageWidth, items.image.offsetX) : 0;
            textX = textWidth ? place(textWidth, items.text.offsetX) : 0;
        }
        const int slot = isRight ? kRightSide : 0;
        std::vector<std::pair<int, SceneBase*>> drawn; // with their layers
        if (magicWidth)
            drawn.emplace_back(items.magic.layer,
                               &HangLeft(m_pName.DrawSprite(
                                   magicX, y + items.magic.offsetY,
                                   items.magic.CurrentImage(TimerManager::Instance().g_curTime), kSideMagic + slot)));
        if (imageWidth)
            drawn.emplace_back(items.image.layer, &HangLeft(m_pName.DrawSprite(imageX, y + items.image.offsetY,
                                                                               items.image.image, kSideImage + slot)));
        if (textWidth)
            drawn.emplace_back(items.text.layer,
                               &HangLeft(m_pName.WTextOut(textX, y + items.text.offsetY, items.text.text,
                                                          items.text.color, kSideText + slot)));
        std::ranges::stable_sort(drawn, {}, &std::pair<int, SceneBase*>::first);
        for (size_t i = drawn.size(); i-- > 1;)
            m_pName.CheckIndex(*drawn[i - 1].second, *drawn[i].second);
    }
}

void PlayerPlate::DrawTitle(const Player& player, int y)
{
    const RoleDataManager& settings = RoleDataManager::Instance();
    const int64_t id = player.m_RoleProperty.Property[role_title];
    const TitleDB* const title = id ? TitleDBMgr::Instance().Get(uint16_t(id)) : nullptr;
    const AvatarDB* const shape = player.GetAvatarData();
    if (!title || !title->HasShowName || !player.IsShowTitleInSetting() || (shape && !shape->TitleShow) ||
        (player.GetInStallState() && !Managers::Role()->m_ShowTitleWhenStall))
        return;
    const std::string usual = m_pName.CurFont();
    m_pName.SetCurFont(settings.TITILE_FONTTYPE);
    m_pName.WTextOut(0, y + settings.TEXT_TITLE_OFFSETY, title->Name,
                     title->ColorString.empty() ? ColorUtility::COLOR_WHITE
                                                : ColorUtility::GetColor(title->ColorString),
                     kTitleText);
    m_pName.SetCurFont(usual);
}

void PlayerPlate::DrawBars(Player& player, int lineHeight, bool show)
{
    const RoleManager& roles = *Managers::Role();
    const RoleDataManager& settings = RoleDataManager::Instance();
    auto& record = player.m_RoleProperty.Property;
    const int64_t most = record[role_max_hp];
    record[role_hp] = std::min(record[role_hp], most);
    const int64_t health = record[role_hp];
    const bool isHurt = health != most, isShown = Role::IsOn(SHOWHPIMAGE) && isHurt;
    const bool isWanted = show && player.IsAlive() && most &&
                          (roles.m_ForceShowPlayerHP || isShown || (isHurt && roles.IsPlayersTarget(player)));
    const int y = roles.m_PlayerHPOffsetBasic - 3;
    const bool isSelf = player.IsPlayerSelf();

    m_pHp.SetVisibleM(isWanted && player.IsShowHp());
    if (m_pHp.GetVisibleM()) {
        const int64_t fill = isSelf && roles.m_PlayerSelfHPImage > 0 ? roles.m_PlayerSelfHPImage : roles.m_HPImage;
        ShowBar(m_pHp, roles.m_BKImage, fill, y, health, most);
        if (isShown && roles.m_ShowPlayerHPText)
            m_pHp.SetHp({health, most, player.Job(), int(record[role_level]), Role::IsOn(SHOW_JOB_LEVEL), false,
                         roles.m_WrapPlayerHp},
                        roles.m_PlayerHPOffsetBasic + settings.HPTEXTOFFSETY - lineHeight);
        else
            m_pHp.ClearText();
    }
    const bool onlyMana = record[role_only_show_mp] != 0;
    m_pMp.SetVisibleM(isWanted && (roles.m_ShowMp || onlyMana) && record[role_mp] > 0 && record[role_max_mp] > 0 &&
                      !Role::IsOn(HIDEMP));
    if (m_pMp.GetVisibleM()) {
        Overhead::The().Layer(OverheadLayer::Head).Add(m_pHp);
        ShowBar(m_pMp, SceneHead::m_BkImage, roles.m_MPImage, y, record[role_mp], record[role_max_mp]);
        const bool isFuller = double(health) / double(most) > double(record[role_mp]) / double(record[role_max_mp]);
        SceneBase& layer = Overhead::The().Layer(OverheadLayer::Head);
        if (isFuller || onlyMana) // the fuller bar lies behind the other
            layer.CheckIndex(m_pHp, m_pMp);
        else
            layer.CheckIndex(m_pMp, m_pHp);
    }
    const int64_t force = record[role_inner_force], mostForce = record[role_max_inner_force];
    m_pForce.SetVisibleM(show && player.IsAlive() && mostForce && !Role::IsOn(HIDEFORCE) &&
                         (roles.m_ForceShowPlayerInner || (roles.m_ShowInnerForce && force != mostForce)));
    if (m_pForce.GetVisibleM())
        ShowBar(m_pForce, SceneHead::m_BkImage, roles.m_InnerImage, roles.m_InnerForceOffsetY - 3, force, mostForce);
}

// ---- Players

RolePlate& Player::Plate()
{
    return PlateOf<PlayerPlate>();
}

void Player::Render(bool show)
{
    PlayerPlate& plate = PlateOf<PlayerPlate>();
    const glm::vec3 head = HeadPoint();
    plate.Render(*this, GetPosition(), head, show);
    plate.m_Talk.RenderTalkBubble(head, 0, -32, Now());
    if (plate.WantsMark())
        plate.RenderMark(head, m_RoleProperty.roleName, IsAlive());

    const RoleManager& roles = *Managers::Role();
    const AvatarDB* const shape = GetAvatarData();
    ShowTitleTypeBuff(show && (roles.m_BuffMagicVisible || IsPlayerSelf()) &&
                      !(roles.m_GhostHideBuffMagicEffect && IsInVisible()) && IsShowTitleInSetting() &&
                      !(shape && shape->BuffTitleShow == 1) && (roles.m_ShowTitleWhenStall || !GetInStallState()));
}

bool Player::IsShowTitleInSetting() const
{
    return IsPlayerSelf() || !IsOn(HIDEOTHERROLETITLE);
}

bool Player::IsShowHp() const
{
    const AvatarDB* const shape = GetAvatarData();
    return !GetHideHpInSetting() && GameStatus::Instance().m_ShowPlayerHP != 0 && (!shape || shape->HpShow);
}

bool Player::OnStallTitleClick() const
{
    const auto* const plate = static_cast<const PlayerPlate*>(m_Plate.get());
    return plate && plate->m_PlayerStallTitle && plate->m_PlayerStallTitle->GetVisibleM() &&
           plate->m_PlayerStallTitle->IsPosIn();
}

UIBindToRole& Player::BoundItems()
{
    return PlateOf<PlayerPlate>().m_UIBindToRole;
}

std::string Player::OnBadKeyWord(std::string_view text) const
{
    return ProhibitWordCfgMgr::Instance().ReplaceBanChatWord(text);
}

void Player::UpdateTeamColor()
{
    const RoleDataManager& settings = RoleDataManager::Instance();
    const bool isTinted = settings.TEAMCOLOR.a > 0 && RoleDataManager::IsInTeam(DBID);
    m_TeamRenderColor = isTinted ? settings.TEAMCOLOR : engine::Color{0, 0, 0, 0};
}
