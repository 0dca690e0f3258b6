// Small moving pictures that scripts put over a role: each plays its images and lives as long as it has changes to go
// through, one after the other.
#pragma once

#include "game/gui/node_action.h"
#include "game/overhead/scene_items.h"

#include <cstdint>
#include <deque>
#include <memory>
#include <vector>

class BindRoleAction {
public:
    struct Images {
        int64_t first = 0, last = 0;
        int x = 0, y = 0; // from the head, y up
        uint32_t color = 0xffffffff;
        float anchorX = 0.5f, anchorY = 0.5f;
        int loops = 0; // 0 is for ever
        int delay = 0; // milliseconds for each image
    };
    // Answers a tag that no other living picture has.
    int32_t CreateImageAction(const Images& images);
    void AddAction(int32_t tag, const NodeAction& action); // nothing for an unknown tag
    void Draw(const glm::vec3& head, uint32_t now);        // once a frame
    void Clear() { m_heads.clear(); }
    bool IsEmpty() const { return m_heads.empty(); }

private:
    struct ActionHead {
        explicit ActionHead(const Images& images);
        ~ActionHead();
        void Step(uint32_t elapsed);
        void NextImage(uint32_t elapsed);

        int32_t tag;
        Images images;
        int64_t current;
        int played = 0;
        int64_t waited = 0; // for the next image
        std::deque<NodeAction> actions;
        SceneImage sprite;
    };
    std::vector<std::unique_ptr<ActionHead>> m_heads;
    uint32_t m_lastDraw = 0; // game clock
};
