#include "game/windows/main/game_main_bar.h"

#include "common/text.h"
#include "game/base/timer_manager.h"
#include "game/data/growth_tables.h"
#include "game/data/language_texts.h"
#include "game/data/map_tables.h"
#include "game/framework/managers.h"
#include "game/gui/app_delegate.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/hud.h"
#include "game/login/bind_phone.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/player/player_controls.h"
#include "game/player/player_self.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/session/game_status.h"
#include "game/stores/call_back_mgr.h"
#include "game/stores/game_item_data.h"
#include "game/windows/main/game_wnd_lib_api.h"

#include <fmt/format.h>

#include <algorithm>

HUD_PART(GameMainBar);

namespace {

constexpr const char* kTalkTo = "__npc_guid__"; // what the button for talks knows

constexpr struct {
    const char *button, *command;
    bool hearsEachTap = false; // the next one goes on, not back
} kButtons[] = {
    {"Contact", "OnFriendWindow"},
    {"MakeTeam", "OnTeamBtn"},
    {"Trade", "OnTradeBtn"},
    {"Mail", "OnMailWindow"},
    {"Quite", "QuiteGame"},
    {"QuiteToLogin", "QuiteToLogin"},
    {"Shop", "OnGameMallWindow"},
    {"Role", "OnRoleButton"},
    {"Pakage", "OnOpenPakage"},
    {"Skill", "OnSkillButton"},
    {"Task", "OnQuestWindow"},
    {"Setting", "OnSettingWindow"},
    {"ShowPlayer", "OnShowHide"},
    {"RideHorse", "OnRide"},
    {"HeroPkg", "OnHeroPakageWindow"},
    {"HeroProp", "OnHeroPropWindow"},
    {"SummonHero", "OnSummonHero"},
    {"Family", "OnFamilyWindow"},
    {"AttackMode", "OnAttackMode", true},
    {"Sound", "OnSoundMute"},
    {"HeroList", "OnHeroListWindow"},
    {"ShowAchieve", "OnAchieveWindow"},
    {"UpProperty", "OnEhanceRolePreperyWindow"},
};

// Whoever logs in with a name or through a messenger, and has no phone yet, may be asked for one.
void AskForPhone()
{
    if (BindPhoneWnd2::IsWanted())
        GUIFormManager::Instance().ShowClass<BindPhoneWnd2>();
}

} // namespace

GameMainBar::GameMainBar(const std::string& ID, RDWndBase* parent) : HudWindow(ID, parent)
{
    NoteNews();
    Build("GameMainBar");
    BindButtons();
    PlaceStrip();
    AskForPhone();
    if (RDWndBase* talk = Part("QuickNpcTalk")) {
        m_QuickNpcTalkDistance =
            common::WholeNumber<uint32_t>(talk->GetWndProperty("quick_npc_talk_distance")).value_or(0);
        talk->SetVisibleM(false);
        talk->SetOnPress([talk](EventDataD&) {
            const auto guid = common::WholeNumber<uint64_t>(talk->GetWndProperty(kTalkTo));
            Npc* npc = Managers::Role()->GetNPC(guid.value_or(0));
            if (npc && npc->IsAlive() && npc->SelectCanTalk())
                PlayerSelf::Get()->SelectNPC(*npc);
        });
    }
}

void GameMainBar::BindButtons()
{
    for (const auto& row : kButtons) {
        const auto run = [this, &row] {
            if (auto* button = Part<RDWndButton>(row.button))
                button->SetButtonShine(false);
            GameWndLibAPI::Run(row.command);
        };
        if (row.hearsEachTap)
            OnChildClick(row.button, run);
        else
            OnTap(row.button, run);
    }
}

// Between the buttons of both sides.
void GameMainBar::PlaceStrip() const
{
    constexpr int kUsual = 207, kHeight = 170;
    auto* strip = Part<RDWndImage>("BackImage");
    if (!strip)
        return;
    LuaManager& scripts = LuaManager::Instance();
    const int left = scripts.GetLuaGlobal("GameMainBar_BackImageToLeft", kUsual);
    const int right = scripts.GetLuaGlobal("GameMainBar_BackImageToRight", kUsual);
    const int screen = int(AppDelegate::GetVisibleSize().x);
    const int width = left == kUsual && right == kUsual ? screen - 420 : screen - left - right;
    strip->SetImageDrawType(RDWndImage::image_flat);
    strip->SetFitSize(true);
    strip->SetSizeM(width, kHeight);
    strip->SetPosM(left, scripts.GetLuaGlobal("GameMainBar_BackImageYOff", 93));
    strip->SetCanRevMsg(false);
}

const std::string& GameMainBar::MapName()
{
    static std::string key, name;
    if (const std::string& now = Managers::Scene()->GetMapKeyName(); now != key) {
        key = now;
        if (const MapDB* map = MapDBMgr::Instance().GetByKeyName(key); map && !map->Name.empty())
            name = map->Name;
    }
    return name;
}

void GameMainBar::UpDatedataM()
{
    const Player* role = PlayerSelf::Get();
    if (role && TakeNews()) {
        ShowRole(*role);
        ShowHero();
    }
    ShowBag();
    ShowPlace();
    OfferTalk();
    RDWndBase::UpDatedataM();
}

void GameMainBar::HintPair(std::string_view ID, int64_t value, int64_t most) const
{
    if (RDWndBase* gauge = Part(ID))
        gauge->SetHint(fmt::format("{}/{}", value, most));
}

void GameMainBar::ShowRole(const Player& role)
{
    using namespace protocol;
    const auto& values = role.m_RoleProperty.Property;
    SetAttackMode(int(values[role_atk_mode]));
    SetChildText("PlayerLevelEdit", std::to_string(values[role_level]));
    FillGlobe("PlayerHP", ShareOf(values[role_hp], values[role_max_hp]));
    FillGlobe("PlayerMP", ShareOf(values[role_mp], values[role_max_mp]));
    HintPair("PlayerHP", values[role_hp], values[role_max_hp]);
    HintPair("PlayerMP", values[role_mp], values[role_max_mp]);
    WritePair("HPInfo", values[role_hp], values[role_max_hp]);
    WritePair("MPInfo", values[role_mp], values[role_max_mp]);

    const int64_t weight = values[role_weight], mostWeight = values[role_max_weight];
    FillBar("PlayerWeight", ShareOf(weight, mostWeight, 1));
    if (RDWndBase* gauge = Part("PlayerWeight"))
        gauge->SetHint(
            fmt::format("{}{}/{}", LanguageText(MultiLanguageManager::SPRINTF_TEXT + 52), weight, mostWeight));
    ShowChild("PlayerWeightEffect", weight > mostWeight);
    if (auto* points = Part<RDWndButton>("UpProperty"))
        points->SetButtonShine(values[role_point] > 0);

    const int64_t experience = role.m_RoleProperty.Property64[role_exp];
    if (const RoleDB* row = RoleDBMgr::Instance().Get(uint32_t(values[role_level]), uint8_t(values[role_job]))) {
        FillBar("PlayerEXPNew", ShareOf(experience, int64_t(row->UpgradeExp), 1));
        SetChildText("ExpText", fmt::format("{} / {}", experience, row->UpgradeExp));
    }
}

void GameMainBar::ShowHero() const
{
    using namespace protocol;
    const Player* hero = Managers::Role()->GetPlayerHero();
    const int64_t rage = hero ? hero->m_RoleProperty.Property[role_rage] : 0;
    const int64_t most = hero ? hero->m_RoleProperty.Property[role_max_rage] : 0;
    for (const char* name : {"Angry", "AngryMagic"})
        FillGlobe(name, ShareOf(rage, most));
    if (most > 0)
        HintPair("Angry", rage, most);
    for (const char* name : {"HeroPkg", "HeroProp"})
        EnableChild(name, hero != nullptr);
    if (RDWndBase* summon = Part("SummonHero"))
        summon->SetHint(hero ? "收回英雄" : "召唤英雄");
}

void GameMainBar::SetAttackMode(int mode)
{
    if (mode == m_CurrentAttactMode)
        return;
    LuaManager::CallFunction("OnSetAttacMode", mode, m_CurrentAttactMode);
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_CHANGEATTACMODE, mode);
    m_CurrentAttactMode = mode;
    if (Part("AttackMode"))
        SetChildText("AttackMode", LuaManager::CallFunctionAndReturn<std::string>("GetAttacModeBtnText", mode));
}

// What waits for an answer glows, with an effect around its button where the layout has one.
void GameMainBar::ShowRequests() const
{
    constexpr struct {
        const char *button, *kind, *effect;
    } kRequests[] = {{"Mail", "New Mail Hint", ""},
                     {"Trade", "交易请求消息", "TradeMagic"},
                     {"MakeTeam", "组队请求消息", "TeamMagic"}};
    for (const auto& request : kRequests) {
        auto* button = Part<RDWndButton>(request.button);
        if (!button)
            continue;
        const bool waits = CallBackMgr::Instance().GetCallBackCount(request.kind) > 0;
        button->SetButtonShine(waits);
        RDWndBase* effect = Part(request.effect);
        if (!effect || effect->GetVisibleM() == waits)
            continue;
        const RDSize inner = button->GetSizeM(), outer = effect->GetSizeM();
        effect->SetPosM(button->GetPosM().x - (outer.cx - inner.cx) / 2 - 3,
                        button->GetPosM().y - (outer.cy - inner.cy) / 2 + 2);
        EnableAnimate(*this, request.effect, waits);
    }
}

// Counting takes a while, so not in each pass.
void GameMainBar::ShowBag()
{
    constexpr int kFew = 6;
    if (++m_updates % 11 != 1)
        return;
    ShowRequests();
    const int free = GameItemData::Instance().GetPackSiteCount();
    if (std::exchange(m_LastPackageLeftCount, free) == free)
        return;
    ShowChild("PkgLeftCount", free < kFew);
    if (auto* bag = Part<RDWndButton>("Pakage")) {
        bag->SetButtonShine(free == 0);
        bag->SetHint(fmt::format("包裹(F9) 剩余{}空位", free));
    }
}

void GameMainBar::ShowPlace()
{
    const Player* role = PlayerSelf::Get();
    const ServerTile tile = role ? Managers::Scene()->Map.ToServer(role->Tile) : ServerTile{};
    if (!Part("MapInfo"))
        return;
    std::string text = fmt::format("{}  {}:{}", MapName(), tile.x, tile.y);
    if (text == m_shownPlace)
        return;
    SetChildText("MapInfo", text);
    m_shownPlace = std::move(text);
}

// ---- Whoever stands near can be talked to with one tap

void GameMainBar::OfferTalk()
{
    const uint32_t now = TimerManager::Instance().g_curTime;
    RDWndBase* talk = Part("QuickNpcTalk");
    if (!talk || now - m_UpdateQuickNpcTalkTick < 1000)
        return;
    m_UpdateQuickNpcTalkTick = now;
    const Player* self = PlayerSelf::Get();
    const Npc* npc = self ? NearestToTalkTo(*self) : nullptr;
    const std::string name = npc ? WithBreaksAs(npc->name(), "") : std::string();
    ShowChild("QuickNpcTalk", !name.empty());
    if (name.empty())
        return;
    talk->AddWndProperty(kTalkTo, std::to_string(npc->GetID()));
    if (RDWndBase* label = talk->FindChildM("QuickNpcTalkName"))
        label->SetTextM(name);
}

Npc* GameMainBar::NearestToTalkTo(const Player& self) const
{
    const int talk = int(GameStatus::Instance().m_NPCTalkDistance);
    const int range = m_QuickNpcTalkDistance ? std::min(int(m_QuickNpcTalkDistance), talk) : talk;
    Npc* nearest = nullptr;
    int64_t best = int64_t(range) * range;
    for (Npc* npc : Managers::Role()->GetNpcList()) {
        const Tile way = npc->Tile - self.Tile;
        const int64_t square = int64_t(way.x) * way.x + int64_t(way.z) * way.z;
        if (!npc->IsAlive() || !npc->SelectCanTalk() || std::max(std::abs(way.x), std::abs(way.z)) >= range ||
            square >= best)
            continue;
        best = square;
        nearest = npc;
    }
    return nearest;
}
