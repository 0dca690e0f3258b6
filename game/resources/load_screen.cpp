#include "game/resources/load_screen.h"

#include "game/base/debug.h"
#include "game/index/font_config.h"
#include "game/session/cloud_mode.h"
#include "game/session/launcher_shared_data.h"
#include "game/session/server_list.h"
#include "game/util/files/path_utility.h"
#include "game/util/tables/load_manager.h"
#include "game/util/values/number_text.h"

#include "common/file.h"
#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/core/main_thread.h"
#include "engine/core/random.h"
#include "engine/core/workers.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

#include <pugixml.hpp>

namespace {

using engine::ui::Box;

constexpr glm::vec2 kDesign(1280, 720);
constexpr glm::vec2 kMiddle(0.5f);
constexpr int kBarWidth = 666;
constexpr int kFadeStep = 3;
constexpr int kSparkleCount = 8;
constexpr uint64_t kSparkleTime = 50; // milliseconds
constexpr const char* kPictures = "GUIRes/Start/";
constexpr const char* kNotice =
    "抵制不良游戏 拒绝盗版游戏 注意自我保护 谨防受骗上当 适度游戏益脑 沉迷游戏伤身 合理安排时间 享受健康生活";

constexpr glm::vec4 kRed(1, 0, 0, 1), kWhite(1), kDim(0x8c / 255.f, 0x83 / 255.f, 0x78 / 255.f, 1);

// The server area's own picture, else the one that came with the application.
std::string FindPicture(const std::string& id)
{
    for (const char* ending : {".png", ".jpg"})
        if (std::string path = PathUtility::GetExtraPath(kPictures + id + ending); std::filesystem::exists(path))
            return path;
    return PathUtility::GetStreamAssetPath(kPictures + id + ".png");
}

std::shared_ptr<engine::Sprite> ReadSprite(const std::string& path, engine::Picture picture)
{
    return engine::Sprite::FromTexture(engine::Texture::Create(path, std::move(picture)), kMiddle);
}

} // namespace

// ---- Setting up

void LoadScreen::OnInitialization()
{
    LauncherSharedData& launcher = LauncherSharedData::Instance();
    launcher.userResourceId = ServerList::Instance().GetSiteValue("m_UserResourceID");
    ParseNumber(ServerList::Instance().GetSiteValue("m_AreaID"), launcher.serverId);
    if (CloudMode::CloudUnRenderImages)
        return;
    Destory();
    engine::Shaders::RegisterFolder(PathUtility::GetStreamAssetPath("shaders")); // those of the bundles come later
    ReadSettings();
    Build();
}

void LoadScreen::ReadSettings()
{
    const std::string path = PathUtility::GetExtraPath("Setting/LoadingSetting.xml");
    const std::optional<std::string> text = common::ReadFile(path);
    if (!text)
        return;
    const std::pair<const char*, int*> numbers[] = {{"ProgressBackY", &m_settings.ProgressBackY},
                                                    {"ProgressBarY", &m_settings.ProgressBarY},
                                                    {"ProgressEffectX", &m_settings.ProgressEffectX},
                                                    {"ProgressEffectY", &m_settings.ProgressEffectY},
                                                    {"ProgressX", &m_settings.ProgressX},
                                                    {"StartEffectX", &m_settings.StartEffectX},
                                                    {"StretchBG", &m_settings.StretchBG}};
    pugi::xml_document document;
    document.load_buffer(text->data(), text->size());
    const pugi::xml_node values = document.child("LoadingSetting").first_child();
    for (const auto& [name, number] : numbers)
        if (!ParseNumber(values.attribute(name).value(), *number)) {
            CDebug::LogError("{}: {} is no number", path, name);
            return;
        }
}

engine::ui::Image* LoadScreen::AddImage(const char* name)
{
    Box& box = engine::ui::Create(name, &m_Canvas->Box());
    box.SetAnchor(kMiddle);
    box.SetPivot(kMiddle);
    engine::ui::Image* image = box.Owner().Add<engine::ui::Image>();
    image->isPointerTarget = false;
    image->SetEnabled(false); // until it has a picture
    return image;
}

engine::ui::Text* LoadScreen::AddText(const char* name, int size, const glm::vec4& colour)
{
    Box& box = engine::ui::Create(name, &m_Canvas->Box());
    box.SetAnchor(kMiddle);
    box.SetPivot(kMiddle);
    engine::ui::Text* text = box.Owner().Add<engine::ui::Text>();
    text->isPointerTarget = false;
    text->SetAlign(engine::ui::Align::MiddleCentre);
    text->SetFontSize(size);
    text->SetColour(colour);
    box.Owner().Add<engine::ui::Outline>();
    return text;
}

void LoadScreen::Build()
{
    Box& root = engine::ui::Create("Load_Root");
    root.Owner().KeepAcrossScenes();
    engine::ui::Canvas* canvas = root.Owner().Add<engine::ui::Canvas>();
    canvas->SetScaling(engine::ui::Canvas::Scaling::Expand, kDesign);
    canvas->SetOrder(1000);
    m_Canvas = canvas;

    m_Back = AddImage("Background");
    m_BarBack = AddImage("ProgressBg");
    m_Percent = AddImage("Progress");
    m_Percent->SetKind(engine::ui::ImageKind::Filled);
    m_Percent->SetFillAmount(0);
    m_Desc = AddText("ProgressText", 20, kWhite);
    m_Error = AddText("ErrorText", 20, kRed);
    m_Error->Box().SetSize({800, 30});
    m_Error->SetWraps(true);
    m_Warning = AddText("WarningText", 20, kRed);
    m_Notice = AddText("PublishInfo", 24, kDim);
    m_Notice->SetString(kNotice);
    m_Effect = AddImage("ProgressEffect");

    const std::pair<const char*, engine::Ref<engine::ui::Image>> pictures[] = {
        {"StartBack0", m_Back}, {"ProgressBack", m_BarBack}, {"ProgressBar", m_Percent}};
    for (const auto& [id, image] : pictures)
        Fetch(id, [image = image](const std::shared_ptr<engine::Sprite>& sprite) { Show(image, sprite); });
    // One picture of the server area's own, or an animation.
    const bool isStill = FindPicture("ProgressEffect").starts_with(PathUtility::GetExtraPath(""));
    m_sparkles.assign(isStill ? 1 : kSparkleCount, nullptr);
    for (size_t i = 0; i < m_sparkles.size(); ++i)
        Fetch(isStill ? "ProgressEffect" : "ProgressEffect" + std::to_string(i),
              [this, i](std::shared_ptr<engine::Sprite> sprite) {
                  if (i < m_sparkles.size())
                      m_sparkles[i] = std::move(sprite);
              });
    LoadManager::Instance().HasScreen = true;
}

void LoadScreen::Fetch(const std::string& id, std::function<void(std::shared_ptr<engine::Sprite>)> take)
{
    if (engine::Device::drawsNothing)
        return take(nullptr);
    engine::Workers::Run([path = FindPicture(id), take = std::move(take)]() mutable {
        std::string error = "it isn't there";
        const std::optional<std::string> bytes = common::ReadFile(path);
        std::optional<engine::Picture> picture = bytes ? engine::Picture::Decode(*bytes, error) : std::nullopt;
        engine::MainThread::Post(
            [path, take = std::move(take), error = std::move(error), picture = std::move(picture)]() mutable {
                if (!picture)
                    CDebug::LogWarning("{}: {}", path, error);
                take(picture ? ReadSprite(path, std::move(*picture)) : nullptr);
            });
    });
}

void LoadScreen::Show(const engine::Ref<engine::ui::Image>& image, const std::shared_ptr<engine::Sprite>& sprite)
{
    if (!image)
        return;
    image->SetPicture(sprite);
    image->SetEnabled(sprite != nullptr);
    if (sprite)
        image->Box().SetSize(glm::floor(sprite->Size() + 0.5f));
}

void LoadScreen::Destory()
{
    if (m_Canvas)
        m_Canvas->Owner().Destroy();
    m_Canvas = nullptr;
    m_sparkles.clear();
    m_height = 0;
    m_next = nullptr;
    m_BackImage = m_FrontImage = 0;
    m_LastChangeBackTick = 0;
    m_ImageAlpha = 255;
    m_isChanging = false;
    LoadManager::Instance().HasScreen = false;
}

int LoadScreen::PercentWidth() const
{
    return m_Percent && m_Percent->Picture() ? int(m_Percent->Box().Size().x) : kBarWidth;
}

// ---- Each frame

void LoadScreen::Update()
{
    if (!m_Canvas)
        return;
    if (m_Canvas->Size().y != m_height)
        Place();
    ChangeBack();
    ScaleBack();
    ShowTexts();
    ShowPercent();
}

// Positions count from the middle, y upwards.
void LoadScreen::Place()
{
    m_height = m_Canvas->Size().y;
    const float bottom = -std::floor(m_height / 2);
    const auto place = [](const auto& part, float y) { part->Box().SetPosition({0, y}); };
    place(m_BarBack, bottom + 100 - float(m_settings.ProgressBackY));
    place(m_Percent, bottom + 110 - float(m_settings.ProgressBarY));
    place(m_Effect, bottom + 110 - float(m_settings.ProgressEffectY));
    place(m_Desc, bottom + 140);
    place(m_Error, 100);
    place(m_Warning, bottom + 170);
    place(m_Notice, bottom + 30);
}

void LoadScreen::ScaleBack()
{
    const glm::vec2 picture = m_Back->Box().Size(), window = m_Canvas->Size();
    if (picture.x <= 0 || picture.y <= 0)
        return;
    if (m_settings.StretchBG)
        m_Back->Box().SetScale(window / picture);
    else if (m_fitsWindow)
        m_Back->Box().SetScale(glm::vec2(std::min(window.x / picture.x, window.y / picture.y)));
    else
        m_Back->Box().SetScale(glm::vec2(std::max({window.x / kDesign.x, window.y / kDesign.y, 1.f})));
}

void LoadScreen::ShowTexts()
{
    const LoadManager& says = LoadManager::Instance();
    m_Desc->SetString(says.Text());
    m_Warning->SetString(says.WarningText());
    m_Error->SetString(says.ErrorText());
}

void LoadScreen::ShowPercent()
{
    const int width = PercentWidth();
    const float fill = float(m_settings.ProgressX) / float(width) + LoadManager::Instance().Percent();
    m_Percent->SetFillAmount(fill);

    const int end = int(fill * float(width));
    const size_t frame = m_sparkles.empty() ? 0 : engine::Clock::Milliseconds() / kSparkleTime % m_sparkles.size();
    const bool isSeen = m_settings.StartEffectX < end && !m_sparkles.empty() && m_sparkles[frame];
    m_Effect->SetEnabled(isSeen);
    if (!isSeen)
        return;
    Show(m_Effect, m_sparkles[frame]);
    m_Effect->Box().SetPosition(
        {float(end - width / 2 + m_settings.ProgressEffectX - 55), m_Effect->Box().Position().y});
}

void LoadScreen::UpdateBack(const std::function<int(const char* name, int otherwise)>& global)
{
    if (!m_Back)
        return;
    m_ChangeBackPictureTime = uint32_t(std::max(global("ChangeBackPictureTime", 15000), 0));
    m_BackPictureNum = global("BackPictureNum", 0);
    m_fitsWindow = global("StartBackImageAutoFit", 0);
    m_MaxBackImageCount = global("LoadingImageCount", 2);
    if (m_BackPictureNum > 0)
        BeginChange(0);
}

void LoadScreen::BeginChange(int next)
{
    m_isChanging = true;
    m_next = nullptr;
    m_FrontImage = next;
    Fetch("StartBack" + std::to_string(next), [this, next](std::shared_ptr<engine::Sprite> sprite) {
        if (next != m_FrontImage)
            return;
        m_isChanging = sprite != nullptr; // without one the present picture stays
        m_next = std::move(sprite);
    });
}

// The next picture is fetched while the present one fades.
void LoadScreen::ChangeBack()
{
    if (m_MaxBackImageCount < 2)
        return;
    const uint64_t now = engine::Clock::Milliseconds();
    if (m_LastChangeBackTick == 0)
        m_LastChangeBackTick = now;
    if (!m_isChanging && m_ImageAlpha == 255) {
        if (now - m_LastChangeBackTick <= m_ChangeBackPictureTime)
            return;
        m_LastChangeBackTick = now;
        // Any other than the present one.
        const int step = m_BackPictureNum > 0 ? 1 : engine::Random::Int(1, m_MaxBackImageCount - 1);
        BeginChange((m_BackImage + step) % (m_BackPictureNum > 0 ? m_BackPictureNum : m_MaxBackImageCount));
    }
    if (!m_isChanging) {
        m_ImageAlpha = 255;
    } else if (m_BackPictureNum < 1 && m_ImageAlpha > 0) {
        m_ImageAlpha = std::max(m_ImageAlpha - kFadeStep, 0);
    } else if (m_next) {
        Show(m_Back, std::exchange(m_next, nullptr));
        m_BackImage = m_FrontImage;
        m_ImageAlpha = 255;
        m_isChanging = false;
    }
    m_Back->SetColour({1, 1, 1, float(m_ImageAlpha) / 255});
}
