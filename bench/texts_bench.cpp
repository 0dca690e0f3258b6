// What another line costs in a long chat, against the same line in an empty one.
#include "bench/desktop.h"
#include "bench/ratio.h"
#include "game/gui/controls/wnd_rich_edit.h"

#include <benchmark/benchmark.h>

namespace {

// Each benchmark opens its own window with a text box and times appending a line, scrolling and
// drawing a frame. One starts with 200 lines in the box, the other empties it before each line.
constexpr const char* kLine = "#COLORCOLOR_GOLD2#阿澈：#COLOREND#今晚的灯漂得真远，谁有#ITEMLINK<STR:竹节剑>#？\n";

struct Chat {
    Chat()
    {
        windows.Open();
        box = new RDWndRichEdit("Words", windows.GetDeskTopM(), 0, 0, 600, 400, flg_wndBase_useBkBuffer);
        Show();
    }
    void Show()
    {
        // The clock is moved by hand, so each frame comes 40 later whatever the real time.
        TimerManager::Instance().g_curTime += 40;
        windows.UpDatedataM();
        windows.RenderM();
    }
    void Say()
    {
        box->AppendString(kLine);
        box->SetTopPos(box->GetCurPosY());
        Show();
    }

    UIManager windows;
    RDWndRichEdit* box;
};

void AppendToFullChat(benchmark::State& state)
{
    Chat chat;
    // Not timed; the timed lines are added on top of these.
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
        // Clearing is inside the loop and counts towards the yardstick.
        chat.box->Clear();
        chat.Say();
    }
}
BENCHMARK(LayOutThatLineAlone)->Unit(benchmark::kMicrosecond);

} // namespace

int main(int argc, char** argv)
{
    PrepareDesktop();
    return RunWithRatios(argc, argv, {{"AppendToFullChat", "LayOutThatLineAlone", 3}});
}
