// Two people on a terrace show each other every skill that there is; and what moves in windows.
#include "sample/pages/page_parts.h"

#include "game/data/skill_tables.h"
#include "game/framework/managers.h"
#include "game/gui/action/action.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_image.h"
#include "game/gui/controls/wnd_ske_anim.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/models/animation_mgr.h"
#include "game/models/avatar.h"
#include "game/resources/resource_manager.h"
#include "game/scene/main_camera.h"
#include "game/scene/sound_manager.h"
#include "game/skills/flower_windows.h"
#include "game/skills/magic_manager.h"
#include "game/skills/skill_player.h"
#include "game/skills/wnd_magic.h"
#include "game/util/layer_util.h"

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/scene_file.h"
#include "engine/gfx/camera.h"
#include "engine/ui/canvas.h"
#include "engine/world/image_effects.h"
#include "engine/world/scenery.h"

#include <fmt/format.h>

#include <array>

namespace sample {
namespace {

using namespace engine;

constexpr const char* kStage = "0200090000";

// Just enough of a role to show skills.
class Figure : public SkillRole {
public:
    uint64_t DBID = 0;
    uint64_t GetID() const override { return DBID; }
    Figure(uint64_t id, int gender, uint32_t body, uint32_t hair, uint32_t weapon) : m_Gender(gender)
    {
        DBID = id;
        CreateObj("Figure");
        m_Avatar = Node::Make<Avatar>("Avatar", go());
        m_Avatar->SetLayer(int(eLayer::Player));
        m_Avatar->IsHumanoid = true;
        m_Avatar->AddEvent(MODELOBJ_PREPARED, [this](const IArg&) {
            Play(AVATARACTION_STAND, 1, eAniamtionWrapMode::Loop);
            return false;
        });
        m_Avatar->LoadModel(std::to_string(body));
        m_Avatar->SetAvatarComponent(AVATAR_ARMET, hair, gender);
        m_Avatar->SetAvatarComponent(AVATAR_WEAP, weapon, gender);
        m_Avatar->EnableShadow();
    }

    Avatar* RoleAvatar() const override { return m_Avatar.Get(); }
    glm::vec3 GetBonePos(std::string_view bone) const override
    {
        const GameObject* const found = bone.empty() ? nullptr : m_Avatar->FindChildByBoneName(bone, true);
        return found ? found->Place().WorldPosition() : GetPosition() + glm::vec3(0, bone.empty() ? 0 : 1, 0);
    }
    ::Tile GetCurGridPos() const override { return {int32_t(GetPosition().x), int32_t(GetPosition().z)}; }
    eDirection8 GetDir() const override { return Direction8::GetDirectionByOffset(forward().x, forward().z); }
    int32_t Gender() const override { return m_Gender; }
    bool IsAlive() const override { return !m_IsDead; }
    bool IsPlayerSelf() const override { return true; }

    void SetCurAction(ACTION) override {}
    bool PlayAnimation(ACTION action, float speed, float, eAniamtionWrapMode wrap) override
    {
        return Play(action, speed, wrap);
    }
    bool IsPlayingAnim(ACTION action) const override
    {
        return m_Avatar->animationCtrl.IsAnimationPlaying(MotionOf(action));
    }
    float GetAnimationLength(ACTION action) const override
    {
        const auto clip = AnimationMgr::Instance().GetAnimationClip(MotionOf(action));
        return clip ? clip->Length() : 0;
    }

    void Step()
    {
        m_Avatar->Update();
        if (m_IsDead)
            return;
        UpdateSkill();
        if (m_Action != AVATARACTION_STAND && m_Avatar->Model() && !IsPlayingAnim(m_Action))
            Play(AVATARACTION_STAND, 1, eAniamtionWrapMode::Loop);
    }

    void SetDead(bool dead)
    {
        m_IsDead = dead;
        ClearSkillEffect();
        DestroyBindMagic();
        Play(dead ? AVATARACTION_DIE : AVATARACTION_STAND, 1,
             dead ? eAniamtionWrapMode::ClampForever : eAniamtionWrapMode::Loop);
    }

private:
    std::string MotionOf(ACTION action) const
    {
        return ResourceManager::Instance().GetMotionId(0, m_Gender, action, 1, "01");
    }
    bool Play(ACTION action, float speed, eAniamtionWrapMode wrap)
    {
        const std::string motion = MotionOf(action);
        const auto clip = AnimationMgr::Instance().GetAnimationClip(motion);
        if (!clip || !m_Avatar->animation())
            return false;
        m_Action = action;
        if (!m_Avatar->animationCtrl.IsAnimationExist(motion))
            m_Avatar->animation()->AddClip(clip, motion);
        return m_Avatar->animationCtrl.PlayAnimation(
            motion, speed, 0, wrap == eAniamtionWrapMode::Default ? eAniamtionWrapMode::Once : wrap, 0.12f);
    }

    NodeRef<Avatar> m_Avatar;
    int m_Gender;
    ACTION m_Action = AVATARACTION_STAND;
    bool m_IsDead = false;
};

class SkillsPage : public Behaviour {
public:
    void OnStart() override
    {
        Owner().KeepAcrossScenes();
        StartRoutine(Begin());
    }

    void OnFrame() override
    {
        if (!m_Figures[1])
            return;
        for (const NodeRef<Figure>& figure : m_Figures)
            figure->Step();
        const glm::vec3 shake = MainCamera::Current() ? MainCamera::Current()->ShakeOffset : glm::vec3(0);
        m_Eye->Place().SetPosition(glm::vec3(0, 1.1f, 0) - m_Eye->Place().Forward() * 7.2f + shake);
        m_Status->SetString(m_Name);
        m_Counts->SetString(fmt::format("特效 {}  声音 {}  时间线 {}", Managers::Magic()->Magices().size(),
                                        Managers::Sound()->Count(),
                                        m_Figures[0]->SkillPlayers().size() + m_Figures[1]->SkillPlayers().size()));
    }

private:
    Routine Begin()
    {
        co_await TakeScreen();
        BringOwnCamera();
        BuildStage();
        BuildPanel();
    }

    void BuildStage()
    {
        m_Eye = GameObject::Create("Eye");
        m_Eye->tag = "MainCamera";
        m_Eye->Place().SetEulerDegrees({17, 180, 0});
        Camera* const camera = m_Eye->Add<Camera>();
        camera->fieldOfView = 30;
        camera->background = {0.13f, 0.17f, 0.24f, 1};
        camera->order = -10;
        ImageEffects* const effects = m_Eye->Add<ImageEffects>();
        effects->bloom = 0.6f;
        effects->smoothsEdges = true;
        GameObject* const moon = GameObject::Create("Moon");
        moon->Place().SetEulerDegrees({42, 150, 0});
        Light* const light = moon->Add<Light>();
        light->colour = {0.72f, 0.78f, 0.94f};
        light->intensity = 0.8f;
        ResourceManager::Instance().LoadAssetAsync<GameObject>(std::string(kStage),
                                                               [](const std::string&, GameObject*) {});
        m_Figures = {Node::Make<Figure>(1, 1, 8002, 7002, 6001), Node::Make<Figure>(2, 2, 8502, 7301, 6003)};
        for (size_t i = 0; i < 2; ++i) {
            m_Figures[i]->SetPosition({i ? -1.7f : 1.7f, 0, 0});
            m_Figures[i]->LookAt(glm::vec3(0));
        }
        SkillRole::Find.Fill([this](uint64_t id) -> SkillRole* {
            return id == 1 || id == 2 ? m_Figures[size_t(id - 1)].Get() : nullptr;
        });
        SkillRole::Self.Fill([this]() -> SkillRole* { return m_Figures[0].Get(); });
    }

    void BuildPanel()
    {
        ui::Box& root = ui::Create("Skills");
        root.Owner().Add<ui::Canvas>()->SetScaling(ui::Canvas::Scaling::Expand);
        m_Status = AddText(AddBox("Status", root, {440, 16}, {400, 30}), "", "system");
        m_Counts = AddText(AddBox("Counts", root, {440, 44}, {400, 30}), "", "system");
        int row = 0;
        for (const auto& [name, id] : {std::pair{"Blow", 25},
                                       {"HeartCut", 101},
                                       {"WindThrust", 102},
                                       {"MoonArc", 103},
                                       {"FlameCut", 105},
                                       {"FireflyBolt", 201},
                                       {"ChainLamps", 202},
                                       {"MistRing", 203},
                                       {"FerryStep", 204},
                                       {"PaperCharm", 301},
                                       {"WarmLamp", 302},
                                       {"LampSpirit", 303},
                                       {"TwoLamps", 901}}) {
            const SkillEffectCfg* const cfg = SkillEffectCfgMgr::Instance().Get(id * 100);
            AddButton(name, root, {16, 20 + 46 * row++}, {130, 40}, cfg ? cfg->m_Name : name,
                      [this, id = id] { Cast(id * 100); });
        }
        row = 0;
        const auto right = [&](const char* name, const char* text, std::function<void()> press) {
            AddButton(name, root, {1134, 20 + 46 * row++}, {130, 40}, text, std::move(press));
        };
        right("Aura", "暖灯常在", [this] { Managers::Magic()->AddMagicToRole(2001, m_Figures[m_Caster].Get()); });
        right("Shield", "灯罩常在", [this] { Managers::Magic()->AddMagicToRole(2002, m_Figures[m_Caster].Get()); });
        right("Other", "换人", [this] { m_Caster = 1 - m_Caster; });
        right("Caster", "施法者倒下", [this] { m_Figures[m_Caster]->SetDead(m_Figures[m_Caster]->IsAlive()); });
        right("Target", "目标倒下", [this] { m_Figures[1 - m_Caster]->SetDead(m_Figures[1 - m_Caster]->IsAlive()); });
        right("Map", "换地图", [] { Managers::Magic()->DestroyAllMagices(); });
        row = 8;
        right("Effect", "窗里的特效", [this] {
            ToggleWindow(m_Effect,
                         [](RDWndBase* desktop) { return new RDWndMagic("Effect", desktop, 2002, 960, 60, 160, 160); });
        });
        right("Crane", "纸鹤", [this] { ToggleWindow(m_Crane, ShowCrane); });
        right("Petals", "花雨", [] { BeginFlower(3001, "40#80#5#3#5#3002#1#0"); });
        right("Banner", "飞来的窗", [] { ShowBanner(); });
        row = 6;
        right("Slow", "放慢", [] { Clock::SetTimeScale(Clock::TimeScale() == 1 ? 0.25 : 1); });
    }

    // ---- In windows

    template <class Make>
    static void ToggleWindow(WndRef& window, Make make)
    {
        if (RDWndBase* const live = window.Get())
            live->CloseM();
        else
            window = make(Managers::UI()->GetDeskTopM());
    }

    static RDWndBase* ShowCrane(RDWndBase* desktop)
    {
        auto* const crane =
            new RDWndSkeAnim("Crane", desktop, 250, 260, "Figures/crane.json", "Figures/crane.pages", 1);
        crane->SetMix("rest", "fly", 400);
        crane->SetAnimation(0, "rest", false);
        crane->AddAnimation(0, "fly", true, 1);
        return crane;
    }

    // It flies in, bounces, waits, fades and closes.
    static void ShowBanner()
    {
        auto* const banner = new RDWndImage("Sign", Managers::UI()->GetDeskTopM(), 0, 440, -120);
        banner->SetSizeM(400, 90);
        banner->SetAroundImage(1900300000);
        auto* const words = new RDWndEdit("Words", banner, 150, 30, 200, 30);
        words->SetTextM("灯会开始了");
        const auto added = ActionManager::Instance().addAction(R"({"Actions": {
            "in": {"Action": "MoveTo", "Duration": 0.9, "PositionX": 440, "PositionY": 150, "Ease": "EaseBounceOut"},
            "wait": {"Action": "DelayTime", "Duration": 1}, "out": {"Action": "FadeOut", "Duration": 0.5},
            "grow": {"Action": "ScaleTo", "Duration": 0.5, "ScaleX": 1.3, "ScaleY": 1.3, "Ease": "EaseBackIn"},
            "away": {"Action": "Spawn", "Tags": ["out", "grow"]}, "close": {"Action": "RemoveSelf"},
            "all": {"Action": "Sequence", "Tags": ["in", "wait", "away", "close"]}},
            "RunAction": {"Tag": "entrance", "Run": "all"}})",
                                                               *banner);
        if (!added)
            LogError("{}", added.Error());
    }

    void Cast(int32_t effect)
    {
        Figure &caster = *m_Figures[m_Caster], &target = *m_Figures[1 - m_Caster];
        if (!caster.IsAlive())
            return;
        const SkillPlayer* const skill =
            caster.UseSkillEffect(effect, target.GetPosition(), {target.DBID}, nullptr, target.DBID);
        m_Name = skill ? skill->Cfg.m_Name : "没有这个技能";
    }

    Ref<GameObject> m_Eye;
    ui::Text *m_Status = nullptr, *m_Counts = nullptr;
    std::array<NodeRef<Figure>, 2> m_Figures;
    size_t m_Caster = 0;
    std::string m_Name;
    WndRef m_Effect, m_Crane;
};
ENGINE_COMPONENT(SkillsPage)

} // namespace
} // namespace sample
