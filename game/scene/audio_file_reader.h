// Sounds out of loose files, fetched first when they have an address; and recordings as files. Main thread only.
#pragma once

#include "game/base/delegate.h"
#include "game/base/singleton.h"

#include "engine/audio/audio_clip.h"
#include "engine/core/routine.h"

#include <map>
#include <memory>
#include <span>
#include <string>
#include <vector>

class AudioFileReader : public Singleton<AudioFileReader> {
public:
    using CallBack = Delegate<void(std::string path, std::shared_ptr<engine::AudioClip> clip)>;

    // An absolute path. With an address the file is fetched first. Without a clip when that fails.
    void LoadAsyn(const std::string& url, const std::string& savePath, CallBack call);
    void UnLoad(const std::string& savePath, const CallBack& call); // not wanted any more

    // 16 bits, the lower byte first.
    static std::string AudioClipToByte(std::span<const float> samples);
    static std::string CreateWav(std::string_view pcm, int frequency, int channels);

private:
    void LoadFile(const std::string& path);
    engine::Routine Read(std::string path);
    void CallInvoke(const std::string& path, std::shared_ptr<engine::AudioClip> clip);

    std::map<std::string, std::vector<CallBack>> m_Actions; // by path
};
