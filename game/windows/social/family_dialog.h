// What the windows of families have in common: a look of their own name, which may leave out any control, and lists
// that come in pages.
#pragma once

#include "game/gui/controls/game_window.h"
#include "game/gui/controls/wnd_list_box.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/stores/family_data.h"

#include <functional>
#include <string>
#include <string_view>

class FamilyDialog : public GameWindow, protected FamilyView {
public:
    // On the desktop it has sounds, and can be moved and closed: "CloseBtn" and "CancelBtn" do that too.
    explicit FamilyDialog(const std::string& ID, RDWndBase* parent = nullptr, std::string_view look = {});

    void OnFamilyChanged(FamilyPart) override {}

protected:
    static FamilyDataMgr& Families() { return FamilyDataMgr::Instance(); }
    // A field that is only read, with its text in the middle.
    void MakeLabel(std::string_view path) const;
    // The longer text beside a scroll bar. They move together.
    void PairWithBar(std::string_view text, std::string_view bar) const;

    void OnDestroy() override;

private:
    const bool m_isOnDesktop;
};

// Which page of a list is shown: "PrevBtn", "NextBtn" and "PageEdit" with "2/5".
class FamilyPager {
public:
    FamilyPager(const FamilyDialog& window, uint32_t pageSize) : m_window(window), m_pageSize(pageSize) {}

    void Bind(std::function<void()> ask); // for the entries of the page
    void Reset();                         // until the list comes
    void Restart() { m_CurPageIdx = 0; }
    // The list has so many entries. Asks again when the page is behind its end.
    void Update(int entries);
    uint32_t Start() const { return m_CurPageIdx > 0 ? uint32_t(m_CurPageIdx - 1) * m_pageSize : 0; }
    uint32_t Size() const { return m_pageSize; }

private:
    void Turn(int step);

    const FamilyDialog& m_window;
    const uint32_t m_pageSize;
    std::function<void()> m_ask;
    int m_CurPageIdx = 0, m_TotalPage = 0; // from 1; 0 before the list has come
};

// A button for each row of a list: "AcceptBtn_0" and so on. They look like the one named "AcceptBtn".
class FamilyRowButtons {
public:
    static constexpr int kRows = 10, kDistance = 28;
    struct Look {
        RDPoint place;
        int64_t image;
    };
    // `usual` when the window has no such button.
    FamilyRowButtons(FamilyDialog& window, std::string name, Look usual, std::function<void(int row)> press);
    void ShowRow(int row, bool on, bool isEnabled = true) const;

private:
    std::string NameOf(int row) const { return m_name + "_" + std::to_string(row); }

    const FamilyDialog& m_window;
    const std::string m_name;
};
