// Names and bars of a crowd while the camera moves, against writing the same quads from ready positions.
#include "bench/allocations.h"
#include "bench/own_folder.h"
#include "bench/ratio.h"
#include "game/gui/app_delegate.h"
#include "game/gui/testing/system_font.h"
#include "game/overhead/scene_base.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_plate.h"
#include "game/roles/testing/test_town.h"

#include "engine/core/device.h"

namespace {

constexpr int kCrowd = 300;
constexpr glm::ivec2 kPixels{1280, 720};

// They stand below the camera, half of them hurt and so far apart that all names are read; then each frame is a step of
// the camera.
struct Square : TestTown {
    Square()
    {
        CloudMode::CloudUnRenderImages = false;
        GameStatus::Instance().m_IsEnterGame = true;
        LuaState::DoString("LuaGlobal.RoleFontName = 'system' LuaGlobal.PlayerTextPosType = 1 "
                           "LuaGlobal.MonsterTextPosType = 1",
                           "bench");
        Roles().InitStaticVarsByLua();
        Come(Guest(kSelf, 30, 30));
        for (int i = 0; i < kCrowd; ++i) {
            const auto x = uint16_t(2 + i % 20 * 3), y = uint16_t(12 + i / 20 * 3);
            Role& role = i % 2 ? static_cast<Role&>(Come(Guest(uint64_t(100 + i), x, y)))
                               : Come(Creature(uint64_t(100 + i), x, y));
            role.m_RoleProperty.Property[protocol::role_hp] /= 1 + i % 2;
        }
        for (int i = 0; i < 20; ++i)
            Frame();
        for (const auto& [id, role] : Roles().Roles())
            shown.push_back(role.Get());
    }
    ~Square() { GameStatus::Instance().m_IsEnterGame = false; }

    engine::DrawCounts Pass()
    {
        camera->Owner().Place().SetPosition({30 + 0.02f * float(++step % 100), 45, 86});
        Overhead::The().TakeView(*camera);
        for (Role* const role : shown)
            role->Render(true);
        return Overhead::The().Arrange(kPixels, 1).list.Counts();
    }

    const DoorFilled<Role*()> locked{RoleManager::SkillLockRole, []() -> Role* { return nullptr; }};
    const DoorFilled<bool(uint64_t)> team{RoleDataManager::IsInTeam, [](uint64_t) { return false; }};
    engine::Camera* const camera = [] {
        engine::GameObject* const object = engine::GameObject::Create("Camera");
        object->Place().SetEulerDegrees({90, 0, 0});
        return object->Add<engine::Camera>();
    }();
    std::vector<Role*> shown; // as the role manager walks through them
    int step = 0;
};

void OverheadPass(benchmark::State& state)
{
    Square square;
    for (int i = 0; i < 200; ++i)
        square.Pass();
    const AllocationCount before;
    engine::DrawCounts counts;
    for (auto _ : state)
        counts = square.Pass();
    state.counters["allocations"] = double(before.Since()) / double(state.iterations());
    state.counters["items"] = counts.items;
    state.counters["calls"] = counts.drawCalls;
    state.counters["vertices"] = counts.vertices;
}
BENCHMARK(OverheadPass);

// As many triangles, each at its place already.
void ReadyQuads(benchmark::State& state)
{
    int vertices = 0;
    {
        Square square;
        vertices = square.Pass().vertices;
    }
    std::vector<engine::Vertex> ready(size_t(vertices) / 3 * 3);
    for (size_t i = 0; i < ready.size(); ++i)
        ready[i].position = {float(i % 40) * 30 + float(i % 3) * 5, float(i / 40 % 30) * 20 + float(i % 2) * 5};
    engine::Mesh mesh;
    mesh.WriteTriangles(ready, std::vector<engine::VertexExtra>(ready.size()));
    engine::DrawList list;
    for (auto _ : state) {
        list.Begin({{0, 0}, kPixels}, kPixels);
        list.Add({&mesh, nullptr, nullptr, glm::mat3x2(1), 1, true, {}});
        benchmark::DoNotOptimize(list.Counts());
    }
}
BENCHMARK(ReadyQuads);

} // namespace

int main(int argc, char** argv)
{
    const OwnFolder folder;
    engine::Screen::Report(kPixels, kPixels, 96);
    AppDelegate::Init();
    KnowSystemFont();
    return RunWithRatios(argc, argv, {{"OverheadPass", "ReadyQuads", 3}}, {{"OverheadPass", 0}});
}
