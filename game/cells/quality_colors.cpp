#include "game/cells/quality_colors.h"

#include "common/json.h"

#include <map>

using nlohmann::json;

namespace {

auto& Colors()
{
    static std::map<std::string, QualityColorImageData, std::less<>> colors;
    return colors;
}

double NumberOf(const json& value)
{
    if (value.is_number())
        return value.get<double>();
    return value.is_string() ? std::atof(value.get_ref<const std::string&>().c_str()) : 0;
}

int64_t IdOf(const json& value)
{
    if (value.is_number_integer())
        return value.get<int64_t>();
    return value.is_string() ? std::atoll(value.get_ref<const std::string&>().c_str()) : int64_t(NumberOf(value));
}

// Picture, how its numbers count, width, height.
void ReadImage(const json& list, QualityColorData& image)
{
    constexpr std::pair<const char*, QualityColorType> kTypes[] = {
        {"ctrl_scale_factor", QualityColorType::ctrl_scale_factor},
        {"image_scale_factor", QualityColorType::image_scale_factor},
        {"size", QualityColorType::size}};
    if (list.size() > 0)
        image.image = IdOf(list[0]);
    if (list.size() > 1)
        for (const auto& [name, type] : kTypes)
            if (list[1] == name)
                image.type = type;
    if (list.size() > 2)
        image.width = NumberOf(list[2]);
    if (list.size() > 3)
        image.height = NumberOf(list[3]);
}

} // namespace

const QualityColorImageData* QualityColors::Get(std::string_view color)
{
    const auto found = Colors().find(color);
    return found == Colors().end() ? nullptr : &found->second;
}

void QualityColors::Set(std::string_view color, int64_t frame, int64_t background)
{
    QualityColorImageData data;
    data.rect_image.image = frame;
    data.bg_image.image = background;
    Colors().insert_or_assign(std::string(color), data);
}

std::string QualityColors::SetFromJson(std::string_view text)
{
    if (text.empty() || text == "{}")
        return "_JsonItem is null";
    json data;
    try {
        data = json::parse(text);
    } catch (const json::exception& error) {
        return error.what();
    }
    if (!data.is_object())
        return "_JsonItem is not object";
    const auto colors = data.find("color");
    if (colors == data.end() || !colors->is_array())
        return "color类型不对";
    for (const json& color : *colors) {
        if (!color.is_object())
            return "color元素类型不对";
        const auto id = color.find("id");
        if (id == color.end() || !id->is_string())
            return "id类型不对";
        const std::string& name = id->get_ref<const std::string&>();
        if (name.empty())
            continue;
        QualityColorImageData images;
        for (const auto& [key, image] :
             {std::pair("rect_image", &images.rect_image), std::pair("bg_image", &images.bg_image)}) {
            const auto list = color.find(key);
            if (list == color.end() || !list->is_array())
                return std::string(key) + "类型不对";
            ReadImage(*list, *image);
        }
        Colors().insert_or_assign(name, images);
    }
    return {};
}
