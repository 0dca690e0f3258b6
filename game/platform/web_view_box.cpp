#include "game/platform/web_view_box.h"

#include "common/file.h"
#include "common/json.h"
#include "common/letter_case.h"
#include "common/text.h"
#include "game/base/debug.h"
#include "game/gui/gui_form_manager.h"
#include "game/lua/lua_task.h"
#include "game/platform/platform_sdk.h"
#include "game/player/tools.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/util/files/path_utility.h"

#include "engine/gfx/sprite.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/web/request.h"

#include <algorithm>

namespace {

using engine::ui::Box;

constexpr float kPadL = 10, kPadR = 10, kPadT = 30, kPadB = 10, kDefaultSize = 200, kMinSide = 172;
constexpr glm::vec2 kMiddle(0.5f);

std::shared_ptr<engine::Sprite> ReadPicture(const char* id)
{
    const std::string path = PathUtility::GetStreamAssetPath(fmt::format("GUIRes/WebBox/{}.png", id));
    std::string error = "it isn't there";
    const std::optional<std::string> bytes = common::ReadFile(path);
    std::optional<engine::Picture> picture = bytes ? engine::Picture::Decode(*bytes, error) : std::nullopt;
    if (!picture) {
        CDebug::LogWarning("{}: {}", path, error);
        return nullptr;
    }
    auto sprite = engine::Sprite::FromTexture(engine::Texture::Create(path, std::move(*picture)), kMiddle);
    sprite->border = {12, 12, 12, 12};
    return sprite;
}

// Looks otherwise while it is pressed.
class CloseButton final : public engine::ui::Button {
public:
    void SetPictures(engine::ui::Image& image, std::shared_ptr<engine::Sprite> idle,
                     std::shared_ptr<engine::Sprite> pressed)
    {
        m_image = &image;
        m_idle = std::move(idle);
        m_pressed = std::move(pressed);
        Show();
    }
    bool OnPress(const engine::ui::PointerEvent& event) override
    {
        const bool isTaken = Button::OnPress(event);
        Show();
        return isTaken;
    }
    void OnRelease(const engine::ui::PointerEvent& event) override
    {
        Button::OnRelease(event);
        Show();
    }

private:
    void Show() { m_image->SetPicture(IsPressed() ? m_pressed : m_idle); }

    engine::Ref<engine::ui::Image> m_image;
    std::shared_ptr<engine::Sprite> m_idle, m_pressed;
};

std::string WithScheme(std::string address)
{
    return address.starts_with("http") ? address : "http://" + address;
}

// Scheme, host and port, which say whose page it is; then the path. Users and tricks with backslashes make it nobody's.
struct Place {
    std::string_view origin, path;
};
Place PlaceOf(std::string_view address)
{
    const size_t scheme = address.find("://");
    if (scheme == address.npos || address.find_first_of("\\@") != address.npos)
        return {};
    const size_t path = std::min(address.find_first_of("/?#", scheme + 3), address.size());
    return {address.substr(0, path), address.substr(path)};
}

} // namespace

bool GWebBoxMgr::IsTrusted(std::string_view address)
{
    const Place page = PlaceOf(address);
    if (page.origin.empty() || page.path.find("..") != page.path.npos)
        return false;
    for (const std::string_view root : common::Split(GameStatus::Instance().m_DefPayUrls, ';')) {
        const Place trusted = PlaceOf(common::Trimmed(root));
        std::string_view path = trusted.path;
        while (path.ends_with('/'))
            path.remove_suffix(1);
        const bool isBelow =
            page.path.starts_with(path) &&
            (page.path.size() == path.size() || std::string_view("/?#").find(page.path[path.size()]) != path.npos);
        if (!trusted.origin.empty() && trusted.origin == page.origin && isBelow)
            return true;
    }
    return false;
}

// ---- The box

void GWebBoxMgr::Build()
{
    if (m_root && m_page->IsOpen())
        return;
    if (m_root)
        m_root->Owner().DestroyNow(); // its page's program has crashed, and would stay blank
    Box& root = engine::ui::Create("WebView");
    root.Owner().KeepAcrossScenes();
    auto* const canvas = root.Owner().Add<engine::ui::Canvas>();
    canvas->SetScaling(engine::ui::Canvas::Scaling::Expand);
    canvas->SetOrder(1001); // above all windows
    m_root = canvas;
    Box& box = engine::ui::Create("Box", &root);
    m_box = &box;
    m_frame = box.Owner().Add<engine::ui::Image>();
    m_frame->SetPicture(ReadPicture("1932800001"));
    m_frame->SetKind(engine::ui::ImageKind::Sliced);
    Box& close = engine::ui::Create("Close", &box);
    close.SetAnchor({1, 1});
    close.SetPivot({1, 1});
    close.SetPosition({-7, -4});
    close.SetSize({32, 21});
    m_close = close.Owner().Add<engine::ui::Image>();
    // A finger needs more room than the picture has: over the box's corner, down to the page.
    Box& finger = engine::ui::Create("Finger", &close);
    finger.SetSize({64, 52});
    finger.SetPosition({-16, 26});
    finger.Owner().Add<engine::ui::Graphic>()->SetColour(glm::vec4(0));
    auto* const button = close.Owner().Add<CloseButton>();
    button->SetPictures(*m_close, ReadPicture("1932800012"), ReadPicture("1932800014"));
    button->onClick = [this] {
        SendEvent(WebBoxEvent_CallBack, "OnBtnCloseLButtonUp");
        CloseWebBox();
    };
    root.Owner().SetActive(false);

    mWebInited = false;
    mName.clear();
    m_page = engine::PageView::Open({.ready =
                                         [this] {
                                             mWebInited = true;
                                             CDebug::Log("WebInit");
                                             if (const auto script =
                                                     common::ReadFile(PathUtility::GetStreamAssetPath("JS/WebView.js")))
                                                 m_page->RunEverywhere(*script);
                                             if (!mName.empty())
                                                 Load();
                                         },
                                     .addressChanged = [this](const std::string& address) { OnAddress(address); },
                                     .progress =
                                         [this](float progress) {
                                             mWebProgress = progress;
                                             if (progress == 1)
                                                 SendEvent(WebBoxEvent_NavComplete, "ok");
                                         },
                                     .failed = [this] { SendEvent(WebBoxEvent_NavComplete, "naverr"); },
                                     .message = [this](const std::string& type, const std::string& value,
                                                       const std::string& from) { OnMessage(type, value, from); }});
}

void GWebBoxMgr::NewWebBox(const std::string& name, glm::vec2 place, glm::vec2 size, std::string address,
                           std::string_view options, CallBack callBack)
{
    Open(name, place, size, address, options, std::move(callBack), true);
}

// Whether the game wants the page, or only another page does.
void GWebBoxMgr::Open(const std::string& name, glm::vec2 place, glm::vec2 size, const std::string& address,
                      std::string_view options, CallBack callBack, bool isGames)
{
    Build();
    mUrl = WithScheme(address);
    m_opened = isGames ? mUrl : std::string();
    if (name != mName) {
        mName = name;
        mCallBack = std::move(callBack);
        ReadOptions(options);
        SendEvent(WebBoxEvent_Create);
    }
    m_frame->SetEnabled(!m_NoBorder);
    m_close->Owner().SetActive(!m_NoBorder);
    MoveWindow(place, size);
    if (m_AutoResize)
        SetSize(glm::vec2(kDefaultSize));
    ShowWebBox();
    Load();
}

// Others are for windows of a desktop.
void GWebBoxMgr::ReadOptions(std::string_view options)
{
    m_AutoResize = true;
    m_ResizeOnce = m_NoBorder = false;
    m_magnet = kMiddle;
    mHttpHeaders.clear();
    constexpr std::string_view kHeaders = "HTTPHeader=";
    for (const std::string_view option : common::Split(options, '|')) {
        if (option == "AutoResize")
            m_AutoResize = true;
        else if (option == "NoAutoResize")
            m_AutoResize = m_ResizeOnce = false;
        else if (option == "ResizeOnce")
            m_ResizeOnce = true;
        else if (option == "NoBorder")
            m_NoBorder = true;
        else if (option == "WebBoxMagnetLeft")
            m_magnet.x = 0;
        else if (option == "WebBoxMagnetRight")
            m_magnet.x = 1;
        else if (option == "WebBoxMagnetTop")
            m_magnet.y = 1;
        else if (option == "WebBoxMagnetBottom")
            m_magnet.y = 0;
        if (!option.starts_with(kHeaders))
            continue;
        const nlohmann::json headers = nlohmann::json::parse(option.substr(kHeaders.size()), nullptr, false);
        if (headers.is_object())
            for (const auto& [name, value] : headers.items())
                mHttpHeaders[name] = TextOf(headers, name.c_str());
    }
}

void GWebBoxMgr::MoveWindow(glm::vec2 place, glm::vec2 size)
{
    m_box->SetAnchor(m_magnet);
    m_box->SetPivot(m_magnet);
    m_box->SetPosition(place);
    if (!m_AutoResize)
        SetSize(size);
}

void GWebBoxMgr::SetSize(glm::vec2 size)
{
    if (!m_NoBorder)
        size = glm::max(size + glm::vec2(kPadL + kPadR, kPadT + kPadB), glm::vec2(kMinSide));
    m_box->SetSize(glm::min(size, m_root->Size()));
    const engine::Rect area = m_box->Area();
    const float inside = m_NoBorder ? 0 : 1;
    glm::vec2 from, to;
    if (m_box->ToScreen(area.min + glm::vec2(kPadL, kPadB) * inside, from) &&
        m_box->ToScreen(area.max - glm::vec2(kPadR, kPadT) * inside, to))
        m_page->Place(from, to);
}

void GWebBoxMgr::ShowWebBox()
{
    if (!m_root)
        return;
    if (!m_root->Owner().IsActive()) {
        m_root->Owner().SetActive(true);
        SendEvent(WebBoxEvent_Open);
    }
    m_page->Show(true);
}

void GWebBoxMgr::CloseWebBox()
{
    if (!m_root || !m_root->Owner().IsActive())
        return;
    m_root->Owner().SetActive(false);
    m_page->Show(false);
    mName.clear(); // before the event, which may open another page
    SendEvent(WebBoxEvent_Close);
}

bool GWebBoxMgr::GetWebBox(std::string_view name) const
{
    return !(mName.empty() && mUrl.empty()) && mName == name;
}

void GWebBoxMgr::LoadUrl(std::string address)
{
    Build();
    mUrl = m_opened = WithScheme(std::move(address));
    Load();
}

void GWebBoxMgr::Load()
{
    mWebProgress = 0;
    if (mWebInited) {
        // Only the game's own pages may see and hear.
        m_page->AllowCamera(IsTrusted(mUrl) || mUrl == m_opened);
        m_page->Load(mUrl, mHttpHeaders);
    }
    SendEvent(WebBoxEvent_GoUrl, mUrl);
    CDebug::Log("WebView LoadUrl: {0}", engine::PublicAddress(mUrl));
}

bool GWebBoxMgr::RunJavaScript(const std::string& script)
{
    if (!mWebInited || mWebProgress != 1)
        return false;
    m_page->Run(script);
    return true;
}

void GWebBoxMgr::SendEvent(WebBoxEvent event, const std::string& info)
{
    if (const CallBack call = mCallBack) // it may open another box
        call(event, std::string(mName), info);
}

// ---- What the page does

void GWebBoxMgr::OnAddress(const std::string& address)
{
    constexpr std::string_view kApps[] = {"weixin://", "alipays://", "alipay://", "mailto://", "tel://"};
    if (address.empty())
        return;
    if (std::ranges::any_of(kApps, [&](std::string_view scheme) { return address.starts_with(scheme); })) {
        PlatformSDK::Call("LoadUrlWithScheme", {address});
        mUrl.clear();
        m_page->Load("about:blank", {});
    }
    CDebug::Log("UrlChanged：{0}", engine::PublicAddress(address));
}

bool GWebBoxMgr::MayLogIn(const std::string& from) const
{
    const Place page = PlaceOf(from);
    return IsTrusted(from) || (!page.origin.empty() && page.origin == PlaceOf(m_opened).origin);
}

void GWebBoxMgr::LogIn(const std::string& user, const std::string& token)
{
    const GUIFormManager& forms = GUIFormManager::Instance();
    if (!forms.GetByName("LoginGUI") && !forms.GetByName("ServerSelect"))
        return;
    GameStatus& status = GameStatus::Instance();
    status.autoLogin = true;
    status.m_UserNameStr = user;
    status.m_UserTockenStr = token;
    status.m_PlatformName = "rj_mobile";
    SendEvent(WebBoxEvent_WeChatLoginAck, token);
    CloseWebBox();
}

void GWebBoxMgr::OnMessage(const std::string& type, const std::string& value, const std::string& from)
{
    CDebug::Log("WebMessage:_Type={0} from {1}", type, engine::PublicAddress(from));
    std::vector<std::string> parts;
    for (const std::string_view part : common::Split(value, '|'))
        parts.emplace_back(part);
    const auto number = [&](size_t i) { return common::WholeNumber<float>(parts[i]).value_or(0); };
    const size_t count = parts.size();
    if (type == "CloseWindow") {
        CloseWebBox();
    } else if (type == "WebCmd" && count <= 2) {
        const std::string command = common::SmallLetters(parts[0]);
        if (command == "close")
            CloseWebBox();
        else if (command == "runluastring" && count == 2 && !parts[1].empty() && IsTrusted(from))
            LuaTask::Instance().AddTask(parts[1], 0, 1);
    } else if (type == "AutoSize" && count == 2) {
        if (m_AutoResize)
            SetSize({number(0), number(1)});
        m_AutoResize = m_AutoResize && !m_ResizeOnce;
    } else if (type == "NewWindow" && count == 2) {
        Open(parts[0], {0, 0}, {300, 300}, parts[0], parts[1], {}, false);
    } else if (type == "NewWindowWithRect" && count == 6) {
        Open(parts[0], {number(1), number(2)}, {number(3), number(4)}, parts[5], "", {}, false);
    } else if (type == "MoveWindow" && count == 4) {
        MoveWindow({number(0), number(1)}, {number(2), number(3)});
    } else if (type == "OpenUrlUseIE" && count == 1) {
        Tools::OpenUrl(parts[0]);
    } else if (type == "WebBoxCallBack" && count == 1) {
        SendEvent(WebBoxEvent_CallBack, parts[0]);
    } else if (type == "WebRegiste" && count == 1 && !parts[0].empty() && MayLogIn(from)) {
        SendEvent(WebBoxEvent_WeRegiste, parts[0]);
        CloseWebBox();
    } else if (type == "WebLogin" && count == 2 && !parts[0].empty() && !parts[1].empty() && MayLogIn(from)) {
        LogIn(parts[0], parts[1]);
    }
}
