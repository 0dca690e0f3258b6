#include "game/app/update_agent.h"

#include "common/file.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/base/executors.h"
#include "game/data/db_manager.h"
#include "game/data/magic_configs.h"
#include "game/data/map_marks.h"
#include "game/data/name_lists.h"
#include "game/data/quest_template.h"
#include "game/data/table_lists.h"
#include "game/framework/loading_module.h"
#include "game/framework/managers.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/lua/lua_gui_manager.h"
#include "game/lua/lua_manager.h"
#include "game/lua/lua_task.h"
#include "game/roles/role_data_manager.h"
#include "game/scene/auto_find_path.h"
#include "game/session/launcher_shared_data.h"
#include "game/session/server_list.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/setting_lists.h"
#include "game/skills/magic_manager.h"
#include "game/util/files/path_utility.h"
#include "game/util/tables/config_file_manager.h"

#include <filesystem>
#include <map>
#include <optional>

namespace {

constexpr const char* kBox = "MessageBox_UpdateAgentResource";

MessageBox* BoxOf(const std::string& name)
{
    RDWndBase* const desktop = UIManager::The().GetDeskTopM();
    return desktop ? desktop->Part<MessageBox>(name) : nullptr;
}

// Dots that come and go say that it works on, until the box has something else to say.
void ShowWork(MessageBox& box)
{
    constexpr uint32_t kWorking = 1, kMostDots = 5;
    constexpr int kRhythm = 500; // milliseconds
    box.SetWndParam(kWorking);
    box.SetMessageText("资源更新中.");
    box.SetChildText("MessageBox_Cancle", "中止");
    RDWndBase* const ok = box.FindChildM("MessageBox_OK");
    if (!ok)
        return;
    ok->SetEnableM(false);
    ok->SetTextM(".");
    ok->AddTimer(0, kRhythm, [&box, ok, count = 0u](int) mutable {
        if (box.GetWndParam() != kWorking)
            return;
        count = (count + 1) % kMostDots;
        const std::string dots(count + 1, '.');
        ok->SetTextM(dots);
        box.SetMessageText("资源更新中" + dots);
    });
}

// Two files stay as they are whatever arrives: the running game counts on them.
class KeptSettings {
public:
    KeptSettings()
    {
        for (const char* const name : {"Setting/Magic.xml", "Setting/Skill.xml"})
            m_files[PathUtility::GetExtraPath(name)] = common::ReadFile(PathUtility::GetExtraPath(name));
    }
    ~KeptSettings()
    {
        for (const auto& [path, bytes] : m_files)
            if (bytes && !common::ReplaceFile(path, *bytes))
                CDebug::LogError("{} can't be put back", path);
    }

private:
    std::map<std::string, std::optional<std::string>> m_files;
};

const bool s_fillsUpdate =
    MessageBox::FillOk(MESSAGE_UPDATE_AGENT_RESOURCE,
                       [](MessageBox& box) {
                           UpdateAgent& agent = UpdateAgent::Instance();
                           const std::string why = agent.Init(box.GetIDM());
                           if (!why.empty())
                               return box.SetMessageText(why);
                           ShowWork(box);
                           agent.Start();
                       }) &&
    MessageBox::FillCancel(MESSAGE_UPDATE_AGENT_RESOURCE, [](MessageBox&) { UpdateAgent::Instance().Stop(); });

} // namespace

void UpdateAgent::Ask()
{
    (new MessageBox(kBox, MESSAGE_UPDATE_AGENT_RESOURCE, MESSAGE_STYLE_OKCANCEL))
        ->SetMessageText("是否开始同步自定义资源?");
}

std::string UpdateAgent::Init(const std::string& messageBox)
{
    m_box = messageBox;
    const std::string area = ServerList::Site("m_AreaID");
    const bool hasArea = common::WholeNumber<uint32_t>(area).value_or(0) != 0;
    return hasArea && !ServerList::Site("m_OEMResUrl").empty() ? "" : "当前登录器不支持自定义资源的热更新";
}

void UpdateAgent::Start()
{
    const LauncherSharedData& launcher = LauncherSharedData::Instance();
    std::vector<BaseFileData> lists;
    BaseFileData& area = lists.emplace_back(BaseFileData::Extra);
    area.AddUrls(ServerList::Site("m_OEMResUrl"), std::to_string(launcher.serverId));
    area.TestServerUseOssUrlFirst();
    if (launcher.HasUserResource())
        lists.emplace_back(BaseFileData::User)
            .AddUrls(ServerList::Site("m_MiniClientUrl"), "UserResource/" + launcher.userResourceId);
    Stop();
    m_loadState = Download;
    m_update = std::make_shared<ResourceUpdate>(std::move(lists));
    Executors::RunOnCoroutineNoReturn(Run(m_update));
}

void UpdateAgent::Stop()
{
    if (m_update)
        m_update->Stop();
}

engine::Routine UpdateAgent::Run(std::shared_ptr<ResourceUpdate> update)
{
    const auto isFree = [this] { return m_fetching.expired(); };
    co_await engine::Until(isFree);
    auto fetching = std::make_shared<int>();
    m_fetching = fetching;
    {
        const KeptSettings kept;
        co_await ResourceUpdate::Run(update);
    }
    if (update->IsStopped() || update->Failure().empty()) { // it would count the two as new ones
        std::error_code ignored;
        std::filesystem::remove(PathUtility::GetExtraPath("filelist.txt"), ignored);
    }
    fetching.reset();
    if (m_update != update)
        co_return; // another has begun, and tells how it goes
    m_update.reset();
    if (update->IsStopped() || !update->Failure().empty()) {
        m_loadState = Null;
        if (!update->IsStopped())
            Say(update->Failure());
        co_return;
    }
    m_loadState = Loaded;
    LoadPools();
}

void UpdateAgent::LoadPools()
{
    LoadingModule& loading = LoadingModule::Instance();
    for (const auto* const pools : {&DBDataPoolsInfo::GetDataPools(), &GameSettingDataPoolsInfo::GetDataPools()})
        for (IDataPool* const pool : *pools)
            loading.AddTask<LoadingAgentTask>().Set(*pool);
    loading.SetMapKey("AgentLoad");
    loading.OnUpdateProcess = [](int process, int total, const std::string&) {
        CDebug::Log("AgentLoad cur:{0} tol:{1}", process, total);
    };
    loading.OnExit = [this](int, int, const std::string&) { OnLoadDone(); };
    loading.Ready();
    loading.Begin();
}

// Whatever was made from tables and scripts is made anew, in the order of the start.
void UpdateAgent::OnLoadDone()
{
    ConfigFileManager::Instance().Exit();
    LuaTask::Instance().ClearTask();
    LuaManager& scripts = LuaManager::Instance();
    scripts.ClearLuaScripts();
    scripts.InitGlobalVarsTable();
    LuaGUIManager::Instance().Load();
    scripts.LoadAllLuaFiles();
    RoleDataManager::Instance().ReadLuaSettings();
    QuestTemplate::Instance().Load();
    Managers::Magic()->OnExitGame(); // its effects are made from the old ones
    MagicCfgMgr::Instance().Load(scripts.GetLuaGlobal("UseExtraMagic", false));
    NameManager::Instance().Load();
    RegionDataMgr::Instance().Load();
    MonsterNPCDataMgr::Instance().Load();
    DBManager::Instance().LoadData();
    AutoFindPathObject::Instance().Initialize();
    GameSettingParse::Instance().ReloadAgentSetting();
    UIManager::The().InitLuaGlobal();
    m_loadState = Null;
    CloseBox();
}

void UpdateAgent::Say(const std::string& text) const
{
    if (MessageBox* const box = BoxOf(m_box)) {
        box->SetWndParam(0);
        box->SetMessageText(text);
    }
}

void UpdateAgent::CloseBox() const
{
    if (MessageBox* const box = BoxOf(m_box))
        box->CloseM();
}
