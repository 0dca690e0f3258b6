// Someone speaks into a file that stands for the microphone; the voice server keeps it, and it is heard again.
#include "sample/server/voice_service.h"

#include "common/file.h"
#include "game/base/executors.h"
#include "game/base/timer_manager.h"
#include "game/framework/modules.h"
#include "game/gui/testing/open_box.h"
#include "game/gui/testing/window_test.h"
#include "game/lua/lua_manager.h"
#include "game/lua/lua_module.h"
#include "game/scene/audio_file_reader.h"
#include "game/scene/record_manager.h"
#include "game/session/game_status.h"

#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/core/world.h"
#include "engine/web/request.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <thread>

namespace fs = std::filesystem;

namespace {

constexpr int kRate = 16000;

class Voices : public testing::Test {
protected:
    Voices()
    {
        setenv("ALSOFT_DRIVERS", "null", true);
        engine::Clock::SetStep(32); // as long as one piece of a recording
        Framework::Instance().OnInitialization();
        Executors::Create();
        LuaModule::InitializationScriptEngine();
        LuaManager::Instance().Init();
        LuaManager::Instance().RunLuaString("told = ''\n"
                                            "local function tell(name) _G[name] = function() told = told .. name\n"
                                            "  for i, v in ipairs(LuaParam) do told = told .. ' ' .. tostring(v) end\n"
                                            "  told = told .. '; ' end end\n"
                                            "tell('Recorded') tell('Heard') tell('PlayRecordFinishCallback')");
        fs::create_directories(m_folder);
        std::vector<float> speech(kRate * 3 / 2);
        for (size_t i = 0; i < speech.size(); ++i)
            speech[i] = 0.5f * std::sin(float(i) * 0.1f);
        EXPECT_TRUE(common::ReplaceFile(
            m_folder + "/speech.wav", AudioFileReader::CreateWav(AudioFileReader::AudioClipToByte(speech), kRate, 1)));
        engine::Device::SetFact("microphone", m_folder + "/speech.wav");
        GameStatus::Instance().m_PlayerSelfID = 42;
        m_windows->Open();
        sample::ServeVoice(m_server, "/voice/");
        m_records.Initialization();
        engine::World::The().Host().StartRoutine(m_records.Start());
        fs::create_directories(m_folder + "/voices");
        m_records.Init(m_folder + "/voices", m_server.Address() + "/voice", "1");
    }
    ~Voices() override
    {
        m_records.Release();
        Executors::Destroy();
        Framework::Instance().Release();
        engine::WebRequest::AbortAll();
        m_windows.reset();
        engine::World::End();
        LuaState::Close();
        engine::Device::SetFact("microphone", "");
        fs::remove_all(m_folder);
    }

    void Play(int frames)
    {
        for (int i = 0; i < frames; ++i) {
            TimerManager::Instance().g_curTime += 32;
            engine::World::The().Frame();
            m_records.Update();
        }
    }
    // What the scripts hear next.
    std::string Told()
    {
        std::string told;
        for (int i = 0; i < 10000 && told.empty(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1)); // the workers' turn
            Play(1);
            told = LuaState::GetVar<std::string>("told");
        }
        LuaState::SetVar("told", std::string());
        return told;
    }
    std::string Record(bool isRecognizable, int frames = 40)
    {
        EXPECT_TRUE(m_records.StartRecord("Recorded", isRecognizable));
        Play(frames);
        m_records.StopRecord();
        return Told();
    }
    static std::string KeyIn(const std::string& told)
    {
        const size_t from = told.find(' ', told.find(' ') + 1) + 1;
        return told.substr(from, told.find(' ', from) - from);
    }

    const DoorFilled<std::string()> m_name{RecordManager::PlayerName, [] { return std::string("阿澈"); }};
    const DoorFilled<void()> m_next{RecordManager::PlayLastVoiceChat, [] {}};
    const std::string m_folder = testing::TempDir() + "halvric-voices-" + std::to_string(getpid());
    sample::WebServer m_server;
    std::unique_ptr<TestWindows> m_windows = std::make_unique<TestWindows>(); // goes before the world
    RecordManager m_records;
};

TEST_F(Voices, AreSentFetchedAndHeard)
{
    const std::string sent = Record(false);
    ASSERT_TRUE(sent.starts_with("Recorded true ")) << sent;
    const std::string key = KeyIn(sent);
    EXPECT_TRUE(fs::exists(m_folder + "/voices/" + key)) << "one's own needn't be fetched";
    m_records.ClearRecordFiles();

    EXPECT_TRUE(m_records.PlayRecord(key, "Heard"));
    EXPECT_TRUE(m_records.PlayRecord(key, "Heard"));
    EXPECT_EQ(Told(), "Heard 1 true; Heard 1 true; ");
    EXPECT_EQ(Told(), "Heard 2 true; ");
    EXPECT_EQ(Told(), "PlayRecordFinishCallback " + key + "; ");
    size_t fetched = 0;
    for (const std::string& path : m_server.Asked())
        fetched += path.find("/download/") != path.npos;
    EXPECT_EQ(fetched, 1u);

    std::string why;
    const auto clip = engine::AudioClip::FromFile("heard", *common::ReadFile(m_folder + "/voices/" + key), why);
    ASSERT_TRUE(clip) << why;
    EXPECT_NEAR(clip->Seconds(), 1.2, 0.15);
}

TEST_F(Voices, AreNotTheNextRoles)
{
    ASSERT_TRUE(m_records.StartRecord("Recorded", false));
    Play(40);
    EXPECT_TRUE(m_records.IsRecording());
    Leave(Owner::Role);
    EXPECT_FALSE(m_records.IsRecording());
    Play(40);
    EXPECT_EQ(LuaState::GetVar<std::string>("told"), "Recorded false; ") << "nothing is sent";
}

TEST_F(Voices, ShortOnesAreDroppedAndLongOnesCut)
{
    EXPECT_EQ(Record(false, 20), "Recorded false; ");
    m_records.StartRecord("Recorded", false);
    EXPECT_FALSE(m_records.StartRecord("Recorded", false)) << "one at a time";
    m_records.CancelRecord();
    EXPECT_EQ(Told(), "Recorded false; ");
    EXPECT_FALSE(m_records.IsRecording());

    LuaManager::Instance().SetLuaGlobal("MaxRecordTime", 1);
    m_records.Init(m_folder + "/voices", m_server.Address() + "/voice", "1");
    m_records.StartRecord("Recorded", false);
    EXPECT_EQ(Told(), "Recorded false; ") << "its time is over";
    EXPECT_TRUE(Told().ends_with(" 992; "));
}

TEST_F(Voices, ComeBackAsTextWithAToken)
{
    EXPECT_FALSE(m_records.StartRecord("Recorded", true));
    EXPECT_EQ(OpenBox::Read(), "对不起，您所在的服务器暂不支持语音转文字服务!");
    m_records.SetTokenValue(sample::SpeechToken(7)); // someone else's
    for (const char* broken : {"", "a", "a.b.c", "a.e30.c", "a.W10.c"})
        m_records.SetTokenValue(broken);
    EXPECT_FALSE(m_records.StartRecord("Recorded", true));
    m_records.SetTokenValue(sample::SpeechToken(42));
    const std::string sent = Record(true);
    EXPECT_TRUE(sent.starts_with("Recorded true ")) << sent;
    EXPECT_NE(sent.find("秒的话"), sent.npos) << sent;
}

TEST_F(Voices, FailuresAreReportedAndLeaveTheWayFree)
{
    EXPECT_TRUE(m_records.PlayRecord("nobody", "Heard"));
    EXPECT_EQ(Told(), "Heard 1 true; ");
    EXPECT_EQ(Told(), "Heard 2 false; ");
    EXPECT_TRUE(m_records.PlayRecord("nobody", "Heard")) << "it may be asked for again";
    EXPECT_EQ(Told(), "Heard 1 true; ");
    EXPECT_EQ(Told(), "Heard 2 false; ");
    for (const char* key : {"../speech.wav", "a/b", "..", ".", "", "a\\b"})
        EXPECT_FALSE(m_records.PlayRecord(key, "Heard")) << key;
    m_records.Init(m_folder + "/voices", "", "1");
    EXPECT_EQ(Record(false), "Recorded false  1248; ") << "there is no voice server";
}

// Whoever changes a message on its way, or has no token, is refused.
TEST_F(Voices, CraftedOnesAreRefused)
{
    int status = 0;
    const auto post = [&](const std::string& query, const std::string& body) {
        engine::WebOptions options;
        options.address = m_server.Address() + "/voice/upload?" + query;
        options.parts = {{.name = "", .value = body}};
        bool isDone = false;
        engine::WebRequest::Start(std::move(options), [&](engine::WebRequest& request) {
            status = request.Status();
            isDone = true;
        });
        for (int i = 0; i < 3000 && !isDone; ++i)
            Play(1);
        return status;
    };
    EXPECT_EQ(post("zone=1&name=a&guid=42&md5=0", "OggS and so on"), 403);
    EXPECT_EQ(post("zone=1&name=a&guid=42&md5=0", "no sound at all"), 400);
}

} // namespace
