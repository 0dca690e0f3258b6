// Bars over heads: a picture filled by a value over its background, and the value in words.
#pragma once

#include "game/overhead/scene_items.h"

#include <cstdint>
#include <string_view>

class SceneHead : public SceneBase {
public:
    static constexpr int64_t m_BkImage = 1850000038;

    SceneHead();

    void SetCurFont(std::string_view font) { m_text.SetCurFont(font); }
    void DrawBot(int64_t image, int offy);
    void DrawTop(int64_t image, int offy);
    void SetPercent(int64_t value, int64_t total); // empty when one is 0
    int GetPercent() const { return m_Percent; }
    void SetDrawOffset(int offy); // moves both pictures
    // "1234/5000/Z35", "12.3万/50万" or "45.5%". The offset holds when something else changed.
    struct Words {
        int64_t value = 0, total = 0;
        int job = 0, level = 0;
        bool showsJobAndLevel = false, isPercentage = false, wrapsNumbers = false;
        friend bool operator==(const Words&, const Words&) = default;
    };
    void SetHp(const Words& words, int offy);
    void TextOut(std::string_view text, int offy);
    void ClearText();
    const std::string& GetText() const { return m_text.GetText(); }

    // Bars with equal looks are drawn once where they lie on each other.
    uint64_t Look() const;
    void SetSameVisibleM(bool visible) { m_SameVisible = visible; }
    bool IsSameVisible() const { return m_SameVisible; }

protected:
    bool IsShown() const override { return GetVisibleM() && m_SameVisible; }

    SceneImage m_Bot, m_Top;
    SceneText m_text;

private:
    int m_TopOffsetY = 0, m_BotOffsetY = 0;
    int m_Percent = 100;
    Words m_words;
    bool m_SameVisible = true;
};
