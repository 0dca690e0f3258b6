#include "sample/pages/page_parts.h"

#include "game/framework/managers.h"
#include "game/gui/gui_form_manager.h"
#include "game/gui/ui_manager.h"
#include "game/index/font_config.h"
#include "game/login/age_limit.h"
#include "game/login/select_role_scene.h"
#include "game/login/server_select.h"
#include "game/net/net_manager.h"
#include "game/resources/load_screen.h"
#include "game/resources/resource_manager.h"
#include "game/scene/main_camera.h"
#include "game/scene/sound_manager.h"

#include "engine/core/world.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"

namespace sample {

using engine::ui::Box;
using engine::ui::Image;
using engine::ui::Text;

constexpr int64_t kKnob = 1900001108;

engine::Routine TakeScreen()
{
    const auto isReady = [] {
        return Managers::UI() && Managers::UI()->GetDeskTopM() && !LoadScreen::Instance().IsShown();
    };
    co_await engine::Until(isReady);
    Managers::Net()->Disconnect(); // whoever is remembered would log in behind the page
    GUIFormManager::Instance().CloseClass<ServerSelect>();
    GUIFormManager::Instance().CloseClass<AgeLimit>();
    SelectRoleSceneManager::Instance().Release();
    Managers::Sound()->StopAll();
    for (const char* name : {"Scene", "Login", "Timeline_Login", "Timeline_Camera", "ScenePersistent"})
        if (engine::GameObject* const part = engine::World::The().Find(name))
            part->Destroy();
}

void BringOwnCamera()
{
    if (MainCamera* const camera = MainCamera::Current())
        camera->EnableSceneCamera(false);
    if (engine::GameObject* const light = engine::World::The().Find("RoleDirectionalLight"))
        light->SetActive(false);
}

Box& AddBox(std::string_view name, Box& parent, glm::vec2 corner, glm::vec2 size)
{
    Box& box = engine::ui::Create(name, &parent);
    box.SetPosition({corner.x, -corner.y});
    box.SetSize(size);
    return box;
}

void AddFrame(Box& box, int64_t picture)
{
    Image* image = box.Owner().Add<Image>();
    image->SetKind(engine::ui::ImageKind::Sliced);
    image->SetColour(glm::vec4(0));
    ResourceManager::Instance().LoadAssetAsync<engine::Sprite>(
        picture, [image = engine::Ref<Image>(image)](int64_t, std::shared_ptr<engine::Sprite> loaded) {
            if (!image || !loaded)
                return;
            image->SetPicture(std::move(loaded));
            image->SetColour(glm::vec4(1));
        });
}

Text* AddText(Box& box, std::string_view text, const char* font)
{
    Text* shown = engine::ui::Create("Text", &box).Owner().Add<Text>();
    shown->Box().FillParent();
    shown->isPointerTarget = false;
    shown->SetAlign(engine::ui::Align::MiddleCentre);
    const FontInfo* info = FontCfgDataPool::Instance().Get(font);
    if (info && info->GetFont()) {
        shown->SetFont(info->GetFont()->shared_from_this());
        shown->SetFontSize(info->FontWidth);
    }
    shown->SetString(text);
    return shown;
}

void AddButton(std::string_view name, Box& parent, glm::vec2 corner, glm::vec2 size, std::string_view text,
               std::function<void()> press)
{
    Box& box = AddBox(name, parent, corner, size);
    AddFrame(box, kKnob);
    box.Owner().Add<engine::ui::Button>()->onClick = std::move(press);
    AddText(box, text, "system");
}

} // namespace sample
