#include "game/windows/trade/trade_dialog.h"

#include "common/text.h"
#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/data/quest_tables.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/gui_tip.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/gui/window_script.h"
#include "game/stores/prompts.h"

TradeDialog::TradeDialog(const std::string& ID, RDWndBase* parent, std::string_view look)
    : RDWndBase(ID, parent ? parent : UIManager::The().GetDeskTopM(), flg_wndBase_autoTop)
{
    OpenWindowLook(*this, look.empty() ? ID : look);
    CalSize();
    if (parent)
        return;
    SetActiveM(true); // above the window that it was opened from
    SetMoveWithLBM();
    SetIsESCClose(true);
    for (const char* const wayOut : {"Close", "CANCEL", "Cancel", "BtnCancel"})
        OnChildUp(wayOut, [this] { CloseM(); });
    if (RDWndBase* const frame = FindChildM("GUI_2"))
        frame->SetCanRevMsg(false);
}

uint64_t TradeDialog::NumberOf(std::string_view path) const
{
    return common::WholeNumber<uint64_t>(ChildText(path)).value_or(0);
}

void TradeDialog::SetUpNumber(std::string_view path, int longest, std::string text) const
{
    if (auto* const edit = Part<RDWndEdit>(path)) {
        edit->SetBNumber(true);
        edit->SetMaxCharNum(longest);
        edit->SetTextM(std::move(text));
        edit->SetActiveM(true);
    }
}

void TradeDialog::PutInMiddle()
{
    SetPosM((GetDeviceWidth() - GetSizeM().cx) / 2, (GetDeviceHeight() - GetSizeM().cy) / 2);
}

void TradeDialog::TellChanged()
{
    Prompts::Show(PromptKind::SystemMessage, "价格或数量刚刚变了，请再看一眼。");
}

void TradeDialog::Ask(const std::string& text, std::function<void()> ok) const
{
    const WndRef self = const_cast<TradeDialog*>(this);
    MessageBox::Ask(text,
                    [self, ok = std::move(ok)] {
                        if (const RDWndBase* const window = self.Get(); window && window->IsLiveM())
                            ok();
                    },
                    {});
}

std::string TradeDialog::Currency(int type)
{
    return type == 1 ? "元宝" : "金币";
}

void TradeDialog::Fill(ItemGUIDataCL& slot, const protocol::ITEM_INFO_64& item)
{
    const ItemDB* const row = ItemDBMgr::Instance().Get(item.id);
    slot.ItemID = item.id;
    slot.ItemGUID = item.guid;
    slot.ItemCount = item.amount;
    slot.ImageID = row ? row->Icon : 0;
    slot.Invalidate = true;
}

void TradeDialog::ShowItemIn(std::string_view panel, const ItemGUIData& item)
{
    RDWndBase* const place = GetChildM(panel);
    if (!place || !ItemDBMgr::Instance().Get(uint16_t(item.ItemID)))
        return;
    place->SetVisibleM(true);
    auto* const tip = new GUITip("GUITipBase0", place, 0, 0, item, "GUIStallTip", nullptr); // the last one closes
    tip->m_Owner = this;
    tip->SetTipHeight(place->GetSizeM().cy);
    tip->SetLayoutFunction("tipLayoutFunctionProp");
    tip->AddParam("ENTITY", int(item.ItemGUID > 0xfffffffe)); // a real thing, no template
    tip->LayoutText();
}
