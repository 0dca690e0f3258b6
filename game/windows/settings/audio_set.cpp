#include "game/windows/settings/audio_set.h"

#include "game/gui/controls/wnd_scroll_bar.h"

namespace {

struct Bar {
    const char* name;
    int32_t GameAudioSetting::* volume;
};
constexpr Bar kBars[] = {{"RangeBGMVol", &GameAudioSetting::m_nBGMVol}, {"RangeSEVol", &GameAudioSetting::m_nSEVol}};

} // namespace

AudioSet::AudioSet(RDWndBase* parent)
    : SettingPage("AudioSet", parent), m_pAudioSetting(*GameAudioConfigDataPool::Instance().Get())
{
    SetIsESCClose(true); // before the menu around it
    struct Switch {
        const char* name;
        bool GameAudioSetting::* field;
        bool isOpposite; // ticked is heard
    };
    static constexpr Switch kSwitches[] = {{"Check_AllMute", &GameAudioSetting::m_bAllMute, false},
                                           {"Check_BGMMute", &GameAudioSetting::m_bBGMMute, true},
                                           {"Check_SEMute", &GameAudioSetting::m_bSEMute, true},
                                           {"Check_MiniMute", &GameAudioSetting::m_bMiniMute, false}};
    for (const Switch& one : kSwitches)
        TieCheck(
            one.name, [this, &one] { return m_pAudioSetting.*one.field != one.isOpposite; },
            [this, &one](bool isTicked) {
                m_pAudioSetting.*one.field = isTicked != one.isOpposite;
                Try();
            });
    for (const Bar& bar : kBars)
        PrepareBar(bar.name, bar.volume);
    ShowBars();

    OnChildUp("OK", [this] {
        *GameAudioConfigDataPool::Instance().Get() = m_pAudioSetting;
        GameAudioConfigDataPool::Instance().Save();
        CloseM();
    });
    for (const char* const name : {"Cancle", "Close"})
        OnChildUp(name, [this] { CloseM(); });
    OnChildUp("Reset", [this] {
        m_pAudioSetting = {.m_nBGMVol = 80, .m_nSEVol = 70};
        Try();
        Refresh();
        ShowBars();
    });
}

void AudioSet::PrepareBar(const char* name, int32_t GameAudioSetting::* volume)
{
    auto* const bar = Part<RDWndScrollBarV>(name);
    if (!bar)
        return;
    bar->SetNoUpDownBtn();
    bar->SetThumbBtnOneState();
    bar->SetRangeM(0, 100);
    bar->SetStep(5);
    bar->SetOnScroll([this, volume](EventDataD& data) {
        m_pAudioSetting.*volume = int32_t(data.lParam);
        Try();
    });
}

void AudioSet::ShowBars()
{
    for (const Bar& one : kBars)
        if (auto* const bar = Part<RDWndScrollBarV>(one.name))
            bar->SetCurPosNoEvent(m_pAudioSetting.*one.volume);
}

void AudioSet::Try()
{
    GameAudioConfigDataPool::Apply(m_pAudioSetting);
}

// After OK that is what was tried.
void AudioSet::OnDestroy()
{
    GameAudioConfigDataPool::Instance().ApplyStored();
    SettingPage::OnDestroy();
}
