#include "game/windows/settings/setting_pages.h"

#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/gui/color_utility.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_check.h"
#include "game/gui/controls/wnd_combo_box.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/ui_manager.h"
#include "game/lua/game_base_bridge.h"
#include "game/lua/lua_manager.h"
#include "game/roles/role_manager.h"
#include "game/session/account_setting.h"
#include "game/session/game_status.h"
#include "game/settings/audio_setting.h"
#include "game/settings/auto_chat_setting.h"
#include "game/settings/basic_setting.h"
#include "game/settings/battle_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/item_setting.h"
#include "game/settings/protect_setting.h"
#include "game/settings/skill_locks.h"
#include "game/util/values/utility.h"

#include "engine/core/device.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

const GameSettingParse& Settings()
{
    return GameSettingParse::Instance();
}

// A field of a record that there may not be.
template <class Record, class T>
std::optional<T> Kept(const Record* record, T Record::* field)
{
    return record ? std::optional<T>(record->*field) : std::nullopt;
}

int PercentOf(const std::string& text)
{
    return std::clamp(Utility::Atoi(text.substr(0, text.find('%'))), 0, 100);
}

} // namespace

// ---- Basic

GameSettingBasic::GameSettingBasic(RDWndBase* layer) : SettingPage("GameSettingBasic", layer)
{
    PrepareRockers();
    const auto tie = [this](int id) {
        TieCheck(
            fmt::format("Check{}", id),
            [id] {
                const RoleManager* const roles = id == SHOWMONSTERHPTEXT ? Managers::Role() : nullptr;
                return roles ? roles->m_ShowMonsterHpText : Settings().GetSwitch(id); // scripts may have turned it
            },
            [this, id](bool isOn) {
                Settings().TurnSwitch(id, isOn);
                Settings().SaveGameBasicSetting();
                Refresh(); // some switches turn others
            });
    };
    for (int id = 0; id < 100; ++id)
        tie(id);
    for (int id = 101; id <= 103; ++id)
        tie(id);
    if (RDWndBase* const thrust = GetChildM(fmt::format("Check{}", int(GEWEICISHA))))
        thrust->SetVisibleM(GameStatus::Instance().m_GeWeiCiShaEnable);
    TieCheck(
        "CheckHideBuffMagic", [] { return Settings().GetGameBasicSetting()->m_HideBuffMagic; },
        [](bool isHidden) {
            Settings().GetGameBasicSetting()->m_HideBuffMagic = isHidden;
            GameBasicConfigDataPool::HidesBuffMagic(isHidden);
            Settings().SaveGameBasicSetting();
        });
    TieText(
        "EditScale", [] { return std::to_string(int(GameStatus::Instance().m_SenceScale * 100)); },
        [](const std::string& text) {
            const int percent = Utility::Atoi(text.substr(0, text.find('%')));
            GameStatus::Instance().SetSceneScale(float(std::clamp(percent, 100, 200)) / 100);
        });
    PrepareSounds();
    PrepareAccount();
}

// Until the player chose himself, the scripts say whether there are two joysticks. The second needs the first to stand.
void GameSettingBasic::PrepareRockers()
{
    GameBasicSetting& basic = *Settings().GetGameBasicSetting();
    bool& hasTwo = basic.m_BasicSettingData[SHOWTWOROCKER];
    if (!basic.m_SettedTwoRocker)
        hasTwo = GameBaseBridge::ShowTwoRocker();
    if (!basic.m_BasicSettingData[FIXEDROCKER] && !GameBaseBridge::UseGamePad())
        hasTwo = false;
}

void GameSettingBasic::PrepareSounds()
{
    struct Volume {
        const char *edit, *slider, *scriptsSlider;
        int32_t GameAudioSetting::* field;
    };
    constexpr Volume kVolumes[] = {
        {"EditScale2", "SlideScale2", "SlideScaleBGM", &GameAudioSetting::m_nBGMVol},
        {"EditScale3", "SlideScale3", "SlideScaleEffVolume", &GameAudioSetting::m_nSEVol},
    };
    for (const Volume& volume : kVolumes) {
        const auto get = [field = volume.field] {
            return std::clamp(Settings().GetGameAudioSetting()->*field, 0, 100);
        };
        const auto set = [this, field = volume.field](int percent) {
            Settings().GetGameAudioSetting()->*field = percent;
            GameAudioConfigDataPool::Instance().ApplyStored();
            Settings().SaveGameAudioSetting();
            Refresh();
        };
        TieText(
            volume.edit,
            [this, get, name = volume.edit]() -> std::optional<std::string> {
                const auto* const edit = Part<RDWndEdit>(name);
                const bool isTyping = edit && UIManager::The().GetActiveEditWnd() == edit;
                if (isTyping && PercentOf(edit->GetCurString()) == get())
                    return std::nullopt; // the text is still growing
                return fmt::format("{}%", get());
            },
            [set](const std::string& text) { set(PercentOf(text)); });
        TieSlider(volume.slider, get, set);
        TieSlider(volume.scriptsSlider, get, set);
    }
    const bool isOn = !Settings().GetGameAudioSetting()->m_bAllMute;
    if (auto* const sound = Part<RDWndCheck>("Sound")) // the scripts turn it
        sound->SetCheckM(isOn);
    LuaManager::Instance().SetVar("GameSoundOn", isOn);
}

void GameSettingBasic::PrepareAccount()
{
    constexpr int kCopyText = 340, kIdText = 341;
    const bool isWeChat = Settings().GetAccountSetting().m_LastLoginAccoutType == LOGIN_WX;
    for (const char* const name : {"PlatFormDesc", "PlatFormID", "CopyInfoButton"})
        ShowChild(name, isWeChat);
    if (!isWeChat)
        return;
    const auto show = [this](const char* name, const std::string& text, int y) {
        auto* edit = Part<RDWndEdit>(name);
        if (!edit)
            edit = new RDWndEdit(name, this, 20, y, 300, 30);
        edit->SetCurString(text);
        edit->SetCanEdit(false);
    };
    show("PlatFormDesc", LanguageText(kIdText), 400);
    show("PlatFormID", GameStatus::Instance().m_UnionID, 430);
    RDWndBase* copy = GetChildM("CopyInfoButton");
    if (!copy) {
        copy = new RDWndButton("CopyInfoButton", this, 0, 330, 430, 80, 30);
        copy->SetTextM(LanguageText(kCopyText));
    }
    copy->SetOnLButtonClick([](EventDataD&) { engine::Device::SetClipboard(GameStatus::Instance().m_UnionID); });
}

// ---- Potions

using Protect = GameProtectSettingData;

namespace {

// Who drinks by them follows, and they are there again when the phone ends the game now.
void Keep(ProtectGroup& rules)
{
    rules.Save();
    rules.Follow();
}

} // namespace

// One of a list with a value for each row, in the record that counts now.
template <class T, class List>
auto ProtectPage::Entry(List list, int row)
{
    return std::pair{[=, &rules = m_rules]() -> std::optional<T> {
                         Protect* const potions = rules.Get();
                         return potions ? std::optional<T>(list(*potions)[size_t(row)]) : std::nullopt;
                     },
                     [=, &rules = m_rules](T value) {
                         if (Protect* const potions = rules.Get())
                             list(*potions)[size_t(row)] = value;
                         Keep(rules);
                     }};
}

ProtectPage::ProtectPage(const std::string& ID, RDWndBase* layer, ProtectGroup& rules)
    : SettingPage(ID, layer), m_rules(rules)
{
    if (!m_rules.Get())
        return;
    TieCheck(
        "DataType", [&rules] { return Kept(rules.Get(), &Protect::m_UseHPRate); },
        [this](bool isRate) {
            if (Protect* const potions = m_rules.Get())
                potions->m_UseHPRate = isRate;
            Keep(m_rules);
            Refresh(); // each threshold has two values
        });
    if (auto* const isRate = Part<RDWndCheck>("DataType"); isRate && isRate->GetTextM().empty()) {
        isRate->SetText("使用百分比");
        isRate->SetTextColorM(ColorUtility::COLOR_WHITE_CONST.Color());
    }
    for (int row = 0; row < Protect::PROTECT_DATA_COUNT; ++row) {
        const auto [isOn, turn] = Entry<bool>([](Protect& data) -> auto& { return data.m_CheckData; }, row);
        TieCheck(fmt::format("Check{}", row), isOn, turn);
        TieThreshold(row);
        const auto [delay, setDelay] = Entry<int>([](Protect& data) -> auto& { return data.m_DelayTime; }, row);
        TieNumber(fmt::format("DelayEdit{}", row), delay, setDelay);
        TieItems(row);
    }
}

void ProtectPage::TieThreshold(int row)
{
    constexpr int kAll = 100, kIsTooMuch = 174;
    const auto [amount, setAmount] =
        Entry<int>([](Protect& data) -> auto& { return data.m_UseHPRate ? data.m_HPRateData : data.m_HPData; }, row);
    TieNumber(fmt::format("HPEdit{}", row), amount, [this, setAmount = setAmount](int value) {
        const bool isTooMuch = value > kAll && m_rules.Get() && m_rules.Get()->m_UseHPRate;
        setAmount(isTooMuch ? kAll : value);
        if (!isTooMuch)
            return;
        Refresh();
        MessageBox::Tell(LanguageText(kIsTooMuch));
    });
}

// Items that there aren't any more keep their place in what is stored, but aren't shown.
void ProtectPage::TieItems(int row)
{
    const std::string name = fmt::format("Combox{}", row);
    auto* const box = Part<RDWndComboBox>(name);
    if (!box)
        return;
    if (RDWndEdit* const edit = box->GetEditM())
        edit->SetPosM(4, 0);
    std::vector<int> places;
    const std::vector<int32_t>& offered = m_rules.Get()->Offered(row);
    for (size_t i = 0; i < offered.size(); ++i)
        if (const ItemDB* const item = ItemDBMgr::Instance().Get(uint16_t(offered[i]))) {
            box->AddString(item->Name, uint32_t(offered[i]));
            places.push_back(int(i));
        }
    const auto [chosen, choose] = Entry<int>([](Protect& data) -> auto& { return data.m_SelectDataIndex; }, row);
    TieChoice(
        name,
        [=, chosen = chosen]() -> std::optional<int> {
            const auto place = std::ranges::find(places, chosen().value_or(0));
            return place == places.end() ? 0 : int(place - places.begin());
        },
        [=, choose = choose](int line) {
            if (line >= 0 && size_t(line) < places.size())
                choose(places[size_t(line)]);
        });
}

void ProtectPage::OnDestroy()
{
    m_rules.Save();
    SettingPage::OnDestroy();
}

// ---- Fights

namespace {

constexpr const char* CHECK_NAME[] = {
    "自动蛮力", "自动烈焰", "持续流光护盾", "持续地煞镇魔咒", "自动隐形",     "持续天罡护体咒",
    "",         "",         "智能月弧弯刀", "自动红绿毒",     "自动太极玄清", "治疗咒只给自己使用"};

} // namespace

GameBattleSetting::GameBattleSetting(RDWndBase* layer) : SettingPage("GameBattleSetting", layer)
{
    using Battle = GameBattleSettingData;
    constexpr int kFirstId = 3001; // of switches; those of the extension follow
    const auto record = [] { return Settings().GetGameBattleSettingData(); };
    for (int i = 0; i < int(std::size(CHECK_NAME)); ++i) {
        const std::string name = fmt::format("Check{}", i);
        if (auto* const box = Part<RDWndCheck>(name); box && box->GetTextM().empty())
            box->SetText(CHECK_NAME[i]);
        TieCheck(
            name, [i] { return Settings().GetSwitch(kFirstId + i); },
            [i](bool isOn) {
                Settings().TurnSwitch(kFirstId + i, isOn);
                i <= AUTO_PURIFY ? Settings().SaveGameBattleSettingData() : Settings().SaveGameSettingDataExt();
            });
    }
    const auto store = [record](int32_t Battle::* field) {
        return [=](int value) {
            if (Battle* const battle = record()) {
                battle->*field = value;
                Settings().SaveGameBattleSettingData();
            }
        };
    };
    if (auto* const keys = Part<RDWndComboBox>("Combox0")) {
        for (int i = 1; i <= 8; ++i)
            keys->AddString(fmt::format("F{}", i), uint32_t(i));
        if (RDWndEdit* const edit = keys->GetEditM())
            edit->SetPosM(4, 0);
    }
    TieChoice("Combox0", [record] { return Kept(record(), &Battle::m_SelectIndex); }, store(&Battle::m_SelectIndex));
    if (auto* const interval = Part<RDWndEdit>("Edit0"))
        interval->SetCurString("1000");
    TieNumber("Edit0", [record] { return Kept(record(), &Battle::m_DelayTime); }, store(&Battle::m_DelayTime));
    for (const auto& [group, skills] : GameStatus::Instance().m_SkillLockList)
        TieCheck(
            fmt::format("SkillCheck{}", group), [group = group] { return SkillLocks::Get(group); },
            [group = group](bool isLocked) { SkillLocks::SetSkillLockTargetSetting(group, isLocked); });
}

// ---- Things on the ground

GameItemSetting::GameItemSetting(RDWndBase* layer) : SettingPage("GameItemSetting", layer)
{
    using Items = GameItemSettingData;
    static constexpr std::pair<const char*, bool Items::*> kSwitches[] = {
        {"CheckAuto", &Items::m_Auto},   {"CheckGold", &Items::m_Gold},       {"CheckMaterial", &Items::m_Material},
        {"CheckOther", &Items::m_Other}, {"CheckConsume", &Items::m_Consume}, {"CheckWarrior", &Items::m_Warrior},
        {"CheckMage", &Items::m_Mage},   {"CheckTao", &Items::m_Tao}};
    const auto record = [] { return Settings().GetGameItemSettingData(); };
    if (!record())
        return;
    const auto store = [record](auto field, auto value) {
        if (Items* const items = record()) {
            items->*field = value;
            Settings().SaveGameItemSettingData();
        }
    };
    for (const auto& [name, field] : kSwitches)
        TieCheck(
            name, [=, field = field] { return Kept(record(), field); },
            [=, field = field](bool isOn) { store(field, isOn); });
    TieCheck(
        "Check1", [] { return GameStatus::Instance().m_ShowAllItemName; },
        [store](bool isOn) {
            GameStatus::Instance().m_ShowAllItemName = isOn;
            store(&Items::m_ShowAllItemName, isOn);
        });
    TieText(
        "EditLevel", [record] { return Kept(record(), &Items::m_Level); },
        [store](const std::string& level) { store(&Items::m_Level, level); });
}

// ---- Chat

GameChatSetting::GameChatSetting(RDWndBase* layer) : SettingPage("GameChatSetting", layer)
{
    using Chat = GameAutoChatSetting;
    constexpr int kShortestWait = 15, kLongestWait = 5, kLongestText = 200; // seconds; digits; characters
    static constexpr std::pair<const char*, bool Chat::*> kSwitches[] = {
        {"CheckAutoChat", &Chat::m_AutoChat},
        {"CheckPlaySnd", &Chat::m_PlaySnd},
        {"CheckNoStrangerChat", &Chat::m_NoStrangerChat},
        {"CheckChatWord1", &Chat::m_UseChatWord1},
        {"CheckChatWord2", &Chat::m_UseChatWord2},
        {"CheckChatWord3", &Chat::m_UseChatWord3},
        {"CheckReply", &Chat::m_AutoReply}};
    static constexpr std::pair<const char*, std::string Chat::*> kTexts[] = {{"EditChatWord1", &Chat::m_ChatWord1},
                                                                             {"EditChatWord2", &Chat::m_ChatWord2},
                                                                             {"EditChatWord3", &Chat::m_ChatWord3},
                                                                             {"EditReplyWord", &Chat::m_ReplyWord}};
    if (RDWndBase* const label = GetChildM("StaticChatWait"); label && label->GetTextM().empty()) {
        label->SetTextM("发言间隔(秒):");
        label->SetEnableM(false);
    }
    const auto record = [] { return Settings().GetGameAutoChatSetting(); };
    if (Chat* const chat = record())
        chat->m_ChatElapse = std::max(chat->m_ChatElapse, kShortestWait);
    const auto store = [record](auto field) {
        return [=](auto value) {
            if (Chat* const chat = record()) {
                chat->*field = value;
                Settings().SaveGameAutoChatSetting();
            }
        };
    };
    for (const auto& [name, field] : kSwitches)
        TieCheck(name, [=, field = field] { return Kept(record(), field); }, store(field));
    for (const auto& [name, field] : kTexts) {
        if (auto* const edit = Part<RDWndEdit>(name))
            edit->SetMaxCharNum(kLongestText);
        TieText(name, [=, field = field] { return Kept(record(), field); }, store(field));
    }
    if (auto* const wait = Part<RDWndEdit>("EditChatWait"))
        wait->SetMaxCharNum(kLongestWait);
    TieNumber("EditChatWait", [record] { return Kept(record(), &Chat::m_ChatElapse); }, store(&Chat::m_ChatElapse));
}

// ---- Pictures

void GameGraphicsQualitySetting::OnDestroy()
{
    Settings().SaveGameGraphicsQualitySettingData();
    SettingPage::OnDestroy();
}
