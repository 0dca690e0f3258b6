// Windows under a desktop of their own, driven as fingers and keys do it.
#pragma once

#include "game/base/timer_manager.h"
#include "game/gui/app_delegate.h"
#include "game/gui/gui_events.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/testing/system_font.h"
#include "game/gui/ui_manager.h"
#include "game/index/font_config.h"
#include "game/index/resource_index.h"

#include "engine/core/device.h"
#include "engine/core/input.h"
#include "engine/core/world.h"
#include "engine/gfx/camera.h"

#include <gtest/gtest.h>

#include <memory>
#include <string_view>
#include <vector>

struct TestWindows : UIManager {
    using UIManager::OnUpdate;
};

class WindowTest : public testing::Test {
protected:
    WindowTest()
    {
        engine::Input::Reset();
        TimerManager::Instance().m_FrameCount = 0; // every pass draws all
        engine::Screen::Report({1280, 720}, {1280, 720}, 96);
        AppDelegate::Init();
        KnowSystemFont();
        engine::GameObject* camera = engine::GameObject::Create("Camera"); // no game without a view of the world
        camera->tag = "MainCamera";
        camera->Add<engine::Camera>();
        m_windows = std::make_unique<TestWindows>();
        m_windows->Open();
    }
    ~WindowTest() override
    {
        for (int64_t id : m_pictures)
            GUIAtlasDataPool::Instance().Remove(id);
        m_windows.reset();
        engine::World::End();
        engine::Input::Reset();
    }

    RDWndBase* Desktop() { return m_windows->GetDeskTopM(); }
    void KnowPicture(int64_t id, int width, int height)
    {
        GUIAtlas picture;
        picture.Name = id;
        picture.Width = width;
        picture.Height = height;
        GUIAtlasDataPool::Instance().Add(id, picture);
        m_pictures.push_back(id);
    }

    // Passes and time as a frame has them.
    void Pass(uint32_t milliseconds = 40)
    {
        TimerManager::Instance().g_curTime += milliseconds;
        m_windows->UpDatedataM();
        m_windows->RenderM();
        m_windows->FollowTyping();
    }
    bool Down(float x, float y, int finger = 0) { return m_windows->PostMessageM(LBUTTONDOWN, 0, x, y, finger); }
    bool Move(float x, float y, int up = 0, int finger = 0)
    {
        return m_windows->PostMessageM(MOUSEMOVE, uint32_t(up), x, y, finger);
    }
    bool Up(float x, float y, int finger = 0) { return m_windows->PostMessageM(LBUTTONUP, 0, x, y, finger); }
    void Tap(float x, float y)
    {
        Down(x, y);
        Up(x, y);
    }

    // The same from the machine's side: what the engine makes of it in a whole frame.
    void Frame()
    {
        engine::World::The().Frame();
        Pass();
    }
    void Press(float x, float y)
    {
        engine::Input::Press(0, {x, 720 - y});
        Frame();
        engine::Input::Release(0, {x, 720 - y});
        Frame();
    }
    void Type(std::string_view text)
    {
        engine::Input::Send({.kind = engine::KeyEvent::Text, .text = std::string(text)});
        Frame();
    }
    void PressKey(int key, bool control = false)
    {
        engine::Input::Send({.kind = engine::KeyEvent::Down, .key = key, .control = control});
        engine::Input::Send({.kind = engine::KeyEvent::Up, .key = key});
        Frame();
    }

    std::unique_ptr<TestWindows> m_windows;
    std::vector<int64_t> m_pictures;
};
