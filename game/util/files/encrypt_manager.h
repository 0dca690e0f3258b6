// Scrambled bundle files: each byte is XORed with one that the cipher settings name. Main thread only.
#pragma once

#include "game/base/singleton.h"

#include <fstream>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>

// The plain content of a scrambled file, read and written in place.
class EncryptStream {
public:
    // Throws std::runtime_error when the file can't be opened.
    explicit EncryptStream(const std::string& path, std::ios::openmode mode = std::ios::in);

    size_t Read(std::span<char> to); // how many bytes there were
    void Write(std::string_view bytes);
    void Seek(int64_t position);
    int64_t Position();

private:
    std::fstream m_file;
};

class EncryptManager : public Singleton<EncryptManager> {
public:
    // The same stream for the same path and code, wherever its last user left it. It stays open until Dispose.
    EncryptStream& GetEncryptStream(const std::string& url, int hashCode);
    void Dispose(const std::string& url, int hashCode);

    // Whole files; none for a missing one.
    static std::optional<std::string> GetEncryptMemory(const std::string& url);
    static std::optional<std::string> GetAESDecryptMemory(const std::string& url);

private:
    friend class Singleton<EncryptManager>;
    EncryptManager() = default;
    std::map<std::string, std::unique_ptr<EncryptStream>> m_pools;
};
