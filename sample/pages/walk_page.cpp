// Someone who walks through town, gate and field without a server: by keys, by taps on the ground, or sent by name.
#include "sample/pages/page_parts.h"

#include "game/data/map_tables.h"
#include "game/framework/managers.h"
#include "game/models/animation_mgr.h"
#include "game/models/avatar.h"
#include "game/player/game_manager.h"
#include "game/resources/resource_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/scene/record_manager.h"
#include "game/scene/scene_expand_util.h"
#include "game/scene/scene_loader.h"
#include "game/scene/scene_player.h"
#include "game/scene/search_path.h"
#include "game/scene/sound_manager.h"
#include "game/session/game_status.h"
#include "game/util/layer_util.h"

#include "engine/core/clock.h"
#include "engine/core/input.h"
#include "engine/core/scene_file.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer.h"
#include "engine/world/model_renderer.h"

#include <fmt/format.h>

namespace sample {
namespace {

using namespace engine;

constexpr float kSpeed = 4.5f; // tiles in a second

class Walker : public ScenePlayer {
public:
    Walker()
    {
        m_Avatar = Node::Make<Avatar>("Walker", nullptr);
        m_Avatar->go()->KeepAcrossScenes();
        m_Avatar->SetLayer(int(eLayer::PlayerSelf));
        m_Avatar->IsHumanoid = true;
        m_Avatar->AddEvent(MODELOBJ_PREPARED, [this](const IArg&) {
            m_Moves = -1;
            return false;
        });
        m_Avatar->LoadModel("8002");
        m_Avatar->SetAvatarComponent(AVATAR_ARMET, 7002, 1);
        m_Avatar->SetAvatarComponent(AVATAR_WEAP, 6001, 1);
        EnterScene();
    }

    glm::vec3 ScenePosition() const override { return m_Position; }
    ::Tile SceneTile() const override { return Scene().Map.WorldToTile(m_Position); }
    bool IsMoving() const override { return !m_Path.empty() || m_Way != glm::vec2(0); }
    std::vector<::Tile> ScenePath() const override { return m_Path; }

    static GameSceneManager& Scene() { return *Managers::Scene(); }

    void Appear(ServerTile tile)
    {
        m_Path.clear();
        m_Position = Scene().Map.TileToWorld(Scene().Map.ToClient(tile));
        Stand();
    }
    void Stand()
    {
        glm::vec3 ground = m_Position + glm::vec3(0, 100, 0);
        const float plain = Scene().Map.GetLogicHeight(SceneTile());
        m_Position.y =
            !Scene().Map.IsDefaultTerrainActive() && SceneExpandUtil::RaycastTerrain(ground, 200) ? ground.y : plain;
    }
    void GoTo(::Tile tile)
    {
        SearchPath::Path path;
        SearchPath(Scene().Map).TrySearchPath(SceneTile(), tile, 0, path, false);
        m_Path = std::move(path);
        if (!m_Path.empty())
            m_Path.erase(m_Path.begin());
    }
    void SetWay(glm::vec2 way) // on the screen
    {
        m_Way = way;
        if (way != glm::vec2(0))
            m_Path.clear();
    }

    void Update()
    {
        const float seconds = float(Clock::GameFrameTime());
        const glm::vec3 before = m_Position;
        float left = kSpeed * seconds;
        if (m_Way != glm::vec2(0)) {
            const float turn = glm::radians(Scene().MainCamera()->RotY());
            const glm::vec2 way = glm::normalize(m_Way) * left;
            const glm::vec3 next = m_Position + glm::vec3(way.x * std::cos(turn) + way.y * std::sin(turn), 0,
                                                          way.y * std::cos(turn) - way.x * std::sin(turn));
            for (const glm::vec3& at : {next, glm::vec3(next.x, 0, m_Position.z), glm::vec3(m_Position.x, 0, next.z)})
                if (!Scene().Map.IsForbid(Scene().Map.WorldToTile(at))) {
                    m_Position = at;
                    break;
                }
        }
        while (!m_Path.empty() && left > 0) {
            const glm::vec3 goal = Scene().Map.TileToWorld(m_Path.front());
            const glm::vec3 way(goal.x - m_Position.x, 0, goal.z - m_Position.z);
            const float distance = glm::length(way);
            if (distance <= left)
                m_Path.erase(m_Path.begin());
            m_Position += distance > 1e-4f ? way * std::min(1.f, left / distance) : glm::vec3(0);
            left -= distance;
        }
        if (m_Position != before)
            Stand();
        Show(m_Position - before);
    }

private:
    void Show(const glm::vec3& step)
    {
        if (!m_Avatar->Model())
            return;
        m_Avatar->Update();
        m_Avatar->SetLook(
            {.shinesThrough = MainCamera::Current()->GetOcclude() && !GameStatus::Instance().m_NewOcclude});
        m_Avatar->SetWorldPosition(m_Position);
        if (step.x != 0 || step.z != 0) {
            const float wanted = glm::degrees(std::atan2(step.x, step.z));
            const float turn = std::remainder(wanted - m_Turn, 360.f);
            m_Turn += std::clamp(turn, -900 * float(Clock::GameFrameTime()), 900 * float(Clock::GameFrameTime()));
            m_Avatar->SetRotation(0, m_Turn, 0);
        }
        if (!m_Avatar->GetEnableShadow())
            m_Avatar->EnableShadow();
        if (const int moves = IsMoving(); moves != m_Moves) {
            m_Moves = moves;
            const std::string motion = ResourceManager::Instance().GetMotionId(0, 1, moves ? 2 : 0, 1, "01");
            if (const auto clip = AnimationMgr::Instance().GetAnimationClip(motion); clip && m_Avatar->animation())
                if (!m_Avatar->animationCtrl.IsAnimationExist(motion))
                    m_Avatar->animation()->AddClip(clip, motion);
            m_Avatar->animationCtrl.PlayAnimation(motion, 1, 0, eAniamtionWrapMode::Loop, 0.15f);
        }
    }

    NodeRef<Avatar> m_Avatar;
    glm::vec3 m_Position{0};
    glm::vec2 m_Way{0};
    SearchPath::Path m_Path;
    float m_Turn = 0;
    int m_Moves = -1;
};

class WalkPage : public Behaviour {
public:
    void OnStart() override
    {
        Owner().KeepAcrossScenes();
        StartRoutine(Begin());
    }

    void OnFrame() override
    {
        if (!m_Walker)
            return;
        ReadKeys();
        m_Walker->Update();
        TakeJump();
        const GameSceneManager& scene = Walker::Scene();
        const ServerTile tile = scene.Map.ToServer(m_Walker->SceneTile());
        m_Status->SetString(fmt::format("{} {},{}  景物 {}  声音 {}  {}", scene.GetMapName(), tile.x, tile.y,
                                        scene.Map.Loader().LoadedCount(), Managers::Sound()->Count(),
                                        scene.IsSceneLoading()              ? "载入"
                                        : scene.Map.Loader().PendingCount() ? "布景"
                                        : scene.MainCamera()->GetOcclude()  ? "被挡住"
                                                                            : ""));
    }

private:
    Routine Begin()
    {
        co_await TakeScreen();
        SceneLoader::RefreshRolesHeight.Fill([this] {
            if (m_Walker)
                m_Walker->Stand();
        });
        SceneLoader::IsFogWanted.Fill([] { return true; });
        BuildPanel();
        GameStatus::Instance().m_IsEnterGame = true;
        Managers::Game()->OnEnterGame();
        Enter("reed_town", {60, 56});
        m_Walker = std::make_unique<Walker>();
        m_Walker->Appear({60, 56});
    }

    void Enter(const std::string& map, ServerTile tile)
    {
        if (!Managers::Game()->OnEnterMap(map, 1))
            return;
        const MapDB* row = MapDBMgr::Instance().GetByKeyName(map);
        Walker::Scene().PlayBGM(row ? row->SoundInfo : "");
        if (m_Walker)
            m_Walker->Appear(tile);
    }

    void ReadKeys()
    {
        const auto held = [](int key) { return float(Input::IsKeyHeld(key)); };
        m_Walker->SetWay({held(Key::Right) - held(Key::Left), held(Key::Up) - held(Key::Down)});
        for (const Touch& touch : Input::Touches())
            if (touch.phase == TouchPhase::Ended && !ui::InputModule::Hit(touch.position))
                if (const ::Tile tile = Walker::Scene().GetMouseTile(); tile != ::Tile::invalid)
                    m_Walker->GoTo(tile);
    }

    void TakeJump()
    {
        const GameSceneManager& scene = Walker::Scene();
        if (scene.IsSceneLoading())
            return;
        const ServerTile at = scene.Map.ToServer(m_Walker->SceneTile());
        for (const JumpDB* jump : JumpConfig::Instance().Data())
            if (jump->from_map == scene.GetMapKeyName() && uint32_t(at.x) - jump->from_left <= jump->from_width &&
                uint32_t(at.y) - jump->from_top <= jump->from_height)
                return Enter(jump->to_map, {int(jump->to_left), int(jump->to_top + jump->to_height / 2)});
    }

    void BuildPanel()
    {
        ui::Box& root = ui::Create("Walk");
        root.Owner().KeepAcrossScenes();
        root.Owner().Add<ui::Canvas>()->SetScaling(ui::Canvas::Scaling::Expand);
        m_Status = AddText(AddBox("Status", root, {340, 12}, {600, 30}), "", "system");
        int row = 0;
        const auto add = [&](const char* name, const char* text, std::function<void()> press) {
            AddButton(name, root, {16, 20 + 44 * row++}, {104, 38}, text, std::move(press));
        };
        const auto go = [this](ServerTile tile) {
            return [this, tile] { m_Walker->GoTo(Walker::Scene().Map.ToClient(tile)); };
        };
        add("Market", "市集", go({60, 56}));
        add("Bridge", "桥", go({60, 90}));
        add("House", "屋后", go({59, 24}));
        add("Gate", "石灯门", go({117, 50}));
        add("Pool", "水塘", go({62, 40}));
        add("Back", "回镇", go({2, 50}));
        row = 7;
        add("Near", "镜头", [] { Walker::Scene().MainCamera()->ZoomIn(); });
        add("Turn", "转动", [this] { Walker::Scene().MainCamera()->SetOffsetByRotation({40, m_Yaw += 45, 0}, 20); });
        add("Shake", "震动", [] { Walker::Scene().MainCamera()->StartShake(60, 6, 50); });
        add("Through", "透视", [] {
            bool& through = GameStatus::Instance().m_NewOcclude;
            through = !through;
        });
        add("Grey", "灰色", [this] { Walker::Scene().MainCamera()->SetGray(m_IsGrey = !m_IsGrey); });
        add("Night", "夜色", [] {
            int& mask = GameStatus::Instance().m_ShowDarkMaskIgnoreDB;
            mask = mask > 0 ? -1 : 1;
        });
        add("Tiles", "格子", [] { Walker::Scene().SwitchDebugMode(); });
    }

    std::unique_ptr<Walker> m_Walker;
    ui::Text* m_Status = nullptr;
    float m_Yaw = 0;
    bool m_IsGrey = false;
};
ENGINE_COMPONENT(WalkPage)

} // namespace
} // namespace sample
