#include "game/data/prohibited_words.h"

#include "common/encoding.h"
#include "common/file.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/base/http_utility.h"
#include "game/session/server_list.h"
#include "game/util/files/path_utility.h"
#include "game/util/files/zrc4.h"
#include "game/util/tables/data_pools.h"
#include "game/util/tables/load_manager.h"
#include "game/util/values/binary.h"

#include <algorithm>
#include <filesystem>

namespace {

struct AccountWords {
    std::vector<std::string> AccountWord;
    RECORD_FIELDS(AccountWords, {"AccountWord", &Self::AccountWord, Elements})
};
struct ChatWords {
    std::vector<std::string> ChatWord;
    RECORD_FIELDS(ChatWords, {"ChatWord", &Self::ChatWord, Elements})
};
struct ProhibitWordCfg {
    std::vector<AccountWords> Account;
    std::vector<ChatWords> Chat;
    RECORD_FIELDS(ProhibitWordCfg, {"Account", &Self::Account, Elements}, {"Chat", &Self::Chat, Elements})
};

class ProhibitWordFile : public ListDataPool<ProhibitWordCfg> {
public:
    std::string Path() const override { return "../Setting/prohibitword.xml"; }
    std::string DesName() const override { return "敏感词"; }
    std::string ItemName() const override { return "ProhibitWord"; }
    PathType CfgPathType() const override { return PathType::GameSetting; }
};

// Whether the word's units stand in the name in their order, each at most five others behind the one before.
bool StandsLoosely(std::u16string_view name, std::u16string_view word, size_t from, size_t to)
{
    constexpr size_t kBetween = 5;
    for (size_t i = from; i < std::min(to, name.size()); ++i)
        if (name[i] == word[0] && (word.size() == 1 || StandsLoosely(name, word.substr(1), i + 1, i + 2 + kBetween)))
            return true;
    return false;
}

} // namespace

void ProhibitWordCfgMgr::LoadProhibitWord()
{
    if (std::exchange(m_Init, true))
        return;
    LoadBadKeyword();
    LoadFile(false);
    LoadFile(true);
}

void ProhibitWordCfgMgr::LoadFile(bool isExtra)
{
    ProhibitWordFile file;
    std::string xml, set;
    PathUtility::GetRealPath("prohibitword.xml", xml, PathType::GameSetting, isExtra);
    PathUtility::GetRealPath("prohibitword.set", set, PathType::GameSetting, isExtra);
    if (!std::filesystem::exists(xml))
        return LoadSet(set);
    if (!file.TryReadXml(xml, FromXmlType::FromXml, true) || file.Count() == 0)
        return;
    for (const AccountWords& group : file.Get(0)->Account)
        for (const std::string& word : group.AccountWord)
            AddAccountWord(word);
    for (const ChatWords& group : file.Get(0)->Chat)
        for (const std::string& word : group.ChatWord)
            AddChatWord(word);
}

// Like the other binary tables, but its one row has the words themselves in place of a cell for each column.
void ProhibitWordCfgMgr::LoadSet(const std::string& path)
{
    const std::optional<std::string> bytes = common::ReadFile(path);
    if (!bytes)
        return;
    BinaryReader reader(*bytes);
    if (reader.Read<int32_t>() == 0 && !reader.Failed())
        return; // no row
    for (size_t left = reader.Count(1); left > 0; --left)
        reader.Text();
    for (const auto add : {&ProhibitWordCfgMgr::AddAccountWord, &ProhibitWordCfgMgr::AddChatWord})
        for (size_t left = reader.Count(1); left > 0; --left)
            if (const std::string_view word = reader.Text(); !word.empty())
                (this->*add)(word);
    if (!reader.Failed())
        return;
    LoadManager::Instance().SetErrorText("敏感词: " + path + " is damaged");
    LoadManager::Instance().ForbiddenEnter = true;
}

void ProhibitWordCfgMgr::LoadBadKeyword()
{
    const std::string folder = ForbidWordsAddress();
    if (folder.empty())
        return;
    const std::string address = folder + ServerList::Instance().GetSiteValue("m_AgentID") + "/badkeyword.txt";
    constexpr int kSeconds = 30;
    HttpUtility::AsyncGet(address, {}, kSeconds)->OnCallback([](AsyncResult<std::string>& reply) {
        Guarded("the servers' words can't be read: ",
                [&] { Instance().AddServerWords(ZRc4::ParseDataDecode(reply.Result(), common::Encoding::Gb2312)); });
    });
}

// Some signs stand for themselves nowhere in the lists.
void ProhibitWordCfgMgr::AddAccountWord(std::string_view word)
{
    constexpr std::string_view kAlone[] = {"^", "$", ".", "[", "]", "\\", "{", "}", "|"};
    if (std::ranges::find(kAlone, word) != std::end(kAlone))
        return;
    std::u16string left;
    const std::u16string units = common::ToUtf16(word);
    for (size_t i = 0; i < units.size(); ++i)
        if (units[i] == '\\' && i + 1 < units.size() && units[i + 1] == '\\')
            ++i;
        else if (std::u16string_view(u"*()?+/").find(units[i]) == std::u16string_view::npos)
            left += units[i];
    if (!left.empty())
        m_BanAccount.push_back(std::move(left));
}

void ProhibitWordCfgMgr::AddServerWords(std::string_view list)
{
    for (std::string_view word : common::Split(list, '\n')) {
        if (word.ends_with('\r'))
            word.remove_suffix(1);
        if (!word.empty())
            m_UserChat.AddKeyword(word);
    }
}

bool ProhibitWordCfgMgr::IsBanChatWord(std::string_view text)
{
    TestDFACallBack found;
    std::string copy(text);
    m_ChatDFA.Search(copy, found);
    return found.count > 0;
}

std::string ProhibitWordCfgMgr::ReplaceBanChatWord(std::string_view text)
{
    std::string masked(text);
    m_ChatDFA.Search(masked);
    m_UserChat.Search(masked);
    return masked;
}

bool ProhibitWordCfgMgr::IsBanAccountWordRegex(std::string_view name)
{
    const std::u16string units = common::ToUtf16(name);
    if (std::ranges::any_of(m_BanAccount,
                            [&](std::u16string_view word) { return StandsLoosely(units, word, 0, units.size()); }))
        return true;
    TestDFACallBack found;
    std::string copy(name);
    m_UserChat.Search(copy, found);
    return found.count > 0;
}
