// The text box: one line or several, free text, digits, money, passwords, or a text that is only shown, moving past if
// it is too long.
//
// The control owns the text. What is typed goes through its filter at once; the engine's field has the caret, the
// selection and the keys, and is there only while the box takes input.
#pragma once

#include "game/base/door.h"
#include "game/gui/image_part.h"
#include "game/gui/rj_input_field.h"
#include "game/gui/text_part.h"
#include "game/gui/wnd_base.h"

#include <limits>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class FontSize;
}

class RDWndEdit : public RDWndBase {
public:
    static constexpr int kNoLineLimit = std::numeric_limits<int>::max();

    RDWndEdit(std::string ID, RDWndBase* parent, int x, int y, int width, int height, uint32_t flags = 0);

    // ---- Text

    // Through the filter. With the window property "mobile_edit_not_post_str_change_on_set_text" nobody is told.
    void SetTextM(std::string text) override;
    // As it is, and nobody is told.
    void SetCurString(std::string text);
    const std::string& GetCurString() const { return m_StringOnControl; }
    void SetInt(int value) { SetTextM(std::to_string(value)); }
    int GetInt() const;
    // As if it were typed. Once the box has been drawn.
    void Append(char32_t character);
    void SendStrChange() { RaiseEventM(str_change); }
    // Whether owners that ask for it are to be told of such a text.
    bool CheckPostStrChangeEvent(std::string_view text) const;

    // Whether it is a password box of the open account windows, whose text no script gets.
    static inline Door<bool(const RDWndEdit&)> IsAccountPassword{"the account windows' password boxes"};

    // ---- What may be typed. Widths count 2 for a character beyond ASCII, 1 for others.

    void SetMaxCharNum(int width) { m_MaxCharNum = width; }
    int GetMaxCharNum() const { return m_MaxCharNum; }
    void SetBNumber(bool on) { m_Number = on; }
    bool GetBNumber() const { return m_Number; }
    void SetBNumberOrAlphabet(bool on) { m_NumberOrAphlabet = on; } // ASCII only
    bool GetBNumberOrAlphabet() const { return m_NumberOrAphlabet; }
    // Digits in groups of three.
    void SetIsCurrency(bool on);
    bool GetIsCurrency() const { return m_Currency; }
    // The largest number: 0 for none, 1 and -1 for plain ones, 2 and -2 for amounts of money. Below 0 the text's width
    // limit holds too.
    void SetMaxNumber(int kind, std::string_view value);
    const std::string& GetMaxNumber() const { return m_MaxNumber; }
    int GetCharacterLimit() const;
    int CalculateTextLimit(std::string_view text) const;
    void SetInputTotalLine(int lines) { m_InputTotalLine = lines; }
    int GetInputTotalLine() const; // those that fit
    // Typing changes nothing, and keys are only told: for boxes that name a key.
    void SetUseOnCharM(bool on) { m_UseOnCharM = on; }

    // ---- How it works

    void SetCanEdit(bool on) { m_CanEdit = on; }
    bool GetCanEdit() const { return m_CanEdit; }
    bool IsInput() const { return m_CanEdit && m_Enable && m_CanReciveMessage; }
    void SetIsMultipleLine(bool on) { m_IsMultipleLine = on; }
    bool GetIsMultipleLine() const { return m_IsMultipleLine; }
    void SetIsPassWord(bool on) { m_PassWord = on; }
    bool GetIsPassWord() const { return m_PassWord; }
    void SetShowPassWord(bool on) { m_ShowPassWord = on; }
    bool GetShowPassWord() const { return m_ShowPassWord; }
    // So many earlier texts come back with the arrow keys; 0 is none. A text is earlier once another one was set.
    void SetRememberStrNum(int count) { m_RememberStrNum = count; }
    int GetRememberStrNum() const { return m_RememberStrNum; }

    // ---- Caret, in UTF-16 units

    void SetCurSorPos(int unit);
    void SetPosToBegin() { SetCurSorPos(0); }
    int GetCurSorPos() const;
    int GetCurPosX() const { return GetSortRenderPos(GetCurSorPos()).x; }
    int GetCurPosY() const { return GetSortRenderPos(GetCurSorPos()).y; }

    // ---- Looks

    // A picture behind the text.
    void SetImageID(int64_t id) override;
    void SetEditImageOffset(int x, int y) { m_EditImageOffset = {x, y}; }
    void SetTextColor(const RDColor& colour) { m_TextColor = colour; }
    const RDColor& GetTextColor() const { return m_TextColor; }
    void SetScale(float scale) { SetTraceScale(scale, scale); }
    void SetTraceScale(float x, float y) { m_Scale = {x, y}; }
    // Off, a shown text isn't cut to the box, and lines lie as close as the font has them.
    void SetLimitStringSize(bool on) { m_LimiteStringSize = on; }
    bool GetLimitStringSize() const { return m_LimiteStringSize; }
    void SetOffSet(int between) { FONT_HEIGHT_OFFSET = between; } // lines
    // A text wider than the box moves past, one unit in so many milliseconds; 0 stops it.
    void SetScrollText(int speed);

    void SetOnEnter(EventHandler handler) { SetEventM(key_enter, std::move(handler)); }
    void SetOnStrChange(EventHandler handler) { SetEventM(str_change, std::move(handler)); }
    // For boxes that can't be edited: pressed.
    void SetOnEditLBtn(EventHandler handler) { SetEventM(EDIT_LBTNDOWN, std::move(handler)); }

    UIWndProperty GetUIWndProperty() const override;
    void UpdataByProperty(const UIWndProperty& record) override;

    bool PtInWindowM(int x, int y) override;
    bool PostMessageM(int msg, uint32_t flags, float x, float y, int touchID) override;
    bool LButtonDownM(uint32_t flags, RDPoint point, int touchID) override;
    bool LButtonUpM(uint32_t flags, RDPoint point, int touchID) override;
    bool FocusInM(uint32_t flags, RDPoint point) override;
    bool FocusOutM(uint32_t flags, RDPoint point) override;
    bool MouseInM(uint32_t flags, RDPoint point) override;
    bool MouseOutM(uint32_t flags, RDPoint point) override;
    bool TakesText() const override { return IsInput() && !m_DrawScrollTextUpdate; }
    engine::ui::InputField* TextField() override;

protected:
    void OnCreate() override;
    void OnDestroy() override;
    void HighDrawM() override;
    void LowDrawM() override;

private:
    std::string OnCharM(std::string text) const; // what the filter leaves of it
    std::string KeepAllowed(std::string_view text) const;
    std::string KeepLines(std::string_view text) const;
    bool IsBeyondMaximum(std::string_view text) const;
    void OnTextChange(const std::string& text);
    bool TakeText(std::string text);
    void SelectProposed();
    void Remember();
    void ShowEarlier(int step);
    bool OnKeyDown(int key);
    engine::FontSize& Measure() const;
    int LineDistance() const;
    RDPoint GetSortRenderPos(int units) const;

    bool HasField() const { return m_field && m_field->Label(); }
    void UpdateField();
    void ShowText();
    void PlaceText();
    void ShowBackground();
    bool IsMoving() const { return m_ScrollSpeed > 0 && !HasField() && m_CurStringWidth > m_UISize.cx; }

    TextPart m_text;
    ImagePart m_background;
    TexturePtr m_Texture;
    engine::Ref<RJInputField> m_field;

    // As the text is shown without a field.
    struct Shown {
        int width = 0, size = 0;
        bool isMasked = false;
        friend bool operator==(const Shown&, const Shown&) = default;
    } m_shownFor;
    bool m_TextUpdate = true;
    int m_CurStringWidth = 0;
    int m_TempSorPos = -1; // where the caret goes in the next pass
    uint32_t m_DrawScrollFirstTick = 0;
    bool m_DrawScrollTextUpdate = false;
    bool m_isTyped = false; // the text is the player's, not one that code has put there

    std::vector<std::string> m_RememberStrLst; // oldest first
    int m_RememberStrIdx = -1;                 // the shown one, from the newest; -1 is none
    int m_RememberStrNum = 0;

    std::string m_MaxNumber; // digits
    int m_MaxCharNum = 256;
    int m_InputTotalLine = kNoLineLimit;
    int FONT_HEIGHT_OFFSET = 10;
    int m_ScrollSpeed = 0;
    RDPoint m_EditImageOffset;
    glm::vec2 m_Scale{1};
    bool m_BeyondMaxCharNum = false; // the maximum's length counts instead
    bool m_PassWord = false, m_ShowPassWord = false;
    bool m_Number = false, m_NumberOrAphlabet = false, m_Currency = false;
    bool m_LimiteStringSize = true;
    bool m_CanEdit = true;
    bool m_IsMultipleLine = false;
    bool m_UseOnCharM = false;
};
