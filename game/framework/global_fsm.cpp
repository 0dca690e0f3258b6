#include "game/framework/global_fsm.h"

namespace {

struct Name {
    const char* text;
    GameState key;
    GlobalAction id;
};
#define NAME(x) {#x, GameState::x, GlobalAction::x}
constexpr Name kNames[] = {
    NAME(None),         NAME(Setup),      NAME(DownloadClient), NAME(ExitClient),      NAME(LoadConfig),
    NAME(SelectAgency), NAME(QuickLogin), NAME(SelectServer),   NAME(SelectLoginType), NAME(MobileLogin),
    NAME(SdkLogin),     NAME(Login),      NAME(SelectRole),     NAME(CreateRole),      NAME(InGame),
    NAME(ResView),      NAME(QueueRank),  NAME(OfflineMode)};
#undef NAME

} // namespace

std::string NameOf(GameState key)
{
    for (const Name& name : kNames)
        if (name.key == key)
            return name.text;
    return fmt::to_string(int(key));
}

std::string NameOf(GlobalAction id)
{
    for (const Name& name : kNames)
        if (name.id == id)
            return name.text;
    return fmt::to_string(int(id));
}

GlobalAction ActionOf(GameState key)
{
    for (const Name& name : kNames)
        if (name.key == key)
            return name.id;
    return GlobalAction::None;
}

void GlobalFSM::Initialization()
{
    for (const char* name : {"LoadConfigState", "SelectServerState", "LoginState", "QueueRankState", "SelectRoleState",
                             "CreateRoleState", "InGameState", "ResViewState", "OfflineModeState"})
        if (auto state = ClassTable<GlobalState>::Create(name))
            AddState(std::move(state));
}
