// Lets the game download while it is played, and shows how long the servers take to answer. Over a mobile network the
// player is asked first.
#include "game/base/timer_manager.h"
#include "game/data/language_texts.h"
#include "game/gui/controls/message_box.h"
#include "game/gui/controls/wnd_image.h"
#include "game/gui/hud.h"
#include "game/net/network_utility.h"
#include "game/player/player_self.h"
#include "game/resources/resource_manager.h"
#include "game/windows/main/hud_window.h"

namespace {

bool& MayDownload()
{
    return ResourceManager::Instance().ALLOW_DOWN;
}

class DownLoadWnd : public HudWindow {
public:
    DownLoadWnd(const std::string& ID, RDWndBase* parent) : HudWindow(ID, parent)
    {
        if (!Build("DownLoadWnd") || !Part<RDWndImage>("DownloadBtn"))
            return;
        OnChildClick("DownloadBtn", [this] { ClickDownloadBtn(); });
        if (NetworkUtility::IsWifiLink())
            MayDownload() = true;
        for (const auto& [slot, own] :
             {std::pair(0, &m_UnDownloadingImage), {1, &m_DownloadingImage}, {2, &m_FrameCount}})
            if (const int64_t value = GetUserData(slot))
                *own = value;
        Show();
    }

    void UpDatedataM() override
    {
        constexpr uint32_t kSecond = 1000;
        const uint32_t now = TimerManager::Instance().g_curTime;
        const PlayerSelf* const player = PlayerSelf::Get();
        if (RDWndBase* const delay = GetChildM("NetSituation"); delay && player && now - m_toldAt > kSecond) {
            m_toldAt = now;
            delay->SetTextM(std::to_string(player->GetMoveNetDelayTick() / 2) + " ms"); // one way
        }
        if (MayDownload())
            Show();
        HudWindow::UpDatedataM();
    }

private:
    void ClickDownloadBtn()
    {
        constexpr int kCostsMoney = 276;
        if (MayDownload() || NetworkUtility::IsWifiLink()) {
            MayDownload() = !MayDownload();
            return Show();
        }
        auto* const question = new MessageBox("MessageBox", MESSAGE_DEFAULT, MESSAGE_STYLE_OKCANCEL);
        question->SetMessageText(MultiLanguageManager::Instance().GetText(kCostsMoney));
        question->SetOnCloseOK([](EventDataD&) { MayDownload() = true; });
    }

    // Moves while it is allowed.
    void Show()
    {
        constexpr uint32_t kFrame = 500; // milliseconds
        auto* const button = Part<RDWndImage>("DownloadBtn");
        const int64_t frame = TimerManager::Instance().g_curTime / kFrame % std::max<int64_t>(m_FrameCount, 1);
        const int64_t picture = MayDownload() ? m_DownloadingImage + frame : m_UnDownloadingImage;
        if (button && button->GetImageID() != picture)
            button->SetImageID(picture);
    }

    int64_t m_DownloadingImage = 1853790030, m_UnDownloadingImage = 1853730028, m_FrameCount = 3;
    uint32_t m_toldAt = 0; // game clock
};

HUD_PART(DownLoadWnd);

} // namespace
