// Marks over a map's picture, any number of them in one mesh: dots and ovals. Their owner numbers them. Main thread
// only.
#pragma once

#include "game/gui/gui_types.h"

#include "engine/ui/graphic.h"

#include <utility>
#include <vector>

struct MapDot {
    RDColor color;
    RDRect rect; // in the picture's pixels, y down; of an oval the box around it
};

class MapLayer : public engine::ui::Graphic {
public:
    // Takes the place of the one that has the number.
    void Add(const MapDot& dot, int index);
    void AddOval(const MapDot& dot, int index);
    bool Remove(int index); // a dot, else an oval; false when there is neither
    void Clear();

    static int SegmentsOf(int width, int height); // of an oval; 0 when it is too small to be seen

protected:
    void FillMesh(engine::Mesh& mesh) override;

private:
    // In the order of their numbers. Owners give them in that order, so they mostly join the end.
    using Marks = std::vector<std::pair<int, MapDot>>;
    void Put(Marks& marks, const MapDot& dot, int index);
    static Marks::iterator PlaceOf(Marks& marks, int index);

    Marks m_DotDic, m_OvalDic;
};
