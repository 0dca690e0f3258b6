// CL: effects that scripts put into the world. An effect's number is 0 for none; speeds are thousandths, lives
// milliseconds. Scripts count the tiles' rows from the top.
#include "game/gui/action/action_documents.h"
#include "game/roles/role_manager.h"
#include "game/scene/game_scene_manager.h"
#include "game/script/api/guid_argument.h"
#include "game/script/api/window_arguments.h"
#include "game/skills/flower_windows.h"
#include "game/skills/magic_manager.h"

#include <lua.hpp>

namespace {

// Left out it is 0.
struct OrZero {
    int value = 0;
};

} // namespace

template <>
struct ScriptArgument<OrZero> {
    static OrZero Read(lua_State* L, int index)
    {
        return {lua_isnoneornil(L, index) ? 0 : ScriptArgument<int>::Read(L, index)};
    }
};

namespace {

MagicManager& Magices()
{
    return *Managers::Magic();
}

// None while the map isn't there.
std::optional<glm::vec3> PlaceOf(int x, int y)
{
    const ::Map& map = Managers::Scene()->Map;
    if (map.IsLoading())
        return std::nullopt;
    glm::vec3 place = map.TileToWorld(map.ToClient({x, y}));
    place.y = 0;
    return place;
}

int Play(Magic* magic, int speed, int life)
{
    if (!magic)
        return 0;
    magic->Speed = speed ? float(speed) / 1000 : 1;
    magic->LifeCycle = float(life) / 1000;
    return int(magic->MagicID);
}

int AddToPoint(int id, int x, int y, OrZero speed, OrZero life)
{
    const auto place = PlaceOf(x, y);
    Magic* const magic = place ? Magices().GetMagicByID(Magices().AddMagicToPoint(id, *place)) : nullptr;
    if (magic)
        magic->SetAutoHeight(true);
    return Play(magic, speed.value, life.value);
}

int AddToPointDir(int id, int x, int y, OrZero speed, OrZero life, OrZero angle)
{
    const auto place = PlaceOf(x, y);
    return Play(place ? Magices().GetMagicByID(Magices().AddMagicToPoint(id, *place, float(angle.value))) : nullptr,
                speed.value, life.value);
}

int AddToRole3D(int id, ScriptGuid role, int speed, int life)
{
    return Play(Magices().AddMagicToRole(id, Managers::Role()->FindRole(role)), speed, life);
}

int AddToRole(int id, ScriptGuid role, OrZero speed, OrZero life)
{
    const int number = AddToRole3D(id, role, speed.value, life.value);
    if (Magic* const magic = Magices().GetMagicByID(uint64_t(number)))
        magic->LookAtCamera = true;
    return number;
}

int AddFromPointAToB(int id, int ax, int ay, int bx, int by, int speed, int life, int moveSpeed)
{
    const auto from = PlaceOf(ax, ay), to = PlaceOf(bx, by);
    return from && to ? Play(Magices().AddMagicFromPointAToB(id, *from, *to, moveSpeed), speed, life) : 0;
}

void DelFromPoint(int id, int x, int y)
{
    if (const auto place = PlaceOf(x, y))
        Magices().DelMagicFromPoint(id, place->x, place->z);
}

const ClMembers s_magic = {
    Member("AddMagicToPoint", AddToPoint).Optional(2),
    Member("AddMagicToPointDir", AddToPointDir).Optional(3),
    Member("AddMagicToRole", AddToRole).Optional(2),
    Member("AddMagicToRole3D", AddToRole3D),
    Member("AddMagicFromPointAToB", AddFromPointAToB),
    Member("DelMagicFromPoint", DelFromPoint),
    Member("DelMagicFromRole", [](int id, ScriptGuid role) { Magices().DelMagicFromRole(id, role); }),
    Member("DelMagicByObjID", [](int number) { Magices().DestroyMagic(uint64_t(uint32_t(number))); }),
    Member("BeginFlower", [](int effect, TextOrNil settings) { return BeginFlower(uint32_t(effect), settings); }),
    Member("GetMagicTemplateHandleByID", [](int) { return 0; }),
    Member("GetMagicTemplateHandleByName", [](TextOrNil) { return 0; }),
    Member("GetMagicEntityHandleByObjID", [](int) { return 0; }),
    Nothing<int, int>("GetMagicTemplatePropByID"),
    Nothing<int, int>("GetMagicTemplatePropByHandle"),
    Nothing<int, int>("GetMagicEntityPropByObjID"),
    Nothing<int, int>("GetMagicEntityPropByHandle"),
    Nothing<int, int>("GetDelayMagicPropByObjID"),
};

// Nothing takes a handle of an effect, so its number serves.
const UiMembers s_window = {
    Member("Lua_GetMagicEntityHandleByObjID",
           [](int number) { return Magices().GetMagicByID(uint64_t(uint32_t(number))) && Return(number); }),
};

// ---- Animations of windows that several documents share

const ClMembers s_actions = {
    Member("AddGlobalAction",
           [](TextOrNil document) {
               const Expected<bool> added = action::Serialization::Instance().addGlobalAction(document);
               Return(added.Error());
               return added.HasValue();
           }),
};

} // namespace
