// Where players bind keys: a press in a key's cell binds what was pressed, Backspace frees it. Nothing holds before OK.
#pragma once

#include "game/gui/controls/game_window.h"
#include "game/settings/hot_key_setting.h"

#include <string>
#include <vector>

class HotKeySet : public GameWindow {
public:
    static constexpr int HOTKEYNUM_PERPAGE = 7; // rows of two

    explicit HotKeySet(RDWndBase* layer);

    bool MouseWheelM(uint32_t flags, RDPoint point, int touchID) override;
    bool TakesWheel() const override { return true; }

protected:
    void OnDestroy() override;

private:
    static constexpr int kCells = HOTKEYNUM_PERPAGE * 2;
    void PrepareCells();
    void UpdataHotKeyInfo();
    void OnKeyDown(RDWndBase& cell, int key);
    void OnHotKeyString(size_t record, const std::string& text);
    void Use(std::string_view notice);
    int LastTop() const;

    std::vector<HotKeySettingInfo> m_HotKeySettingInfoList, m_HotKeySettingInfoListBak; // the second as it holds now
    int m_HotKeyTopIdx = 0;
    int m_LastVirtualKey = 0; // a held key comes again and again
};
