#include "game/gui/lua_load_layout.h"

#include "game/gui/ui_manager.h"
#include "game/gui/wnd_base.h"
#include "game/lua/lua_manager.h"

#include "engine/core/world.h"

#include <gtest/gtest.h>

TEST(LuaLoadLayout, BindsFunctionsByTheNamesOfWindows)
{
    LuaState::Open();
    {
        UIManager manager;
        RDWndBase window("Bag");
        auto* pages = new RDWndBase("Pages", &window);
        auto* button = new RDWndBase("Close", pages);
        new RDWndBase("Silent", &window);

        LuaLoadLayout& binder = LuaLoadLayout::Instance();
        LuaState::DoString("LuaUIEvent = {[1002] = 'OnLButtonUp', [1022] = 'OnClose'}", "events");
        LuaLoadLayout::LoadBegin("Bag", window);
        EXPECT_TRUE(LuaState::DoString(R"(
            inits, presses = 0, 0
            function LuaUI.Bag.OnInit(handle) inits = inits + handle end
            function LuaUI.Bag.Pages.Close.OnLButtonUp(handle) presses = presses + handle end
            function LuaUI.Bag.Pages.Close.Helper() error('nobody calls this') end)",
                                       "Bag.lua"));
        binder.Analyze("Bag", window);
        LuaLoadLayout::LoadEnd("Bag");
        button->RaiseEventM(mouse_lbUp);
        EXPECT_EQ(LuaState::GetVar<int>("inits"), window.GetGUIID());
        EXPECT_EQ(LuaState::GetVar<int>("presses"), button->GetGUIID());
        EXPECT_TRUE(LuaState::DoString("assert(LuaUI.Bag.Silent == nil and LuaUI.Bag.Pages)", "tidy"));

        // Another one of that name gets the same, without its script.
        RDWndBase second("Bag");
        binder.DynamicRegisterLuaEvent("windows\\Bag.lay", second);
        EXPECT_EQ(LuaState::GetVar<int>("inits"), window.GetGUIID() + second.GetGUIID());
        binder.ClearAll();
        binder.DynamicRegisterLuaEvent("Bag", second); // no such script: nothing happens
        EXPECT_EQ(LuaState::GetVar<int>("inits"), window.GetGUIID() + second.GetGUIID());

        for (RDWndBase* child : {button, pages})
            child->SafeDelete();
        while (window.GetChildCount() > 0)
            window.FindChildM("Silent")->SafeDelete();
    }
    LuaState::Close();
    engine::World::End();
}
