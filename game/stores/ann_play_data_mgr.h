// Announcements with a title, which unroll one after the other. The last one can be played once more. They outlive the
// windows that show them.
#pragma once

#include "game/base/owner.h"

#include <cstdint>
#include <deque>
#include <string>

struct AnnPlayItemD {
    std::string Title, Desc;
    int32_t TimeOut = 0; // milliseconds
    enum eReplayType { Replay_None, Replay_WaitReplay, Replay_Replaying } Replay = Replay_None;
};

// How far the one on show is.
struct AnnPlayWndD {
    int32_t BackImageIdx = 1; // of the scroll's pictures
    int32_t Alpha = 0;
    enum eAnnPlayStage {
        AnnPlay_Appear,
        AnnPlay_ScrollOut,
        AnnPlay_ScrollIn,
        AnnPlay_Disappear
    } Status = AnnPlay_Appear;
    uint32_t StaticEndTime = 0; // of the text, by the game's clock
    bool ToClearLastItem = false;
};

class AnnPlayDataMgr : public OwnedStore<AnnPlayDataMgr, Owner::Role> {
public:
    // One that says the same as the last that waits is left out.
    void AddActAnnString(const std::string& title, const std::string& text, int32_t timeout)
    {
        if (!m_ActAnnQueue.empty() && m_ActAnnQueue.back().Desc == text)
            return;
        m_ActAnnQueue.push_back({.Title = title, .Desc = text, .TimeOut = timeout});
    }
    // Whether the last one may be asked for once more.
    bool HasLastItem() const { return m_LastItem.Replay == AnnPlayItemD::Replay_WaitReplay; }
    void PlayAgain()
    {
        if (HasLastItem())
            m_LastItem.Replay = AnnPlayItemD::Replay_Replaying;
    }

    // For the window that plays them.
    std::deque<AnnPlayItemD> m_ActAnnQueue; // waiting
    AnnPlayItemD m_LastItem;                // playing, or played last
    AnnPlayWndD m_PlayStatus;
};
