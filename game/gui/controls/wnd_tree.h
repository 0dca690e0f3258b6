// Items that open and close, one in each line, with lines of text below the open ones. A tap opens or closes what it
// meets and chooses it, a drag scrolls. Raises click_item, rbUp_item, and top_change when other lines are shown.
//
//     auto* help = new RDWndTree("Help", 20, 20, 300, 400, window);
//     help->SetRootIsVisible(false);
//     help->ReadFromString(R"(<t><item id="a" title="背包"/><item id="a1" parent="a" title="整理"/></t>)");
#pragma once

#include "game/gui/controls/list_item_view.h"
#include "game/gui/wnd_base.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

enum TreeStatus : int { tree_close, tree_open };

class RDWndTreeItem : public std::enable_shared_from_this<RDWndTreeItem> {
public:
    using Ptr = std::shared_ptr<RDWndTreeItem>;

    // ---- The tree. An item whose parent is gone has none.

    void AddChild(Ptr child);
    RDWndTreeItem* GetChild(int index) const;
    int GetChildNum() const { return int(m_childLst.size()); }
    RDWndTreeItem* GetParent() const { return m_parent.lock().get(); }
    RDWndTreeItem* FindItem(std::string_view ID); // depth first, itself included
    void DelItem(std::string_view ID);
    void ClearChildM();

    // ---- Values

    void SetID(std::string ID) { m_ID = std::move(ID); }
    const std::string& GetID() const { return m_ID; }
    void SetParentID(std::string ID) { m_parentID = std::move(ID); }
    const std::string& GetParentID() const { return GetParent() ? GetParent()->m_ID : m_parentID; }
    void SetType(std::string type) { m_type = std::move(type); }
    const std::string& GetType() const { return m_type; }
    // "#IMAGE1900100100#" shows that picture.
    void SetTitle(std::string title) { Set(m_Title, std::move(title)); }
    const std::string& GetTitle() const { return m_Title; }
    void SetTextColor(const RDColor& colour) { m_textColor = colour; }
    const RDColor& GetTextColor() const { return m_textColor; }
    void SetUserData(std::string data) { m_userData = std::move(data); }
    const std::string& GetUserData() const { return m_userData; }
    void SetOffset(int value) { m_offset = value; } // its owner's
    int GetOffset() const { return m_offset; }

    // Shown below it while it is open, wrapped to the tree's width.
    void AddContent(std::string text);
    void ClearContent();
    const std::vector<std::string>& GetContentLst() const { return m_contentLst; }

    // ---- State

    void SetStatus(int status) { Set(m_status, status); }
    int GetStatus() const { return m_status; }
    void SetAllStatus(int status); // of all below it too
    void OpenParentItem();
    void SetItemIsVisiable(bool on) { Set(m_IsVisiable, on); } // off, its line stays empty
    bool GetItemIsVisiable() const { return m_IsVisiable; }
    // Off, open items and those without children have no mark, and their titles begin further left.
    void SetItemIsShowReduceImage(bool on) { Set(m_bIsShowReduceImage, on); }
    void SetEnableChangeStatus(bool) { m_EnableChangeStatue = false; } // presses don't open or close it any more
    bool GetEnableChangeStatus() const { return m_EnableChangeStatue; }
    int GetShowLineNum() const { return m_showLineIdx; } // as of the last pass

private:
    friend class RDWndTree;
    template <class Value>
    void Set(Value& mine, Value value)
    {
        if (mine == value)
            return;
        mine = std::move(value);
        ++s_changes;
    }
    static inline uint32_t s_changes = 0; // of any tree

    std::string m_ID, m_parentID, m_type, m_Title, m_userData;
    std::vector<std::string> m_contentLst, m_lines; // as given, and wrapped
    int m_wrappedFor = -1;                          // the width
    std::weak_ptr<RDWndTreeItem> m_parent;
    std::vector<Ptr> m_childLst;
    RDColor m_textColor{0xffffffff}, m_SelectColor{255, 255, 0, 255};
    int m_status = tree_close;
    int m_offset = 0;
    int m_showLineIdx = 0;
    bool m_FillRect = false; // stays lit
    bool m_IsVisiable = true;
    bool m_bIsShowReduceImage = true;
    bool m_EnableChangeStatue = true;
};

class RDWndTree : public RDWndBase {
public:
    RDWndTree(std::string ID, int x, int y, int width, int height, RDWndBase* parent);

    // ---- Items. The root is there from the start, closed; its ID is "root".

    RDWndTreeItem* GetRoot() const { return m_pTreeRoot.get(); }
    void SetRoot(RDWndTreeItem::Ptr root);
    RDWndTreeItem* FindItem(std::string_view ID) const;
    void DelItem(std::string_view ID);
    bool FoldItem(std::string_view ID, int status);
    void ClearAll(); // but the root
    // Elements "item" with id, parent, title, content, type, data and reduce. What one leaves out is as in the one
    // before. Parents come before their children. False, with a log line, where it can't be read on.
    bool ReadFromString(std::string_view xml);
    static RDWndTreeItem::Ptr CreateTreeItem(std::string ID, std::string type, std::string parentID, std::string title,
                                             std::string content, bool reduce, std::string data);
    // One field from a line of text: "[id", "title=…", "type=…", "parent=…", "content=…".
    static void AddItemData(RDWndTreeItem* item, std::string_view line);
    void SetRootIsVisible(bool on);

    // ---- The chosen one

    void SetCurSelectItemByID(std::string_view ID); // opens what it lies in, and scrolls to it
    const std::string& GetCurSelectItemID() const;
    RDWndTreeItem* GetCurSelectItem() const { return m_SelectItem.lock().get(); }
    void SetOnClickItem(EventHandler handler) { SetEventM(click_item, std::move(handler)); }

    // ---- Lines and scrolling

    void SetLineHeight(int height);
    int GetLineHeight() const { return m_lineHeight; }
    int GetMaxLineNum() const { return m_maxLineNum; } // that it has room for
    int GetTotalLineNum() const { return m_totalLineNum; }
    int GetWidth() const { return m_maxWidth; }
    void SetCurTopPos(int line, bool raise = false);
    void SetTopLineIdx(int line);
    int GetTopLineIdx() const { return m_topLineIdx - m_MinLineIdx; }
    int GetScrollPos() const; // percent
    void SetScrollPos(int percent);
    void SetOnTopChange(EventHandler handler) { SetEventM(top_change, std::move(handler)); }

    bool LButtonDownM(uint32_t flags, RDPoint point, int touchID) override;
    bool LButtonUpM(uint32_t flags, RDPoint point, int touchID) override;
    bool LButtonClickM(uint32_t flags, RDPoint point, int touchID) override;
    bool RButtonUpM(uint32_t flags, RDPoint point, int touchID) override;
    bool MouseMoveM(uint32_t, RDPoint point) override;
    bool MouseWheelM(uint32_t flags, RDPoint point, int touchID) override;
    bool DragWheelM(uint32_t flags, RDPoint point, int touchID) override;
    bool TakesWheel() const override { return true; }

protected:
    void HighDrawM() override;
    void LowDrawM() override;
    void OnSizeChanged() override { m_isStale = true; }

private:
    // An item's title, or one line of its text.
    struct Line {
        RDWndTreeItem* item;
        int content; // -1 for the title
        int level;
    };
    void CountLines();
    void AddLines(RDWndTreeItem& item, int level);
    void Wrap(RDWndTreeItem& item) const;
    RDWndTreeItem* ItemAt(RDPoint point) const;
    void Choose(RDWndTreeItem* item, int event, RDPoint point);
    double LowestTop() const { return m_totalLineNum - m_UISize.cy * 0.5 / m_lineHeight; }
    bool SetTop(int top);
    void ScrollBy(int lines);
    void Paint();
    void DrawTitle(ListRowItem& view, const Line& line, int top);

    RDWndTreeItem::Ptr m_pTreeRoot;
    std::weak_ptr<RDWndTreeItem> m_SelectItem;
    std::vector<Line> m_lines; // all that are open
    uint32_t m_linesFor = ~0u; // those changes
    std::vector<std::unique_ptr<ListRowItem>> m_views;
    TexturePtr m_Texture;
    RDPoint m_curMousPos;
    int m_dragged = 0; // less than a line
    bool m_hasSlid = false;
    static constexpr int kUsualLine = 18;
    int Inset() const { return (m_lineHeight - kUsualLine) / 2; } // in higher lines all stands in the middle
    int m_lineHeight = kUsualLine;
    int m_maxLineNum, m_maxWidth, m_TreeCotentWidth;
    int m_topLineIdx = 0;
    int m_totalLineNum = 0;
    int m_MinLineIdx = 0; // 1 while the root is hidden: its line lies above the others
    bool m_RootIsVisible = true;
    bool m_UpdatePos = false; // scrolls to the chosen item
    bool m_isStale = true;
};
