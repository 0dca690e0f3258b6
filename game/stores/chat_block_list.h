// Players whose chat the player doesn't want to see, until the program ends.
#pragma once

#include "game/base/singleton.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

class ChatBlockListMgr : public Singleton<ChatBlockListMgr> {
public:
    const std::vector<std::string>& ChatBlockList() const { return m_BlockList; }

    // A name alone, or as the servers send it, with more behind a ":".
    bool IsPlayerInChatBlockList(std::string_view name) const
    {
        name = name.substr(0, name.find(':'));
        return !name.empty() && std::ranges::find(m_BlockList, name) != m_BlockList.end();
    }
    // False for one that is listed.
    bool AddBlockPlayer(std::string_view name)
    {
        if (name.empty() || std::ranges::find(m_BlockList, name) != m_BlockList.end())
            return false;
        m_BlockList.emplace_back(name);
        return true;
    }
    bool DelBlockPlayer(std::string_view name)
    {
        const auto found = std::ranges::find(m_BlockList, name);
        return found != m_BlockList.end() && DelBlockPlayer(size_t(found - m_BlockList.begin()));
    }
    bool DelBlockPlayer(size_t index)
    {
        if (index >= m_BlockList.size())
            return false;
        m_BlockList.erase(m_BlockList.begin() + ptrdiff_t(index));
        return true;
    }

private:
    std::vector<std::string> m_BlockList; // in the order of adding
};
