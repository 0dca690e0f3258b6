/*
 * Reads and writes files XORed with a single byte, and keeps opened streams in a pool until they
 * are disposed of. Streams unscramble what they read and scramble what they write; whole files can
 * also be loaded at once, scrambled or AES enciphered.
 */
#include "game/util/files/encrypt_manager.h"

#include "common/cipher_keys.h"
#include "common/file.h"
#include "game/base/debug.h"
#include "game/util/files/crypto.h"

#include <cstdlib>

namespace {

// XOR undoes itself, so this both scrambles and restores: with key 7, 65 becomes 70 and 70 becomes
// 65 again. No byte depends on its position, so reading can start anywhere.
void Scramble(std::span<char> bytes)
{
    const char key = char(std::atoi(common::CipherKeys::Get("bundle.scramble").c_str()));
    for (char& byte : bytes)
        byte = char(byte ^ key);
}

std::string PoolKey(const std::string& url, int hashCode)
{
    return url + std::to_string(hashCode);
}

} // namespace

EncryptStream::EncryptStream(const std::string& path, std::ios::openmode mode) : m_file(path, mode | std::ios::binary)
{
    if (!m_file)
        throw std::runtime_error(path + " can't be opened");
}

size_t EncryptStream::Read(std::span<char> to)
{
    m_file.read(to.data(), std::streamsize(to.size()));
    const auto count = size_t(m_file.gcount());
    // A short read sets the fail bit, and Position would then give -1. With 40 bytes left, asking
    // for 100 returns 40.
    m_file.clear(); // the end of the file is no fault
    Scramble(to.first(count));
    return count;
}

void EncryptStream::Write(std::string_view bytes)
{
    std::string scrambled(bytes);
    Scramble(scrambled);
    m_file.write(scrambled.data(), std::streamsize(scrambled.size()));
}

void EncryptStream::Seek(int64_t position)
{
    // A file stream has one position for reading and writing, so this places the next Write too.
    m_file.seekg(position);
}

int64_t EncryptStream::Position()
{
    return m_file.tellg();
}

EncryptStream& EncryptManager::GetEncryptStream(const std::string& url, int hashCode)
{
    const std::string key = PoolKey(url, hashCode);
    const auto found = m_pools.find(key);
    if (found != m_pools.end()) {
        CDebug::Log("创建已存在Stream：{0}，当前数量：{1}", key, m_pools.size());
        return *found->second;
    }
    // The stream is opened before it enters the pool, so a file that can't be opened throws and
    // leaves no entry.
    auto stream = std::make_unique<EncryptStream>(url);
    EncryptStream& made = *m_pools.emplace(key, std::move(stream)).first->second;
    CDebug::Log("创建Stream：{0}，当前数量：{1}", key, m_pools.size());
    return made;
}

void EncryptManager::Dispose(const std::string& url, int hashCode)
{
    const std::string key = PoolKey(url, hashCode);
    // Erasing closes the file and ends references that GetEncryptStream gave out for this key.
    if (m_pools.erase(key))
        CDebug::Log("销毁Stream：{0}，当前数量：{1}", key, m_pools.size());
    else
        CDebug::Log("销毁不存在Stream：{0}，当前数量：{1}", key, m_pools.size());
}

std::optional<std::string> EncryptManager::GetEncryptMemory(const std::string& url)
{
    std::optional<std::string> bytes = common::ReadFile(url);
    if (bytes)
        Scramble(*bytes);
    return bytes;
}

std::optional<std::string> EncryptManager::GetAESDecryptMemory(const std::string& url)
{
    std::optional<std::string> bytes = common::ReadFile(url);
    if (bytes)
        bytes = Crypto::AESDecryptData(*bytes, Crypto::BundleKey(), Crypto::BundleIvKey());
    return bytes;
}
