// A window that explains another one: the tip of an item, a skill, a button.
//
// A script builds its frame ("GUITipBase" unless another is named). What it says comes from a description
// (tip_layout.h) that stands fixed or that a script function returns; it is drawn into the frame's child "ClipWnd".
// Scripts know what the tip is about from the table TipParam.
#pragma once

#include "game/base/door.h"
#include "game/gui/item_gui_data.h"
#include "game/gui/texture_ptr.h"
#include "game/gui/tip_layout.h"
#include "game/gui/wnd_base.h"

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class GUITip : public RDWndBase {
public:
    explicit GUITip(std::string ID, std::string_view layoutName = {});
    // Of the item that a cell shows.
    GUITip(std::string ID, RDWndBase* parent, int x, int y, const ItemGUIData& item, std::string_view layoutName,
           const RDWndBase* itemCell);
    ~GUITip() override;

    WndRef m_Owner;

    // ---- What it is about, for the scripts

    void AddParam(std::string_view name, std::string value) { m_Param.insert_or_assign(std::string(name), value); }
    template <std::integral Number>
    void AddParam(std::string_view name, Number value)
    {
        AddParam(name, std::to_string(value));
    }
    void DelParam(std::string_view name);
    const std::string* GetParam(std::string_view name) const;

    // ---- What it says: a fixed text, or what a script function returns

    void SetStaticInfo(std::string text);
    void SetLayoutFunction(std::string function);
    void LayoutText();
    // Things that a script draws itself. Nothing for an empty text, picture 0 or a line without length.
    void AddLine(int x, int y, int length, uint32_t color);
    void AddText(std::string text, int x, int y, uint32_t color, std::string font);
    void AddImage(int64_t imageId, int x, int y, uint32_t color, int width, int height);

    int GetTipWidth() const { return m_layout.width; }
    int GetTipHeight() const { return m_layout.height; }
    void SetTipWidth(int width) { m_layout.width = width; }
    void SetTipHeight(int height) { m_layout.height = height; }
    RDPoint GetTipPos() const { return m_offset; } // everything in it is moved by that
    void SetTipPos(RDPoint offset) { Set(m_offset, offset); }
    void SetDrawGrow(bool on) { Set(m_DrawGrow, on); } // texts have an outline
    // With its background; none while it says nothing.
    RDSize GetTipSize() const;
    // Without buttons, and as high as all that it says: for a picture of it.
    void ShowCaptureContent();

    // ---- What its buttons do with the item. Set by the rooms of the windows that show it.

    enum Action { Use, Drop, UnEquip, WarehouseBack, AdvWarehouseBack, ActionCount };
    static inline std::array<Door<void(GUITip&)>, ActionCount> Actions{{
        Door<void(GUITip&)>{"using an item from its tip"},
        Door<void(GUITip&)>{"dropping an item from its tip"},
        Door<void(GUITip&)>{"taking off an item from its tip"},
        Door<void(GUITip&)>{"taking an item back from the warehouse from its tip"},
        Door<void(GUITip&)>{"taking an item back from the large warehouse from its tip"},
    }};

    // Says how large the content of the frame's scrolling part is. Set by the room of that control.
    static inline Door<void(RDWndBase& clip, std::function<RDSize()> size)> SetContentSize{"tips that scroll"};

protected:
    void OnDestroy() override;
    void DrawPostM() override;

private:
    void Init(std::string_view layoutName);
    void SetCurTip();
    void SetTipParam();
    template <class Value>
    void Set(Value& mine, const Value& value)
    {
        m_isStale |= !(mine == value);
        mine = value;
    }

    struct Part;
    void DrawList();
    bool Draw(const TipDraw& draw, Part& part, engine::ui::Box& parent);

    std::map<std::string, std::string, std::less<>> m_Param;
    std::string m_StaticInfo, m_LayoutFunction;
    TipLayout m_layout;
    RDPoint m_offset;
    bool m_DrawGrow = true, m_ScaleAndColor = false;
    bool m_isStale = true;
    WndRef m_clipWnd;
    std::vector<std::unique_ptr<Part>> m_parts; // one for each thing drawn
};
