// The game client's managers: connection, game, scene, roles, interface, sound, magic, voice records.
//
// A manager is a class derived from Manager, registered with GAME_CLASS(Manager, X) next to its code. Anyone reaches it
// through Managers where its own header is included. Main thread only.
#pragma once

#include "game/base/singleton.h"
#include "game/framework/class_table.h"
#include "game/framework/global_fsm.h"
#include "game/framework/life_cycle.h"

#include <array>
#include <memory>
#include <typeinfo>

enum class ManagerType : int {
    None = -1,
    NetManager,
    GameManager,
    GameSceneManager,
    RoleManager,
    UIManager,
    SoundManager,
    MagicManager,
    RecordManager,
    Count
};

class Manager : public LifeCycle {
public:
    void LateUpdate(); // after all managers had their update

protected:
    virtual void OnLateUpdate() {}
};

class Client : public Singleton<Client> {
public:
    GlobalFSM FSM;
    bool IsCreated() const { return m_created; }

    bool OnInitialization();
    engine::Routine OnCreate();
    void Start(); // enters the first state
    void ResStart() { FSM.Transition(GameState::ResView); }
    void Update();
    void Release();

    // None for an empty slot. Released managers stay.
    ::Manager* Manager(ManagerType type) const { return m_Managers[size_t(type)].get(); }

private:
    std::array<std::unique_ptr<::Manager>, size_t(ManagerType::Count)> m_Managers;
    bool m_created = false;
};

class NetManager;
class GameManager;
class GameSceneManager;
class RoleManager;
class UIManager;
class SoundManager;
class MagicManager;
class RecordManager;

class Managers {
public:
    template <class T = NetManager>
    static T* Net()
    {
        return Get<T>(ManagerType::NetManager);
    }
    template <class T = GameManager>
    static T* Game()
    {
        return Get<T>(ManagerType::GameManager);
    }
    template <class T = GameSceneManager>
    static T* Scene()
    {
        return Get<T>(ManagerType::GameSceneManager);
    }
    template <class T = RoleManager>
    static T* Role()
    {
        return Get<T>(ManagerType::RoleManager);
    }
    template <class T = UIManager>
    static T* UI()
    {
        return Get<T>(ManagerType::UIManager);
    }
    template <class T = SoundManager>
    static T* Sound()
    {
        return Get<T>(ManagerType::SoundManager);
    }
    template <class T = MagicManager>
    static T* Magic()
    {
        return Get<T>(ManagerType::MagicManager);
    }
    template <class T = RecordManager>
    static T* Record()
    {
        return Get<T>(ManagerType::RecordManager);
    }

    static bool CallCondition(ManagerType type);

private:
    template <class T>
    static T* Get(ManagerType type)
    {
        Manager* manager = Client::Instance().Manager(type);
        if (!manager)
            return nullptr;
        return typeid(*manager) == typeid(T) ? static_cast<T*>(manager) : dynamic_cast<T*>(manager);
    }
};
