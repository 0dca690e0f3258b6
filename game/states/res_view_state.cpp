// The viewer of resources: one window, whose script lists pictures, models and sounds and shows them.
#include "game/framework/global_fsm.h"
#include "game/gui/controls/game_window.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/gui_form_manager.h"
#include "game/resources/load_screen.h"

#include "engine/core/world.h"

namespace {

class ResView : public GameWindow {
public:
    explicit ResView(const std::string& ID) : GameWindow(ID) { OpenWindowScript(*this, "ResView"); }
};
const bool s_knowsResView = GUIFormManager::Know<ResView>();

class ResViewState : public GlobalState {
public:
    GlobalAction ID() const override { return GlobalAction::ResView; }

protected:
    void OnEnter(GlobalAction) override
    {
        CDebug::Log("ResViewState OnEnter");
        if (engine::GameObject* const light = engine::World::The().Find("Directional light"))
            light->Destroy(); // models bring their own
        LoadScreen::Instance().Destory();
        GUIFormManager::Instance().ShowClass<ResView>();
    }
    void OnExit() override { GUIFormManager::Instance().CloseClass<ResView>(); }
};

GAME_CLASS(GlobalState, ResViewState)

} // namespace
