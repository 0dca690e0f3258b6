// What a full book of quests costs beside the world when every counter moves in each frame, against the bare lines of
// it; and a name typed among all goods, against one look at them for each key.
#include "bench/desktop.h"
#include "bench/ratio.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/lua/lua_manager.h"
#include "game/lua/lua_module.h"
#include "game/windows/quests/quest_texts.h"
#include "game/windows/quests/task_window.h"
#include "game/windows/trade/goods_names.h"

#include <benchmark/benchmark.h>

using namespace protocol;

namespace {

constexpr int kQuests = 30, kGoods = 20000;

void TakeQuests()
{
    std::string file = "<quests>";
    for (int id = 1; id <= kQuests; ++id)
        file += fmt::format(R"(<quest id="{}" name="补灯" type="2"><tracker><progressing>)"
                            "赶走扑灯蛾 #MONSTER0#\\n再去找#NPCLINK&lt;STR:阿汐,NPCKEYNAME:a_xi&gt;#"
                            "</progressing><accomplishing/></tracker></quest>",
                            id);
    QuestTemplate::Instance().Parse("bench", file + "</quests>");
    for (int id = 1; id <= kQuests; ++id) {
        QuestAddNtf quest;
        quest.quest_id = u16(id);
        quest.quest_name = "补灯";
        quest.track_enabled = 1;
        quest.huntings = {{.id = 2, .count = 0, .required = 60000}};
        QuestData::Instance().Add(quest);
    }
}

// As the window's look has them.
std::vector<RDWndRichEdit*> MakeRows(RDWndBase& window)
{
    std::vector<RDWndRichEdit*> texts;
    auto* const clip = new RDWndBase("ClipWnd", &window);
    clip->SetSizeM(260, kQuests * 60);
    for (int row = 1; row <= kQuests; ++row) {
        auto* const slot = new RDWndBase(fmt::format("singleTaskClipWnd{}", row), clip);
        slot->SetPosM(0, (row - 1) * 60);
        slot->SetSizeM(260, 60);
        texts.push_back(new RDWndRichEdit(fmt::format("singleEdit{}", row), slot, 0, 0, 260, 60));
    }
    return texts;
}

template <class Change>
void Measure(benchmark::State& state, UIManager& windows, Change change)
{
    int count = 0;
    const auto frame = [&] {
        change(++count);
        TimerManager::Instance().g_curTime += 40;
        windows.UpDatedataM();
        windows.RenderM();
    };
    for (int i = 0; i < 12; ++i)
        frame();
    for (auto _ : state)
        frame();
}

void TraceWithThirtyQuests(benchmark::State& state)
{
    UIManager windows;
    windows.Open();
    MakeRows(*new TaskWindow("TaskWindow", windows.GetDeskTopM()));
    Measure(state, windows, [](int count) {
        for (int id = 1; id <= kQuests; ++id)
            QuestData::Instance().Update(
                {.quest_id = u16(id), .data_type = quest_goal_hunting, .id = 0, .value = count % 60000});
    });
}
BENCHMARK(TraceWithThirtyQuests)->Unit(benchmark::kMicrosecond);

void LinesOfThirtyQuests(benchmark::State& state)
{
    UIManager windows;
    windows.Open();
    const std::vector<RDWndRichEdit*> rows = MakeRows(*new RDWndBase("Lines", windows.GetDeskTopM()));
    Measure(state, windows, [&](int count) {
        for (RDWndRichEdit* const text : rows) {
            text->Clear();
            text->AppendString("#COLORCOLOR_SKYBLUE##TITLE#补灯#TITLEEND##COLOREND#");
            text->ChangeLine(true);
            text->AppendString(fmt::format("  赶走扑灯蛾 #COLORCOLOR_GREENG#({}/60000)#COLOREND#\n再去找"
                                           "#NPCLINK<STR:阿汐,NPCKEYNAME:a_xi>#",
                                           count % 60000));
        }
    });
}
BENCHMARK(LinesOfThirtyQuests)->Unit(benchmark::kMicrosecond);

// ---- Goods

const std::vector<std::string>& Names()
{
    static const std::vector<std::string> s_names = [] {
        constexpr const char* kKinds[] = {"红莲汁", "蓝莲汁", "竹节剑", "油纸符", "蛾粉", "蟹壳", "麻衣", "渡船钱"};
        std::vector<std::string> names;
        for (int i = 0; i < kGoods; ++i)
            names.push_back(fmt::format("{}{}", kKinds[i % 8], i));
        return names;
    }();
    return s_names;
}

constexpr std::string_view kTyped[] = {"", "红", "红莲", "红莲汁", "红莲汁1", "红莲汁12"};

void NameTypedAmongGoods(benchmark::State& state)
{
    std::vector<GoodsNames::Good> goods;
    for (const std::string& name : Names())
        goods.push_back({name, uint16_t(goods.size())});
    for (auto _ : state) {
        state.PauseTiming();
        GoodsNames names(goods);
        names.Matching(""); // as the field opens
        state.ResumeTiming();
        for (const std::string_view typed : kTyped)
            benchmark::DoNotOptimize(names.Matching(typed).size());
    }
}
BENCHMARK(NameTypedAmongGoods)->Unit(benchmark::kMicrosecond);

void OnePassForEachKey(benchmark::State& state)
{
    for (auto _ : state)
        for (const std::string_view typed : kTyped) {
            size_t found = 0;
            for (const std::string& name : Names())
                found += name.find(typed) != name.npos;
            benchmark::DoNotOptimize(found);
        }
}
BENCHMARK(OnePassForEachKey)->Unit(benchmark::kMicrosecond);

} // namespace

int main(int argc, char** argv)
{
    PrepareDesktop();
    LuaModule::InitializationScriptEngine();
    LuaManager::Instance().Init();
    TakeQuests();
    return RunWithRatios(
        argc, argv,
        {{"TraceWithThirtyQuests", "LinesOfThirtyQuests", 3}, {"NameTypedAmongGoods", "OnePassForEachKey", 2}});
}
