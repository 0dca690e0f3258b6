// What effects in the world and moving windows cost each frame, against plain loops over the same curves.
#include "bench/desktop.h"
#include "bench/ratio.h"
#include "game/gui/action/actions.h"
#include "game/resources/testing/test_device.h"
#include "game/skills/magic_manager.h"
#include "game/skills/testing/figure.h"
#include "game/util/math_util.h"
#include "sample/content/model_file.h"

namespace {

using engine::AnimationCurve;

// ---- Effects: forty bullets, forty bursts, twenty chains

constexpr int kBullets = 40, kBursts = 40, kChains = 20, kPoints = 12;

AnimationCurve Wave(float height)
{
    AnimationCurve curve;
    for (int i = 0; i <= 6; ++i)
        curve.keys.push_back({float(i) / 6, i % 2 ? height : -height, 0, 0});
    return curve;
}

std::string Model()
{
    sample::ModelFile file;
    file.AddComponent(file.AddNode("Effect"), "LineRenderer");
    return file.Bytes();
}

class Stage : public TestDevice {
public:
    Stage()
    {
        AddBundle("03/a.enc", {{"0300000001.prefab", Model()}});
        Start();
        Client::Instance().OnInitialization();
        engine::World::The().Host().StartRoutine(Managers::Magic()->Start());
        Reaches([] { return Managers::Magic()->IsRuning(); });
        Figure::Open();
        Figure& caster = Figure::Add(1, {0, 0, 0});
        Figure& target = Figure::Add(2, {0, 0, 1000});

        bullet->speed = 0.001f;
        bullet->targetType = eBulletMagicType::FollowTarget;
        bullet->curveX = bullet->curveY = bullet->curveZ = Wave(1);
        chain->duration = 1e6f;
        chain->vertexCount = kPoints;
        chain->bindStartBone = chain->bindEndBone = true;
        chain->minX = chain->minY = chain->minZ = Wave(1);
        chain->maxX = chain->maxY = chain->maxZ = Wave(2);
        burst->duration = 1e6f;
        int id = 0;
        for (MagicCfg* const cfg : {static_cast<MagicCfg*>(bullet.get()), static_cast<MagicCfg*>(chain.get()),
                                    static_cast<MagicCfg*>(burst.get())}) {
            cfg->id = ++id;
            cfg->prefab = "Effect/0300000001";
        }
        MagicManager& magices = *Managers::Magic();
        for (int i = 0; i < kBullets; ++i)
            magices.CreateBulletMagic(bullet, &caster, &target, {});
        for (int i = 0; i < kBursts; ++i)
            magices.CreateTargetMagic(burst, &target, {});
        for (int i = 0; i < kChains; ++i)
            magices.CreateChainMagic(chain.get(), &caster, &target);
        Reaches([&] {
            magices.Update();
            return std::ranges::all_of(magices.Magices(), [](const auto& magic) { return magic->IsDone(); });
        });
        if (magices.Magices().size() != kBullets + kBursts + kChains)
            throw std::runtime_error("the effects don't stay");
    }

    std::shared_ptr<BulletMagicCfg> bullet = std::make_shared<BulletMagicCfg>();
    std::shared_ptr<ChainMagicCfg> chain = std::make_shared<ChainMagicCfg>();
    std::shared_ptr<TargetMagicCfg> burst = std::make_shared<TargetMagicCfg>();
};

Stage& The()
{
    static Stage stage;
    return stage;
}

void Effects(benchmark::State& state)
{
    The();
    for (auto _ : state) {
        engine::Clock::BeginFrame();
        Managers::Magic()->Update();
        Managers::Magic()->LateUpdate();
    }
}

void EffectsByHand(benchmark::State& state)
{
    const BulletMagicCfg& bullet = *The().bullet;
    const ChainMagicCfg& chain = *The().chain;
    std::vector<glm::vec3> points(kPoints);
    float time = 0;
    for (auto _ : state) {
        time = std::fmod(time + 0.02f, 1.f);
        for (int i = 0; i < kBullets; ++i) {
            points[0] = {MathUtil::CurveEvaluate(bullet.curveX, time), MathUtil::CurveEvaluate(bullet.curveY, time),
                         MathUtil::CurveEvaluate(bullet.curveZ, time)};
            benchmark::DoNotOptimize(points.data());
        }
        for (int i = 0; i < kChains; ++i) {
            for (int k = 0; k < kPoints; ++k) {
                const float t = float(k) / (kPoints - 1);
                const auto between = [t](const AnimationCurve& min, const AnimationCurve& max) {
                    return glm::mix(MathUtil::CurveEvaluate(min, t), MathUtil::CurveEvaluate(max, t), 0.5f);
                };
                points[size_t(k)] = {between(chain.minX, chain.maxX), between(chain.minY, chain.maxY),
                                     between(chain.minZ, chain.maxZ)};
            }
            benchmark::DoNotOptimize(points.data());
        }
    }
}

// ---- Windows: a thousand that move by an eased action

constexpr int kWindows = 1000;
constexpr float kLength = 1000; // seconds

struct Moving {
    Moving()
    {
        desktop.Open();
        for (int i = 0; i < kWindows; ++i)
            windows.push_back(new RDWndBase("Window", desktop.GetDeskTopM()));
    }
    UIManager desktop;
    std::vector<RDWndBase*> windows;
};

void Actions(benchmark::State& state)
{
    Moving moving;
    for (RDWndBase* const window : moving.windows)
        window->runAction(
            action::Ease::create(action::MoveBy::create(kLength, RDPoint{5000, 5000}), "EaseExponentialInOut"));
    for (auto _ : state)
        ActionManager::Instance().update(0.001f);
    ActionManager::Instance().removeAllActions();
}

void ActionsByHand(benchmark::State& state)
{
    Moving moving;
    const action::EaseKind& ease = *action::EaseKind::Find("EaseExponentialInOut");
    float time = 0;
    for (auto _ : state) {
        time += 0.001f;
        for (RDWndBase* const window : moving.windows) {
            const int place = int(5000 * ease.curve(time / kLength, {}));
            window->SetPosM(place, place);
        }
    }
}

BENCHMARK(Effects);
BENCHMARK(EffectsByHand);
BENCHMARK(Actions);
BENCHMARK(ActionsByHand);

} // namespace

int main(int argc, char** argv)
{
    PrepareDesktop();
    return RunWithRatios(argc, argv, {{"Effects", "EffectsByHand", 4}, {"Actions", "ActionsByHand", 3}});
}
