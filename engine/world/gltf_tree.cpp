#include "engine/world/gltf_tree.h"

#include "common/json.h"
#include "engine/core/device.h"
#include "engine/core/log.h"
#include "engine/core/scene_file.h"
#include "engine/gfx/texture.h"
#include "engine/world/animation.h"
#include "engine/world/model_renderer.h"
#include "engine/world/particles.h"

#include <glm/gtc/type_ptr.hpp>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <stdexcept>

namespace engine {
namespace {

constexpr size_t kHeadSize = 12, kChunkHeadSize = 8;
constexpr uint32_t kFileMark = 0x46546c67, kTextMark = 0x4e4f534a, kBytesMark = 0x004e4942; // "glTF", "JSON", "BIN"
constexpr float kLongestClip = 600;                                                         // seconds

uint32_t NumberAt(std::string_view bytes, size_t at)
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

// The file's z points the other way.
glm::vec3 Mirrored(const glm::vec3& position)
{
    return {position.x, position.y, -position.z};
}
glm::quat Mirrored(const glm::quat& rotation)
{
    return {rotation.w, -rotation.x, -rotation.y, rotation.z};
}

GltfTree::Node ReadNode(const Json& from)
{
    GltfTree::Node node;
    node.name = from.value("name", "");
    const auto [x, y, z] = Numbers<3>(from, "translation", {0, 0, 0});
    node.position = Mirrored(glm::vec3(x, y, z));
    const auto [rx, ry, rz, rw] = Numbers<4>(from, "rotation", {0, 0, 0, 1});
    node.rotation = Mirrored(glm::quat(rw, rx, ry, rz));
    const auto [sx, sy, sz] = Numbers<3>(from, "scale", {1, 1, 1});
    node.scale = {sx, sy, sz};
    node.children = from.value("children", std::vector<int>());
    node.mesh = from.value("mesh", -1);
    node.skin = from.value("skin", -1);
    const auto extras = from.find("extras");
    if (extras != from.end() && extras->is_object()) {
        node.tag = extras->value("tag", "");
        node.layer = extras->value("layer", 0);
        node.active = extras->value("active", true);
        node.extras = std::make_shared<const Json>(*extras);
    }
    return node;
}

constexpr int kMostLevels = 200;

int LevelsBelow(const GltfTree& tree, int node, int level = 1)
{
    int deepest = level;
    for (const int child : tree.nodes[size_t(node)].children)
        if (deepest <= kMostLevels)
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
    return std::ranges::all_of(tree.roots, [&](int root) { return LevelsBelow(tree, root) <= kMostLevels; });
}

} // namespace

// Reads what stands in the file's second chunk. Throws what is wrong.
struct GltfTree::Reader {
    const Json& text;
    std::string_view bytes;

    struct Values {
        size_t count = 0, width = 0;
        std::vector<float> numbers;
        float At(size_t i, size_t part) const { return part < width ? numbers[i * width + part] : 0; }
        template <class Vector>
        Vector As(size_t i) const
        {
            Vector vector(0.f);
            for (int part = 0; part < Vector::length(); ++part)
                vector[part] = At(i, size_t(part));
            return vector;
        }
    };

    std::string_view View(size_t index) const
    {
        const Json& view = text.at("bufferViews").at(index);
        const size_t from = view.value("byteOffset", size_t(0)), size = view.at("byteLength").get<size_t>();
        if (from > bytes.size() || size > bytes.size() - from)
            throw std::runtime_error("a part of it lies beyond its end");
        return bytes.substr(from, size);
    }

    Values Read(size_t index) const
    {
        const Json& accessor = text.at("accessors").at(index);
        const std::string type = accessor.at("type").get<std::string>();
        const int kind = accessor.at("componentType").get<int>();
        const size_t size = kind == 5126 || kind == 5125 ? 4 : kind == 5122 || kind == 5123 ? 2 : 1;
        Values values;
        values.count = accessor.at("count").get<size_t>();
        values.width = type == "SCALAR" ? 1 : type == "VEC2" ? 2 : type == "VEC3" ? 3 : type == "MAT4" ? 16 : 4;
        const size_t viewIndex = accessor.at("bufferView").get<size_t>();
        const std::string_view view = View(viewIndex);
        const size_t from = accessor.value("byteOffset", size_t(0));
        const size_t step = text["bufferViews"][viewIndex].value("byteStride", size * values.width);
        const size_t one = size * values.width;
        if (step < one || from > view.size() ||
            (values.count && (view.size() - from < one || (view.size() - from - one) / step < values.count - 1)))
            throw std::runtime_error("it has fewer values than it says");
        const bool isPart = accessor.value("normalized", false);
        values.numbers.reserve(values.count * values.width);
        for (size_t i = 0; i < values.count; ++i)
            for (size_t part = 0; part < values.width; ++part)
                values.numbers.push_back(Number(view.data() + from + i * step + part * size, kind, isPart));
        return values;
    }

    template <class T>
    static float As(const char* at, bool isPart)
    {
        T number;
        std::memcpy(&number, at, sizeof number);
        return isPart ? std::max(float(number) / float(std::numeric_limits<T>::max()), -1.f) : float(number);
    }
    static float Number(const char* at, int kind, bool isPart)
    {
        switch (kind) {
        case 5120:
            return As<int8_t>(at, isPart);
        case 5121:
            return As<uint8_t>(at, isPart);
        case 5122:
            return As<int16_t>(at, isPart);
        case 5123:
            return As<uint16_t>(at, isPart);
        case 5125:
            return As<uint32_t>(at, isPart);
        case 5126:
            return As<float>(at, false);
        default:
            throw std::runtime_error("its numbers are of an unknown kind");
        }
    }

    std::vector<uint32_t> ReadIndices(size_t index) const
    {
        const Json& accessor = text.at("accessors").at(index);
        if (accessor.at("componentType").get<int>() != 5125) {
            const Values values = Read(index);
            return {values.numbers.begin(), values.numbers.end()};
        }
        const Values counted = Read(index); // checks the room
        const std::string_view view = View(accessor.at("bufferView").get<size_t>());
        std::vector<uint32_t> indices(counted.count);
        if (!indices.empty())
            std::memcpy(indices.data(), view.data() + accessor.value("byteOffset", size_t(0)), indices.size() * 4);
        return indices;
    }

    // Corners are counted from `first`.
    void AddIndices(const Json& accessor, uint32_t first, size_t corners, std::vector<uint32_t>& indices,
                    std::vector<ModelMesh::Part>& parts) const
    {
        std::vector<uint32_t> own = ReadIndices(accessor.get<size_t>());
        own.resize(own.size() / 3 * 3);
        parts.push_back({uint32_t(indices.size()), uint32_t(own.size())});
        for (const uint32_t index : own) {
            if (index >= corners)
                throw std::runtime_error("a triangle has a corner that isn't there");
            indices.push_back(first + index);
        }
    }

    // With the corners that its triangles have.
    static std::shared_ptr<ModelMesh> Picked(const std::vector<ModelVertex>& all, std::vector<uint32_t> indices,
                                             std::vector<ModelMesh::Part> parts)
    {
        constexpr uint32_t kNone = ~0u;
        std::vector<uint32_t> places(all.size(), kNone);
        std::vector<ModelVertex> vertices;
        for (uint32_t& index : indices) {
            uint32_t& place = places[index];
            if (place == kNone) {
                place = uint32_t(vertices.size());
                vertices.push_back(all[index]);
            }
            index = place;
        }
        return std::make_shared<ModelMesh>(std::move(vertices), std::move(indices), std::move(parts));
    }

    Mesh ReadMesh(const Json& mesh) const
    {
        if (Device::drawsNothing) { // who sees nothing meets nothing either
            std::vector<int> materials;
            for (const Json& part : mesh.at("primitives"))
                materials.push_back(part.value("material", -1));
            return {std::make_shared<ModelMesh>(std::vector<ModelVertex>(), std::vector<uint32_t>()),
                    std::move(materials),
                    {}};
        }
        std::vector<ModelVertex> vertices;
        std::vector<uint32_t> indices;
        std::vector<ModelMesh::Part> parts;
        std::vector<int> materials;
        std::vector<std::pair<uint32_t, size_t>> corners; // of each part: the first, and how many
        for (const Json& part : mesh.at("primitives")) {
            const Json& lists = part.at("attributes");
            const Values positions = Read(lists.at("POSITION").get<size_t>());
            const size_t first = vertices.size();
            vertices.resize(first + positions.count);
            for (size_t i = 0; i < positions.count; ++i)
                vertices[first + i].position = Mirrored(positions.As<glm::vec3>(i));
            const auto each = [&](const char* name, auto take) {
                const auto list = lists.find(name);
                if (list == lists.end())
                    return;
                const Values values = Read(list->get<size_t>());
                for (size_t i = 0; i < std::min(values.count, positions.count); ++i)
                    take(vertices[first + i], values, i);
            };
            each("NORMAL", [](ModelVertex& vertex, const Values& values, size_t i) {
                vertex.normal = Mirrored(values.As<glm::vec3>(i));
            });
            each("TEXCOORD_0", [](ModelVertex& vertex, const Values& values, size_t i) {
                vertex.uv = {values.At(i, 0), 1 - values.At(i, 1)}; // ours go up
            });
            each("TEXCOORD_1", [](ModelVertex& vertex, const Values& values, size_t i) {
                vertex.lightUv = {values.At(i, 0), 1 - values.At(i, 1)};
            });
            each("COLOR_0", [](ModelVertex& vertex, const Values& values, size_t i) {
                vertex.colour = {uint8_t(std::clamp(values.At(i, 0), 0.f, 1.f) * 255 + 0.5f),
                                 uint8_t(std::clamp(values.At(i, 1), 0.f, 1.f) * 255 + 0.5f),
                                 uint8_t(std::clamp(values.At(i, 2), 0.f, 1.f) * 255 + 0.5f),
                                 uint8_t(values.width > 3 ? std::clamp(values.At(i, 3), 0.f, 1.f) * 255 + 0.5f : 255)};
            });
            each("JOINTS_0", [](ModelVertex& vertex, const Values& values, size_t i) {
                for (size_t part = 0; part < 4; ++part)
                    vertex.bones[part] = uint8_t(std::clamp(values.At(i, part), 0.f, float(ModelMesh::kMostBones - 1)));
            });
            each("WEIGHTS_0", [](ModelVertex& vertex, const Values& values, size_t i) {
                for (size_t part = 0; part < 4; ++part)
                    vertex.weights[part] = uint8_t(std::clamp(values.At(i, part), 0.f, 1.f) * 255 + 0.5f);
            });
            if (const auto list = part.find("indices"); list != part.end()) {
                AddIndices(*list, uint32_t(first), positions.count, indices, parts);
            } else {
                parts.push_back({uint32_t(indices.size()), uint32_t(positions.count / 3 * 3)});
                for (uint32_t i = 0; i < parts.back().count; ++i)
                    indices.push_back(uint32_t(first) + i);
            }
            corners.emplace_back(uint32_t(first), positions.count);
            materials.push_back(part.value("material", -1));
        }
        std::vector<MeshLevel> levels;
        if (const auto extras = mesh.find("extras"); extras != mesh.end())
            for (const Json& one : extras->value("levels", Json::array())) {
                std::vector<uint32_t> own;
                std::vector<ModelMesh::Part> ownParts;
                for (size_t i = 0; i < corners.size(); ++i)
                    AddIndices(one.at("indices").at(i), corners[i].first, corners[i].second, own, ownParts);
                levels.push_back({one.at("size").get<float>(), Picked(vertices, std::move(own), std::move(ownParts))});
            }
        return {std::make_shared<ModelMesh>(std::move(vertices), std::move(indices), std::move(parts)),
                std::move(materials), std::move(levels)};
    }

    Skin ReadSkin(const Json& skin) const
    {
        Skin made;
        made.bones = skin.at("joints").get<std::vector<int>>();
        if (made.bones.size() > ModelMesh::kMostBones)
            throw std::runtime_error(
                fmt::format("{} bones bend it, {} are possible", made.bones.size(), ModelMesh::kMostBones));
        made.toBones.resize(made.bones.size(), glm::mat4(1));
        if (const auto list = skin.find("inverseBindMatrices"); list != skin.end()) {
            const Values values = Read(list->get<size_t>());
            for (size_t i = 0; i < std::min(values.count, made.bones.size()) && values.width == 16; ++i) {
                glm::mat4& toBone = made.toBones[i];
                toBone = glm::make_mat4(&values.numbers[i * 16]);
                for (int k = 0; k < 4; ++k) { // seen in a mirror on both sides
                    toBone[k][2] = -toBone[k][2];
                    toBone[2][k] = -toBone[2][k];
                }
            }
        }
        return made;
    }

    Look ReadLook(const Json& material) const
    {
        Look look;
        const Json extras = material.value("extras", Json::object());
        look.shader = extras.value("shader", "Model/StandardModel");
        look.more = extras.value("more", std::vector<std::string>());
        const Json plain = material.value("pbrMetallicRoughness", Json::object());
        const auto [r, g, b, a] = Numbers<4>(plain, "baseColorFactor", {1, 1, 1, 1});
        if (glm::vec4(r, g, b, a) != glm::vec4(1))
            look.values.emplace_back("_Color", glm::vec4(r, g, b, a));
        const Json values = extras.value("values", Json::object());
        for (const auto& [name, value] : values.items()) {
            glm::vec4 numbers(0);
            if (value.is_number())
                numbers.x = value.get<float>();
            for (size_t i = 0; value.is_array() && i < std::min<size_t>(4, value.size()); ++i)
                numbers[int(i)] = value[i].get<float>();
            look.values.emplace_back(name, numbers);
        }
        if (const auto texture = plain.find("baseColorTexture"); texture != plain.end() && !Device::drawsNothing) {
            const Json& source = text.at("textures").at(texture->at("index").get<size_t>());
            const Json& image = text.at("images").at(source.at("source").get<size_t>());
            std::string why;
            std::optional<Picture> picture = Picture::Decode(View(image.at("bufferView").get<size_t>()), why);
            if (!picture)
                throw std::runtime_error("a picture in it can't be read: " + why);
            look.texture = image.value("name", "picture of a model");
            look.picture = std::move(*picture);
        }
        return look;
    }

    // Between the keys of one value, as the file wants it.
    static glm::vec4 ValueAt(const Values& times, const Values& values, const std::string& way, float time, bool turns)
    {
        const size_t step = way == "CUBICSPLINE" ? 3 : 1, middle = step / 2; // the tangents are left out
        const auto next = std::upper_bound(times.numbers.begin(), times.numbers.end(), time);
        const size_t to = std::min(size_t(next - times.numbers.begin()), times.count - 1);
        const size_t from = next == times.numbers.begin() ? 0 : size_t(next - times.numbers.begin()) - 1;
        const glm::vec4 a = values.As<glm::vec4>(from * step + middle);
        glm::vec4 b = values.As<glm::vec4>(to * step + middle);
        const float span = times.numbers[to] - times.numbers[from];
        if (way == "STEP" || span <= 0)
            return a;
        const float part = std::clamp((time - times.numbers[from]) / span, 0.f, 1.f);
        if (!turns)
            return glm::mix(a, b, part);
        const glm::quat turned = glm::slerp(glm::quat(a.w, a.x, a.y, a.z), glm::quat(b.w, b.x, b.y, b.z), part);
        return {turned.x, turned.y, turned.z, turned.w};
    }

    std::shared_ptr<AnimationClip> ReadClip(const Json& animation, const std::vector<Node>& nodes) const
    {
        struct Channel {
            size_t track;
            std::string path, way;
            Values times, values;
        };
        std::vector<AnimationClip::Track> tracks;
        std::vector<int> trackOf(nodes.size(), -1);
        std::vector<BonePose> rest;
        std::vector<Channel> channels;
        float length = 0;
        for (const Json& one : animation.at("channels")) {
            const Json& target = one.at("target");
            const size_t node = target.value("node", nodes.size());
            if (node >= nodes.size())
                continue;
            if (trackOf[node] < 0) {
                trackOf[node] = int(tracks.size());
                tracks.push_back({nodes[node].name});
                rest.push_back({nodes[node].position, nodes[node].rotation, nodes[node].scale});
            }
            const Json& sampler = animation.at("samplers").at(one.at("sampler").get<size_t>());
            Channel channel{size_t(trackOf[node]), target.at("path").get<std::string>(),
                            sampler.value("interpolation", "LINEAR"), Read(sampler.at("input").get<size_t>()),
                            Read(sampler.at("output").get<size_t>())};
            const size_t step = channel.way == "CUBICSPLINE" ? 3 : 1;
            if (channel.times.count == 0 || channel.times.width != 1 ||
                channel.values.count < channel.times.count * step || !std::ranges::is_sorted(channel.times.numbers))
                throw std::runtime_error("a movement's keys are in disorder");
            length = std::max(length, channel.times.numbers.back());
            AnimationClip::Track& track = tracks[channel.track];
            (channel.path == "rotation"      ? track.turns
             : channel.path == "translation" ? track.moves
                                             : track.scales) = channel.path != "weights";
            channels.push_back(std::move(channel));
        }
        if (!(length <= kLongestClip))
            throw std::runtime_error("a movement is too long");
        const size_t frames = size_t(std::ceil(length * AnimationClip::kFramesPerSecond)) + 1;
        std::vector<BonePose> poses;
        poses.reserve(frames * rest.size());
        for (size_t frame = 0; frame < frames; ++frame)
            poses.insert(poses.end(), rest.begin(), rest.end());
        for (const Channel& channel : channels) {
            for (size_t frame = 0; frame < frames; ++frame) {
                BonePose& pose = poses[frame * rest.size() + channel.track];
                const bool turns = channel.path == "rotation";
                const float time = std::min(length, float(frame) / AnimationClip::kFramesPerSecond);
                const glm::vec4 value = ValueAt(channel.times, channel.values, channel.way, time, turns);
                if (turns)
                    pose.rotation = Mirrored(glm::quat(value.w, value.x, value.y, value.z));
                else if (channel.path == "translation")
                    pose.position = Mirrored(glm::vec3(value));
                else if (channel.path == "scale")
                    pose.scale = glm::vec3(value);
                if (frame > 0 && glm::dot(pose.rotation, poses[(frame - 1) * rest.size() + channel.track].rotation) < 0)
                    pose.rotation = -pose.rotation;
            }
        }
        std::vector<AnimationClip::Event> events;
        for (const Json& event : animation.value("extras", Json::object()).value("events", Json::array()))
            events.push_back({event.at(0).get<float>(), event.at(1).get<std::string>(), event.at(2).get<int>()});
        return std::make_shared<AnimationClip>(animation.value("name", ""), length, std::move(tracks), std::move(poses),
                                               std::move(events));
    }
};

// By its triangles: else a box or a capsule stands for them.
static bool IsMetByRays(const Json& extras)
{
    const Json components = extras.value("components", Json::array());
    return std::ranges::any_of(components, [](const Json& one) {
        return one.value("type", "") == "Collider" && one.value("fields", Json::object()).value("shape", "") == "mesh";
    });
}

bool GltfTree::Read(const std::string& file, std::string& why)
{
    why = "it is no binary glTF 2";
    if (file.size() < kHeadSize + kChunkHeadSize || NumberAt(file, 0) != kFileMark || NumberAt(file, 4) != 2 ||
        NumberAt(file, kHeadSize + 4) != kTextMark)
        return false;
    const size_t from = kHeadSize + kChunkHeadSize, size = NumberAt(file, kHeadSize);
    if (size > file.size() - from) {
        why = "it is cut";
        return false;
    }
    std::string_view bytes = std::string_view(file).substr(from + size);
    if (bytes.size() >= kChunkHeadSize && NumberAt(bytes, 4) == kBytesMark)
        bytes = bytes.substr(kChunkHeadSize, NumberAt(bytes, 0));
    try {
        const Json text = Json::parse(std::string_view(file).substr(from, size));
        for (const Json& node : text.value("nodes", Json::array()))
            nodes.push_back(ReadNode(node));
        if (const auto scenes = text.find("scenes"); scenes != text.end())
            roots = scenes->at(text.value("scene", size_t(0))).value("nodes", std::vector<int>());
        if (!IsTree(*this)) {
            why = "its nodes are no tree";
            return false;
        }
        const Reader reader{text, bytes};
        for (const Json& mesh : text.value("meshes", Json::array()))
            meshes.push_back(reader.ReadMesh(mesh));
        for (const Json& skin : text.value("skins", Json::array()))
            skins.push_back(reader.ReadSkin(skin));
        for (const Json& material : text.value("materials", Json::array()))
            m_looks.push_back(reader.ReadLook(material));
        for (const Json& animation : text.value("animations", Json::array()))
            clips.push_back(reader.ReadClip(animation, nodes));
        for (const Node& node : nodes)
            if (node.mesh >= 0 && size_t(node.mesh) < meshes.size() && node.extras && IsMetByRays(*node.extras))
                meshes[size_t(node.mesh)].mesh->PrepareForRays();
    } catch (const std::exception& error) {
        why = error.what();
        return false;
    }
    return true;
}

GameObject* GltfTree::Build(int index, GameObject* parent, Made& made) const
{
    const Node& node = nodes[size_t(index)];
    GameObject* object = GameObject::Create(node.name, parent);
    made[size_t(index)] = object;
    object->SetActive(false); // nothing wakes before it is whole
    object->tag = node.tag;
    object->layer = node.layer;
    object->Place().SetPosition(node.position);
    object->Place().SetRotation(node.rotation);
    object->Place().SetScale(node.scale);
    for (const int child : node.children)
        Build(child, object, made);
    return object;
}

const std::vector<std::shared_ptr<Material>>& GltfTree::MaterialsOf(int index) const
{
    static const std::vector<std::shared_ptr<Material>> plain{Material::Create("Model/StandardModel")};
    if (index < 0 || size_t(index) >= m_looks.size())
        return plain;
    Look& look = m_looks[size_t(index)];
    if (!look.made.empty())
        return look.made;
    look.made.push_back(Material::Create(look.shader));
    for (const auto& [name, value] : look.values)
        look.made[0]->Set(name, value);
    if (!look.texture.empty()) {
        const std::shared_ptr<Texture> texture = Texture::Create(look.texture, std::move(look.picture));
        texture->SetRepeated(true);
        texture->SetMipmaps(true);
        look.made[0]->Set("_MainTex", texture);
    }
    for (const std::string& shader : look.more)
        look.made.push_back(Material::Create(shader));
    return look.made;
}

void GltfTree::Dress(int index, GameObject& object, const Made& made) const
{
    const Node& node = nodes[size_t(index)];
    static const Json none = Json::object();
    const Json& extras = node.extras ? *node.extras : none;
    if (node.mesh >= 0 && size_t(node.mesh) < meshes.size()) {
        const Mesh& mesh = meshes[size_t(node.mesh)];
        ModelRenderer* renderer = object.Add<ModelRenderer>();
        renderer->SetMesh(mesh.mesh);
        MeshLevels::Know(mesh.mesh, mesh.levels);
        std::vector<std::shared_ptr<Material>> materials, more;
        for (const int look : mesh.materials) {
            const auto& all = MaterialsOf(look);
            materials.push_back(all[0]);
            more.insert(more.end(), all.begin() + 1, all.end());
        }
        materials.insert(materials.end(), more.begin(), more.end());
        renderer->SetMaterials(std::move(materials));
        if (node.skin >= 0 && size_t(node.skin) < skins.size()) {
            std::vector<Ref<GameObject>> bones;
            for (const int bone : skins[size_t(node.skin)].bones)
                bones.emplace_back(bone >= 0 && size_t(bone) < made.size() ? made[size_t(bone)] : nullptr);
            renderer->SetBones(std::move(bones), skins[size_t(node.skin)].toBones);
        }
        const std::string shadows = extras.value("shadows", "on");
        renderer->castShadows = shadows == "off"        ? CastShadows::Off
                                : shadows == "twoSided" ? CastShadows::TwoSided
                                : shadows == "only"     ? CastShadows::Only
                                                        : CastShadows::On;
        renderer->receivesShadows = extras.value("receivesShadows", false);
    }
    const auto components = extras.find("components");
    if (components == extras.end())
        return;
    node.particles.resize(components->size());
    for (size_t i = 0; i < components->size(); ++i) {
        const Json& one = (*components)[i];
        const std::string type = one.value("type", "");
        const ComponentTypes::Make make = ComponentTypes::Find(type);
        if (!make) {
            LogWarning("{} names the unknown component {}", object.Path(), type);
            continue;
        }
        Component* component = make(object);
        auto* const system = dynamic_cast<ParticleSystem*>(component);
        if (system && node.particles[i]) {
            static_cast<ParticleSettings&>(*system) = *node.particles[i];
            continue;
        }
        if (const auto fields = one.find("fields"); fields != one.end())
            for (const auto& [name, value] : fields->items())
                if (!component->SetField(name, value))
                    LogWarning("{} has no field {}", component->Describe(), name);
        if (system)
            node.particles[i] = std::make_shared<ParticleSettings>(*system);
    }
}

GameObject* GltfTree::Make(int root, GameObject* parent) const
{
    Made made(nodes.size());
    GameObject* object = Build(root, parent, made);
    for (size_t i = 0; i < made.size(); ++i)
        if (made[i])
            try {
                Dress(int(i), *made[i], made);
            } catch (const Json::exception& error) {
                LogError("a part of {} can't be made: {}", made[i]->Path(), error.what());
            }
    if (!clips.empty() && root == roots[0]) {
        Animation* animation = object->Get<Animation>();
        if (!animation)
            animation = object->Add<Animation>();
        for (const std::shared_ptr<AnimationClip>& clip : clips)
            animation->AddClip(clip, clip->Name());
        if (!animation->clip)
            animation->clip = clips[0];
    }
    for (size_t i = made.size(); i-- > 0;)
        if (made[i] && made[i] != object)
            made[i]->SetActive(nodes[i].active);
    object->SetActive(nodes[size_t(root)].active);
    return object;
}

} // namespace engine
