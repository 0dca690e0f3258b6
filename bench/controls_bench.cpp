// What a desktop full of idle controls costs in each pass.
#include "bench/desktop.h"
#include "bench/own_folder.h"
#include "bench/ratio.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_check.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_image.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/controls/wnd_slider.h"
#include "game/index/resource_index.h"
#include "game/session/user_image_manager.h"

#include <benchmark/benchmark.h>

#include <filesystem>

namespace {

constexpr int64_t kPicture = 2000000001;

RDWndBase* Make(int kind, const std::string& ID, RDWndBase* parent, int x, int y)
{
    switch (kind) {
    case 0:
        return new RDWndImage(ID, parent, kPicture, x, y);
    case 1:
        return new RDWndCheck(ID, parent, kPicture, "显示影子", x, y);
    case 2:
        return new RDWndSlider(ID, parent, kPicture, kPicture, kPicture, x, y, 80, 10);
    case 3: {
        auto* edit = new RDWndEdit(ID, parent, x, y, 90, 30);
        edit->SetTextM("灯河");
        return edit;
    }
    case 4:
        return new RDWndStatic(ID, parent, "看#COLORCOLOR_RED#灯河", 0xffffffff, x, y, 90, 30);
    default:
        auto* button = new RDWndButton(ID, parent, kPicture, x, y, 40, 20);
        button->SetTextM("确定");
        return button;
    }
}

// Forty windows with fifty controls each.
void PassOverIdleControls(benchmark::State& state)
{
    MeasurePasses(state, [&](RDWndBase& desktop) {
        RDWndBase* window = nullptr;
        for (int i = 0; i < 2000; ++i) {
            if (i % 50 == 0)
                window = new RDWndBase("window" + std::to_string(i), &desktop);
            Make(int(state.range(0)), "control" + std::to_string(i), window, i % 10 * 100, i / 10 % 5 * 40);
        }
    });
}
BENCHMARK(PassOverIdleControls)->ArgName("kind")->DenseRange(0, 5)->Unit(benchmark::kMicrosecond);

} // namespace

int main(int argc, char** argv)
{
    PrepareDesktop();
    GUIAtlas picture;
    picture.Name = kPicture;
    picture.Width = picture.Height = 20;
    GUIAtlasDataPool::Instance().Add(kPicture, picture);
    // A single file stands in for the bundles.
    const OwnFolder folder;
    std::filesystem::create_directories(folder.path + "/20/000");
    engine::Picture(glm::ivec2(20, 20), {200, 160, 90, 255})
        .SavePng(fmt::format("{}/20/000/{}.png", folder.path, kPicture));
    UserImageManager::Instance().userImageFilePath = folder.path + "/";
    UserImageManager::Instance().AddFileNameToPatch();
    return RunWithRatios(argc, argv, {},
                         {{"PassOverIdleControls/kind:0", 0},
                          {"PassOverIdleControls/kind:1", 0},
                          {"PassOverIdleControls/kind:2", 0},
                          {"PassOverIdleControls/kind:3", 0},
                          {"PassOverIdleControls/kind:4", 0},
                          {"PassOverIdleControls/kind:5", 0}});
}
