/*
 * Turns play requests into SoundInfo objects, each with its own game object and audio source under
 * m_AudioPlayer. Play checks and names the request, takes a SoundInfo from m_Pool or makes one,
 * lists it and loads its clip, which comes out of m_Clips or, through a callback, from the
 * resource manager. OnUpdate carries position, volume and mute to the sources, replays or releases
 * what has ended, then starts delayed sounds and returns idle clips. Release is the one way out of
 * the playing list.
 */
#include "game/scene/sound_manager.h"

#include "game/base/now.h"
#include "game/gui/gui_calls.h"
#include "game/index/resource_index.h"
#include "game/resources/resource_manager.h"
#include "game/scene/sound_name_table.h"
#include "game/session/cloud_mode.h"

#include "engine/audio/audio_listener.h"
#include "engine/core/device.h"

GAME_CLASS(Manager, SoundManager)

namespace {

constexpr float kReach = 17; // metres
constexpr size_t kMostFree = 100;
constexpr uint32_t kClipRests = 10000; // milliseconds until one that nobody plays is given back

const std::string& NameOf(const SoundPlayD& request)
{
    // Voice returns by value, so this static keeps alive what the reference points to. It holds
    // until the next voice is asked for; Play copies the name before that.
    static std::string voice;
    const bool hasParam = request.Flag & SoundPlayD::HasParam;
    if (hasParam && request.ParamName == "sex")
        return voice = SoundNameTable::Voice(request.EventFullName, int(request.ParamValue));
    if (hasParam && request.ParamName == "FootStep")
        return SoundNameTable::FootStep(request.EventFullName, int(request.ParamValue));
    return request.EventFullName;
}

// Registered while static objects are set up, which needs no manager yet; the manager is looked up
// at each call, and without one nothing plays.
const bool s_plays = GuiCalls::Play2D.Fill([](const char* path) {
    if (SoundManager* sounds = Managers::Sound())
        sounds->Play2D(path, SOUNDEFFECTTYPE_2D_WND);
});

} // namespace

// ---- One sound

struct SoundManager::SoundInfo {
    enum State { Loading, Success, Fail };

    int32_t id = 0;
    std::string name;
    eSoundEffectType type = SOUNDEFFECTTYPE_NONE;
    bool hasPlace = false;
    glm::vec3 position{0};
    bool loop = false;
    int32_t loopDelay = 0;
    float volume = 0;
    bool mute = false;
    State state = Loading;
    std::optional<uint32_t> silentSince; // before the next round

    engine::Ref<engine::GameObject> object;
    std::shared_ptr<engine::AudioClip> clip;
    // The manager's m_Clips. Set when the object is made and kept while it rests in the pool.
    std::map<std::string, Loan>* clips = nullptr;

    engine::AudioSource* Source() const { return object ? object->Get<engine::AudioSource>() : nullptr; }

    void Load(engine::GameObject* parent)
    {
        // One out of the pool still has its object and source.
        if (!object) {
            object = engine::GameObject::Create("Sound", parent);
            object->Add<engine::AudioSource>();
        }
        state = Loading;
        if (const auto known = clips->find(name); known != clips->end())
            return Take(known->second);
        ResourceManager::Instance().LoadAssetAsync<engine::AudioClip>(name, {this, &SoundInfo::AudioLoadBack});
    }
    void AudioLoadBack(std::string, std::shared_ptr<engine::AudioClip> loaded)
    {
        if (!loaded) {
            state = Fail;
            return;
        }
        // Two sounds can ask for the same name before either has it. The first answer enters its
        // loan; the second gives its own back and plays from the first, so there is one loan per
        // name.
        const auto [loan, isFirst] = clips->try_emplace(name, Loan{loaded, Now()});
        if (!isFirst)
            ResourceManager::Instance().Destroy(loaded);
        Take(loan->second);
    }
    void Take(Loan& loan)
    {
        // The rest of a clip counts from here, not from the end of the sound. With kClipRests at
        // 10000, the clip of a 2 second sound stays about 8 seconds longer, while that of a 12
        // second one can go back in the update that finds it ended.
        loan.usedAt = Now();
        clip = loan.clip;
        state = Success;
        Play();
    }
    void Play()
    {
        silentSince.reset();
        engine::AudioSource* source = Source();
        if (!source || !clip)
            return;
        source->SetClip(clip);
        source->SetReach(hasPlace ? kReach : 0);
        // Place and loudness must reach the source before it starts; a source from the pool still
        // has those of its last sound.
        Update();
        source->Play();
    }
    void Update()
    {
        if (engine::AudioSource* source = Source()) {
            object->Place().SetPosition(position);
            source->SetVolume(volume);
            source->SetMute(mute);
        }
    }
    bool IsPlaying() const { return state == Loading || (state == Success && Source() && Source()->IsPlaying()); }
    void Unload()
    {
        if (engine::AudioSource* source = Source())
            source->SetClip(nullptr);
        // A late answer would otherwise land in this object after the pool has handed it out under
        // another name.
        if (state == Loading && id)
            ResourceManager::Instance().UnLoadAsset<engine::AudioClip>(name, {this, &SoundInfo::AudioLoadBack});
        clip = nullptr;
        state = Fail;
    }
};

SoundManager::SoundManager() = default;
SoundManager::~SoundManager() = default;

// ---- Playing

int32_t SoundManager::Play(const SoundPlayD& request, eSoundEffectType type)
{
    if (CloudMode::CloudUnRenderImages || engine::Device::drawsNothing || request.EventFullName.empty())
        return 0; // where nobody looks nobody listens
    const std::string& name = NameOf(request);
    // Tested before anything is stopped, so an unknown name leaves the current music playing.
    if (!AssetInfoDataPool::Instance().Has(name))
        return 0;
    int32_t id = 0;
    // Music replaces the music that is listed, whatever its id; other sounds replace what has the
    // requested id, be it playing or waiting.
    if (type == SOUNDEFFECTTYPE_2D_BGM) {
        const auto music = std::ranges::find(m_pSoundInfoList, type, [](const auto& one) { return one->type; });
        if (music != m_pSoundInfoList.end())
            Release(size_t(music - m_pSoundInfoList.begin()));
    } else if (request.Flag & SoundPlayD::HasGUID && request.GUID != 0) {
        id = request.GUID;
        Stop(id);
    }
    std::unique_ptr<SoundInfo> sound;
    if (m_Pool.empty()) {
        sound = std::make_unique<SoundInfo>();
        sound->clips = &m_Clips;
    } else {
        sound = std::move(m_Pool.back());
        m_Pool.pop_back();
    }
    sound->id = id ? id : m_NextGUID++;
    sound->name = name;
    sound->type = type;
    sound->hasPlace = request.nType == SOUNDTYPE_3D;
    sound->position = request.Pos;
    sound->loop = request.Loop;
    sound->loopDelay = request.LoopDelay;
    sound->volume = VolumeOf(type);
    sound->mute = false;
    id = sound->id;
    m_pSoundInfoList.push_back(std::move(sound));
    // `sound` is empty after the move, hence back(). A known clip plays at once; otherwise the id
    // is returned while the clip still loads, and a failure shows only later in IsPlaying.
    m_pSoundInfoList.back()->Load(m_AudioPlayer.Get());
    return id;
}

int32_t SoundManager::Play2D(const std::string& name, eSoundEffectType type, uint32_t userData, int32_t id, bool loop,
                             int32_t loopDelay)
{
    return Play({.Flag = SoundPlayD::HasUserData | SoundPlayD::HasGUID,
                 .nType = SOUNDTYPE_2D,
                 .EventFullName = name,
                 .UserData = userData,
                 .GUID = id,
                 .Loop = loop,
                 .LoopDelay = loopDelay},
                type);
}

int32_t SoundManager::AddDelaySound(SoundPlayD request, eSoundEffectType type, uint32_t delay)
{
    const int32_t id = m_NextGUID++;
    request.GUID = id;
    // Replaces the caller's flags: without HasParam, NameOf will take the name as it stands.
    // HasGUID lets Play use the id that is handed out here.
    request.Flag = SoundPlayD::HasUserData | SoundPlayD::HasGUID;
    request.LoopDelay = 0;
    m_DelaySoundMap[id] = {Now(), delay, type, std::move(request)};
    return id;
}

SoundManager::SoundInfo* SoundManager::Find(int32_t id) const
{
    const auto found = std::ranges::find(m_pSoundInfoList, id, [](const auto& one) { return one->id; });
    return found == m_pSoundInfoList.end() ? nullptr : found->get();
}

void SoundManager::Release(size_t index)
{
    // Out of the list before the clips are given back, because GiveClipsBack keeps whatever a
    // listed sound holds. Indexes behind this one move down, so callers that go on looping do so
    // from the end.
    std::unique_ptr<SoundInfo> sound = std::move(m_pSoundInfoList[index]);
    m_pSoundInfoList.erase(m_pSoundInfoList.begin() + ptrdiff_t(index));
    sound->Unload();
    if (sound->type == SOUNDEFFECTTYPE_2D_BGM) // music is large
        GiveClipsBack(0);
    if (m_Pool.size() < kMostFree)
        m_Pool.push_back(std::move(sound));
    else if (sound->object)
        sound->object->Destroy();
}

void SoundManager::Stop(int32_t id)
{
    // Release changes the list, so the loop is left at once. The waiting sounds are searched only
    // when no listed one has the id.
    for (size_t i = 0; i < m_pSoundInfoList.size(); ++i)
        if (m_pSoundInfoList[i]->id == id)
            return Release(i);
    m_DelaySoundMap.erase(id);
}

void SoundManager::StopBGM()
{
    for (size_t i = m_pSoundInfoList.size(); i-- > 0;)
        if (m_pSoundInfoList[i]->type == SOUNDEFFECTTYPE_2D_BGM)
            Release(i);
}

void SoundManager::StopAll()
{
    while (!m_pSoundInfoList.empty())
        Release(m_pSoundInfoList.size() - 1);
    GiveClipsBack(0);
    m_DelaySoundMap.clear();
    m_NextGUID = 1;
}

bool SoundManager::IsPlaying(int32_t id) const
{
    const SoundInfo* sound = Find(id);
    return sound && sound->IsPlaying();
}

void SoundManager::UpdateSoundPos(int32_t id, const glm::vec3& position)
{
    // Only stored here; the next OnUpdate moves the object. A waiting sound takes the place along
    // when it starts.
    if (SoundInfo* sound = Find(id))
        sound->position = position;
    else if (const auto waiting = m_DelaySoundMap.find(id); waiting != m_DelaySoundMap.end())
        waiting->second.request.Pos = position;
}

void SoundManager::SetLoop(int32_t id, bool loop)
{
    if (SoundInfo* sound = Find(id))
        sound->loop = loop;
    else if (const auto waiting = m_DelaySoundMap.find(id); waiting != m_DelaySoundMap.end())
        waiting->second.request.Loop = loop;
}

void SoundManager::SetBGMLoopCount(int32_t count)
{
    m_BGMLoopCount = count;
    // Once on, counting stays on until Replay has used the count up. Only looping music gets to
    // Replay: with 3, two ended rounds leave 2 and 1 and play again, the third leaves 0 and
    // releases it.
    m_countsBGM |= count > 0;
}

// ---- Loudness

float SoundManager::VolumeOf(eSoundEffectType type) const
{
    // The comparisons here rest on the order of eSoundEffectType: with music dealt with,
    // everything up to 3D_TSE is an event and the rest up to 2D_NPC is an effect.
    if (m_bAllMute || type == SOUNDEFFECTTYPE_NONE || type > SOUNDEFFECTTYPE_2D_NPC)
        return 0;
    if (type == SOUNDEFFECTTYPE_2D_BGM)
        return m_bBGMMute ? 0 : m_MusicVolume;
    return m_bSEMute ? 0 : type <= SOUNDEFFECTTYPE_3D_TSE ? m_EvSndVolume : m_SndEfVolume;
}

void SoundManager::UpdateVolume()
{
    // The sources follow in the next OnUpdate.
    for (const std::unique_ptr<SoundInfo>& sound : m_pSoundInfoList)
        sound->volume = VolumeOf(sound->type);
}

void SoundManager::SetVolume(eSoundEffectType type, float volume)
{
    if (type == SOUNDEFFECTTYPE_2D_BGM)
        m_MusicVolume = volume;
    else if (type >= SOUNDEFFECTTYPE_3D_ESE && type <= SOUNDEFFECTTYPE_3D_TSE)
        m_EvSndVolume = volume;
    else if (type >= SOUNDEFFECTTYPE_2D_WND && type <= SOUNDEFFECTTYPE_2D_NPC)
        m_SndEfVolume = volume;
    UpdateVolume();
}

void SoundManager::SetAllMute(bool mute)
{
    // Set before the call, whose first test reads it. The other way round, unmuting would be
    // turned away because m_bAllMute still holds, and muting because `all` differs from `mini`
    // while m_bMiniMute is set.
    m_bAllMute = mute;
    SetSndMgrMute(mute);
}

void SoundManager::SetSndMgrMute(bool all, bool mini, bool force)
{
    // While everything is muted, only muting gets through. Otherwise, with m_bMiniMute set, `all`
    // and `mini` must agree: (true, true) passes, (true, false) doesn't. `force` skips only the
    // comparison below, not this test.
    if (m_bAllMute ? !all : all != mini && m_bMiniMute)
        return;
    if (force || all != m_bSndMgrMute) {
        for (const std::unique_ptr<SoundInfo>& sound : m_pSoundInfoList)
            sound->mute = all;
        m_bSndMgrMute = all;
    }
    UpdateVolume();
}

// ---- Life

engine::Routine SoundManager::OnStart()
{
    StopAll();
    if (!m_AudioPlayer) {
        m_AudioPlayer = engine::GameObject::Create("AudioPlayer");
        m_AudioPlayer->KeepAcrossScenes();
    }
    // Every start puts the levels back to these, over whatever was set before.
    m_MusicVolume = m_SndEfVolume = 0.8f;
    m_EvSndVolume = 0.6f;
    return Manager::OnStart();
}

void SoundManager::OnUpdate()
{
    // From the end, as Release and Replay may take the entry at i out of the list.
    for (size_t i = m_pSoundInfoList.size(); i-- > 0;) {
        SoundInfo& sound = *m_pSoundInfoList[i];
        sound.Update();
        if (sound.IsPlaying())
            continue;
        if (!sound.loop) {
            Release(i);
        } else if (sound.loopDelay < 1) {
            Replay(i);
        } else if (!sound.silentSince) {
            // The pause is measured from the update that notices the end. With a loopDelay of 500
            // noticed at 10000, the next round starts in the first update after 10500, and Play
            // clears the mark.
            sound.silentSince = Now();
        } else if (Now() - *sound.silentSince > uint32_t(sound.loopDelay)) {
            Replay(i);
        }
    }
    HandleSoundDelayCreate();
    GiveClipsBack(kClipRests);
}

void SoundManager::GiveClipsBack(uint32_t unusedFor)
{
    std::erase_if(m_Clips, [&](const auto& one) {
        const Loan& loan = one.second;
        const auto plays = [&](const std::unique_ptr<SoundInfo>& sound) { return sound->clip == loan.clip; };
        // With unusedFor at 0 the unsigned comparison is never true, so every clip goes that no
        // listed sound holds.
        if (Now() - loan.usedAt < unusedFor || std::ranges::any_of(m_pSoundInfoList, plays))
            return false;
        ResourceManager::Instance().Destroy(loan.clip);
        return true;
    });
}

bool SoundManager::IsInEarshot(const glm::vec3& place)
{
    const engine::AudioListener* const ears = engine::AudioListener::Current();
    return ears && glm::distance(ears->Owner().Place().WorldPosition(), place) < kReach;
}

// False when its music has played often enough.
bool SoundManager::Replay(size_t index)
{
    SoundInfo& sound = *m_pSoundInfoList[index];
    // The count goes down only for music that is being counted; the order of the tests keeps other
    // loops from using it up.
    if (m_countsBGM && sound.type == SOUNDEFFECTTYPE_2D_BGM && --m_BGMLoopCount <= 0) {
        m_countsBGM = false;
        Release(index);
        return false;
    }
    sound.Play();
    return true;
}

void SoundManager::HandleSoundDelayCreate()
{
    for (auto waiting = m_DelaySoundMap.begin(); waiting != m_DelaySoundMap.end();) {
        if (Now() - waiting->second.start <= waiting->second.delay) {
            ++waiting;
            continue;
        }
        // Moved out and erased before Play, which stops whatever has the same id and so may erase
        // from this map. `waiting` already stands on the next entry, and a map's iterators outlive
        // the removal of others.
        const DelaySoundHelp due = std::move(waiting->second);
        waiting = m_DelaySoundMap.erase(waiting);
        Play(due.request, due.type);
    }
}

void SoundManager::OnRelease()
{
    StopAll();
}
