// A box to tick with its label, and a group of them in which one is ticked.
#pragma once

#include "game/gui/image_part.h"
#include "game/gui/text_part.h"
#include "game/gui/wnd_base.h"
#include "game/gui/wnd_ref.h"

#include <vector>

// Raises check_change when it is clicked.
class RDWndCheck : public RDWndBase {
public:
    // The picture for "ticked" has the id behind `image`. The size follows from picture and label.
    RDWndCheck(std::string ID, RDWndBase* parent, int64_t image, std::string title, int x, int y, uint32_t flags = 0);

    void SetCheckM(bool check) { m_check = check; } // raises nothing
    bool GetCheckM() const { return m_check; }
    // Off, a click only raises the event.
    void SetAutoChange(bool on) { m_AutoChange = on; }
    bool GetAutoChange() const { return m_AutoChange; }

    void SetText(std::string text);
    // Words of a style that this client has no use for; the label is measured anew.
    void SetStyle(std::string_view group, std::string_view key);
    void SetImageScale(float x, float y);
    void SetCenterTextVertically(bool on) { m_CenterTextVertically = on; }
    void InitialDataM(std::string_view kind);
    void SetOnCheckChange(EventHandler handler);

    void SetImageID(int64_t id) override; // 0 is ignored
    UIWndProperty GetUIWndProperty() const override;
    void UpdataByProperty(const UIWndProperty& record) override;
    bool LButtonDownM(uint32_t, RDPoint, int) override { return false; }
    bool LButtonUpM(uint32_t flags, RDPoint point, int touchID) override;

protected:
    void OnCreate() override;
    void LowDrawM() override;

private:
    void UpdataImageData();
    void CalculateSize();
    void DrawLabel();

    TexturePtr m_Texture;
    ImagePart m_icon;
    TextPart m_label;
    int64_t m_iStatusImage[2] = {}; // not ticked, ticked; 0 is none
    int m_textStartPosX = 0;
    int m_textOffset = 5; // between picture and label
    float m_ImageScaleX = 1, m_ImageScaleY = 1;
    bool m_check = false;
    bool m_AutoChange = true;
    bool m_ImageUpdata = false; // the pictures are known
    bool m_CenterTextVertically = false;
};

// Raises select_change with the clicked box as sender.
class RDWndRadio : public RDWndBase {
public:
    RDWndRadio(std::string ID, RDWndBase* parent, int x, int y, int64_t image, uint32_t flags = 0);

    void AddItem(std::string ID, int x, int y, std::string text);
    void SetItemText(std::string_view ID, std::string text);
    RDWndCheck* GetItem(std::string_view ID) const; // the first of that name
    void DeleteItem(std::string_view ID);
    void DeleteAll();
    void SetItemEnable(std::string_view ID, bool enable);
    int GetItemNum() const { return int(Items().size()); }

    void SetSelect(std::string_view ID);
    void SetSelect(int index);
    int GetCurSelect() const; // -1 for none

    void SetStyle(int index, std::string_view group, std::string_view key);
    // Of the items that are added from now on.
    void SetImageID(int64_t id) override { m_iIamge = id; }

private:
    void SelectChange(EventDataD& data);
    // In the order of adding, without those that were closed.
    std::vector<RDWndCheck*> Items() const;

    int64_t m_iIamge;
    std::vector<WndRef> m_radioLst;
};
