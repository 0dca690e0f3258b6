#include "game/base/log_module.h"

#include "game/base/debug.h"

#include "common/file.h"
#include "engine/core/log.h"

#include <filesystem>

namespace {

constexpr const char* kFileName = "/log_content.txt";

}

void LogModule::Start(const std::string& folder, std::string_view header)
{
    Close();
    std::error_code failed; // opening the file tells the same
    std::filesystem::create_directories(folder, failed);
    m_LogWriter = std::fopen((folder + kFileName).c_str(), "we");
    if (!m_LogWriter) {
        CDebug::LogError("日志文件全部被占用");
        return;
    }
    std::fwrite(header.data(), 1, header.size(), m_LogWriter);
    std::fflush(m_LogWriter);
}

void LogModule::Flush()
{
    CDebug::Save(m_text);
    if (m_text.empty() || !m_LogWriter)
        return;
    std::fwrite(m_text.data(), 1, m_text.size(), m_LogWriter);
    std::fflush(m_LogWriter);
}

void LogModule::Close()
{
    if (!m_LogWriter)
        return;
    Flush();
    std::fclose(m_LogWriter);
    m_LogWriter = nullptr;
}

void LogModule::Save(const std::string& folder, std::string_view header)
{
    CDebug::Save(m_text);
    if (m_text.empty())
        return;
    const std::string path = folder + kFileName;
    if (!common::ReplaceFile(path, std::string(header) + m_text))
        throw std::runtime_error("the log can't be written to " + path);
    engine::LogInfo("Save log to {}", path);
}
