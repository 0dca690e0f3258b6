#include "game/stores/friend_chat_records.h"

#include "common/file.h"
#include "game/base/debug.h"
#include "game/session/game_status.h"
#include "game/util/files/path_utility.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstring>
#include <string_view>
#include <utility>

// Three texts and a time, one record after the other. A text is its length, seven bits in a byte from the lowest on,
// and its bytes; the time has eight bytes.
namespace {

void Write(std::string& file, std::string_view text)
{
    size_t length = text.size();
    for (; length >= 0x80; length >>= 7)
        file += char(length | 0x80);
    file += char(length);
    file += text;
}

// False where the file ends too early.
bool Read(std::string_view& file, std::string& text)
{
    size_t length = 0;
    for (int shift = 0; shift < 35 && !file.empty(); shift += 7) {
        const auto byte = uint8_t(file.front());
        file.remove_prefix(1);
        length |= size_t(byte & 0x7f) << shift;
        if (byte & 0x80)
            continue;
        if (length > file.size())
            return false;
        text = file.substr(0, length);
        file.remove_prefix(length);
        return true;
    }
    return false;
}

bool Read(std::string_view& file, FriendChatRecord& record)
{
    if (!Read(file, record.sender) || !Read(file, record.receiver) || !Read(file, record.text) ||
        file.size() < sizeof record.time)
        return false;
    std::memcpy(&record.time, file.data(), sizeof record.time);
    file.remove_prefix(sizeof record.time);
    return true;
}

} // namespace

std::string FriendChatRecordMgr::Path() const
{
    std::string path;
    PathUtility::GetRealPath(fmt::format("friend_chat_{}", m_role), path, PathType::Config, true);
    return path;
}

void FriendChatRecordMgr::Follow()
{
    if (m_role != GameStatus::Instance().m_PlayerSelfID)
        LoadFromFile();
}

void FriendChatRecordMgr::AddRecord(FriendChatRecord record)
{
    constexpr size_t kMost = 1000; // in memory
    Follow();
    m_RecordList.push_back(std::move(record));
    if (m_RecordList.size() > kMost)
        m_RecordList.erase(m_RecordList.begin());
    if (m_role && !SaveToFile())
        CDebug::LogError("{0} can't be written: the talk with friends is kept only until the game ends", Path());
}

std::vector<FriendChatRecord> FriendChatRecordMgr::GetRecords(const std::string& one, const std::string& other)
{
    Follow();
    std::vector<FriendChatRecord> records;
    if (!one.empty() && !other.empty())
        std::ranges::copy_if(m_RecordList, std::back_inserter(records), [&](const FriendChatRecord& record) {
            return (record.sender == one && record.receiver == other) ||
                   (record.sender == other && record.receiver == one);
        });
    return records;
}

bool FriendChatRecordMgr::LoadFromFile()
{
    const uint64_t role = GameStatus::Instance().m_PlayerSelfID;
    if (std::exchange(m_role, role) != role)
        m_RecordList.clear(); // another role has talked to others
    const std::optional<std::string> bytes = m_role ? common::ReadFile(Path()) : std::nullopt;
    if (!bytes)
        return false;
    m_RecordList.clear();
    std::string_view rest = *bytes;
    FriendChatRecord record;
    while (!rest.empty()) {
        if (!Read(rest, record)) {
            CDebug::LogError("{0} is damaged; the first {1} messages are kept", Path(), m_RecordList.size());
            break;
        }
        if (!record.sender.empty() && !record.receiver.empty() && !record.text.empty())
            m_RecordList.push_back(record);
    }
    return true;
}

bool FriendChatRecordMgr::SaveToFile() const
{
    std::string file;
    const size_t first = m_RecordList.size() - std::min(m_RecordList.size(), MAX_FRIEND_CHATRECORD_NUM);
    for (size_t i = first; i < m_RecordList.size(); ++i) {
        const FriendChatRecord& record = m_RecordList[i];
        Write(file, record.sender);
        Write(file, record.receiver);
        Write(file, record.text);
        file.append(reinterpret_cast<const char*>(&record.time), sizeof record.time);
    }
    return common::ReplaceFile(Path(), file);
}
