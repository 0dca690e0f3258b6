// Writes the client's log to its file, once a frame. Main thread only.
#pragma once

#include "game/base/singleton.h"

#include <cstdio>
#include <string>
#include <string_view>

class LogModule : public Singleton<LogModule> {
public:
    // Begins "log_content.txt" anew in the folder, which is made when it is missing, with the header. Without a file
    // the client runs on and its lines are dropped.
    void Start(const std::string& folder, std::string_view header);
    void Flush();
    void Close();
    // Writes what is pending to a file of its own; throws when that fails.
    void Save(const std::string& folder, std::string_view header);

    bool IsOpen() const { return m_LogWriter != nullptr; }

private:
    std::FILE* m_LogWriter = nullptr;
    std::string m_text; // keeps its capacity
};
