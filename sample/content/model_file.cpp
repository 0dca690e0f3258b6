/*
 * Collects nodes, meshes, materials, a skeleton and its movements, and writes them as one binary
 * glTF file. The parts refer to each other by index: numbers go into one shared run of bytes
 * through AddValues, and the JSON lists point into it. Positions, normals and turns are mirrored
 * in z as they go in. A bent model needs its calls in order: Bend gives the vertices their bones,
 * AddSkeleton makes the nodes and the skin, and DrawBent and AddMotion then rely on these. Bytes
 * puts everything together at the end and changes nothing.
 */
#include "sample/content/model_file.h"

#include "sample/content/coarser.h"

#include <glm/geometric.hpp>

#include <algorithm>
#include <cmath>
#include <cstring>

namespace sample {

using glm::vec3;

namespace {

// The component types as glTF numbers them: floats, unsigned bytes and unsigned 32-bit integers.
constexpr int kFloats = 5126, kBytes8 = 5121, kNumbers32 = 5125;
constexpr float kKeysPerSecond = 20;

// The file's z points the other way.
Json Position(vec3 at)
{
    return {at.x, at.y, -at.z};
}
// Mirroring z turns the sense of rotations about x and y over and leaves those about z alone. A
// quarter turn about y, (0, 0.707, 0, 0.707), becomes (0, -0.707, 0, 0.707). glTF wants w last,
// whereas glm's constructor takes it first.
std::array<float, 4> Rotation(glm::quat turn)
{
    return {-turn.x, -turn.y, turn.z, turn.w};
}

// The rightmost factor acts first: the turn about z, then x, then y. Another order gives other
// poses from the same angles.
glm::quat Turn(vec3 degrees)
{
    const vec3 angle = glm::radians(degrees);
    return glm::angleAxis(angle.y, vec3(0, 1, 0)) * glm::angleAxis(angle.x, vec3(1, 0, 0)) *
           glm::angleAxis(angle.z, vec3(0, 0, 1));
}

// Measures to the nearest point of the stretch between the bone's two ends, not to the endless
// line. For a bone from (0, 0, 0) to (0, 2, 0) and the point (1, 3, 0), the part 1.5 is cut to 1,
// and the distance is that to the tip, 1.41.
float DistanceTo(const Bone& bone, vec3 point)
{
    const vec3 way = bone.tip - bone.at;
    const float length = glm::dot(way, way);
    // A bone without length would divide by zero, so it counts as the point where it starts.
    const float part = length > 0 ? std::clamp(glm::dot(point - bone.at, way) / length, 0.f, 1.f) : 0;
    return glm::distance(point, bone.at + way * part);
}

} // namespace

// Ties each vertex to at most three of the named bones, the nearest ones. The numbers stored are
// places in this skeleton, so AddSkeleton has to get the same one in the same order. Names that
// the skeleton lacks are ignored.
void Bend(Solid& shape, Skeleton skeleton, std::initializer_list<std::string_view> names)
{
    std::vector<size_t> wanted;
    for (size_t i = 0; i < skeleton.size(); ++i)
        if (std::ranges::find(names, skeleton[i].name) != names.end())
            wanted.push_back(i);
    for (engine::ModelVertex& vertex : shape.vertices) {
        std::vector<std::pair<float, size_t>> pulls;
        for (const size_t bone : wanted) {
            const float distance = DistanceTo(skeleton[bone], vertex.position);
            // The pull falls with about the fourth power of the distance, which keeps the blend
            // close to the joints. The small addend keeps it finite for a vertex that lies on the
            // bone.
            pulls.emplace_back(std::pow(distance * distance + 0.0004f, -2.f), bone);
        }
        std::ranges::sort(pulls, std::greater());
        // Sorted with the strongest first, so what is cut off here are the weakest pulls.
        pulls.resize(std::min<size_t>(pulls.size(), 3));
        float sum = 0;
        for (const auto& [pull, bone] : pulls)
            sum += pull;
        int left = 255;
        // Runs from the weakest to the strongest, which takes what is left, so rounding never
        // keeps the sum from being 255. Distances of 0.1 and 0.2 give the second bone 15 and the
        // first 240.
        for (size_t i = pulls.size(); i-- > 0;) {
            const int weight = i ? int(pulls[i].first / sum * 255) : left;
            vertex.bones[i] = uint8_t(pulls[i].second);
            vertex.weights[i] = uint8_t(weight);
            left -= weight;
        }
    }
}

// ---- Nodes

int ModelFile::AddNode(std::string_view name, int parent, vec3 position, glm::quat rotation, vec3 scale)
{
    const int node = int(m_nodes.size());
    m_nodes.push_back({{"name", name}});
    // Values equal to glTF's own defaults are left out, as a reader fills them in.
    if (position != vec3(0))
        m_nodes[size_t(node)]["translation"] = Position(position);
    if (rotation != glm::quat(1, 0, 0, 0))
        m_nodes[size_t(node)]["rotation"] = Rotation(rotation);
    if (scale != vec3(1))
        m_nodes[size_t(node)]["scale"] = {scale.x, scale.y, scale.z};
    // A negative parent makes a root. Otherwise the parent has to be there already, since its
    // index is used at once.
    if (parent < 0)
        m_roots.push_back(node);
    else
        m_nodes[size_t(parent)]["children"].push_back(node);
    return node;
}

// Creates the entry when it is missing, which is why code that only looks reads it through value
// instead. Don't hold the reference while adding nodes, as the list may move.
Json& ModelFile::Extras(int node)
{
    return m_nodes[size_t(node)]["extras"];
}

void ModelFile::AddComponent(int node, const char* type, Json fields)
{
    Extras(node)["components"].push_back({{"type", type}, {"fields", std::move(fields)}});
}

// ---- Meshes

size_t ModelFile::AddValues(const void* values, size_t count, const char* type, int kind, bool isPart)
{
    // A type that isn't named here counts as four numbers wide, which is right for VEC4.
    const size_t width = std::string_view(type) == "SCALAR" ? 1
                         : std::string_view(type) == "VEC2" ? 2
                         : std::string_view(type) == "VEC3" ? 3
                         : std::string_view(type) == "MAT4" ? 16
                                                            : 4;
    // Ten VEC3 of floats take 10 * 3 * 4 = 120 bytes, while the byte kinds take one for each
    // number.
    const size_t size = count * width * (kind == kBytes8 ? 1 : 4);
    m_views.push_back({{"buffer", 0}, {"byteOffset", m_bytes.size()}, {"byteLength", size}});
    m_bytes.append(static_cast<const char*>(values), size);
    // Fills up to a multiple of 4, so 6 bytes take 8, because the next list may hold floats, which
    // have to start on such a place. The view's length above leaves the filling out.
    m_bytes.resize((m_bytes.size() + 3) / 4 * 4);
    Json accessor = {{"bufferView", m_views.size() - 1}, {"componentType", kind}, {"count", count}, {"type", type}};
    // Tells the reader to take the bytes as parts of one, so that 255 means 1.
    if (isPart)
        accessor["normalized"] = true;
    m_accessors.push_back(std::move(accessor));
    return m_accessors.size() - 1;
}

int ModelFile::AddMaterial(const Look& look)
{
    Json material = {{"extras", {{"shader", look.shader}, {"values", look.values}}}};
    if (!look.more.empty())
        material["extras"]["more"] = look.more;
    // Equal looks share one material. The key is made of the description and the bytes of the
    // picture, and it is taken before the texture's index goes in, or the same picture would never
    // match again.
    const auto [known, isNew] = m_materialOf.try_emplace(material.dump() + look.picture, int(m_materials.size()));
    if (!isNew)
        return known->second;
    if (!look.picture.empty()) {
        m_views.push_back({{"buffer", 0}, {"byteOffset", m_bytes.size()}, {"byteLength", look.picture.size()}});
        m_bytes += look.picture;
        m_bytes.resize((m_bytes.size() + 3) / 4 * 4);
        m_images.push_back({{"mimeType", "image/png"}, {"bufferView", m_views.size() - 1}});
        // The index of the image serves as that of the texture, because Bytes writes one texture
        // for each image in the same order.
        material["pbrMetallicRoughness"]["baseColorTexture"]["index"] = m_images.size() - 1;
    }
    m_materials.push_back(std::move(material));
    return known->second;
}

int ModelFile::AddMesh(const Solid& shape, const Look& look, bool isBent)
{
    const size_t count = shape.vertices.size();
    std::vector<vec3> positions, normals;
    std::vector<glm::vec2> uvs, lightUvs;
    std::vector<uint8_t> colours, bones, weights;
    bool hasUvs = false, hasLightUvs = false;
    vec3 lowest(1e9f), highest(-1e9f);
    for (const engine::ModelVertex& vertex : shape.vertices) {
        // The mirror also turns the winding of the triangles over, while the indices go out
        // unchanged.
        const vec3 mirror(1, 1, -1);
        positions.push_back(vertex.position * mirror);
        normals.push_back(vertex.normal * mirror);
        // The file counts v from the top, so 0.25 becomes 0.75.
        uvs.emplace_back(vertex.uv.x, 1 - vertex.uv.y);
        lightUvs.emplace_back(vertex.lightUv.x, 1 - vertex.lightUv.y);
        // One vertex with a place other than (0, 0) is enough to write the list for the whole
        // shape; otherwise it is left out.
        hasUvs |= vertex.uv != glm::vec2(0);
        hasLightUvs |= vertex.lightUv != glm::vec2(0);
        colours.insert(colours.end(), {vertex.colour.r, vertex.colour.g, vertex.colour.b, vertex.colour.a});
        bones.insert(bones.end(), vertex.bones.begin(), vertex.bones.end());
        weights.insert(weights.end(), vertex.weights.begin(), vertex.weights.end());
        lowest = glm::min(lowest, positions.back());
        highest = glm::max(highest, positions.back());
    }
    Json lists = {{"POSITION", AddValues(positions.data(), count, "VEC3", kFloats)}};
    // glTF demands the bounds for positions. They have to be set before the next AddValues, which
    // would put another accessor at the back.
    m_accessors.back()["min"] = {lowest.x, lowest.y, lowest.z};
    m_accessors.back()["max"] = {highest.x, highest.y, highest.z};
    lists["NORMAL"] = AddValues(normals.data(), count, "VEC3", kFloats);
    lists["COLOR_0"] = AddValues(colours.data(), count, "VEC4", kBytes8, true);
    if (hasUvs)
        lists["TEXCOORD_0"] = AddValues(uvs.data(), count, "VEC2", kFloats);
    if (hasLightUvs)
        lists["TEXCOORD_1"] = AddValues(lightUvs.data(), count, "VEC2", kFloats);
    if (isBent) {
        lists["JOINTS_0"] = AddValues(bones.data(), count, "VEC4", kBytes8);
        lists["WEIGHTS_0"] = AddValues(weights.data(), count, "VEC4", kBytes8, true);
    }
    const size_t indices = AddValues(shape.indices.data(), shape.indices.size(), "SCALAR", kNumbers32);
    const int material = AddMaterial(look);
    Json mesh = {{"primitives", {{{"attributes", lists}, {"indices", indices}, {"material", material}}}}};
    if (isBent) // many of them stand far away
        for (const auto& [size, keepsLook] : {std::pair(0.005f, true), {0.01f, true}, {0.015f, true}, {0.03f, false}}) {
            // The coarser levels are further lists of indices into the same vertices, so only the
            // indices take more room.
            const std::vector<uint32_t> coarse = Coarser(shape, size, keepsLook);
            const size_t list = AddValues(coarse.data(), coarse.size(), "SCALAR", kNumbers32);
            mesh["extras"]["levels"].push_back({{"size", size}, {"indices", Json::array({list})}});
        }
    m_meshes.push_back(std::move(mesh));
    return int(m_meshes.size()) - 1;
}

// An empty shape leaves the node as it is, without a mesh.
void ModelFile::Draw(int node, const Solid& shape, const Look& look)
{
    if (shape.IsEmpty())
        return;
    const int mesh = AddMesh(shape, look, false);
    // A node has room for one; further ones stand below it, and are what it is.
    const bool isTaken = m_nodes[size_t(node)].contains("mesh");
    // A copy, because AddNode below may move the nodes. On a free node it stays empty, and the
    // loop over the names has nothing to do.
    const Json extras = isTaken ? m_nodes[size_t(node)].value("extras", Json::object()) : Json::object();
    // The further node takes the same name and no place or turn of its own, so it sits exactly
    // where its parent does.
    const int own = isTaken ? AddNode(m_nodes[size_t(node)]["name"].get<std::string>(), node) : node;
    for (const char* name : {"layer", "shadows", "receivesShadows"})
        if (extras.contains(name))
            Extras(own)[name] = extras[name];
    m_nodes[size_t(own)]["mesh"] = mesh;
}

// ---- Bones and movements

void ModelFile::AddSkeleton(int root, Skeleton skeleton)
{
    std::vector<int> joints;
    std::vector<glm::mat4> toBones;
    for (const Bone& bone : skeleton) {
        // A bone whose parent isn't in the skeleton hangs on the root. Otherwise the parent has to
        // stand earlier in the list, since its node is looked up in m_bones.
        const auto parent = std::ranges::find(skeleton, std::string_view(bone.parent),
                                              [](const Bone& one) { return std::string_view(one.name); });
        const bool isFirst = parent == skeleton.end();
        const int node =
            AddNode(bone.name, isFirst ? root : m_bones.at(bone.parent), isFirst ? bone.at : bone.at - parent->at);
        if (bone.carries)
            Extras(node)["tag"] = "Bone";
        m_bones[bone.name] = node;
        joints.push_back(node);
        glm::mat4& toBone = toBones.emplace_back(1);
        // Bones rest without a turn, so the way from the model into the bone is a plain shift by
        // the negated place. Only z keeps its sign, being negated once more by the mirror.
        toBone[3] = {-bone.at.x, -bone.at.y, bone.at.z, 1};
    }
    const size_t matrices = AddValues(toBones.data(), toBones.size(), "MAT4", kFloats);
    // Joints and matrices are in the order of the skeleton, which is what the bone numbers stored
    // by Bend count on.
    m_skins.push_back({{"joints", joints}, {"inverseBindMatrices", matrices}});
}

// Takes the newest skin, so AddSkeleton must have run before, and for the skeleton that this shape
// was bent to. Of the root's extras only the layer is passed on.
void ModelFile::DrawBent(std::string_view name, int root, const Solid& shape, const Look& look)
{
    const int node = AddNode(name, root);
    const Json extras = m_nodes[size_t(root)].value("extras", Json::object());
    if (extras.contains("layer"))
        Extras(node)["layer"] = extras["layer"];
    m_nodes[size_t(node)]["mesh"] = AddMesh(shape, look, true);
    m_nodes[size_t(node)]["skin"] = m_skins.size() - 1;
}

void ModelFile::AddMotion(const Motion& motion, Skeleton skeleton)
{
    // Twenty keys a second and one for the end: one second gives 21. At least two are made, so
    // that the division by keys - 1 below can't be one by zero.
    const size_t keys = std::max<size_t>(2, size_t(std::ceil(motion.seconds * kKeysPerSecond)) + 1);
    std::vector<float> times;
    std::map<std::string, std::vector<std::array<float, 4>>> turns;
    std::map<std::string, std::vector<vec3>> moves;
    for (size_t i = 0; i < keys; ++i) {
        const float part = float(i) / float(keys - 1);
        times.push_back(part * motion.seconds);
        Pose pose;
        motion.pose(pose, part);
        for (const Bone& bone : skeleton) {
            const auto turn = pose.turns.find(bone.name);
            // A bone that the pose doesn't mention gets no turn rather than no key, so the
            // movement puts it back to rest, and its list is as long as that of the times.
            turns[bone.name].push_back(Rotation(Turn(turn == pose.turns.end() ? vec3(0) : turn->second)));
            // A movement that shifts a bone has to name it at each key, also where the shift is
            // zero, because these values pair up with the times one by one.
            if (const auto move = pose.moves.find(bone.name); move != pose.moves.end()) {
                const auto parent = std::ranges::find(skeleton, std::string_view(bone.parent),
                                                      [](const Bone& one) { return std::string_view(one.name); });
                // The shift is added to the bone's resting place below its parent, as the file's
                // value replaces the node's translation instead of adding to it.
                const vec3 at = bone.at - (parent == skeleton.end() ? vec3(0) : parent->at) + move->second;
                moves[bone.name].push_back({at.x, at.y, -at.z});
            }
        }
    }
    // One list of times serves all the channels of the movement.
    const size_t input = AddValues(times.data(), times.size(), "SCALAR", kFloats);
    Json samplers = Json::array(), channels = Json::array();
    const auto add = [&](const std::string& bone, const char* path, size_t output) {
        samplers.push_back({{"input", input}, {"output", output}});
        channels.push_back(
            {{"sampler", samplers.size() - 1}, {"target", {{"node", m_bones.at(bone)}, {"path", path}}}});
    };
    for (const auto& [bone, values] : turns)
        add(bone, "rotation", AddValues(values.data(), values.size(), "VEC4", kFloats));
    for (const auto& [bone, values] : moves)
        add(bone, "translation", AddValues(values.data(), values.size(), "VEC3", kFloats));
    Json made = {{"name", motion.name}, {"samplers", samplers}, {"channels", channels}};
    // Events are given as a part of the movement and written in seconds: 0.5 of a movement of 2
    // seconds becomes 1.
    for (const Motion::Event& event : motion.events)
        made["extras"]["events"].push_back({event.part * motion.seconds, event.function, event.number});
    m_motions.push_back(std::move(made));
}

// ---- The file

std::string ModelFile::Bytes() const
{
    Json text = {{"asset", {{"version", "2.0"}}}, {"scene", 0}, {"scenes", {{{"nodes", m_roots}}}}, {"nodes", m_nodes}};
    const std::pair<const char*, const Json&> lists[] = {
        {"meshes", m_meshes}, {"materials", m_materials}, {"skins", m_skins},        {"animations", m_motions},
        {"images", m_images}, {"bufferViews", m_views},   {"accessors", m_accessors}};
    // Empty lists are left out, since glTF allows no empty arrays here.
    for (const auto& [name, list] : lists)
        if (!list.empty())
            text[name] = list;
    for (size_t i = 0; i < m_images.size(); ++i)
        text["textures"].push_back({{"source", i}});
    if (!m_bytes.empty())
        text["buffers"] = {{{"byteLength", m_bytes.size()}}};

    std::string json = text.dump();
    // The chunk has to end on a multiple of 4 and be filled with blanks, which JSON ignores: 61
    // bytes become 64.
    json.resize((json.size() + 3) / 4 * 4, ' ');
    std::string file;
    const auto put = [&](std::string_view mark, size_t number) {
        const uint32_t small = uint32_t(number); // the machine's order is the file's
        file.append(mark).append(reinterpret_cast<const char*>(&small), 4);
    };
    put("glTF", 2);
    // The 20 are the file's header of 12 bytes and the 8 before the JSON; a binary part brings 8
    // of its own. With 64 bytes of JSON and 8 of numbers the file has 20 + 64 + 16 = 100.
    put("", 20 + json.size() + (m_bytes.empty() ? 0 : 8 + m_bytes.size()));
    put("", json.size());
    file += "JSON" + json;
    if (!m_bytes.empty()) {
        put("", m_bytes.size());
        // The length is given because the mark ends in a zero byte, at which a plain string would
        // stop. The bytes need no filling here, as they were filled up after each addition.
        file.append("BIN\0", 4).append(m_bytes);
    }
    return file;
}

} // namespace sample
