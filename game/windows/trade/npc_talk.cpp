#include "game/windows/trade/npc_talk.h"

#include "common/text.h"
#include "game/base/now.h"
#include "game/data/creature_tables.h"
#include "game/framework/modules.h"
#include "game/gui/color_utility.h"
#include "game/gui/controls/gui_ctrl_factory.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_edit.h"
#include "game/gui/controls/wnd_scroll_bar.h"
#include "game/gui/gui_calls.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/gui/window_script.h"
#include "game/index/resource_index.h"
#include "game/lua/game_gui_data_bridge.h"
#include "game/lua/lua_gui_manager.h"
#include "game/lua/lua_manager.h"
#include "game/net/net_module.h"
#include "game/protocol/dialog_messages.h"
#include "game/session/game_status.h"

#include <algorithm>
#include <span>
#include <utility>

namespace {

constexpr const char* kChoice = "NPCTALK"; // marks the links that the dialog has made
constexpr float kScale = 1.6666f;          // from the sizes that the servers think in
constexpr std::string_view kLineEnd = "\\n", kForm = "<form ";
constexpr RDSize kHead{234, 224};

// Where something stands in the middle of a room that is so much larger.
int Middle(int room)
{
    return room < -1 ? 0 : room / 2;
}

int Scaled(int size)
{
    return int(float(size) * kScale);
}

std::string WithoutLineEnds(std::string text)
{
    for (size_t at; (at = text.find(kLineEnd)) != text.npos;)
        text.erase(at, kLineEnd.size());
    return text;
}

// Holds the controls of a form. Taps beside them belong to what is below.
class NpcContainer : public RDWndBase {
public:
    explicit NpcContainer(RDWndBase* parent) : RDWndBase("Container", parent, flg_wndBase_useBkBuffer) {}
    bool PtInWindowM(int x, int y) override
    {
        bool isHit = false;
        ForEachChild([&](RDWndBase& child) {
            const RDPoint place = child.GetPosM() + GetWndOffset();
            isHit |= child.IsCanRevMsg() && child.GetVisibleM() && child.PtInWindowM(x - place.x, y - place.y);
        });
        return isHit && y >= 0 && (GetSizeM().cy == 0 || y <= GetSizeM().cy);
    }
};

// Presses beside its links don't reach the dialog, which would be dragged.
class NpcRichEdit : public RDWndRichEdit {
public:
    using RDWndRichEdit::RDWndRichEdit;
    bool LButtonDownM(uint32_t flags, RDPoint point, int touchID) override
    {
        const bool isTaken = RDWndRichEdit::LButtonDownM(flags, point, touchID);
        return isTaken || (GetHeight() >= GetAllItemHeight() && GetSelectID() == 0);
    }
};

bool IsNewContent()
{
    static const bool isNew = LuaManager::Instance().GetLuaGlobal("MobileNpcTalkContentNew", false);
    return isNew;
}

const bool s_knowsNpcTalk = GUIFormManager::Know<NpcTalk>();
const bool s_fillsShow = NpcTalks::Show.Fill([](const NpcTalks::Talk& talk) {
    GUIFormManager::Instance().ShowClass<NpcTalk>();
    NpcTalk* const dialog = GUIFormManager::Instance().GetClass<NpcTalk>();
    if (dialog)
        dialog->SetTalkInfo(talk);
    return dialog != nullptr;
});

} // namespace

NpcTalk::NpcTalk(const std::string& ID)
    : RDWndBase(ID, UIManager::The().GetDeskTopM()), m_isClassic(GameStatus::Instance().m_ClassicalNPCTalk)
{
    if (LuaGUIManager::Instance().RDIsFileExist("NpcTalk.lay", false) && LoadLayOut("NpcTalk.lay")) {
        CalSize();
        SetMoveWithLBM();
        SetIsESCClose(true);
        AddFlagsM(flg_wndBase_autoTop);
    } else {
        OpenWindowScript(*this, m_isClassic ? "NpcTalk" : "NpcTalkMobile");
    }
    OnChildClick(m_isClassic ? "Close" : "TouchBg\\BkImg\\Close", [this] { CloseM(); });
    if (m_isClassic) {
        RDWndRichEdit* const text = MakeText("NpcTalkText", this, {}, {}, flg_wndBase_useBkBuffer);
        text->SetOffSet(Given(LineSpace, 4));
        if (RDWndBase* const margins = FindChildM("Margins"))
            margins->SetCanRevMsg(false);
        InitBkImages();
    } else if (auto* const text = Part<RDWndRichEdit>("TouchBg\\BkImg\\NpcTalkContent")) {
        if (IsNewContent())
            MakeText(text->GetIDM(), text->GetParentM(), text->GetPosM(), text->GetSizeM(), text->GetFlagsM());
        else
            m_pNPCRichEdit = text;
    }
    if (RDWndRichEdit* const text = m_pNPCRichEdit.Get())
        text->SetOnLButtonUp([this](EventDataD&) { OnTalkPressed(); });
    m_ClipContainer = LuaManager::Instance().GetLuaGlobal("NpcTalkClipContainer", false);
    m_AutoCalcHeadImgPos = LuaManager::Instance().GetLuaGlobal("NpcTalk_AutoCalcHeadImgPos", true);
    GuiCalls::Play2D("Sound/UI/mianbantanchu");
}

// A window of that name gives way to it.
RDWndRichEdit* NpcTalk::MakeText(const std::string& name, RDWndBase* parent, RDPoint place, RDSize size, uint32_t flags)
{
    RDWndRichEdit* const text = IsNewContent()
                                    ? new NpcRichEdit(name, parent, place.x, place.y, size.cx, size.cy, flags)
                                    : new RDWndRichEdit(name, parent, place.x, place.y, size.cx, size.cy, flags);
    text->SetEditEnable(false);
    m_pNPCRichEdit = text;
    return text;
}

// The place of the layout's window "Margins" is the room around the text; its data, how far things are apart.
int NpcTalk::Given(Number number, int usual) const
{
    const RDWndBase* const margins = FindChildM("Margins");
    const int64_t given = margins ? margins->GetUserData(number) : 0;
    return given > 0 ? int(given) : usual;
}

// ---- What is said

void NpcTalk::SetTalkInfo(const NpcTalks::Talk& talk)
{
    // The same once more, as when he comes nearer, doesn't take the answer from under his finger.
    const bool isForm = talk.text.starts_with(kForm);
    if (talk == std::exchange(m_Talk, talk) && !isForm && !m_IsDelayClose)
        return Relive();
    m_glance.BeginAtFinger(250); // which may have meant the answer before, or the person behind the talk
    std::string text = ParseNpcTalkString(talk.text);
    if (RDWndBase* const list = m_TaskListWnd.Get())
        list->CloseM();
    m_TaskListWnd = {};
    Relive();
    m_IsDelayClose = false;
    m_LastClickTick = 0;
    m_TaskListData.clear();
    m_NpcGUID = talk.npcGuid;
    if (!m_isClassic && !GetChildM("TouchBg\\BkImg\\NpcTalkContent"))
        m_pNPCRichEdit = {};
    ShowPerson();

    m_NpcScript = ParseNPCScript(text);
    m_IsChangeLine = !text.ends_with('\n') && !text.ends_with(kLineEnd);
    if (!m_isClassic)
        return UpdateRichEditInfo();
    if (RDWndBase* const back = m_pBackImage.Get())
        back->CloseM();
    m_pBackImage = {};
    m_box = talk.width > 0 && talk.height > 0 ? RDSize{Scaled(talk.width), Scaled(talk.height)} : RDSize();
    std::ranges::copy_if(talk.quests, std::back_inserter(m_TaskListData), [](const NpcTalks::Quest& quest) {
        return !quest.info.empty() && quest.state >= 1 && quest.state <= 3;
    });
    if (!m_TaskListData.empty()) {
        m_TaskListWnd = new RDWndDialog("ListTask", this, 0, 0, 0);
        m_TaskListWnd.Get()->AddFlagsM(flg_wndBase_useBkBuffer);
    }
    RectifyCtrlPos();
}

void NpcTalk::ShowPerson()
{
    const NpcDB* const row = m_NpcGUID ? NpcTalks::RowOf(m_NpcGUID) : nullptr;
    if (!row)
        return;
    if (!m_isClassic)
        return SetChildText("TouchBg\\BkImg\\NpcNameEdit", WithoutLineEnds(row->Name));
    ShowHead(*row);
    RDWndBase* const picture = row->NameImage ? FindChildM("NpcNameImage") : nullptr;
    if (picture)
        picture->SetImageID(row->NameImage);
    SetChildText("NpcName", picture ? "" : WithoutLineEnds(row->Name));
}

// The upper half of the person, with what he does below it.
void NpcTalk::ShowHead(const NpcDB& person)
{
    const bool isHalfBody = person.HalfBody == 0 || (person.HalfBody >= 5000 && person.HalfBody <= 9999);
    const uint32_t model = isHalfBody ? person.HalfBody : person.Model;
    if (model == 0)
        return;
    RDWndAvatar* head = m_pHeadImage.Get();
    if (!head) {
        head = new RDWndAvatar("HeadImage", this, 0, 0);
        m_pHeadImage = head;
        head->SetLayer(1);
        head->SetSizeM(kHead.cx, kHead.cy);
        head->SetHalfBody(true);
        head->SetCanRevMsg(false);
        if (const GUIAtlas* const plate = GUIAtlasDataPool::Instance().Get(uint32_t(m_BkNameBottomImg))) {
            new RDWndImage("HeadImageIcon", head, m_BkNameBottomImg, 25, kHead.cy - plate->Height);
            auto* const work = new RDWndEdit("HeadImageEdit", head, 0, kHead.cy - 30, plate->Width + 50, 30,
                                             flg_dlgEdit_textInMid | flg_dlgEdit_textInCenter);
            work->SetFontIDM("SIMLI18");
            work->SetTextColorM(RDColor(255, 240, 0, 255).Color());
        }
    }
    head->SetModel(uint16_t(model));
    head->SetChildText("HeadImageEdit", person.Subname.substr(0, person.Subname.find(kLineEnd)));
}

// A text may be a form of the server; what in it is none is said.
std::string NpcTalk::ParseNpcTalkString(const std::string& text)
{
    RDWndRichEdit* const edit = m_pNPCRichEdit.Get();
    if (RDWndBase* const before = m_pContainer.Get())
        before->CloseM();
    m_pContainer = {};
    if (edit)
        edit->CloseAllChildM();
    if (!text.starts_with(kForm))
        return text;
    auto* const container = new NpcContainer(this);
    m_pContainer = container;
    if (m_ClipContainer && edit) {
        const RDPoint screen = edit->GetPosInScreenM();
        m_containerHome = ChangeScreenToClientM(screen.x, screen.y);
        container->SetPosM(m_containerHome.x, m_containerHome.y);
        container->SetSizeM(edit->GetWidth(), edit->GetHeight());
    }
    GUICtrlFactory form;
    if (!form.ParseString(text))
        return {};
    const WndRef self = this; // the form's scripts may close it
    form.RunScript();
    form.CreateAllCtrls();
    if (!self || !m_pContainer)
        return {};
    if (!IsNewContent())
        container->ForEachChild(
            [](RDWndBase& child) { child.SetPosM(Scaled(child.GetPosM().x), Scaled(child.GetPosM().y)); });
    return form.GetUnknowText();
}

void NpcTalk::UpdateRichEditInfo()
{
    RDWndRichEdit* const text = m_pNPCRichEdit.Get();
    if (!text)
        return;
    text->Clear();
    for (size_t i = 0; i < m_NpcScript.size(); ++i) {
        const NPCScriptItem& item = m_NpcScript[i];
        if (!item.isFunction) {
            text->AppendString(item.Text);
            continue;
        }
        auto record = std::make_shared<RichEditScripData>();
        record->m_ID = kChoice;
        record->m_Index = int(i);
        const NPCButtonInfo& button = item.NpcButton;
        if (button.ButtonImageID != 0) {
            text->AddButtonItem(
                {item.Text, record, button.ButtonImageID, button.XOffset, button.YOffset, button.Width, button.Height});
        } else {
            record->m_DataMap = item.TextParam;
            text->AddLinkStrItem({.str = item.Text, .param = record, .color = text->GetLinkColor("Select")});
        }
    }
    if (m_IsChangeLine)
        text->ChangeLine(true);
}

// ---- What is chosen

void NpcTalk::OnTalkPressed()
{
    constexpr uint32_t kPause = 500;
    RDWndRichEdit* const text = m_pNPCRichEdit.Get();
    if (!text || Now() - m_LastClickTick < kPause || !m_glance.IsOver())
        return;
    m_LastClickTick = Now();
    const WndRef self = this;
    const RichEditRenderItem* const piece = text->GetSelectClickItem();
    const bool isChosen = piece && piece->GetCurSelect() && piece->GetParam() &&
                          (piece->GetType() == RICHEDIT_ITEMTYPE_TEXT || piece->GetType() == RICHEDIT_ITEMTYPE_BUTTON);
    if (isChosen && piece->GetParam()->m_ID == kChoice && size_t(piece->GetParam()->m_Index) < m_NpcScript.size())
        Choose(m_NpcScript[size_t(piece->GetParam()->m_Index)]);
    GuiCalls::Play2D("Sound/UI/cuowutishi");
    if (self && m_pNPCRichEdit)
        RDWndRichEdit::OnRichEditDown(*text, this);
}

void NpcTalk::Choose(const NPCScriptItem& item)
{
    // Windows that these open stand beside the talk.
    constexpr std::string_view kStays[] = {"ShowRepire#1", "ShowRepireEx#1", "SellItem#1", "OpenShop#1"};
    if (std::ranges::find(kStays, item.Function) == std::end(kStays) &&
        !(m_isClassic && item.Function == "InfoItemRefine"))
        CloseSoon();
    const std::string function(common::Utf8Prefix(item.Function, 255));
    if (m_NpcGUID == 0) {
        protocol::NpcTalkReqEx request;
        request.func = function;
        return Modules::Net()->Send(request), void();
    }
    protocol::NpcTalkReq request;
    request.npc_guid = m_NpcGUID;
    request.func = function;
    Modules::Net()->Send(request);
    if (const NpcDB* const row = NpcTalks::RowOf(m_NpcGUID))
        GameGUIDataBridge::Instance().OnGameLuaEvent(LUA_EVENT_CLICKNPCTALKITEM, row->KeyName, std::string(item.Text));
}

void NpcTalk::CloseSoon()
{
    m_IsDelayClose = true;
    m_DelayStartTick = Now();
}

void NpcTalk::UpDatedataM()
{
    constexpr uint32_t kDelay = 200;
    if ((m_IsDelayClose && Now() - m_DelayStartTick > kDelay) || (m_NpcGUID != 0 && !NpcTalks::CheckShowNPCWndForm()))
        return CloseM();
    if (m_ClipContainer)
        KeepFormInStep();
    RDWndBase::UpDatedataM();
}

// The form goes up and down with the text behind it.
void NpcTalk::KeepFormInStep()
{
    RDWndRichEdit* const text = m_pNPCRichEdit.Get();
    auto* const bar = Part<RDWndScrollBarV>("VScrollBar");
    const int seen = text ? text->GetHeight() : 0, all = text ? text->GetAllItemHeight() : 0;
    const bool scrolls = seen > 0 && seen < all;
    if (RDWndBase* const form = m_pContainer.Get())
        form->SetWndOffset(0, scrolls ? -text->GetTopPos() : 0);
    if (!bar)
        return;
    bar->SetEnableM(scrolls);
    bar->SetVisibleM(scrolls);
    if (scrolls)
        bar->SetCurPosNoEvent(text->GetTopPos() * 100 / (all - seen));
}

// ---- The classic style

void NpcTalk::InitBkImages()
{
    const auto take = [](const char* name, std::span<int64_t> images, std::initializer_list<int64_t> usual) {
        std::ranges::copy(usual, images.begin());
        const std::string text = LuaManager::Instance().GetLuaGlobal(name, std::string());
        const std::vector<std::string_view> parts = common::Split(text, ',');
        if (!text.empty() && parts.size() == images.size())
            std::ranges::transform(parts, images.begin(), [](std::string_view part) {
                return int64_t(common::WholeNumber<uint32_t>(part).value_or(0));
            });
    };
    std::array<int64_t, 2> withQuests{};
    std::array<int64_t, 1> alone{};
    take("NpcTalkBkAroundImg", m_BkAroundImg,
         {1903700034, 1903700035, 1903700036, 1903700037, 1903700039, 1903700038, 1903700040, 1903700041, 1903700042,
          1903700043});
    take("NpcTalkBKNoTaskImg", alone, {1903700033});
    take("NpcTalkBkTaskImg", withQuests, {1903700044, 1903700015});
    take("NpcTalkBkTaskStatusImg", std::span(m_BkTaskStatusImg).subspan(1), {1903700016, 1903700018, 1903700017});
    m_BKNoTaskImg = alone[0];
    m_BkTaskImg = withQuests[0];
    take("NpcTalkBkNameBottomImg", alone, {1903700020});
    m_BkNameBottomImg = alone[0];
}

void NpcTalk::RectifyCtrlPos()
{
    constexpr int kListHeight = 145;
    const int listHeight = m_TaskListWnd ? kListHeight : 0;
    const bool isBox = m_box.cx > 0;
    if (!m_pBackImage) {
        auto* const back = new RDWndImage("BackImage", this, 0, 0, 0);
        back->SetCanRevMsg(false);
        SetLocalZOrder(*back, isBox ? -1 : -2);
        m_pBackImage = back;
    }
    isBox ? LayOutBox(listHeight) : LayOutPicture(listHeight);
    UpdateRichEditInfo();
    UpdateTaskList();
}

// A frame around the size that the server has named.
void NpcTalk::LayOutBox(int listHeight)
{
    const bool hasHead = bool(m_pHeadImage);
    const int width = m_box.cx + (hasHead ? 333 : 0), height = m_box.cy + (listHeight ? listHeight + 33 : 0);
    SetSizeM(width, height);
    SetPosM(Middle(GetDeviceWidth() - width), Middle(GetDeviceHeight() - height - 90));
    RDWndImage& back = *m_pBackImage.Get();
    const auto& part = m_BkAroundImg;
    back.SetAroundImage(part[0], part[1], part[2], part[3], part[4], part[5], part[6], part[7], part[8], false);
    back.SetSizeM(width, height);
    if (listHeight) {
        auto* const line = new RDWndImage("BackImageSplit", &back, part[9], 8, m_box.cy);
        line->SetImageDrawType(RDWndImage::image_flat);
        line->SetSizeM(width - 16, 4);
        m_TaskListWnd.Get()->SetSizeM(width - 15, listHeight - 26);
        m_TaskListWnd.Get()->SetPosM(66, m_box.cy + 50);
    }
    PlaceHead(m_box.cy - (listHeight ? 0 : 60));
    if (const RDWndBase* const margins = FindChildM("Margins")) {
        const RDPoint room = margins->GetPosM();
        return PlaceText({hasHead ? 333 : room.x, room.y},
                         {m_box.cx - (hasHead ? room.x : 2 * room.x), m_box.cy - 2 * room.y});
    }
    PlaceText(hasHead ? RDPoint{333, 14} : RDPoint{15, 18},
              {m_box.cx - (hasHead ? 38 : 50), m_box.cy - (listHeight ? 21 : 33)});
}

// One picture for all texts.
void NpcTalk::LayOutPicture(int listHeight)
{
    const int width = 1029, height = listHeight ? 401 : 333;
    RDWndImage& back = *m_pBackImage.Get();
    back.SetImageID(listHeight ? m_BkTaskImg : m_BKNoTaskImg);
    back.SetFitSize(true);
    back.SetSizeM(width, height);
    SetSizeM(width, height);
    const bool isLong = m_TaskListData.size() >= 3;
    SetPosM(Middle(GetDeviceWidth() - width), Middle(GetDeviceHeight() - height) - (isLong ? 80 : 0));
    const bool hasHead = bool(m_pHeadImage);
    PlaceHead(listHeight ? 278 : height - 60);
    if (const RDWndBase* const content = FindChildM("Content"))
        PlaceText(content->GetPosM(), content->GetSizeM());
    else
        PlaceText({hasHead ? 326 : 20, listHeight ? 20 : 14},
                  {width - (hasHead ? 401 : 50), listHeight ? 291 : height - 25});
    if (listHeight) {
        m_TaskListWnd.Get()->SetSizeM(width - 15, listHeight);
        m_TaskListWnd.Get()->SetPosM(66, isLong ? 334 : int((124.995f - float(listHeight)) * 0.5f + 334.9866f));
    }
}

void NpcTalk::PlaceHead(int bottom)
{
    if (RDWndAvatar* const head = m_pHeadImage.Get(); head && m_AutoCalcHeadImgPos)
        head->SetPosM(0, bottom - kHead.cy);
}

// What of the head is above the frame belongs to it too.
bool NpcTalk::PtInWindowM(int x, int y)
{
    if (x >= GetSizeM().cx || y >= GetSizeM().cy)
        return false;
    if (!m_isClassic || (x > 0 && y > 0))
        return x >= 0 && y >= 0;
    RDWndAvatar* const head = m_pHeadImage.Get();
    return head && head->PtInWindowM(x - head->GetPosM().x, y - head->GetPosM().y);
}

void NpcTalk::PlaceText(RDPoint place, RDSize size)
{
    if (RDWndRichEdit* const text = m_pNPCRichEdit.Get()) {
        text->SetPosM(place.x, place.y);
        text->ReSetSize(size.cx, size.cy);
    }
    if (RDWndBase* const form = m_pContainer.Get()) {
        form->SetPosM(place.x, place.y);
        form->SetSizeM(size.cx, size.cy);
    }
}

void NpcTalk::UpdateTaskList()
{
    const int rowHeight = Given(QuestRow, 33);
    constexpr int64_t kButton = 1903700015;
    RDWndDialog* const list = m_TaskListWnd.Get();
    if (!list)
        return;
    list->CloseAllChildM();
    int row = 0;
    for (size_t i = 0; i < m_TaskListData.size(); ++i) {
        const NpcTalks::Quest& quest = m_TaskListData[i];
        const int64_t mark = m_BkTaskStatusImg[quest.state];
        if (mark == 0)
            continue;
        new RDWndImage("Image" + std::to_string(row), list, mark, 0, rowHeight * row);
        auto* const button =
            new RDWndButton("Btn" + std::to_string(row), list, kButton, 34, rowHeight * row, RD_INT_INF, RD_INT_INF);
        button->SetTextM(quest.info);
        button->SetOnPress([this, i](EventDataD&) { OpenQuest(i); });
        ++row;
    }
}

void NpcTalk::OpenQuest(size_t index)
{
    CloseSoon();
    if (index < m_TaskListData.size())
        NpcTalks::ShowQuest(m_TaskListData[index], m_NpcGUID);
}
