// A cell that shows what a slot holds: an item or a skill, its count, its quality, how long it still rests. A tap opens
// its tip.
//
// The slot is the window's or the store's own, or one that the cell keeps for itself. Whoever clears or fills a slot
// needs to tell nobody: the cell looks at it in each pass, and draws only what has changed.
#pragma once

#include "game/data/anim_info.h"
#include "game/gui/controls/wnd_dialog.h"
#include "game/gui/controls/wnd_image.h"
#include "game/gui/item_gui_data.h"
#include "game/gui/text_part.h"
#include "game/protocol/item_records.h"
#include "game/stores/item_records.h"

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct ItemDB;
struct QualityColorData;
struct QualityColorImageData;
class GUITip;
class GUITipPanel;

class RDWndItemCtrl : public RDWndImage {
public:
    RDWndItemCtrl(std::string ID, RDWndBase* parent, int64_t backImage, uint32_t textColor, int x, int y, int width,
                  int height, uint32_t flags = 0);

    // ---- What it shows

    void SetItemInfo(ItemGUIData* slot); // none empties the cell
    // For a cell that keeps its own slot: a copy of that one.
    void SetItemInfoData(const ItemGUIData& slot);
    void SetItemDataAutoManager(bool on);
    bool GetItemDataAutoManager() const { return m_own != nullptr; }
    void ClearItemInfo();
    // An item as a short JSON text; the store knows it for as long as the cell shows it.
    bool SetItemJson(std::string_view json);
    // Asks the server about an item of someone else, and answers false until it is there. Without an owner the
    // template is shown.
    bool SetItemInfoByID(uint64_t guid, uint64_t ownerGuid, int itemId);
    ItemGUIData* GetItemData() const { return m_item.Get(); }
    bool IsItemLock() const { return GetItemData() && GetItemData()->ItemLock; }
    bool HasItem() const { return GetItemData() && GetItemData()->HasData(); }

    void SetOnItemMoveIn(EventHandler handler) { SetEventM(Item_MoveIn, std::move(handler)); }
    void SetOnItemMoveOut(EventHandler handler) { SetEventM(Item_MoveOut, std::move(handler)); }

    // ---- How it looks

    struct Look {
        bool ShowItemCount = true, ShowQuality = true, ShowQualityArrow = true, ShowQualityBG = true;
        bool ShowLockImage = true, DrawSelectImage = true, EnableCD = true;
        bool BackImageIsAdapt = false; // stretched to the cell
        bool PackageItem = false;      // rests under another picture
        bool InStall = false;          // has its price for the player's stall
        bool IsDim = false;            // can't be used now
        int ItemType = 0;              // 1: of the window that sets up that stall
        int BigIconType = 0;           // other than 0: without highlight
        int IconImageType = 0;         // other than 0: the picture for tips
        RDSize IconSize{-1, -1};       // -1: stretched to the cell
        RDPoint RefineLevelPos{63, 3}; // right edge and top
        RDPoint FrontOffset;           // of the picture above all
        int64_t BackImage = 0, FrontImage = 0, EffectImage = 0, HighlightImage = 3030001000;
        int64_t PreparedImage = 3030002000; // above a skill that waits for its place
        float EffectScale = 1;
        float Zoom = 1;          // of all that it shows, about its middle
        uint32_t CountColor = 0; // in the treasure house; 0 is gold
        ItemNumberConfig Number;
        friend bool operator==(const Look&, const Look&) = default;
    };
    const Look& GetLook() const { return m_look; }
    // SetLook(&Look::BackImage, 1900100100)
    template <class Value>
    void SetLook(Value Look::* member, const std::type_identity_t<Value>& value)
    {
        m_isChanged |= !(m_look.*member == value);
        m_look.*member = value;
    }
    void SetSelect(bool on);
    bool GetSelect() const { return m_bSelect; }
    void SetPareparedState(bool on); // of a skill: it is being cast
    bool GetPareparedState() const { return m_PareparedState; }
    // The effect of its refine level, or the item's own.
    void UpdateRefineAnimate();

    // Pictures that all cells share; 0 is the usual arrow, and no mark. Scales are those of the picture.
    struct SharedImage {
        int64_t ImageID;
        int OffsetX, OffsetY;
        float ScaleX, ScaleY;
    };
    static inline SharedImage s_QualityArrow{0, 0, 0, 0, 0};
    static inline SharedImage s_ItemCtrlLock{1853790037, -3, 6, 0.6f, 0.6f}; // of bound items
    static inline std::map<int64_t, AnimIconScaleData> m_AnimIconScaleData;  // by the icon's id without its last four

    // ---- What it does

    bool m_EnableSelect = true;  // windows may select it
    bool m_RButtonUse = true;    // a right click uses the item
    bool m_LDBButtonUse = false; // windows use it on a double click
    bool m_ForceDisableTip = false, m_ShowTips = true, m_EnableCompareTips = true;
    bool m_bTipsShowInTop = false;
    bool m_RenderTip = false;                    // it opens in the next pass
    int64_t m_DefaultIconID = 0, m_TopImage = 0; // kept for owners and scripts
    RDPoint m_BigIconOffset;

    void DoRBtnUP();
    bool MoveItemToHeroPackage(); // the scripts take the item of a tap
    // Only then a second tap means something.
    bool IsDBClickUseItem() const { return !GetWndProperty("db_click_use_item").empty(); }

    // Opens the tip, and beside it those of what the player wears in the same place.
    void InitItemTip(GUITipPanel* capture = nullptr);
    virtual void InitSkillTip() {}
    void UpdateTips();                          // they say again what they are about
    void SetCapture();                          // lays the tip out for a picture of it
    std::optional<std::string> CaptureCamera(); // the picture, as PNG

    void RenderHintM() override;
    bool PtInWindowM(int x, int y) override { return GetEnableM() && RDWndImage::PtInWindowM(x, y); }
    bool LButtonDownM(uint32_t flags, RDPoint point, int touchID) override;
    bool LButtonUpM(uint32_t flags, RDPoint point, int touchID) override;
    bool ItemCtrlLButtonUpM(uint32_t, RDPoint, int) override { return false; } // a drag, no tap
    bool LButtonDbClickM(uint32_t, RDPoint, int) override { return m_WaitDBClick = false; }
    bool RButtonUpM(uint32_t flags, RDPoint point, int touchID) override;
    bool FocusInM(uint32_t flags, RDPoint point) override;
    bool FocusOutM(uint32_t flags, RDPoint point) override;
    bool OnActiveM(bool active) override;
    bool GetWaitDBClick() const override { return m_WaitDBClick; }
    void SetWaitDBClick(bool on) override { m_WaitDBClick = on; }

    UIWndProperty GetUIWndProperty() const override;
    void UpdataByProperty(const UIWndProperty& record) override;

protected:
    bool DrawM() override;
    void HighDrawM() override;
    void LowDrawM() override;
    void DrawPostM() override;
    void OnDestroy() override;

private:
    // Higher ones lie above.
    enum PartOrder {
        PartBack,
        PartLock,
        PartColorRect,
        PartColorBack,
        PartIcon,
        PartArrow,
        PartBind,
        PartHighLight,
        PartRefineLevel,
        PartCount,
        PartState,
        PartEffect,
        PartPrepareEffect,
        PartFront,
        PartCD,
        PartEnd
    };
    using Sprite = const engine::Sprite*; // none while it is loading

    void Bind(ItemGUIData* slot, bool wasEmpty);
    void ShowRow(ItemGUIData& slot);
    void Fill(const protocol::ITEM_INFO_64& item, const ItemDB& row);
    ItemGUIData& OwnSlot();
    void ForgetJson();
    void KeepJsonItem();
    void TellOfMoves();

    Sprite ShowImage(PartOrder part, int64_t id);
    void HideImage(PartOrder part);
    void PutInMiddle(PartOrder part, glm::vec2 scale, float degrees = 0);
    void ShowText(PartOrder part, std::string_view text, const RDColor& color, int x, int y);
    glm::vec2 Fit(Sprite sprite) const;

    bool HasNews(const ItemGUIData* slot) const;
    bool IsAsShown() const;
    void DrawParts(const ItemGUIData* slot);
    void HideContent();
    void DrawBack();
    const QualityColorImageData* DrawQuality(const ItemGUIData& slot, const ItemDB* row);
    void DrawQualityImage(PartOrder part, const QualityColorData* image);
    void DrawHighlight();
    void DrawIcon(const ItemGUIData& slot);
    void DrawStateText(const ItemGUIData& slot);
    void DrawCount(const ItemGUIData& slot);
    void DrawFront();
    void DrawRefineLevel(const ItemGUIData& slot, const ItemDB* row);
    void DrawBindMark(const ItemGUIData& slot, const ItemDB* row);
    void DrawTint(const ItemGUIData& slot);
    void DrawCoolDown(ItemGUIData& slot);
    glm::vec2 IconScale(int64_t id, Sprite sprite) const;

    bool CheckDelayTip() const;
    bool IsBagItem() const;
    std::vector<const ItemGUIData*> ThoseToCompare() const;

    bool m_rests = false; // nothing in it moves
    bool m_isChanged = true, m_waitsForPictures = false;
    SlotRef m_item;
    std::unique_ptr<ItemGUIData> m_own; // its own slot
    std::string m_JsonString;
    uint64_t m_JsonGUID = 0;     // of that item
    uint64_t m_JsonTempGUID = 0; // put into the store by this cell
    uint32_t m_LastSendItemReqTick = 0;
    bool m_hasAsked = false;

    // As it is drawn.
    Look m_look;
    ItemGUILook m_shown;
    uint32_t m_shownVersion = 0, m_shownTint = 0; // of the store, and the cell's own
    RDSize m_shownSize;
    bool m_ShowNum = false, m_MouseIn = false, m_bSelect = false, m_PareparedState = false, m_WaitDBClick = false;
    std::optional<RDColor> m_wear; // the icon pulses in it
    int m_ShineData = 0;
    bool m_AddShine = true;

    std::array<ImagePart, PartEnd> m_images;
    std::array<std::unique_ptr<TextPart>, PartEnd> m_texts;
    TexturePtr m_IconTexture, m_EffectTexture, m_ItemTexture; // what moves has one of its own

    RDPoint m_DownPosInScreen{RD_INT_INF, RD_INT_INF};
    uint32_t m_TipDelayTick = 0, m_LastLBtnUpTick = 0, m_LastDBClickTick = 0;
    WndRef m_CaptureTip;
};

// Holds the tips of items, above all else.
class GUITipPanel : public RDWndDialog {
public:
    GUITipPanel(std::string ID, RDWndBase* parent);
    void CloseM() override;
    bool YieldsAt(RDPoint screen) override;
    // The largest width and height of the tips that are shown.
    static RDSize SizeOfTips();
};
