#include "game/login/select_role_scene.h"

#include "game/base/debug.h"
#include "game/base/executors.h"
#include "game/framework/managers.h"
#include "game/gui/gui_events.h"
#include "game/gui/gui_form_manager.h"
#include "game/login/create_role.h"
#include "game/login/select_role.h"
#include "game/login/title_music.h"
#include "game/player/game_manager.h"
#include "game/player/game_proc.h"
#include "game/resources/resource_manager.h"
#include "game/roles/wnd_avatar.h"
#include "game/scene/game_scene_manager.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/init_setting.h"
#include "game/util/files/path_utility.h"
#include "game/util/tables/load_manager.h"

#include "engine/assets/scenes.h"
#include "engine/core/world.h"
#include "engine/world/timeline.h"

#include <fmt/format.h>

namespace {

constexpr std::array<double, 8> kIdleFrom = {200 / 30., 12,        16, 12,
                                             352 / 30., 380 / 30., 16, 380 / 30.}; // seconds: where entrances end
constexpr auto& kAvatars = RDWndAvatar::kChoiceFigures;
constexpr glm::vec3 kStagePlace(0, 4, 7.57f);

engine::GameObject* Find(const char* name)
{
    return engine::World::The().Find(name);
}

engine::Timeline* FindTimeline(const char* name)
{
    const engine::GameObject* object = Find(name);
    return object ? object->Get<engine::Timeline>() : nullptr;
}

// The scene's own cameras look at login and stage.
void SetMainCamera(bool on)
{
    if (MainCamera* const camera = MainCamera::Current())
        camera->EnableSceneCamera(on);
}

// One that another scene overtakes is forgotten.
engine::Routine LoadAndCall(std::string scene, std::function<void()> entered)
{
    const std::shared_ptr<engine::SceneLoad> load = engine::Scenes::Load(scene, false);
    co_await engine::Done(load);
    if (load->error.empty())
        entered();
}

// The last third of the loading screen's bar.
engine::Routine FillBar(std::string scene)
{
    const auto isComing = [&] {
        const float part = ResourceManager::Instance().SceneProgress(scene);
        if (part < 1)
            LoadManager::Instance().SetPercent(part * 0.3f + 0.7f);
        return part < 1;
    };
    co_await engine::While(isComing);
}

void SetStageActive(bool active)
{
    if (engine::GameObject* const stage = Find("ScenePersistent"))
        stage->SetActive(active);
}

const bool s_turns = GameProc::TapSelectScene.Fill(
    [](int message, glm::vec2 point, int) { SelectRoleSceneManager::Instance().MouseMessageM(message, int(point.x)); });

const bool s_leaves = GameManager::LeaveStage.Fill([] { SelectRoleSceneManager::Instance().Release(); });

bool IsState(GlobalAction state)
{
    return Client::Instance().FSM.CurrentStateID() == state;
}

} // namespace

// ---- The scene

bool SelectRoleSceneManager::LoadSelectRoleScene(std::function<void(const std::string&, int)> call)
{
    if (m_SceneName.empty())
        m_SceneName =
            PathUtility::GetFileNameWithoutExtension(GameSettingParse::Instance().GetGameInitSetting().LoginScene);
    if (IsSelectRoleSceneAvailable() && m_SceneLoaded)
        return false;
    DropModels();
    ResourceManager::Instance().LoadScene(m_SceneName, false, std::move(call));
    Executors::RunOnCoroutineNoReturn(FillBar(m_SceneName));
    return true;
}

bool SelectRoleSceneManager::EnterScene(const std::string& scene, int result, std::function<void()> entered)
{
    constexpr int kFailed = 2;
    if (result == kFailed) {
        CDebug::LogError("Login资源读取失败：{}", scene);
        return false;
    }
    Executors::RunOnCoroutineNoReturn(LoadAndCall(scene, std::move(entered)));
    return true;
}

bool SelectRoleSceneManager::IsSelectRoleSceneAvailable() const
{
    return !m_SceneName.empty() && engine::Scenes::Current() == m_SceneName;
}

void SelectRoleSceneManager::InitSceneInfo()
{
    if (std::exchange(m_InitSceneInfo, true))
        return;
    Use3DSelectRole = Find("ScenePersistent");
    Use3DLogin = Find("Login");
}

void SelectRoleSceneManager::SetLoginSceneActive(bool active) const
{
    const engine::GameObject* group = Find("Login");
    for (size_t i = 0; group && i < group->ChildCount(); ++i)
        group->Child(i)->SetActive(active);
}

void SelectRoleSceneManager::ShowWindows(bool show)
{
    if (SelectRole* const choice = GUIFormManager::Instance().GetClass<SelectRole>())
        choice->SetVisibleM(show);
    if (CreateRole* const creation = GUIFormManager::Instance().GetClass<CreateRole>())
        creation->SetVisibleM(show);
}

void SelectRoleSceneManager::Rewind(engine::Timeline* timeline)
{
    if (!timeline)
        return;
    timeline->time = 0;
    timeline->Stop();
    timeline->Evaluate();
}

// The newest step counts: what an older one waits for isn't wanted any more.
void SelectRoleSceneManager::Start(engine::Routine step)
{
    Executors::StopCoroutine(m_step);
    m_step = Executors::RunOnCoroutineReturn(std::move(step));
}

void SelectRoleSceneManager::Show()
{
    Start(ShowStep());
}

void SelectRoleSceneManager::Hide()
{
    m_IsActive = false;
    Start(HideStep());
}

engine::Routine SelectRoleSceneManager::ShowStep()
{
    m_IsActive = false;
    const auto isThere = [this] { return IsSelectRoleSceneAvailable(); };
    ShowWindows(false);
    co_await engine::Until(isThere);
    InitSceneInfo();
    const bool isChoosing = IsState(GlobalAction::SelectRole) || IsState(GlobalAction::CreateRole);
    const engine::Ref<engine::Timeline> ride(FindTimeline("Timeline_Login"));
    if (isChoosing && m_NeedPlayLoginAnimation && ride) {
        if (ride->time == 0)
            ride->Play();
        const auto isRiding = [&] { return ride && ride->IsPlaying(); };
        co_await engine::While(isRiding);
        m_NeedPlayLoginAnimation = false;
    }
    ShowWindows(true);
    PlayChooseRoleMusic();

    SetLoginSceneActive(false);
    SetStageActive(Use3DSelectRole);
    SetMainCamera(!Use3DSelectRole);
    m_SceneLoaded = true;
    Rewind(FindTimeline("Timeline_Camera"));
    HideAllRole();
    if (Use3DSelectRole && m_CurSelectIndex) {
        LoadAvatar();
        const auto isLoading = [this] { return m_CurSelectIndex && m_RoleList[size_t(*m_CurSelectIndex)].isLoading; };
        co_await engine::While(isLoading);
        ShowRole();
    }
    m_IsActive = true;
}

engine::Routine SelectRoleSceneManager::HideStep()
{
    const auto isThere = [this] { return IsSelectRoleSceneAvailable(); };
    co_await engine::Until(isThere);
    InitSceneInfo();
    m_SceneLoaded = true;
    SetStageActive(false);
    SetLoginSceneActive(true);
    SetMainCamera(!Use3DLogin);
    Rewind(FindTimeline("Timeline_Login"));
    HideAllRole();
}

void SelectRoleSceneManager::Close()
{
    SetStageActive(false);
    SetLoginSceneActive(true);
    Rewind(FindTimeline("Timeline_Login"));
    HideAllRole();
    m_Job = m_Gender = 0;
    m_CurSelectIndex.reset();
    if (IsState(GlobalAction::Login))
        m_NeedPlayLoginAnimation = true;
}

void SelectRoleSceneManager::Release()
{
    Close();
    Executors::StopCoroutine(std::exchange(m_step, 0));
    SetMainCamera(true);
    DropModels();
    if (!m_SceneName.empty())
        ResourceManager::Instance().UnLoadScene(m_SceneName);
    m_SceneLoaded = false;
}

// ---- The role on the stage

engine::GameObject* SelectRoleSceneManager::Current() const
{
    return m_CurSelectIndex ? m_RoleList[size_t(*m_CurSelectIndex)].object.Get() : nullptr;
}

void SelectRoleSceneManager::SetRole(int job, int gender)
{
    const int slot = job + gender * 4 - 5;
    if (!Use3DSelectRole || (job == m_Job && gender == m_Gender) || slot < 0 || slot >= int(m_RoleList.size()))
        return;
    Rewind(FindTimeline("Timeline_Camera"));
    HideAllRole();
    m_Job = job;
    m_Gender = gender;
    m_CurSelectIndex = slot;
    m_Rotation = 180;
    LoadAvatar();
}

void SelectRoleSceneManager::LoadAvatar()
{
    Model& model = m_RoleList[size_t(*m_CurSelectIndex)];
    if (model.object) {
        if (IsSelectRoleSceneAvailable())
            ShowRole();
    } else if (!std::exchange(model.isLoading, true)) {
        const std::string asset = kAvatars[size_t(*m_CurSelectIndex)];
        ResourceManager::Instance().LoadAssetAsync<engine::GameObject>(asset,
                                                                       {this, &SelectRoleSceneManager::OnModelLoaded});
    }
}

// Two jobs share a look: each loads its own copy, and whichever waits first takes what comes.
void SelectRoleSceneManager::OnModelLoaded(std::string id, engine::GameObject* object)
{
    for (size_t slot = 0; slot < m_RoleList.size(); ++slot) {
        Model& model = m_RoleList[slot];
        if (!model.isLoading || id != kAvatars[slot])
            continue;
        model.isLoading = false;
        model.object = object;
        if (!object)
            return;
        object->SetActive(false);
        if (m_CurSelectIndex == int(slot) && m_IsActive && IsSelectRoleSceneAvailable())
            ShowRole();
        return;
    }
    ResourceManager::Instance().Destroy(object);
}

bool SelectRoleSceneManager::ShowRole()
{
    engine::GameObject* const model = Current();
    engine::GameObject* const stage = Find("ScenePersistent");
    if (!model || !stage || model->IsActive())
        return false;
    HideAllRole();
    SetMainCamera(false);
    model->SetParent(stage);
    model->Place().SetPosition(kStagePlace);
    model->Place().SetEulerDegrees({0, m_Rotation, 0});
    model->SetActive(true);
    for (const int job : {2, 4}) // they share a model, which may hold a look for each
        if (engine::GameObject* const look = model->Find(fmt::format("Job{}", job), true))
            look->SetActive(job == m_Job);

    const double start = m_ShowIdle ? kIdleFrom[size_t(*m_CurSelectIndex)] : 0;
    if (engine::Timeline* const entrance = model->Get<engine::Timeline>()) {
        entrance->time = start;
        entrance->Play();
    }
    engine::Timeline* const ride = FindTimeline("Timeline_Camera");
    if (!ride)
        return false;
    // One track for each slot; the same camera goes along the one that is meant.
    const std::string number = std::to_string(*m_CurSelectIndex + 1);
    engine::Ref<engine::GameObject> camera;
    for (engine::Timeline::Track& track : ride->tracks)
        if (engine::Ref<engine::GameObject> bound = std::exchange(track.object, {}))
            camera = bound;
    for (engine::Timeline::Track& track : ride->tracks)
        if (track.source.find(number) != std::string::npos) {
            track.object = camera;
            break;
        }
    ride->time = start;
    ride->Play();
    return true;
}

void SelectRoleSceneManager::HideAllRole()
{
    for (const Model& model : m_RoleList)
        if (model.object)
            model.object->SetActive(false);
}

void SelectRoleSceneManager::DropModels()
{
    for (size_t slot = 0; slot < m_RoleList.size(); ++slot) {
        Model& model = m_RoleList[slot];
        if (std::exchange(model.isLoading, false))
            ResourceManager::Instance().UnLoadAsset<engine::GameObject>(std::string(kAvatars[slot]),
                                                                        {this, &SelectRoleSceneManager::OnModelLoaded});
        ResourceManager::Instance().Destroy(std::exchange(model.object, {}).Get());
    }
}

bool SelectRoleSceneManager::MouseMessageM(int message, int x)
{
    constexpr float kDegreesPerPixel = -0.5f;
    engine::GameObject* const model = Current();
    const engine::Timeline* const entrance = model ? model->Get<engine::Timeline>() : nullptr;
    if (!model || !m_IsActive || (entrance && entrance->time < kIdleFrom[size_t(*m_CurSelectIndex)])) {
        m_DownIn = false;
        return false;
    }
    if (message == LBUTTONDOWN) {
        m_DownIn = true;
        m_DownPos = x;
        m_DownRotation = m_Rotation;
    } else if (message != MOUSEMOVE) {
        m_DownIn = false;
    } else if (m_DownIn) {
        m_Rotation = m_DownRotation + float(x - m_DownPos) * kDegreesPerPixel;
        model->Place().SetEulerDegrees({0, m_Rotation, 0});
    }
    return true;
}
