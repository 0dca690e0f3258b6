// What another line costs in a long chat, against the same line in an empty one.
#include "bench/ratio.h"
#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/core/world.h"
#include "game/base/timer_manager.h"
#include "game/gui/app_delegate.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/index/font_config.h"

#include <benchmark/benchmark.h>

namespace {

constexpr const char* Line = "#COLORCOLOR_GOLD2#阿澈：#COLOREND#今晚的灯漂得真远，谁有#ITEMLINK<STR:竹节剑>#？\n";

struct Chat {
    Chat()
    {
        windows.Open();
        box = new RDWndRichEdit("Words", windows.GetDeskTopM(), 0, 0, 600, 400, flg_wndBase_useBkBuffer);
        Show();
    }
    void Show()
    {
        TimerManager::Instance().g_curTime += 40;
        windows.UpDatedataM();
        windows.RenderM();
    }
    void Say()
    {
        box->AppendString(Line);
        box->SetTopPos(box->GetCurPosY());
        Show();
    }

    UIManager windows;
    RDWndRichEdit* box;
};

void AppendToFullChat(benchmark::State& state)
{
    Chat chat;
    for (int i = 0; i < 200; ++i)
        chat.Say();
    for (auto _ : state)
        chat.Say();
}
BENCHMARK(AppendToFullChat)->Unit(benchmark::kMicrosecond);

void LayOutThatLineAlone(benchmark::State& state)
{
    Chat chat;
    for (auto _ : state) {
        chat.box->Clear();
        chat.Say();
    }
}
BENCHMARK(LayOutThatLineAlone)->Unit(benchmark::kMicrosecond);

} // namespace

int main(int argc, char** argv)
{
    engine::Clock::SetStep(16);
    engine::Screen::Report({1280, 720}, {1280, 720}, 96);
    AppDelegate::Init();
    FontInfo font;
    font.FontUseName = "system";
    font.FontWidth = 20;
    font.FontHeight = 24;
    FontCfgDataPool::Instance().Add("system", font);
    return RunWithRatios(argc, argv, {{"AppendToFullChat", "LayOutThatLineAlone", 3}});
}
