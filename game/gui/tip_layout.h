// What a tip says, from the description that scripts give: rows of texts, pictures and lines, broken where they are too
// wide for the tip.
//
//     [{"type": "text", "info": "竹节剑", "color": "GOLD"}, {"type": "line"},
//      {"type": "text", "info": "轻而韧。", "autoline": true, "left": 0}]
//
// A line feed in a text ends the row.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// An element of the description, with what was given.
struct TipEntry {
    enum Kind {
        All,     // the tip is at least so wide and high
        Set,     // moves within the row: to a position, or on by an offset
        Line,    // to the right edge
        Picture, // at its own size, or at the one given
        Text,    // `autoline` breaks it; its lines begin at `left`
    } kind;
    std::optional<int> width, height, offx, offy, posx, posy, left;
    std::optional<uint32_t> color; // ARGB
    std::optional<int> align;      // in a row that is higher: 0 above, 1 in the middle, else below
    std::optional<std::string> font, info;
    int64_t imgid = 0;
    bool gray = false, animate = false, autoline = false;
};

// What can't be read is logged; what stood before it counts.
std::vector<TipEntry> ParseTipString(std::string_view description);

// A line, text or picture at its place.
struct TipDraw {
    TipEntry::Kind kind;
    int x = 0, y = 0;
    uint32_t color = 0xffffffff;
    int width = 0, height = 0; // a line's length; 0 for a picture's own size
    int64_t imgid = 0;
    std::string info, font; // no font is the default one
    friend bool operator==(const TipDraw&, const TipDraw&) = default;
};

class TipLayout {
public:
    int width = 0, height = 0; // only grow
    int fontSize = 0;          // of all texts; 0 is each font's own
    std::vector<TipDraw> draws;

    void LayOut(std::vector<TipEntry> entries);

private:
    struct Row;
    using Rows = std::vector<std::vector<TipEntry>>;

    Rows CutRows(const std::vector<TipEntry>& entries);
    int CalcWidth(const Rows& rows);
    void Analyze(const Rows& rows);
    void PlacePicture(const TipEntry& entry, Row& row);
    void PlaceText(const TipEntry& entry, Row& row);
    void PlaceBroken(const TipEntry& entry, Row& row);
    void PlaceBeside(const TipEntry& entry, Row& row, int left, int wrapWidth, int room);
    void PlaceBlock(const TipEntry& entry, Row& row, int left, int wrapWidth, int firstWidth);

    void SetCurFont(const std::string& name);
    int GetStrWidth(std::string_view text) const;
    std::string GetFirstString(std::string_view& text, int limit, bool mayGoOn = false) const;

    std::string m_font;
    int m_fontHeight = 20;
    bool m_namesFont = false; // the next text is drawn in it; those after it aren't
    uint32_t m_color = 0xffffffff;
};
