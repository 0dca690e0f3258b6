// Sounds that scripts play by file name: out of the area's sound folder, fetched into it when they are missing. Main
// thread only.
#pragma once

#include "game/base/singleton.h"

#include "engine/audio/audio_clip.h"
#include "engine/core/game_object.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

class SoundHelp : public Singleton<SoundHelp> {
public:
    SoundHelp();
    ~SoundHelp();

    void Init(const std::string& path); // the folder; an empty one changes nothing
    // After so many milliseconds. A name that leads out of the folder plays nothing; folders below it are fine.
    void PlaySnd(const std::string& file, const std::string& url, uint32_t elapse);
    void Update();
    void StopAll();

    float m_Volume = 0.5f;
    void UpdateVolume();
    void SetAllMute(bool mute) { SetMuteState(m_AllMute, mute); }
    void SetSEMute(bool mute) { SetMuteState(m_SEMute, mute); }
    void SetDAMute(bool mute) { SetMuteState(m_DAMute, mute); } // while the application is in the background
    void SetActive(bool active) { SetMuteState(m_Active, active); }
    void SetMini(bool mini) { SetMuteState(m_Mini, mini); }
    bool GetMute() const { return m_AllMute || m_SEMute || m_Mini || (m_DAMute && !m_Active); }

    size_t Count() const { return m_FdatLst.size(); }

private:
    struct FDAT;
    struct FDDS {
        uint32_t begin, elapse;
        std::string file, url;
    };
    void Start(const std::string& file, const std::string& url);
    void SetMuteState(bool& flag, bool value);

    engine::Ref<engine::GameObject> m_Parent;
    std::string m_Path;
    bool m_AllMute = false, m_SEMute = false, m_DAMute = false, m_Mini = false, m_Active = true;
    std::vector<std::unique_ptr<FDAT>> m_FdatLst;
    std::vector<FDDS> m_FddsLst;
};
