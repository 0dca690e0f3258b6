#include "engine/assets/object_template.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <cstring>

namespace engine {
namespace {

using Json = nlohmann::json;

constexpr size_t HeadSize = 12, ChunkHeadSize = 8;
constexpr uint32_t FileMark = 0x46546c67, TextMark = 0x4e4f534a; // "glTF", "JSON"

uint32_t NumberAt(const std::string& bytes, size_t at)
{
    uint32_t number;
    std::memcpy(&number, bytes.data() + at, sizeof number);
    return number;
}

template <size_t Count>
std::array<float, Count> Numbers(const Json& node, const char* member, std::array<float, Count> otherwise)
{
    const auto found = node.find(member);
    return found != node.end() ? found->get<std::array<float, Count>>() : otherwise;
}

GltfTree::Node ReadNode(const Json& from)
{
    GltfTree::Node node;
    node.name = from.value("name", "");
    const auto [x, y, z] = Numbers<3>(from, "translation", {0, 0, 0});
    node.position = {x, y, -z}; // the file's z points the other way
    const auto [rx, ry, rz, rw] = Numbers<4>(from, "rotation", {0, 0, 0, 1});
    node.rotation = glm::quat(rw, -rx, -ry, rz);
    const auto [sx, sy, sz] = Numbers<3>(from, "scale", {1, 1, 1});
    node.scale = {sx, sy, sz};
    node.children = from.value("children", std::vector<int>());
    const Json extras = from.value("extras", Json::object());
    if (extras.is_object()) {
        node.tag = extras.value("tag", "");
        node.layer = extras.value("layer", 0);
        node.active = extras.value("active", true);
    }
    return node;
}

constexpr int MostLevels = 200;

int LevelsBelow(const GltfTree& tree, int node, int level = 1)
{
    int deepest = level;
    for (const int child : tree.nodes[size_t(node)].children)
        if (deepest <= MostLevels)
            deepest = std::max(deepest, LevelsBelow(tree, child, level + 1));
    return deepest;
}

// Every node hangs in at most one place, so nothing goes round in a circle.
bool IsTree(const GltfTree& tree)
{
    std::vector<int> uses(tree.nodes.size());
    const auto use = [&](int node) { return node >= 0 && size_t(node) < uses.size() && ++uses[size_t(node)] == 1; };
    for (const int root : tree.roots)
        if (!use(root))
            return false;
    for (const GltfTree::Node& node : tree.nodes)
        for (const int child : node.children)
            if (!use(child))
                return false;
    return std::ranges::all_of(tree.roots, [&](int root) { return LevelsBelow(tree, root) <= MostLevels; });
}

} // namespace

bool GltfTree::Read(std::string file, std::string& why)
{
    why = "it is no binary glTF 2";
    if (file.size() < HeadSize + ChunkHeadSize || NumberAt(file, 0) != FileMark || NumberAt(file, 4) != 2 ||
        NumberAt(file, HeadSize + 4) != TextMark)
        return false;
    const size_t from = HeadSize + ChunkHeadSize, size = NumberAt(file, HeadSize);
    if (size > file.size() - from) {
        why = "it is cut";
        return false;
    }
    try {
        const Json text = Json::parse(std::string_view(file).substr(from, size));
        for (const Json& node : text.value("nodes", Json::array()))
            nodes.push_back(ReadNode(node));
        if (const auto scenes = text.find("scenes"); scenes != text.end())
            roots = scenes->at(text.value("scene", size_t(0))).value("nodes", std::vector<int>());
    } catch (const Json::exception& error) {
        why = error.what();
        return false;
    }
    why = "its nodes are no tree";
    bytes = std::move(file);
    return IsTree(*this);
}

GameObject* GltfTree::Make(int index, GameObject* parent) const
{
    const Node& node = nodes[size_t(index)];
    GameObject* object = GameObject::Create(node.name, parent);
    object->SetActive(false); // nothing wakes before it is whole
    object->tag = node.tag;
    object->layer = node.layer;
    object->Place().SetPosition(node.position);
    object->Place().SetRotation(node.rotation);
    object->Place().SetScale(node.scale);
    if (addParts)
        addParts(*this, index, *object);
    for (const int child : node.children)
        Make(child, object);
    object->SetActive(node.active);
    return object;
}

std::shared_ptr<ObjectTemplate> ObjectTemplate::FromFile(std::string name, std::string bytes, std::string& why)
{
    auto made = std::make_shared<ObjectTemplate>();
    made->m_name = std::move(name);
    return made->m_tree.Read(std::move(bytes), why) ? made : nullptr;
}

GameObject* ObjectTemplate::Make(GameObject* parent) const
{
    if (m_tree.roots.size() == 1) {
        GameObject* object = m_tree.Make(m_tree.roots[0], parent);
        object->SetName(m_name);
        return object;
    }
    GameObject* object = GameObject::Create(m_name, parent);
    for (const int root : m_tree.roots)
        m_tree.Make(root, object);
    return object;
}

std::shared_ptr<AnimationClip> AnimationClip::FromFile(std::string name, std::string bytes, std::string& why)
{
    auto made = std::make_shared<AnimationClip>();
    made->m_name = std::move(name);
    return made->m_tree.Read(std::move(bytes), why) ? made : nullptr;
}

} // namespace engine
