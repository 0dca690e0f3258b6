// GUI: what scripts do with windows of any kind, and what needs none.
#include "game/data/creature_tables.h"
#include "game/gui/controls/rd_dialog.h"
#include "game/gui/controls/wnd_dialog.h"
#include "game/gui/wnd_rest.h"
#include "game/index/resource_index.h"
#include "game/script/api/window_arguments.h"

#include "engine/core/random.h"

namespace {

// Answers the handle; 0, and no window, without a parent or an ID.
template <class Make>
int Create(const Root0& parent, std::string_view ID, Make make)
{
    if (ID.empty())
        return 0;
    const RDWndBase* window = make(std::string(ID), parent.window);
    return window->IsLiveM() ? window->GetGUIID() : 0;
}

int Handle(const RDWndBase* window)
{
    return window ? window->GetGUIID() : 0;
}

bool Pair(RDPoint point)
{
    return ReturnTable(point.x, point.y);
}

bool Children(Root0 window)
{
    window->MoveTempChildLstToChildLst();
    const std::vector<RDWndBase*>& children = window->GetChildLstM();
    if (children.empty())
        return false;
    LuaTable table = LuaTable::New(int(children.size()));
    for (size_t i = 0; i < children.size(); ++i)
        table.Set(int(i) + 1, LuaTable::Of(children[i]->UIType, children[i]->GetGUIID()));
    return Return(table);
}

// The function gets the window, the event's values and the parameter that came with it.
bool ListenWithFunction(Wnd<> window, int event, const LuaFunction& function, const LuaRef& param)
{
    window->RegScriptEvent(event, [function, param](int handle, int64_t lParam, int x, int y) {
        LuaState::CallFunction(function, handle, lParam, x, y, param);
    });
    return true;
}

bool Listen(Wnd<> window, int event, std::string function, std::string param)
{
    window->NewRegistScriptEvent(event, std::move(function), std::move(param));
    return true;
}

// Under an id that nobody else picks. 0 when there is nothing to call or no id left.
int AddTimerSomewhere(Wnd<> window, int elapse, const std::string& function, const std::string& param)
{
    constexpr int kFirst = 10000, kLast = 99998;
    if (function.empty())
        return 0;
    const int start = engine::Random::Int(kFirst, kLast);
    for (int i = 0; i <= kLast - kFirst; ++i) {
        const int id = kFirst + (start - kFirst + i) % (kLast - kFirst + 1);
        if (window->AddTimer(id, elapse, function, param))
            return id;
    }
    return 0;
}

// Each kind of dialog knows its person by something else.
void BindNpc(Wnd<> window, int npc)
{
    if (auto* const texts = dynamic_cast<RDWndDialog*>(window.window))
        texts->SetBindedNpcTemplateID(npc);
    else if (auto* const dialog = dynamic_cast<RDDialog*>(window.window))
        if (const NpcDB* const row = NpcDBMgr::Instance().Get(uint16_t(npc)))
            dialog->SetRelatedNpc(row->KeyName);
}

uint32_t Color(int a, int r, int g, int b)
{
    return uint32_t(a) << 24 | uint32_t(r) << 16 | uint32_t(g) << 8 | uint32_t(b);
}

void MakeDialog(Wnd<> window, int x, int y)
{
    window->SetPosM(x, y);
    window->SetMoveWithLBM();
    UIManager::The().PushPopUpDialogM(*window);
    if (RDWndBase* frame = window->FindChildM("GUI_2"))
        frame->SetCanRevMsg(false);
}

const GuiMembers s_tree = {
    Member("WndCreateWnd",
           [](Root0 parent, TextOrNil ID, int64_t image, int x, int y) {
               return Create(parent, ID, [&](std::string name, RDWndBase* above) {
                   return new RDWndDialog(std::move(name), above, image, x, y);
               });
           }),
    Member("WndCreateGUIItem",
           [](Root0 parent, TextOrNil ID, int64_t /*image*/, int x, int y, int order) {
               return Create(parent, ID, [&](std::string name, RDWndBase* above) {
                   auto* window = new RDWndBase(std::move(name), above);
                   window->SetPosM(x, y);
                   above->SetLocalZOrder(*window, order);
                   return window;
               });
           }),
    Member("WndFindWindow",
           [](Root0 start, TextOrNil path) { return Handle(UIManager::The().GetWindow(start.window, path)); }),
    Member("WndFindChildM", [](Wnd<> window, TextOrNil ID) { return ID.empty() ? 0 : Handle(window->FindChildM(ID)); }),
    Member("WndGetParentM", [](Wnd<> window) { return Handle(window->GetParentM()); }),
    Member("WndGetChildCount", [](Root0 window) { return int(window->GetChildLstM().size()); }),
    Member("WndGetChildWnd", Children),
    Member("WndGetUIType", [](Root0 window) { return Return(window->UIType); }),
    Gui<&RDWndBase::IsLiveM>("WndIsLive"),
    Gui<&RDWndBase::CloseM>("WndClose"),
    Member("WndAttachParent", [](Wnd<> window) { LuaManager::Instance().SetAttachParent(window->GetGUIID()); }),
    Member("WndMoveToParentTop", [](Wnd<> window) { UIManager::The().MoveCtrlToParentTop(*window); }),
    Member("WndMoveToParentBottom", [](Wnd<> window) { UIManager::The().MoveCtrlToParentBottom(*window); }),
    Gui<&RDWndBase::BringTopM>("WndBringTopM"),
    Member("SetLocalZOrder",
           [](Wnd<> window, int order) {
               if (RDWndBase* parent = window->GetParentM())
                   parent->SetLocalZOrder(*window, order);
           }),
    Gui<&RDWndBase::DescOrder>("WndDescOrder"),
    Gui<&RDWndBase::AscOrder>("WndAscOrder"),
};

const GuiMembers s_geometry = {
    GuiAndUi<&RDWndBase::SetPosM>("WndSetPosM"),
    Member("WndGetPosM", [](Wnd<> window) { return Pair(window->GetPosM()); }),
    GuiAndUi<&RDWndBase::SetSizeM>("WndSetSizeM"),
    Member("WndGetSizeM", [](Wnd<> window) { return ReturnTable(window->GetSizeM().cx, window->GetSizeM().cy); }),
    Member("WndGetScreenPos", [](Wnd<> window) { return Pair(window->GetPosInScreenM()); }),
    Gui<&RDWndBase::PtInWindowM>("WndPtInWindowM"),
    GuiAndUi<&RDWndBase::CalSize>("WndCalSize"),
    Member("WndInvalidate", [](Wnd<>) {}), // what changes is drawn by itself
    Gui<&RDWndBase::SetWndViewPortSize>("WndSetViewPortSize"),
    Member("WndSetPosByDeviceSize", [](Wnd<>, bool, bool) {}),
    Member("GetWndMousePos",
           [](int handle) {
               const RDWndBase* window = UIManager::The().GetWndHandle(handle);
               Pair(window ? UIManager::The().GetMousePos() - window->GetPosInScreenM() : RDPoint());
           }),
};

const GuiMembers s_properties = {
    GuiAndUi<&RDWndBase::SetMoveWithLBM>("WndSetMoveWithLBM"),
    Gui<&RDWndBase::GetMoveWithLBM>("WndGetMoveWithLBM"),
    Gui<&RDWndBase::SetMouseEnableIN>("WndSetMouseEnableIN"),
    Gui<&RDWndBase::GetMouseEnableIN>("WndGetMouseEnableIN"),
    GuiAndUi<&RDWndBase::SetIsESCClose>("WndSetIsESCClose"),
    Gui<&RDWndBase::GetIsESCClose>("WndGetIsESCClose"),
    GuiAndUi<&RDWndBase::SetCanRevMsg>("WndSetCanRevMsg"),
    Gui<&RDWndBase::IsCanRevMsg>("WndGetCanRevMsg"),
    GuiAndUi<&RDWndBase::SetEnableM>("WndSetEnableM"),
    GuiAndUi<&RDWndBase::GetEnableM>("WndGetEnableM"),
    GuiAndUi<&RDWndBase::SetVisibleM>("WndSetVisible"),
    Gui<&RDWndBase::GetVisibleM>("WndGetVisible"),
    GuiAndUi<&RDWndBase::SetIDM>("WndSetIDM"),
    Gui<&RDWndBase::GetIDM>("WndGetIDM"),
    GuiAndUi<&RDWndBase::SetWndParam>("WndSetParam"),
    GuiAndUi<&RDWndBase::GetWndParam>("WndGetParam"),
    Gui<&RDWndBase::SetWndIDParam>("WndSetIDParam"),
    Gui<&RDWndBase::GetWndIDParam>("WndGetIDParam"),
    Gui<&RDWndBase::SetImageID>("WndSetImageID"),
    Gui<&RDWndBase::GetImageID>("WndGetImageID"),
    GuiAndUi<&RDWndBase::AddWndProperty>("WndAddProperty"),
    GuiAndUi<&RDWndBase::DelWndProperty>("WndDelProperty"),
    GuiAndUi<&RDWndBase::GetWndProperty>("WndGetProperty"),
    Gui<&RDWndBase::SetFontSize>("WndSetFontSize"),
    Gui<&RDWndBase::SetTextOutlineSize>("WndSetTextOutlineSize"),
    GuiAndUi<&RDWndBase::SetTextM>("WndSetTextM"),
    Gui<&RDWndBase::GetTextM>("WndGetText"),
    GuiAndUi<&RDWndBase::SetTextColorM>("WndSetTextColorM"),
    Gui<&RDWndBase::GetTextColorM>("WndGetTextColorM"),
    Gui<&RDWndBase::SetTextOffset>("WndSetTextOffset"),
    Gui<&RDWndBase::SetTextArrangeType>("WndSetTextArrangeType"),
    Gui<&RDWndBase::SetUseTextGrow>("WndSetUseTextGrow"),
    Gui<&RDWndBase::GetUseTextGrow>("WndGetUseTextGrow"),
    GuiAndUi<&RDWndBase::SetMagicUI>("WndSetMagicUI"),
    Gui<&RDWndBase::GetMagicUIType>("WndGetMagicUI"),
    Member("WndSetMagicUIWithParam",
           [](Wnd<> window, int initScale, int finalScale, int scaleInterval, int initOpacity, int finalOpacity,
              int opacityInterval) {
               window->SetMagicUI(1);
               window->SetMagicUIWithParam(initScale, finalScale, scaleInterval, initOpacity, finalOpacity,
                                           opacityInterval);
           }),
    GuiAndUi<&RDWndBase::SetActiveM>("WndSetActiveM"),
    GuiAndUi<&RDWndBase::SetKeyFocusM>("WndSetKeyFocusM"),
    Member("WndSetFocusM", [](Wnd<>, const LuaRef&) {}).Optional(1),
    Gui<&RDWndBase::AddFlagsM>("WndAddFlags"),
    Gui<&RDWndBase::SetFlagsM>("WndSetFlags"),
    GuiAndUi<&RDWndBase::SetFlagsM>("WndSetFlagsM"),
    Member("WndGetFlags", [](Wnd<> window) { return window->GetFlagsM() & ~flg_wndBase_rests; }),
    Gui<&RDWndBase::FlagsMask>("WndFlagMask"),
    Gui<&RDWndBase::SetPenetratType>("WndSetPenetratType"),
    Gui<&RDWndBase::SetCascadeOpacity>("WndSetCascadeOpacity"),
    Gui<&RDWndBase::SetUserData>("WndSetUserData"),
    Gui<&RDWndBase::GetUserData>("WndGetUserData"),
    Member("WndSetCanDragItem",
           [](Wnd<> window, bool on) {
               on ? RDWndBase::RegDragHookWnd(window.window) : RDWndBase::UnRegDragHookWnd(window.window);
           }),
};

const GuiMembers s_events = {
    Member("WndRegistScriptEx", Listen),
    Member("WndRegistScript", [](Wnd<> window, int event,
                                 std::string function) { return Listen(window, event, std::move(function), ""); }),
    Member("WndRegScriptEvent", ListenWithFunction),
    Member("WndClearScript",
           [](Wnd<> window, int event) {
               window->NewClearScriptEvent(event);
               return true;
           }),
    Gui<&RDWndBase::GetRegistScriptEvet>("WndGetRegistScript"),
    Member("WndAddTimerEx",
           [](Wnd<> window, int id, int elapse, std::string function, std::string param) {
               window->AddTimer(id, elapse, std::move(function), std::move(param));
               return true;
           }),
    Member("WndAddTimer",
           [](Wnd<> window, int id, int elapse, std::string function) {
               window->AddTimer(id, elapse, std::move(function));
               return true;
           }),
    Member("WndAddTimerBriefEx", AddTimerSomewhere),
    Member("WndAddTimerBrief",
           [](Wnd<> window, int elapse, const std::string& function) {
               return AddTimerSomewhere(window, elapse, function, "");
           }),
    Member("WndDelTimer",
           [](Wnd<> window, int id) {
               window->DelTimer(id);
               return true;
           }),
    GuiAndUi<&RDWndBase::DelAllTimer>("WndDelAllTimer"),
    GuiAndUi<&RDWndBase::SetTipFunction>("WndSetTipFunction"),
    GuiAndUi<&RDWndBase::SetTipInfo>("WndSetTipInfo"),
    GuiAndUi<&RDWndBase::SetTipAutoRemove>("WndSetTipAutoRemove"),
    Gui<&RDWndBase::SetHint>("WndSetHint"),
    Gui<&RDWndBase::GetHintString>("WndGetHint"),
    Gui<&RDWndBase::SetHintWidth>("WndSetHintWidth"),
    Member("WndClick", [](Wnd<> window) { PressByScript(*window, mouse_lbUp, mouse_lbClick); }),
    Member("WndRClick", [](Wnd<> window) { PressByScript(*window, mouse_rbUp, mouse_rbClick); }),
    Member("WndDbClick", [](Wnd<> window) { PressByScript(*window, mouse_lbDbClick, mouse_lbDbClick); }),
    Member("WndRDbClick", [](Wnd<> window) { PressByScript(*window, mouse_rbDbClick, mouse_rbDbClick); }),
    Member("WndSetModalWnd",
           [](Wnd<> window, bool on) {
               on ? UIManager::The().PushPopUpDialogM(*window) : void(UIManager::The().PopPopUpDialogM(*window));
           }),
    Member("WndSetPopupMenu", [](Wnd<> window) { UIManager::The().SetPopupMenu(window.window, false); }),
    Member("WndSetMobilePopupMenu", [](Wnd<> window) { UIManager::The().SetMobilePopupMenu(window.window); }),
    Member("SetWndModel", MakeDialog),
};

const GuiMembers s_dialogs = {
    Gui<&RDWndDialog::Clear>("WndDlgClear"),
    Gui<&RDWndDialog::ScrollToTop>("WndDlgScrollToTop"),
    Gui<&RDWndDialog::ScrolltoBottom>("WndDlgScrollToBottom"),
    Gui<&RDWndDialog::SetScrollType>("WndSetScrollType"),
    Member("WndSetScrollPosition", [](Wnd<RDWndDialog> dialog, float offset,
                                      int seconds) { dialog->StartAutoScroll(offset, offset, float(seconds), true); }),
    Member("WndBindNpcToWnd", BindNpc),
    Member("WndScrollWndClear", [](const LuaRef&) {}),
    Member("WndCreateScrollWndEx", [](int, TextOrNil, int, int, int, int, bool) { return 0; }),
};

const GuiMembers s_free = {
    Member("MakeARGB", Color),
    Member("MakeColor", [](int r, int g, int b, int a) { return Color(a, r, g, b); }),
    Member("GetUISize",
           [](int64_t image) {
               const GUIAtlas* atlas = GUIAtlasDataPool::Instance().Get(image);
               return atlas && ReturnTable(atlas->Width, atlas->Height);
           }),
    Member("SetHighPriorityUIName", [](std::string name) { UIManager::The().m_HighPriorityUIName = std::move(name); }),
};

} // namespace
