#include "game/session/game_status.h"

#include "common/text.h"
#include "game/base/debug.h"

namespace {

struct Switch {
    std::string_view name;
    void (*store)(GameStatus& status, int64_t value);
};
#define SWITCH(name, member)                                                                                           \
    {name, [](GameStatus& status, int64_t value) { status.member = decltype(status.member)(value); }}
#define PRESENT(name, member) {name, [](GameStatus& status, int64_t) { status.member = true; }} // any value turns it on
constexpr Switch kSwitches[] = {
    SWITCH("HpCantRun", m_DisableRunHP),
    PRESENT("1001", m_GeWeiCiShaEnable),
    SWITCH("ClassicalNPCTalk", m_ClassicalNPCTalk),
    SWITCH("RemoteOpenWarehouse", m_EnableUseRemoteWarehouse),
    SWITCH("DisallowRemoteAutoPick", m_DisallowRemoteAutoPick),
    SWITCH("UseCryptedForm", m_UseCryptedForm),
    SWITCH("NpcDistance", m_NPCTalkDistance),
    PRESENT("EnableBillInNtf", m_UseServerBillIn),
    PRESENT("EnableSmartCiSha", m_UseSmartCiSha),
    SWITCH("ServerVersion", m_ServerVersion),
    SWITCH("CangBaoGeStatus", m_CangbaogeStatus),
    SWITCH("UseSpellNtf2", m_UseSpellNtf2),
    SWITCH("UseSmartChase", m_UseSmartChase),
    SWITCH("DisableClientFollow", m_DisableClientFollow),
    SWITCH("CanRunWhenOverWeight", m_CanRunWhenOverWeight),
    SWITCH("EnableUseCountUnlimited", m_EnableUseCountUnlimited),
    SWITCH("UseNewAutoBattleLogic", m_ToggleAutoBattleLogic),
    SWITCH("CloudClientContinueFight", m_CloudClientContinueFight),
};
#undef SWITCH
#undef PRESENT

// Takes the part of the text up to the separator off its front.
std::string_view Cut(std::string_view& text, char separator)
{
    const size_t end = std::min(text.find(separator), text.size());
    const std::string_view part = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    return part;
}

} // namespace

template class Singleton<GameStatus>;

bool GameStatus::SetSwitch(std::string_view name, int64_t value)
{
    for (const Switch& known : kSwitches) {
        if (known.name != name)
            continue;
        known.store(*this, value);
        return true;
    }
    return false;
}

void GameStatus::SetSceneScale(float scale)
{
    if (scale > 1.1f && scale < 1.35f)
        m_SenceScale = 1.25f;
    else if (scale > 1.34f && scale < 1.75f)
        m_SenceScale = 1.5f;
    else if (scale > 1.74f)
        m_SenceScale = 2;
    else
        m_SenceScale = 1;
}

void GameStatus::SetSkillLockList(std::string_view text)
{
    if (text.empty())
        return;
    m_SkillLockList.clear();
    while (!text.empty()) {
        std::string_view group = Cut(text, '|');
        std::vector<int> numbers;
        bool isWhole = true;
        while (!group.empty()) {
            const std::optional<int> number = common::WholeNumber<int>(common::Trimmed(Cut(group, ',')));
            isWhole &= number.has_value();
            numbers.push_back(number.value_or(0));
        }
        if (!isWhole)
            CDebug::LogWarning("A skill lock group has a part that is no number; it is left out.");
        else if (!numbers.empty())
            m_SkillLockList[numbers.front()] = {numbers.begin() + 1, numbers.end()};
    }
}
