// The sample desktop: a bag with settings beside it, out of a layout. It shows what windows and their first controls
// do, and how a window of the game is written.
#include "control_windows.h"
#include "game/cells/wnd_item_ctrl.h"
#include "game/framework/managers.h"
#include "game/gui/app_delegate.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_check.h"
#include "game/gui/controls/wnd_slider.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/session/game_status.h"
#include "sample/pages/page_parts.h"
#include "sample_window.h"

#include "engine/core/scene_file.h"
#include "engine/gfx/camera.h"

#include <fmt/format.h>

namespace {

constexpr int64_t kBackdrop = 1900400000, kFirstThing = 1856000000, kDisc = 1900300040, kRing = 1900300041,
                  kSmallDisc = 1900300042, kSmallRing = 1900300043;

// ---- A question that must be answered first

class SampleAsk : public SampleWindow {
public:
    explicit SampleAsk(const std::string& ID) : SampleWindow(ID)
    {
        UIManager::The().PushPopUpDialogM(*this);
        OnChildClick("No", [this] { CloseM(); });
        OnChildClick("Yes", [this] {
            if (onYes)
                onYes();
            CloseM();
        });
    }
    std::function<void()> onYes;
};

// ---- The bag, and settings beside it

void PrepareSettings(RDWndBase& window)
{
    auto* volume = new RDWndSlider("Slider", &window, 1900300020, 1900300021, 1900300022, 124, 165, 180, 12);
    volume->SetOnSlideChange(
        [&window](EventDataD& data) { window.SetChildText("VolumeValue", std::to_string(data.lParam)); });
    auto* quality = window.Child<RDWndRadio>("Quality");
    for (int i = 0; const char* name : {"流畅", "精致", "极致"})
        quality->AddItem(name, i++ * 96, 0, name);
    quality->SetSizeM(290, 24);
    const auto setDefaults = [&window, volume, quality] {
        volume->SetPercent(60);
        window.SetChildText("VolumeValue", "60");
        quality->SetSelect(1);
        for (const char* name : {"Music", "Effects", "Names", "Shadows"})
            window.Child<RDWndCheck>(name)->SetCheckM(*name == 'M' || *name == 'N');
    };
    window.OnChildClick("Defaults", setDefaults);
    setDefaults();
}

class SampleBag : public SampleWindow {
public:
    explicit SampleBag(const std::string& ID) : SampleWindow(ID)
    {
        Frame("Settings", kThinFrame);
        Frame("ThingsFrame", kThinFrame);
        Child("Title")->SetFontIDM("big");
        EnableChild("Locked", false);
        PrepareSettings(*this);
        OnChildClick("Close", [this] { CloseM(); });
        OnChildClick("Sort", [this] { Fill(m_order + 1); });
        OnChildClick("Sell", [this] {
            GUIFormManager::Instance().ShowClass<SampleAsk>();
            if (auto* question = GUIFormManager::Instance().GetClass<SampleAsk>())
                question->onYes = [things = RefTo(Child<RDWndDialog>("Things"))] {
                    if (things)
                        things.Get()->Clear();
                };
        });
        Fill(0);
    }

private:
    void Fill(int order)
    {
        constexpr int kThingCount = 60, kColumns = 7, kCell = 72;
        constexpr int kKinds[] = {101, 102, 103, 104, 111, 112, 1113, 114, 115, 116, 117, 118, 201, 202, 203, 301, 302};
        m_order = order;
        auto* things = Child<RDWndDialog>("Things");
        things->Clear();
        things->SetSizeM(kColumns * kCell, 396);
        things->AddFlagsM(flg_wndBase_useBkBuffer);
        for (int i = 0; i < kThingCount; ++i) {
            auto* thing = new RDWndItemCtrl(fmt::format("Thing{}", i), things, 0, 0xffffffff, i % kColumns * kCell + 4,
                                            i / kColumns * kCell + 4, 64, 64);
            thing->SetItemDataAutoManager(true);
            thing->SetItemInfoByID(0, 0, kKinds[size_t(i * 7 + order) % std::size(kKinds)]);
            thing->GetItemData()->ItemCount = 1 + uint32_t(i * 5) % 12; // none of it would be dim
        }
    }

    int m_order = 0;
};

// ---- What lies on the desktop

class DesktopPage : public engine::Behaviour {
public:
    void OnStart() override
    {
        Owner().KeepAcrossScenes();
        StartRoutine(Begin());
    }

    void OnFrame() override
    {
        // The picture behind it all covers the screen, whatever shape that has.
        RDWndImage* behind = m_behind.Get();
        if (!behind || m_size == AppDelegate::GetWinSize())
            return;
        m_size = AppDelegate::GetWinSize();
        const float scale = std::max(m_size.x / 1280, m_size.y / 720);
        behind->SetImageScale(scale, scale);
        behind->SetPosM(int(m_size.x - 1280) / 2, int(m_size.y - 720) / 2);
        m_open.Get()->SetPosM(24, int(m_size.y) - 60);
        for (int x = int(m_size.x) - 136; const WndRef& button : m_windows)
            button.Get()->SetPosM(std::exchange(x, x - 136), int(m_size.y) - 60);
        m_map.Get()->SetPosM(int(m_size.x) - 152, 16);
        m_mapRing.Get()->SetPosM(int(m_size.x) - 158, 10);
    }

private:
    engine::Routine Begin()
    {
        co_await sample::TakeScreen();
        engine::GameObject* const eye = engine::GameObject::Create("Eye"); // without one nothing takes presses
        eye->tag = "MainCamera";
        eye->Add<engine::Camera>()->isOrthographic = true;
        GameStatus::Instance().m_IsEnterGame = true; // the scripts hear of other screen sizes only there

        RDCanvas* desktop = Managers::UI()->GetDeskTopM();
        auto* behind = new RDWndImage("Backdrop", desktop, kBackdrop, 0, 0);
        behind->SetDrawCenter(true);
        behind->SetCanRevMsg(false);
        m_behind = behind;
        auto* open = new RDWndButton("OpenBag", desktop, SampleWindow::kKnob, 24, 660, 0, 0);
        open->SetTextM("背包");
        m_open = open;
        open->SetOnLButtonClick([](EventDataD&) { OpenBag(); });
        for (const ControlWindow& window : ControlWindows()) {
            auto* button = new RDWndButton(window.button, desktop, SampleWindow::kKnob, 0, 0, 0, 0);
            button->SetTextM(window.name);
            button->SetOnLButtonClick([&window](EventDataD&) { window.open(); });
            m_windows.emplace_back(button);
        }

        // A round view of the land, and someone's picture cut out by a mask.
        auto* map = new RDWndClipping("Map", desktop, kDisc, 0, 16);
        (new RDWndImage("Land", map, kBackdrop, -90, -30))->SetImageScale(0.3f, 0.3f);
        auto* mapRing = new RDWndImage("MapRing", desktop, kRing, 0, 10);
        mapRing->SetCanRevMsg(false);
        m_map = map;
        m_mapRing = mapRing;
        (new RDWndImage("Portrait", desktop, kFirstThing + 3, 16, 16))->SetMaskTextureID(kSmallDisc);
        (new RDWndImage("PortraitRing", desktop, kSmallRing, 10, 10))->SetCanRevMsg(false);
        OpenBag();
    }

    static void OpenBag()
    {
        GUIFormManager& windows = GUIFormManager::Instance();
        windows.ShowClass<SampleBag>();
        if (auto* bag = windows.GetClass<SampleBag>())
            bag->BringTopM();
    }

    RefTo<RDWndImage> m_behind;
    WndRef m_open, m_map, m_mapRing;
    std::vector<WndRef> m_windows; // the buttons that open them
    glm::vec2 m_size{0};
};
ENGINE_COMPONENT(DesktopPage)

} // namespace
