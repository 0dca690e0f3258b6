#include "engine/ui/field_view.h"

#include "common/encoding.h"

#include <algorithm>
#include <cmath>

namespace engine::ui {

int FieldView::LengthAt(int unit) const
{
    return size_t(unit) + 1 < m_text.size() && (m_text[size_t(unit) + 1] & 0xfc00) == 0xdc00 ? 2 : 1;
}

float FieldView::Width(FontSize& font, int from, int to) const
{
    return float(font.Width(std::u16string_view(m_text).substr(size_t(from), size_t(to - from))));
}

void FieldView::LayOut(Text& label, std::u16string text, int caret, bool isMultiline)
{
    m_text = std::move(text);
    m_isMultiline = isMultiline;
    m_size = label.Box().Size();
    label.SetWraps(isMultiline);
    if (isMultiline)
        LayOutLines(label, caret);
    else
        LayOutLine(label.Measure(), m_size.x, caret);
    const int from = m_lines[size_t(m_firstInView)].from;
    const int to = m_lines[size_t(m_firstInView + m_countInView - 1)].to;
    label.SetString(common::FromUtf16(std::u16string_view(m_text).substr(size_t(from), size_t(to - from))));
}

void FieldView::LayOutLine(FontSize& font, float width, int caret)
{
    const int size = int(m_text.size());
    int from = 0, to = size;
    if (width > 0 && Width(font, 0, size) > width) {
        if (caret >= 0) {
            // Stays where it was as long as the caret is in it.
            from = std::clamp(m_lines[0].from, 0, caret);
            for (float used = Width(font, from, caret); used > width && from < caret;) {
                const int next = from + LengthAt(from);
                used -= Width(font, from, next);
                from = next;
            }
            // There is no empty place at the end while there is text before the start.
            for (float used = Width(font, from, size); from > 0;) {
                const int before = from > 1 && LengthAt(from - 2) == 2 ? from - 2 : from - 1;
                used += Width(font, before, from);
                if (used > width)
                    break;
                from = before;
            }
        }
        to = from;
        for (float used = 0; to < size; to += LengthAt(to)) {
            used += Width(font, to, to + LengthAt(to));
            if (used > width)
                break;
        }
    }
    m_lines.assign(1, {from, to});
    m_firstInView = 0;
    m_countInView = 1;
}

void FieldView::LayOutLines(const Text& label, int caret)
{
    const std::string utf8 = common::FromUtf16(m_text);
    std::vector<TextLine> lines;
    BreakLines(label.Measure(), utf8, std::max(int(m_size.x), 1), lines);
    m_lines.clear();
    int unit = 0;
    size_t at = 0;
    for (const TextLine& line : lines) {
        unit += int(common::Utf16Length(std::string_view(utf8).substr(at, line.from - at)));
        const int to = unit + int(common::Utf16Length(std::string_view(utf8).substr(line.from, line.to - line.from)));
        m_lines.push_back({unit, to});
        unit = to;
        at = line.to;
    }

    const int count = int(m_lines.size());
    const float rest = m_size.y - float(label.Measure().LineHeight());
    const int fitting = m_size.y <= 0 ? count : rest <= 0 ? 1 : int(rest / std::max(label.LineHeight(), 1.f)) + 1;
    m_countInView = std::min(fitting, count);
    const int caretLine = caret >= 0 ? LineOf(caret) : 0;
    m_firstInView = caret >= 0 ? std::clamp(m_firstInView, caretLine - m_countInView + 1, caretLine) : 0;
    m_firstInView = std::clamp(m_firstInView, 0, count - m_countInView);
}

// Where one line is wrapped into the next, a unit belongs to the later one.
int FieldView::LineOf(int unit) const
{
    int line = 0;
    while (line + 1 < int(m_lines.size()) && m_lines[size_t(line) + 1].from <= unit)
        ++line;
    return line;
}

int FieldView::LineEnd(int unit) const
{
    const size_t line = size_t(LineOf(unit));
    const auto [from, to] = m_lines[line];
    // The end of a wrapped line is the start of the next one: stay before its last character.
    const bool isWrapped = line + 1 < m_lines.size() && m_lines[line + 1].from == to && to > from;
    return isWrapped ? (to > 1 && LengthAt(to - 2) == 2 ? to - 2 : to - 1) : to;
}

int FieldView::UnitInLine(FontSize& font, int line, float x) const
{
    const int from = m_lines[size_t(line)].from;
    const int to = LineEnd(from);
    int unit = from;
    while (unit < to) {
        const int next = unit + LengthAt(unit);
        const float width = Width(font, unit, next);
        if (x < width / 2)
            break;
        x -= width;
        unit = next;
    }
    return unit;
}

int FieldView::UnitLinesAway(const Text& label, int unit, int lines) const
{
    const int line = LineOf(unit);
    if (!m_isMultiline || line + lines < 0 || line + lines >= int(m_lines.size()))
        return lines < 0 ? 0 : int(m_text.size());
    return UnitInLine(label.Measure(), line + lines, Width(label.Measure(), m_lines[size_t(line)].from, unit));
}

int FieldView::UnitAt(const Text& label, glm::vec2 point) const
{
    const Rect area = label.Box().Area();
    if (!m_isMultiline && point.x < area.min.x)
        return std::max(m_lines[0].from - 1, 0);
    if (!m_isMultiline && point.x > area.max.x)
        return std::min(m_lines[0].to + 1, int(m_text.size()));
    const float down = label.LineStart(0).y - point.y;
    const int row = std::clamp(int(std::floor(down / std::max(label.LineHeight(), 1.f))), -1, m_countInView);
    const int line = std::clamp(m_firstInView + row, 0, int(m_lines.size()) - 1);
    const int shownRow = std::clamp(line - m_firstInView, 0, m_countInView - 1);
    return UnitInLine(label.Measure(), line, point.x - label.LineStart(size_t(shownRow)).x);
}

bool FieldView::CaretPlace(const Text& label, int unit, glm::vec2& from, glm::vec2& to) const
{
    const int line = LineOf(unit);
    const auto [first, last] = m_lines[size_t(line)];
    if (line < m_firstInView || line >= m_firstInView + m_countInView || unit < first || unit > last)
        return false;
    to = label.LineStart(size_t(line - m_firstInView)) + glm::vec2(Width(label.Measure(), first, unit), 0);
    from = to - glm::vec2(0, label.Measure().LineHeight());
    return true;
}

void FieldView::AddStripe(const Text& label, int from, int to, float low, float high, Pixel colour, Mesh& mesh) const
{
    FontSize& font = label.Measure();
    for (int i = 0; i < m_countInView; ++i) {
        const Line& line = m_lines[size_t(m_firstInView + i)];
        const int first = std::max(from, line.from), last = std::min(to, line.to);
        if (first >= last)
            continue;
        const glm::vec2 corner =
            label.LineStart(size_t(i)) + glm::vec2(Width(font, line.from, first), -float(font.LineHeight()));
        mesh.AddQuad(corner + glm::vec2(0, low), corner + glm::vec2(Width(font, first, last), high), {0, 0}, {1, 1},
                     colour);
    }
}

} // namespace engine::ui
