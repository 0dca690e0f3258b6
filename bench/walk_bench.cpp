// What a frame in the town costs someone who walks through it, drawing apart.
#include "bench/ratio.h"
#include "game/resources/testing/test_device.h"
#include "game/scene/audio_file_reader.h"
#include "game/scene/game_scene_manager.h"
#include "game/scene/scene_loader.h"
#include "game/scene/scene_player.h"
#include "game/scene/sound_manager.h"
#include "game/scene/testing/map_pack.h"
#include "game/util/layer_util.h"
#include "sample/content/model_file.h"

#include <benchmark/benchmark.h>

#include <cstdlib>

namespace {

// A town is built once on a test device, loaded fully and then shared by the benchmarks that
// measure parts of a frame: streaming, zones, camera and sound. TownFrame runs these together with
// the rest of the scene's step, to be held against their sum. The walker's position and the game
// clock live in the town and carry on from one benchmark to the next. PlainScan and ZoneStep stand
// apart from it and compare a search through 5,000 entries with ObjectZone.
constexpr int32_t kSize = 300; // tiles, with 5,000 things on them

// Returns the bytes of a model with a single block, its layer noted in the node's extras. Ground
// and things differ only in that layer.
std::string Thing(int layer)
{
    sample::ModelFile file;
    const int root = file.AddNode("Thing");
    file.Extras(root)["layer"] = layer;
    sample::Solid shape;
    shape.Block(glm::vec3(0), glm::vec3(1), glm::vec3(1));
    file.Draw(root, shape, {.shader = "Scene/rjSceneObj"});
    return file.Bytes();
}

class Town : public TestDevice, public ScenePlayer {
public:
    Town()
    {
        // Tells OpenAL Soft to use its null output, so no sound card is needed. It has to be set
        // before the sounds start.
        setenv("ALSOFT_DRIVERS", "null", true);
        sample::ModelFile scene;
        scene.AddNode("Scene");
        AddBundle("00/a.enc", {{"0000000101.scene", scene.Bytes()}});
        AddBundle("01/a.enc", {{"0100000001.prefab", Thing(int(eLayer::Terrain))}});
        AddBundle("02/a.enc", {{"0200000001.prefab", Thing(int(eLayer::SceneObj))}});
        AddBundle("sound/a.enc", {{"Sound/Map/river", AudioFileReader::CreateWav(std::string(16000, '\1'), 8000, 1)}});
        MapData data;
        data.m_SceneFile = "0000000101";
        data.m_LogicData = MapLogicData(kSize, kSize);
        // Entry 0 is the ground, named "1000" and with its own prefab; the 5,000 things follow.
        data.m_DynamicSceneObjs.resize(5001);
        for (int32_t i = 0; i <= 5000; ++i) {
            DynamicSceneObj& thing = data.m_DynamicSceneObjs[size_t(i)];
            thing.name = i ? "thing" : "1000";
            thing.prefab = i ? "0200000001.prefab" : "0100000001.prefab";
            // Spreads the things without chance, so each run has the same town. Thing 10 stands at
            // x = 370 % 300 + 0.5 = 70.5 and z = 1010 / 7 % 300 + 0.5 = 144.5, the middle of its
            // tile.
            thing.position = {float(i * 37 % kSize) + 0.5f, 0, float(i * 101 / 7 % kSize) + 0.5f};
        }
        MapPack pack;
        pack.Add("town", data);
        pack.Install();
        KnowMap(1, "town", "town");
        for (Door<void()>* door : {&SceneLoader::RefreshRolesHeight, &SceneLoader::UpdateMagicHeight,
                                   &SceneLoader::LoadingFailed, &MainCamera::RefreshHeadInfo})
            door->Fill([] {});
        Start();
        engine::World::The().Host().StartRoutine(sounds.Start());
        EnterScene();
        m_scene = std::make_unique<GameSceneManager>();
        m_scene->OnEnterGame();
        // Nothing is pending before the first requests either, so the wait also asks for more than
        // 50 loaded things. Without that it could end with an empty town.
        if (!m_scene->OnEnterMap("town", 1) || !Reaches([this] {
                Step();
                return !m_scene->IsSceneLoading() && m_scene->Map.Loader().PendingCount() == 0 &&
                       m_scene->Map.Loader().LoadedCount() > 50;
            }))
            throw std::runtime_error("the town doesn't load");
        // Looping sounds don't run out, so SoundStep has sounds to look after however long it is
        // measured.
        for (int i = 0; i < 20; ++i)
            sounds.Play({.nType = SOUNDTYPE_3D, .EventFullName = "Sound/Map/river", .Loop = true},
                        SOUNDEFFECTTYPE_3D_ESE);
    }
    // The scene goes first, while the sounds and the base classes still exist.
    ~Town() override { m_scene.reset(); }

    glm::vec3 ScenePosition() const override { return {m_at, 0, 150}; }
    Tile SceneTile() const override { return {int32_t(m_at), 150}; }
    bool IsMoving() const override { return walks; }

    // Six tiles a second, to and fro.
    void Walk()
    {
        // A step is 0.12 tiles for 20 on the clock. Past 250 or 50 the direction turns, and the
        // next step is as long, so it leads back inside and the walker can't get stuck turning at
        // the edge.
        m_at += m_way * 0.12f;
        if (m_at > 250 || m_at < 50)
            m_way = -m_way;
        TimerManager::Instance().g_curTime += 20;
    }
    // Leaves out the world's own frame, which TownFrame runs just before it.
    void Step()
    {
        m_scene->Update();
        m_scene->LateUpdate();
        sounds.Update();
    }
    GameSceneManager& Scene() { return *m_scene; }

    SoundManager sounds;
    bool walks = true;

private:
    std::unique_ptr<GameSceneManager> m_scene;
    float m_at = 150, m_way = 1;
};

// The first call builds and loads the town, which would be timed if it came from within a
// benchmark's loop.
Town& The()
{
    static Town town;
    return town;
}

void Streaming(benchmark::State& state)
{
    for (auto _ : state) {
        The().Walk();
        engine::World::The().Frame(); // brings what was asked for
        The().Scene().Map.Update();
    }
}

void Zones(benchmark::State& state)
{
    ObjectZone zone;
    for (const DynamicSceneObj& thing : The().Scene().Map.Data()->m_DynamicSceneObjs)
        zone.Enter(0, thing.tile);
    for (auto _ : state) {
        The().Walk();
        benchmark::DoNotOptimize(zone.Refresh(The().SceneTile(), 25).data());
    }
}

void CameraStep(benchmark::State& state)
{
    for (auto _ : state) {
        The().Walk();
        The().Scene().MainCamera()->Update();
        The().Scene().MainCamera()->LateUpdate();
    }
}

void SoundStep(benchmark::State& state)
{
    for (auto _ : state)
        The().sounds.Update();
}

// All of it, as the game does it. Compare with the sum of the four.
void TownFrame(benchmark::State& state)
{
    // Walks once per frame, whereas the sum it is compared with contains three walks: those of
    // Streaming, Zones and CameraStep.
    for (auto _ : state) {
        The().Walk();
        engine::World::The().Frame();
        The().Step();
    }
}

// ---- A step over 5,000 entries

struct Entry {
    Tile tile;
    int32_t key;
};

void PlainScan(benchmark::State& state)
{
    std::vector<Entry> entries;
    // The same spread as the things in the town, in whole tiles: entry 10 is at (70, 144).
    for (int32_t i = 0; i < 5000; ++i)
        entries.push_back({{i * 37 % kSize, i * 101 / 7 % kSize}, i});
    std::vector<int32_t> near;
    int32_t x = 0;
    for (auto _ : state) {
        near.clear();
        // One tile further in each pass, and from 299 back to 0. ZoneStep takes the same path over
        // the same entries, so the two can be compared.
        x = (x + 1) % kSize;
        // Looks at all entries and keeps those in the square of 51 by 51 tiles around (x, 150),
        // edges included.
        for (const Entry& entry : entries)
            if (std::abs(entry.tile.x - x) <= 25 && std::abs(entry.tile.z - 150) <= 25)
                near.push_back(entry.key);
        benchmark::DoNotOptimize(near.data());
    }
}

void ZoneStep(benchmark::State& state)
{
    ObjectZone zone;
    // Entering the zone isn't timed; the loop measures only Refresh after a step.
    for (int32_t i = 0; i < 5000; ++i)
        zone.Enter(i, {i * 37 % kSize, i * 101 / 7 % kSize});
    int32_t x = 0;
    for (auto _ : state) {
        x = (x + 1) % kSize;
        benchmark::DoNotOptimize(zone.Refresh({x, 150}, 25).data());
    }
}

BENCHMARK(PlainScan);
BENCHMARK(ZoneStep);
BENCHMARK(Streaming);
BENCHMARK(Zones);
BENCHMARK(CameraStep);
BENCHMARK(SoundStep);
BENCHMARK(TownFrame);

} // namespace

int main(int argc, char** argv)
{
    The(); // made before anything is measured
    // The second name may be a sum of benchmarks joined by " + ". Each part has to match the name
    // of a function registered above.
    return RunWithRatios(
        argc, argv, {{"ZoneStep", "PlainScan", 3}, {"TownFrame", "Streaming + Zones + CameraStep + SoundStep", 2}});
}
