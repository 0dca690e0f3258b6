#include "game/gui/ui_utility.h"

#include "game/gui/app_delegate.h"
#include "game/resources/shader_asset.h"

#include <unordered_map>

namespace {

const UIUtility::Material& Made(UIUtility::Material& material, std::string_view shader)
{
    if (!material)
        if (const std::string name = ShaderAsset::Instance().LoadFile(shader); !name.empty())
            material = engine::Material::Create(name);
    return material;
}

std::unordered_map<int, UIUtility::Material> s_colourEffects;

} // namespace

glm::vec2 UIUtility::GetLocalPosition(glm::vec2 pixel)
{
    return AppDelegate::ConvertToUI(pixel.x, float(AppDelegate::HARDWARE_HEIGHT) - pixel.y);
}

const UIUtility::Material& UIUtility::GetGrayMat()
{
    static Material material;
    return Made(material, "UI/SpriteGray");
}

void UIUtility::SetUIGray(engine::ui::Graphic& image, bool gray)
{
    const Material& material = GetGrayMat();
    if (!gray)
        RemoveMaterial(image, material);
    else if (material)
        image.SetMaterial(material);
}

void UIUtility::RemoveMaterial(engine::ui::Graphic& graphic, const Material& material)
{
    if (HasMaterial(graphic, material))
        graphic.SetMaterial(nullptr);
}

const UIUtility::Material& UIUtility::GetColorEffectMat(int key)
{
    return Made(s_colourEffects[key], "UI/ColorAdjustEffect");
}

void UIUtility::SetUIColorEffect(engine::ui::Graphic& image, float brightness, float saturation, float contrast,
                                 int key)
{
    const Material& material = GetColorEffectMat(key);
    if (!material)
        return;
    image.SetMaterial(material);
    material->Set("_Brightness", brightness);
    material->Set("_Saturation", saturation);
    material->Set("_Contrast", contrast);
}

void UIUtility::RemoveUIColorEffect(engine::ui::Graphic& graphic, int key)
{
    if (const auto found = s_colourEffects.find(key); found != s_colourEffects.end())
        RemoveMaterial(graphic, found->second);
}
