// Which words players may not use. Chat words are masked, account words refuse a name even with up to five other
// characters between theirs, and the words that the servers hand out do both. Main thread only.
#pragma once

#include "game/base/door.h"
#include "game/base/singleton.h"
#include "game/util/values/word_filter.h"

#include <string>
#include <string_view>
#include <vector>

class ProhibitWordCfgMgr : public Singleton<ProhibitWordCfgMgr> {
public:
    // Where the servers' lists lie.
    static inline Door<std::string()> ForbidWordsAddress{"the address of the servers' lists of words"};

    // Reads the files and asks for the servers' words; once for the process.
    void LoadProhibitWord();

    bool IsBanChatWord(std::string_view text);
    // A "*" for each UTF-16 unit of a listed word.
    std::string ReplaceBanChatWord(std::string_view text);
    bool IsBanAccountWordRegex(std::string_view name);

    void AddChatWord(std::string_view word) { m_ChatDFA.AddKeyword(word); }
    void AddAccountWord(std::string_view word);
    // A list with one word a line.
    void AddServerWords(std::string_view list);

private:
    friend class Singleton<ProhibitWordCfgMgr>;
    ProhibitWordCfgMgr() = default;
    void LoadFile(bool isExtra);
    void LoadSet(const std::string& path);
    void LoadBadKeyword();

    DFA m_UserChat, m_ChatDFA;
    std::vector<std::u16string> m_BanAccount;
    bool m_Init = false;
};
