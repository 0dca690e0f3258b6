#include "game/windows/social/chat_voices.h"

#include "game/framework/managers.h"
#include "game/gui/controls/rich_text_filter.h"
#include "game/gui/controls/rich_text_markup.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/scene/record_manager.h"
#include "game/windows/social/chat_channels.h"

static constexpr const char* kVoiceProgress = "PlayVocalProgress"; // the scripts' function

void ChatVoices::Hear(const ChatRecordPtr& record, bool isNewStyle)
{
    const bool isOthers = record->type == ECHATTYPE_PLAYERNAME_RECV && !record->isHidden;
    if (!isOthers || !ChatChannels::IsThere(record->channel) || !IsAutoPlay(record->channel) ||
        GUIStringParse::KindOf(record->text) != RichCode::Voice)
        return;
    std::string text = record->text;
    FilterPlayerText(text, {}); // another's message names a plain file, or nothing
    RichEditScripData voice;
    if (GUIStringParse::KindOf(text) != RichCode::Voice || GUIStringParse::ParseControlCode(text, voice) == 0 ||
        !voice.Find("STR"))
        return;
    if (IsPlaying()) {
        m_waiting = record;
        return;
    }
    const std::string param = voice.Get("PARAM"), file = param.substr(1, param.find('@') - 1);
    if (isNewStyle)
        GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_UILINK, voice.Get("WND"), file, voice.Get("STR"), false);
    else
        Play(file);
}

bool ChatVoices::IsPlaying() const
{
    const RecordManager* const voices = Managers::Record<RecordManager>();
    return voices && voices->IsPlayRecording();
}

void ChatVoices::Play(const std::string& file)
{
    if (RecordManager* const voices = Managers::Record<RecordManager>())
        voices->PlayRecord(file, kVoiceProgress);
}

void ChatVoices::PlayNext(bool isNewStyle)
{
    if (const ChatRecordPtr next = std::exchange(m_waiting, nullptr))
        Hear(next, isNewStyle);
}
