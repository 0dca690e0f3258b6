/*
 * Builds the asset names of voices, footsteps and role selection sounds from a base name and small
 * numbers. Word reads the gender and job tables by index. FootStep finds the gait by name and the
 * ground by index, then picks one of the listed variants at random.
 */
#include "game/scene/sound_name_table.h"

#include "engine/core/random.h"

#include <fmt/format.h>

#include <array>
#include <iterator>

namespace {

constexpr const char* kGenders[] = {"", "nan", "nv"};
constexpr const char* kJobs[] = {"", "zhanshi", "fashi", "daoshi"};

struct Steps {
    const char* name;                // {} is the variant
    // Filled from the front without gaps, since FootStep stops counting at the first 0. Seven
    // variants leave no 0 at all.
    std::array<uint8_t, 7> variants; // the rest is 0
};
struct Gait {
    std::string_view name;
    // The ground number is the index, so the order must stay: 4 is water.
    Steps grounds[7]; // stone, grass, snow, dirt, water, wood, sand
};

constexpr Gait kGaits[] = {
    {"Sound/Character/FootSteps_Run",
     {{"FootSteps_Stone_Medium_{}", {10, 7, 6}},
      {"FootSteps_Grass_Medium_{}", {1, 2, 3, 4, 5}},
      {"FootSteps_Snow_Medium_{}", {1, 2, 3, 4, 5}},
      {"FootSteps_Dirt_Medium_{}", {1, 2, 3, 6, 7, 8, 9}},
      {"FootSteps_Water_Medium_{}", {1, 2, 4, 5}},
      {"FootSteps_Wood_Medium_{}", {2, 3, 6}},
      {"FootSteps_Sand_Run_{}", {1, 2, 3, 4}}}},
    {"Sound/Character/FootSteps_Walk",
     {{"FootSteps_Stone_Small_{}", {1, 2, 3, 4, 5}},
      {"FootSteps_Grass_Small_{}", {1, 2, 3, 4, 5}},
      {"FootSteps_Snow_Small_{}", {1, 2, 3, 4, 5}},
      {"FootSteps_Dirt_Small_{}", {1, 2, 3, 4, 5}},
      {"FootSteps_Water_Small_{}", {1, 2, 3, 4, 5}},
      {"FootSteps_Wood_Small_{}", {1, 2, 3, 4, 5}},
      {"FootSteps_Sand_Walk_{}", {1, 2, 3, 4}}}},
    {"Sound/Character/FootSteps_Horse",
     {{"FootSteps_Horse_Stone_{}", {1, 2, 3, 4, 5}},
      {"FootSteps_Horse_Grass_{}", {1, 2, 3, 4, 5}},
      {"FootSteps_Horse_Snow_{}", {1, 2, 3, 4, 5}},
      {"FootSteps_Horse_Dirt_{}", {1, 2, 3, 4, 5}},
      {"FootSteps_HorseWater{:02}", {1, 2, 3, 4, 5}},
      {"FootSteps_Horse_Wood_{}", {1, 2, 3, 4, 5}},
      {"Footsteps_Horse_Sand{:02}", {2, 3, 4, 6, 7}}}},
};

template <size_t Count>
const char* Word(const char* const (&words)[Count], int index)
{
    // A number outside the table yields an empty word instead of a read past its end.
    return index >= 0 && size_t(index) < Count ? words[index] : "";
}

} // namespace

std::string SoundNameTable::Voice(std::string_view name, int gender)
{
    // "x" with gender 2 becomes "x_nv".
    return fmt::format("{}_{}", name, Word(kGenders, gender));
}

const std::string& SoundNameTable::FootStep(std::string_view name, int ground)
{
    // Callers get a reference to this one string, and the next call overwrites it; whoever needs
    // the name longer copies it.
    static std::string path; // a square full of people asks all the time
    for (const Gait& gait : kGaits) {
        if (gait.name != name || ground < 0 || size_t(ground) >= std::size(gait.grounds))
            continue;
        const Steps& steps = gait.grounds[ground];
        int count = 0;
        // {10, 7, 6} counts to 3; index 1 then picks 7, and the path ends in
        // "FootSteps_Stone_Medium_7". The size test ends the loop for a full array.
        while (size_t(count) < steps.variants.size() && steps.variants[size_t(count)])
            ++count;
        const int variant = steps.variants[size_t(engine::Random::Int(0, count - 1))];
        path = "Sound/FootSteps/";
        // The pattern comes out of the table at run time, so fmt can't check it while compiling;
        // each needs exactly one place for a number.
        fmt::format_to(std::back_inserter(path), fmt::runtime(steps.name), variant);
        return path;
    }
    // An unknown gait or a ground outside the table leaves the name as it was given.
    return path = name;
}

std::string SoundNameTable::SelectRole(int gender, int job)
{
    // Gender 1 and job 2 give "Sound/UI/juese_nanfashi".
    return fmt::format("Sound/UI/juese_{}{}", Word(kGenders, gender), Word(kJobs, job));
}
