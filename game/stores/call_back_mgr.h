// What others ask the player for until he has time: to trade, to join a team. Kinds have literal names; within one kind
// the oldest comes first.
//
//     CallBackMgr::Instance().AddCallBack("交易请求消息", {requestor, [=] { AskPlayer(requestor); }, [=] {
//     Refuse(requestor); }});
#pragma once

#include "game/base/owner.h"

#include <algorithm>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct CallBackFunData {
    std::string _DataFlag;     // who asks
    std::function<void()> ask; // puts it before the player
};

class CallBackMgr : public OwnedStore<CallBackMgr, Owner::Role> {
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

private:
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
