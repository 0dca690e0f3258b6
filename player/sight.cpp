#include "player/sight.h"

#include "engine/core/world.h"

namespace player {
namespace {

using engine::GameObject;

GameObject* FindBelow(GameObject* object, std::string_view path)
{
    if (!object->IsActiveInTree())
        return nullptr;
    const size_t slash = path.find('/');
    if (object->Name() == path.substr(0, slash)) {
        if (slash == std::string_view::npos)
            return object;
        for (size_t i = 0; i < object->ChildCount(); ++i)
            if (GameObject* found = FindBelow(object->Child(i), path.substr(slash + 1)))
                return found;
    }
    for (size_t i = 0; i < object->ChildCount(); ++i)
        if (GameObject* found = FindBelow(object->Child(i), path))
            return found;
    return nullptr;
}

template <class Visit>
void EachText(const GameObject& object, Visit visit)
{
    if (!object.IsActiveInTree())
        return;
    for (const auto& component : object.Components())
        if (component->IsLive())
            if (const std::string text = component->ShownText(); !text.empty())
                visit(text);
    for (size_t i = 0; i < object.ChildCount(); ++i)
        EachText(*object.Child(i), visit);
}

} // namespace

GameObject* FindVisible(std::string_view path)
{
    engine::World& world = engine::World::The();
    for (size_t i = 0; i < world.RootCount(); ++i)
        if (GameObject* found = FindBelow(world.Root(i), path))
            return found;
    return nullptr;
}

std::optional<glm::vec2> MiddleOf(std::string_view path)
{
    if (const GameObject* object = FindVisible(path))
        for (const auto& component : object->Components())
            if (const std::optional<glm::vec4> area = component->ScreenArea())
                return glm::vec2(area->x + area->z / 2, area->y + area->w / 2);
    return std::nullopt;
}

bool Shows(std::string_view path, std::string_view text)
{
    bool shows = false;
    if (const GameObject* object = FindVisible(path))
        EachText(*object, [&](const std::string& shown) { shows |= shown.find(text) != std::string::npos; });
    return shows;
}

std::string TextsOf(std::string_view path)
{
    std::string all;
    if (const GameObject* object = FindVisible(path))
        EachText(*object, [&](const std::string& shown) { all += (all.empty() ? "\"" : ", \"") + shown + "\""; });
    return all.empty() ? "nothing" : all;
}

} // namespace player
