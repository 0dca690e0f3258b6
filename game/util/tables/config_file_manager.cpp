#include "game/util/tables/config_file_manager.h"

#include "common/cipher_keys.h"
#include "common/file.h"
#include "common/letter_case.h"
#include "game/base/debug.h"
#include "game/util/files/crypto.h"
#include "game/util/files/path_util.h"
#include "game/util/files/path_utility.h"
#include "game/util/files/vxk.h"
#include "game/util/tables/idata_pool.h"
#include "game/util/tables/load_manager.h"

#include "engine/core/clock.h"
#include "engine/core/main_thread.h"

#include <chrono>
#include <exception>
#include <memory>

#include <pthread.h>

namespace {

// From one file to the next at least, so that the frames keep their rhythm while tables go live. The many small ones
// don't disturb them.
constexpr std::chrono::milliseconds kPause{20}, kSmall{3};

bool IsAny(PathType type, std::initializer_list<PathType> types)
{
    return std::find(types.begin(), types.end(), type) != types.end();
}

struct Read {
    std::unique_ptr<PoolGeneration> rows;
    std::string fault; // the file couldn't be read or deciphered
};

// Any thread.
Read Parse(const IDataPool& pool, std::string bytes, ConfigForm form)
{
    try {
        if (form == ConfigForm::EncipheredXml || form == ConfigForm::EncipheredBinary)
            bytes = Crypto::AESDecryptData(bytes, ConfigFileManager::Key(), ConfigFileManager::IvKey());
        if (form == ConfigForm::Binary || form == ConfigForm::EncipheredBinary)
            return {pool.Parse(PoolForm::Binary, std::move(bytes)), ""};
        std::string text = pool.Decode(std::move(bytes));
        if (form != ConfigForm::EncipheredXml)
            text = OpenConfigurationText(std::move(text));
        return {pool.Parse(form == ConfigForm::XmlReader ? PoolForm::XmlReader : PoolForm::Xml, std::move(text)), ""};
    } catch (const std::exception& error) {
        return {nullptr, error.what()};
    }
}

// Files that the game writes itself, and can do without.
bool IsOwn(const IDataPool& pool)
{
    return pool.CfgPathType() == PathType::PlatformConfig;
}

bool MayBeMissing(const IDataPool& pool)
{
    return IsAny(pool.CfgPathType(), {PathType::Config, PathType::PlatformSetting, PathType::PlatformConfig}) ||
           pool.ClassName() == "PurchasedCheck";
}

void BlockEntering(const IDataPool& pool, std::string_view text)
{
    if (IsOwn(pool)) {
        CDebug::LogWarning("{}. It is taken as missing.", text);
        return;
    }
    LoadManager::Instance().SetErrorText(text);
    LoadManager::Instance().ForbiddenEnter = true;
}

void TellBegin(const IDataPool& pool, ConfigForm form)
{
    CDebug::Log("{0} : {1}", pool.ClassName(), int(form));
    LoadManager::Instance().SetInfo(pool.DesName());
}

// Main thread.
void GoLive(IDataPool& pool, const std::string& path, Read read)
{
    std::string error = std::move(read.fault);
    try {
        if (read.rows)
            error = pool.Publish(std::move(read.rows));
    } catch (const std::exception& failure) { // of the table's own OnLoadDone
        error = failure.what();
    }
    if (!error.empty())
        BlockEntering(pool, fmt::format("[Read Config Error] DesName: {} \n FilePath: {} \n Message: {}",
                                        pool.DesName(), path, error));
}

} // namespace

struct ConfigFileManager::Request {
    IDataPool* pool;
    std::string path;
    ConfigForm form;
    std::function<void()> endCall;
    std::unique_ptr<engine::OwnWork> reading = std::make_unique<engine::OwnWork>();

    Request(IDataPool* itsPool, std::string itsPath, ConfigForm itsForm, std::function<void()> itsEndCall)
        : pool(itsPool), path(std::move(itsPath)), form(itsForm), endCall(std::move(itsEndCall))
    {
    }
};

const std::string& ConfigFileManager::Key()
{
    return common::CipherKeys::Get("config.key");
}

const std::string& ConfigFileManager::IvKey()
{
    return common::CipherKeys::Get("config.iv");
}

std::string ConfigFileManager::GetUrl(const IDataPool& pool, ConfigForm& form, bool isPackage) const
{
    const PathType type = pool.CfgPathType();
    const std::string name = PathUtility::GetFileName(PathUtility::FixedPathSeparators(pool.Path()));
    form = ConfigForm::Xml;
    if (isPackage)
        return PathUtility::GetPackagePath(name, type);

    const std::string stem = PathUtility::GetFileNameWithoutExtension(name);
    std::string path;
    PathUtility::GetRealPath(name, path, type);
    if (type == PathType::DB && path.empty()) {
        constexpr std::pair<std::string_view, ConfigForm> kProtected[] = {
            {".dbe", ConfigForm::EncipheredXml}, {".db", ConfigForm::Binary}, {".dbc", ConfigForm::EncipheredBinary}};
        for (const auto& [extension, itsForm] : kProtected) {
            form = itsForm;
            PathUtility::GetRealPath(stem + std::string(extension), path, type);
            if (!path.empty())
                break;
        }
    } else if (IsAny(type, {PathType::PlatformSetting, PathType::FrameworkSetting, PathType::PlatformConfig})) {
        form = path.empty() ? ConfigForm::Binary : ConfigForm::XmlReader;
        if (path.empty())
            PathUtility::GetRealPath(stem + ".set", path, type);
    }
    return path;
}

bool ConfigFileManager::ReadAllBytes(const std::string& path, std::string& bytes)
{
    std::optional<std::string> read = common::ReadFile(path);
    if (!read || read->empty())
        return false;
    bytes = std::move(*read);
    return true;
}

bool ConfigFileManager::Load(IDataPool& pool, bool isPackage)
{
    ConfigForm form;
    const std::string path = GetUrl(pool, form, isPackage);
    std::string bytes;
    if (path.empty()) {
        if (!MayBeMissing(pool))
            LoadManager::Instance().SetErrorText("read error : " + pool.Path());
        return false;
    }
    if (!ReadAllBytes(path, bytes)) {
        BlockEntering(pool, "read error : " + path);
        return false;
    }
    TellBegin(pool, form);
    Read read = Parse(pool, std::move(bytes), form);
    const bool couldBeRead = read.fault.empty();
    GoLive(pool, path, std::move(read));
    return couldBeRead;
}

void ConfigFileManager::ReadConfig(IDataPool& pool, std::string bytes, ConfigForm form, const std::string& path)
{
    TellBegin(pool, form);
    GoLive(pool, path, Parse(pool, std::move(bytes), form));
}

void ConfigFileManager::LoadAsyn(IDataPool& pool, std::function<void()> endCall, bool isPackage)
{
    ConfigForm form;
    std::string path = GetUrl(pool, form, isPackage);
    if (path.empty()) {
        if (!MayBeMissing(pool)) {
            CDebug::LogError("{}: there is no file {}", pool.DesName(), pool.Path());
            LoadManager::Instance().SetErrorText(pool.ClassName() + " unkonw load url.");
        }
        if (endCall)
            endCall();
        return;
    }
    {
        const std::lock_guard guard(m_lock);
        m_ReadQueue.push_back(std::make_shared<Request>(&pool, std::move(path), form, std::move(endCall)));
        m_ThreadExit = false;
    }
    if (!m_ReadThread.joinable())
        m_ReadThread = std::thread(&ConfigFileManager::OnThreadReadConfig, this);
    m_ThreadEvent.notify_one();
}

void ConfigFileManager::OnThreadReadConfig()
{
    pthread_setname_np(pthread_self(), "ConfigFileMgr"); // at most 15 characters
    std::unique_lock guard(m_lock);
    for (;;) {
        m_ThreadEvent.wait(guard, [this] { return m_ThreadExit || !m_ReadQueue.empty(); });
        if (m_ThreadExit)
            return;
        const std::shared_ptr<Request> request = std::move(m_ReadQueue.front());
        m_ReadQueue.pop_front();
        guard.unlock();

        const auto begin = std::chrono::steady_clock::now();
        engine::MainThread::Post([request] { TellBegin(*request->pool, request->form); });
        std::string bytes;
        const bool isThere = ReadAllBytes(request->path, bytes);
        const auto read =
            std::make_shared<Read>(isThere ? Parse(*request->pool, std::move(bytes), request->form) : Read());
        engine::MainThread::Post([request, read, isThere] {
            if (isThere)
                GoLive(*request->pool, request->path, std::move(*read));
            else
                BlockEntering(*request->pool, "read error : " + request->path);
            if (request->endCall)
                request->endCall();
        });
        request->reading.reset();

        guard.lock();
        if (std::chrono::steady_clock::now() - begin > kSmall)
            m_ThreadEvent.wait_until(guard, begin + kPause, [this] { return m_ThreadExit; });
    }
}

void ConfigFileManager::Exit()
{
    {
        const std::lock_guard guard(m_lock);
        m_ThreadExit = true;
        m_ReadQueue.clear();
    }
    m_ThreadEvent.notify_one();
    if (m_ReadThread.joinable())
        m_ReadThread.join();
    CDebug::Log("关闭配置数据读取线程");
}

void ConfigFileManager::ClassificationDataPool(std::map<std::string, IDataPool*>& byPath,
                                               const std::vector<IDataPool*>& pools)
{
    for (IDataPool* pool : pools) {
        std::string key = pool->Path();
        for (size_t step; (step = key.find("../../")) != key.npos;)
            key.erase(step, 6);
        byPath.insert_or_assign(common::SmallLetters(std::move(key)), pool);
    }
}

std::string ConfigFileManager::GetConfigPath(std::string_view path, PathType)
{
    return PathUtility::GetFullPath(path);
}
