// Requests of others that the player hasn't answered yet: invitations, trades, reminders. Handlers add them by kind,
// windows and scripts take the oldest up. Main thread only.
//
//     CallBackMgr& requests = CallBackMgr::Instance();
//     if (requests.GetCallBackCount("组队请求消息", inviter) == 0)
//         requests.AddCallBack("组队请求消息", {inviter, [copy = ntf] { return ShowQuestion(copy); }});
//     ...
//     requests.TakeUp("组队请求消息");
#pragma once

#include "game/base/singleton.h"

#include <algorithm>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct CallBackFunData {
    std::string _DataFlag;                // who asks
    std::function<bool()> _pOnCallBack{}; // presents the request; true when that worked. Holds all it needs
};

class CallBackMgr : public Singleton<CallBackMgr> {
public:
    void AddCallBack(std::string_view kind, CallBackFunData request)
    {
        m_CallBackMap[std::string(kind)].push_back(std::move(request));
    }

    // The oldest one, of this asker when a flag is given.
    std::optional<CallBackFunData> PopNextCallBack(std::string_view kind, std::optional<std::string_view> flag = {})
    {
        const auto found = m_CallBackMap.find(kind);
        if (found == m_CallBackMap.end())
            return {};
        std::vector<CallBackFunData>& list = found->second;
        const auto next = std::ranges::find_if(list, Has(flag));
        if (next == list.end())
            return {};
        CallBackFunData request = std::move(*next);
        list.erase(next);
        if (list.empty())
            m_CallBackMap.erase(found);
        return request;
    }

    int GetCallBackCount(std::string_view kind, std::optional<std::string_view> flag = {}) const
    {
        const auto found = m_CallBackMap.find(kind);
        return found == m_CallBackMap.end() ? 0 : int(std::ranges::count_if(found->second, Has(flag)));
    }

    void ClearCallBack(std::string_view kind, std::optional<std::string_view> flag = {})
    {
        const auto found = m_CallBackMap.find(kind);
        if (found == m_CallBackMap.end())
            return;
        std::erase_if(found->second, Has(flag));
        if (found->second.empty())
            m_CallBackMap.erase(found);
    }
    void ClearAllCallBack() { m_CallBackMap.clear(); }

    // From the oldest on, until one is presented. False when there is none.
    bool TakeUp(std::string_view kind)
    {
        while (const std::optional<CallBackFunData> request = PopNextCallBack(kind))
            if (request->_pOnCallBack && request->_pOnCallBack())
                return true;
        return false;
    }

private:
    static auto Has(std::optional<std::string_view> flag)
    {
        return [flag](const CallBackFunData& request) { return !flag || request._DataFlag == *flag; };
    }

    std::map<std::string, std::vector<CallBackFunData>, std::less<>> m_CallBackMap; // never with an empty list
};
