// Finds the file of a configuration table among the forms that it may ship in, reads it and fills the table.
//
//     ConfigFileManager::Instance().Load(pool);                    // at once
//     ConfigFileManager::Instance().LoadAsyn(pool, [] { ... });    // read and parsed beside the frames
//
// The reader thread only makes new rows; they go live on the main thread, where end actions, texts of the loading
// screen and errors come too. A file that can't be used blocks entering the game, and the rows that the table had stay.
// Called from the main thread. Tables live as long as the process.
#pragma once

#include "game/base/singleton.h"
#include "game/util/files/path_type.h"

#include <condition_variable>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

class IDataPool;

// What a table's file holds.
enum class ConfigForm {
    Xml = 1,             // plain or enveloped
    EncipheredXml = 2,   // AES
    XmlReader = 3,       // as the first, read row by row
    Binary = 4,          // the binary table
    EncipheredBinary = 5 // AES
};

class ConfigFileManager : public Singleton<ConfigFileManager> {
public:
    // Key texts of the enciphered forms.
    static const std::string& Key();
    static const std::string& IvKey();

    // Empty when the table has no file.
    std::string GetUrl(const IDataPool& pool, ConfigForm& form, bool isPackage = false) const;

    // False when there was nothing to read. A file that doesn't parse is reported, and the answer is true.
    bool Load(IDataPool& pool, bool isPackage = false);
    // `endCall` runs on the main thread, in the order of the requests, however the reading ends. For a table without a
    // file it runs at once.
    void LoadAsyn(IDataPool& pool, std::function<void()> endCall = {}, bool isPackage = false);
    // The file's bytes into the table.
    void ReadConfig(IDataPool& pool, std::string bytes, ConfigForm form, const std::string& path);

    // False for a missing or empty file.
    static bool ReadAllBytes(const std::string& path, std::string& bytes);

    // Ends the reader thread after the file it is at. What waits is dropped without its end action. A later LoadAsyn
    // starts it again.
    void Exit();

    // By path, without the steps upwards and in lower case. Of two the later stays.
    static void ClassificationDataPool(std::map<std::string, IDataPool*>& byPath, const std::vector<IDataPool*>& pools);
    static std::string GetConfigPath(std::string_view path, PathType type);

private:
    friend class Singleton<ConfigFileManager>;
    struct Request;

    ConfigFileManager() = default;
    void OnThreadReadConfig();

    std::thread m_ReadThread;
    std::mutex m_lock; // of what follows
    std::condition_variable m_ThreadEvent;
    std::deque<std::shared_ptr<Request>> m_ReadQueue;
    bool m_ThreadExit = true;
};
