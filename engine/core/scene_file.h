// Scenes as text: which objects there are at the start and which behaviours they carry.
//
//     {"library": "halvric", "objects": [{"name": "Main", "tag": "", "active": true,
//         "components": [{"type": "GameMain", "fields": {"UseTestResouce": false}}], "children": []}]}
#pragma once

#include "engine/core/game_object.h"

#include <memory>
#include <string>
#include <string_view>

namespace engine {

// Makes components that are known by name only.
class ComponentTypes {
public:
    using Make = Component* (*)(GameObject& owner);
    static void Register(std::string_view name, Make make);
    static Make Find(std::string_view name);
};

// At file scope: ENGINE_COMPONENT(GameMain)
#define ENGINE_COMPONENT(Type)                                                                                         \
    [[maybe_unused]] static const bool s_registered##Type = [] {                                                       \
        engine::ComponentTypes::Register(                                                                              \
            #Type, [](engine::GameObject& owner) -> engine::Component* { return owner.Add<Type>(); });                 \
        return true;                                                                                                   \
    }();

// The library that the scene's behaviours are in; empty when none is named. Fails with an error text.
std::string SceneLibrary(std::string_view sceneText, std::string& error);

// Makes the scene's objects. Fields are set before the behaviours wake. Answers an error text, empty when all went
// well.
std::string LoadScene(std::string_view sceneText);

} // namespace engine
