/*
 * Makes the client's managers by class name and drives them in the order of their slots. A name
 * without a registered class leaves its slot empty, so the loops skip null. OnInitialization comes
 * first, as Update does nothing before it; OnCreate then starts the managers.
 */
#include "game/framework/managers.h"

#include "game/base/debug.h"
#include "game/framework/modules.h"
#include "game/util/tables/load_manager.h"

namespace {

// Indexed by ManagerType, so the names must keep the order of the enum. The assertion checks only
// their number; with two swapped, the typed accessors would find the wrong class and answer null.
constexpr const char* kManagerNames[] = {"NetManager", "GameManager",  "GameSceneManager", "RoleManager",
                                         "UIManager",  "SoundManager", "MagicManager",     "RecordManager"};
static_assert(std::size(kManagerNames) == size_t(ManagerType::Count));

} // namespace

void Manager::LateUpdate()
{
    try {
        OnLateUpdate();
    } catch (const std::exception& error) {
        CDebug::LogException(ClassName() + ": ", error);
    }
}

bool Client::OnInitialization()
{
    for (size_t i = 0; i < m_Managers.size(); ++i) {
        std::unique_ptr<::Manager> manager = ClassTable<::Manager>::Create(kManagerNames[i]);
        if (!manager)
            continue;
        // On a repeated call the old manager is released before the new one is initialized.
        if (m_Managers[i])
            m_Managers[i]->Release();
        m_Managers[i] = std::move(manager);
        m_Managers[i]->Initialization();
    }
    m_created = true;
    FSM.Initialization();
    return true;
}

engine::Routine Client::OnCreate()
{
    CDebug::Log("create game");
    LoadManager::Instance().SetInfo("脚本");
    for (const auto& manager : m_Managers) {
        if (!manager)
            continue;
        CDebug::Log("start manager {0}", manager->ClassName());
        // One at a time: a manager starts only when the one before it has finished.
        co_await manager->Start();
    }
    for (const auto& manager : m_Managers) {
        // A start that threw leaves the manager not running. It is logged and costs one frame, but
        // doesn't hold up the rest.
        if (!manager || manager->IsRuning())
            continue;
        CDebug::Log("No IsRuning : {0}", manager->ClassName());
        co_await engine::NextFrame();
    }
}

void Client::Start()
{
    if (FSM.CurrentState())
        FSM.CurrentState()->Enter(GlobalAction::LoadConfig);
}

void Client::Update()
{
    if (!m_created)
        return;
    for (const auto& manager : m_Managers)
        if (manager && manager->IsCreated())
            manager->Update();
    for (const auto& manager : m_Managers)
        if (manager && manager->IsCreated())
            manager->LateUpdate();
}

void Client::Release()
{
    for (const auto& manager : m_Managers) {
        // Released managers keep their slot but are no longer created, so a second call passes
        // over them.
        if (!manager || !manager->IsCreated())
            continue;
        CDebug::Log("release manager {0}", manager->ClassName());
        manager->Release();
    }
}

bool Managers::CallCondition(ManagerType type)
{
    const Manager* manager = Client::Instance().Manager(type);
    return Framework::Instance().Kernel() && Client::Instance().IsCreated() && manager && manager->IsCreated();
}
