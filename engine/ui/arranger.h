// Turns a canvas's items into a draw list with few draw calls.
//
// Buttons in a row are picture, caption, picture, caption: each in another texture than its neighbour. A caption covers
// only its own picture, so all pictures may go out first and all captions after them. To find that out quickly, the
// canvas is laid out in cells that remember the last batch drawn there: an item can join any batch from that one on.
#pragma once

#include "engine/ui/canvas.h"

#include <array>
#include <vector>

namespace engine::ui {

class Arranger {
public:
    static void Arrange(Canvas& canvas);

private:
    static constexpr int Columns = 96, Rows = 54;
    static constexpr int LookBack = 48; // batches; a further one isn't worth the search

    struct Shown {
        DrawItem item;
        int next; // in the same batch
    };
    struct Batch {
        const Texture* texture;
        const Material* material;
        Clip clip;
        int first, last;
    };
    struct Entered {
        Clip outer;
        bool hasStencil;
    };

    void Run(Canvas& canvas);
    void Show(const Graphic& graphic, const Box& box);
    void Enter(const Canvas::Item& mask);
    void Leave(const Canvas::Item& mask);
    void Flush();
    DrawItem MaskItem(const Canvas::Item& mask, const Clip& clip);

    DrawList* m_list = nullptr;
    Rect m_view;
    glm::vec2 m_cellsPerUnit{0};
    Clip m_clip;
    std::vector<Entered> m_entered;
    std::vector<Shown> m_shown;
    std::vector<Batch> m_batches;
    std::array<uint16_t, Columns * Rows> m_lastBatch{}; // counted from 1; 0 is none
    Mesh m_quad;
};

} // namespace engine::ui
