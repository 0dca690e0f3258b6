// What a message costs beside hand-written copies of its fields, and a burst of messages beside a plain loop.
#include "bench/allocations.h"
#include "bench/ratio.h"
#include "game/net/net_module.h"
#include "game/protocol/appearance_messages.h"
#include "game/protocol/combat_messages.h"
#include "game/protocol/frame.h"
#include "game/protocol/handlers.h"
#include "game/protocol/map_messages.h"
#include "game/protocol/role_messages.h"

#include <benchmark/benchmark.h>

#include <cstring>
#include <functional>
#include <vector>

namespace {

using namespace protocol;

constexpr int kAttributes = 20;
constexpr int kBurst = 100'000;

RoleAttrNtf Notice()
{
    RoleAttrNtf notice;
    notice.role_guid = 7;
    for (int i = 0; i < kAttributes; ++i) {
        notice.attr_name.push_back(u16(i));
        notice.attr_value.push_back(i * 1000);
    }
    SetCounts(notice);
    return notice;
}

// What a careful person would write for this one message.
bool DecodeByHand(RoleAttrNtf& notice, Bytes body)
{
    if (body.size() < 10)
        return false;
    std::memcpy(&notice.role_guid, body.data(), 8);
    std::memcpy(&notice.num, body.data() + 8, 2);
    if (body.size() < 10 + notice.num * 6u)
        return false;
    notice.attr_name.resize(notice.num);
    notice.attr_value.resize(notice.num);
    std::memcpy(notice.attr_name.data(), body.data() + 10, notice.num * 2u);
    std::memcpy(notice.attr_value.data(), body.data() + 10 + notice.num * 2u, notice.num * 4u);
    return true;
}

bool EncodeByHand(const RoleAttrNtf& notice, Buffer& body)
{
    if (notice.attr_name.size() < notice.num || notice.attr_value.size() < notice.num)
        return false;
    u8* const to = body.Add(10 + notice.num * 6u);
    std::memcpy(to, &notice.role_guid, 8);
    std::memcpy(to + 8, &notice.num, 2);
    std::memcpy(to + 10, notice.attr_name.data(), notice.num * 2u);
    std::memcpy(to + 10 + notice.num * 2u, notice.attr_value.data(), notice.num * 4u);
    return true;
}

template <bool (*Read)(RoleAttrNtf&, Bytes)>
void Reading(benchmark::State& state)
{
    Buffer body;
    Encode(Notice(), body);
    RoleAttrNtf notice;
    Read(notice, body);
    const AllocationCount before;
    for (auto _ : state) {
        benchmark::DoNotOptimize(Read(notice, body));
        benchmark::ClobberMemory();
    }
    state.counters["allocations"] = double(before.Since()) / double(state.iterations());
}

template <bool (*Write)(const RoleAttrNtf&, Buffer&)>
void Writing(benchmark::State& state)
{
    const RoleAttrNtf notice = Notice();
    Buffer body;
    Write(notice, body);
    const AllocationCount before;
    for (auto _ : state) {
        body.Clear();
        benchmark::DoNotOptimize(Write(notice, body));
        benchmark::ClobberMemory();
    }
    state.counters["allocations"] = double(before.Since()) / double(state.iterations());
}

bool DecodeByTable(RoleAttrNtf& notice, Bytes body)
{
    return Decode(notice, body);
}
bool EncodeByTable(const RoleAttrNtf& notice, Buffer& body)
{
    return Encode(notice, body);
}

int s_handled = 0;

// What a crowd sends: roles that walk, cast and are hurt, and now and then a newcomer.
Buffer Crowd()
{
    SpellNtf spell;
    spell.targets = {1, 2, 3};
    AttrShowNtf64 hurt;
    hurt.reserve = {1};
    MonsterAppearNtf64Mobile monster;
    monster.master_name = "Lin";
    monster.buffs.resize(2);
    SetCounts(spell);
    SetCounts(hurt);
    SetCounts(monster);
    Buffer frames;
    for (int i = 0; i < kBurst / 10; ++i) {
        for (int step = 0; step < 5; ++step)
            AppendFrame(MoveNtf(), frames);
        AppendFrame(spell, frames);
        for (int hit = 0; hit < 3; ++hit)
            AppendFrame(hurt, frames);
        AppendFrame(monster, frames);
    }
    return frames;
}

template <class Take>
void EachFrame(Bytes frames, Take take)
{
    while (!frames.empty()) {
        const FrameHeader header = FrameHeader::Of(frames.data());
        take(header, frames.first(header.length));
        frames = frames.subspan(header.length);
    }
}

// Decode and call, by number.
void BurstInPlainLoop(benchmark::State& state)
{
    const Buffer frames = Crowd();
    std::vector<std::function<void(Bytes)>> handlers(512);
    const auto on = [&]<class T>(T message) {
        handlers[T::kLayout.protocol] = [message](Bytes body) mutable {
            if (Decode(message, body))
                ++s_handled;
        };
    };
    on(MoveNtf());
    on(SpellNtf());
    on(AttrShowNtf64());
    on(MonsterAppearNtf64Mobile());
    for (auto _ : state)
        EachFrame(frames, [&](const FrameHeader& header, Bytes frame) {
            handlers[header.protocol](frame.subspan(sizeof header));
        });
}

void BurstInTheQueue(benchmark::State& state)
{
    const Buffer frames = Crowd();
    NetModule net;
    Handlers::On<MoveNtf>([](MoveNtf&) { ++s_handled; });
    Handlers::On<SpellNtf>([](SpellNtf&) { ++s_handled; });
    Handlers::On<AttrShowNtf64>([](AttrShowNtf64&) { ++s_handled; });
    Handlers::On<MonsterAppearNtf64Mobile>([](MonsterAppearNtf64Mobile&) { ++s_handled; });
    int count = 0;
    uint64_t allocated = 0;
    for (auto _ : state) {
        state.PauseTiming();
        EachFrame(frames, [&](const FrameHeader&, Bytes frame) { net.OnRecv(0, frame); });
        const AllocationCount before;
        state.ResumeTiming();
        for (count = 0; net.RecvPackageCount() > 0; ++count)
            net.RecvDispatch();
        allocated = before.Since(); // by the last burst
    }
    state.counters["frames"] = count;
    state.counters["allocations"] = double(allocated);
    Handlers::Clear();
}

BENCHMARK(Reading<DecodeByHand>)->Name("DecodeByHand");
BENCHMARK(Reading<DecodeByTable>)->Name("DecodeByTable");
BENCHMARK(Writing<EncodeByHand>)->Name("EncodeByHand");
BENCHMARK(Writing<EncodeByTable>)->Name("EncodeByTable");
BENCHMARK(BurstInPlainLoop)->Unit(benchmark::kMillisecond);
BENCHMARK(BurstInTheQueue)->Unit(benchmark::kMillisecond);

} // namespace

int main(int argc, char** argv)
{
    return RunWithRatios(argc, argv,
                         {{"DecodeByTable", "DecodeByHand", 3},
                          {"EncodeByTable", "EncodeByHand", 3},
                          {"BurstInTheQueue", "BurstInPlainLoop", 1.5}},
                         {{"DecodeByTable", 0}, {"EncodeByTable", 0}, {"BurstInTheQueue", 0}});
}
