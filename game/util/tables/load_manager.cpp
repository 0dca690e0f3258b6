#include "game/util/tables/load_manager.h"

#include "game/base/debug.h"

LoadManager& LoadManager::Instance()
{
    static LoadManager* instance = new LoadManager;
    return *instance;
}

void LoadManager::SetPercent(float percent)
{
    if (!ForbiddenEnter)
        m_Percent = percent;
}

void LoadManager::SetText(std::string_view text)
{
    if (!ForbiddenEnter)
        m_Text = text;
}

void LoadManager::SetInfo(std::string_view what)
{
    SetText(fmt::format("正在玩命加载{}，此过程不消耗流量", what));
}

void LoadManager::SetWarningText(std::string_view text)
{
    m_Warning = text;
}

void LoadManager::SetErrorText(std::string_view text)
{
    if (!HasScreen)
        m_Error.clear();
    if (!m_Error.empty())
        m_Error += '\n';
    m_Error += text;
    CDebug::LogError(text);
    SetWarningText("游戏加载出现错误，请联系游戏管理员处理！");
}
