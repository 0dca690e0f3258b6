#include "game/windows/social/family_window.h"

#include "game/data/language_texts.h"
#include "game/gui/controls/input_box.h"
#include "game/gui/controls/rich_text_filter.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_check.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/text_tools.h"
#include "game/lua/lua_manager.h"
#include "game/windows/social/chat_lines.h"
#include "game/windows/social/family_lists.h"
#include "game/windows/social/family_member_window.h"
#include "game/windows/social/family_titles.h"

#include <array>

namespace {

const bool s_knowsFamilyWnd = GUIFormManager::Know<FamilyWnd>();

struct PageRow {
    const char *ID, *button, *isWanted;
    FamilyDialog* (*make)(const std::string& ID, RDWndBase* frame);
};
template <class Page>
FamilyDialog* Make(const std::string& ID, RDWndBase* frame)
{
    return new Page(ID, frame);
}
constexpr std::array<PageRow, FamilyWnd::PageCount> kPages{{
    {"FamilyMain", "FamilyMainPage", "UseFamilyMain", Make<FamilyDialog>},
    {"FamilyRelation", "FamilyRelationPage", "UseFamilyRelation", Make<FamilyDialog>},
    {"FamilyMember", "FamilyMemberPage", "UseFamilyMemberWnd", Make<FamilyMemberWnd>},
    {"FamilyChat", "FamilyChatPage", "UseFamilyChatWnd", Make<FamilyChatWnd>},
}};

const RDColor kGold(210, 202, 102, 255);

bool IsOn(const char* setting)
{
    return LuaManager::Instance().GetLuaGlobal(setting, true);
}

// Each line ends with a break.
std::string_view LastLines(std::string_view text, int count)
{
    size_t begin = text.size();
    for (int breaks = 0; breaks <= count && begin > 0 && begin != text.npos; ++breaks)
        begin = text.rfind('\n', begin - 1);
    return begin == 0 || begin == text.npos ? text : text.substr(begin + 1);
}

// A control of one of the pages.
std::string In(int page, const char* control)
{
    return std::string(kPages[size_t(page)].ID) + "\\" + control;
}

} // namespace

FamilyWnd::FamilyWnd(const std::string& ID) : FamilyDialog(ID)
{
    BuildPages();
    for (int page = 0; page < PageCount; ++page)
        OnChildUp(kPages[size_t(page)].button, [this, page] { SelectPage(page); });
    if (auto* const name = Part<RDWndEdit>("NameEdit")) {
        name->AddFlagsM(flg_dlgEdit_textInCenter | flg_dlgEdit_textInMid);
        name->SetTextColor(kGold);
        name->SetFontIDM("SIMLI18");
        name->SetEnableM(false);
    }
    EnableChild("FamilyID", false);
    ShowChild("FamilyID", false);
    if (auto* const online = Part<RDWndCheck>("ShowOnlineCB")) {
        online->SetTextColorM(kGold.Color());
        online->SetAutoChange(true);
        online->SetOnCheckChange([this](EventDataD&) {
            if (FamilyMemberWnd* const members = m_ActivePageIdx == MemberPage ? GetMemberWnd() : nullptr)
                members->StartAgain();
        });
    }

    OnChildUp("ApplyListBtn", [] { GUIFormManager::Instance().ShowClass<FamilyApplierWnd>(); });
    OnChildUp(In(MainPage, "NoticeEditBtn"), [] { GUIFormManager::Instance().ShowClass<FamilyNoticeEditWnd>(); });
    OnChildUp(In(MainPage, "FamilyDismissBtn"), [] { Families().FamilyDismissReq(); });
    constexpr int kLongestName = 20, kAllyTitle = 207, kEnemyTitle = 206;
    OnChildUp(In(RelationPage, "AllyAddBtn"),
              [] { InputBox::Open(eInputBoxType_AllyAdd, kLongestName, LanguageText(kAllyTitle)); });
    OnChildUp(In(RelationPage, "EnemyAddBtn"),
              [] { InputBox::Open(eInputBoxType_EnemyAdd, kLongestName, LanguageText(kEnemyTitle)); });
    OnChildUp(In(RelationPage, "AllyDelBtn"), [this] { RemoveChosen("AllyLB"); });
    OnChildUp(In(RelationPage, "EnemyDelBtn"), [this] { RemoveChosen("EnemyLB"); });

    Families().InitFamilyData();
    SelectPage(MainPage);
    for (const FamilyPart part :
         {FamilyPart::BasicInfo, FamilyPart::Message, FamilyPart::Notice, FamilyPart::Relations})
        OnFamilyChanged(part);
}

void FamilyWnd::BuildPages()
{
    constexpr RDPoint kUsual{9, 65};
    constexpr int kLongestNotice = 900;
    for (const PageRow& row : kPages)
        if (IsOn(row.isWanted))
            row.make(row.ID, this);
    if (IsOn("UseFamilyPageDefalutPos"))
        for (const int page : {MainPage, MemberPage})
            if (RDWndBase* const found = Part(kPages[size_t(page)].ID))
                found->SetPosM(kUsual.x, kUsual.y);
    if (auto* const notice = Part<RDWndEdit>(In(MainPage, "NoticeRE"))) {
        notice->SetEnableM(false);
        notice->SetIsMultipleLine(true);
        notice->SetMaxCharNum(kLongestNotice);
    }
    for (const int page : {MainPage, RelationPage, MemberPage}) {
        PairWithBar(In(page, "InfoRE"), In(page, "InfoScroll"));
        EnableChild(In(page, "CreateTimeEdit"), false);
    }
}

FamilyWnd* FamilyWnd::Current()
{
    return GUIFormManager::Instance().GetClass<FamilyWnd>();
}

void FamilyWnd::OnDestroy()
{
    HideAllChildDlg();
    FamilyDialog::OnDestroy();
}

FamilyMemberWnd* FamilyWnd::GetMemberWnd() const
{
    return Part<FamilyMemberWnd>(kPages[MemberPage].ID);
}

bool FamilyWnd::ShowsOnlineOnly() const
{
    const auto* const online = Part<RDWndCheck>("ShowOnlineCB");
    return online && online->GetCheckM();
}

// ---- Pages

void FamilyWnd::SelectPage(int page)
{
    if (page < 0 || page >= PageCount)
        return;
    m_ActivePageIdx = page;
    for (int i = 0; i < PageCount; ++i)
        if (auto* const button = Part<RDWndButton>(kPages[size_t(i)].button))
            button->SetIsActivePageBtn(i == page);
    HideAllChildDlg();
    ShowChild(kPages[size_t(page)].ID, true);
    if (page != MemberPage)
        return;
    ShowChild("ShowOnlineCB", true);
    if (FamilyMemberWnd* const members = GetMemberWnd())
        members->Reflesh();
}

void FamilyWnd::HideAllChildDlg()
{
    for (const PageRow& row : kPages)
        ShowChild(row.ID, false);
    GUIFormManager& windows = GUIFormManager::Instance();
    windows.CloseClass<FamilyNoticeEditWnd>();
    windows.CloseClass<FamilyApplierWnd>();
    windows.CloseClass<FamilyTitleWnd>();
    for (const char* const ofMembers : {"ShowOnlineCB", "FamilyMemberInfoWnd", "ApplyListBtn"})
        ShowChild(ofMembers, false);
}

// ---- What it shows

void FamilyWnd::OnFamilyChanged(FamilyPart part)
{
    switch (part) {
    case FamilyPart::BasicInfo:
    case FamilyPart::Titles:
        return UpdateUI_BasicInfo();
    case FamilyPart::Message:
        return UpdateUI_FamilyInfo();
    case FamilyPart::Notice:
        return SetChildText(In(MainPage, "NoticeRE"), Families().GetNotice());
    case FamilyPart::Relations:
        return UpdateUI_Relations();
    default:
        return;
    }
}

void FamilyWnd::UpdateUI_BasicInfo()
{
    const FamilyBasicInfoD& family = Families().GetBasicInfo();
    SetChildText("NameEdit", family.name);
    SetChildText("FamilyID", std::to_string(family.family_guid));
    const std::string founded = family.create_time ? GetTimeStrWithFormat(family.create_time, "%Y-%m-%d") : "";
    for (const int page : {MainPage, RelationPage, MemberPage})
        SetChildText(In(page, "CreateTimeEdit"), founded);
    EnableChild(In(MainPage, "NoticeEditBtn"), Families().HasFamily() && family.self_title_id == FamilyDataMgr::Leader);
    for (const char* const button : {"AllyAddBtn", "AllyDelBtn", "EnemyAddBtn", "EnemyDelBtn"})
        EnableChild(In(RelationPage, button), Families().IsManager());
}

void FamilyWnd::UpdateUI_FamilyInfo()
{
    for (const int page : {MainPage, RelationPage, MemberPage})
        if (auto* const news = Part<RDWndRichEdit>(In(page, "InfoRE"))) {
            news->Clear();
            std::string lines(LastLines(Families().GetFamilyMessage(), news->GetMaxLineNum()));
            FilterPlayerText(lines, {.colours = true, .lines = true}); // whoever left wrote his farewell
            news->AppendString(lines);
            SetRichEditScrollBarPos(news, nullptr, true);
        }
}

void FamilyWnd::UpdateUI_Relations()
{
    const auto fill = [this](const char* list, const FamilyRelations& families) {
        auto* const rows = Part<RDWndListBox>(In(RelationPage, list));
        if (!rows)
            return;
        rows->FillAnew([&] {
            for (const auto& [name, guid] : families)
                rows->ListAddString(name);
        });
    };
    fill("AllyLB", Families().GetAllys());
    fill("EnemyLB", Families().GetEnemies());
}

void FamilyWnd::RemoveChosen(const char* list)
{
    const auto* const rows = Part<RDWndListBox>(In(RelationPage, list));
    const std::string family = rows ? rows->GetString(rows->GetCurSel().y) : "";
    if (!family.empty())
        Families().FamilyDeleteAllyEnemyReq(family);
}

// ---- FamilyChatWnd

FamilyChatWnd::FamilyChatWnd(const std::string& ID, RDWndBase* parent)
    : FamilyDialog(ID, parent), ChatView(ChatView::Family)
{
    ChatDataMgr& chat = ChatDataMgr::Instance();
    PairWithBar("ChatContentRE", "ChatVScrBar");
    if (auto* const content = Part<RDWndRichEdit>("ChatContentRE")) {
        PrepareChatBox(*content);
        content->SetMaxLineNum(chat.GetMaxRecordLimit());
    }
    if (LuaManager::Instance().GetLuaGlobal("LoadFamilyChatContent", false))
        for (const ChatRecordPtr& record : chat.GetChatLogRecords(E_CHAT_GUILD))
            AddContent(record, false);
}

bool FamilyChatWnd::AddContent(const ChatRecordPtr& record, bool)
{
    auto* const content = Part<RDWndRichEdit>("ChatContentRE");
    if (!content || record->channel != E_CHAT_GUILD || record->type == ECHATTYPE_SYSTEM)
        return true;
    const RDColor before = content->GetCurColor();
    const bool isSaid = !record->name.empty();
    content->SetCurColor(isSaid ? RDColor(0, 255, 0, 255) : RDColor(255, 255, 0, 255));
    if (isSaid)
        content->AppendString("[" + record->name + "]");
    WriteChatText(*content, record->text, true);
    content->ChangeLine(false);
    content->SetCurColor(before);
    SetRichEditScrollBarPos(content, nullptr, true);
    return true;
}
