// The client's lenient text handling, much used by data readers and dialogs. Lengths and positions count UTF-16 units
// where the text of a rule does; texts themselves are UTF-8.
#pragma once

#include <glm/vec2.hpp>

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class Utility {
public:
    using Texts = std::vector<std::string>;

    static bool StringEmpty(std::string_view text) { return text.empty(); }

    // The number that the text begins with; 0 without one and when it is too large.
    static int32_t Atoi(std::string_view text);
    // Only knows "+": a text that begins with "-" is 0.
    static int64_t Atoll(std::string_view text);

    // Whether input fields refuse this UTF-16 unit.
    static bool IsEmojiCharacter(char16_t unit);

    // Appends the pieces, empty ones too.
    static void SplitStringBy(std::string_view text, Texts& pieces, char separator);
    // Fills the list and answers its size. A separator at the end adds no piece.
    static int Split_by(std::string_view text, Texts& pieces, char separator, bool bIgnoreSpace = false);
    // The same with at most `limit` pieces; the last holds the rest, were it empty. 0 and 1 mean no limit.
    static int Split_by_times(std::string_view text, Texts& pieces, char separator, int limit);
    static void EraseEmptyStr(Texts& texts);
    static void Resize(Texts& texts, size_t count) { texts.resize(count); }

    static void Erase(std::string& text, char character) { std::erase(text, character); }
    static std::string Replace_all(std::string_view text, std::string_view old, std::string_view replacement);
    // Cuts at the last occurrence.
    static void Trim_right(std::string& text, std::string_view from);

    // 0 when equal over the first `count` of both, as far as they reach, else 1.
    static int Memcmp(std::string_view a, std::string_view b, int count);
    // The difference in length, and between texts of one length -1, 0 or 1.
    static int Strcmp(std::string_view a, std::string_view b);

    // Seconds of "hours:minutes:seconds"; 4294967295 for anything else.
    static uint32_t String_to_time(std::string_view text);

    // Radix 0 takes "0x" as 16 and all else as 10. Wrong digits are logged and counted.
    static uint64_t ParseUInt64(std::string_view text, int radix);
    // Object ids as short texts of 0-9 and a-v; the number is given in decimal.
    static uint64_t Str2GUID(std::string_view text) { return ParseUInt64(text, 32); }
    static std::string GUID2Str(std::string_view text);

    // "#BUTTON12#" and "#BUTTONEND#" at the start of a dialog text: how many bytes they take, or 0.
    static int IsButton(std::string_view text, int& id);
    static int IsButtonEnd(std::string_view text);

    // Padding may be missing. Throws std::runtime_error.
    static std::string FromBase64String(std::string_view text);
    // Makes Base64, in spite of its name.
    static std::string Base64Decode(std::string_view text);

    // Cuts a text that is wider than `limit`, where a character beyond ASCII counts double.
    static void CheckTextLimit(std::string& text, int limit);
};

// One point of an image's trace.
struct TraceData {
    glm::vec2 _Pos{0};
    glm::vec2 _Speed{0};
    int32_t _WaitCount = 0;
    int32_t _State = 0;
    double _Angle = 0;
    int32_t _Count = 0;
    float _FadeSpeed = 0;
    glm::vec2 _ScaleSpeed{0};
    bool _bFadeIn = false;

    bool IsState(int32_t mask) const { return (_State & mask) != 0; }
};
