// Sounds with a silent loudspeaker: what plays, how often and how loud.
#include "game/scene/sound_manager.h"

#include "game/resources/resource_manager.h"
#include "game/resources/testing/device_with_bundles.h"
#include "game/scene/audio_file_reader.h"
#include "game/scene/sound_help.h"
#include "game/scene/sound_name_table.h"
#include "sample/server/web_server.h"

#include "engine/audio/audio_listener.h"

#include <cstdlib>
#include <set>

namespace fs = std::filesystem;

namespace {

// Samples a second of the mono test clips, low so that they stay small.
constexpr int kRate = 8000;

std::string Wav(double seconds)
{
    // Two bytes a sample, so 0.1 seconds are 800 samples in 1600 bytes. The filler is '\1' and not
    // zero, so the clip isn't digital silence.
    return AudioFileReader::CreateWav(std::string(size_t(seconds * kRate) * 2, '\1'), kRate, 1);
}

class Sounds : public DeviceWithBundles {
protected:
    static constexpr const char *kShort = "Sound/UI/press", *kTune = "Sound/BGM/town", *kOther = "Sound/BGM/field";

    Sounds()
    {
        // Has to be set before the device starts, as OpenAL Soft picks its driver then. The null
        // driver plays without hardware.
        setenv("ALSOFT_DRIVERS", "null", true);
        AddBundle("sound/a.enc", {{kShort, Wav(0.1)}, {kTune, Wav(0.2)}, {kOther, Wav(0.2)}, {"Sound/broken", "?"}});
        TestDevice::Start();
        engine::World::The().Host().StartRoutine(m_sounds.Start());
        Play(2);
    }

    // Nothing else here calls Update, so each engine frame is followed by one of the manager.
    void Play(int frames)
    {
        for (int i = 0; i < frames; ++i) {
            Frames(1);
            m_sounds.Update();
        }
    }
    // How many milliseconds until it is over.
    int TimeOf(int32_t id)
    {
        // Counts a frame as 20 ms. The limit of 5000 ends the loop for a sound that doesn't stop,
        // and the callers' upper bounds then fail.
        int time = 0;
        for (; m_sounds.IsPlaying(id) && time < 5000; time += 20)
            Play(1);
        return time;
    }

    SoundManager m_sounds;
};

TEST_F(Sounds, PlayAndAreForgotten)
{
    EXPECT_EQ(m_sounds.Play2D("", SOUNDEFFECTTYPE_2D_WND), 0);
    EXPECT_EQ(m_sounds.Play2D("Sound/unknown", SOUNDEFFECTTYPE_2D_WND), 0);
    const int32_t id = m_sounds.Play2D(kShort, SOUNDEFFECTTYPE_2D_WND);
    // The two failed calls before used up no id.
    EXPECT_EQ(id, 1);
    EXPECT_TRUE(m_sounds.IsPlaying(id)) << "also while it loads";
    const int time = TimeOf(id);
    // The clip lasts 100 ms; the rest of the range leaves room for loading.
    EXPECT_TRUE(time >= 100 && time < 1000) << time;
    EXPECT_EQ(m_sounds.Count(), 0u);

    // The file exists but its content is no sound, so this shows that a failed load is forgotten
    // too.
    m_sounds.Play2D("Sound/broken", SOUNDEFFECTTYPE_2D_WND);
    Play(20);
    EXPECT_EQ(m_sounds.Count(), 0u);

    m_sounds.Play2D(kShort, SOUNDEFFECTTYPE_2D_WND, 0, 7);
    EXPECT_EQ(m_sounds.Play2D(kTune, SOUNDEFFECTTYPE_2D_EVT, 0, 7), 7) << "takes the place of what had the id";
    EXPECT_EQ(m_sounds.Count(), 1u);
    m_sounds.StopAll();
    // The id 1 is given out a second time, so an id names a sound only as long as that sound
    // lives.
    EXPECT_EQ(m_sounds.Play2D(kShort, SOUNDEFFECTTYPE_2D_WND), 1);
}

TEST_F(Sounds, MusicReplacesMusicAndCountsItsRounds)
{
    const int32_t first = m_sounds.Play2D(kTune, SOUNDEFFECTTYPE_2D_BGM, 0, 5, true);
    // Music doesn't take the id that is asked for, unlike the effects above.
    EXPECT_NE(first, 5);
    const int32_t second = m_sounds.Play2D(kOther, SOUNDEFFECTTYPE_2D_BGM, 0, 0, true);
    // No frame has passed: the old music ends within the call that starts the new one.
    EXPECT_FALSE(m_sounds.IsPlaying(first));
    EXPECT_EQ(m_sounds.Count(), 1u);
    // 200 frames are 4 seconds, about twenty rounds of the 0.2 second tune.
    Play(200);
    EXPECT_EQ(m_sounds.Count(), 1u) << "for ever";
    m_sounds.StopBGM();
    EXPECT_FALSE(m_sounds.IsPlaying(second));

    // Set before the music starts. Three rounds of 200 ms give the lower bound of 600 below.
    m_sounds.SetBGMLoopCount(3);
    m_sounds.Play2D(kTune, SOUNDEFFECTTYPE_2D_BGM, 0, 0, true);
    int time = 0;
    for (; m_sounds.Count() && time < 5000; time += 20)
        Play(1);
    EXPECT_TRUE(time >= 600 && time < 1100) << time;
}

TEST_F(Sounds, ALoopMayPauseBetweenItsRounds)
{
    const int32_t id = m_sounds.Play2D(kShort, SOUNDEFFECTTYPE_2D_EVT, 0, 0, true, 500);
    int silent = 0;
    Play(20); // its first round is over
    // A round is 100 ms of sound and 500 of pause, so about 5/6 of these 100 frames are silent,
    // some 83. The bounds allow for frames that fall on the edges.
    for (int i = 0; i < 100; ++i, Play(1))
        silent += !m_sounds.IsPlaying(id);
    EXPECT_GT(silent, 70);
    EXPECT_LT(silent, 90);
    m_sounds.SetLoop(id, false);
    // One second is longer than a whole round with its pause, so the loop must have run out
    // wherever it stood.
    Play(50);
    EXPECT_EQ(m_sounds.Count(), 0u);
}

TEST_F(Sounds, DelayedOnesCanStillBeStopped)
{
    const int32_t one = m_sounds.AddDelaySound({.EventFullName = kShort}, SOUNDEFFECTTYPE_2D_EVT, 300);
    const int32_t two = m_sounds.AddDelaySound({.EventFullName = kShort}, SOUNDEFFECTTYPE_2D_EVT, 300);
    // The id is valid while the sound still waits. Were this stop lost, the last count would be 2.
    m_sounds.Stop(two);
    // 14 frames are 280 ms, just short of the delay; two more pass it. A waiting sound is neither
    // counted nor playing.
    Play(14);
    EXPECT_EQ(m_sounds.Count(), 0u);
    EXPECT_FALSE(m_sounds.IsPlaying(one));
    Play(2);
    EXPECT_TRUE(m_sounds.IsPlaying(one));
    EXPECT_EQ(m_sounds.Count(), 1u);
}

// A square full of people plays the same few steps all the time.
TEST_F(Sounds, OneLoanServesAllWhoPlayTheSame)
{
    // Asks for the request anew each time, since it may be gone once the loan is returned.
    const auto isOnLoan = [] {
        const AssetRequest* const request = Modules::Bundle()->GetAssetRequest(kShort);
        return request && request->refCount > 0;
    };
    for (int i = 0; i < 3; ++i)
        m_sounds.Play2D(kShort, SOUNDEFFECTTYPE_2D_EVT);
    // 80 ms, less than the clip lasts, so all three still count while the loan is checked.
    Play(4);
    EXPECT_EQ(m_sounds.Count(), 3u);
    EXPECT_EQ(Modules::Bundle()->GetAssetRequest(kShort)->refCount, 1);
    Play(50);
    EXPECT_EQ(m_sounds.Count(), 0u);
    EXPECT_TRUE(isOnLoan()) << "for the next one";
    // Another 12 seconds without a player, after which the manager has given the clip back.
    Play(600);
    EXPECT_FALSE(isOnLoan());
}

TEST_F(Sounds, OnlyWhatIsNearIsHeard)
{
    EXPECT_FALSE(SoundManager::IsInEarshot({0, 0, 0})) << "nobody listens";
    engine::GameObject* const ears = engine::GameObject::Create("Ears");
    ears->Add<engine::AudioListener>();
    ears->Place().SetPosition({100, 0, 0});
    // About 11 units from the ears, and about 30 in the next line; the limit lies between.
    EXPECT_TRUE(SoundManager::IsInEarshot({110, 0, 5}));
    EXPECT_FALSE(SoundManager::IsInEarshot({130, 0, 5}));
}

TEST_F(Sounds, StepsAndVoicesHaveTheirOwnNames)
{
    std::set<std::string> steps;
    // The variant changes from call to call. With five equally likely ones, 200 draws practically
    // can't miss any. The set sorts them, so its first is the lowest number.
    for (int i = 0; i < 200; ++i)
        steps.insert(SoundNameTable::FootStep("Sound/Character/FootSteps_Horse", 6));
    EXPECT_EQ(steps.size(), 5u);
    EXPECT_EQ(*steps.begin(), "Sound/FootSteps/Footsteps_Horse_Sand02");
    // 7 lies past the last ground, so the name comes back unchanged.
    EXPECT_EQ(SoundNameTable::FootStep("Sound/Character/FootSteps_Run", 7), "Sound/Character/FootSteps_Run");
    EXPECT_EQ(SoundNameTable::Voice("cry", 2), "cry_nv");
    EXPECT_EQ(SoundNameTable::Voice("cry", 0), "cry_");
    EXPECT_EQ(SoundNameTable::Voice("cry", 9), "cry_");
}

// ---- Loose files

class SoundFiles : public Sounds {
protected:
    SoundFiles()
    {
        fs::create_directories(m_folder + "/server");
        EXPECT_TRUE(common::ReplaceFile(m_folder + "/server/far.wav", Wav(0.1)));
        EXPECT_EQ(m_server.AddRules("files /s/ .\n", m_folder + "/server"), "");
        EXPECT_TRUE(common::ReplaceFile(m_folder + "/sounds/near.wav", Wav(0.1)));
        m_help.Init(m_folder + "/sounds");
    }
    // The helper is a singleton and outlives the fixture; what still plays would reach into the
    // next test.
    ~SoundFiles() override { m_help.StopAll(); }

    void Wait()
    {
        // Gives the server time in real frames, and the check after the loop fails if something is
        // still left.
        for (int i = 0; i < 3000 && m_help.Count(); ++i) {
            Frames(1);
            m_help.Update();
        }
        EXPECT_EQ(m_help.Count(), 0u);
    }

    sample::WebServer m_server;
    SoundHelp& m_help = SoundHelp::Instance();
};

TEST_F(SoundFiles, AreFetchedOnceAndStay)
{
    const std::string address = m_server.Address() + "/s/far.wav";
    m_help.PlaySnd("far.wav", "", 0);
    EXPECT_EQ(m_help.Count(), 0u) << "neither here nor there";
    m_help.PlaySnd("below/far.wav", address, 0);
    Wait();
    EXPECT_TRUE(fs::exists(m_folder + "/sounds/below/far.wav"));
    m_help.PlaySnd("below/far.wav", address, 0);
    // The file is already in the folder, so the address isn't asked, although it leads to another
    // sound.
    m_help.PlaySnd("near.wav", address, 0);
    EXPECT_EQ(m_help.Count(), 2u);
    Wait();
    // One request for four calls: the first download served the later one.
    EXPECT_EQ(m_server.Asked().size(), 1u);
    m_help.PlaySnd("gone.wav", m_server.Address() + "/s/gone.wav", 0);
    Wait();
    EXPECT_FALSE(fs::exists(m_folder + "/sounds/gone.wav"));
}

TEST_F(SoundFiles, NamesCantLeaveTheirFolder)
{
    // The address is good, so only the name can be the reason for a refusal. A count of 0 right
    // after the calls shows that nothing was even begun.
    for (const char* name : {"../far.wav", "/tmp/far.wav", "below/../../far.wav", "..\\far.wav", ".."})
        m_help.PlaySnd(name, m_server.Address() + "/s/far.wav", 0);
    EXPECT_EQ(m_help.Count(), 0u);
}

TEST_F(SoundFiles, WaitAndStop)
{
    m_help.PlaySnd("near.wav", "", 300);
    // Wait() wouldn't do here: it stops at a count of 0, which a delayed sound has until its time
    // comes.
    const auto pass = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            Frames(1);
            m_help.Update();
        }
    };
    pass(14);
    EXPECT_EQ(m_help.Count(), 0u);
    pass(1);
    EXPECT_EQ(m_help.Count(), 1u);
    // The load under way must not start the sound later, which the five frames after it check.
    m_help.StopAll(); // while it loads
    pass(5);
    EXPECT_EQ(m_help.Count(), 0u);
}

TEST(AudioBytes, OfRecordings)
{
    const float samples[] = {1, -1, 0.5f, 3};
    const std::string bytes = AudioFileReader::AudioClipToByte(samples);
    // Little-endian 16 bits: 1 is 32767, -1 is -32767, 0.5 is cut to 16383, and 3 is clamped to
    // the value of 1.
    EXPECT_EQ(bytes, std::string("\xff\x7f\x01\x80\xff\x3f\xff\x7f", 8));
    const std::string wav = AudioFileReader::CreateWav(std::string(32000, '\0'), 16000, 1);
    // 32000 bytes of samples and a header of 44. At 2 bytes and 16000 samples a second that is the
    // one second checked below.
    EXPECT_EQ(wav.size(), 32044u);
    std::string why;
    const auto clip = engine::AudioClip::FromFile("voice", wav, why);
    ASSERT_TRUE(clip) << why;
    EXPECT_EQ(clip->Seconds(), 1);
}

} // namespace
