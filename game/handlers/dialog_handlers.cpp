#include "game/handlers/dialog_handlers.h"

#include "game/base/debug.h"
#include "game/data/creature_tables.h"
#include "game/data/language_texts.h"
#include "game/gui/controls/input_box.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/progress_bar.h"
#include "game/gui/controls/server_question.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/gui/window_script.h"
#include "game/lua/game_base_bridge.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/lua_manager.h"
#include "game/lua/lua_task.h"
#include "game/lua/script_words.h"
#include "game/net/submit_form.h"
#include "game/player/player_self.h"
#include "game/protocol/dialog_messages.h"
#include "game/protocol/field_meanings.h"
#include "game/protocol/form_messages.h"
#include "game/protocol/handlers.h"
#include "game/protocol/notice_messages.h"
#include "game/protocol/protocol_tools.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/stores/forge_forms.h"
#include "game/stores/npc_shops.h"
#include "game/stores/npc_talks.h"
#include "game/stores/quest_data.h"
#include "game/stores/server_notices.h"
#include "game/util/files/gzip_utility.h"
#include "game/util/values/utility.h"

#include "engine/core/device.h"

#include <algorithm>
#include <optional>

namespace {

using namespace protocol;

// ---- Talk

template <class Ack>
std::vector<NpcTalks::Quest> QuestsOf(const Ack& ack)
{
    std::vector<NpcTalks::Quest> quests;
    for (const QUEST_STATE_INFO& info : ack.quest_states)
        for (const QUEST_STATE_ITEM& quest : info.item)
            quests.push_back({quest.title, quest.template_id, quest.state});
    return quests;
}

template <class Ack>
void Show(const Ack& ack, std::string text)
{
    const NpcTalks::Talk talk{ack.width, ack.height, ack.npc_guid, std::move(text), QuestsOf(ack)};
    const auto quest =
        std::ranges::find_if(talk.quests, [](const auto& one) { return one.state == 1 || one.state == 2; });
    if (!GameStatus::Instance().m_ClassicalNPCTalk && quest != talk.quests.end()) {
        const auto player = UIManager::The().HearPlayer(); // he has asked for it
        return NpcTalks::ShowQuest(*quest, ack.npc_guid);
    }
    if (!NpcTalks::Show(talk))
        return;
    if (const NpcDB* const row = ack.npc_guid ? NpcTalks::RowOf(ack.npc_guid) : nullptr)
        TellScripts(LUA_EVENT_OPENNPCTALK, row->KeyName, ack.npc_guid, talk.text, ack.width, ack.height);
}

void OnRecv_NpcTalkAck(NpcTalkAck& ack)
{
    if (auto text = PackedText(ack.talk, ack.comp))
        Show(ack, std::move(*text));
}

void OnRecv_NpcTalkAck3(NpcTalkAck3& ack)
{
    if (auto text = PackedText(ack.talk, ack.comp)) {
        Show(ack, std::move(*text));
        TellScripts(LUA_EVENT_NPCTALKCHANGE);
    }
}

// ---- Nobody in particular speaks

void OnRecv_NpcTalkAckEx(NpcTalkAckEx& ack)
{
    if (auto text = PackedText(ack.talk, ack.comp)) {
        NpcTalks::Show({.width = ack.width, .height = ack.height, .text = std::move(*text)});
        TellScripts(LUA_EVENT_NPCTALKCHANGE);
    }
}

void OnRecv_NpcTalkAckEx3(NpcTalkAckEx3& ack)
{
    const auto text = PackedText(ack.talk, ack.comp);
    if (text && NpcTalks::Show({.width = ack.width, .height = ack.height, .text = *text}) &&
        GameBaseBridge::MobileNpcTalkSendEvent())
        TellScripts(LUA_EVENT_OPENNPCTALK, std::string(), 0, *text, ack.width, ack.height);
}

// ---- Questions

void OnRecv_MsgDlgReq(MsgDlgReq& request)
{
    const RDCanvas* const desktop = UIManager::The().GetDeskTopM();
    const RDWndBase* const open = desktop ? desktop->FindChildM(ServerReqMessageBox::kName) : nullptr;
    if (!desktop || request.str.empty() || (open && open->IsLiveM()))
        return;
    (new ServerReqMessageBox(request.dlg_id))->SetQuestion(BlockText(request.str));
}

void OnRecv_InputDlgReq(InputDlgReq& request)
{
    auto* const box = new InputBox("InputBox", UIManager::The().GetDeskTopM(), eInputBoxType_SERVERINPUTBOX);
    box->SetInputBoxTitle(BlockText(request.str));
    box->SetServerInputBoxID(int(request.dlg_id));
    box->SetTextMaxCharNum(int(request.param_len));
}

// ---- Forms

// Which window a form opens. Nothing happens for an empty name; the scripts take all other forms.
constexpr std::pair<std::string_view, std::string_view> kForms[] = {
    {"仓库", "仓库"}, {"高级仓库", "高级仓库"}, {"天机宝箱大转盘", ""},
    {"幸运转盘", ""}, {"行会仓库", ""},         {"玩家行会贡献值", ""},
};
constexpr std::string_view kLockForms[] = {"帐号安全", "账号安全", "解锁"};

constexpr std::string_view kTrades[] = {"卖出物品表单", "修理表单", "特殊修理表单"}; // by their FIXSELL_TYPE

// Forms that ask for a name. The server's script does the rest with it.
constexpr struct {
    std::string_view form;
    eInputBoxType type;
    int longest, title;
} kNames[] = {{"拜师表单", eInputBoxType_ApprenticeMaster, 14, 395},
              {"求婚表单", eInputBoxType_ReqMarry, 14, 394},
              {"行会战申请表单", eInputBoxType_FamilyWarReq, 30, 400},
              {"攻城战申请表单", eInputBoxType_CastleWarReq, 12, 399}};

bool AskForName(std::string_view form)
{
    for (const auto& row : kNames)
        if (row.form == form)
            return InputBox::Open(row.type, row.longest, MultiLanguageManager::Instance().GetText(row.title)), true;
    return false;
}

void AskForMarriage(const std::string& proposal)
{
    std::function<void()> answers[2];
    for (const int answer : {0, 1})
        answers[answer] = [proposal, answer] {
            SubmitForm form{.script_name = "结婚表单", .function_name = "main"};
            form.info = {ProtocolTools::GetParmInfo(proposal), ProtocolTools::GetParmInfo(int32_t(answer))};
            if (!proposal.empty())
                SendSubmitForm(form);
        };
    MessageBox::Ask(proposal + MultiLanguageManager::Instance().GetText(393), answers[1], answers[0]);
}

void PutBagBesideTalk()
{
    const GUIFormManager& forms = GUIFormManager::Instance();
    const RDWndBase* const talk = forms.GetByName("NpcTalk");
    RDWndBase* const bag = forms.GetByName("Package");
    if (talk && bag)
        bag->SetPosM(talk->GetPosM().x + talk->GetSizeM().cx, talk->GetPosM().y);
}

void OnRecv_ShowFormNtf(ShowFormNtf& ntf)
{
    const auto player = UIManager::The().HearPlayer(); // it opens what he has chosen
    const std::optional<std::string> content = PackedText(ntf.form_content, ntf.comp);
    if (!content || ForgeForms::Show(ntf.form_name, *content))
        return;
    const auto form = std::ranges::find(kForms, ntf.form_name, &std::pair<std::string_view, std::string_view>::first);
    if (form != std::end(kForms)) {
        if (!form->second.empty())
            GUIFormManager::Instance().ShowWndByName(form->second);
    } else if (const auto trade = std::ranges::find(kTrades, ntf.form_name); trade != std::end(kTrades)) {
        NpcShops::OpenFixSell(FIXSELL_TYPE(trade - kTrades));
        PutBagBesideTalk();
    } else if (ntf.form_name == "自动寻路表单") {
        NpcTalks::GoByForm(*content);
    } else if (ntf.form_name == "交易行表单") {
        GUIFormManager::Instance().ShowByName("DealerWnd");
    } else if (AskForName(ntf.form_name)) {
        return;
    } else if (ntf.form_name == "结婚表单") {
        AskForMarriage(*content);
    } else if (ntf.form_name == "防沉迷表单") {
        OpenWindowScript(*UIManager::The().GetDeskTopM(), "FangChenMi");
    } else if (std::ranges::find(kLockForms, ntf.form_name) != std::end(kLockForms)) {
        ServerNotices::ShowLock(ntf.form_name);
    } else {
        TellScripts(LUA_EVENT_ONSHOWFORM, ntf.form_name, *content);
    }
}

// The server has brought the player where a link leads: to a quest, or to a fight.
void OnBrought()
{
    QuestData& quests = QuestData::Instance();
    const QuestNextAutoMoveData next = quests.m_NextAutoMoveData;
    if (next.AutoMoveType == NEXT_AUTO_OPEN_QUEST) {
        quests.ClearNextAutoMoveData();
        const u8 state = quests.IsQuestReady(next.NextQuestID) ? 1 : 3;
        NpcTalks::ShowQuest({"", u16(next.NextQuestID), state}, 0);
    } else if (std::exchange(GameStatus::Instance().m_MAPLinkAutoAtk, false) && PlayerSelf::Get()) {
        LuaTask::Instance().AddTask("OnTaskAutoAttack()", 1000, 1);
    }
}

void OnFormAnswer(const std::string& form, const std::string& result)
{
    constexpr std::string_view kLock[] = {"设置密码", "修改密码", "取消密码保护", "解锁"};
    if (form == "超链接传送") {
        if (result.empty())
            OnBrought();
    } else if (std::ranges::find(kLock, form) != std::end(kLock))
        ServerNotices::AnswerLock(form, result);
    else if (!ForgeForms::Answer(form, result))
        TellScripts(LUA_EVENT_SUBMITFORMACK, form, result);
}

void OnRecv_SubmitFormAck2(SubmitFormAck2& ack)
{
    GameStatus::Instance().m_SubmitFormCheckBuff = ack.check; // what the next form must answer
    if (ack.script_name != "行会")
        OnFormAnswer(ack.script_name, ack.result);
}

// ---- Scripts

// "Shop.Open" or "Shop:Open": nothing else may come into a chunk.
bool IsFunctionName(std::string_view name)
{
    const auto isLetter = [](char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_'; };
    const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
    bool isBegin = true, isMethod = false;
    for (const char c : name) {
        if (c == '.' || c == ':') {
            if (isBegin || isMethod)
                return false;
            isBegin = true;
            isMethod = c == ':';
        } else if (isLetter(c) || (isDigit(c) && !isBegin)) {
            isBegin = false;
        } else {
            return false;
        }
    }
    return !isBegin;
}

// Only files of the script packs have such names.
bool IsPackedName(std::string_view name)
{
    return !name.starts_with('/') && name.find("..") == name.npos && name.find('\\') == name.npos &&
           name.find(':') == name.npos;
}

void OnRecv_RunClientScriptNtf(RunClientScriptNtf& ntf)
{
    LuaManager& scripts = LuaManager::Instance();
    if (ntf.lua_func.empty())
        return;
    if (!IsFunctionName(ntf.lua_func) || !IsPackedName(ntf.lua_name))
        return CDebug::LogError("the server calls {} in {}, which is no function of the scripts", ntf.lua_func,
                                ntf.lua_name);
    if (!ntf.lua_name.empty() && !scripts.LoadLuaScripts(ntf.lua_name, false, false))
        return;
    Utility::Texts values;
    if (!ntf.lua_params.empty())
        Utility::Split_by(ntf.lua_params, values, '#');
    // The texts may hold what players wrote, so they are values, never source.
    LuaTable arguments = LuaTable::New();
    for (size_t i = 0; i < values.size(); ++i)
        arguments.Set(int(i) + 1, values[i]);
    scripts.SetVar("ServerArguments", arguments);
    scripts.RunLuaString(fmt::format("{}(unpack(ServerArguments, 1, {}))", ntf.lua_func, values.size()));
}

// ---- What takes time

bool IsPlayers(u64 guid)
{
    return PlayerSelf::Get() && PlayerSelf::Get()->GetID() == guid;
}

void OnRecv_ProgressStartNtf(ProgressStartNtf& ntf)
{
    CDebug::Log("收到进度条开始");
    GUIFormManager& forms = GUIFormManager::Instance();
    if (!IsPlayers(ntf.player_guid))
        return;
    forms.ShowClass<ProgressBar>();
    if (ProgressBar* const bar = forms.GetClass<ProgressBar>()) {
        bar->StartProgess(ntf.duration);
        bar->SetProgegressText(ntf.desc);
    }
}

void OnRecv_ProgressCancelNtf(ProgressCancelNtf& ntf)
{
    CDebug::Log("收到进度条结束");
    if (IsPlayers(ntf.player_guid))
        GUIFormManager::Instance().CloseClass<ProgressBar>();
}

template <class Ntf>
void OpenPage(Ntf& ntf)
{
    std::string url = BlockText(ntf.url);
    if (url.empty() || CloudMode::CloudClient)
        return;
    engine::Device::OpenWebAddress(url.starts_with("http") ? url : "http://" + url);
}

} // namespace

void HandleDialogMessages()
{
    Handlers::On<NpcTalkAck>(OnRecv_NpcTalkAck);
    Handlers::On<NpcTalkAck3>(OnRecv_NpcTalkAck3);
    Handlers::On<NpcTalkAckEx>(OnRecv_NpcTalkAckEx);
    Handlers::On<NpcTalkAckEx3>(OnRecv_NpcTalkAckEx3);
    Handlers::On<MsgDlgReq>(OnRecv_MsgDlgReq);
    Handlers::On<InputDlgReq>(OnRecv_InputDlgReq);
    Handlers::On<ShowFormNtf>(OnRecv_ShowFormNtf);
    Handlers::On<SubmitFormAck>([](SubmitFormAck& ack) { OnFormAnswer(ack.script_name, ack.result); });
    Handlers::On<SubmitFormAck2>(OnRecv_SubmitFormAck2);
    Handlers::On<SubmitFormAck4>([](SubmitFormAck4& ack) { OnFormAnswer(ack.script_name, ack.result); });
    Handlers::On<RunClientScriptNtf>(OnRecv_RunClientScriptNtf);
    Handlers::On<ProgressStartNtf>(OnRecv_ProgressStartNtf);
    Handlers::On<ProgressCancelNtf>(OnRecv_ProgressCancelNtf);
    Handlers::On<OpenWebPageNtf>([](OpenWebPageNtf& ntf) { OpenPage(ntf); });
    Handlers::On<WebPageNtf>([](WebPageNtf& ntf) { OpenPage(ntf); });
}
