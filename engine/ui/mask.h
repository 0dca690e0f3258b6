// Masks cut off what lies below their object in the tree. They work inside each other.
#pragma once

#include "engine/core/behaviour.h"
#include "engine/ui/box.h"

namespace engine::ui {

class Mask : public Component {
public:
    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

    // In the shape of a picture, or of the box.
    virtual bool HasShape() const { return false; }

protected:
    void MaskChanged();

private:
    ui::Box* m_box = nullptr;
};

// Cuts at the edges of the box. Costs next to nothing while the box isn't turned.
class BoxMask : public Mask {};

// Cuts in the shape of the graphic on the same object. Without one, nothing is cut.
class ShapeMask : public Mask {
public:
    bool HasShape() const override { return true; }
    // Whether that graphic is seen too.
    bool ShowsGraphic() const { return m_showsGraphic; }
    void SetShowsGraphic(bool on);

private:
    bool m_showsGraphic = true;
};

} // namespace engine::ui
