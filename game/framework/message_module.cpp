/*
 * Delivers messages by id, a batch each frame. Send puts them in m_waiting; the endless routine
 * OnAssign, on the module's own host, takes them from the front and Deliver calls the receivers.
 * These are shared and carry isGone, so a removal also reaches a delivery already under way.
 */
#include "game/framework/message_module.h"

#include "game/base/debug.h"

GAME_CLASS(Module, MessageModule)

std::string BaseMessage::ToString() const
{
    std::string text = fmt::format("MID : {} [ Sender : null ", m_id);
    for (size_t i = 0; i < m_arguments.size(); ++i)
        text += fmt::format(", Param : {} , {}", i, m_arguments[i].IsNone() ? "null" : m_arguments[i].ToText());
    return text + "]";
}

void BaseMessage::LogBadArgument(size_t index, const std::exception& error) const
{
    CDebug::LogException(fmt::format("Message {}, argument {}: ", m_id, index), error);
}

bool MessageModule::OnInitialization()
{
    // OnStart needs this host for its routine.
    EnableMono();
    return true;
}

engine::Routine MessageModule::OnStart()
{
    Behaviour()->StartRoutine(OnAssign());
    co_await engine::NextFrame();
}

void MessageModule::OnReset()
{
    for (const auto& [id, receivers] : m_receivers)
        for (const auto& receiver : receivers)
            receiver->isGone = true;
    m_receivers.clear();
    ClearWaitingWork();
}

void MessageModule::Add(int id, OnMessage call)
{
    m_receivers[id].push_back(std::make_shared<Receiver>(Receiver{std::move(call)}));
}

void MessageModule::Remove(int id, const OnMessage& call)
{
    const auto found = m_receivers.find(id);
    if (found == m_receivers.end())
        return;
    auto& receivers = found->second;
    // Searches from the back and takes one entry: a handler added twice needs two removals, the
    // latest going first.
    for (size_t i = receivers.size(); i-- > 0;) {
        if (receivers[i]->call != call)
            continue;
        receivers[i]->isGone = true;
        receivers.erase(receivers.begin() + ptrdiff_t(i));
        return;
    }
}

void MessageModule::Send(BaseMessage message)
{
    // A message whose id was never added is dropped here, not kept for a later receiver.
    if (m_PauseMask != Refusing && m_receivers.contains(message.ID()))
        m_waiting.push_back(std::move(message));
}

void MessageModule::Deliver(const BaseMessage& message)
{
    const auto found = m_receivers.find(message.ID());
    if (found == m_receivers.end())
        return;
    // The copy shares the receivers, so one removed by an earlier handler is still skipped; one
    // added meanwhile gets only later messages.
    const auto receivers = found->second; // handlers change the list
    for (const auto& receiver : receivers)
        if (!receiver->isGone)
            Guarded("A handler of a message failed: ", [&] { receiver->call(message); });
}

engine::Routine MessageModule::OnAssign()
{
    while (true) {
        // What handlers send meanwhile waits for the next frame.
        for (size_t count = m_waiting.size(); count > 0 && !m_waiting.empty(); --count) {
            // Taken out before delivery, since handlers may change the queue. With three waiting
            // and a handler that sends one more, three go out now and the fourth stays.
            const BaseMessage message = std::move(m_waiting.front());
            m_waiting.pop_front();
            Deliver(message);
        }
        co_await engine::NextFrame();
    }
}
