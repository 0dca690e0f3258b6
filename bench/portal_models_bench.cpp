// Replies becoming models: 30 entries of 100 keys, against the JSON parser alone.
#include "bench/ratio.h"
#include "common/json.h"
#include "portal/api/endpoints/hall.h"
#include "portal/api/http.h"

namespace {

using namespace portal;

// Every field of the game entries, and as many keys of newer servers as make a hundred.
const QByteArray& reply()
{
    static const QByteArray text = [] {
        OrderedJson entity = OrderedJson::array();
        for (int row = 0; row < 30; ++row) {
            GameInfo game;
            game.verTypes = {{1, "http://pictures/version.png", "初渡"}, {2, "http://pictures/version.png", "双人"}};
            game.themeIcon = {{1, 1, "http://pictures/icon.png"}};
            game.boolProp = game.isPicUrls = true;
            OrderedJson entry;
            detail::ValueKind<GameInfo>::kind.write(&game, entry);
            for (const Field& field : GameInfo::fields())
                if (field.kind == &detail::Member<Text>::kind)
                    entry[field.key] = "浮灯一区 http://a/b";
                else if (field.kind == &detail::Member<Num>::kind)
                    entry[field.key] = row;
            for (int more = 0; entry.size() < 100; ++more)
                entry["newerKey" + std::to_string(more)] =
                    more % 2 ? OrderedJson("a value of some length") : OrderedJson(more);
            entity.push_back(std::move(entry));
        }
        return QByteArray::fromStdString(OrderedJson{{"code", 0}, {"status", true}, {"entity", entity}}.dump());
    }();
    return text;
}

void ParserAlone(benchmark::State& state)
{
    for (auto _ : state)
        benchmark::DoNotOptimize(Json::parse(reply().begin(), reply().end()));
}
BENCHMARK(ParserAlone)->Unit(benchmark::kMicrosecond);

void ReplyToModels(benchmark::State& state)
{
    for (auto _ : state) {
        const auto json = parseJson(reply());
        List<GameInfo> games;
        detail::ValueKind<List<GameInfo>>::kind.read((*json)["entity"], &games);
        if (games.size() != 30 || games[29].gameName != Text("浮灯一区 http://a/b"))
            state.SkipWithError("the entries aren't read");
        benchmark::DoNotOptimize(games);
    }
}
BENCHMARK(ReplyToModels)->Unit(benchmark::kMicrosecond);

} // namespace

int main(int argc, char** argv)
{
    return RunWithRatios(argc, argv, {{"ReplyToModels", "ParserAlone", 3}});
}
