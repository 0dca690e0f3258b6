// The framework: one kernel that holds the modules (timers, bus, bundles, scripts, connection).
//
// A module is a class derived from Module, registered with GAME_CLASS(Module, X). Anyone reaches it through Modules:
//
//     if (NetModule* net = Modules::Net()) net->Send(...);      // include the module's own header too
//
// Main thread only.
#pragma once

#include "game/base/singleton.h"
#include "game/framework/class_table.h"
#include "game/framework/life_cycle.h"

#include <functional>
#include <memory>
#include <typeinfo>
#include <vector>

enum class ModuleType : int {
    TimerModule,
    FrameTimerModule,
    MessageModule,
    BundleModule,
    ResourceModule,
    LuaModule,
    AudioModule,
    GUIModule,
    NetModule,
    AnimationModule,
    ParticleModule,
    InputModule,
    RecordModule,
    Count
};

class Module : public LifeCycle {
public:
    virtual ModuleType Type() const = 0;
};

class ModulesKernel : public LifeCycle {
public:
    ~ModulesKernel() override;
    int TotalCount() const { return int(m_modules.size()); }

    // Releases the module registered before under the same type.
    void Register(std::unique_ptr<::Module> module);
    void UnRegister(ModuleType type);
    ::Module* Module(ModuleType type) const;

protected:
    bool OnInitialization() override;
    engine::Routine OnStart() override;
    void OnUpdate() override;
    void OnRelease() override;

private:
    std::vector<std::unique_ptr<::Module>> m_modules;
    bool m_released = false; // the modules' memory stays: someone may be in the middle of one
};

class Framework : public Singleton<Framework> {
public:
    bool IsCreated() const { return m_created; }
    int TotalCount() const { return m_kernel ? m_kernel->TotalCount() : 0; }

    bool OnInitialization();
    engine::Routine OnCreate();
    void Update();
    void Release();
    ModulesKernel* Kernel() const { return m_kernel.get(); }

    // Reads the framework's own tables beside the frames and moves the loading screen from 0 to 10 %. Bad files are
    // reported there and don't stop it.
    static engine::Routine LoadBaseConfig();
    // Told the number of modules when the kernel has started.
    std::function<void(int)> CreateCall;

private:
    std::unique_ptr<ModulesKernel> m_kernel;
    bool m_created = false;
};

class TimerModule;
class FrameTimerModule;
class SimpleTimerModule;
class LoadingModule;
class MessageModule;
class BundleModule;
class LuaModule;
class NetModule;

class Modules {
public:
    // None before the module is created and after its release, so ask each time. Each can be called only where the
    // module's own header is included.
    template <class T = TimerModule>
    static T* Timer()
    {
        return CallCondition<T>(ModuleType::TimerModule);
    }
    template <class T = FrameTimerModule>
    static T* FrameTimer()
    {
        return CallCondition<T>(ModuleType::FrameTimerModule);
    }
    template <class T = MessageModule>
    static T* Message()
    {
        return CallCondition<T>(ModuleType::MessageModule);
    }
    template <class T = BundleModule>
    static T* Bundle()
    {
        return CallCondition<T>(ModuleType::BundleModule);
    }
    template <class T = LuaModule>
    static T* Lua()
    {
        return CallCondition<T>(ModuleType::LuaModule);
    }
    template <class T = NetModule>
    static T* Net()
    {
        return CallCondition<T>(ModuleType::NetModule);
    }
    // Outside the kernel; none once the program ends.
    template <class T = SimpleTimerModule>
    static T* SimpleTimer()
    {
        return T::Instance();
    }
    template <class T = LoadingModule>
    static T& Loading()
    {
        return T::Instance();
    }

    template <class T>
    static T* CallCondition(ModuleType type)
    {
        const ModulesKernel* kernel = Framework::Instance().Kernel();
        Module* module = kernel ? kernel->Module(type) : nullptr;
        if (!module || !module->IsCreated())
            return nullptr;
        return typeid(*module) == typeid(T) ? static_cast<T*>(module) : dynamic_cast<T*>(module);
    }
};
