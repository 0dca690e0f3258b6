// UI, and some of CL: the game itself, as far as it has no window: quests, the way into the world, pictures, magic,
// guides.
#include "game/gui/top_layer.h"
#include "game/index/resource_index.h"
#include "game/net/net_module.h"
#include "game/protocol/quest_messages.h"
#include "game/script/api/shared_members.h"
#include "game/session/game_status.h"

namespace {

bool AcceptFirstTask()
{
    constexpr uint16_t kFirstTask = 3006;
    if (NetModule* net = Modules::Net())
        net->Send(protocol::QuestAccept{.quest_id = kFirstTask});
    return true;
}

const UiMembers s_player = {
    Member("Lua_GetNetDelayTick", [] { return GameStatus::Instance().m_PlayerSelfID != 0 && Return(0); }),
    Member("Lua_AcceptFirstTask", AcceptFirstTask),
};

const SharedMembers s_signs = {
    // The sign of downloads has no text that could take the colour.
    Done<[](int x, int y, TextOrNil /*color*/) {
        TopLayer::m_DLMessageInfoX = x;
        TopLayer::m_DLMessageInfoY = y;
    }>("SetDownLoadMessageInfo"),
    {Member("SetDrawDLImage", [](bool) {}), Nothing<bool>("SetDrawDLImage")},
};

// ---- Pictures of the interface by their ids

template <class Give>
bool OfPicture(uint32_t id, Give give)
{
    const GUIAtlas* picture = GUIAtlasDataPool::Instance().Get(id);
    return picture && give(*picture);
}

const UiMembers s_pictures = {
    Member("Lua_IsTextureExists",
           [](uint32_t id) {
               const bool exists = UIManager::IsTextureExist(id);
               Return(exists);
               return exists;
           }),
    Member("Lua_GetTextureWidthHeight",
           [](uint32_t id) {
               return OfPicture(id, [](const GUIAtlas& picture) { return ReturnTable(picture.Width, picture.Height); });
           }),
    Member("Lua_GetTextureWidth",
           [](uint32_t id) { return OfPicture(id, [](const GUIAtlas& picture) { return Return(picture.Width); }); }),
    Member("Lua_GetTextureHeight",
           [](uint32_t id) { return OfPicture(id, [](const GUIAtlas& picture) { return Return(picture.Height); }); }),
};

// ---- Without effect

using T = TextOrNil;

const UiMembers s_nothing = {
    Nothing<int, int, int, int, int>("Lua_AddMagicToPoint"),
    Nothing<int, T, int, int>("Lua_AddMagicToRole"),
    Nothing<int, int, int>("Lua_DelMagicFromPoint"),
    Nothing<int, T>("Lua_DelMagicFromRole"),
    Nothing<int>("Lua_DelMagicByObjID"),
    Nothing<int>("Lua_GetMagicTemplateHandleByID"),
    Nothing<T>("Lua_GetMagicTemplateHandleByName"),
    Nothing<int, int>("Lua_GetMagicTemplatePropByID"),
    Nothing<int, int>("Lua_GetMagicTemplatePropByHandle"),
    Nothing<int, int>("Lua_GetMagicEntityPropByObjID"),
    Nothing<int, int>("Lua_GetMagicEntityPropByHandle"),
    Nothing<int, int>("Lua_GetDelayMagicPropByObjID"),
    Nothing<>("Lua_GetActiveMagicCount"),
    Nothing<>("Lua_GetDelayMagicCount"),
    Nothing<>("Lua_GetActiveMagicObjIDList"),
    Nothing<>("Lua_GetDelayMagicObjIDList"),
    Nothing<int, int>("Lua_SetGameEventFlag"),
    Nothing<int>("Lua_GetGameEventFlag"),
    Nothing<>("Lua_GuideGet"),
    Nothing<int>("Lua_GuideAdd"),
    Nothing<>("Lua_GuideClose"),
    Nothing<int>("Lua_GuideSetZOrder"),
    Nothing<>("Lua_GuideCloseAll"),
    Nothing<int>("Lua_GuideCloseById"),
    Nothing<T>("Lua_GuideGetWindow"),
    Nothing<>("Lua_GuideGetId"),
    Nothing<int, int>("Lua_GuideBindGrid"),
    Nothing<int, int>("Lua_GuideSetBindOffset"),
    Nothing<int, int, int, int>("Lua_SetSelctDrawColor"),
    Nothing<int>("Lua_RenderSwitch"),
};

} // namespace
