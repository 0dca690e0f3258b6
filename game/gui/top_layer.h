// What is drawn above all windows: a flash where a press lands, a sign while things are fetched, the dragged item,
// hints and the pointer. Its parts are no windows: they have no handles and take no presses. Other windows may draw
// with them too.
#pragma once

#include "game/gui/gui_types.h"
#include "game/gui/image_part.h"
#include "game/gui/text_part.h"

#include "engine/gfx/picture.h"

#include <array>
#include <span>
#include <string>
#include <vector>

class RDWndBase;

// Has a place in its parent and draws its children, then itself. What is set is drawn by the next Render.
class TopBase {
public:
    explicit TopBase(std::string ID) : m_ID(std::move(ID)) {}
    virtual ~TopBase();
    TopBase(const TopBase&) = delete;
    TopBase& operator=(const TopBase&) = delete;

    // The last one lies above. The caller keeps them.
    void Add(TopBase& child);
    void Remove(TopBase& child);
    // Under a window, in place of another node.
    void SetUIParent(RDWndBase* window) { m_ParentItem = window; }

    void SetPos(int x, int y) { m_Position = {x, y}; }
    void SetSize(int width, int height) { m_UISize = {width, height}; }
    RDSize GetSize() const { return m_UISize; }
    // 0 to 1 from the lower left; the upper left corner at first.
    void SetPivot(float x, float y) { m_Pivot = {x, y}; }
    void SetVisibleM(bool on) { m_Visible = on; }
    bool GetVisibleM() const { return m_Visible; }

    virtual void Render();

protected:
    virtual void OnCreate(engine::ui::Box&) {}
    virtual void DrawM();
    engine::ui::Box* transform() const { return m_transform.Get(); }

private:
    void CreateObj();

    std::string m_ID;
    engine::Ref<engine::ui::Box> m_transform;
    bool m_Visible = true;
    RDPoint m_Position;
    RDSize m_UISize;
    glm::vec2 m_Pivot{0, 1};
    std::vector<TopBase*> m_ChildList;
    RDWndBase* m_ParentItem = nullptr;
    TopBase* m_Parent = nullptr;
};

// A picture, or a frame of nine.
class TopImage : public TopBase {
public:
    using TopBase::TopBase;
    void SetImageID(int64_t id); // takes its size
    // Left upper corner, right upper, left lower, right lower; middle; upper edge, lower, left, right.
    void SetAroundImage(const std::array<int64_t, 9>& ids);
    void SetColor(const RDColor& colour) { m_ImageColor = colour; }
    void SetScale(float x, float y) { m_scale = {x, y}; }

protected:
    void OnCreate(engine::ui::Box& box) override { m_image.CreateOn(box); }
    void DrawM() override;

private:
    TexturePtr m_Texture;
    ImagePart m_image;
    int64_t m_ImageID = 0;
    std::array<int64_t, 9> m_around{};
    bool m_ChangeAroundImage = false;
    glm::vec2 m_scale{1};
    RDColor m_ImageColor{0xffffffff};
};

class TopText : public TopBase {
public:
    using TopBase::TopBase;
    void SetText(std::string_view text) { m_text.SetText(text); }
    void SetColor(const RDColor& colour) { m_text.SetColour(colour); }
    void SetCurFont(std::string_view font) { m_text.SetFont(font, 0); }
    void SetUseTextGrow(bool on) { m_UseTextGrow = on; }
    // 0 begins a new line at the node's width, 1 runs on.
    void SetHorizontalOverflow(int mode) { m_HorizontalWrapMode = mode; }

protected:
    void OnCreate(engine::ui::Box& box) override;
    void DrawM() override;

private:
    TextPart m_text;
    bool m_UseTextGrow = true;
    int m_HorizontalWrapMode = 0;
};

// Pictures one after the other, round and round or once.
class TopAnimate : public TopBase {
public:
    using TopBase::TopBase;
    void SetAnimate(std::vector<int64_t> frameIds, uint32_t msPerFrame);
    void Play(); // once, from the start
    bool IsPlayEnd() const { return m_PlayEnd; }
    void SetColor(const RDColor& colour) { m_ImageColor = colour; }
    void SetScale(float x, float y) { m_scale = {x, y}; }

protected:
    void OnCreate(engine::ui::Box& box) override { m_image.CreateOn(box); }
    void DrawM() override;

private:
    void UpdateData();

    TexturePtr m_Texture;
    ImagePart m_image;
    std::vector<int64_t> m_AnimateID;
    uint32_t m_AnimiSpeed = 0;
    uint32_t m_AnimiUpdataTick = 0; // 0: not started
    size_t m_CurFrame = 0;
    bool m_PlayEnd = false, m_StartPlay = false;
    glm::vec2 m_scale{1};
    RDColor m_ImageColor{0xffffffff};
};

class TopLayer : public TopBase {
public:
    TopLayer(std::string ID, RDWndBase& window);
    void Render() override;

    // Presses that a window took.
    void ProcessMouseInput(int msg, float x, float y, int touchID);
    // The pointer's own pictures.
    void SetCursor(std::vector<engine::Picture> frames);
    // The item that hangs on the pointer; 0 shows none.
    void DrawMouse(int x, int y, int64_t imageId, float scale);
    void SetHintText(int x, int y, std::span<const std::string> lines, const RDColor& colour, int w, int h);
    void SetHintImage(int x, int y, int w, int h);
    void HideHint();

    // Where the sign of downloads is, in hundredths of the screen from its lower left.
    static inline int m_DLMessageInfoX = 50, m_DLMessageInfoY = 30;

private:
    void ShowDownload();
    void StepCursor();
    void StepHint();

    TopAnimate DLMessage{"DLMessage"};
    TopAnimate ClickEffect{"ClickEffect"};
    TopImage Mouse{"Mouse"};
    TopImage HintImage{"HintImage"};
    TopText HintText{"HintText"};
    bool m_ShowClickEffect = false;
    std::vector<engine::Picture> m_cursor;
    size_t m_cursorFrame = 0;
    uint32_t m_cursorTick = 0, m_pressTick = 0;
    bool m_isHeld = false, m_isHintDue = false;
    bool m_isCursorStale = false;
};
