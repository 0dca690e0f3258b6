/*
 * Builds the kernel and takes its modules through creation, start, updates and release.
 * Framework::OnInitialization makes kernel and modules at once; OnCreate is a routine that waits
 * for the configuration tables and then starts the modules one after another. Update() passes each
 * frame on to them. Release() goes backwards through the same list and leaves the objects in
 * memory, hidden from lookups, until the kernel itself goes.
 */
#include "game/framework/modules.h"

#include "game/base/debug.h"
#include "game/index/framework_pools.h"
#include "game/util/tables/config_file_manager.h"
#include "game/util/tables/load_manager.h"

#include "engine/core/clock.h"

#include <chrono>
#include <ranges>

namespace {

// The order counts: modules are created, started and updated in it and released in reverse.
constexpr const char* kModuleNames[] = {"TimerModule",    "FrameTimerModule", "MessageModule",  "BundleModule",
                                        "ResourceModule", "LuaModule",        "AudioModule",    "GUIModule",
                                        "NetModule",      "AnimationModule",  "ParticleModule", "InputModule",
                                        "RecordModule"};
static_assert(std::size(kModuleNames) == size_t(ModuleType::Count));

class StopWatch {
public:
    double Seconds() const { return std::chrono::duration<double>(std::chrono::steady_clock::now() - m_start).count(); }

private:
    std::chrono::steady_clock::time_point m_start = std::chrono::steady_clock::now();
};

} // namespace

ModulesKernel::~ModulesKernel() = default;

bool ModulesKernel::OnInitialization()
{
    m_released = false;
    for (const char* name : kModuleNames)
        Register(ClassTable<::Module>::Create(name));
    return true;
}

void ModulesKernel::Register(std::unique_ptr<::Module> module)
{
    if (!module)
        return;
    // Keeps one module per type. The newcomer goes to the end of the list, not into the old one's
    // place.
    UnRegister(module->Type());
    m_modules.push_back(std::move(module));
    m_modules.back()->Initialization();
}

void ModulesKernel::UnRegister(ModuleType type)
{
    for (size_t i = 0; i < m_modules.size(); ++i) {
        if (m_modules[i]->Type() != type)
            continue;
        // Taken off the list before its Release, so that a lookup made meanwhile no longer finds
        // the module; the memory goes on return.
        const std::unique_ptr<::Module> removed = std::move(m_modules[i]);
        m_modules.erase(m_modules.begin() + ptrdiff_t(i));
        removed->Release();
        return;
    }
}

Module* ModulesKernel::Module(ModuleType type) const
{
    if (!m_released) // the connection is the last one, and is asked for with every message
        for (const std::unique_ptr<::Module>& module : m_modules | std::views::reverse)
            if (module->Type() == type)
                return module.get();
    return nullptr;
}

engine::Routine ModulesKernel::OnStart()
{
    // By index, since a module may register another while this routine is suspended; the grown
    // list is then started to its end.
    for (size_t i = 0; i < m_modules.size(); ++i) {
        ::Module* const module = m_modules[i].get();
        CDebug::Log("start module {0}", module->ClassName());
        co_await module->Start();
    }
}

void ModulesKernel::OnUpdate()
{
    for (size_t i = 0; i < m_modules.size(); ++i)
        if (m_modules[i]->IsCreated())
            m_modules[i]->Update();
}

void ModulesKernel::OnRelease()
{
    // With three modules `i` takes 2, 1, 0; an empty list never enters the loop.
    for (size_t i = m_modules.size(); i-- > 0;) {
        if (!m_modules[i]->IsCreated())
            continue;
        CDebug::Log("release module {0}", m_modules[i]->ClassName());
        m_modules[i]->Release();
    }
    // Set last: until here the modules can still find each other while they release.
    m_released = true;
}

bool Framework::OnInitialization()
{
    const StopWatch watch;
    if (m_kernel)
        m_kernel->Release();
    // The kernel is in place before its Initialization, so a module can already reach it through
    // Framework there.
    m_kernel = std::make_unique<ModulesKernel>();
    m_kernel->Initialization();
    CDebug::Log("init cost time: {0:.3f}, {1}", watch.Seconds(), m_kernel->ClassName());
    m_created = true;
    return true;
}

engine::Routine Framework::LoadBaseConfig()
{
    CDebug::Log("load framework config");
    const std::vector<IDataPool*>& pools = FrameworkSettingDataPoolsInfo::GetDataPools();
    // Shared: the framework may be gone before the last table arrives.
    const auto arrived = std::make_shared<size_t>(0);
    for (IDataPool* pool : pools)
        ConfigFileManager::Instance().LoadAsyn(*pool, [arrived, total = pools.size()] {
            ++*arrived;
            // With four tables the first arrival gives 0.1 / 4 = 0.025 and the last 0.1. With
            // none, the wait below is over at once.
            LoadManager::Instance().SetPercent(float(*arrived) * 0.1f / float(total));
        });
    const auto isDone = [arrived, total = pools.size()] { return *arrived >= total; };
    co_await engine::Until(isDone);
    CDebug::Log("load framework config end. {0}", *arrived);
}

engine::Routine Framework::OnCreate()
{
    CDebug::Log("create framework");
    co_await LoadBaseConfig();
    const StopWatch watch;
    co_await m_kernel->Start();
    CDebug::Log("create cost time: {0:.3f}, {1}", watch.Seconds(), m_kernel->ClassName());
    if (CreateCall)
        CreateCall(m_kernel->TotalCount());
    if (!m_kernel->IsRuning()) {
        CDebug::Log("No IsRuning : {0}", m_kernel->ClassName());
        co_await engine::NextFrame();
    }
}

void Framework::Update()
{
    // `m_created` is set after the kernel exists, so testing it first keeps a null pointer from
    // being used.
    if (m_created && m_kernel->IsCreated())
        m_kernel->Update();
}

void Framework::Release()
{
    if (m_kernel && m_kernel->IsCreated())
        m_kernel->Release();
}
