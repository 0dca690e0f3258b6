// The look that the sample windows share.
#pragma once

#include "game/gui/controls/game_window.h"
#include "game/gui/controls/wnd_button.h"

#include <string>
#include <string_view>

class SampleWindow : public GameWindow {
public:
    static constexpr int64_t kWideFrame = 1900300000, kThinFrame = 1900300030, kKnob = 1900340224, Cross = 1906300005;
    static constexpr uint32_t Ink = 0xffdee2f0, Gold = 0xfff6d78c, kWarm = 0xfffff4d6;

protected:
    // Out of the layout of its name.
    explicit SampleWindow(const std::string& ID) : GameWindow(ID)
    {
        Build();
        Open();
        Frame("Frame", kWideFrame);
        ForEachChild([](RDWndBase& child) { // captions are buttons without a picture
            if (child.UIType == ENUM_UITYPE_BUTTON && child.GetImageID() == 0)
                child.SetCanRevMsg(false);
        });
    }
    // With a title, for controls made in code.
    SampleWindow(const std::string& ID, std::string title, int width, int height) : GameWindow(ID)
    {
        AddFrame(*this, "Frame", kWideFrame, 0, 0, width, height);
        SetSizeM(width, height);
        Open();
        Caption("Title", std::move(title), 0, 20, width, Gold)->SetFontIDM("big");
        (new RDWndButton("Close", this, Cross, width - 42, 14, 0, 0))->SetOnLButtonUp([this](EventDataD&) {
            CloseM();
        });
    }

    void Frame(std::string_view image, int64_t pictures)
    {
        if (auto* frame = Child<RDWndImage>(image))
            frame->SetAroundImage(pictures);
    }
    static RDWndImage* AddFrame(RDWndBase& parent, const char* ID, int64_t pictures, int x, int y, int width,
                                int height)
    {
        auto* frame = new RDWndImage(ID, &parent, 0, x, y);
        frame->SetSizeM(width, height);
        frame->SetAroundImage(pictures);
        frame->SetCanRevMsg(false);
        return frame;
    }
    RDWndButton* Caption(const char* ID, std::string text, int x, int y, int width, uint32_t colour = Ink)
    {
        auto* caption = new RDWndButton(ID, this, 0, x, y, width, 30);
        caption->SetTextM(std::move(text));
        caption->SetTextColorM(colour);
        caption->SetCanRevMsg(false);
        return caption;
    }
    RDWndButton* Button(const char* ID, std::string text, int x, int y, std::function<void()> call)
    {
        auto* button = new RDWndButton(ID, this, kKnob, x, y, 0, 0);
        button->SetTextM(std::move(text));
        button->SetTextColorM(kWarm);
        button->SetOnLButtonClick([call = std::move(call)](EventDataD&) { call(); });
        return button;
    }

private:
    void Open()
    {
        Centre();
        SetIsESCClose(true);
        SetMagicUI(1);
    }
};
