#include "engine/core/scene_file.h"

#include "common/json.h"
#include "engine/core/game_object.h"
#include "engine/core/log.h"

#include <map>

namespace engine {
namespace {

std::map<std::string, ComponentTypes::Make, std::less<>>& Types()
{
    static std::map<std::string, ComponentTypes::Make, std::less<>> types;
    return types;
}

void MakeObject(const Json& description, GameObject* parent)
{
    GameObject* object = GameObject::Create(description.at("name").get<std::string>(), parent);
    object->SetActive(false); // nothing wakes before its fields are set
    object->tag = description.value("tag", "");
    for (const Json& one : description.value("components", Json::array())) {
        const std::string type = one.at("type").get<std::string>();
        const ComponentTypes::Make make = ComponentTypes::Find(type);
        if (!make)
            throw std::runtime_error(fmt::format("{} names the unknown component {}", object->Path(), type));
        Component* component = make(*object);
        const Json fields = one.value("fields", Json::object());
        for (const auto& [name, value] : fields.items())
            if (!component->SetField(name, value))
                LogWarning("{} has no field {}", component->Describe(), name);
    }
    for (const Json& child : description.value("children", Json::array()))
        MakeObject(child, object);
    object->SetActive(description.value("active", true));
}

} // namespace

void ComponentTypes::Register(std::string_view name, Make make)
{
    Types()[std::string(name)] = make;
}

ComponentTypes::Make ComponentTypes::Find(std::string_view name)
{
    const auto found = Types().find(name);
    return found == Types().end() ? nullptr : found->second;
}

std::string SceneLibrary(std::string_view sceneText, std::string& error)
{
    const Json scene = Json::parse(sceneText, nullptr, false);
    if (!scene.is_object()) {
        error = "the scene is no JSON object";
        return {};
    }
    return scene.value("library", "");
}

std::string LoadScene(std::string_view sceneText)
{
    try {
        const Json scene = Json::parse(sceneText);
        for (const Json& object : scene.at("objects"))
            MakeObject(object, nullptr);
    } catch (const std::exception& error) {
        return error.what();
    }
    return {};
}

} // namespace engine
