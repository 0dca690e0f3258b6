#include "engine/audio/audio_source.h"

#include "engine/core/clock.h"
#include "engine/core/game_object.h"
#include "engine/core/world.h"

#include <gtest/gtest.h>

#include <cstdlib>

using namespace engine;

namespace {

TEST(AudioSourceTest, PlaysWithoutALoudspeakerByTheProgramsClock)
{
    setenv("ALSOFT_DRIVERS", "null", true);
    Clock::SetStep(50);
    AudioSource* source = GameObject::Create("sound")->Add<AudioSource>();
    source->Play();
    EXPECT_FALSE(source->IsPlaying()) << "nothing to play";
    source->SetClip(AudioClip::FromSamples("beep", 8000, 1, std::vector<int16_t>(700)));
    source->Play();
    World::The().Frame();
    EXPECT_TRUE(source->IsPlaying());
    World::The().Frame();
    EXPECT_FALSE(source->IsPlaying());

    source->SetLoop(true);
    source->Play();
    for (int i = 0; i < 5; ++i)
        World::The().Frame();
    EXPECT_TRUE(source->IsPlaying());
    source->Owner().SetActive(false);
    EXPECT_FALSE(source->IsPlaying());
    World::End();
}

TEST(AudioClipTest, RefusesBrokenFiles)
{
    for (const std::string& bytes :
         {std::string(), std::string("RIFF"), std::string("RIFF....WAVEdata\xff\xff\xff\xff"),
          std::string("RIFF....WAVEfmt \4\0\0\0\1\0\1\0", 24), "OggS" + std::string(200, '\7')}) {
        std::string why;
        EXPECT_FALSE(AudioClip::FromFile("broken", bytes, why));
        EXPECT_NE(why, "");
    }
}

} // namespace
