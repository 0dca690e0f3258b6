// CL: the stick, for scripts.
#include "game/gui/hud.h"
#include "game/script/runtime/script_api.h"
#include "game/windows/main/rocker_wnd.h"

namespace {

template <auto Method, class... Args>
ScriptMember OfStick(const char* name, void (RockerWnd::*)(Args...))
{
    return Member(name, [](Args... args) {
        if (auto* const stick = Hud::Find<RockerWnd>("RockerWnd"))
            (stick->*Method)(args...);
    });
}
template <auto Method>
ScriptMember OfStick(const char* name)
{
    return OfStick<Method>(name, Method);
}

const ClMembers s_members = {
    OfStick<&RockerWnd::UpdateRockerWndRect>("UpdateRockerWndRect"),
    OfStick<&RockerWnd::UpdateRockerWndAlpha>("UpdateRockerWndAlpha"),
    OfStick<&RockerWnd::SetMoveRockerSize>("SetMoveRockerSize"),
    Member("SetRockerParam",
           [](int walk, int radius) {
               RockerWnd::WALK_DIS = walk;
               RockerWnd::ROCK_RADIUS = radius;
           }),
    Member("GetRockerWaklDis", [] { return RockerWnd::WALK_DIS; }),
    Member("GetRockerRadiusDis", [] { return RockerWnd::ROCK_RADIUS; }),
};

} // namespace
