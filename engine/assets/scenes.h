// Scenes out of bundles. A scene can be loaded while a bundle that holds it is.
//
//     std::shared_ptr<SceneLoad> load = Scenes::Load("0100000001", false);
//     co_await Done(load);
//     if (!load->error.empty()) ...
//
// Main thread only.
#pragma once

#include "engine/assets/object_template.h"
#include "engine/core/clock.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

class SceneAsset {
public:
    // Any thread. None with a text that says what is wrong.
    static std::shared_ptr<SceneAsset> FromFile(std::string name, std::string bytes, std::string& why);

    const std::string& Name() const { return m_name; }
    const GltfTree& Tree() const { return m_tree; }

private:
    std::string m_name;
    GltfTree m_tree;
};

class SceneLoad {
public:
    bool IsDone() const { return m_isDone; }
    float Progress() const { return m_isDone ? 1.f : m_progress; }
    std::string error; // when it is done; empty when the scene is there

private:
    friend class Scenes;
    bool m_isDone = false;
    float m_progress = 0;
};

class Scenes {
public:
    static constexpr std::string_view kExtension = ".scene"; // of scenes among the assets

    // Unless it is additive, everything that doesn't stay across scenes goes first. A load that another one overtakes
    // ends with an error.
    static std::shared_ptr<SceneLoad> Load(std::string_view name, bool additive);
    static bool IsLoaded(std::string_view name);
    // The objects go at the end of the frame.
    static void Unload(std::string_view name);
    // Of the last one that wasn't additive; empty before.
    static const std::string& Current();
    // What it brought, as far as it is still there.
    static std::vector<GameObject*> RootsOf(std::string_view name);

private:
    static Routine Run(std::shared_ptr<SceneLoad> load, std::string name, bool additive, uint32_t number);
};

} // namespace engine
