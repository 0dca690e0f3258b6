// Small things that a window draws inside itself without making child windows: a picture, a frame, a button. They take
// no part in the windows' tree and messages. Their window makes them, calls Render() when it draws, and destroys them.
//
// Lengths are units from the window's upper left corner, x to the right and y UP, so what lies below it is negative.
#pragma once

#include "game/gui/easing.h"
#include "game/gui/image_part.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string_view>

class RDWndBase;

class GBase {
public:
    GBase(std::string_view ID, RDWndBase* parent); // no parent: a root of the scene
    GBase(const GBase&) = delete;
    GBase& operator=(const GBase&) = delete;
    virtual ~GBase();

    void SetPosition(float x, float y);
    glm::vec2 GetPosition() const; // where it is now, in the middle of a glide too
    void SetSize(float width, float height);
    glm::vec2 GetSize() const;
    void SetPivot(float x, float y);
    void SetScale(float scale);
    void SetRotation(float degrees);                       // counter-clockwise
    void SetOpacity(int opacity);                          // 0 to 255
    void SetVisible(bool visible) { m_visible = visible; } // with the next Render
    bool GetVisible() const { return m_visible; }

    // Glides there, from the next Render on. The ease is a number of tweenfunc.
    void RunAction(int ease, float seconds, float x, float y);
    void StopAllActions(); // it stays where it is

    virtual void Render();

protected:
    engine::ui::Box* Box() const { return m_box.Get(); } // none when its window has gone

private:
    engine::Ref<engine::ui::Box> m_box;
    bool m_visible = true;
    struct Glide {
        int ease;
        float seconds;
        glm::vec2 to, from{0};
        std::optional<double> start = {}; // on the clock
    };
    std::optional<Glide> m_glide;
};

// A picture, as large as it is, or an empty frame.
class GSprite : public GBase {
public:
    GSprite(std::string_view ID, RDWndBase* parent);
    void SetImageID(int64_t id); // 0 for none
    void SetWireframe(const RDRect& rectangle, const RDColor& colour);
    void SetColor(const RDColor& colour);
    void Render() override;

protected:
    ImagePart m_image;

private:
    TexturePtr m_Texture;
    int64_t m_ImageID = 0;
    bool m_isFrame = false;
};

class GButton : public GSprite {
public:
    GButton(std::string_view ID, RDWndBase* parent);
    void SetOnClick(std::function<void(GButton&)> click) { m_Click = std::move(click); }

private:
    std::function<void(GButton&)> m_Click;
};
