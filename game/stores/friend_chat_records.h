// What was said between the player and his friends. Each role has a file of its own with the newest of it, written
// after each message.
#pragma once

#include "game/base/singleton.h"

#include <cstdint>
#include <string>
#include <vector>

struct FriendChatRecord {
    std::string sender, receiver, text;
    uint64_t time = 0; // Unix seconds
};

class FriendChatRecordMgr : public Singleton<FriendChatRecordMgr> {
public:
    static constexpr size_t MAX_FRIEND_CHATRECORD_NUM = 20; // in the file, of all friends together

    void AddRecord(FriendChatRecord record); // and saves
    // Between these two, whoever wrote.
    std::vector<FriendChatRecord> GetRecords(const std::string& one, const std::string& other);
    // What the file has takes the place of what is known. False without a file.
    bool LoadFromFile();

private:
    void Follow();
    bool SaveToFile() const;
    std::string Path() const;

    std::vector<FriendChatRecord> m_RecordList;
    uint64_t m_role = 0; // whose these are
};
