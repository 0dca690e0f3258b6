#include "game/script/api/gui_public_api.h"

#include "game/base/timer_manager.h"
#include "game/data/language_texts.h"
#include "game/data/quest_tables.h"
#include "game/gui/gui_form_manager.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/platform/web_view_box.h"
#include "game/player/tools.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/stores/auto_quest.h"
#include "game/stores/prompts.h"
#include "game/stores/quest_data.h"
#include "game/util/values/utility.h"

#include <algorithm>
#include <array>

namespace {

const bool s_fillsOnRichEditDown = RDWndRichEdit::OnRichEditDown.Fill(GUIPublicApi::OnRichEditDown);

// Two presses in a row would send the player to and fro.
bool MayGo()
{
    constexpr uint32_t kPause = 500;
    constexpr int kTooFast = 182;
    static uint32_t s_last = 0;
    const uint32_t now = TimerManager::Instance().g_curTime;
    if (s_last != 0 && now - s_last < kPause && !AutoQuest::Instance().IsAutoQuesting()) {
        Prompts::Show(PromptKind::ChatLine, MultiLanguageManager::Instance().GetText(kTooFast));
        return false;
    }
    s_last = now;
    return true;
}

// At most three, between ";"; the last keeps the rest.
std::array<std::string, 3> Parts(std::string_view param)
{
    const size_t begin = param.find_first_not_of(" ;"), end = param.find_last_not_of(" ;");
    param = begin == param.npos ? std::string_view() : param.substr(begin, end - begin + 1);
    std::array<std::string, 3> parts;
    for (size_t i = 0; i < parts.size(); ++i) {
        const size_t mark = i + 1 < parts.size() ? param.find(';') : param.npos;
        parts[i] = param.substr(0, mark);
        param.remove_prefix(mark == param.npos ? param.size() : mark + 1);
    }
    return parts;
}

// A box of that name that is open shows itself.
void OpenWebWindow(const std::string& name, const std::string& address, std::string_view options)
{
    GWebBoxMgr& box = GWebBoxMgr::Instance();
    if (CloudMode::CloudClient)
        return;
    if (box.GetWebBox(name))
        box.ShowWebBox();
    else
        box.NewWebBox(name, {0, 0}, {400, 400}, address, options, {});
}

// False for a word that means nothing to the game.
bool Follow(const std::string& word, const std::string& param)
{
    if (word == "成就") {
        GUIFormManager::Instance().ShowByName("AchieveWnd");
    } else if (word == "提交表单") {
        const auto [script, function, fields] = Parts(param);
        SubmitScriptForm(script, function, Utility::Replace_all(fields, ";", "#"));
    } else if (word == "IE打开网页") {
        Tools::OpenUrl(GUIPublicApi::FixUILinkUrl(param));
    } else if (word == "窗口打开网页") {
        const auto [name, address, rest] = Parts(param);
        OpenWebWindow(name, GUIPublicApi::FixUILinkUrl(address), param);
    } else {
        return false;
    }
    return true;
}

// The person may have more to say about the quest when the player gets there.
void GoOnWithQuest(const RichEditScripData& link)
{
    const int quest = Utility::Atoi(link.Get("QUESTID"));
    const std::string person = GUIPublicApi::GetNPCLinkKeyName(link);
    const auto* const rows = NpcQuestBindingDBMgr::Instance().Get(person);
    if (link.Find("QUESTID") && rows &&
        std::ranges::any_of(*rows, [&](const auto* row) { return row->QuestId == uint16_t(quest); }))
        QuestData::Instance().m_NextAutoMoveData = {uint32_t(quest), GUIStringParse::DeParseScriptData(link),
                                                    NEXT_AUTO_OPEN_QUEST};
}

void FollowPlace(const RichEditScripData& link)
{
    if (!GUIPublicApi::IsAutoMoveLink(link))
        return GUIPublicApi::OnRichEditLinkControl(link);
    if (link.Get("ATK") == "1" && LuaManager::Instance().GetLuaGlobal("UseTaskAutoAttackFlag", false))
        GameStatus::Instance().m_MAPLinkAutoAtk = true;
    GUIPublicApi::OnRichEditLinkControlAutoMove(link);
}

void FollowPerson(const RichEditScripData& link)
{
    GoOnWithQuest(link);
    if (GUIPublicApi::IsAutoMoveLink(link))
        GUIPublicApi::OnRichEditNPCLinkControlAutoMove(link);
    else
        GUIPublicApi::OnRichEditNPCLinkControl(link);
}

} // namespace

std::string GUIPublicApi::FixUILinkUrl(std::string_view address)
{
    return Utility::Replace_all(std::string(address), "http//", "http://");
}

void GUIPublicApi::OnRichEditItemLinkControl(const RichEditScripData& link)
{
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_UILINK, "SHOWITEMSTATUS", link.Get("ITEMGUID"),
                                                 link.Get("OWERGUID"), link.Get("ID"), true);
}

void GUIPublicApi::OnRichEditUILinkControl(const RichEditScripData& link)
{
    const std::string word = link.Get("WND"), param = link.Get("PARAM");
    const bool isHandled = Follow(word, param);
    GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_UILINK, word, param, link.Get("STR"), isHandled);
}

bool GUIPublicApi::OnRichEditDown(RDWndRichEdit& text, RDWndBase* dialog)
{
    const RichEditRenderItem* piece = text.GetSelectClickItem();
    if (!piece || !piece->GetCurSelect())
        return false;
    const RichEditRecord link = piece->GetParam(); // stays when a handler clears the text
    const int kind = piece->GetDataType();
    switch (kind) {
    case LINKDATA_TYPELINKCONTROL:
    case LINKDATA_TYPENPCLINKCONTROL:
        if (!MayGo())
            return false;
        if (kind == LINKDATA_TYPELINKCONTROL)
            GameStatus::Instance().m_MAPLinkAutoAtk = false;
        if (link)
            kind == LINKDATA_TYPELINKCONTROL ? FollowPlace(*link) : FollowPerson(*link);
        return true;
    case LINKDATA_TYPEITEMLINK:
        if (link)
            OnRichEditItemLinkControl(*link);
        return true;
    case LINKDATA_TYPEUILINK:
        if (link)
            OnRichEditUILinkControl(*link);
        return true;
    case LINKDATA_CLOSELINK:
        if (dialog && link)
            dialog->CloseM();
        return true;
    default:
        return true;
    }
}
