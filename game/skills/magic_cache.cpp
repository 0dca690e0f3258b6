/*
 * Keeps ended effects for another use, stacked by their real class and configuration id.
 * MagicManager gives them in and Magic::Create takes them out, newest first, while Trim and Clear
 * destroy what stays. All work on m_Stacks, where a stack that runs empty remains until Clear.
 */
#include "game/skills/magic_cache.h"

#include "engine/core/clock.h"

#include <algorithm>

using engine::Clock;

MagicCache& MagicCache::The()
{
    static MagicCache* const cache = new MagicCache;
    return *cache;
}

MagicCache::Stack* MagicCache::Find(std::type_index kind, int32_t id)
{
    const auto found =
        std::ranges::find_if(m_Stacks, [&](const Stack& stack) { return stack.id == id && stack.kind == kind; });
    return found == m_Stacks.end() ? nullptr : &*found;
}

NodeRef<Magic> MagicCache::Take(std::type_index kind, int32_t id)
{
    Stack* const stack = Find(kind, id);
    while (stack && !stack->idle.empty()) {
        const NodeRef<Magic> magic = std::move(stack->idle.back().magic);
        stack->idle.pop_back();
        // One that lost its object while it waited can't be used again; it is destroyed and the
        // next one down is tried.
        if (magic->go() && !magic->isDestroyed()) {
            magic->Restart();
            return magic;
        }
        magic->Destroy();
    }
    return nullptr;
}

void MagicCache::Give(NodeRef<Magic> magic)
{
    const Magic& given = *magic;
    const std::type_index kind = typeid(given);
    Stack* stack = Find(kind, magic->Cfg->id);
    if (!stack)
        stack = &m_Stacks.emplace_back(Stack{kind, magic->Cfg->id, {}});
    magic->SetActive(false);
    magic->SetParentGO(nullptr);
    magic->ClearEvents();
    stack->idle.push_back({std::move(magic), Clock::GameTime()});
}

void MagicCache::Trim()
{
    const double now = Clock::GameTime();
    if (now - m_Timer <= 1)
        return;
    m_Timer = now;
    for (Stack& stack : m_Stacks)
        std::erase_if(stack.idle, [&](const Idle& idle) {
            const bool isOld = now - idle.since > kLongest || !idle.magic->go();
            if (isOld)
                idle.magic->Destroy();
            return isOld;
        });
    // Counted after the old ones are gone. Only a tenth of the limit goes at a time: with 501
    // waiting, 50 are destroyed, taken from the first stacks that have some.
    size_t spare = Count() > kMost ? kMost / 10 : 0;
    for (Stack& stack : m_Stacks)
        for (; spare > 0 && !stack.idle.empty(); --spare, stack.idle.pop_back())
            stack.idle.back().magic->Destroy();
}

void MagicCache::Clear()
{
    // The member is emptied first, so the loop runs over a list of its own whatever Destroy sets
    // off.
    for (const Stack& stack : std::exchange(m_Stacks, {}))
        for (const Idle& idle : stack.idle)
            idle.magic->Destroy();
}

size_t MagicCache::Count() const
{
    size_t count = 0;
    for (const Stack& stack : m_Stacks)
        count += stack.idle.size();
    return count;
}
