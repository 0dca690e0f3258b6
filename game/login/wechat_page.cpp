#include "game/login/wechat_page.h"

#include "game/platform/web_view_box.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/session/server_list.h"

#include <string>

namespace {

constexpr const char* kBox = "微信扫码登录";
constexpr int kTries = 3; // without a connection

void Show(const std::function<void()>& logIn, int triesLeft)
{
    std::string address = ServerList::Instance().GetSiteValue("m_WeChatLoginUrl");
    if (CloudMode::CloudClient || address.empty())
        return;
    GameStatus::Instance().UrlAddSubPackageID(address);
    GWebBoxMgr& pages = GWebBoxMgr::Instance();
    if (pages.GetWebBox(kBox))
        pages.CloseWebBox();
    pages.NewWebBox(kBox, {0, 0}, {400, 400}, address,
                    "ResizeOnce|NoCtxMenu|WebBoxNoMove|WebBoxNoMini|WebBoxNoTitle|NoScrollBar",
                    [=](WebBoxEvent event, const std::string&, const std::string& info) {
                        if (event == WebBoxEvent_WeChatLoginAck)
                            return logIn();
                        if (event != WebBoxEvent_NavComplete || info != "naverr")
                            return;
                        if (triesLeft > 1)
                            Show(logIn, triesLeft - 1);
                        else
                            GWebBoxMgr::Instance().CloseWebBox();
                    });
}

} // namespace

void OpenWeChatPage(std::function<void()> logIn)
{
    Show(logIn, kTries);
}
