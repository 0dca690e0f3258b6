#include "game/gui/controls/wnd_edit.h"

#include "game/base/timer_manager.h"
#include "game/gui/color_utility.h"
#include "game/gui/control_factory.h"
#include "game/gui/gui_tuning.h"
#include "game/gui/ui_manager.h"
#include "game/util/values/unicode_manager.h"
#include "game/util/values/utility.h"

#include "common/encoding.h"
#include "engine/core/input.h"
#include "engine/gfx/font.h"
#include "engine/ui/text_layout.h"

#include <algorithm>
#include <cctype>

namespace Key = engine::Key;

namespace {

// In the order of their names: a text is cut to the limit, and one of letters may stand in a box for numbers.
constexpr FormRow<RDWndEdit> kEditRows[] = {
    {"align",
     [](RDWndEdit& e, FormValue v) {
         if (v == "left")
             e.RemoveFlagsM(flg_dlgEdit_textInCenter);
         else if (v == "center")
             e.AddFlagsM(flg_dlgEdit_textInCenter);
     }},
    {"canedit", [](RDWndEdit& e, FormValue v) { Switch(v, [&](bool on) { e.SetCanEdit(on); }); }},
    {"font", [](RDWndEdit& e, FormValue v) { e.SetFontIDM(v); }},
    {"limit", [](RDWndEdit& e, FormValue v) { e.SetMaxCharNum(Utility::Atoi(v)); }},
    {"text", [](RDWndEdit& e, FormValue v) { e.SetTextM(v); }},
    {"text_color", [](RDWndEdit& e, FormValue v) { e.SetTextColorM(FormColor(v)); }},
    {"type",
     [](RDWndEdit& e, FormValue v) {
         if (v == "password")
             e.SetIsPassWord(true);
         else if (v == "number")
             e.SetBNumber(true);
     }},
};

std::string Digits(std::string_view text)
{
    std::string digits;
    std::ranges::copy_if(text, std::back_inserter(digits), [](char c) { return c >= '0' && c <= '9'; });
    return digits;
}

std::string NumberFormat(std::string_view value)
{
    std::string digits = Digits(value);
    digits.erase(0, digits.find_first_not_of('0'));
    return digits.empty() ? "0" : digits;
}

std::string CurrencyFormat(std::string text)
{
    Utility::Erase(text, ',');
    for (int at = int(text.size()) - 3; at > 0; at -= 3)
        text.insert(size_t(at), 1, ',');
    return text;
}

} // namespace

GUI_CONTROL(Edit){
    .layout = ENUM_UITYPE_EDIT,
    .fromLayout = [](const UIWndProperty& record, RDWndBase* parent) -> RDWndBase* {
        return new RDWndEdit(record.UIID, parent, record.PosX, record.PosY, record.SizeX, record.SizeY,
                             record.AlignType);
    },
    .form = CtrlEdit,
    .fromForm = [](const std::string& ID, RDWndBase* parent, const FormValues&) -> RDWndBase* {
        auto* edit = new RDWndEdit(ID, parent, 0, 0, 0, 0);
        edit->SetCanEdit(false);
        edit->SetCanRevMsg(false);
        edit->SetTextColor(ColorUtility::COLOR_WHITE_CONST);
        return edit;
    },
    .update = [](RDWndBase& window, const FormValues& values) { ApplyForm(window, values, kEditRows); },
};

RDWndEdit::RDWndEdit(std::string ID, RDWndBase* parent, int x, int y, int width, int height, uint32_t flags)
    : RDWndBase(std::move(ID), parent, flags | flg_dlgEdit_textInMid)
{
    UIType = ENUM_UITYPE_EDIT;
    SetPosM(x, y);
    SetSizeM(width, height);
}

// ---- The filter

std::string RDWndEdit::KeepAllowed(std::string_view text) const
{
    std::string kept;
    for (size_t at = 0, from = 0; at < text.size(); from = at) {
        const char32_t character = common::NextCharacter(text, at);
        const bool isDigit = character >= '0' && character <= '9';
        const bool isAllowed = m_Number             ? isDigit
                               : m_NumberOrAphlabet ? isDigit || (character < 128 && std::isalpha(int(character)))
                                                    : UnicodeManager::IsGbkValid(character);
        if (isAllowed)
            kept += text.substr(from, at - from);
    }
    return kept;
}

std::string RDWndEdit::OnCharM(std::string text) const
{
    if (text.empty())
        return text;
    text = KeepAllowed(text);
    if (const int limit = GetCharacterLimit(); limit > 0)
        Utility::CheckTextLimit(text, limit);
    if (IsBeyondMaximum(text))
        text = m_MaxNumber;
    if (m_Currency)
        text = CurrencyFormat(std::move(text));
    return m_IsMultipleLine && m_InputTotalLine != kNoLineLimit ? KeepLines(text) : text;
}

bool RDWndEdit::IsBeyondMaximum(std::string_view text) const
{
    if (m_MaxNumber.empty() || text.empty())
        return false;
    const std::string number = NumberFormat(text);
    return number.size() != m_MaxNumber.size() ? number.size() > m_MaxNumber.size() : number > m_MaxNumber;
}

std::string RDWndEdit::KeepLines(std::string_view text) const
{
    std::vector<engine::ui::TextLine> lines;
    engine::ui::BreakLines(Measure(), text, std::max(m_UISize.cx, 1), lines);
    if (m_InputTotalLine < 1)
        return {};
    return std::string(text.substr(0, lines[std::min(lines.size(), size_t(m_InputTotalLine)) - 1].to));
}

int RDWndEdit::GetCharacterLimit() const
{
    if (m_MaxNumber.empty())
        return m_MaxCharNum;
    int limit = int(m_MaxNumber.size());
    if (!m_BeyondMaxCharNum)
        limit = std::min(limit, m_MaxCharNum);
    return m_Currency ? limit + (limit - 1) / 3 : limit;
}

int RDWndEdit::CalculateTextLimit(std::string_view text) const
{
    if (m_MaxNumber.empty())
        return m_MaxCharNum;
    int limit = int(m_MaxNumber.size());
    if (text.size() == m_MaxNumber.size() && text > m_MaxNumber && limit > 1)
        --limit;
    return m_BeyondMaxCharNum ? limit : std::min(limit, m_MaxCharNum);
}

void RDWndEdit::SetIsCurrency(bool on)
{
    m_Currency = on;
    m_Number |= on;
}

void RDWndEdit::SetMaxNumber(int kind, std::string_view value)
{
    if (kind == 0)
        return m_MaxNumber.clear();
    m_MaxNumber = NumberFormat(value);
    m_Number = true;
    m_BeyondMaxCharNum = kind > 0;
    m_Currency = std::abs(kind) == 2;
}

// ---- Text

bool RDWndEdit::TakeText(std::string text)
{
    if (text == m_StringOnControl)
        return false;
    m_StringOnControl = std::move(text);
    m_TextUpdate = true;
    m_isTyped = false;
    return true;
}

void RDWndEdit::SetTextM(std::string text)
{
    Remember();
    m_RememberStrIdx = -1;
    if (!TakeText(OnCharM(std::move(text))))
        return;
    SetCurSorPos(int(common::Utf16Length(m_StringOnControl)));
    if (GetWndProperty("mobile_edit_not_post_str_change_on_set_text").empty())
        SendStrChange();
}

void RDWndEdit::SetCurString(std::string text)
{
    TakeText(std::move(text));
}

int RDWndEdit::GetInt() const
{
    return Utility::Atoi(m_StringOnControl);
}

bool RDWndEdit::CheckPostStrChangeEvent(std::string_view text) const
{
    return !GetWndProperty("edit_post_str_change_on_set_text").empty() && text != m_StringOnControl;
}

void RDWndEdit::Append(char32_t character)
{
    SetActiveM(true);
    if (HasField())
        m_field->AppendString(character);
}

engine::ui::InputField* RDWndEdit::TextField()
{
    if (!m_text)
        return nullptr;
    UpdateField();
    ShowText();
    return HasField() && m_field->IsLive() ? m_field.Get() : nullptr;
}

// A number that code has put there gives way to the player's.
void RDWndEdit::SelectProposed()
{
    if (m_Number && !m_isTyped && m_field->IsActive())
        m_field->SelectAll();
}

// The field may hold what the box refuses, so it gets back what was accepted, with the caret behind the same character.
void RDWndEdit::OnTextChange(const std::string& typed)
{
    const RJInputField& field = *m_field;
    if (m_UseOnCharM)
        return m_field->SetString(m_StringOnControl);
    const std::string before = KeepAllowed(common::Utf16Prefix(typed, size_t(field.Caret())));
    const bool isNew = TakeText(OnCharM(typed));
    if (m_StringOnControl != typed) {
        size_t caret = common::Utf16Length(before);
        if (m_Currency) // behind as many digits
            for (size_t i = 0, digits = caret; i < m_StringOnControl.size() && digits > 0; ++i)
                m_StringOnControl[i] == ',' ? ++caret : --digits;
        m_field->SetString(m_StringOnControl);
        m_field->MoveToCurSorPos(int(caret));
    }
    if (isNew) {
        SendStrChange();
        m_isTyped = !typed.empty(); // also what a handler made of it, but not what it put into the emptied box
    }
}

// ---- Earlier texts

void RDWndEdit::Remember()
{
    if (m_RememberStrNum < 1 || m_StringOnControl.empty())
        return;
    m_RememberStrLst.push_back(m_StringOnControl);
    if (m_RememberStrLst.size() > size_t(m_RememberStrNum))
        m_RememberStrLst.erase(m_RememberStrLst.begin());
}

void RDWndEdit::ShowEarlier(int step)
{
    const int shown = m_RememberStrIdx + step;
    if (m_IsMultipleLine || m_RememberStrNum < 1 || shown < 0 || m_RememberStrLst.empty())
        return;
    m_RememberStrIdx = std::min(shown, int(m_RememberStrLst.size()) - 1);
    if (TakeText(OnCharM(m_RememberStrLst[m_RememberStrLst.size() - 1 - size_t(m_RememberStrIdx)]))) {
        SetCurSorPos(int(common::Utf16Length(m_StringOnControl)));
        if (GetWndProperty("mobile_edit_not_post_str_change_on_set_text").empty())
            SendStrChange();
    }
    SendStrChange(); // of the step, whatever it changed
}

// ---- Keys, presses, focus

bool RDWndEdit::PostMessageM(int msg, uint32_t flags, float x, float y, int touchID)
{
    if (msg != KEYDOWN)
        return RDWndBase::PostMessageM(msg, flags, x, y, touchID);
    RaiseEventM(key_down, {this, flags, {}});
    return UIManager::The().GetActiveEditWnd() != this || (!m_UseOnCharM && OnKeyDown(int(flags)));
}

// True for keys that are left to the others.
bool RDWndEdit::OnKeyDown(int key)
{
    switch (key) {
    case Key::Tab:
        return false;
    case Key::Return:
    case Key::KeypadEnter:
        if (!m_IsMultipleLine)
            RaiseEventM(key_enter);
        return !m_IsMultipleLine;
    case Key::Up:
        ShowEarlier(1);
        RaiseEventM(key_upkey);
        return false;
    case Key::Down:
        ShowEarlier(-1);
        RaiseEventM(key_downkey);
        return false;
    default:
        return (key >= Key::F1 && key < Key::F1 + 12) || engine::Input::IsKeyHeld(Key::LeftAlt) ||
               engine::Input::IsKeyHeld(Key::RightAlt);
    }
}

bool RDWndEdit::LButtonDownM(uint32_t, RDPoint, int)
{
    if (!m_CanEdit)
        RaiseEventM(EDIT_LBTNDOWN); // its handler may let the player type
    if (IsInput() && m_field)
        m_field->PointerDown();
    return false;
}

bool RDWndEdit::LButtonUpM(uint32_t, RDPoint, int)
{
    if (m_field)
        m_field->PointerUp();
    return false;
}

bool RDWndEdit::FocusInM(uint32_t, RDPoint)
{
    RaiseEventM(Mouse_In);
    return false;
}

bool RDWndEdit::FocusOutM(uint32_t, RDPoint)
{
    RaiseEventM(Mouse_Out);
    return false;
}

bool RDWndEdit::MouseInM(uint32_t flags, RDPoint point)
{
    RaiseEventM(Mouse_In);
    return RDWndBase::MouseInM(flags, point);
}

bool RDWndEdit::MouseOutM(uint32_t flags, RDPoint point)
{
    RaiseEventM(Mouse_Out);
    return RDWndBase::MouseOutM(flags, point);
}

bool RDWndEdit::PtInWindowM(int x, int y)
{
    return m_Enable && m_UISize.PointInSize(x, y);
}

// ---- Caret

void RDWndEdit::SetCurSorPos(int unit)
{
    m_TempSorPos = std::max(unit, 0);
}

int RDWndEdit::GetCurSorPos() const
{
    if (m_TempSorPos >= 0)
        return m_TempSorPos;
    return m_field ? m_field->GetTextPos() : 0;
}

engine::FontSize& RDWndEdit::Measure() const
{
    const FontInfo font = ScopeFontM();
    engine::Font* loaded = font.GetFont();
    return (loaded ? *loaded : *engine::Font::Default())
        .At(font.FontWidth > 0 ? font.FontWidth : FontCfgDataPool::defaultSize);
}

int RDWndEdit::LineDistance() const
{
    return GetTextHeight() + (m_LimiteStringSize ? FONT_HEIGHT_OFFSET : 0);
}

RDPoint RDWndEdit::GetSortRenderPos(int units) const
{
    const std::string_view start = common::Utf16Prefix(m_StringOnControl, size_t(std::max(units, 0)));
    if (start.empty())
        return {};
    if (!m_IsMultipleLine)
        return {Measure().Width(start), 0};
    std::vector<engine::ui::TextLine> lines;
    engine::ui::BreakLines(Measure(), start, std::max(m_UISize.cx, 1), lines);
    return {lines.back().width, int(lines.size() - 1) * LineDistance()};
}

int RDWndEdit::GetInputTotalLine() const
{
    if (!m_IsMultipleLine)
        return 1;
    const int height = (m_FontSize > 0 ? m_FontSize : GetTextHeight()) + (m_LimiteStringSize ? FONT_HEIGHT_OFFSET : 0);
    return std::min(height > 0 ? m_UISize.cy / height : 0, m_InputTotalLine);
}

// ---- Layouts

UIWndProperty RDWndEdit::GetUIWndProperty() const
{
    UIWndProperty record = RDWndBase::GetUIWndProperty();
    record.UIType = ENUM_UITYPE_EDIT;
    record.SizeX = m_UISize.cx;
    record.SizeY = m_UISize.cy;
    record.Title = m_StringOnControl;
    record.TextColor = m_TextColor;
    record.MaxNum = uint32_t(m_MaxCharNum);
    record.WndParam = {!m_CanEdit, m_IsMultipleLine, m_Number, m_PassWord, m_EventParam};
    return record;
}

void RDWndEdit::UpdataByProperty(const UIWndProperty& record)
{
    RDWndBase::UpdataByProperty(record);
    m_CanEdit &= record.WndParam[0] == 0;
    m_IsMultipleLine |= record.WndParam[1] != 0;
    m_Number |= record.WndParam[2] != 0;
}

// ---- Drawing

void RDWndEdit::SetImageID(int64_t id)
{
    m_ImageID = id;
    if (id != 0)
        m_Texture.SetImage(id);
    else
        m_Texture.Clear();
}

void RDWndEdit::SetScrollText(int speed)
{
    m_ScrollSpeed = speed;
    m_DrawScrollTextUpdate &= speed > 0; // the next pass may only place it
    m_TextUpdate = true;
    speed != 0 ? AddFlagsM(flg_wndBase_useBkBuffer) : RemoveFlagsM(flg_wndBase_useBkBuffer);
}

void RDWndEdit::OnCreate()
{
    m_background.Create("Image", *ComponentTransform);
    m_text.Create("Text", *ComponentTransform);
}

void RDWndEdit::OnDestroy()
{
    if (m_field)
        m_field->onChange = nullptr;
    m_Texture.Clear();
    RDWndBase::OnDestroy();
}

void RDWndEdit::HighDrawM()
{
    if (m_DrawScrollTextUpdate)
        PlaceText();
    RDWndBase::HighDrawM();
}

void RDWndEdit::LowDrawM()
{
    m_text.TakeLook(*this);
    m_text.SetColour(m_TextColor);
    const int beyond = HasField() && !m_IsMultipleLine && !m_LimiteStringSize ? 500 : 0;
    m_text.Text().Box().SetSize({m_UISize.cx + beyond, m_UISize.cy});
    UpdateField();
    ShowText();
    PlaceText();
    ComponentTransform->SetScale(m_Scale);
    ShowBackground();
    RDWndBase::LowDrawM();
}

void RDWndEdit::UpdateField()
{
    const bool takesText = TakesText();
    engine::ui::Text& label = m_text.Text();
    if (takesText == HasField()) {
        // As it should be.
    } else if (takesText) {
        if (!m_field) {
            m_field = ComponentTransform->Owner().Add<RJInputField>();
            m_field->onChange = [this](const std::string& text) { OnTextChange(text); };
            m_field->onBegin = [this] { SelectProposed(); };
            m_field->PreventKeyPress = [this](const engine::KeyEvent& event) {
                const int key = event.key;
                const bool isOfLines =
                    key == Key::Return || key == Key::KeypadEnter || key == Key::Up || key == Key::Down;
                return key == Key::Escape || (isOfLines && !m_IsMultipleLine);
            };
        }
        m_text.SetText({}); // it is the field's from now on
        m_field->SetEnabled(true);
        m_field->SetLabel(&label);
        m_TextUpdate = true;
    } else {
        m_field->SetEnabled(false);
        m_field->SetLabel(nullptr);
        label.SetString({});
        m_TextUpdate = true;
    }
    label.isPointerTarget = takesText;
    if (!takesText)
        return;
    m_field->characterLimit = std::max(GetCharacterLimit(), 0);
    // Else the signs between pasted digits would count, and push the last ones out.
    m_field->allowed = m_Number && !m_Currency ? engine::ui::Allowed::Digits : engine::ui::Allowed::Anything;
    m_field->isMultiline = m_IsMultipleLine;
    m_field->SetMasked(m_PassWord && !m_ShowPassWord);
}

void RDWndEdit::ShowText()
{
    engine::ui::Text& label = m_text.Text();
    engine::FontSize& measure = label.Measure();
    const Shown looks{m_UISize.cx, measure.Size(), m_PassWord && !m_ShowPassWord};
    const bool isNew = std::exchange(m_TextUpdate, false) || looks != m_shownFor;
    m_shownFor = looks;
    if (isNew)
        m_CurStringWidth = measure.Width(m_StringOnControl);
    m_DrawScrollTextUpdate = m_ScrollSpeed > 0 && m_CurStringWidth > m_UISize.cx;

    if (HasField()) {
        if (isNew) {
            m_field->SetString(m_StringOnControl);
            m_field->RefreshLabel(); // the looks may be new
        }
        if (m_TempSorPos >= 0) {
            m_field->MoveToCurSorPos(std::exchange(m_TempSorPos, -1));
            SelectProposed();
        }
    } else if (isNew) {
        std::string_view shown = m_StringOnControl;
        const std::string stars(looks.isMasked ? common::Utf16Length(shown) : 0, '*');
        if (looks.isMasked)
            shown = stars;
        // One line that is too long shows its end.
        if (m_LimiteStringSize && !m_IsMultipleLine && !m_DrawScrollTextUpdate)
            for (size_t next = 0; !shown.empty() && measure.Width(shown) > m_UISize.cx; next = 0) {
                common::NextCharacter(shown, next);
                shown.remove_prefix(next);
            }
        m_text.SetText(shown);
    }
    label.SetWraps(m_IsMultipleLine);
    const float lineHeight = float(measure.LineHeight());
    label.SetLineSpacing(m_IsMultipleLine && m_LimiteStringSize && lineHeight > 0 ? float(LineDistance()) / lineHeight
                                                                                  : 1);
}

// The engine aligns the text, unless the scripts want it computed.
void RDWndEdit::PlaceText()
{
    const bool inMiddle = FlagsMask(flg_dlgEdit_textInMid) && !m_IsMultipleLine;
    const bool inCentre = FlagsMask(flg_dlgEdit_textInCenter);
    RDPoint place;
    using engine::ui::Align;
    Align align = Align::UpperLeft;
    if (GuiTuning::EditDrawPosAs2D) {
        const int height = GetTextHeight();
        if (m_PassWord)
            place.y = FlagsMask(flg_dlgEdit_textInMid) ? (m_UISize.cy - height) / 2 + 12 : 0;
        else if (!m_IsMultipleLine)
            place.y = (m_UISize.cy - (m_FontSize > 0 ? m_FontSize : height)) / (inMiddle ? 2 : 1);
        place.x = inCentre ? (m_UISize.cx - m_CurStringWidth) / 2 : 0;
    } else if (inMiddle) {
        align = inCentre ? Align::MiddleCentre : Align::MiddleLeft;
    } else if (inCentre) {
        align = Align::UpperCentre;
    }

    if (m_DrawScrollTextUpdate) {
        const uint32_t now = TimerManager::Instance().g_curTime, speed = uint32_t(m_ScrollSpeed);
        if (m_DrawScrollFirstTick == 0)
            m_DrawScrollFirstTick = now - uint32_t(m_UISize.cx) * speed;
        const uint32_t way = uint32_t(m_CurStringWidth + m_UISize.cx);
        place.x = m_UISize.cx - int((now - m_DrawScrollFirstTick) / speed % way);
        align = inMiddle ? Align::MiddleLeft : Align::UpperLeft;
    } else {
        m_DrawScrollFirstTick = 0;
    }

    m_text.Text().SetAlign(align);
    m_text.Place(place.x, place.y);
}

void RDWndEdit::ShowBackground()
{
    if (m_background.Show(m_Texture, m_ImageID))
        m_background.UseSpriteSize();
    m_background.Place(float(m_EditImageOffset.x), float(m_EditImageOffset.y));
}
