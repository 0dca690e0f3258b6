// Web pages over the game: one box with a frame and a button that closes it. Opened again under another name it shows
// another page.
//
//     GWebBoxMgr::Instance().NewWebBox("帮助", {0, 0}, {400, 400}, "http://…", "ResizeOnce", {});
//
// Pages can ask for things: to close or resize the box, to open another page, to log in. What runs scripts of the game
// or hands over accounts counts only from pages of the game's own services. Main thread only.
#pragma once

#include "game/base/owner.h"

#include "engine/core/object.h"
#include "engine/web/page_view.h"

#include <glm/vec2.hpp>

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine::ui {
class Box;
class Canvas;
class Image;
} // namespace engine::ui

enum WebBoxEvent : int {
    WebBoxEvent_Create,
    WebBoxEvent_Open,
    WebBoxEvent_Close,
    WebBoxEvent_GoUrl,       // with the address
    WebBoxEvent_CallBack,    // the page says something, or its close button was pressed
    WebBoxEvent_NavComplete, // "ok" or "naverr"
    WebBoxEvent_WeChatLoginAck,
    WebBoxEvent_WeRegiste,
    WebBoxEvent_ThirdLoginAck,
};

class GWebBoxMgr : public Singleton<GWebBoxMgr> {
public:
    using CallBack = std::function<void(WebBoxEvent event, const std::string& box, const std::string& info)>;

    // The place counts from the middle of the screen, upwards. Of a name that is open only address and place are new.
    void NewWebBox(const std::string& name, glm::vec2 place, glm::vec2 size, std::string address,
                   std::string_view options, CallBack callBack);
    void ShowWebBox();
    void CloseWebBox();
    bool GetWebBox(std::string_view name) const; // whether it is that one
    void LoadUrl(std::string address);
    // False while there is no page, or only a part of one.
    bool RunJavaScript(const std::string& script);

    // For pages that this address can't vouch for: those whose scripts the game runs are below a trusted address.
    static bool IsTrusted(std::string_view address);

private:
    friend class Singleton<GWebBoxMgr>;
    GWebBoxMgr() = default;

    const AtLeaving m_end{Owner::Role, [this] { CloseWebBox(); }};
    void Build();
    void Open(const std::string& name, glm::vec2 place, glm::vec2 size, const std::string& address,
              std::string_view options, CallBack callBack, bool isGames);
    void ReadOptions(std::string_view options);
    void MoveWindow(glm::vec2 place, glm::vec2 size);
    void SetSize(glm::vec2 size);
    void Load();
    void SendEvent(WebBoxEvent event, const std::string& info = {});
    void OnAddress(const std::string& address);
    void OnMessage(const std::string& type, const std::string& value, const std::string& from);
    bool MayLogIn(const std::string& from) const;
    void LogIn(const std::string& user, const std::string& token);

    std::unique_ptr<engine::PageView> m_page;
    engine::Ref<engine::ui::Canvas> m_root;
    engine::Ref<engine::ui::Box> m_box;
    engine::Ref<engine::ui::Image> m_frame, m_close;
    bool mWebInited = false;
    float mWebProgress = 0;            // 0 to 1
    std::string mName, mUrl, m_opened; // the last: what the game itself has asked for
    engine::PageView::Headers mHttpHeaders;
    CallBack mCallBack;
    bool m_AutoResize = true, m_ResizeOnce = false, m_NoBorder = false;
    glm::vec2 m_magnet{0.5f}; // the side of the screen that it stays at
};
