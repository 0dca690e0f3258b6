// Avatars dressed, moved and given up, with models that come over several frames.
#include "game/models/after_image_manager.h"
#include "game/models/animation_script.h"
#include "game/models/audio_define.h"
#include "game/models/avatar.h"
#include "game/models/material_property.h"
#include "game/models/rotate_head.h"
#include "game/resources/testing/device_with_bundles.h"
#include "sample/content/model_file.h"

#include "engine/world/model_renderer.h"

#include <gmock/gmock.h>

#include <functional>
#include <thread>

using engine::GameObject;
using engine::ModelRenderer;

namespace {

constexpr sample::Bone kBones[] = {
    {"Hips", "", {0, 1, 0}, {0, 1.2f, 0}},
    {"Hair", "Hips", {0, 1.6f, 0}, {0, 1.6f, 0}, true},
    {"Wing", "Hips", {0, 1.3f, 0}, {0, 1.3f, 0}, true},
    {"Rhand", "Hips", {0.3f, 1, 0}, {0.3f, 1, 0}, true},
};

std::string Body()
{
    sample::ModelFile file;
    const int root = file.AddNode("Body");
    file.AddSkeleton(root, kBones);
    sample::Solid shape;
    shape.Ball({0, 1, 0}, glm::vec3(0.3f), glm::vec3(1), 6);
    Bend(shape, kBones, {"Hips"});
    file.DrawBent("Skin", root, shape, {});
    const auto still = [](sample::Pose&, float) {};
    file.AddMotion({"Stand", 1, still}, kBones);
    file.AddMotion({"Attack", 0.4f, still}, kBones);
    file.AddMotion({"Hurt", 0.02f, still}, kBones);
    file.AddComponent(root, "Collider", {{"shape", "capsule"}, {"middle", {0, 1, 0}}, {"radius", 0.4f}, {"height", 2}});
    return file.Bytes();
}

std::string Part()
{
    sample::ModelFile file;
    sample::Solid shape;
    shape.Ball(glm::vec3(0), glm::vec3(0.1f), glm::vec3(1), 6);
    file.Draw(file.AddNode("Part"), shape, {});
    return file.Bytes();
}

class Models : public DeviceWithBundles {
protected:
    static constexpr uint32_t kMan = 8001, Crab = 6101, kHair = 7001, kSword = 6001, kWings = 9001, kShield = 6004;

    Models()
    {
        AddBundle("08/a.enc", {{"08001.prefab", Body()}, {"06101.prefab", Body()}});
        AddBundle("07/a.enc", {{"07001.prefab", Part()}, {"06001.prefab", Part()}});
        AddBundle("09/a.enc", {{"09001.prefab", Part()}, {"06004.prefab", Part()}});
        Start();
        m_stand = GameObject::Create("Stand");
    }

    NodeRef<Avatar> Make(bool isHumanoid = true)
    {
        const NodeRef<Avatar> avatar = Node::Make<Avatar>("Avatar", m_stand);
        avatar->IsHumanoid = isHumanoid;
        return avatar;
    }
    NodeRef<Avatar> MakeDressed()
    {
        const NodeRef<Avatar> avatar = Make();
        avatar->LoadModel(std::to_string(kMan));
        RunUntil([&] { return avatar->IsDone(); });
        return avatar;
    }
    static bool IsShown(Avatar& avatar, int part)
    {
        const AvatarComponent* component = avatar.GetAvatarComponent(part, false);
        return component && component->Model();
    }
    static size_t Slots(const Avatar& avatar)
    {
        std::vector<ModelRenderer*> renderers;
        avatar.go()->GetAll(renderers);
        size_t count = 0;
        for (const ModelRenderer* renderer : renderers)
            count += renderer->Materials().size();
        return count;
    }
    size_t Requests() const
    {
        size_t count = 0;
        for (const auto& [name, row] : AssetInfoDataPool::Instance().Data())
            count += Modules::Bundle()->GetAssetRequest(name) != nullptr;
        return count;
    }
    static size_t Objects()
    {
        const auto count = [](const auto& self, const GameObject& object) -> size_t {
            size_t sum = 1;
            for (size_t i = 0; i < object.ChildCount(); ++i)
                sum += self(self, *object.Child(i));
            return sum;
        };
        size_t sum = 0;
        for (size_t i = 0; i < engine::World::The().RootCount(); ++i)
            sum += count(count, *engine::World::The().Root(i));
        return sum;
    }

    GameObject* m_stand = nullptr;
};

TEST_F(Models, WhatIsGivenUpWhileItLoadsLeavesNothing)
{
    struct Case {
        const char* name;
        std::function<void(Avatar&)> giveUp;
    };
    const Case cases[] = {
        {"destroyed", [](Avatar&) {}},
        {"without a model again", [](Avatar& avatar) { avatar.DestroyModel(); }},
        {"changed ten times in a frame",
         [](Avatar& avatar) {
             for (int i = 0; i < 10; ++i) {
                 avatar.LoadModel(std::to_string(i % 2 ? kMan : Crab));
                 avatar.SetAvatarComponent(AVATAR_WEAP, i % 2 ? kSword : kShield, 1);
             }
         }},
        {"its object went before", [](Avatar& avatar) { avatar.DestroyObj(); }},
    };
    Frames(5);
    const size_t objects = Objects();
    for (const Case& one : cases)
        for (int frames = 0; frames < 8; ++frames) {
            SCOPED_TRACE(fmt::format("{}, after {} frames", one.name, frames));
            const NodeRef<Avatar> avatar = Make();
            avatar->LoadModel(std::to_string(kMan));
            avatar->SetAvatarComponent(AVATAR_ARMET, kHair, 1);
            avatar->SetAvatarComponent(AVATAR_WEAP, kSword, 1);
            Frames(frames);
            one.giveUp(*avatar);
            Frames(frames);
            avatar->Destroy();
            Frames(5);
            for (int i = 0; i < 5000 && Requests(); ++i) { // until the workers had their turn
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
                Frames(1);
            }
            EXPECT_EQ(Requests(), 0u);
            EXPECT_EQ(Objects(), objects);
        }
}

TEST_F(Models, PartsHangOnTheirBonesWhoeverComesFirst)
{
    for (const bool bodyFirst : {true, false}) {
        const NodeRef<Avatar> avatar = Make();
        const auto dress = [&] {
            avatar->SetAvatarComponent(AVATAR_ARMET, kHair, protocol::gender_male);
            avatar->SetAvatarComponent(AVATAR_WING, 9999, protocol::gender_male); // there is none
            avatar->SetAvatarComponent(AVATAR_WEAP, kSword, protocol::gender_male);
            avatar->SetAvatarComponent(AVATAR_SHIELD, kShield, protocol::gender_male); // the body has no left hand
        };
        if (!bodyFirst) {
            dress();
            Frames(20);
            EXPECT_TRUE(IsShown(*avatar, AVATAR_WEAP)) << "loaded, and waits";
        }
        avatar->SetModelObject(nullptr);
        avatar->LoadModel(std::to_string(kMan));
        RunUntil([&] { return avatar->IsDone(); });
        dress();
        Frames(20);
        EXPECT_TRUE(IsShown(*avatar, AVATAR_ARMET));
        EXPECT_FALSE(IsShown(*avatar, AVATAR_WING));
        EXPECT_FALSE(IsShown(*avatar, AVATAR_SHIELD));
        ASSERT_TRUE(IsShown(*avatar, AVATAR_WEAP));
        EXPECT_EQ(avatar->GetAvatarComponent(AVATAR_WEAP, false)->Model()->Parent()->Name(), "Rhand");
        avatar->SetAvatarComponent(AVATAR_WEAP, 0, protocol::gender_male);
        EXPECT_FALSE(IsShown(*avatar, AVATAR_WEAP));
        EXPECT_TRUE(avatar->GetAvatarComponent(AVATAR_WEAP, false));
        avatar->Destroy();
    }
}

TEST_F(Models, HatsSitLowerOnWomen)
{
    const NodeRef<Avatar> avatar = Make();
    for (const auto& [id, gender, z] : {std::tuple{7600u, protocol::gender_female, -0.05f},
                                        {7600u, protocol::gender_male, 0.f},
                                        {7000u, protocol::gender_female, 0.f},
                                        {6999u, protocol::gender_female, -0.05f}}) {
        avatar->SetAvatarComponent(AVATAR_ARMET, id, gender);
        EXPECT_EQ(avatar->GetAvatarComponent(AVATAR_ARMET, false)->Offset.z, z) << id;
    }
    avatar->Destroy();
}

TEST_F(Models, EffectsComeOnceAndLastOverTheNextModel)
{
    const NodeRef<Avatar> avatar = MakeDressed();
    const auto outline = [](float alpha) { return AvatarLook{.outline = {1, 0, 0, alpha}}; };
    struct Case {
        const char* name;
        std::function<void()> on, off;
        size_t slots;
    };
    for (const Case& one :
         {Case{"outline", [&] { avatar->SetLook(outline(1)); }, [&] { avatar->SetLook(outline(0)); }, 2},
          {"rim", [&] { avatar->EnableRim(); }, [&] { avatar->DisableRim(); }, 1},
          {"shadow", [&] { avatar->EnableShadow(); }, [&] { avatar->DisableShadow(); }, 1},
          {"pointer", [&] { avatar->EnableMouseOn(); }, [&] { avatar->DisableMouseOn(); }, 1}}) {
        SCOPED_TRACE(one.name);
        const size_t plain = Slots(*avatar);
        for (int i = 0; i < 3; ++i)
            one.on();
        EXPECT_EQ(Slots(*avatar), plain + one.slots);
        avatar->LoadModel(std::to_string(avatar->ModelID() == std::to_string(kMan) ? Crab : kMan));
        RunUntil([&] { return avatar->IsDone(); });
        EXPECT_EQ(Slots(*avatar), plain + one.slots);
        one.off();
        EXPECT_EQ(Slots(*avatar), plain);
    }
    avatar->Destroy();
}

TEST_F(Models, EachGroupShowsItsLastMaterial)
{
    const NodeRef<Avatar> avatar = MakeDressed();
    std::vector<ModelRenderer*> renderers;
    const auto expectOver = [&](std::vector<std::shared_ptr<engine::Material>> materials) {
        renderers.clear();
        avatar->go()->GetAll(renderers);
        materials.insert(materials.begin(), renderers.at(0)->FirstMaterial());
        EXPECT_EQ(renderers.at(0)->Materials(), materials);
    };
    const auto frost = engine::Material::Create("Rim"), moss = engine::Material::Create("Rim"),
               dust = engine::Material::Create("Rim");
    avatar->AddMaterial(frost, 7, true);
    avatar->AddMaterial(moss, 7, true);
    avatar->AddMaterial(dust, 8, true);
    avatar->AddMaterial(moss, 7, true); // again
    expectOver({dust, moss});
    avatar->LoadModel(std::to_string(Crab));
    RunUntil([&] { return avatar->IsDone(); });
    expectOver({dust, moss});
    EXPECT_TRUE(avatar->RemoveMaterial(moss, 7));
    EXPECT_FALSE(avatar->RemoveMaterial(moss, 7));
    expectOver({frost, dust});
    avatar->RemoveAllMaterials();
    expectOver({});
    avatar->Destroy();
}

// Whoever gets on, dresses or gets off meanwhile: what he looks like is what he was told last.
TEST_F(Models, ALookLiesOnAllThatAnAvatarWears)
{
    const NodeRef<Avatar> mount = MakeDressed(), rider = MakeDressed();
    const auto materials = [](const Avatar& avatar) {
        std::vector<ModelRenderer*> renderers;
        avatar.go()->GetAll(renderers);
        std::vector<std::shared_ptr<engine::Material>> all;
        for (const ModelRenderer* renderer : renderers)
            all.push_back(renderer->FirstMaterial());
        return all;
    };
    const auto expectLook = [&](const Avatar& avatar, const AvatarLook& look) {
        for (const std::shared_ptr<engine::Material>& one : materials(avatar)) {
            EXPECT_EQ(one->Get("_StatusColor").r, look.colour.r);
            EXPECT_EQ(one->Get("_Alpha").x, look.alpha);
            EXPECT_EQ(one->Get("_OccludeColor").a > 0, look.shinesThrough);
            EXPECT_EQ(one->Shader().ends_with("-transparent"), look.alpha < 1);
        }
    };
    const auto own = materials(*rider);
    const AvatarLook green{.colour = {0.5f, 1, 0.5f, 1}}, hidden{.alpha = 0.5f}, behind{.shinesThrough = true},
        both{.alpha = 0.5f, .shinesThrough = true};
    rider->SetParentGO(mount->Model());
    for (const AvatarLook& look : {green, both, hidden, behind, green}) {
        mount->SetLook(look);
        rider->SetLook(look);
        rider->SetAvatarComponent(AVATAR_WEAP, kSword, 1);
        RunUntil([&] { return IsShown(*rider, AVATAR_WEAP); });
        EXPECT_EQ(materials(*rider).size(), own.size() + 1);
        expectLook(*mount, look);
        rider->SetAvatarComponent(AVATAR_WEAP, 0, 1);
    }
    rider->SetParentGO(m_stand);
    mount->SetLook({});
    expectLook(*rider, green);
    rider->SetLook({});
    EXPECT_EQ(materials(*rider), own);
    mount->Destroy();
    rider->Destroy();
}

TEST_F(Models, TheFlashFadesInElevenFrames)
{
    const NodeRef<Avatar> avatar = MakeDressed();
    const size_t plain = Slots(*avatar);
    avatar->EnableRim();
    for (int i = 0; i < 5; ++i)
        avatar->Update();
    avatar->EnableRim(); // hit again
    for (int i = 0; i < 10; ++i)
        avatar->Update();
    EXPECT_EQ(Slots(*avatar), plain + 1);
    avatar->Update();
    avatar->Update();
    EXPECT_EQ(Slots(*avatar), plain);
    avatar->Destroy();
}

TEST_F(Models, CopiesOfMaterialsGoWithTheLastUser)
{
    const NodeRef<Avatar> avatar = MakeDressed();
    std::vector<ModelRenderer*> renderers;
    avatar->go()->GetAll(renderers);
    const std::shared_ptr<engine::Material> own = renderers[0]->FirstMaterial();
    EXPECT_FALSE(avatar->GetOldMaterial(renderers[0]));
    avatar->BeginUpdateMaterials();
    EXPECT_EQ(avatar->GetOldMaterial(renderers[0]), own);
    EXPECT_EQ(avatar->GetMaterial(renderers[0]), renderers[0]->FirstMaterial());
    avatar->UpdateMaterials("_Alpha", glm::vec4(0.5f));
    EXPECT_EQ(renderers[0]->FirstMaterial()->Get("_Alpha").x, 0.5f);
    EXPECT_EQ(own->Get("_Alpha").x, 1) << "others who share it see nothing";
    avatar->BeginUpdateMaterials();
    avatar->EndUpdateMaterials();
    EXPECT_NE(renderers[0]->FirstMaterial(), own);
    avatar->EndUpdateMaterials();
    EXPECT_EQ(renderers[0]->FirstMaterial(), own);
    avatar->EndUpdateMaterials(); // once too often
    avatar->BeginUpdateMaterials();
    EXPECT_NE(renderers[0]->FirstMaterial(), own);
    avatar->Destroy();
}

TEST_F(Models, ACapsuleBecomesABox)
{
    const NodeRef<Avatar> avatar = MakeDressed();
    const engine::Collider* collider = avatar->Collider();
    ASSERT_TRUE(collider);
    EXPECT_EQ(collider->shape, engine::Collider::Shape::Box);
    EXPECT_EQ(collider->size, glm::vec3(0.8f, 2, 0.8f));
    EXPECT_EQ(collider->middle, glm::vec3(0, 1, 0));
    EXPECT_TRUE(collider->IsLive());
    avatar->Destroy();
}

TEST_F(Models, Movements)
{
    const NodeRef<Avatar> avatar = MakeDressed();
    AnimationCtrl& control = avatar->animationCtrl;
    using enum eAniamtionWrapMode;
    EXPECT_FALSE(control.PlayAnimation("Dance"));
    EXPECT_TRUE(control.PlayAnimation(AVATARACTION_STAND));
    Frames(10);
    const float before = control.GetAnimationState("Stand")->time;
    EXPECT_GT(before, 0.1f);
    control.PlayAnimation(AVATARACTION_STAND);
    EXPECT_EQ(control.GetAnimationState("Stand")->time, before) << "a loop goes on";

    control.PlayAnimation(AVATARACTION_PHYATT, 1, 0, Once);
    EXPECT_TRUE(control.IsAnimationPlaying(AVATARACTION_PHYATT));
    Frames(10);
    EXPECT_FALSE(control.IsAnimationPlaying(AVATARACTION_STAND)) << "it faded away";
    Frames(15);
    EXPECT_FALSE(control.IsAnimationPlaying(AVATARACTION_PHYATT)) << "it is over";

    control.PlayAnimation("Attack", 1, 0, PlayOnEnd);
    EXPECT_EQ(control.GetAnimationState("Attack")->NormalizedTime(), 1);
    Frames(30);
    EXPECT_TRUE(control.IsAnimationPlaying("Attack"));

    control.PlayAnimation("Hurt", 1, 0, Once);
    EXPECT_FLOAT_EQ(control.GetAnimationState("Hurt")->speed, control.GetAnimationLength("Hurt") * 30)
        << "none is over in less than a thirtieth of a second";
    avatar->DestroyModel();
    EXPECT_FALSE(control.PlayAnimation("Stand"));
    EXPECT_EQ(control.GetAnimationLength("Stand"), 0);
    avatar->Destroy();
}

TEST_F(Models, AfterImagesFade)
{
    const NodeRef<Avatar> avatar = MakeDressed();
    AfterImageManager& images = AfterImageManager::Instance();
    images.CreateImage(*avatar);
    Frames(5);
    images.CreateImage(*avatar);
    images.Update();
    EXPECT_EQ(images.CountOf(*avatar), 2u);
    Frames(21);
    images.Update();
    EXPECT_EQ(images.CountOf(*avatar), 1u);
    images.RemoveImageData(*avatar);
    EXPECT_EQ(images.CountOf(*avatar), 0u);
    images.CreateImage(*avatar);
    images.RemoveImage(*avatar);
    EXPECT_EQ(images.CountOf(*avatar), 0u);
    avatar->Destroy();
}

TEST_F(Models, ThreeStepsSoundAtOnce)
{
    std::vector<std::string> played;
    std::vector<int32_t> sounding;
    const DoorFilled play(AnimationScript::PlayStep, [&](const char* sound, Tile, const glm::vec3&) {
        played.emplace_back(sound);
        sounding.push_back(int32_t(played.size()));
        return sounding.back();
    });
    const DoorFilled isPlaying(AnimationScript::IsStepPlaying,
                               [&](int32_t id) { return std::ranges::count(sounding, id) > 0; });
    AnimationScript* script = GameObject::Create("Body")->Add<AnimationScript>();
    script->PlaySound(1);
    EXPECT_TRUE(played.empty()) << "nobody knows the ground";
    script->SetSoundTile({1, 1});
    for (const int32_t key : {1, 12, 21, 31})
        script->PlaySound(key);
    script->SetOnHorse(true);
    sounding.erase(sounding.begin());
    Frames(2);
    script->PlaySound(1);
    EXPECT_THAT(played, testing::ElementsAre("Sound/Character/FootSteps_Run", "Sound/Character/FootSteps_Walk",
                                             "Sound/Character/FootSteps_Run", "Sound/Character/FootSteps_Horse"));
}

TEST_F(Models, HeadsTurnFurtherThanTheMovementsDo)
{
    GameObject* const body = GameObject::Create("Body");
    GameObject* const head = GameObject::Create("Head", body);
    auto* const turn = body->Add<RotateHead>();
    turn->SetHead(head);
    turn->m_Rotation = glm::angleAxis(glm::radians(40.f), glm::vec3(0, 1, 0));
    const auto degrees = [&] { return head->Place().EulerDegrees().y; };
    Frames(2);
    EXPECT_GT(degrees(), 1);
    EXPECT_LT(degrees(), 30) << "not at once";
    Frames(200);
    EXPECT_NEAR(degrees(), 40, 0.5f) << "and no further, while no movement touches it";
    head->Place().SetEulerDegrees({0, 15, 0});
    Frames(1);
    EXPECT_NEAR(degrees(), 55, 0.5f);
}

TEST(ModelNames, OfActions)
{
    for (const auto& [name, action] : {std::pair{"HorseAttackIdle", 25},
                                       {"AttackIdle", 5},
                                       {"Stand2", 11},
                                       {"Stand", 0},
                                       {"Dig", 9},
                                       {"Skill_07", 1006},
                                       {"HorseSkill_02", 1001},
                                       {"Skill_x7", int(AVATARACTION_NUM)},
                                       {"1100010101", int(AVATARACTION_NUM)}})
        EXPECT_EQ(AnimationType::GetType(name), action) << name;
    for (const auto& [action, name] : {std::pair{26, "HorseAttack"},
                                       {15, ""},
                                       {27, ""},
                                       {103, "Dig"},
                                       {113, "ShiftFoward"},
                                       {1008, "Skill_09"},
                                       {1009, ""},
                                       {2006, "HorseSkill_07"},
                                       {2007, ""}})
        EXPECT_EQ(AnimationType::GetName(action), name) << action;
}

TEST(ModelNames, OfVoices)
{
    for (const int gender : {0, 1, 2, 3}) {
        AudioDefine::SetHintSound(gender, std::to_string(gender));
        EXPECT_EQ(AudioDefine::GetGongShaSound(gender), "");
    }
    EXPECT_EQ(AudioDefine::GetHintSound(1) + AudioDefine::GetHintSound(2) + AudioDefine::GetHintSound(3), "12");
}

TEST(MaterialProperties, GoOverTheTimeOfTheirCurve)
{
    MaterialProperty property;
    ASSERT_EQ(property.FromString("_Alpha,0,(((0,0,0,0,0),(0,0,0,2,8)))"), 3);
    EXPECT_FLOAT_EQ(property.Evaluate(1).x, 8);
    EXPECT_EQ(property.Evaluate(0).x, 0);
    MaterialProperty read;
    EXPECT_EQ(read.FromString(property.ToString()), 3);
    EXPECT_EQ(read.Evaluate(0.5f), property.Evaluate(0.5f));
    EXPECT_EQ(read.FromString("_Alpha,colour"), 0);
}

} // namespace
