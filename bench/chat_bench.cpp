// What a burst of talk costs against the lines of it that stay, and what the chat and the announcements do while nobody
// speaks. The windows are those of the sample content, which must be there (tools/content).
#include "bench/desktop.h"
#include "bench/ratio.h"
#include "game/base/owner.h"
#include "game/lua/lua_manager.h"
#include "game/lua/lua_module.h"
#include "game/stores/announcements.h"
#include "game/stores/chat_data.h"
#include "game/windows/social/announcement_windows.h"
#include "game/windows/social/chat_window.h"
#include "game/windows/social/chat_window_ex_hide.h"
#include "game/windows/social/speaker_window.h"

#include <benchmark/benchmark.h>

namespace {

constexpr int kBurst = 100;

void Say(int lines)
{
    for (int i = 0; i < lines; ++i)
        ChatDataMgr::Instance().OnChat(E_CHAT_CURRENT, "小棠:12:0:2:1",
                                       "今晚的灯漂得真远，谁有#ITEMLINK<STR:竹节剑,ID:101>#？");
}

struct Chat {
    Chat()
    {
        windows.Open();
        new ChatWindow("ChatWindow", windows.GetDeskTopM());
        Show();
    }
    ~Chat() { Leave(Owner::Role); }
    void Show()
    {
        TimerManager::Instance().g_curTime += 40;
        windows.UpDatedataM();
        windows.RenderM();
    }
    UIManager windows;
};

void HearAtOnce(benchmark::State& state, int lines)
{
    Chat chat;
    for (int i = 0; i < 3; ++i) {
        Say(kBurst);
        chat.Show();
    }
    for (auto _ : state) {
        Say(lines);
        chat.Show();
    }
}
void HundredLinesInAFrame(benchmark::State& state)
{
    HearAtOnce(state, kBurst);
}
void ThoseThatStay(benchmark::State& state)
{
    HearAtOnce(state, ChatDataMgr::Instance().GetMaxRecordLimit());
}
BENCHMARK(HundredLinesInAFrame)->Unit(benchmark::kMicrosecond);
BENCHMARK(ThoseThatStay)->Unit(benchmark::kMicrosecond);

void IdleChat(benchmark::State& state)
{
    MeasurePasses(state, [](RDWndBase& desktop) {
        new ChatWindow("ChatWindow", &desktop);
        new ChatWindowEXHide("ChatWindowEXHide", &desktop);
        new SpeakerWindow("SpeakerWindow", &desktop);
        new SysAnnWindow("SysAnnWindow", &desktop);
        new ActAnnRollWindow("ActAnnRollWindow", &desktop);
        Say(kBurst);
    });
    Leave(Owner::Role);
}
BENCHMARK(IdleChat)->Unit(benchmark::kMicrosecond);

} // namespace

int main(int argc, char** argv)
{
    if (!FindSampleContent())
        return 1;
    PrepareDesktop();
    ChatDataMgr::GetPlayerSelfName.Fill([] { return std::string("阿澈"); });
    LuaModule::InitializationScriptEngine();
    LuaManager::Instance().Init();
    return RunWithRatios(argc, argv, {{"HundredLinesInAFrame", "ThoseThatStay", 2}}, {{"IdleChat", 0}});
}
