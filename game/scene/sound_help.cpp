/*
 * Plays one file per FDAT, which owns a game object with an audio source and asks the reader for
 * the clip. PlaySnd starts a sound at once or queues it in m_FddsLst; Update starts what has
 * become due and drops the FDATs that have fallen silent. Init has to come first, since it makes
 * the parent object and sets the folder that Start puts before the name.
 */
#include "game/scene/sound_help.h"

#include "game/base/timer_manager.h"
#include "game/scene/audio_file_reader.h"

#include "engine/audio/audio_source.h"

#include <algorithm>
#include <filesystem>

namespace fs = std::filesystem;

namespace {

bool StaysInFolder(const fs::path& file)
{
    // Whole path elements are compared, so "a/../b" is refused although it ends inside, while
    // "a/b..ogg" passes. Where a backslash doesn't separate, "..\b" would be one element and not
    // equal "..", hence the test for it.
    return !file.is_absolute() && file.native().find('\\') == std::string::npos &&
           std::ranges::find(file, fs::path("..")) == file.end();
}

} // namespace

struct SoundHelp::FDAT {
    std::string path;
    engine::Ref<engine::GameObject> object;
    bool isLoading = true;

    FDAT(engine::GameObject* parent, const std::string& url, std::string savePath) : path(std::move(savePath))
    {
        object = engine::GameObject::Create("FDAT_" + fs::path(path).stem().string(), parent);
        object->Add<engine::AudioSource>();
        AudioFileReader::Instance().LoadAsyn(url, path, {this, &FDAT::AudioLoadBack});
    }
    ~FDAT()
    {
        // The reader must not call back into an object that is gone.
        if (isLoading)
            AudioFileReader::Instance().UnLoad(path, {this, &FDAT::AudioLoadBack});
        if (object)
            object->Destroy();
    }
    engine::AudioSource* Source() const { return object ? object->Get<engine::AudioSource>() : nullptr; }
    void AudioLoadBack(std::string, std::shared_ptr<engine::AudioClip> clip)
    {
        // Cleared on failure as well, so that IsPlaying turns false and Update drops the entry.
        isLoading = false;
        if (!clip || !Source())
            return;
        Source()->SetClip(std::move(clip));
        Source()->Play();
    }
    bool IsPlaying() const { return isLoading || (Source() && Source()->IsPlaying()); }
};

SoundHelp::SoundHelp() = default;
SoundHelp::~SoundHelp() = default;

void SoundHelp::Init(const std::string& path)
{
    if (!m_Parent) {
        m_Parent = engine::GameObject::Create("SoundHelp");
        m_Parent->KeepAcrossScenes();
    }
    if (!path.empty())
        m_Path = path.ends_with('/') || path.ends_with('\\') ? path : path + "/";
}

void SoundHelp::PlaySnd(const std::string& file, const std::string& url, uint32_t elapse)
{
    if (file.empty() || !StaysInFolder(file) || (url.empty() && !fs::exists(m_Path + file)))
        return;
    if (elapse)
        m_FddsLst.push_back({TimerManager::Instance().g_curTime, elapse, file, url});
    else
        Start(file, url);
}

void SoundHelp::Start(const std::string& file, const std::string& url)
{
    const std::string path = m_Path + file;
    m_FdatLst.push_back(std::make_unique<FDAT>(m_Parent.Get(), fs::exists(path) ? "" : url, path));
    if (engine::AudioSource* source = m_FdatLst.back()->Source()) {
        source->SetVolume(m_Volume);
        source->SetMute(GetMute());
    }
}

void SoundHelp::Update()
{
    const uint32_t now = TimerManager::Instance().g_curTime;
    // Backwards, so that erasing leaves the indexes still to come as they are. The unsigned
    // difference survives a wrap of the clock: begin 4294967290 and now 10 give 16.
    for (size_t i = m_FddsLst.size(); i-- > 0;)
        if (now - m_FddsLst[i].begin >= m_FddsLst[i].elapse) {
            const FDDS due = std::move(m_FddsLst[i]);
            m_FddsLst.erase(m_FddsLst.begin() + ptrdiff_t(i));
            Start(due.file, due.url);
        }
    std::erase_if(m_FdatLst, [](const std::unique_ptr<FDAT>& sound) { return !sound->IsPlaying(); });
}

void SoundHelp::StopAll()
{
    m_FddsLst.clear();
    m_FdatLst.clear();
}

void SoundHelp::UpdateVolume()
{
    for (const std::unique_ptr<FDAT>& sound : m_FdatLst)
        if (sound->Source())
            sound->Source()->SetVolume(m_Volume);
}

void SoundHelp::SetMuteState(bool& flag, bool value)
{
    const bool before = GetMute();
    flag = value;
    // Only the combined state counts: while m_AllMute is set, a change of m_Mini alters nothing.
    // Past this point the new state is the opposite of `before`.
    if (GetMute() == before)
        return;
    for (const std::unique_ptr<FDAT>& sound : m_FdatLst)
        if (sound->Source())
            sound->Source()->SetMute(!before);
}
