// What a role says: its words and faces, broken into lines in a bubble over its head for some seconds.
#pragma once

#include "game/overhead/scene_talk.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class RoleTalk {
public:
    // As it was sent: "#COLOR<r,g,b,a>#" may stand before it, "#FACE<ID:…>#" anywhere; other codes are left out. Words
    // that nobody should read go through `filter`.
    using Filter = std::function<std::string(std::string_view)>;
    void SetRoleTalkString(std::string_view text, uint32_t now, bool useEnter, const Filter& filter);
    // Once a frame, with the offset from the head.
    void RenderTalkBubble(const glm::vec3& head, int x, int y, uint32_t now);
    void Hide();
    const SceneTalk* Bubble() const { return m_pBubbleNode.get(); } // none when it is silent

private:
    struct Piece { // a run of words or a face
        std::string text;
        int64_t image = 0;
        int x = 0, y = 0;
    };
    struct Paper; // the pictures and measures of the bubble
    void Cut(std::string_view text, const Filter& filter);
    void ParseTalkItem(const Paper& paper);

    std::vector<Piece> m_said, m_TalkItemList; // as it was said, and in lines
    RDColor m_colour;
    uint32_t m_BubbleUpdataTime = 0; // game clock
    int m_TalkItemHeight = 0;
    int m_top = 0, m_bottom = 0; // of the bubble, from the head
    bool m_useEnter = false, m_isLaidOut = false;
    std::unique_ptr<SceneTalk> m_pBubbleNode;
};
