#include "game/windows/main/game_pad_config.h"

#include "common/json.h"
#include "game/base/debug.h"

#include <fmt/format.h>

#include <stdexcept>
#include <string_view>

namespace {

using nlohmann::json;

constexpr const char* kEntryNames[joystick_count][mode_count] = {{"single_walk", "single_run"},
                                                                 {"twin_walk", "twin_run"}};
constexpr const char* kImageNames[img_count] = {"button_mode", "bg_base", "game_pad", "joystick_tip", "arrow_tip"};

// An object of the text with the way to it, for messages.
struct Node {
    const json& value;
    std::string path;

    Node(const json& object, std::string itsPath) : value(object), path(std::move(itsPath))
    {
        if (!value.is_object())
            Refuse(path);
    }
    [[noreturn]] static void Refuse(const std::string& path) { throw std::invalid_argument(path + " 类型不对"); }

    template <class Call>
    void WithObject(const char* key, Call call) const
    {
        if (const auto found = value.find(key); found != value.end())
            call(Node(*found, path.empty() ? key : fmt::format("{}=>{}", path, key)));
    }
    template <class Call>
    void With(const char* key, bool (json::*fits)() const noexcept, Call call) const
    {
        const auto found = value.find(key);
        if (found == value.end())
            return;
        if (!((*found).*fits)())
            Refuse(fmt::format("{}=>{}", path, key));
        call(*found);
    }
    void Read(const char* key, float& to) const
    {
        With(key, &json::is_number, [&](const json& number) { to = number.get<float>(); });
    }
    void Read(const char* key, bool& to) const
    {
        With(key, &json::is_primitive, [&](const json& flag) {
            if (!flag.is_boolean() && !flag.is_number_integer())
                Refuse(fmt::format("{}=>{}", path, key));
            to = flag.is_boolean() ? flag.get<bool>() : flag.get<int64_t>() != 0;
        });
    }
};

void Read(const Node& node, imgConfig& image)
{
    node.With("img_id", &json::is_number_integer, [&](const json& id) { image.id = id.get<int64_t>(); });
    node.Read("img_scale", image.scale);
    node.With("img_opacity", &json::is_number_integer, [&](const json& opacity) {
        const auto value = opacity.get<int64_t>();
        if (value < 0 || value > 255)
            throw std::out_of_range(fmt::format("{}=>img_opacity {}", node.path, value));
        image.opacity = uint8_t(value);
    });
}

void Read(const Node& node, padRect& rect)
{
    node.Read("origin_x", rect.origin_pos.x);
    node.Read("origin_y", rect.origin_pos.y);
    node.Read("enable_x", rect.enable_pos.x);
    node.Read("enable_y", rect.enable_pos.y);
    node.Read("enable_w", rect.enable_size.x);
    node.Read("enable_h", rect.enable_size.y);
    rect.enable_size = glm::vec2(glm::ivec2(rect.enable_size));
    float start = -1;
    node.Read("drag_start", start);
    if (start >= 0)
        rect.drag_start_sq = start * start;
    node.Read("drag_radius", rect.drag_radius);
    node.Read("button_mode_pos_x", rect.button_mode_pos.x);
    node.Read("button_mode_pos_y", rect.button_mode_pos.y);
    node.Read("debug_mode", rect.debug_mode);
    node.Read("move_cancel_auto_attack", rect.move_cancel_auto_attack);
    node.Read("move_cancel_auto_pickup", rect.move_cancel_auto_pickup);
}

template <class Call>
void ForEachEntry(Call call)
{
    for (const pad_joystick joystick : {joystick_single, joystick_twin})
        for (const pad_mode mode : {mode_walk, mode_run})
            call(kEntryNames[joystick][mode], PadConfigs::Of(joystick, mode));
}

void Apply(const std::string& text)
{
    if (text.empty() || text == "{}")
        throw std::invalid_argument("Json is null");
    const json root = json::parse(text);
    if (!root.is_object())
        throw std::invalid_argument("Json is not object");
    const Node all(root, "");
    ForEachEntry([&](const char* name, PadConfig& config) {
        all.WithObject(name, [&](const Node& entry) {
            for (size_t i = 0; i < config.images.size(); ++i)
                entry.WithObject(kImageNames[i], [&](const Node& image) { Read(image, config.images[i]); });
        });
    });
    ForEachEntry([&](const char* name, PadConfig& config) {
        all.WithObject(name, [&](const Node& entry) {
            entry.WithObject("rect_config", [&](const Node& rect) { Read(rect, config.rect); });
        });
    });
}

constexpr imgConfig kBase{1942000034, 1.2f}, kKnob{1942000008, 0.9f, 180}, kArrow{1942000035, 1.4f};
constexpr imgConfig kWalks{1942000010, 1.1f, 180}, kRuns{1942000009, 1, 180};

padRect Zone(glm::vec2 origin, glm::vec2 size, glm::vec2 button)
{
    padRect rect;
    rect.origin_pos = origin;
    rect.enable_size = size;
    rect.button_mode_pos = button;
    rect.drag_start_sq = 50;
    rect.drag_radius = 90;
    return rect;
}

} // namespace

std::array<std::array<PadConfig, mode_count>, joystick_count> PadConfigs::s_all;

void PadConfigs::Reset()
{
    const padRect single = Zone({170, 175}, {290, 335}, {5, 35});
    s_all[joystick_single][mode_walk] = {{imgConfig{1942000027}, kBase, kKnob, kWalks, kArrow}, single};
    s_all[joystick_single][mode_run] = {{imgConfig{1942000028}, kBase, kKnob, kRuns, kArrow}, single};
    s_all[joystick_twin][mode_walk] = {
        {imgConfig{}, imgConfig{kBase.id}, imgConfig{kKnob.id, 0.75f, 180}, imgConfig{kWalks.id, 1, 180}, kArrow},
        Zone({105, 115}, {150, 160}, {0, 0})};
    s_all[joystick_twin][mode_run] = {{imgConfig{}, kBase, imgConfig{kKnob.id, 0.95f, 180}, kRuns, kArrow},
                                      Zone({220, 235}, {370, 370}, {0, 0})};
}

std::string PadConfigs::SetConfig(const std::string& json)
{
    try {
        Apply(json);
        return {};
    } catch (const std::exception& fault) {
        CDebug::Log("{0}", fault.what());
        return fault.what();
    }
}
