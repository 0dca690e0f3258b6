#include "game/windows/social/sys_ann_animation_wnd.h"

#include "game/gui/action/actions.h"
#include "game/gui/controls/wnd_image.h"
#include "game/gui/controls/wnd_rich_edit.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/index/resource_index.h"
#include "game/lua/lua_manager.h"
#include "game/lua/script_api.h"

#include <fmt/format.h>

namespace {

const ClMembers s_members = {
    Member("AddSysAnnAnimation",
           [](const std::string& text, int param) {
               GUIFormManager& windows = GUIFormManager::Instance();
               windows.ShowClass<SysAnnAnimationWnd>();
               if (auto* host = windows.GetClass<SysAnnAnimationWnd>())
                   host->AddMsg(text, param);
           }),
};

// A text between two edges.
void BuildUsual(RDWndBase& popUp, const std::string& text)
{
    constexpr int64_t kEdge = 1853880000, kBackground = 1855700005;
    constexpr int kWidth = 400, kHeight = 30;
    const GUIAtlas* edge = GUIAtlasDataPool::Instance().Get(kEdge);
    const int edgeWidth = edge ? edge->Width : 522;
    auto* back = new RDWndImage("BG", &popUp, kBackground, -kWidth / 2, 0);
    back->SetFitSize(true);
    back->SetSizeM(kWidth, kHeight);
    back->SetImageAlpha(128);
    new RDWndImage("Top", &popUp, kEdge, -edgeWidth / 2, -2);
    new RDWndImage("Bot", &popUp, kEdge, -edgeWidth / 2, kHeight - 2);
    auto* words = new RDWndRichEdit("Text", &popUp, -edgeWidth / 2, 2, edgeWidth, kHeight);
    words->SetFlagsM(richEdit_flg_textInCenterAll);
    words->SetDefaultTextColor(0xffffffff);
    words->AppendString(text);
    popUp.ForEachChild([](RDWndBase& child) { child.SetCanRevMsg(false); });
}

} // namespace

SysAnnAnimationWnd::SysAnnAnimationWnd(const std::string& ID) : RDWndBase(ID, UIManager::The().GetDeskTopM()) {}

void SysAnnAnimationWnd::AddMsg(const std::string& text, int param)
{
    constexpr const char* kHook = "CreateSysAnnItem";
    static int64_t s_index = 0;
    std::vector<WndRef> earlier;
    ForEachChild([&](RDWndBase& popUp) { earlier.emplace_back(&popUp); });
    auto* popUp = new RDWndBase(fmt::format("CCBase{}", s_index++), this);
    const LuaTable options = LuaManager::FunctionExist(kHook)
                                 ? LuaManager::CallFunctionAndReturn<LuaTable>(kHook, popUp->GetGUIID(), text, param)
                                 : LuaTable();
    popUp->SetPosM(options.Get("centerX", GetDeviceWidth() / 2), options.Get("centerY", 144));
    popUp->SetUserData(popUp->GetPosM().y); // where it is to be
    if (!options.Get("custom", false))
        BuildUsual(*popUp, text);

    using namespace action;
    std::vector<ActionPtr> life;
    if (options.Get("animationType", 1) == 1)
        life = {ScaleTo::create(0.f, 1.5f, 1.5f), Ease::create(ScaleTo::create(0.3f, 1.f, 1.f), "EaseBackOut"),
                DelayTime::create(1.4f)};
    else
        life = {DelayTime::create(1.7f)};
    life.push_back(FadeOut::create(0.5f));
    life.push_back(RemoveSelf::create());
    popUp->runAction(Sequence::create(std::move(life)));
    for (const WndRef& ref : earlier)
        if (RDWndBase* other = ref.Get()) {
            const int y = int(other->GetUserData()) - options.Get("moveHeight", 36);
            other->SetUserData(y);
            other->runAction(MoveBy::create(0.15f, RDPoint{0, y - other->GetPosM().y}));
        }
}
