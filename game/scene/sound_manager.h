// The manager of all sounds out of bundles: music, what sounds somewhere in the world, and what windows and events
// play.
//
//     int32_t id = Managers::Sound()->Play2D("Sound/UI/anxiaanniu", SOUNDEFFECTTYPE_2D_WND);
//
// An id of 0 is no sound. Ids stay valid; one whose sound has ended names nothing.
#pragma once

#include "game/framework/managers.h"

#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_source.h"
#include "engine/core/game_object.h"

#include <glm/vec3.hpp>

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

enum eSoundType : int { SOUNDTYPE_2D, SOUNDTYPE_3D };

// What a sound is for, which decides how loud it is: music, events (ESE to TSE), effects (the rest).
enum eSoundEffectType : int {
    SOUNDEFFECTTYPE_NONE,
    SOUNDEFFECTTYPE_2D_BGM,
    SOUNDEFFECTTYPE_3D_ESE,
    SOUNDEFFECTTYPE_3D_SSE,
    SOUNDEFFECTTYPE_3D_TSE,
    SOUNDEFFECTTYPE_2D_WND,
    SOUNDEFFECTTYPE_2D_EVT,
    SOUNDEFFECTTYPE_2D_NPC
};

struct SoundPlayD {
    enum : uint32_t { HasUserData = 1, HasGUID = 2, HasParam = 8 };

    uint32_t Flag = 0; // which of the fields below are given
    eSoundType nType = SOUNDTYPE_2D;
    std::string EventFullName;
    glm::vec3 Pos{0};
    uint32_t UserData = 0;
    int32_t GUID = 0; // the id that it shall have; ends what has it
    bool Loop = false;
    std::string ParamName; // "sex" or "FootStep"
    float ParamValue = 0;
    int32_t LoopDelay = 0; // milliseconds of silence between two rounds
};

class SoundManager : public Manager {
public:
    SoundManager();
    ~SoundManager() override;

    int32_t Play(const SoundPlayD& request, eSoundEffectType type);
    int32_t Play2D(const std::string& name, eSoundEffectType type, uint32_t userData = 0, int32_t id = 0,
                   bool loop = false, int32_t loopDelay = 0);
    // After so many milliseconds. Until then it doesn't count as playing, but can be stopped and moved.
    int32_t AddDelaySound(SoundPlayD request, eSoundEffectType type, uint32_t delay);
    void Stop(int32_t id);
    void StopBGM();
    void StopAll();
    bool IsPlaying(int32_t id) const; // also while it loads
    void UpdateSoundPos(int32_t id, const glm::vec3& position);
    void SetLoop(int32_t id, bool loop);
    // How often the next music plays; below 1 changes nothing but a count that is running.
    void SetBGMLoopCount(int32_t count);

    // ---- Loudness, 0 to 1. Changes of the fields hold after UpdateVolume.

    bool m_bAllMute = false, m_bBGMMute = false, m_bSEMute = false;
    float m_MusicVolume = 0.8f, m_EvSndVolume = 0.6f, m_SndEfVolume = 0.8f;
    void UpdateVolume();
    void SetVolume(eSoundEffectType type, float volume);
    void SetAllMute(bool mute);
    void SetSndMgrMute(bool all, bool mini = false, bool force = false);
    void SetMiniMute(bool) { m_bMiniMute = false; }

    // Whether a sound there reaches anybody.
    static bool IsInEarshot(const glm::vec3& place);

    size_t Count() const { return m_pSoundInfoList.size(); }

protected:
    engine::Routine OnStart() override;
    void OnUpdate() override;
    void OnRelease() override;

private:
    struct SoundInfo;
    struct DelaySoundHelp {
        uint32_t start, delay; // game clock
        eSoundEffectType type;
        SoundPlayD request;
    };
    // One loan of the resource manager serves all who play the same.
    struct Loan {
        std::shared_ptr<engine::AudioClip> clip;
        uint32_t usedAt; // game clock
    };
    SoundInfo* Find(int32_t id) const;
    void Release(size_t index);
    bool Replay(size_t index);
    float VolumeOf(eSoundEffectType type) const;
    void HandleSoundDelayCreate();
    void GiveClipsBack(uint32_t unusedFor);

    engine::Ref<engine::GameObject> m_AudioPlayer; // carries all of them
    std::vector<std::unique_ptr<SoundInfo>> m_pSoundInfoList;
    std::vector<std::unique_ptr<SoundInfo>> m_Pool; // that have ended
    std::map<std::string, Loan> m_Clips;
    std::map<int32_t, DelaySoundHelp> m_DelaySoundMap;
    int32_t m_NextGUID = 1;
    bool m_bSndMgrMute = false, m_bMiniMute = true;
    int32_t m_BGMLoopCount = -1;
    bool m_countsBGM = false;
};
