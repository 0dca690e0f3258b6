#include "game/windows/settings/user_guide_page.h"

#include "game/data/language_texts.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/controls/wnd_scroll_bar.h"
#include "game/gui/controls/wnd_tree.h"
#include "game/settings/user_guide.h"

#include <fmt/format.h>

#include <cmath>

GameUserGuide::GameUserGuide(RDWndBase* layer) : GameWindow("GameUserGuide", layer)
{
    constexpr int kTitle = 519;
    Build();
    PrepareTree();
    PrepareText();
    if (auto* const title = Part<RDWndEdit>("ItemName")) {
        title->SetEnableM(false);
        title->AddFlagsM(flg_dlgEdit_textInCenter);
        title->SetTextM(LanguageText(kTitle));
    }
    UpdataUserGuideData();
    InitUserGuideData("基本操作");
}

void GameUserGuide::PrepareTree()
{
    // Scripts can only leave room for it.
    if (RDWndBase* const place = GetChildM("Tree"); place && !dynamic_cast<RDWndTree*>(place)) {
        const RDPoint corner = place->GetPosM();
        const RDSize size = place->GetSizeM();
        place->CloseM();
        new RDWndTree("Tree", corner.x, corner.y, size.cx, size.cy, this);
    }
    if (auto* const tree = Part<RDWndTree>("Tree")) {
        tree->SetOnClickItem([this](EventDataD&) { ShowTopic(); });
        tree->SetOnTopChange([this](EventDataD&) { FollowTree(); });
        tree->SetRootIsVisible(false);
        tree->SetLineHeight(int(tree->GetUserData())); // the layout's, for fingers
    }
    if (auto* const bar = Part<RDWndScrollBarV>("TreeScrollBar")) {
        bar->SetRangeM(0, 100);
        bar->SetStep(1);
        bar->SetOnScroll([this](EventDataD&) { FollowBar(); });
    }
}

void GameUserGuide::PrepareText()
{
    auto* const text = Part<RDWndRichEdit>("ItemDesc");
    if (!text)
        return;
    text->SetOnLButtonDown([this, text](EventDataD&) { RDWndRichEdit::OnRichEditDown(*text, this); });
    text->AddFlagsM(flg_wndBase_useBkBuffer);
    text->SetEditEnable(false);
    text->SetOnPosChange([text](EventDataD&) { SetRichEditScrollBarPos(text, nullptr); });
}

void GameUserGuide::UpdataUserGuideData()
{
    auto* const tree = Part<RDWndTree>("Tree");
    if (!tree)
        return;
    tree->GetRoot()->ClearChildM();
    const auto add = [](RDWndTreeItem& parent, const std::string& name, const std::string& text) {
        const auto item = std::make_shared<RDWndTreeItem>();
        item->SetID(name);
        item->SetTitle(name);
        item->SetUserData(text);
        parent.AddChild(item);
        return item;
    };
    for (const UserGuideGroup* group : UserGuideMgr::Instance().Data()) {
        const auto parent = add(*tree->GetRoot(), group->Name, "");
        for (const UserGuideItem& topic : group->ItemList)
            add(*parent, topic.Name, topic.Value);
    }
}

void GameUserGuide::InitUserGuideData(std::string_view name)
{
    if (auto* const title = Part<RDWndEdit>("ItemName"))
        title->SetCurString(std::string(name));
    auto* const text = Part<RDWndRichEdit>("ItemDesc");
    if (!text)
        return;
    text->Clear();
    for (const UserGuideGroup* group : UserGuideMgr::Instance().Data()) {
        if (group->Name != name)
            continue;
        for (const UserGuideItem& topic : group->ItemList)
            text->AppendString(fmt::format("    #COLORCOLOR_YELLOW#{}#COLOREND#\n{}\n \n", topic.Name, topic.Value));
        break;
    }
    SetRichEditScrollBarPos(text, nullptr);
}

void GameUserGuide::ShowTopic()
{
    const RDWndTreeItem* const topic = dynamic_cast<RDWndTree&>(*GetChildM("Tree")).GetCurSelectItem();
    if (!topic || topic->GetUserData().empty()) // a group
        return;
    if (auto* const title = Part<RDWndEdit>("ItemName"))
        title->SetCurString(topic->GetID());
    if (auto* const text = Part<RDWndRichEdit>("ItemDesc")) {
        text->Clear();
        text->AppendString(topic->GetUserData() + "\n");
        SetRichEditScrollBarPos(text, nullptr);
    }
}

// ---- The tree and the bar beside it

void GameUserGuide::FollowTree()
{
    auto* const tree = Part<RDWndTree>("Tree");
    auto* const bar = Part<RDWndScrollBarV>("TreeScrollBar");
    if (!tree || !bar)
        return;
    const int hidden = tree->GetTotalLineNum() - tree->GetMaxLineNum();
    if (hidden <= 0)
        tree->SetCurTopPos(0);
    bar->SetCurPosNoEvent(hidden > 0 ? std::min(tree->GetTopLineIdx() * 100 / hidden, 100) : 0);
}

void GameUserGuide::FollowBar()
{
    auto* const tree = Part<RDWndTree>("Tree");
    auto* const bar = Part<RDWndScrollBarV>("TreeScrollBar");
    if (!tree || !bar)
        return;
    const int hidden = tree->GetTotalLineNum() - tree->GetMaxLineNum();
    if (hidden <= 0)
        bar->SetCurPosNoEvent(0);
    const auto [low, high] = bar->GetRengeM();
    const int span = high - low < 1 ? 100 : high - low;
    tree->SetCurTopPos(hidden > 0 ? int(std::lround(double(bar->GetCurPos()) * hidden / span)) : 0);
}
