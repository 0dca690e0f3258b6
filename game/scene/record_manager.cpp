#include "game/scene/record_manager.h"

#include "common/base64.h"
#include "common/digest.h"
#include "common/encoding.h"
#include "common/file.h"
#include "common/json.h"
#include "common/json_depth.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/base/executors.h"
#include "game/framework/managers.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/gui_calls.h"
#include "game/lua/lua_manager.h"
#include "game/net/net_module.h"
#include "game/net/veltor_utility.h"
#include "game/protocol/chat_messages.h"
#include "game/scene/audio_file_reader.h"
#include "game/scene/sound_help.h"
#include "game/scene/sound_manager.h"
#include "game/session/game_status.h"

#include "engine/audio/audio_source.h"
#include "engine/core/device.h"

#include <chrono>
#include <filesystem>

namespace fs = std::filesystem;

GAME_CLASS(Manager, RecordManager)

namespace {

constexpr int kRate = 16000;
constexpr size_t kChunk = 512;            // samples
constexpr uint32_t kShortestRecord = 800; // ms
constexpr uint64_t kHour = 3'600'000;
constexpr double kTimeout = 30;

uint64_t NowInMs()
{
    using namespace std::chrono;
    return uint64_t(duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count());
}

bool MayRecord()
{
    return engine::Device::Fact("may_record") != "no";
}

LuaScriptCallbackTag TagOf(RecordManager::RecordType type)
{
    return type == RecordManager::Record_Recognizable ? LuaScriptCallbackTag::VOICERECOGNITIONFINISHED
                                                      : LuaScriptCallbackTag::VOICEUPLOADFINISHED;
}

// An answer takes all that wait for its kind; here another one follows.
template <class... Args>
void CallAndStay(LuaScriptCallbackTag answer, const Args&... args)
{
    LuaManager& scripts = LuaManager::Instance();
    const LuaManager::Callbacks waiting = scripts.GetCallBack(answer);
    scripts.Call(answer, args...);
    for (const auto& [key, function] : waiting)
        scripts.RegisterScript(answer, key, function);
}

std::string WithSlash(std::string path)
{
    return path.empty() || path.ends_with('/') ? path : path + "/";
}

std::string SelfId()
{
    return std::to_string(GameStatus::Instance().m_PlayerSelfID);
}

std::string TextOf(const nlohmann::json& object, const char* name)
{
    const auto found = object.find(name);
    return found == object.end() ? std::string() : found->is_string() ? found->get<std::string>() : found->dump();
}

} // namespace

// ---- Life

void RecordManager::Init(const std::string& workpath, const std::string& updownloadUrl, const std::string& zone)
{
    m_Workpath = WithSlash(workpath);
    m_UpDownloadUrl = WithSlash(updownloadUrl);
    m_PlayerZone = zone;
    m_MaxRecordTime = LuaManager::Instance().GetLuaGlobal("MaxRecordTime", 60);
}

engine::Routine RecordManager::OnStart()
{
    if (!m_RecordGO) {
        m_RecordGO = engine::GameObject::Create("Record");
        m_RecordGO->KeepAcrossScenes();
        m_RecordGO->Add<engine::AudioSource>();
    }
    Volume(5);
    return Manager::OnStart();
}

void RecordManager::OnUpdate()
{
    SoundHelp::Instance().Update();
    if (MayRecord()) {
        Capture();
        SendNext();
        Report(true);
    }
    FetchNext();
    CheckEnd();
    if (!IsPlayRecording())
        Report(false);
}

void RecordManager::OnRelease()
{
    m_Microphone = nullptr;
    ClearRecordFiles();
    if (m_RecordGO)
        m_RecordGO->Destroy();
}

void RecordManager::ClearRecordFiles()
{
    std::error_code error;
    for (const fs::directory_entry& entry : fs::directory_iterator(m_Workpath.empty() ? "/nowhere" : m_Workpath, error))
        if (entry.is_regular_file(error))
            fs::remove(entry.path(), error);
}

// ---- Recording

int RecordManager::GetRecordDevices() const
{
    if (!MayRecord())
        return 0;
    const std::vector<std::string> devices = engine::Microphone::Devices();
    if (devices.empty())
        CDebug::Log("cant find Microphone");
    for (const std::string& device : devices)
        CDebug::Log("find Microphone == {0}  {1}", devices.size(), device);
    return int(devices.size());
}

bool RecordManager::IsRecording() const
{
    return m_Microphone && MayRecord();
}

bool RecordManager::StartRecord(const std::string& luacallback, bool isRecognizable)
{
    const RecordType type = isRecognizable ? RecordManager::Record_Recognizable : RecordManager::Record_Normal;
    if (isRecognizable) {
        if (m_CurrentToken.empty()) {
            MessageBox::Tell("对不起，您所在的服务器暂不支持语音转文字服务!");
            return false;
        }
        if (NetModule* net = Modules::Net(); net && m_CurTokenExpTime < NowInMs() + kHour)
            net->Send(protocol::Voice2TextAuthReq());
    }
    if (IsRecording() || GetRecordDevices() < 1)
        return false;
    m_Microphone = engine::Microphone::Start("", kRate);
    if (!m_Microphone)
        return false;
    m_RecordType = type;
    m_LastPos = m_RawVocalDataSize = 0;
    m_PcmBuffer.clear();
    LuaManager::Instance().RegisterScript(TagOf(type), isRecognizable ? "StartRecognitionRecord" : "StartRecord",
                                          luacallback);
    return true;
}

void RecordManager::TellRecorder(RecordType type)
{
    LuaManager::Instance().Call(TagOf(type), false);
}

void RecordManager::Capture()
{
    if (!m_Microphone)
        return;
    const size_t length = m_Microphone->Ring().size(), position = m_Microphone->Position();
    while ((position + length - m_LastPos) % length > kChunk) {
        if (!Append(m_LastPos)) {
            const RecordType type = m_RecordType;
            StopRecord(true);
            CallAndStay(TagOf(type), false); // how it was sent comes later
            return;
        }
        m_LastPos = (m_LastPos + kChunk) % length;
    }
}

// False when the time is over.
bool RecordManager::Append(size_t from)
{
    const std::vector<float>& ring = m_Microphone->Ring();
    std::vector<float> chunk(kChunk);
    for (size_t i = 0; i < kChunk; ++i)
        chunk[i] = ring[(from + i) % ring.size()];
    m_PcmBuffer += AudioFileReader::AudioClipToByte(chunk);
    if (m_RawVocalDataSize + kChunk * 2 > size_t(kRate) * 2 * size_t(std::max(0, m_MaxRecordTime)))
        return false;
    m_RawVocalDataSize += kChunk * 2;
    return true;
}

bool RecordManager::StopRecord(bool upload)
{
    if (!IsRecording()) {
        m_Microphone = nullptr;
        return false;
    }
    MuteOthers(false);
    m_Microphone = nullptr;
    const std::string pcm = std::exchange(m_PcmBuffer, {});
    if (!upload)
        return false;
    const auto duration = uint32_t(float(m_RawVocalDataSize) / kRate * 0.5f * 1000);
    std::optional<std::string> ogg;
    if (duration >= kShortestRecord)
        ogg = VeltorUtility::PcmToOgg(pcm, kRate, 1);
    if (!ogg) {
        TellRecorder(m_RecordType);
        return false;
    }
    m_UploadQueue.push_back({m_RecordType, std::move(*ogg), duration});
    return true;
}

static const bool s_cancels = GuiCalls::CancelRecord.Fill([] {
    if (RecordManager* const voices = Managers::Record())
        voices->CancelRecord();
});

void RecordManager::CancelRecord()
{
    StopRecord(false);
    TellRecorder(m_RecordType);
}

void RecordManager::OnExitGame()
{
    if (m_Microphone)
        CancelRecord();
    StopPlayRecord();
    ClearRecordFiles();
}

// ---- Sending

void RecordManager::SendNext()
{
    if (m_UploadQueue.empty())
        return;
    const auto upload = std::make_shared<Upload>(std::move(m_UploadQueue.front()));
    m_UploadQueue.pop_front();
    if (!upload->speaker)
        return;
    const bool isSpeech = upload->type == RecordManager::Record_Recognizable;
    const bool hasToken = !m_CurrentToken.empty() && NowInMs() + kShortestRecord < m_CurTokenExpTime;
    if (m_UpDownloadUrl.empty() || (isSpeech && !hasToken)) {
        m_FinishedVec.push_back({.type = upload->type, .duration = upload->duration});
        return;
    }
    const std::string name = common::Encode(PlayerName(), common::Encoding::Gb2312);
    engine::WebOptions options;
    options.address = fmt::format("{}upload?zone={}&name={}&guid={}&md5={}{}", m_UpDownloadUrl,
                                  common::PercentEncode(m_PlayerZone), common::PercentEncode(name), SelfId(),
                                  common::Md5Hex(name + upload->ogg), isSpeech ? "&nls=1&codec=opus" : "");
    options.parts = {{.name = isSpeech ? "name.wav" : "", .value = upload->ogg}};
    if (isSpeech)
        options.headers = {"Authorization: Bearer " + m_CurrentToken};
    options.timeout = kTimeout;
    engine::WebRequest::Start(std::move(options),
                              [this, upload](engine::WebRequest& request) { OnUploaded(*upload, request); });
}

void RecordManager::OnUploaded(const Upload& upload, engine::WebRequest& request)
{
    Finished result{.type = upload.type, .duration = upload.duration, .asker = upload.speaker};
    const nlohmann::json answer =
        common::NestsTooDeep(request.Body()) ? nlohmann::json() : nlohmann::json::parse(request.Body(), nullptr, false);
    if (!request.Succeeded()) {
        CDebug::LogError("UploadData failed URL:{}", request.Error());
        result.text = request.Error();
    } else if (!answer.is_object()) {
        CDebug::LogError("the voice server's answer is no JSON object");
    } else if (TextOf(answer, "code") == "200") {
        result.text = TextOf(answer, "text");
        result.filename = TextOf(answer, "key");
        result.success = IsVoiceKey(result.filename);
    }
    if (result.success)
        return Keep(upload.ogg, std::move(result));
    result.filename.clear();
    m_FinishedVec.push_back(std::move(result));
}

void RecordManager::Keep(std::string ogg, Finished result)
{
    const std::string path = m_Workpath + result.filename;
    Executors::RunAsyncNoReturn([this, ogg = std::move(ogg), path, result = std::move(result)]() mutable {
        const std::optional<std::string> wav = VeltorUtility::OggToWav(ogg);
        const bool isKept = wav && common::ReplaceFile(path, *wav);
        Executors::RunOnMainThread([this, isKept, result = std::move(result)]() mutable {
            result.success = isKept;
            m_DownLoadState.erase(result.filename);
            m_FinishedVec.push_back(std::move(result));
        });
    });
}

// One a frame: to the recorder, or to who wanted to hear it.
void RecordManager::Report(bool uploads)
{
    const auto found = std::ranges::find(m_FinishedVec, uploads, &Finished::isUpload);
    if (found == m_FinishedVec.end())
        return;
    const Finished result = std::move(*found);
    m_FinishedVec.erase(found);
    if (!result.asker)
        return;
    LuaManager& scripts = LuaManager::Instance();
    if (!uploads) {
        scripts.Call(LuaScriptCallbackTag::RECORDPLAY, 2, result.success);
        if (!result.success || !Play(result.filename))
            MuteOthers(false);
    } else if (result.type == RecordManager::Record_Recognizable) {
        scripts.Call(TagOf(result.type), result.success, result.filename, result.text);
    } else {
        scripts.Call(TagOf(result.type), result.success, result.filename, int(result.duration));
    }
}

// ---- Hearing others

bool RecordManager::IsVoiceKey(std::string_view key)
{
    return !key.empty() && key != "." && key != ".." && key.find_first_of("/\\") == key.npos &&
           key.find('\0') == key.npos;
}

bool RecordManager::PlayRecord(const std::string& filename, const std::string& luacallback)
{
    if (!IsVoiceKey(filename))
        return false;
    LuaManager::Instance().RegisterScript(LuaScriptCallbackTag::RECORDPLAY, "PlayRecord", luacallback);
    if (fs::exists(m_Workpath + filename)) {
        const bool plays = Play(filename);
        LuaManager::Instance().Call(LuaScriptCallbackTag::RECORDPLAY, 0, plays);
        MuteOthers(plays);
        return plays;
    }
    if (m_DownLoadState.insert(filename).second)
        m_DownloadQueue.push_back(filename);
    CallAndStay(LuaScriptCallbackTag::RECORDPLAY, 1, true);
    MuteOthers(true);
    return true;
}

void RecordManager::FetchNext()
{
    if (m_DownloadQueue.empty())
        return;
    const std::string key = std::move(m_DownloadQueue.front());
    m_DownloadQueue.pop_front();
    const Finished heard{.isUpload = false, .filename = key};
    const auto fail = [this, heard] {
        m_DownLoadState.erase(heard.filename);
        m_FinishedVec.push_back(heard);
    };
    if (m_UpDownloadUrl.empty())
        return fail();
    engine::WebRequest::Get(m_UpDownloadUrl + "download/" + common::PercentEncode(key), kTimeout,
                            [this, heard, fail](engine::WebRequest& request) {
                                if (request.Succeeded())
                                    return Keep(request.TakeBody(), heard);
                                CDebug::LogError(request.Error());
                                fail();
                            });
}

bool RecordManager::Play(const std::string& filename)
{
    const std::string path = m_Workpath + filename;
    if (!IsVoiceKey(filename) || !fs::exists(path))
        return false;
    AudioFileReader::Instance().LoadAsyn("", path, {this, &RecordManager::OnClip});
    return true;
}

void RecordManager::OnClip(std::string path, std::shared_ptr<engine::AudioClip> clip)
{
    engine::AudioSource* source = m_RecordGO ? m_RecordGO->Get<engine::AudioSource>() : nullptr;
    if (!clip || !source)
        return MuteOthers(false);
    source->SetClip(std::move(clip));
    source->Play();
    m_bPlayed = true;
    m_PlayingFileName = fs::path(path).filename().string();
    LuaManager::Instance().RegisterScript(LuaScriptCallbackTag::RECORDPLAYEND, "PlayRecordFinish",
                                          "PlayRecordFinishCallback");
}

bool RecordManager::IsPlayRecording() const
{
    const engine::AudioSource* source = m_RecordGO ? m_RecordGO->Get<engine::AudioSource>() : nullptr;
    return source && source->IsPlaying();
}

void RecordManager::CheckEnd()
{
    if (!m_bPlayed || IsPlayRecording())
        return;
    m_bPlayed = false;
    LuaManager::Instance().Call(LuaScriptCallbackTag::RECORDPLAYEND, m_PlayingFileName);
    m_RecordGO->Get<engine::AudioSource>()->SetClip(nullptr);
    MuteOthers(false);
    PlayLastVoiceChat();
}

bool RecordManager::StopPlayRecord()
{
    if (!m_RecordGO)
        return false;
    m_bPlayed = false;
    m_RecordGO->Get<engine::AudioSource>()->SetClip(nullptr);
    MuteOthers(false);
    return true;
}

void RecordManager::Volume(float volume)
{
    m_Volume = volume;
    if (m_RecordGO)
        m_RecordGO->Get<engine::AudioSource>()->SetVolume(std::min(volume, 1.f));
}

void RecordManager::MuteOthers(bool mute)
{
    SoundManager* sounds = Managers::Sound();
    if (!sounds)
        return;
    sounds->m_bSEMute = sounds->m_bBGMMute = mute;
    if (!mute && SavedMutes)
        SavedMutes(sounds->m_bSEMute, sounds->m_bBGMMute);
    sounds->UpdateVolume();
}

// ---- The speech service

void RecordManager::SetTokenValue(std::string_view token)
{
    if (token.empty())
        return CDebug::LogError("receive empty token");
    const std::vector<std::string_view> pieces = common::Split(token, '.');
    if (pieces.size() < 2)
        return CDebug::LogError("receive token num error!");
    const std::optional<std::string> payload = common::DecodeBase64Url(pieces[1]);
    const nlohmann::json said = nlohmann::json::parse(payload.value_or(""), nullptr, false);
    const auto expires = said.is_object() ? said.find("exp") : said.end();
    if (!said.is_object())
        return CDebug::LogError("SetTokenValue parse json error");
    if (TextOf(said, "guid") != SelfId() || expires == said.end() || !expires->is_number())
        return;
    m_CurrentToken = token;
    m_CurTokenExpTime = expires->get<uint64_t>() * 1000;
}
