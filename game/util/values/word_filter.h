// Finds every word of a set in one walk over a text, however many words there are. Words are compared exactly, in
// UTF-16 units.
//
//     DFA words; words.AddKeyword("bad");
//     words.Search(text, DFAOutCallBack()); // puts a "*" for each unit of a match
#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// What happens at a match. `index` is its last unit. The text may be changed up to there; it must keep its length.
class DFAOutCallBack {
public:
    virtual ~DFAOutCallBack() = default;
    virtual void CallBack(std::u16string_view keyword, size_t index, std::u16string& text);
};

// Only counts.
class TestDFACallBack : public DFAOutCallBack {
public:
    int count = 0;
    void CallBack(std::u16string_view, size_t, std::u16string&) override { ++count; }
};

class DFA {
public:
    void AddKeyword(std::string_view keyword);
    void DeleteKeyword(std::string_view keyword);
    void ClearKeyword();

    // Of two matches that end at one place the longer comes first.
    void Search(std::string& text, DFAOutCallBack& callback);
    void Search(std::string& text, DFAOutCallBack&& callback = {}) { Search(text, callback); }

private:
    struct State {
        uint32_t failure = 0;                 // the longest end of this state that another word begins with
        uint32_t reported = 0;                // the next state on the way of failures where a word ends
        const std::u16string* word = nullptr; // that ends here
    };
    void Rebuild();
    // 0 when there is none: the start is nobody's follower.
    uint32_t Follower(uint32_t state, char16_t unit) const;

    std::set<std::u16string> m_Keywords;
    std::vector<State> m_states; // the first is the start
    std::unordered_map<uint64_t, uint32_t> m_followers;
    bool m_FDADirty = true;
};
