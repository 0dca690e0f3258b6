// What others ask the player for until he has time: to trade, to join a team. Kinds have literal names; within one kind
// the oldest comes first.
//
//     CallBackMgr::Instance().AddCallBack("交易请求消息", {requestor, [=] { AskPlayer(requestor); }, [=] {
//     Refuse(requestor); }});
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
    std::string _DataFlag;       // who asks
    std::function<void()> ask;   // puts it before the player
    std::function<void()> clear; // it went unanswered; may be empty
};

class CallBackMgr : public Singleton<CallBackMgr> {
public:
    void AddCallBack(std::string_view kind, CallBackFunData request)
    {
        m_CallBackMap[std::string(kind)].push_back(std::move(request));
    }
    int GetCallBackCount(std::string_view kind) const { return int(Of(kind).size()); }
    bool Has(std::string_view kind, std::string_view from) const
    {
        return std::ranges::find(Of(kind), from, &CallBackFunData::_DataFlag) != Of(kind).end();
    }
    // Takes the oldest one, or the oldest one of that person. None when there is none.
    std::optional<CallBackFunData> PopNextCallBack(std::string_view kind)
    {
        return Of(kind).empty() ? std::nullopt : Take(kind, 0);
    }
    std::optional<CallBackFunData> PopNextCallBack(std::string_view kind, std::string_view from)
    {
        const auto found = std::ranges::find(Of(kind), from, &CallBackFunData::_DataFlag);
        return found == Of(kind).end() ? std::nullopt : Take(kind, size_t(found - Of(kind).begin()));
    }
    // When the player leaves the world.
    void ClearAllCallBack()
    {
        for (const auto& [kind, requests] : std::exchange(m_CallBackMap, {}))
            for (const CallBackFunData& request : requests)
                if (request.clear)
                    request.clear();
    }

private:
    friend class Singleton<CallBackMgr>;
    CallBackMgr() = default;
    using Requests = std::vector<CallBackFunData>;

    const Requests& Of(std::string_view kind) const
    {
        static const Requests none;
        const auto found = m_CallBackMap.find(kind);
        return found == m_CallBackMap.end() ? none : found->second;
    }
    std::optional<CallBackFunData> Take(std::string_view kind, size_t index)
    {
        Requests& requests = m_CallBackMap.find(kind)->second;
        CallBackFunData request = std::move(requests[index]);
        requests.erase(requests.begin() + std::ptrdiff_t(index));
        return request;
    }

    std::map<std::string, Requests, std::less<>> m_CallBackMap;
};
