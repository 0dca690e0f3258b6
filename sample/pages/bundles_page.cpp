// A page with two hundred pictures out of bundles, most of them fetched when they are first seen; a sound and a scene.
#include "sample/pages/page_parts.h"

#include "game/framework/managers.h"
#include "game/resources/resource_manager.h"
#include "game/resources/scene_request.h"
#include "game/scene/sound_manager.h"

#include "engine/assets/scenes.h"
#include "engine/core/scene_file.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

#include <fmt/format.h>

#include <array>

namespace sample {
namespace {

using namespace engine;
using ui::Box;

constexpr int64_t kFirstPicture = 1856000000, kBackground = 1900190009;
constexpr int kColumns = 10, kRows = 4, kOnPage = kColumns * kRows, kPages = 200 / kOnPage;
constexpr const char* kSceneId = "0000000001";

class BundlesPage : public Behaviour {
public:
    void OnStart() override
    {
        Owner().KeepAcrossScenes();
        StartRoutine(Begin());
    }

    void OnFrame() override
    {
        const BundleModule* bundles = Modules::Bundle();
        if (!m_status || !bundles)
            return;
        const BundleModule::Memory& memory = bundles->MemoryOf(BundleModule::UI);
        m_status->SetString(fmt::format("第 {} / {} 页    使用 {} KB    空闲 {} KB    场景 {}", m_page + 1, kPages,
                                        memory.used / 1024, memory.unused / 1024,
                                        Scenes::IsLoaded(kSceneId) ? "有" : "无"));
    }

private:
    Routine Begin()
    {
        co_await TakeScreen();
        Build();
        Turn(0);
    }

    void Build()
    {
        Box& root = ui::Create("Bundles");
        root.Owner().Add<ui::Canvas>()->SetScaling(ui::Canvas::Scaling::Expand);
        Box& panel = AddBox("Panel", root, {110, 40}, {1060, 640});
        AddFrame(panel, kBackground);
        AddText(AddBox("Title", panel, {0, 18}, {1060, 40}), "背包", "big");
        for (int i = 0; i < kOnPage; ++i) {
            Box& cell = AddBox("Picture", panel, {50 + i % kColumns * 97, 84 + i / kColumns * 104}, {88, 88});
            m_cells[size_t(i)] = cell.Owner().Add<ui::Image>();
            m_cells[size_t(i)]->SetEnabled(false);
        }
        m_status = AddText(AddBox("Status", panel, {0, 510}, {1060, 30}), "", "small");
        AddButton("Back", panel, {190, 560}, {150, 44}, "上一页", [this] { Turn(-1); });
        AddButton("Next", panel, {370, 560}, {150, 44}, "下一页", [this] { Turn(1); });
        AddButton("Music", panel, {550, 560}, {150, 44}, "音乐",
                  [] { Managers::Sound()->Play2D("Sound/Music/BGM_Title", SOUNDEFFECTTYPE_2D_BGM); });
        AddButton("Scene", panel, {730, 560}, {150, 44}, "场景", [] {
            ResourceManager::Instance().LoadScene(kSceneId, true, [](const std::string& scene, int result) {
                if (result != 2)
                    Scenes::Load(scene, true);
            });
        });
    }

    void Turn(int by)
    {
        ResourceManager& resources = ResourceManager::Instance();
        if (by)
            Managers::Sound()->Play2D("Sound/UI/anxiaanniu", SOUNDEFFECTTYPE_2D_WND);
        for (int i = 0; i < kOnPage && m_isFilled; ++i) {
            ui::Image& cell = *m_cells[size_t(i)];
            if (cell.Picture())
                resources.Destroy(cell.Picture());
            else
                resources.UnLoadAsset<Sprite>(IdOf(i), {this, &BundlesPage::OnPicture});
            cell.SetPicture(nullptr);
            cell.SetEnabled(false);
        }
        m_page = (m_page + by + kPages) % kPages;
        m_isFilled = true;
        for (int i = 0; i < kOnPage; ++i)
            resources.LoadAssetAsync<Sprite>(IdOf(i), {this, &BundlesPage::OnPicture});
    }

    int64_t IdOf(int cell) const { return kFirstPicture + m_page * kOnPage + cell; }

    void OnPicture(int64_t id, std::shared_ptr<Sprite> picture)
    {
        ui::Image& cell = *m_cells[size_t(id - IdOf(0))];
        cell.SetEnabled(picture != nullptr);
        cell.SetPicture(std::move(picture));
    }

    std::array<ui::Image*, kOnPage> m_cells{};
    ui::Text* m_status = nullptr;
    int m_page = 0;
    bool m_isFilled = false;
};
ENGINE_COMPONENT(BundlesPage)

} // namespace
} // namespace sample
