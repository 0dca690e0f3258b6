// Bubbles of talk over heads, and how scripts want them.
#pragma once

#include "game/base/singleton.h"
#include "game/overhead/scene_items.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// The bubble's paper is an upper and a lower end with a stretched part between. Everything is placed by its upper left
// corner, from the bubble's point.
class SceneTalk : public SceneBase {
public:
    static inline int64_t m_TopImage = 1856540000, m_MidImage = 1856540001, m_BotImage = 1856540002;

    SceneTalk();
    void DrawBot(int offx, int offy, int64_t image) { DrawPiece(m_TalkBot, offx, offy, image); }
    void DrawTop(int offx, int offy, int64_t image) { DrawPiece(m_TalkTop, offx, offy, image); }
    void DrawMid(int offx, int offy, int w, int h, int64_t image);
    void DrawFace(size_t id, int64_t image, int offx, int offy);
    // An empty font name is the usual one.
    void DrawText(size_t id, std::string_view text, const RDColor& color, int offx, int offy,
                  std::string_view fontName = {});
    void ClearDraw(); // faces and texts
    std::vector<std::string_view> Texts() const;

private:
    static void DrawPiece(SceneImage& piece, int offx, int offy, int64_t image);

    SceneImage m_TalkBot, m_TalkTop, m_TalkMid;
    std::vector<std::unique_ptr<SceneText>> m_TalkText;
    std::vector<std::unique_ptr<SceneImage>> m_TalkFace;
};

struct RoleTalkBubbleConfigData {
    uint32_t bubble_show_duration = 0; // seconds
    uint32_t bubble_max_height = 0;    // of the words and their padding; 0 is the window's
    int32_t bubble_offset_x = 0, bubble_offset_y = 0;
    uint64_t bubble_top_image = 0, bubble_middle_image = 0, bubble_bottom_image = 0;
    int32_t padding_left = 0, padding_top = 0, padding_right = 0, padding_bottom = 0;
    std::string font_name;
    int32_t line_spacing = 0;
};

class RoleTalkBubbleConfig : public Singleton<RoleTalkBubbleConfig> {
public:
    // A JSON object with some of the fields; the others keep what an earlier one said. False, and the usual bubble, for
    // anything else.
    bool setConfig(std::string_view cnf);
    bool hasConfig() const { return has_config; }
    const RoleTalkBubbleConfigData& getConfig() const { return config_data; }

private:
    RoleTalkBubbleConfigData config_data;
    bool has_config = false;
};
