// The manager of voice messages: records them, sends them to the voice server, fetches and plays those of others.
// Scripts hear of each step. While one plays, music and effects are silent.
#pragma once

#include "game/base/door.h"
#include "game/base/owner.h"
#include "game/framework/managers.h"

#include "engine/audio/audio_clip.h"
#include "engine/audio/microphone.h"
#include "engine/core/game_object.h"
#include "engine/web/request.h"

#include <cstdint>
#include <deque>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

class RecordManager : public Manager {
public:
    enum RecordType { Record_Normal, Record_Recognizable };

    // The folder of the voice files, the base of the voice server (without one nothing is sent), the user's zone.
    void Init(const std::string& workpath, const std::string& updownloadUrl, const std::string& zone);

    // ---- Recording. `luacallback` is a script's function.

    // A recognizable one comes back with its text; that needs a token of the speech service.
    bool StartRecord(const std::string& luacallback, bool isRecognizable);
    bool StopRecord(bool upload = true); // true when it is on its way
    void CancelRecord();
    bool IsRecording() const;
    int GetRecordDevices() const;
    // Of the speech service: three parts, of which the second says whose it is and how long it holds.
    void SetTokenValue(std::string_view token);

    // ---- Playing, by the key that the server gave

    bool PlayRecord(const std::string& filename, const std::string& luacallback);
    bool StopPlayRecord(); // the scripts aren't told
    bool IsPlayRecording() const;
    void Volume(float volume);
    float Volume() const { return m_Volume; }
    void ClearRecordFiles();

    // Names a file in the folder of voices and nothing else.
    static bool IsVoiceKey(std::string_view key);

    static inline Door<std::string()> PlayerName{"the name of the player who speaks"};
    static inline Door<void(bool& effects, bool& music)> SavedMutes{"the saved settings of the sound"};
    static inline Door<void()> PlayLastVoiceChat{"the next voice message of the chat"};

protected:
    engine::Routine OnStart() override;
    void OnUpdate() override;
    void OnRelease() override;

private:
    struct Upload {
        RecordType type;
        std::string ogg;
        uint32_t duration; // milliseconds
        Stay speaker{Owner::Role};
    };
    struct Finished {
        bool isUpload = true, success = false;
        RecordType type = Record_Normal;
        std::string filename, text;
        uint32_t duration = 0;
        Stay asker{Owner::Role}; // who speaks, or wants to hear it
    };

    void OnExitGame();
    void Capture();
    bool Append(size_t from);
    void TellRecorder(RecordType type);
    void SendNext();
    void OnUploaded(const Upload& upload, engine::WebRequest& request);
    void FetchNext();
    // Writes the WAV beside the frames, then reports.
    void Keep(std::string ogg, Finished result);
    void Report(bool uploads);
    bool Play(const std::string& filename);
    void OnClip(std::string path, std::shared_ptr<engine::AudioClip> clip);
    void CheckEnd();
    void MuteOthers(bool mute);

    const AtLeaving m_end{Owner::Role, [this] { OnExitGame(); }};
    std::string m_Workpath, m_UpDownloadUrl, m_PlayerZone;
    engine::Ref<engine::GameObject> m_RecordGO;
    float m_Volume = 5;

    std::shared_ptr<engine::Microphone> m_Microphone; // while it records
    RecordType m_RecordType = Record_Normal;
    size_t m_LastPos = 0, m_RawVocalDataSize = 0;
    std::string m_PcmBuffer;
    int m_MaxRecordTime = 60; // seconds

    std::deque<Upload> m_UploadQueue;
    std::deque<std::string> m_DownloadQueue;
    std::set<std::string> m_DownLoadState; // keys on their way
    std::vector<Finished> m_FinishedVec;

    bool m_bPlayed = false;
    std::string m_PlayingFileName;
    std::string m_CurrentToken;     // secret: never logged
    uint64_t m_CurTokenExpTime = 0; // ms since 1970
};
