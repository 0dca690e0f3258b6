#include "game/windows/items/item_split_dlg.h"

#include "game/data/item_tables.h"
#include "game/data/language_texts.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/mouse_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/gui/window_script.h"
#include "game/protocol/item_messages.h"
#include "game/stores/game_item_data.h"
#include "game/stores/prompts.h"
#include "game/util/values/utility.h"

namespace {

constexpr const char* kName = "ItemSplitDlg";

void EndSplitting()
{
    MouseManager::Instance().SetMouseStatus(MOUSESTATUS_NORMAL);
}

} // namespace

void ItemSplitDlg::Open(ItemGUIDataCL& stack, bool isHeros)
{
    const protocol::ITEM_INFO_64* const item = GameItemData::Instance().GetItemInfoByID(stack.ItemGUID);
    const ItemDB* const row = item ? ItemDBMgr::Instance().Get(item->id) : nullptr;
    if (!row || stack.ItemLock)
        return;
    if (row->Stack < 2 || item->amount < 2) {
        EndSplitting();
        return MessageBox::Tell(MultiLanguageManager::Instance().GetText(82));
    }
    auto* const dialog = new ItemSplitDlg(kName, UIManager::The().GetDeskTopM());
    dialog->SetPosM(300, 300);
    dialog->m_pSplitItem = stack.ItemGUID;
    dialog->m_IsDummy = isHeros;
}

ItemSplitDlg::ItemSplitDlg(const std::string& ID, RDWndBase* parent) : RDWndBase(ID, parent)
{
    OpenWindowLook(*this, kName);
    CalSize();
    SetMoveWithLBM();
    SetIsESCClose(true);
    OnChildClick("OK", [this] { DOSplit(); });
    OnChildClick("Cancle", [this] { CloseM(); });
    OnChildClick("Close", [this] { CloseM(); });
    if (auto* const number = Part<RDWndEdit>("ItemNum")) {
        number->SetBNumber(true);
        number->SetActiveM(true);
    }
    if (RDWndBase* const frame = FindChildM("GUI_2"))
        frame->SetCanRevMsg(false);
    UIManager::The().PushPopUpDialogM(*this);
}

void ItemSplitDlg::OnDestroy()
{
    EndSplitting();
    RDWndBase::OnDestroy();
}

void ItemSplitDlg::DOSplit()
{
    const RDWndBase* const edit = FindChildM("ItemNum");
    const std::string text = edit ? edit->GetTextM() : "";
    const int64_t amount = Utility::Atoll(text);
    const protocol::ITEM_INFO_64* const stack = GameItemData::Instance().GetItemInfoByIDNoTemp(m_pSplitItem);
    ItemOwner* const owner = m_IsDummy ? ItemOwner::Hero : ItemOwner::Player;
    if (!text.empty() && stack && amount > 0 && amount < stack->amount) {
        protocol::ItemSplit split;
        split.item_guid = stack->guid;
        split.item_amount = protocol::u16(amount);
        split.dest_site = stack->site;
        if (owner)
            owner->SendPkg(split);
    } else if (!text.empty()) {
        Prompts::Show(1005);
    }
    CloseM();
}
