// A stage with one figure on it: dress it, let it move, light it, and look at it from all sides.
#include "sample/pages/page_parts.h"

#include "game/models/after_image_manager.h"
#include "game/models/animation_mgr.h"
#include "game/models/avatar.h"
#include "game/resources/resource_manager.h"
#include "game/util/layer_util.h"
#include "game/util/obj_util.h"

#include "engine/core/clock.h"
#include "engine/core/scene_file.h"
#include "engine/gfx/camera.h"
#include "engine/ui/canvas.h"
#include "engine/world/image_effects.h"
#include "engine/world/model_renderer.h"
#include "engine/world/scenery.h"

#include <fmt/format.h>

#include <array>

namespace sample {
namespace {

using namespace engine;

constexpr const char* kStage = "0200090000";

// What one button goes through.
struct Choice {
    const char *name, *text;
    std::vector<uint32_t> ids;
    size_t at = 0;

    uint32_t Now() const { return ids[at]; }
    uint32_t Next() { return ids[at = (at + 1) % ids.size()]; }
};

class ModelsPage : public Behaviour {
public:
    void OnStart() override
    {
        Owner().KeepAcrossScenes();
        StartRoutine(Begin());
    }

    void OnFrame() override
    {
        if (!m_avatar)
            return;
        m_avatar->Update();
        m_mount->Update();
        TurnTo();
        if (m_hasTrail && Clock::GameTime() - m_lastImage > double(AfterImageManager::FadeInterval)) {
            AfterImageManager::Instance().CreateImage(*m_avatar);
            m_lastImage = Clock::GameTime();
        }
        AfterImageManager::Instance().Update();
        Walk();
        if (m_needsAction && m_avatar->Model())
            Play(m_lastAction, m_loops);
        if (!m_loops && !m_action.empty() && !IsPlaying())
            Play(0, true);
        m_status->SetString(fmt::format("{}  {}", m_avatar->modelID, m_actionName));
    }

private:
    // ---- The stage

    Routine Begin()
    {
        co_await TakeScreen();
        BringOwnCamera();

        GameObject* eye = GameObject::Create("Eye");
        eye->tag = "MainCamera";
        m_camera = eye->Add<Camera>();
        m_camera->fieldOfView = 30;
        m_camera->background = {0.30f, 0.36f, 0.44f, 1};
        m_camera->order = -10;
        m_effects = eye->Add<ImageEffects>();
        m_effects->bloom = 0.4f;
        m_effects->smoothsEdges = true;
        GameObject* sun = GameObject::Create("Sun");
        sun->Place().SetEulerDegrees({38, 214, 0}); // onto the face
        Light* light = sun->Add<Light>();
        light->colour = {1, 0.92f, 0.82f};
        Scenery::The().fog = {false, {0.30f, 0.36f, 0.44f}, 4, 13};

        m_stand = GameObject::Create("Stand");
        m_avatar = Node::Make<Avatar>("Avatar", m_stand.Get());
        m_mount = Node::Make<Avatar>("MountAvatar", m_stand.Get());
        m_avatar->SetLayer(int(eLayer::Player));
        m_mount->SetLayer(int(eLayer::Role));
        m_avatar->EnableShadow();
        m_mount->EnableShadow();
        for (Avatar* const one : {m_avatar.Get(), m_mount.Get()})
            one->AddEvent(MODELOBJ_PREPARED, [this, one](const IArg&) {
                if (one->GetEnableShadow())
                    one->EnableShadow(); // a new model has none yet
                Mount();
                return false;
            });
        m_avatar->animationCtrl.ResetModel(nullptr);
        ResourceManager::Instance().LoadAssetAsync<GameObject>(std::string(kStage),
                                                               [](const std::string&, GameObject*) {});
        BuildPanel();
        Wear(m_choices[Body].Now());
    }

    // All of the figure is in the picture, wherever it walks.
    void TurnTo()
    {
        constexpr uint32_t Turtle = 6104;
        const bool isLarge = IsRiding() || m_avatar->modelID == Turtle;
        const float distance = isLarge ? 8.2f : 5.8f, middle = isLarge ? 1.3f : 0.98f;
        m_turn += (m_wantedTurn - m_turn) * 0.2f;
        m_distance += (distance - m_distance) * 0.2f;
        m_middle += (m_stand->Place().WorldPosition() + glm::vec3(0, middle, 0) - m_middle) * 0.2f;
        Transform& place = m_camera->Owner().Place();
        place.SetEulerDegrees({14, m_turn + 180, 0});
        place.SetPosition(m_middle - place.Forward() * m_distance);
    }

    // ---- The figure

    enum ChoiceKind { Body, Hair, Weapon, Wings, Horse, Creature, ChoiceCount };

    void Wear(uint32_t id)
    {
        m_avatar->IsHumanoid = id >= 8000 && id < 9000;
        m_avatar->LoadModel(std::to_string(id));
        m_avatar->modelID = id;
        for (const auto& [part, choice] : {std::pair{AVATAR_ARMET, Hair}, {AVATAR_WEAP, Weapon}, {AVATAR_WING, Wings}})
            m_avatar->SetAvatarComponent(part, m_avatar->IsHumanoid ? m_choices[choice].Now() : 0, 1);
    }

    void Mount()
    {
        GameObject* seat =
            m_mount->Model() ? ObjUtil::FindChildByNameWithCase(m_mount->Model(), "Seat", true) : nullptr;
        m_avatar->SetParentGO(seat ? seat : m_stand.Get());
        m_avatar->IdentityTransform();
        m_needsAction = true;
    }

    void Ride(uint32_t id)
    {
        if (id == 0) {
            m_avatar->SetParentGO(m_stand.Get());
            m_mount->DestroyModel();
            Mount();
        } else {
            m_mount->LoadModel(std::to_string(id));
        }
    }

    bool IsRiding() const { return m_mount->Model(); }

    bool IsPlaying() const { return m_avatar->animationCtrl.IsAnimationPlaying(m_action); }

    void Play(int action, bool loops)
    {
        m_loops = loops;
        m_lastAction = action;
        m_needsAction = false;
        const eAniamtionWrapMode wrap = loops                        ? eAniamtionWrapMode::Loop
                                        : action == AVATARACTION_DIE ? eAniamtionWrapMode::ClampForever
                                                                     : eAniamtionWrapMode::Once;
        AnimationCtrl& control = m_avatar->animationCtrl;
        m_actionName = AnimationType::GetName(action);
        if (m_avatar->IsHumanoid) {
            const int own = IsRiding() && action <= AVATARACTION_PHYATT ? action + AVATARACTION_HORSESTAND : action;
            m_action = ResourceManager::Instance().GetMotionId(0, 1, own, 1, "01");
            if (Animation* animation = m_avatar->animation(); animation && !control.IsAnimationExist(m_action))
                if (const std::shared_ptr<AnimationClip> clip = AnimationMgr::Instance().GetAnimationClip(m_action))
                    animation->AddClip(clip, m_action);
        } else {
            m_action = m_actionName;
        }
        control.PlayAnimation(m_action, 1, 0, wrap, 0.2f);
        if (IsRiding())
            m_mount->animationCtrl.PlayAnimation(m_actionName, 1, 0, wrap, 0.2f);
    }

    // Round the stage, for ever. Whoever stops there looks ahead again.
    void Walk()
    {
        if (m_walks) {
            m_way += float(Clock::GameFrameTime()) * 1.6f;
            m_stand->Place().SetPosition({std::sin(m_way) * 1.3f, 0, std::cos(m_way) * 1.3f});
            m_heading = glm::degrees(m_way) + 90;
        } else {
            m_heading = std::remainder(m_heading, 360.f) * 0.85f;
        }
        m_stand->Place().SetEulerDegrees({0, m_heading, 0});
    }

    // ---- Looks

    void SetStatus(const Color& colour, float alpha)
    {
        m_look.colour = colour;
        m_look.alpha = alpha;
        m_avatar->SetLook(m_look);
    }

    // ---- The panel

    void BuildPanel()
    {
        ui::Box& root = ui::Create("Models");
        root.Owner().Add<ui::Canvas>()->SetScaling(ui::Canvas::Scaling::Expand);
        m_status = AddText(AddBox("Status", root, {440, 16}, {400, 30}), "", "system");
        constexpr glm::vec2 kSize{112, 40};
        int row = 0;
        const auto left = [&](const char* name, const char* text, std::function<void()> press) {
            AddButton(name, root, {16, 20 + 46 * row++}, kSize, text, std::move(press));
        };
        const auto right = [&](const char* name, const char* text, std::function<void()> press) {
            AddButton(name, root, {1152, 20 + 46 * row++}, kSize, text, std::move(press));
        };
        for (int i = 0; i < ChoiceCount; ++i)
            left(m_choices[size_t(i)].name, m_choices[size_t(i)].text, [this, i] { Choose(ChoiceKind(i)); });
        row = 7;
        for (const auto& [name, text, action, loops] : {std::tuple{"Stand", "站立", 0, true},
                                                        {"Walk", "行走", 1, true},
                                                        {"Run", "奔跑", 2, true},
                                                        {"Attack", "攻击", 6, false},
                                                        {"Cast", "施法", 7, false},
                                                        {"Hurt", "受击", 3, false},
                                                        {"Die", "倒下", 4, false}})
            left(name, text, [this, action = action, loops = loops] {
                m_walks = action == AVATARACTION_WALK || action == AVATARACTION_RUN;
                if (action == AVATARACTION_DAMAGE)
                    m_avatar->EnableRim();
                Play(action, loops);
            });
        row = 0;
        right("Side", "转身", [this] { m_wantedTurn += 90; });
        right("Outline", "描边", [this] {
            m_look.outline = {1, 0.85f, 0.4f, 1 - m_look.outline.a};
            m_avatar->SetLook(m_look);
        });
        right("Shadow", "影子",
              [this] { m_avatar->GetEnableShadow() ? m_avatar->DisableShadow() : m_avatar->EnableShadow(); });
        right("Trail", "残影", [this] { m_hasTrail = !m_hasTrail; });
        right("Poison", "中毒", [this] { SetStatus({0.45f, 1, 0.5f, 1}, 1); });
        right("Frozen", "冰冻", [this] { SetStatus({0.5f, 0.8f, 1.3f, 1}, 1); });
        right("Ghost", "透明", [this] { SetStatus(Color::White(), 0.45f); });
        right("Plain", "如常", [this] { SetStatus(Color::White(), 1); });
        row = 9;
        right("Day", "白日", [this] { SetMood(0, 0, false); });
        right("Grey", "灰色", [this] { SetMood(1, 0, false); });
        right("Dark", "夜色", [this] { SetMood(0, 80, false); });
        right("Fog", "雾", [this] { SetMood(0, 0, true); });
    }

    void SetMood(float grey, float dark, bool fog)
    {
        m_effects->grey = grey;
        m_effects->dark = dark;
        Scenery::The().fog.on = fog;
    }

    void Choose(ChoiceKind kind)
    {
        const uint32_t id = m_choices[kind].Next();
        switch (kind) {
        case Body:
        case Creature:
            Wear(id);
            break;
        case Hair:
            m_avatar->SetAvatarComponent(AVATAR_ARMET, id, 1);
            break;
        case Weapon:
            m_avatar->SetAvatarComponent(AVATAR_WEAP, id, 1);
            break;
        case Wings:
            m_avatar->SetAvatarComponent(AVATAR_WING, id, 1);
            break;
        default:
            Ride(id);
            break;
        }
    }

    std::array<Choice, ChoiceCount> m_choices = {{{"Body", "衣装", {8001, 8501, 8002, 8502, 8012, 8512}},
                                                  {"Hair", "发", {7002, 7301, 7302, 7501, 7001}},
                                                  {"Weapon", "兵器", {6001, 6002, 6003, 6005, 6006, 0}},
                                                  {"Wings", "翅", {0, 9001}},
                                                  {"Horse", "坐骑", {0, 5001}},
                                                  {"Creature", "生灵", {6105, 6101, 6102, 6103, 6104}}}};
    Camera* m_camera = nullptr;
    ImageEffects* m_effects = nullptr;
    ui::Text* m_status = nullptr;
    Ref<GameObject> m_stand;
    NodeRef<Avatar> m_avatar, m_mount;
    std::string m_action, m_actionName;
    int m_lastAction = 0;
    float m_turn = 0, m_wantedTurn = 0, m_distance = 5.8f, m_way = 0, m_heading = 0; // degrees, but for the way
    glm::vec3 m_middle{0, 1, 0};                                                     // of the picture
    double m_lastImage = 0;
    bool m_loops = true, m_needsAction = false, m_walks = false, m_hasTrail = false;
    AvatarLook m_look;
};
ENGINE_COMPONENT(ModelsPage)

} // namespace
} // namespace sample
