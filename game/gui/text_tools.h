// Texts cut to a width, and times, durations and large numbers as people read them.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct FontInfo;

// The line that fits that width, and the rest. With `useEnter` a line feed ends the first part and belongs to it. A
// first character that is wider than that leaves the first part empty.
std::pair<std::string_view, std::string_view> RDCutString(const FontInfo* font, std::string_view text, int width,
                                                          bool useEnter = false);
// The same, but the line feed goes. Answers the width of the first part too. With `mayGoOn` a first word that is wider
// leaves the first part empty.
struct CutText {
    std::string_view fits, rest;
    int width = 0;
};
CutText RDCutU8String(const FontInfo* font, std::string_view text, int width, bool useEnter, bool mayGoOn = false);

int64_t GetCurTime(); // Unix seconds
std::string GetCurTimeStr();
std::string GetTimeStr(int64_t time);                                      // "2026-03-01 18:05:00", local
std::string GetTimeStrWithFormat(int64_t time, const std::string& format); // %Y %y %m %d %H %M %S
std::string GetTimeDesc(int64_t seconds);                                  // days and hours, or hours and minutes
// The picture of a moving one that is to be seen now.
int64_t GetCurFrameIndex(int64_t baseId, uint32_t interval, uint32_t total);

std::string WrapNum(int64_t number); // 12345 is 1.2 and the word for ten thousand
std::vector<int64_t> SplitImageIDFromStr(std::string_view list, char separator);
int GetInputMoneyMaxCharNum();
