// Skills that two roles show each other: timelines, effects, bullets and chains, and what is left of them afterwards.
#include "game/framework/modules.h"
#include "game/resources/testing/device_with_bundles.h"
#include "game/scene/main_camera.h"
#include "game/skills/magic_cache.h"
#include "game/skills/magic_manager.h"
#include "game/skills/skill_player.h"
#include "game/skills/testing/figure.h"
#include "sample/content/model_file.h"

#include <pugixml.hpp>

#include <algorithm>

#include <map>

using engine::Clock;
using engine::GameObject;

namespace {

// Builds a model in memory: a root with particles and, if asked for, one child with a line
// renderer, which tests reach as Child(0).
std::string Model(const sample::Json& particles, bool hasLine = false)
{
    sample::ModelFile file;
    const int root = file.AddNode("Effect");
    file.AddComponent(root, "ParticleSystem", particles);
    if (hasLine)
        file.AddComponent(file.AddNode("Line", root), "LineRenderer");
    return file.Bytes();
}

class SkillEffects : public DeviceWithBundles {
protected:
    // The first model plays once and is over after 0.5 seconds; the second loops, for tests whose
    // effects must not end on their own. The two figures stand 6 apart along z, the distance that
    // flights and chains below reckon with.
    SkillEffects()
    {
        AddBundle("03/a.enc", {{"0300000001.prefab", Model({{"loop", false}, {"duration", 0.5}, {"lifetime", 0.3}})},
                               {"0300000002.prefab", Model(sample::Json::object({{"loop", true}}), true)}});
        Start();
        Client::Instance().OnInitialization();
        engine::World::The().Host().StartRoutine(Managers::Magic()->Start());
        RunUntil([] { return Managers::Magic()->IsRuning(); });
        Figure::Open();
        Figure::Add(1, {0, 0, 0});
        Figure::Add(2, {0, 0, 6});
    }
    // All three outlive the fixture and would reach into the next test. Effects go before the
    // cache is cleared, because a destroyed effect may be put into it.
    ~SkillEffects() override
    {
        Magices().DestroyAllMagices();
        MagicCache::The().Clear();
        Figure::s_all.clear();
    }

    static MagicManager& Magices() { return *Managers::Magic(); }
    static Figure& Caster() { return *Figure::s_all.at(1); }
    // As a frame has them: the world, then roles, then effects.
    static void Pass(int count = 1)
    {
        for (int i = 0; i < count; ++i) {
            Frames(1);
            // Walks over a copy of the map, since a figure that came or left during a step would
            // break the iteration over the original.
            for (const auto& [id, figure] : std::map(Figure::s_all))
                figure->UpdateSkill();
            Magices().Update();
            Magices().LateUpdate();
        }
    }
    // Until the models of all that is there have come.
    static void PassUntilLoaded()
    {
        // Checks before it steps, so models that are there already cost no frame, and an empty
        // list counts as loaded. The limit turns a model that never comes into a failure instead
        // of an endless loop.
        for (int i = 0; i < 3000; ++i, Pass())
            if (std::ranges::all_of(Magices().Magices(), [](const auto& magic) { return magic->IsDone(); }))
                return;
        ADD_FAILURE() << "the models don't come";
    }
    // Reckons with 50 frames a second and rounds to the nearest: 0.08 seconds are 4 steps, 0.44
    // are 22.
    static void PassSeconds(double seconds) { Pass(int(seconds * 50 + 0.5)); }

    template <class Cfg>
    static std::shared_ptr<Cfg> Config(int32_t id, const char* model = "Effect/0300000001")
    {
        const auto cfg = std::make_shared<Cfg>();
        cfg->id = id;
        cfg->prefab = model;
        return cfg;
    }
    // Registers the row, because a cast finds it by its id alone; each caller takes an id of its
    // own. A reading error comes back as text and fails the test.
    static const SkillEffectCfg& Skill(int32_t id, const std::string& events)
    {
        pugi::xml_document file;
        file.load_string(("<content id='" + std::to_string(id) + "'>" + events + "</content>").c_str());
        auto* const cfg = new SkillEffectCfg; // as rows of tables, it stays
        EXPECT_EQ(SkillEffectCfg::Layout().FromXml(cfg, file.document_element()), "");
        SkillEffectCfgMgr::Instance().AddTemplate(*cfg);
        return *cfg;
    }
    // The id must be registered before, as the null for an unknown one would be dereferenced here.
    // The result belongs to the caster's list and goes with the step in which it ends.
    static SkillPlayer& Cast(const SkillEffectCfg& cfg, float speed = 1)
    {
        return *Caster().UseSkillEffect(cfg.m_Id, {0, 0, 6}, {2}, nullptr, 2, speed);
    }
};

// ---- Timelines

TEST_F(SkillEffects, AreReadWithTheirEvents)
{
    const SkillEffectCfg& cfg = Skill(100, R"x(
        <event type="SkillEffectData" eventTime="0.25" magic="5"/>
        <event type="SkillEffectData" magic="5" magicScale="0.5" isTarget="True"/>
        <event type="SkillDynamicPathData" magic="5" startdir="(1,2,3)" speed="2~3"/>
        <event eventTime="1"/>
        <event type="SkillShakeData" duration="1" strengthX="((0,0,0,0,1),(0,0,0,2,3))"/>
        <event type="SkillMaterialData" duration="1"><property Name="_Alpha" Type="0" Value="((0,0,0,0,1))"/></event>)x");
    // Six events are written and the fourth has no type, so the shake gets index 3 and the
    // material index 4.
    ASSERT_EQ(cfg.m_Events.size(), 5u) << "one without a type is passed over";
    const auto& effect = dynamic_cast<const SkillEffectData&>(*cfg.m_Events[0]);
    EXPECT_EQ(effect.m_EventTime, 0.25f);
    // The first event gives no magicScale, so this is the default.
    EXPECT_EQ(effect.magicScale, 1);
    EXPECT_EQ(dynamic_cast<const SkillEffectData&>(*cfg.m_Events[1]).magicScale, 0.5f);
    EXPECT_TRUE(dynamic_cast<const SkillEffectData&>(*cfg.m_Events[1]).isTarget);
    EXPECT_EQ(dynamic_cast<const SkillDynamicPathData&>(*cfg.m_Events[2]).startdir, glm::vec3(1, 2, 3));
    // The second key ends in 2,3: at 2 the curve has the value 3.
    EXPECT_EQ(dynamic_cast<const SkillShakeData&>(*cfg.m_Events[3]).strengthX.Evaluate(2), 3);
    EXPECT_EQ(dynamic_cast<const SkillMaterialData&>(*cfg.m_Events[4]).properties.size(), 1u);

    // A type that nobody knows gives an error text, unlike a missing one.
    pugi::xml_document bad;
    bad.load_string("<content id='1'><event type='Dance'/></content>");
    SkillEffectCfg broken;
    EXPECT_NE(SkillEffectCfg::Layout().FromXml(&broken, bad.document_element()), "");
}

// Both speeds multiply: the first animation plays at 1 * 2, the second at 2 * 2. The second is due
// at 1 on the timeline, which double speed reaches after about 25 frames of 0.02 seconds.
TEST_F(SkillEffects, PlayTheirEventsInTime)
{
    const SkillEffectCfg& cfg = Skill(101, R"x(<event type="SkillAnimationData" animation="6" duration="0.4"/>
        <event type="SkillAnimationData" eventTime="1" animation="7" speed="2"/>)x");
    const SkillPlayer& skill = Cast(cfg, 2);
    // Before its first step a timeline doesn't count as over, as its events have no players yet.
    EXPECT_FALSE(skill.IsAnimationEnd());
    Pass();
    EXPECT_EQ(Caster().action, AVATARACTION_PHYATT);
    EXPECT_EQ(Caster().actionSpeed, 2);
    // 22 frames at double speed bring the timeline to 0.88, short of the second event.
    PassSeconds(0.44);
    EXPECT_EQ(Caster().action, AVATARACTION_PHYATT);
    EXPECT_FALSE(skill.IsAnimationEnd()) << "one is still to come";
    PassSeconds(0.08); // the timeline's second, at double speed
    EXPECT_EQ(Caster().action, AVATARACTION_MAGIC);
    EXPECT_EQ(Caster().actionSpeed, 4);
    // From here on `skill` must not be read: the list drops the timeline when it ends.
    PassSeconds(0.4);
    EXPECT_TRUE(Caster().SkillPlayers().empty());
}

// SkillState can be set after the cast, because events are chosen in each step and none has been
// made yet. State 1 takes the two moves, which are over within one step, and leaves the animation
// at index 2 unplayed.
TEST_F(SkillEffects, AreSplitByTheServersAnswer)
{
    const SkillEffectCfg& cfg = Skill(102, R"x(<event type="SkillMoveData"/><event type="SkillMoveData"/>
        <event type="SkillAnimationData" animation="6"/>)x");
    Cast(cfg).SkillState = 1;
    Pass();
    EXPECT_TRUE(Caster().SkillPlayers().empty());
    EXPECT_EQ(Caster().action, AVATARACTION_STAND);
    Cast(cfg).SkillState = 2;
    Pass();
    EXPECT_EQ(Caster().action, AVATARACTION_PHYATT);
    // The timeline is still there and its animation goes on, yet in state 2 the answer is true
    // from the first step.
    EXPECT_TRUE(Caster().NewestSkill()->IsAnimationEnd());
}

TEST_F(SkillEffects, LeaveNothingBehindWhenTheirCasterGoes)
{
    const NodeRef<MainCamera> camera = Node::Make<MainCamera>();
    // Nine seconds keep these events from ending by themselves, so what is undone below was undone
    // by ClearSkillEffect.
    const SkillEffectCfg& cfg = Skill(103, R"x(<event type="SkillHideData" duration="9" isTarget="1"/>
        <event type="SkillShakeData" duration="9" strengthX="((0,0,0,0,1))"/>
        <event type="SkillSpecialEventData" duration="9" specialEventType="Test"/>)x");
    Cast(cfg);
    Pass();
    EXPECT_FALSE(Figure::s_all.at(2)->active());
    // The curve stays at 1; abs leaves the direction of the shake open.
    EXPECT_EQ(std::abs(camera->ShakeOffset.x), 1);
    Caster().ClearSkillEffect();
    EXPECT_TRUE(Figure::s_all.at(2)->active());
    EXPECT_EQ(camera->ShakeOffset, glm::vec3(0));
    EXPECT_TRUE(Caster().SkillPlayers().empty());

    // This one runs out by time: 0.3 seconds are 15 frames, past its duration of 0.2.
    Cast(Skill(104, R"x(<event type="SkillSpecialEventData" duration="0.2" specialEventType="Test"/>)x"));
    PassSeconds(0.3);
    EXPECT_TRUE(Caster().SkillPlayers().empty()) << "a special event ends, too";
}

// ---- Effects

TEST_F(SkillEffects, EffectsEndWithTheirModelsTime)
{
    const auto cfg = Config<TargetMagicCfg>(1);
    Magic* const magic = Magices().CreateTargetMagic(cfg, &Caster(), {});
    ASSERT_TRUE(magic);
    EXPECT_NE(magic->MagicID, 0u);
    // Held beside the raw pointer, which can't tell when the effect is over, while a MagicRef then
    // gives none.
    const MagicRef held = magic;
    EXPECT_EQ(magic->parentGO(), Caster().go());
    EXPECT_EQ(magic->TargetId, 1u);
    PassUntilLoaded();
    // No time is set in the configuration here, so it comes from the particles: their duration of
    // 0.5, without the lifetime of 0.3.
    EXPECT_EQ(magic->CalcDuration(), 0.5f);
    PassSeconds(0.6);
    EXPECT_TRUE(Magices().Magices().empty());
    EXPECT_FALSE(held);
}

TEST_F(SkillEffects, EffectsWithoutAModelEnd)
{
    // No bundle here has the first model, and the other two names hold no number at all. An effect
    // is created all the same, and has to be gone within five frames instead of waiting for its
    // model.
    for (const char* model : {"Effect/0300000099", "Effect/short", "Effect/no-number!"}) {
        Magic* const magic = Magices().CreateMagic(model, 0, nullptr, {});
        ASSERT_TRUE(magic) << model;
        Pass(5);
        EXPECT_TRUE(Magices().Magices().empty()) << model;
    }
    EXPECT_FALSE(Magices().CreateMagic(12345, 0, nullptr, {})) << "an unknown configuration";
    EXPECT_FALSE(Magices().CreateTargetMagic(Config<TargetMagicCfg>(1), nullptr, {})) << "nobody to hang it on";
}

TEST_F(SkillEffects, UsedEffectsBeginAnew)
{
    const auto cfg = Config<TargetMagicCfg>(3);
    // With a place in the world no target is needed, so null does here.
    cfg->targetType = eTargetMagicType::WorldPos;
    Magic* const first = Magices().CreateTargetMagic(cfg, nullptr, {1, 0, 0});
    const uint64_t number = first->MagicID;
    const MagicRef held = first;
    // What is set from here on has to be undone before the object serves again; a scale of 0 left
    // over would hide the next effect.
    first->IsPersistent = true;
    first->LifeCycle = 5;
    first->EffectScale = 0;
    first->Speed = 3;
    first->UpdateScaleSpeed();
    PassUntilLoaded();
    // Looks the particles up anew on each call. `first` stays usable for that, as the cache keeps
    // the object and hands it out again as `second`.
    const auto particles = [&] { return first->Model()->Get<engine::ParticleSystem>(); };
    particles()->playsByItself = false; // as many of them
    first->SetLayer(5);
    GameObject::Create("Ribbon", first->go());
    Magices().DestroyMagic(first);
    EXPECT_FALSE(held);
    EXPECT_EQ(MagicCache::The().Count(), 1u);

    Magic* const second = Magices().CreateTargetMagic(cfg, nullptr, {2, 0, 0});
    EXPECT_EQ(second, first);
    EXPECT_TRUE(second->IsDone()) << "the model is there already";
    // The object is the same, so only the new number tells an old holder that his effect is over.
    EXPECT_NE(second->MagicID, number);
    EXPECT_FALSE(held) << "it is another's now";
    EXPECT_FALSE(second->IsPersistent);
    EXPECT_EQ(second->LifeCycle, 0);
    EXPECT_EQ(second->localScale(), glm::vec3(1));
    EXPECT_EQ(second->GetPosition(), glm::vec3(2, 0, 0));
    EXPECT_EQ(second->Model()->layer, 0);
    EXPECT_FALSE(second->FindChildByName("Ribbon", true)) << "it was the first one's";
    Pass();
    EXPECT_TRUE(particles()->IsAlive());
    // With the step before, these are 21 frames or 0.42 seconds, just short of the model's 0.5;
    // ten more make 0.62.
    PassSeconds(0.4);
    EXPECT_FALSE(Magices().Magices().empty());
    PassSeconds(0.2);
    EXPECT_TRUE(Magices().Magices().empty());
    PassSeconds(61);
    EXPECT_EQ(MagicCache::The().Count(), 0u) << "nobody wanted it for a minute";
}

// Whatever was done to the one before it.
TEST_F(SkillEffects, EachEffectLooksAsTheFirst)
{
    const auto cfg = Config<TargetMagicCfg>(10, "Effect/0300000002");
    const auto show = [&] {
        Magic* const magic = Magices().CreateTargetMagic(cfg, &Caster(), {});
        PassUntilLoaded();
        return magic;
    };
    // Writes the whole tree as text, so that one comparison covers it and a failure shows where it
    // differs. The inner lambda gets itself as an argument, since it can't name itself.
    const auto look = [](const Magic& magic) {
        std::string text;
        const auto add = [&](const auto& self, const GameObject& object) -> void {
            const engine::Transform& place = object.Place();
            text += fmt::format("{} {} {} {} {} {} {}", object.Name(), object.tag, object.layer,
                                object.IsActiveInTree(), place.Position().x, place.Rotation().w, place.Scale().y);
            for (const auto& component : object.Components()) {
                text += fmt::format(" [{}", component->IsLive());
                if (const auto* const one = dynamic_cast<const engine::ParticleSystem*>(component.get()))
                    text +=
                        fmt::format(" {} {} {} {}", one->rate, one->loop, one->playbackSpeed, one->Particles().size());
                if (const auto* const one = dynamic_cast<const engine::LineRenderer*>(component.get()))
                    text += fmt::format(" {} {} {}", one->width, one->colour.g, one->points.size());
                text += ']';
            }
            text += '\n';
            for (size_t i = 0; i < object.ChildCount(); ++i)
                self(self, *object.Child(i));
        };
        add(add, *magic.go());
        return text;
    };
    const std::string asNew = look(*show());
    // Each round spoils the one effect in the list, destroys it and shows the next. The round also
    // varies the case: in round 1 the model is switched off, and 0, 1 or 2 frames pass before the
    // reuse.
    for (int round = 0; round < 3; ++round) {
        Magic* const magic = Magices().Magices().front().Get();
        magic->Speed = 2;
        magic->EffectScale = 3;
        magic->UpdateScaleSpeed();
        magic->SetLayer(5);
        magic->SetPosition({1, 2, 3});
        GameObject* const model = magic->Model();
        // Whoever still holds the model must lose it with DestroyMagic, or he could reach into the
        // next effect.
        const engine::Ref<GameObject> held = model;
        model->SetActive(round != 1);
        model->Place().SetRotation({0, 1, 0, 0});
        model->tag = "worn";
        // A high rate fills the system during the ten frames below; particles left over would show
        // in the count that `look` writes.
        model->Get<engine::ParticleSystem>()->rate = 500;
        auto* const line = model->Child(0)->Get<engine::LineRenderer>();
        line->points.resize(7);
        line->colour = glm::vec4(0);
        GameObject::Create("Ribbon", model->Child(0));
        Pass(10);
        Magices().DestroyMagic(magic);
        EXPECT_FALSE(held);
        Pass(round); // at once, and later
        EXPECT_EQ(look(*show()), asNew);
    }
    Magices().DestroyAllMagices();
}

TEST_F(SkillEffects, OnlyTheNewestEffectsStay)
{
    const auto cfg = Config<MagicCfg>(4, "Effect/0300000002");
    // The x of each effect is its number, which tells below who stayed.
    for (int i = 0; i < 150; ++i)
        Magices().CreateAvatarMagic(cfg.get(), 9, nullptr, {float(i), 0, 0});
    Magices().CreateMagic("Effect/0300000002", 9, nullptr, {});
    Pass(2);
    // Of the 150, numbers 49 to 149 are left, which makes 101; the one created by its path is the
    // 102nd. The oldest went first, so number 49 is at the front.
    EXPECT_EQ(Magices().Magices().size(), 102u);
    EXPECT_EQ(Magices().Magices().front()->GetPosition().x, 49);
    Magices().DestroyAllMagices(); // before their settings end
}

TEST_F(SkillEffects, EffectsTravelToTheirGoal)
{
    // On a line through the origin, and one that ends where it begins.
    for (const glm::vec3 to : {glm::vec3(2, 0, 2), glm::vec3(-1, 0, -1)}) {
        Magic* const magic = Magices().CreateMagic("Effect/0300000002", 0, nullptr, {-1, 0, -1});
        PassUntilLoaded();
        // The speed is in thousandths of a unit per second: 2000 covers 1 unit in half a second.
        magic->SetTracePoint({-1, 0, -1}, to, 2000);
        const float before = glm::distance(magic->GetPosition(), to);
        PassSeconds(0.5);
        // The first way is about 4.24 long, so 3.24 remain. In the second case start and goal are
        // equal, and max keeps the expected rest at 0 instead of -1.
        EXPECT_NEAR(glm::distance(magic->GetPosition(), to), std::max(before - 1, 0.f), 0.01f);
        PassSeconds(3);
        EXPECT_EQ(magic->GetPosition(), to);
    }
}

// ---- Bullets and chains

TEST_F(SkillEffects, BulletsFlyAndBurst)
{
    const auto cfg = Config<BulletMagicCfg>(5, "Effect/0300000002");
    cfg->startBone = "hand";
    cfg->targetType = eBulletMagicType::FollowTarget;
    cfg->speed = 10;
    cfg->endPrefab = "Effect/0300000001";
    cfg->trailPrefab = "Effect/0300000002";
    cfg->trailDuration = 0.2f;
    // Aside by 1 at half the way and back to 0 at both ends, so the bow is widest around the
    // middle.
    cfg->curveX.keys = {{0, 0, 0, 0}, {0.5f, 1, 0, 0}, {1, 0, 0, 0}};
    BulletMagic* const bullet = Magices().CreateBulletMagic(cfg, &Caster(), SkillRole::Find(2), {});
    ASSERT_TRUE(bullet);
    const MagicRef held = bullet;
    // 6 units at speed 10 take 0.6 seconds, and the trail adds 0.2.
    EXPECT_NEAR(bullet->CalcDuration(), 0.8f, 0.01f);
    // 16 frames carry it about 3.2 units, a little past the middle.
    PassSeconds(0.32);
    EXPECT_NEAR(bullet->GetPosition().z, 3, 0.3f);
    EXPECT_NEAR(bullet->GetPosition().x, 1, 0.05f) << "in a bow";
    // FollowTarget goes by where the target is now, so the bullet has to arrive at 8 and not at 6.
    Figure::s_all.at(2)->SetPosition({0, 0, 8}); // it steps back
    PassSeconds(0.5);
    EXPECT_NEAR(bullet->GetPosition().z, 8, 0.01f);
    EXPECT_TRUE(held) << "its trail still fades";
    PassSeconds(1);
    EXPECT_TRUE(Magices().Magices().empty());
    EXPECT_EQ(MagicCache::The().Count(), 1u);
}

TEST_F(SkillEffects, CutOffBulletsGiveTheCameraBack)
{
    const NodeRef<MainCamera> camera = Node::Make<MainCamera>();
    const auto cfg = Config<BulletMagicCfg>(6);
    cfg->targetType = eBulletMagicType::CameraFollow;
    // At this speed the 6 units take 6 seconds, so after five frames the bullet is still on its
    // way when it is destroyed.
    cfg->speed = 1;
    cfg->trailPrefab = "Effect/0300000002";
    for (const uint64_t caster : {1, 2}) { // another's bullet doesn't move it
        // 3 - caster is the other figure: 2 for 1, and 1 for 2.
        Magices().CreateBulletMagic(cfg, SkillRole::Find(caster), SkillRole::Find(3 - caster), {});
        Pass(5);
        EXPECT_EQ(camera->TargetPos() != glm::vec3(0), caster == 1);
        Magices().DestroyAllMagices();
        EXPECT_EQ(camera->TargetPos(), glm::vec3(0));
    }
    EXPECT_EQ(cfg->targetType, eBulletMagicType::CameraFollow) << "the configuration is everybody's";
}

TEST_F(SkillEffects, ChainsHangBetweenTwo)
{
    const auto cfg = Config<ChainMagicCfg>(7, "Effect/0300000002");
    cfg->duration = 1;
    cfg->vertexCount = 5;
    cfg->bindEndBone = true;
    cfg->moveY.count = 2;
    const engine::AnimationCurve one{{{0, 1, 0, 0}}}, three{{{0, 3, 0, 0}}};
    cfg->moveY.frames = {{0.2f, one}, {0.6f, three}};
    // Before the first frame at 0.2 nothing moves. 0.4 is halfway from 0.2 to 0.6 and so mixes 1
    // and 3 to 2; after the last frame its value stays.
    EXPECT_EQ(ChainMagic::MoveLerp(cfg->moveY, 0.5f, 0.1f), 0);
    EXPECT_NEAR(ChainMagic::MoveLerp(cfg->moveY, 0.5f, 0.4f), 2, 1e-5f);
    EXPECT_EQ(ChainMagic::MoveLerp(cfg->moveY, 0.5f, 2), 3);
    // An empty first curve isn't mixed in as 0: the second counts in full, 3 and not 0.3.
    EXPECT_EQ(ChainMagic::CurveLerp({}, three, 0.5f, 0.1f), 3);
    // Without movement the chain hangs straight, so the points below can be told exactly.
    cfg->moveY.count = 0;

    ChainMagic* const chain = Magices().CreateChainMagic(cfg.get(), &Caster(), SkillRole::Find(2));
    PassUntilLoaded();
    Pass();
    std::vector<engine::LineRenderer*> lines;
    chain->go()->GetAll(lines);
    ASSERT_EQ(lines[0]->points.size(), 5u);
    // Of the points 0 to 4, number 2 is the middle of the 6 units.
    EXPECT_EQ(lines[0]->points[2], glm::vec3(0, 0, 3));
    Figure::s_all.at(2)->SetPosition({8, 0, 0});
    Pass();
    // Points are in the chain's own space, so the last one is taken into the world before it is
    // compared with the target's new place.
    const glm::vec3 end = chain->go()->Place().ToWorld() * glm::vec4(lines[0]->points[4], 1);
    EXPECT_NEAR(glm::distance(end, glm::vec3(8, 0, 0)), 0, 1e-4f);
    PassSeconds(1);
    EXPECT_TRUE(Magices().Magices().empty());
}

// Whoever dies, leaves or is sent elsewhere in the middle of it.
TEST_F(SkillEffects, TenThousandCastsLeaveTheMemoryAsItWas)
{
    // Counts the roots and their direct children; what lies deeper isn't seen.
    const auto objects = [] {
        size_t count = 0;
        for (size_t i = 0; i < engine::World::The().RootCount(); ++i)
            count += 1 + engine::World::The().Root(i)->ChildCount();
        return count;
    };
    const SkillEffectCfg& cfg =
        Skill(105, R"x(<event type="SkillAnimationData" animation="6"/><event type="SkillSpecialEventData"/>)x");
    const auto bullet = Config<BulletMagicCfg>(8);
    bullet->speed = 30;
    bullet->targetType = eBulletMagicType::TargetPos;
    bullet->endPrefab = "Effect/0300000001";
    const auto burst = Config<TargetMagicCfg>(9);
    size_t most = 0, early = 0;
    // Four casts pile up for each frame. The periods 97, 501, 211 and 4 share no factor, so
    // clearing, destroying and replacing fall together with the frames in changing ways; at 0 all
    // of them happen.
    for (int i = 0; i < 10000; ++i) {
        Cast(cfg);
        Magices().CreateBulletMagic(bullet, &Caster(), SkillRole::Find(2), {});
        Magices().CreateTargetMagic(burst, SkillRole::Find(2), {});
        if (i % 97 == 0)
            Caster().ClearSkillEffect();
        if (i % 501 == 0)
            Magices().DestroyAllMagices();
        if (i % 211 == 0) {
            // The new figure has the same id 2, while bullets and bursts made before may still
            // refer to the one that left.
            Figure::s_all.at(2)->Leave();
            Figure::Add(2, {0, 0, 6});
        }
        if (i % 4 == 0)
            Pass();
        most = std::max(most, objects());
        // The peak of the first 2001 rounds has to do for the other 7999 as well, but for a tenth;
        // objects left over from each cast would soon exceed it.
        if (i == 2000)
            early = most;
    }
    EXPECT_LE(most, early + early / 10);
    // A flight of 6 units at speed 30 takes 0.2 seconds and a burst 0.5, so three seconds outlast
    // both.
    PassSeconds(3);
    EXPECT_TRUE(Magices().Magices().empty());
    EXPECT_TRUE(Caster().SkillPlayers().empty());
}

} // namespace
