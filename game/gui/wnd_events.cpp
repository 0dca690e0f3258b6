// What windows tell: their events and who listens to them, their timers, and clicks that may become double clicks.
#include "game/base/debug.h"
#include "game/base/timer_manager.h"
#include "game/gui/wnd_base.h"
#include "game/gui/wnd_rare.h"
#include "game/lua/game_gui_data_bridge.h"

#include <algorithm>
#include <limits>

namespace {

constexpr RDGUIEventDefine::Event kWndEvents[] = {
    {"OnInit", 0},
    {"OnLButtonDown", mouse_lbDown},
    {"OnLButtonUp", mouse_lbUp},
    {"OnLButtonClick", mouse_lbClick},
    {"OnLButtonDbClick", mouse_lbDbClick},
    {"OnRButtonDown", mouse_rbDown},
    {"OnRButtonUp", mouse_rbUp},
    {"OnRButtonClick", mouse_rbClick},
    {"OnRButtonDbClick", mouse_rbDbClick},
    {"OnMouseMove", mouse_move},
    {"OnMouseWheel", mouse_wheel},
    {"OnMouseIn", mouse_in},
    {"OnMouseOut", mouse_out},
    {"OnVisible", wnd_visible},
    {"OnShow", wnd_show},
    {"OnEnable", wnd_enable},
    {"OnActive", wnd_active},
    {"OnMove", wnd_move},
    {"OnChar", key_char},
    {"OnKeyDown", key_down},
    {"OnKeyUp", key_up},
    {"OnSizeChange", wnd_sizeChange},
    {"OnClose", wnd_close},
    {"OnDestroy", wnd_destroy},
    {"OnTipsInit", wndtips_initilize},
};

template <class Map>
const typename Map::mapped_type* Find(const Map& map, int id)
{
    const auto found = map.find(id);
    return found == map.end() ? nullptr : &found->second;
}

// A listener's failure is its own: the others are told, and the pass goes on.
template <class Call>
void Tell(const std::string& windowID, Call&& call)
{
    try {
        call();
    } catch (const std::exception& error) {
        CDebug::LogException(windowID + ": ", error);
    }
}

void CallScript(std::string_view function, const EventDataD& data, std::string_view param = {})
{
    if (data.sender)
        GameGUIDataBridge::Instance().CallUIEventLuaFunc(function, data.sender->GetGUIID(), data.lParam, data.pos.x,
                                                         data.pos.y, param);
}

} // namespace

std::span<const RDGUIEventDefine::Event> RDGUIEventDefine::DEF_WndEvents()
{
    return kWndEvents;
}

std::optional<int> RDGUIEventDefine::Find(std::string_view name)
{
    const auto found = std::ranges::find(kWndEvents, name, &Event::name);
    return found == std::end(kWndEvents) ? std::nullopt : std::optional(found->id);
}

// ---- Raising. Any listener may close or delete this window; the others hear of the event all the same.

void RDWndBase::RaiseEventM(int id, EventDataD data)
{
    if (!m_rare || m_ItemGUID == -1 || (IsMouseKeyMsgM(id) && !m_Enable))
        return;
    const Rare& own = *m_rare;
    if (const auto* found = Find(own.code, id))
        Tell(m_ID, [&, handler = *found] { (*handler)(data); });
    if (own.scripts.empty() && own.namedScripts.empty() && own.scriptObjects.empty())
        return;

    for (size_t i = 0;; ++i) {
        const std::vector<std::string>* functions = Find(own.scripts, id);
        if (!functions || i >= functions->size())
            break;
        Tell(m_ID, [&, function = (*functions)[i]] { CallScript(function, data); });
    }
    if (const ScriptEventItemD* found = Find(own.namedScripts, id))
        Tell(m_ID, [&, item = *found] { CallScript(item.ScriptHandle, data, item.ScriptParam); });
    if (const auto* found = Find(own.scriptObjects, id))
        Tell(m_ID, [&, function = *found] { (*function)(m_ItemGUID, data.lParam, data.pos.x, data.pos.y); });
}

// ---- Listening

void RDWndBase::SetOnPress(EventHandler handler)
{
    SetEventM(mouse_lbUp, [this, handler = std::move(handler)](EventDataD& data) {
        const RDWndBase* const pages = GetParentPenetratCtrl(PenetratPages); // they follow the finger, and so does this
        if (pages && pages->IsSwiped())
            return;
        if (data.pos == RDPoint{} || PtInWindowM(data.pos.x, data.pos.y)) // scripts name no place
            handler(data);
    });
}

void RDWndBase::SetEventM(int id, EventHandler handler)
{
    if (handler)
        Own().code[id] = std::make_shared<const EventHandler>(std::move(handler));
    else if (m_rare)
        m_rare->code.erase(id);
}

bool RDWndBase::IsEventExist(int id) const
{
    return m_rare && (m_rare->code.contains(id) || m_rare->scripts.contains(id));
}

void RDWndBase::RegistScriptEvent(int id, std::string_view function)
{
    if (function.empty())
        return;
    std::vector<std::string>& functions = Own().scripts[id];
    if (std::ranges::find(functions, function) == functions.end())
        functions.emplace_back(function);
}

void RDWndBase::UnRegistScriptEvent(int id, std::string_view function)
{
    if (m_rare)
        if (const auto found = m_rare->scripts.find(id); found != m_rare->scripts.end())
            std::erase(found->second, function);
}

void RDWndBase::ClearScriptEvent(int id)
{
    if (m_rare)
        m_rare->scripts.erase(id);
}

void RDWndBase::NewRegistScriptEvent(int id, std::string function, std::string param)
{
    Own().namedScripts[id] = {std::move(function), std::move(param)};
}

void RDWndBase::NewClearScriptEvent(int id)
{
    if (m_rare)
        m_rare->namedScripts.erase(id);
}

const std::string& RDWndBase::GetRegistScriptEvet(int id) const
{
    static const std::string none;
    const ScriptEventItemD* found = m_rare ? Find(m_rare->namedScripts, id) : nullptr;
    return found ? found->ScriptHandle : none;
}

const std::map<int, ScriptEventItemD>& RDWndBase::GetNewScriptEvents() const
{
    static const std::map<int, ScriptEventItemD> none;
    return m_rare ? m_rare->namedScripts : none;
}

void RDWndBase::RegScriptEvent(int id, ScriptEventObj function)
{
    if (function)
        Own().scriptObjects[id] = std::make_shared<const ScriptEventObj>(std::move(function));
    else if (m_rare)
        m_rare->scriptObjects.erase(id);
}

// ---- Timers

bool RDWndBase::AddTimer(int id, int elapse, std::function<void(int)> call)
{
    return call && KeepTimer(id, elapse, std::move(call), {}, {});
}

bool RDWndBase::AddTimer(int id, int elapse, std::string scriptFunction, std::string param)
{
    return !scriptFunction.empty() && KeepTimer(id, elapse, {}, std::move(scriptFunction), std::move(param));
}

bool RDWndBase::KeepTimer(int id, int elapse, std::function<void(int)> call, std::string function, std::string param)
{
    Rare& own = Own();
    if (std::ranges::find(own.timers, id, &Rare::Timer::ID) != own.timers.end())
        return false;
    own.timers.push_back({id, elapse, TimerManager::Instance().g_curTime,
                          call ? std::make_shared<const std::function<void(int)>>(std::move(call)) : nullptr,
                          std::move(function), std::move(param)});
    own.areTimersChanged = m_hasTicks = true;
    return true;
}

bool RDWndBase::DelTimer(int id)
{
    if (!m_rare || std::erase_if(m_rare->timers, [id](const Rare::Timer& timer) { return timer.ID == id; }) == 0)
        return false;
    m_rare->areTimersChanged = true;
    return true;
}

void RDWndBase::DelAllTimer()
{
    if (!m_rare)
        return;
    m_rare->timers.clear();
    m_rare->areTimersChanged = true;
}

std::optional<int> RDWndBase::GetAvailableTimerID() const
{
    if (!m_rare || m_rare->timers.empty())
        return kDefaultTimerID;
    const std::vector<Rare::Timer>& timers = m_rare->timers;
    for (size_t i = 1; i < timers.size(); ++i)
        if (int64_t(timers[i].ID) - timers[i - 1].ID >= 2)
            return timers[i - 1].ID + 1;
    // The neighbours of the last and the first may still be taken, as the ids needn't be in order.
    const auto isTaken = [&](int id) { return std::ranges::find(timers, id, &Rare::Timer::ID) != timers.end(); };
    for (int64_t id = int64_t(timers.back().ID) + 1; id <= std::numeric_limits<int>::max(); ++id)
        if (!isTaken(int(id)))
            return int(id);
    for (int64_t id = int64_t(timers.front().ID) - 1; id >= std::numeric_limits<int>::min(); --id)
        if (!isTaken(int(id)))
            return int(id);
    return std::nullopt;
}

void RDWndBase::HandleTimer()
{
    Rare& own = *m_rare;
    if (std::exchange(own.areTimersChanged, false)) {
        own.timerIDs.clear();
        for (const Rare::Timer& timer : own.timers)
            own.timerIDs.push_back(timer.ID);
    }
    const uint32_t now = TimerManager::Instance().g_curTime;
    for (size_t i = 0; i < own.timerIDs.size() && m_isLive; ++i) {
        const int id = own.timerIDs[i];
        const auto timer = std::ranges::find(own.timers, id, &Rare::Timer::ID);
        if (timer == own.timers.end() || int64_t(now - timer->oldTime) <= timer->elapse)
            continue;
        timer->oldTime = now;
        if (const auto handle = timer->handle)
            Tell(m_ID, [&] { (*handle)(id); });
        else
            Tell(m_ID, [&, function = timer->ScriptHandle, param = timer->ScriptParam, elapse = timer->elapse] {
                CallScript(function, EventDataD{this, id, {elapse, int32_t(now)}}, param);
            });
    }
}

// ---- Double clicks

void RDWndBase::DBL_OnLBtnClick(const EventDataD& data)
{
    Own().click = {data.sender, TimerManager::Instance().g_curTime, true};
    m_hasTicks = true;
    if (!data.sender)
        return;
    data.sender->SetWaitDBClick(true);
    DBL_DOLBtn(data);
}

void RDWndBase::DBL_OnDBLClick()
{
    if (!m_rare || !m_rare->click)
        return;
    m_rare->click->isWaiting = false;
    if (RDWndBase* sender = m_rare->click->sender.Get())
        sender->SetWaitDBClick(false);
}

void RDWndBase::UpdataTick()
{
    constexpr uint32_t kLongestPause = 300;
    if (!m_rare->click)
        return;
    Rare::Click& click = *m_rare->click;
    RDWndBase* sender = click.sender.Get();
    if (sender && click.isWaiting && TimerManager::Instance().g_curTime - click.tick <= kLongestPause)
        return;
    if (sender && (!click.isWaiting || sender->GetWaitDBClick()))
        sender->SetWaitDBClick(false);
    m_rare->click.reset();
}
