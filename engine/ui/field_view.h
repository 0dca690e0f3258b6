// How a text field's text lies in its label: which part is in view, and where its characters stand. Counts the UTF-16
// units of the displayed text.
#pragma once

#include "engine/gfx/mesh.h"
#include "engine/ui/text.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine::ui {

class FieldView {
public:
    // Puts what fits of the text into the label, with the caret in it, or from the start when there is none (-1).
    void LayOut(Text& label, std::u16string text, int caret, bool isMultiline);
    // The label's box had another size then.
    bool IsStaleFor(const Text& label) const { return label.Box().Size() != m_size; }

    const std::u16string& String() const { return m_text; }

    // In the label's own space. False when it is out of view.
    bool CaretPlace(const Text& label, int unit, glm::vec2& from, glm::vec2& to) const;
    // For a point beyond the edge, one that lies just out of view there.
    int UnitAt(const Text& label, glm::vec2 point) const;

    // The same place in another line; before the first line the start, behind the last one the end.
    int UnitLinesAway(const Text& label, int unit, int lines) const;
    int LineStart(int unit) const { return m_lines[size_t(LineOf(unit))].from; }
    int LineEnd(int unit) const;

    // A stripe behind the characters from one unit to another, between two heights above the lines' lower edges.
    void AddStripe(const Text& label, int from, int to, float low, float high, Pixel colour, Mesh& mesh) const;

private:
    struct Line {
        int from, to;
    };
    void LayOutLine(FontSize& font, float width, int caret);
    void LayOutLines(const Text& label, int caret);
    int LineOf(int unit) const;
    int UnitInLine(FontSize& font, int line, float x) const;
    int LengthAt(int unit) const; // of the character there
    float Width(FontSize& font, int from, int to) const;

    std::u16string m_text;
    bool m_isMultiline = false;
    glm::vec2 m_size{-1};
    std::vector<Line> m_lines{{0, 0}}; // of a single line only what is in view
    int m_firstInView = 0;             // lines
    int m_countInView = 1;
};

} // namespace engine::ui
