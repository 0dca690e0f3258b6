// How the player's own role works at a mine until its bag is full, and how it mounts and gets off.
#include "game/data/language_texts.h"
#include "game/data/quest_tables.h"
#include "game/gui/controls/message_box.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/player/around_player.h"
#include "game/player/player_self.h"
#include "game/player/skill_links.h"
#include "game/protocol/map_messages.h"
#include "game/stores/game_item_data.h"
#include "game/stores/gui_data_manager.h"
#include "game/stores/prompts.h"

#include "engine/core/clock.h"

#include <algorithm>

using namespace protocol;

namespace {

bool WearsDigTool()
{
    return std::ranges::any_of(GUIDataManager::Instance().m_RoleEquiment.Data,
                               [](const ItemGUIData& slot) { return slot.ItemID == DIGWEAP_ITEMID; });
}

} // namespace

void PlayerSelf::RideHorse()
{
    constexpr int kMountSite = 16, kNoMount = 52, kWornOut = 53;
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_HORSEBUTTONCLICK, int(!m_OnHorse));
    if (GetCurStatus() == STATE_STALL && !m_OnHorse)
        return;
    if (!m_OnHorse) {
        const ItemGUIData* const slot = GUIDataManager::Instance().m_RoleEquiment.At(kMountSite);
        const ITEM_INFO_64* const mount = slot ? GameItemData::Instance().GetItemInfoByID(slot->ItemGUID) : nullptr;
        if (!mount)
            return Prompts::Show(PromptKind::ChatLine, MultiLanguageManager::Instance().GetText(kNoMount));
        if (mount->durability == 0) {
            MessageBox::Tell(MultiLanguageManager::Instance().GetText(kWornOut));
            return;
        }
    }
    RideReq request;
    request.enable = !m_OnHorse;
    SendPkg(request);
}

bool PlayerSelf::CheckCanDig(::Tile tile)
{
    const auto isMine = [](::Tile place) { return World().IsTileType(place.x, place.z, eTilePropType::DickPro); };
    if (!isMine(tile))
        return false;
    if (!WearsDigTool()) {
        Prompts::AddSysMsg("没有装备挖矿道具！");
        return false;
    }
    const auto canWork = [&](::Tile place) {
        return isMine(place) && (m_ServerPos.Distance(place) == 1 || CanArrive(place, 1));
    };
    ::Tile work = tile;
    for (int i = 0; !canWork(work); ++i) {
        if (i == int(eDirection8::Max))
            return false;
        work = tile + Direction8::GetDirectionOffset(eDirection8(i));
    }
    m_RideHorseSend = false;
    Commands.PushMoveCommand(work, 1, eMoveToAction::DigMine);
    m_DigMineTile = work;
    Attack(Aim::Ground(work));
    return true;
}

bool PlayerSelf::RestsFromMining() const
{
    return GetCurStatus() == STATE_DIGMINE && m_EndAttacTime && Now() - *m_EndAttacTime < m_DickSkillCDTick;
}

void PlayerSelf::DigMineProc()
{
    constexpr double kAfterDismount = 0.1;  // seconds
    constexpr uint32_t kBetweenBlows = 100; // milliseconds on top of the skill's own
    if (!m_EnableAttack || m_DigMineTile == ::Tile::invalid || !WearsDigTool()) {
        SetCurStatus(STATE_IDLE);
        return;
    }
    if (RoleOnHorse()) { // nobody digs from a saddle
        if (!std::exchange(m_RideHorseSend, true)) {
            RideHorse();
            m_RideHorseTimer = 0;
        }
        return;
    }
    if (m_RideHorseSend) {
        const double now = engine::Clock::GameTime();
        if (m_RideHorseTimer == 0) {
            SetCurAction(AVATARACTION_STAND);
            m_RideHorseTimer = now;
        }
        if (now - m_RideHorseTimer <= kAfterDismount)
            return;
        m_RideHorseSend = false;
    }
    const bool rests = m_EndAttacTime && Now() - *m_EndAttacTime < std::max(m_DickSkillCDTick, kBetweenBlows);
    const bool isDigging = rests && m_CurAction == AVATARACTION_DIGMINE && !IsEndFrame(); // the movement may go round
    if (GameItemData::Instance().GetPackSiteCount() <= 0) {
        if (isDigging)
            return;
        Prompts::AddSysMsg("您的包裹已满！");
        SetCurStatus(STATE_IDLE);
        return;
    }
    if (m_DickSkillCDTick == 0)
        if (const SkillDB* const skill = around::Row(DIGMINE_SKILLID))
            m_DickSkillCDTick = GetClientSkillCD(*skill) + kBetweenBlows;
    if (rests) {
        if (!isDigging)
            Keep(AVATARACTION_ATTSTAND);
        return;
    }
    const Aim mine = Aim::Ground(m_DigMineTile);
    if (!Reach.InAttacLength(mine, 1))
        return;
    TurnDirToAttacObj(mine);
    SetCurAction(AVATARACTION_DIGMINE);
    Spells.SendAttacObj2Sever(mine, ATTACK_DIGMINE);
    m_EndAttacTime = Now();
}
