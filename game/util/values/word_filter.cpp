#include "game/util/values/word_filter.h"

#include "common/encoding.h"

#include <algorithm>

void DFAOutCallBack::CallBack(std::u16string_view keyword, size_t index, std::u16string& text)
{
    std::fill_n(text.begin() + std::ptrdiff_t(index + 1 - keyword.size()), keyword.size(), u'*');
}

void DFA::AddKeyword(std::string_view keyword)
{
    m_Keywords.insert(common::ToUtf16(keyword));
    m_FDADirty = true;
}

void DFA::DeleteKeyword(std::string_view keyword)
{
    if (m_Keywords.erase(common::ToUtf16(keyword)))
        m_FDADirty = true;
}

void DFA::ClearKeyword()
{
    m_Keywords.clear();
    m_FDADirty = true;
}

uint32_t DFA::Follower(uint32_t state, char16_t unit) const
{
    auto found = m_followers.find(uint64_t(state) << 16 | unit);
    return found == m_followers.end() ? 0 : found->second;
}

void DFA::Rebuild()
{
    m_states.assign(1, {});
    m_followers.clear();
    struct Step {
        uint32_t from;
        char16_t unit;
        uint32_t to;
    };
    std::vector<std::vector<Step>> byDepth;
    for (const std::u16string& word : m_Keywords) {
        uint32_t state = 0;
        for (size_t depth = 0; depth < word.size(); ++depth) {
            uint32_t& next = m_followers[uint64_t(state) << 16 | word[depth]];
            if (!next) {
                next = uint32_t(m_states.size());
                m_states.emplace_back();
                byDepth.resize(std::max(byDepth.size(), depth + 1));
                byDepth[depth].push_back({state, word[depth], next});
            }
            state = next;
        }
        if (state)
            m_states[state].word = &word;
    }
    // A state's failure is less deep, so it is complete by then.
    for (const std::vector<Step>& steps : byDepth) {
        for (const Step& step : steps) {
            State& state = m_states[step.to];
            for (uint32_t from = step.from; from && !state.failure;) {
                from = m_states[from].failure;
                state.failure = Follower(from, step.unit);
            }
            const State& failure = m_states[state.failure];
            state.reported = failure.word ? state.failure : failure.reported;
        }
    }
    m_FDADirty = false;
}

void DFA::Search(std::string& text, DFAOutCallBack& callback)
{
    if (m_Keywords.empty())
        return;
    if (m_FDADirty)
        Rebuild();
    const std::u16string before = common::ToUtf16(text);
    std::u16string units = before;
    uint32_t state = 0;
    for (size_t i = 0; i < units.size(); ++i) {
        uint32_t next = Follower(state, units[i]);
        while (!next && state) {
            state = m_states[state].failure;
            next = Follower(state, units[i]);
        }
        state = next;
        for (uint32_t match = state; match; match = m_states[match].reported)
            if (m_states[match].word)
                callback.CallBack(*m_states[match].word, i, units);
    }
    if (units != before)
        text = common::FromUtf16(units);
}
