// Items and their slots as scripts read and change them.
#include "game/stores/testing/items_fixture.h"

#include "game/lua/lua_module.h"
#include "game/script/testing/script_result.h"

#include <gmock/gmock.h>

using namespace protocol;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Engine {
    Engine()
    {
        LuaModule::InitializationScriptEngine();
        LuaManager::Instance().Init();
    }
    ~Engine() { LuaState::Close(); }
};

class ItemCalls : private Engine, public ItemsFixture {
protected:
    ItemCalls()
    {
        Store().AddItem(Item(100001, 1, 22));
        Store().AddItem(Item(100002, 2, 24, 12));
        Store().AddItem(Item(100003, 5, site_mount));
        Store().UpdataItemToUI();
        player.sent.clear();
    }
};

TEST_F(ItemCalls, TellWhatThingsAre)
{
    CheckScripts({
        {"h = CL:GetItemEntityHandleByGUID('100002') return h > 0, CL:GetItemEntityHandleByGUID(' +100002 ') == h",
         "true true"},
        {"CL:GetItemEntityPropByHandle(h, 153), LuaRet", "true 12"},
        {"CL:GetItemEntityPropByHandle(h, 148), LuaRet, type(LuaRet)", "true 100002 string"},
        {"CL:GetItemEntityPropByHandle(h, 2), LuaRet", "true potion"},
        {"CL:GetItemEntityPropByHandle(h, 160), CL:GetItemEntityPropByHandle(h, -1), LuaRet", "false false nil"},
        {"CL:GetItemPropsByGuid('100002,,5,100001', '153,148') return LuaRet[1][153], LuaRet[2], LuaRet[3][148]",
         "12 nil 100001"},
        {"CL:GetItemPropsByGuid('100002', 'x')", "error"},
        {"CL:GetItemPropsByGuid(nil, '153'), CL:GetItemPropsByGuid('5', '153')", "false false"},
        {"t = CL:GetItemTemplateHandleByID(2) return t > 0, t == CL:GetItemTemplateHandleByKeyName('potion'), "
         "t == CL:GetItemTemplateHandleByGUID('100002'), CL:GetItemTemplateHandleByID(99)",
         "true true true 0"},
        {"CL:GetItemTemplatePropByHandle(t, 35), LuaRet", "true 20"},
        {"UI:Lua_GetItemTemplatePropByID(2, 9999), LuaRet == t", "false true"}, // the first step's handle
        {"CL:PackageFindItemPosByGUID('100002'), LuaRet", "true 24"},
        {"CL:PackageFindItemPosByGUID('100003'), LuaRet", "false nil"},
        {"CL:PackageGetGUIDByPos(2), CL:PackageGetGUIDByPos(3) == ''", "100002 true"},
        {"CL:GetPlayerSelfEquipGUID(16), CL:GetPlayerSelfEquipGUID(1) == '', CL:GetPlayerSelfEquipGUID(9999) == ''",
         "100003 true true"},
        {"CL:GetPackageItemGUIDList(), LuaRet", "true {100001 100002}"},
        {"CL:PlayerGetPakageFreeSiteIdx()", "1"},
    });
}

// A handle ends with its thing, and never comes to mean another one.
TEST_F(ItemCalls, KeepNoStaleHandles)
{
    CheckScripts({{"item = CL:GetItemEntityHandleByGUID('100002') row = CL:GetItemTemplateHandleByID(2) "
                   "slot = CL:GetEquimentItemDataPart(16) CL:SetMouseGUIItemData(slot) "
                   "return CL:GetItemGUIDataPropByType(slot, 0), LuaRet",
                   "true 100003"},
                  {"CL:GetItemEntityPropByHandle(row, 153)", "error"},
                  {"CL:GetItemTemplatePropByHandle(item, 0)", "error"}});
    Store().OnReciveDelItem(100002);
    Store().AddItem(Item(100009, 1, 24));
    ItemDBMgr::Instance().Clear();
    CheckScripts({
        {"CL:GetItemEntityPropByHandle(item, 153), LuaRet, CL:GetItemEntityHandleByGUID('100002')", "false nil 0"},
        {"CL:GetItemEntityCustomVarInt(item, 'k'), CL:GetItemEntityCustomVarStr(item, 'k') == ''", "0 true"},
        {"CL:GetItemTemplatePropByHandle(row, 0)", "false"},
        {"CL:GetItemGUIDataPropByType(123456789, 0), CL:SetItemGUIDataPropByType(0, 0)", "false false"},
        {"CL:GetItemGUIDataPropByType(slot, 16), CL:GetItemGUIDataPropByType(slot, -1)", "false false"},
    });
}

TEST_F(ItemCalls, AskTheServerOnlyForWhatCanBe)
{
    CheckScripts({
        {"CL:PlayerMoveItem('100001', 30)", ""},
        {"CL:SplitItem('100002', 5)", ""},
        {"CL:SplitItem('100002', 12)", ""},
        {"CL:SplitItem('100002', 0)", ""},
        {"CL:SplitItem('100001', -1)", ""},
        {"CL:SplitItem('77', 1)", ""},
        {"CL:DoItemArrange(1)", ""},
    });
    EXPECT_THAT(player.sent, ElementsAre("move 100001 to 30", "ItemSplit", "ItemArrange"));
    player.sent.clear();
    Slots().m_PackageData.Data[2].ItemLock = true;
    CheckScripts({{"CL:SplitItem('100002', 5)", ""}});
    EXPECT_THAT(player.sent, IsEmpty());
}

TEST_F(ItemCalls, RefuseWrongArguments)
{
    for (const char* call :
         {"PlayerMoveItem('100001')", "PlayerMoveItem('100001', 30, 1)", "PlayerMoveItem('sword', 30)",
          "PlayerMoveItem('', 30)", "PlayerMoveItem('-1', 30)", "PlayerMoveItem('18446744073709551616', 30)",
          "SplitItem({}, 1)", "SplitItem('100002', nil)", "CustomLockItem('100002', 1)", "GetItemTemplates(1)",
          "GetItemEntityPropByHandle(1e300, 0)"})
        EXPECT_EQ(ScriptResult("return CL:" + std::string(call)), "error") << call;
    EXPECT_THAT(player.sent, IsEmpty());
}

} // namespace
