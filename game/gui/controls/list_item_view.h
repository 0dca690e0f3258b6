// What a list draws its rows with: one row view for each line that it has room for, however long it is, with a view for
// each column. They are cleared, told what their line shows now, and then bring the engine's objects up to date; what
// stayed the same costs a comparison.
#pragma once

#include "game/gui/image_part.h"
#include "game/gui/text_part.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class RDWndBase;

// A rectangle behind the rest: a colour or a picture in it.
class ListBase {
public:
    // Places count from the parent's upper left.
    void FillBackRect(int left, int top, int right, int bottom, const RDColor& colour);

protected:
    ListBase(std::string_view name, engine::ui::Box& parent);
    ~ListBase();
    void ClearBack();
    void DrawBack(TexturePtr& pictures);
    void ShowBack(int x, int y, int width, int height, int64_t image, const RDColor& colour);

    engine::Ref<engine::ui::Box> m_box;

private:
    ImagePart m_back;
    RDPoint m_BackPosition;
    RDSize m_BackSize;
    RDColor m_BackColor{0xffffffff};
    int64_t m_BackImage = 0;
    bool m_IsFillBack = false;
};

class ListColumnItem : public ListBase {
public:
    ListColumnItem(int column, engine::ui::Box& parent);

    void SetIcon(int x, int y, int64_t id);  // before the text
    void SetImage(int x, int y, int64_t id); // in its place
    // Font and outline are the window's. Format 1 is centred in the box.
    void TextOut(int x, int y, RDSize box, std::string_view text, const RDColor& colour, const RDWndBase& window,
                 uint32_t format);

    void Clear();
    void Draw(TexturePtr& pictures);

private:
    struct Picture {
        ImagePart part;
        int64_t id = 0;
        RDPoint place;
        void Draw(TexturePtr& pictures);
    };
    Picture m_icon, m_image;
    TextPart m_text;
    std::string m_CurString;
    RDSize m_TextSize;
    uint32_t m_Align = 0;
};

class ListRowItem : public ListBase {
public:
    ListRowItem(int line, engine::ui::Box& parent);

    // A picture behind the line, stretched to that size.
    void DrawBack(int x, int y, int width, int height, int64_t image, const RDColor& tint)
    {
        ShowBack(x, y, width, height, image, tint);
    }
    ListColumnItem& GetColumnItem(int column); // made when it is asked for first

    void Clear();
    void Draw(TexturePtr& pictures);

private:
    std::vector<std::unique_ptr<ListColumnItem>> StrList;
};

// Draws a cell in its own way. Its owner keeps it as long as the cell has it.
class RDWndListBoxItemBase {
public:
    virtual ~RDWndListBoxItemBase() = default;
    virtual int GetWidth() const { return 0; }
    virtual int GetHeight() const { return 0; } // of the whole line, for a row's first cell
    virtual void Draw(bool /*isPointerOnRow*/) {}
};
