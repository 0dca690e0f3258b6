#include "game/gui/controls/wnd_combo_box.h"

#include "game/gui/control_factory.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/util/values/number_text.h"
#include "game/util/values/string_parse.h"
#include "game/util/values/utility.h"

#include <algorithm>

namespace {

// "text,id,colour;text,…"
void Fill(RDWndComboBox& box, const std::string& content)
{
    Utility::Texts rows;
    Utility::SplitStringBy(content, rows, ';');
    for (const std::string& row : rows) {
        Utility::Texts parts;
        Utility::SplitStringBy(row, parts, ',');
        if (parts.empty() || parts[0].empty())
            continue;
        for (size_t i = 1; i < parts.size(); ++i)
            Utility::Erase(parts[i], ' ');
        box.AddString(parts[0], parts.size() > 1 ? NumberOr(parts[1], uint32_t(0)) : 0,
                      parts.size() > 2 ? ColorUtility::GetColor(parts[2]) : ColorUtility::COLOR_WHITE);
    }
}

constexpr FormRow<RDWndComboBox> kComboBoxRows[] = {
    {"image", [](RDWndComboBox& b, FormValue v) { b.SetImageID(ConvertUtil::ToInt64(v)); }},
    {"content", [](RDWndComboBox& b, FormValue v) { Fill(b, v); }},
    {"fill_image", [](RDWndComboBox& b, FormValue v) { b.SetListFillImage(ConvertUtil::ToInt64(v), false); }},
    {"length", [](RDWndComboBox& b, FormValue v) { b.SetListLengthM(Utility::Atoi(v)); }},
    {"text", [](RDWndComboBox& b, FormValue v) { b.SetTextM(v); }},
    {"text_color", [](RDWndComboBox& b, FormValue v) { b.SetTextColorM(FormColor(v)); }},
};

} // namespace

GUI_CONTROL(ComboBox){
    .layout = ENUM_UITYPE_COMBOBOX,
    .fromLayout = [](const UIWndProperty& record, RDWndBase* parent) -> RDWndBase* {
        return new RDWndComboBox(record.UIID, parent, record.ImageID, record.PosX, record.PosY, record.SizeX,
                                 record.SizeY, int(record.Length), record.AlignType);
    },
    .form = CtrlComboBox,
    .fromForm = [](const std::string& ID, RDWndBase* parent, const FormValues&) -> RDWndBase* {
        return new RDWndComboBox(ID, parent, 0, 0, 0, 60, 20, 150);
    },
    .update = [](RDWndBase& window, const FormValues& values) { ApplyForm(window, values, kComboBoxRows); },
};

RDWndDragListBox::RDWndDragListBox(std::string ID, RDWndBase* parent, int x, int y, int width, int height)
    : RDWndListBox(std::move(ID), parent, x, y, width, height)
{
    UIType = ENUM_UITYPE_DRAGLIST;
}

UIWndProperty RDWndDragListBox::GetUIWndProperty() const
{
    UIWndProperty record = RDWndListBox::GetUIWndProperty();
    record.UIType = ENUM_UITYPE_DRAGLIST;
    return record;
}

// ---- The parts

RDWndComboBox::RDWndComboBox(std::string ID, RDWndBase* parent, int64_t image, int x, int y, int width, int height,
                             int length, uint32_t flags)
    : RDWndBase(std::move(ID), parent, flags), m_ButtonImageID(image), m_ComboxWidth(width), m_ComboxHeight(height),
      m_ComboxListLength(length)
{
    UIType = ENUM_UITYPE_COMBOBOX;
    SetPosM(x, y);
    CreateControlM();
    SetEditSizeM(width, height);
}

void RDWndComboBox::CreateControlM()
{
    for (RDWndBase* part : {m_ComboxEdit.WndRef::Get(), m_button.WndRef::Get(), m_DragDownBox.WndRef::Get()})
        if (part)
            part->SafeDelete();

    auto* edit = new RDWndEdit("comboBox_edit", this, 0, 0, m_ComboxWidth, m_ComboxHeight);
    const bool isTyped = FlagsMask(flg_comboBox_isCanChangeText);
    edit->SetTextColor(RDColor(0xffffffff));
    edit->SetCanEdit(isTyped);
    m_ComboxEdit = edit;

    auto* button = new RDWndButton("comboBox_button", this, m_ButtonImageID, 0, 0, 16, 16);
    m_button = button;
    for (RDWndBase* part : {isTyped ? nullptr : static_cast<RDWndBase*>(edit), static_cast<RDWndBase*>(button)})
        if (part) {
            part->SetOnLButtonDown([this](EventDataD&) {
                m_ShowList = !m_DragDownBox || UIManager::The().GetDragDownBox() != m_DragDownBox.Get();
            });
            part->SetOnLButtonUp([this](EventDataD&) { ShowList(); });
        }

    RDCanvas* desktop = UIManager::The().GetDeskTopM();
    auto* list = new RDWndDragListBox("DragDownBox" + std::to_string(GetGUIID()), desktop, 0, 0, m_ComboxWidth,
                                      m_ComboxListLength);
    list->SetBackColor(RDColor(20, 26, 36, 255));
    list->SetSlidable(true);
    list->SetAlwaysSelectChange(true); // the row may be chosen while its text isn't shown
    list->SetOnSelectChange([this](EventDataD&) { Choose(); });
    list->SetVisibleM(false);
    desktop->SetLocalZOrder(*list, 2);
    m_DragDownBox = list;
    SetTextOutlineSize(GetTextOutlineSize());
}

void RDWndComboBox::OnDestroy()
{
    if (RDWndListBox* list = m_DragDownBox.Get()) {
        if (UIManager::The().GetDragDownBox() == list)
            UIManager::The().SetDragDownBox(nullptr, false);
        list->CloseM();
    }
    RDWndBase::OnDestroy();
}

void RDWndComboBox::SetImageID(int64_t id)
{
    m_ButtonImageID = id;
    CreateControlM();
    SetEditSizeM(m_ComboxWidth, m_ComboxHeight);
}

void RDWndComboBox::SetSizeM(int width, int height)
{
    SetEditSizeM(width, height);
    SetListLengthM(m_ComboxListLength);
}

void RDWndComboBox::SetEditSizeM(int width, int height)
{
    m_ComboxWidth = width;
    m_ComboxHeight = height;
    RDWndBase::SetSizeM(width, height);
    RDWndButton* button = m_button.Get();
    RDWndEdit* edit = m_ComboxEdit.Get();
    if (!button || !edit)
        return;
    const RDSize size = button->GetSizeM();
    button->SetPosM(width - size.cx, (height - size.cy) / 2);
    edit->SetSizeM(width - size.cx, height);
    OnWindowMoveM();
}

void RDWndComboBox::SetListLengthM(int length)
{
    m_ComboxListLength = length;
    if (RDWndListBox* list = m_DragDownBox.Get())
        list->SetSizeM(m_ComboxWidth, length);
}

// Below the box, or above it where the screen ends.
bool RDWndComboBox::OnWindowMoveM()
{
    RDWndListBox* list = m_DragDownBox.Get();
    if (!list)
        return false;
    const RDPoint own = GetPosInScreenM();
    const int height = list->GetSizeM().cy;
    const bool isBelow = own.y + m_ComboxHeight + height <= GetDeviceHeight() || own.y < height;
    list->SetPosM(own.x, isBelow ? own.y + m_ComboxHeight : own.y - height);
    return false;
}

void RDWndComboBox::SetScrollBarImage(int64_t up, int64_t thumb, int64_t down, int64_t back)
{
    if (RDWndListBox* list = m_DragDownBox.Get())
        list->SetScrollBarImage(up, thumb, down, back);
}

void RDWndComboBox::SetListFillImage(int64_t id, bool autoScale)
{
    if (RDWndListBox* list = m_DragDownBox.Get())
        list->SetBackFillImageID(id, autoScale);
}

void RDWndComboBox::SetTextOutlineSize(int size)
{
    RDWndBase::SetTextOutlineSize(size);
    for (RDWndBase* part : {m_ComboxEdit.WndRef::Get(), m_button.WndRef::Get(), m_DragDownBox.WndRef::Get()})
        if (part && size >= 1)
            part->SetTextOutlineSize(size);
}

// ---- The text and its rows

void RDWndComboBox::SetTextM(std::string text)
{
    if (RDWndEdit* edit = m_ComboxEdit.Get())
        edit->SetTextM(std::move(text));
}

const std::string& RDWndComboBox::GetTextM() const
{
    const RDWndEdit* edit = m_ComboxEdit.Get();
    return edit ? edit->GetTextM() : RDWndBase::GetTextM();
}

void RDWndComboBox::SetTextColorM(uint32_t argb)
{
    if (RDWndEdit* edit = m_ComboxEdit.Get())
        edit->SetTextColor(RDColor(argb));
}

void RDWndComboBox::AddString(std::string text, uint32_t id, const RDColor& colour)
{
    if (RDWndListBox* list = m_DragDownBox.Get()) {
        list->ListAddString(std::move(text), colour);
        list->SetTextID(list->GetStrNum() - 1, id);
    }
}

void RDWndComboBox::Clear()
{
    SetTextM("");
    if (RDWndListBox* list = m_DragDownBox.Get())
        list->Clear();
}

void RDWndComboBox::SetCurSelect(int index)
{
    RDWndListBox* list = m_DragDownBox.Get();
    if (!list || index < 0 || index >= list->GetStrNum())
        return;
    m_CurSelect = index;
    m_isOnlyMarking = true;
    list->SetCurSel(index);
    m_isOnlyMarking = false;
    SetTextM(list->GetString(index));
    if (RDWndEdit* edit = m_ComboxEdit.Get())
        edit->SetPosToBegin();
}

uint32_t RDWndComboBox::GetCurSelectID() const
{
    const RDWndListBox* list = m_DragDownBox.Get();
    return list ? list->GetTextID(m_CurSelect) : 0;
}

// ---- Opening and choosing

void RDWndComboBox::ShowList()
{
    RDWndListBox* list = m_DragDownBox.Get();
    if (!GetEnableM() || !list)
        return;
    OnWindowMoveM();
    if (std::exchange(m_ShowList, !m_ShowList)) {
        list->SetVisibleM(true);
        UIManager::The().SetDragDownBox(list, false);
    }
}

void RDWndComboBox::Choose()
{
    RDWndListBox* list = m_DragDownBox.Get();
    if (!list || m_isOnlyMarking)
        return;
    UIManager::The().SetDragDownBox(nullptr, false);
    list->SetVisibleM(false);
    m_ShowList = true;
    const int row = list->GetCurSel().y;
    if (row < 0) {
        m_isOnlyMarking = true;
        list->SetCurSel(m_CurSelect);
        m_isOnlyMarking = false;
        return;
    }
    if (row == m_CurSelect && GetTextM() == list->GetString(row))
        return;
    SetCurSelect(row);
    RaiseEventM(combo_str_change);
}

bool RDWndComboBox::DragWheelM(uint32_t flags, RDPoint, int)
{
    RDWndListBox* list = m_DragDownBox.Get();
    if (!list || list->GetStrNum() == 0)
        return false;
    m_isOnlyMarking = true;
    list->SetCurSel(std::clamp(list->GetCurSel().y + (int32_t(flags) < 0 ? 1 : -1), 0, list->GetStrNum() - 1));
    m_isOnlyMarking = false;
    return false;
}

UIWndProperty RDWndComboBox::GetUIWndProperty() const
{
    UIWndProperty record = RDWndBase::GetUIWndProperty();
    record.UIType = ENUM_UITYPE_COMBOBOX;
    record.SizeX = m_UISize.cx;
    record.SizeY = m_UISize.cy;
    record.Title = GetTextM();
    if (const RDWndEdit* edit = m_ComboxEdit.Get())
        record.TextColor = edit->GetTextColor();
    record.Length = uint32_t(m_ComboxListLength);
    record.CurSelect = uint32_t(m_CurSelect);
    if (const RDWndListBox* list = m_DragDownBox.Get()) {
        const RDWndScrollBarV::Images images = list->GetScrollBarImageData();
        record.ImageListBack = list->GetBackFillImageID();
        record.ImageUp = images.up;
        record.ImageMid = images.thumb;
        record.ImageDown = images.down;
        record.ImageBack = images.back;
    }
    record.WndParam[0] = m_EventParam;
    return record;
}
