// GUI: what moves in windows: animations of the windows themselves, pictures on their way, effects and flat figures.
#include "game/gui/action/action.h"
#include "game/gui/controls/wnd_image.h"
#include "game/gui/controls/wnd_ske_anim.h"
#include "game/script/api/window_arguments.h"
#include "game/skills/flower_windows.h"
#include "game/skills/wnd_magic.h"

#include <cmath>

namespace {

// The fault's text stands in LuaRet, an empty one for success.
bool AddAction(int handle, TextOrNil document)
{
    RDWndBase* const window = UIManager::The().GetWndHandle(handle);
    if (!window) {
        Return("Handle is not exist");
        return false;
    }
    const Expected<bool> added = ActionManager::Instance().addAction(document, *window);
    Return(added.Error());
    return added && added.Value();
}

// The pictures on it go along, each on its own place.
void AddTracePoint(Wnd<RDWndImage> image, int x, int y, int duration, bool fadeIn, int wait, int states)
{
    const auto add = [&](RDWndImage& one, RDPoint goal) {
        one.SetImageDrawType(RDWndImage::image_trace);
        one.AddTracePoint(float(goal.x), float(goal.y), duration, fadeIn, wait, states);
    };
    add(*image, {x, y});
    image->ForEachChild([&](RDWndBase& child) {
        if (auto* const part = dynamic_cast<RDWndImage*>(&child))
            add(*part, part->GetPosM());
    });
}

const GuiMembers s_motions = {
    Member("WndAddAction", AddAction),
    Member("ImageAddTracePoint", AddTracePoint),
};

// ---- Effects

int CreateMagic(Root0 parent, TextOrNil ID, uint32_t effect, int x, int y, int width, int height)
{
    if (!ID.data())
        return 0;
    return (new RDWndMagic(std::string(ID), parent.window, effect, x, y, width, height))->GetGUIID();
}

const GuiMembers s_effects = {
    Member("MagicCreate", CreateMagic),
    Member("MagicSetScale", [](Wnd<RDWndMagic> magic, int x, int y) { magic->SetScale(x / 1e4f, y / 1e4f); }),
    Member("MagicSetRotation", [](Wnd<RDWndMagic> magic, float x, float y,
                                  float z) { magic->SetRoatation(x, std::fmod(y + 180, 360.f), z); }),
    Gui<&RDWndMagic::SetSpeed>("MagicSetSpeedRatio"),
    Gui<&RDWndMagic::SetGray>("MagicSetGray"),
    Gui<&RDWndMagic::GetGray>("MagicGetGray"),
};

const UiMembers s_flowers = {
    Member("Lua_BeginFlower", [](uint32_t effect, TextOrNil settings) { return BeginFlower(effect, settings); }),
};

// ---- Flat figures

int CreateSkeAnim(Root0 parent, TextOrNil ID, TextOrNil data, TextOrNil atlas, float scale, int x, int y)
{
    if (!ID.data())
        return 0;
    return (new RDWndSkeAnim(std::string(ID), parent.window, x, y, std::string(data), std::string(atlas), scale))
        ->GetGUIID();
}

using Ske = Wnd<RDWndSkeAnim>;

const GuiMembers s_figures = {
    Member("SkeAnimCreate", CreateSkeAnim),
    Member("SkeAnimSetAnimation", [](Ske figure, int track, TextOrNil name,
                                     bool loop) { figure->SetAnimation(track, std::string(name), loop); }),
    Member("SkeAnimAddAnimation", [](Ske figure, int track, TextOrNil name, bool loop,
                                     int delay) { figure->AddAnimation(track, std::string(name), loop, delay); }),
    Member("SkeAnimSetMix", [](Ske figure, TextOrNil from, TextOrNil to,
                               int duration) { figure->SetMix(std::string(from), std::string(to), duration); }),
    Gui<&RDWndSkeAnim::SetTimeScale>("SkeAnimSetTimeScale"),
    Gui<&RDWndSkeAnim::GetTimeScale>("SkeAnimGetTimeScale"),
    Member("SkeAnimSetDebugSlotsEnabled", [](Ske figure, bool on) { figure->m_SlotsEnabled = on; }),
    Member("SkeAnimGetDebugSlotsEnabled", [](Ske figure) { return figure->m_SlotsEnabled; }),
    Member("SkeAnimSetDebugBonesEnabled", [](Ske figure, bool on) { figure->m_BonesEnabled = on; }),
    Member("SkeAnimGetDebugBonesEnabled", [](Ske figure) { return figure->m_BonesEnabled; }),
    Member("SkeAnimSetSkin",
           [](Ske figure, TextOrNil skin) {
               figure->SetSkin(std::string(skin));
               return false; // as scripts know it
           }),
    Member("SkeAnimSetEventCallBack",
           [](Ske figure, int kind, TextOrNil function) { figure->SetEventCallBack(kind, std::string(function)); }),
};

} // namespace
