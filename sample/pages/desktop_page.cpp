// The sample desktop: a bag with settings beside it, out of a layout. It shows what windows and their first controls
// do.
#include "game/framework/managers.h"
#include "game/gui/app_delegate.h"
#include "game/gui/controls/wnd_button.h"
#include "game/gui/controls/wnd_check.h"
#include "game/gui/controls/wnd_dialog.h"
#include "game/gui/controls/wnd_slider.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/rd_canvas.h"
#include "game/gui/ui_manager.h"
#include "game/login/server_select.h"
#include "game/resources/load_screen.h"
#include "game/session/game_status.h"

#include "engine/core/scene_file.h"

#include <fmt/format.h>

namespace sample {
namespace {

constexpr int64_t Backdrop = 1900400000, FirstThing = 1856000000, Knob = 1900340224, Disc = 1900300040,
                  Ring = 1900300041, SmallDisc = 1900300042, SmallRing = 1900300043;
constexpr int ThingCount = 60, Columns = 7, Cell = 72;

// Nine parts with the ids from this one on.
void NinePart(RDWndBase& window, const char* ID, int64_t first)
{
    static_cast<RDWndImage*>(window.FindChildM(ID))
        ->SetAroundImage(first, first + 1, first + 2, first + 3, first + 4, first + 5, first + 6, first + 7, first + 8);
}

RDWndButton& Button(RDWndBase& window, const char* ID)
{
    return *static_cast<RDWndButton*>(window.FindChildM(ID));
}

// A caption is a button without a picture that takes no presses.
void Caption(RDWndBase& window, const char* ID, const char* font)
{
    RDWndButton& caption = Button(window, ID);
    caption.SetFontIDM(font);
    caption.SetCanRevMsg(false);
}

class DesktopPage : public engine::Behaviour {
public:
    void OnStart() override { StartRoutine(Begin()); }

    void OnFrame() override
    {
        // The picture behind it all covers the screen, whatever shape that has.
        RDWndBase* behind = m_behind.Get();
        if (!behind || m_size == AppDelegate::GetWinSize())
            return;
        m_size = AppDelegate::GetWinSize();
        const float scale = std::max(m_size.x / 1280, m_size.y / 720);
        auto& picture = static_cast<RDWndImage&>(*behind);
        picture.SetImageScale(scale, scale);
        picture.SetPosM(int(m_size.x - 1280) / 2, int(m_size.y - 720) / 2);
        if (RDWndBase* open = m_open.Get())
            open->SetPosM(24, int(m_size.y) - 60);
        if (m_map && m_mapRing) {
            m_map.Get()->SetPosM(int(m_size.x) - 152, 16);
            m_mapRing.Get()->SetPosM(int(m_size.x) - 158, 10);
        }
        if (RDWndBase* bag = m_bag.Get())
            Centre(*bag, {940, 568});
        if (RDWndBase* question = m_question.Get())
            Centre(*question, {420, 200});
    }

private:
    engine::Routine Begin()
    {
        const auto isReady = [] {
            return Managers::UI() && Managers::UI()->GetDeskTopM() && !LoadScreen::Instance().IsShown();
        };
        co_await engine::Until(isReady);
        GUIFormManager::Instance().CloseClass<ServerSelect>();
        GameStatus::Instance().m_IsEnterGame = true; // the scripts hear of other screen sizes only there

        RDCanvas* desktop = Managers::UI()->GetDeskTopM();
        auto* behind = new RDWndImage("Backdrop", desktop, Backdrop, 0, 0);
        behind->SetDrawCenter(true);
        behind->SetCanRevMsg(false);
        m_behind = behind;
        auto* open = new RDWndButton("OpenBag", desktop, Knob, 24, 660, 0, 0);
        open->SetTextM("行囊");
        m_open = open;
        open->SetOnLButtonClick([this](EventDataD&) { OpenBag(); });

        // A round view of the land, and someone's picture cut out by a mask.
        auto* map = new RDWndClipping("Map", desktop, Disc, 0, 16);
        auto* land = new RDWndImage("Land", map, Backdrop, -90, -30);
        land->SetImageScale(0.3f, 0.3f);
        auto* mapRing = new RDWndImage("MapRing", desktop, Ring, 0, 10);
        mapRing->SetCanRevMsg(false);
        m_map = map;
        m_mapRing = mapRing;
        auto* portrait = new RDWndImage("Portrait", desktop, FirstThing + 3, 16, 16);
        portrait->SetMaskTextureID(SmallDisc);
        (new RDWndImage("PortraitRing", desktop, SmallRing, 10, 10))->SetCanRevMsg(false);
        OpenBag();
    }

    static void Centre(RDWndBase& window, RDSize size)
    {
        const glm::vec2 room = AppDelegate::GetWinSize();
        window.SetPosM(int(room.x - float(size.cx)) / 2, int(room.y - float(size.cy)) / 2);
    }

    // Opens it with its effect, or brings it to the top.
    RDWndDialog* Open(WndRef& place, const char* layout, RDSize size)
    {
        if (RDWndBase* open = place.Get(); open && open->IsLiveM()) {
            open->Relive();
            open->BringTopM();
            return nullptr;
        }
        auto* window = new RDWndDialog(layout, Managers::UI()->GetDeskTopM(), 0, 0, 0);
        if (!window->LoadLayOut(layout)) {
            window->CloseM();
            return nullptr;
        }
        window->SetSizeM(size.cx, size.cy);
        window->SetIsESCClose(true);
        window->SetMagicUI(1);
        Centre(*window, size);
        NinePart(*window, "Frame", 1900300000);
        place = window;
        return window;
    }

    void OpenBag()
    {
        RDWndDialog* bag = Open(m_bag, "SampleBag", {940, 568});
        if (!bag)
            return;
        Caption(*bag, "Title", "big");
        for (const char* caption : {"Sound", "Volume", "VolumeValue", "Picture"})
            Caption(*bag, caption, "system");
        NinePart(*bag, "Settings", 1900300030);
        NinePart(*bag, "ThingsFrame", 1900300030);
        Button(*bag, "Close").SetOnLButtonClick([bag](EventDataD&) { bag->CloseM(); });
        Button(*bag, "Sell").SetOnLButtonClick([this](EventDataD&) { Ask(); });
        Button(*bag, "Sort").SetOnLButtonClick([this](EventDataD&) { Sort(); });
        Button(*bag, "Locked").SetEnableM(false);

        auto* volume = new RDWndSlider("Slider", bag, 1900300020, 1900300021, 1900300022, 124, 165, 180, 12);
        volume->SetOnSlideChange(
            [bag](EventDataD& data) { Button(*bag, "VolumeValue").SetTextM(std::to_string(data.lParam)); });
        auto* quality = static_cast<RDWndRadio*>(bag->FindChildM("Quality"));
        int x = 0;
        for (const char* name : {"流畅", "精致", "极致"}) {
            quality->AddItem(name, std::exchange(x, x + 96), 0, name);
            quality->GetItem(name)->SetTextColorM(UIWndProperty::DefaultTextColor().Color());
        }
        quality->SetSizeM(290, 24);
        const auto setDefaults = [bag, volume, quality] {
            quality->SetSelect(1);
            volume->SetPercent(60);
            Button(*bag, "VolumeValue").SetTextM("60");
            for (const char* name : {"Music", "Effects", "Names", "Shadows"})
                static_cast<RDWndCheck*>(bag->FindChildM(name))->SetCheckM(*name == 'M' || *name == 'N');
        };
        setDefaults();
        Button(*bag, "Defaults").SetOnLButtonClick([setDefaults](EventDataD&) { setDefaults(); });
        Fill(*static_cast<RDWndDialog*>(bag->FindChildM("Things")));
    }

    void Fill(RDWndDialog& things)
    {
        things.SetSizeM(Columns * Cell, 396);
        things.AddFlagsM(flg_wndBase_useBkBuffer);
        for (int i = 0; i < ThingCount; ++i) {
            const int64_t id = FirstThing + (i * 7 + m_order) % ThingCount;
            new RDWndImage(fmt::format("Thing{}", i), &things, id, i % Columns * Cell + 4, i / Columns * Cell + 4);
        }
    }

    void Sort()
    {
        ++m_order;
        auto* things = static_cast<RDWndDialog*>(m_bag.Get()->FindChildM("Things"));
        things->Clear();
        Fill(*things);
    }

    void Ask()
    {
        RDWndDialog* question = Open(m_question, "SampleAsk", {420, 200});
        if (!question)
            return;
        Caption(*question, "Question", "system");
        Managers::UI()->PushPopUpDialogM(*question);
        Button(*question, "No").SetOnLButtonClick([question](EventDataD&) { question->CloseM(); });
        Button(*question, "Yes").SetOnLButtonClick([this, question](EventDataD&) {
            static_cast<RDWndDialog*>(m_bag.Get()->FindChildM("Things"))->Clear();
            question->CloseM();
        });
    }

    WndRef m_behind, m_open, m_map, m_mapRing, m_bag, m_question;
    glm::vec2 m_size{0};
    int m_order = 0;
};
ENGINE_COMPONENT(DesktopPage)

} // namespace
} // namespace sample
