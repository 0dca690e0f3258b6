#include "game/login/boxes.h"

#include "game/base/debug.h"
#include "game/base/not_built.h"
#include "game/data/language_texts.h"
#include "game/net/net_manager.h"
#include "game/player/game_manager.h"

std::string LanguageText(int number)
{
    return MultiLanguageManager::Instance().GetText(number);
}

void ShowBox(const std::string& text)
{
    CDebug::Log("message box: {0}", text);
    NotBuilt("message boxes");
}

void ShowKickOffBox(const std::string& text)
{
    ShowBox(text);
}

void ShowReLoginBox(const std::string& text)
{
    ShowBox(text);
}

namespace {

void ShowNotice(NetManager::Notice notice)
{
    switch (notice) {
    case NetManager::Notice::KickedOff:
        return ShowKickOffBox(LanguageText(351));
    case NetManager::Notice::Retry:
        return ShowBox("无可用网络连接, 是否重试?");
    case NetManager::Notice::Merged:
        return ShowBox("服务器正在维护或已合区，请退出应用稍后重新进入");
    case NetManager::Notice::ClockTrouble:
        return ShowBox(LanguageText(433));
    }
}

const bool s_filled = NetManager::ShowNotice.Fill(ShowNotice) && NetManager::CloseNetMessageBox.Fill([] {}) &&
                      GameManager::ShowMessage.Fill([](const std::string& text) { ShowBox(text); });

} // namespace
