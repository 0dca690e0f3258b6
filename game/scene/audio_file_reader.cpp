#include "game/scene/audio_file_reader.h"

#include "common/file.h"
#include "game/base/debug.h"

#include "engine/core/world.h"
#include "engine/web/request.h"

#include <algorithm>
#include <cstring>
#include <filesystem>

void AudioFileReader::LoadAsyn(const std::string& url, const std::string& savePath, CallBack call)
{
    std::vector<CallBack>& waiting = m_Actions[savePath];
    waiting.push_back(std::move(call));
    if (waiting.size() > 1)
        return; // the first one's load serves all
    if (url.empty())
        return LoadFile(savePath);
    engine::WebOptions options;
    options.address = url;
    options.saveTo = savePath;
    engine::WebRequest::Start(std::move(options), [this, url, savePath](engine::WebRequest& request) {
        if (request.Succeeded())
            return LoadFile(savePath);
        CDebug::LogError("{0} load failed.", engine::PublicAddress(url));
        CallInvoke(savePath, nullptr);
    });
}

void AudioFileReader::LoadFile(const std::string& path)
{
    engine::World::The().Host().StartRoutine(Read(path));
}

engine::Routine AudioFileReader::Read(std::string path)
{
    co_await engine::NextFrame();
    const std::optional<std::string> bytes = common::ReadFile(path);
    std::string why = "it can't be read";
    std::shared_ptr<engine::AudioClip> clip;
    if (bytes)
        clip = engine::AudioClip::FromFile(path, *bytes, why);
    if (!clip)
        CDebug::LogError("{}: {}", path, why);
    CallInvoke(path, clip);
}

void AudioFileReader::CallInvoke(const std::string& path, std::shared_ptr<engine::AudioClip> clip)
{
    const auto waiting = m_Actions.find(path);
    if (waiting == m_Actions.end())
        return;
    const std::vector<CallBack> calls = std::move(waiting->second);
    m_Actions.erase(waiting);
    for (const CallBack& call : calls)
        if (call)
            call(path, clip);
}

void AudioFileReader::UnLoad(const std::string& savePath, const CallBack& call)
{
    // The path stays listed: its load still runs, and serves whoever asks next.
    if (const auto waiting = m_Actions.find(savePath); waiting != m_Actions.end())
        std::ranges::replace(waiting->second, call, CallBack());
}

std::string AudioFileReader::AudioClipToByte(std::span<const float> samples)
{
    std::string bytes(samples.size() * 2, '\0');
    for (size_t i = 0; i < samples.size(); ++i) {
        const auto sample = int16_t(std::clamp(samples[i], -1.f, 1.f) * 32767);
        std::memcpy(&bytes[i * 2], &sample, 2);
    }
    return bytes;
}

std::string AudioFileReader::CreateWav(std::string_view pcm, int frequency, int channels)
{
    std::string wav = "RIFF";
    const auto put = [&](uint32_t number, size_t size) { wav.append(reinterpret_cast<const char*>(&number), size); };
    put(uint32_t(pcm.size()) + 36, 4);
    wav += "WAVEfmt ";
    put(16, 4);
    put(1, 2);
    put(uint32_t(channels), 2);
    put(uint32_t(frequency), 4);
    put(uint32_t(frequency * channels * 2), 4);
    put(uint32_t(channels * 2), 2);
    put(16, 2);
    wav += "data";
    put(uint32_t(pcm.size()), 4);
    return wav.append(pcm);
}
