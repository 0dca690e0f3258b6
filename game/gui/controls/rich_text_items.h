// The pieces that a rich text is laid out in: runs of text, pictures, buttons, voice bubbles, other controls.
//
// A piece is a few numbers until it comes into view; only then it has objects to be drawn with, and it gives them back
// when it leaves. Pieces belong to their control, which deletes them with the oldest lines: keep their ids, not them.
#pragma once

#include "game/gui/controls/rich_text_markup.h"
#include "game/gui/image_part.h"
#include "game/gui/text_part.h"
#include "game/gui/wnd_ref.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

class RDWndImage;
class RDWndRichEdit;
class TextBackground;

enum RICHEDIT_ITEMTYPE : int {
    RICHEDIT_ITEMTYPE_NULL = -1,
    RICHEDIT_ITEMTYPE_TEXT,
    RICHEDIT_ITEMTYPE_IMAGE = 3,
    RICHEDIT_ITEMTYPE_BUTTON = 5,
    RICHEDIT_ITEMTYPE_BUBBLE,
    RICHEDIT_ITEMTYPE_CHATLINE,
    RICHEDIT_ITEMTYPE_RD2DIMAGE,
};

class RichEditRenderItem {
public:
    RichEditRenderItem(int id, RDWndRichEdit& parent);
    virtual ~RichEditRenderItem() = default;
    RichEditRenderItem(const RichEditRenderItem&) = delete;

    virtual int GetType() const { return RICHEDIT_ITEMTYPE_NULL; }
    virtual const std::string& GetStr() const;

    // Brings its objects up to date. True asks for another call in the next pass.
    virtual bool Render() = 0;
    // Out of view.
    virtual void Hide() = 0;

    int GetID() const { return m_ID; } // all pieces of one text have the same
    int GetItemType() const { return m_Type; }
    int GetDataType() const { return m_DataType; } // LINKDATA
    // From the upper left corner of the content.
    int GetPosX() const { return m_x; }
    int GetPosY() const;
    int GetWidth() const { return m_width; }
    int GetHeight() const { return m_height; }
    virtual RDRect PressArea() const;

    const RichEditRecord& GetParam() const { return m_Param; } // none when it has none

    bool GetBSelect() const { return m_bSelect; }
    void SetBSelect(bool on) { m_bSelect = on; }
    bool GetCurSelect() const { return m_curSelect; } // under the pointer
    void SetCurSelect(bool on) { m_curSelect = on; }
    bool GetCurClickSelect() const { return m_CurClickSelect; } // pressed last
    void SetCurClickSelect(bool on);

protected:
    friend class RDWndRichEdit;

    RDWndRichEdit* m_parent;
    RichEditRecord m_Param;
    int m_ID;
    int m_line = 0;
    int m_Type = 0;
    int m_DataType = LINKDATA_TYPENORMAL;
    int m_x = 0, m_y = 0, m_width = 0, m_height = 0;
    int m_XPos = 0, m_YPos = 0; // before the line was centred, and before it knew its height
    bool m_CanClickSelect = false, m_bSelect = false;
    bool m_curSelect = false, m_CurClickSelect = false;
};

class TextItem : public RichEditRenderItem {
public:
    using RichEditRenderItem::RichEditRenderItem;
    ~TextItem() override { TextItem::Hide(); }

    int GetType() const override { return RICHEDIT_ITEMTYPE_TEXT; }
    const std::string& GetStr() const override { return m_TextString; }
    bool Render() override;
    void Hide() override;

    std::string m_TextString;
    RDColor m_TextColor{0xffffffff};
    RDColor m_FillBackColor{0}; // behind the text, which has no outline then
    bool m_bUnderLine = false;
    bool m_ShowUnderline = false; // while it can be chosen

    // What stands from there on, as a piece of its own that looks the same. Widths are the caller's.
    std::unique_ptr<TextItem> CutOff(size_t from);

    // What it is drawn with; the control keeps those that are free.
    struct View {
        TextPart text;
        engine::Ref<TextBackground> background;
    };

private:
    std::unique_ptr<View> m_view;
};

// A text that changes its colour once a second.
class AutoColorTextItem final : public TextItem {
public:
    using TextItem::TextItem;
    bool Render() override;
    // In the order of the table, without its gaps.
    void SetColorIndex(const AutoColors& table);

private:
    std::vector<int> m_AutoColorIdx;
    int m_CurColorIdx = -1;
    uint32_t m_LastChangeColorTick = 0;
};

class ImageItem final : public RichEditRenderItem {
public:
    using RichEditRenderItem::RichEditRenderItem;
    ~ImageItem() override { Hide(); }
    int GetType() const override { return RICHEDIT_ITEMTYPE_IMAGE; }
    bool Render() override;
    void Hide() override { m_image.Destroy(); }

    int64_t ImageID = 0;
    float ImageScale = 1;
    int ImageOffsetX = 0, ImageOffsetY = 0;

private:
    TexturePtr m_Texture;
    ImagePart m_image;
};

// A picture with a text on it, and whatever else is put there.
class ButtonItem final : public RichEditRenderItem {
public:
    ButtonItem(int id, RDWndRichEdit& parent);
    ~ButtonItem() override { Hide(); }
    int GetType() const override { return RICHEDIT_ITEMTYPE_BUTTON; }
    const std::string& GetStr() const override { return m_TextString; }
    bool Render() override;
    void Hide() override;
    RDRect PressArea() const override;

    // From its upper left corner; higher orders lie above. The last ten of each stay.
    void AddEXImage(int64_t imageID, int x, int y, int order);
    void AddEXText(std::string text, int x, int y, int order);

    std::string m_TextString;
    std::string m_FullString; // free for the owner
    RDColor m_TextColor{0xffffffff};
    int64_t m_ImageID = 0; // the next one is that of the pressed button
    int m_ButtonWidth = 0, m_ButtonHeight = 0;
    int m_ButtonImageOffsetX = 0, m_ButtonImageOffsetY = 0;
    int m_TextOffsetX = 0, m_TextOffsetY = 0;
    std::function<void(ButtonItem&)> m_CallBack; // once for each press

private:
    struct Extra {
        int64_t imageID;
        std::string text;
        int x, y, order;
    };
    void Add(Extra extra);

    TexturePtr m_Texture;
    engine::Ref<engine::ui::Box> m_box;
    ImagePart m_image;
    TextPart m_text;
    std::vector<Extra> m_extras; // the lowest first
    std::vector<ImagePart> m_extraImages;
    std::vector<TextPart> m_extraTexts;
};

// A speech bubble: with the length of a voice record that it plays, or with a text.
class BubbleItem final : public RichEditRenderItem {
public:
    using RichEditRenderItem::RichEditRenderItem;
    ~BubbleItem() override { Hide(); }
    int GetType() const override { return RICHEDIT_ITEMTYPE_BUBBLE; }
    const std::string& GetStr() const override { return m_TextString; }
    bool Render() override;
    void Hide() override;

    void PlayAnim(bool on);
    void SetRight(bool on) { m_bRight = on; } // of the player's own messages

    std::string m_TextString;
    std::string m_VoiceFileName;
    RDColor m_TextColor{0xffffffff};
    int64_t m_ImageID = 0;              // its middle; the ends and tails have the ids around it
    int64_t m_PlayImageID = 3031100002; // the speaker, and the three before it while it plays
    int m_ButtonWidth = 0, m_ButtonHeight = 0;
    int m_TextOffsetX = 0, m_TextOffsetY = 0;
    float m_fScaleX = 1, m_fScaleY = 1; // of the middle

private:
    enum Part { Tail, Left, Right, Middle, Speaker, PartCount };
    bool Show(Part part, int64_t imageID, int x, float scaleX, float scaleY);

    TexturePtr m_Texture;
    engine::Ref<engine::ui::Box> m_box;
    ImagePart m_parts[PartCount];
    TextPart m_text;
    uint32_t m_Counter = 0; // when the speaker changed last
    int m_AnimFrame = -3;
    bool m_bPlayAnim = false;
    bool m_bRight = false;
};

// Keeps another control at its place in the text, and closes it with the piece.
class WindowItem : public RichEditRenderItem {
public:
    using RichEditRenderItem::RichEditRenderItem;
    ~WindowItem() override;
    bool Render() override;
    void Hide() override {}

protected:
    WndRef m_window;
};

class RDWnd2DImageItem final : public WindowItem {
public:
    using WindowItem::WindowItem;
    int GetType() const override { return RICHEDIT_ITEMTYPE_RD2DIMAGE; }
    void SetImage(RDWndImage* image);
};

// A line of a chat that has a rich text of its own.
class ChatLineItem final : public WindowItem {
public:
    using WindowItem::WindowItem;
    int GetType() const override { return RICHEDIT_ITEMTYPE_CHATLINE; }
    void SetTextBox(RDWndRichEdit* box);
    RDWndRichEdit* GetTextBox() const;
    void SetSize(int width, int height)
    {
        m_width = width;
        m_height = height;
    }

    std::string m_FullString; // the ID of its text
};
