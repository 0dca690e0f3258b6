// The loading screen of the start: a picture that changes now and then, a bar with a sparkle at its end, and what
// LoadManager says. It stands before the interface does, so it draws by itself. Main thread only.
//
//     LoadManager::Instance().SetPercent(0.3f);     // what it shows
//     LoadScreen::Instance().Destory();             // when the first scene is there
#pragma once

#include "game/base/singleton.h"

#include "engine/core/object.h"

#include <glm/vec4.hpp>

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
struct Sprite;
namespace ui {
class Canvas;
class Image;
class Text;
} // namespace ui
} // namespace engine

class LoadScreen : public Singleton<LoadScreen> {
public:
    void OnInitialization();
    bool IsShown() const { return bool(m_Canvas); }
    // Once a frame.
    void Update();
    // Takes what the scripts say about the background: `global` answers their number or truth value of that name.
    void UpdateBack(const std::function<int(const char* name, int otherwise)>& global);
    void Destory();

    // Of the bar, in units; 666 without one.
    int PercentWidth() const;

private:
    friend class Singleton<LoadScreen>;

    // Of "Setting/LoadingSetting.xml" of the server area.
    struct Settings {
        int ProgressBackY = 0, ProgressBarY = 0, ProgressEffectX = 0, ProgressEffectY = 0, ProgressX = 0,
            StartEffectX = 0, StretchBG = 0;
    };

    void ReadSettings();
    void Build();
    engine::ui::Text* AddText(const char* name, int size, const glm::vec4& colour);
    engine::ui::Image* AddImage(const char* name);
    static void Fetch(const std::string& id, std::function<void(std::shared_ptr<engine::Sprite>)> take);
    static void Show(const engine::Ref<engine::ui::Image>& image, const std::shared_ptr<engine::Sprite>& sprite);
    void Place();
    void ScaleBack();
    void ShowTexts();
    void ShowPercent();
    void ChangeBack();
    void BeginChange(int next);

    Settings m_settings;
    engine::Ref<engine::ui::Canvas> m_Canvas;
    engine::Ref<engine::ui::Image> m_Back, m_BarBack, m_Percent, m_Effect;
    engine::Ref<engine::ui::Text> m_Desc, m_Warning, m_Error, m_Notice;
    float m_height = 0; // of the canvas that things were placed on
    std::vector<std::shared_ptr<engine::Sprite>> m_sparkles;

    // The background: its pictures are "StartBack0" and so on.
    int m_MaxBackImageCount = 2;
    int m_BackPictureNum = 0; // above 0 they come in turn, else by chance and fading
    uint32_t m_ChangeBackPictureTime = 15000;
    bool m_fitsWindow = false;
    // As of now; a new screen begins anew.
    int m_BackImage = 0;  // shown
    int m_FrontImage = 0; // to come
    uint64_t m_LastChangeBackTick = 0;
    int m_ImageAlpha = 255;
    bool m_isChanging = false;
    std::shared_ptr<engine::Sprite> m_next;
};
