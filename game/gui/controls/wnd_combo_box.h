// A text with a button beside it that opens a list of choices below, above all else. Raises combo_str_change when
// another one is chosen.
#pragma once

#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_list_box.h"

#include <string>

class RDWndDragListBox : public RDWndListBox {
public:
    RDWndDragListBox(std::string ID, RDWndBase* parent, int x, int y, int width, int height);
    UIWndProperty GetUIWndProperty() const override;
};

class RDWndComboBox : public RDWndBase {
public:
    // With flg_comboBox_isCanChangeText its text can be typed too. `length` is how high the list is.
    RDWndComboBox(std::string ID, RDWndBase* parent, int64_t image, int x, int y, int width, int height, int length,
                  uint32_t flags = 0);

    void AddString(std::string text, uint32_t id) { AddString(std::move(text), id, RDColor(0xffffffff)); }
    void AddString(std::string text, uint32_t id, const RDColor& colour);
    void Clear();
    void SetCurSelect(int index); // silently
    int GetCurSelect() const { return m_CurSelect; }
    uint32_t GetCurSelectID() const;
    void SetOnStringChange(EventHandler handler) { SetEventM(combo_str_change, std::move(handler)); }

    RDWndEdit* GetEditM() const { return m_ComboxEdit.Get(); }
    RDWndButton* GetButttonM() const { return m_button.Get(); }
    RDWndListBox* GetListBoxM() const { return m_DragDownBox.Get(); }

    void SetEditSizeM(int width, int height);
    int GetComboxWidth() const { return m_ComboxWidth; }
    int GetComboxHeight() const { return m_ComboxHeight; }
    void SetListLengthM(int length);
    int GetListLength() const { return m_ComboxListLength; }
    void SetScrollBarImage(int64_t up, int64_t thumb, int64_t down, int64_t back);
    void SetListFillImage(int64_t id, bool autoScale);

    void SetTextM(std::string text) override;
    const std::string& GetTextM() const override;
    void SetTextColorM(uint32_t argb) override;
    // Of the button. Its rows go.
    void SetImageID(int64_t id) override;
    int64_t GetImageID() const override { return m_ButtonImageID; }
    void SetTextOutlineSize(int size) override;
    void SetSizeM(int width, int height) override;
    bool OnWindowMoveM() override;
    bool DragWheelM(uint32_t flags, RDPoint point, int touchID) override;
    UIWndProperty GetUIWndProperty() const override;

protected:
    void OnDestroy() override;

private:
    void CreateControlM();
    void ShowList();
    void Choose();

    RefTo<RDWndEdit> m_ComboxEdit;
    RefTo<RDWndButton> m_button;
    RefTo<RDWndDragListBox> m_DragDownBox; // on the desktop
    int64_t m_ButtonImageID;
    int m_ComboxWidth, m_ComboxHeight, m_ComboxListLength;
    int m_CurSelect = 0;
    bool m_ShowList = true;       // the next release of the button opens it
    bool m_isOnlyMarking = false; // a row, without choosing it
};
