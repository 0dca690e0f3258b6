// Plays spoken messages as they come, one at a time: of those that come while another one plays, the last is heard
// after it.
#pragma once

#include "game/stores/chat_data.h"

#include <array>
#include <string>

class ChatVoices {
public:
    // Of the channels from 1 to 9.
    void SetAutoPlay(int channel, bool on)
    {
        if (HasFlag(channel))
            m_bAutoVoiceChat[size_t(channel)] = on;
    }
    bool IsAutoPlay(int channel) const { return HasFlag(channel) && m_bAutoVoiceChat[size_t(channel)]; }

    // A new line. In the new style the scripts play it.
    void Hear(const ChatRecordPtr& record, bool isNewStyle);
    void PlayNext(bool isNewStyle); // the one that played is over

protected:
    virtual bool IsPlaying() const;
    virtual void Play(const std::string& file);

private:
    static bool HasFlag(int channel) { return channel > E_CHAT_USER && channel < E_CHAT_COUT; }

    std::array<bool, E_CHAT_COUT> m_bAutoVoiceChat{};
    ChatRecordPtr m_waiting;
};
