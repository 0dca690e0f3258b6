/*
 * Reads a figure and its pages from text into PuppetData, plays animations on it and turns the
 * result into quads. FromText resolves the names of bones and slots to indices once, so posing
 * needs no search for them. Play and Queue fill the tracks, Step moves their time on and hands out
 * the notices, and Draw works out the pose afresh from those times without changing them. A Puppet
 * keeps its PuppetData alive, because its tracks point into the animations there. A PuppetImage
 * draws a single page, so a figure spread over two pages takes two of them.
 */
#include "engine/ui/puppet.h"

#include "common/json.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <sstream>
#include <stdexcept>

namespace engine::ui {
namespace {

using Data = PuppetData;

// ---- Reading

std::map<std::string, Data::Region, std::less<>> ReadRegions(std::string_view pages)
{
    std::map<std::string, Data::Region, std::less<>> regions;
    std::istringstream lines{std::string(pages)};
    // No page is open until an empty line and a name have come, so a region before that is an
    // error. The size stays in force until the next size line, even across pages.
    int page = -1;
    glm::vec2 size(0);
    bool isAfterEmpty = false;
    for (std::string line; std::getline(lines, line);) {
        // Tells whether the line before was empty, and remembers this one for the next round. It
        // has to run before the empty lines are skipped.
        const bool isName = std::exchange(isAfterEmpty, line.empty());
        if (line.empty())
            continue;
        if (isName) {
            ++page;
            continue;
        }
        std::istringstream words(line);
        std::string name;
        glm::vec2 corner, extent;
        words >> name >> corner.x >> corner.y;
        if (words && name == "size") {
            size = corner;
        } else if (words >> extent.x >> extent.y; words && page >= 0 && size.x > 0 && size.y > 0) {
            // The text counts y from the upper edge, the texture from the lower one. On a page of
            // 100 by 100, "10 20 20 40" has its lower corner at 10, 100 - 20 - 40 = 40, which
            // gives uv from 0.1, 0.4 to 0.3, 0.8.
            const glm::vec2 lower(corner.x, size.y - corner.y - extent.y);
            regions[name] = {page, {lower / size, (lower + extent) / size}, extent};
        } else {
            throw std::runtime_error(fmt::format("the line \"{}\" of the pages says no region", line));
        }
    }
    return regions;
}

Data::Pose ReadPose(const Json& json)
{
    // One number scales both ways, a pair gives x and y apart.
    const Json scale = json.value("scale", Json(1));
    const bool isPair = scale.is_array();
    return {{json.value("x", 0.f), json.value("y", 0.f)},
            {(isPair ? scale.at(0) : scale).get<float>(), (isPair ? scale.at(1) : scale).get<float>()},
            json.value("turn", 0.f)};
}

template <class T>
int IndexOf(const std::vector<T>& all, const std::string& name, const char* what)
{
    const auto found = std::ranges::find(all, name, &T::name);
    if (found == all.end())
        throw std::runtime_error(fmt::format("there is no {} \"{}\"", what, name));
    return int(found - all.begin());
}

Data::Animation ReadAnimation(const Data& data, const std::string& name, const Json& json)
{
    Data::Animation animation{name, json.value("seconds", 0.f), {}, {}, {}};
    constexpr std::pair<const char*, Data::Animation::Kind> kKinds[] = {
        {"turn", Data::Animation::Turn}, {"move", Data::Animation::Move}, {"scale", Data::Animation::Scale}};
    // Kept in variables because items() only refers to its Json, and a temporary would be gone
    // before the loop runs.
    const Json bones = json.value("bones", Json::object()), pictures = json.value("pictures", Json::object());
    for (const auto& [bone, tracks] : bones.items())
        for (const auto& [word, kind] : kKinds) {
            // Keys stay in the order of the file, and Sample expects their times to rise. A turn
            // key is time and degrees, the other kinds need time, x and y. Tracks without keys are
            // left out, so Sample never gets an empty list.
            std::vector<Data::Animation::Key> keys;
            for (const Json& key : tracks.value(word, Json::array()))
                keys.push_back({key.at(0), {key.at(1), kind == Data::Animation::Turn ? 0.f : key.at(2).get<float>()}});
            if (!keys.empty())
                animation.tracks.push_back({IndexOf(data.bones, bone, "bone"), kind, std::move(keys)});
        }
    for (const auto& [slot, changes] : pictures.items())
        for (const Json& change : changes)
            animation.pictures.push_back({change.at(0), IndexOf(data.slots, slot, "slot"), change.at(1)});
    for (const Json& event : json.value("events", Json::array()))
        animation.events.push_back({event.at(0), event.at(1)});
    // Stable, so that of two changes at the same time the one read later stays behind and wins in
    // PictureOf.
    std::ranges::stable_sort(animation.pictures, {}, &Data::Animation::Change::time);
    std::ranges::stable_sort(animation.events, {}, &Data::Animation::Event::time);
    return animation;
}

// ---- Places

Affine ToAffine(const Data::Pose& pose)
{
    // Scales first, then turns, then moves. At 90 degrees the x axis comes to point up.
    const float turn = glm::radians(pose.turn), c = std::cos(turn), s = std::sin(turn);
    return {glm::vec2(c, s) * pose.scale.x, glm::vec2(-s, c) * pose.scale.y, pose.move};
}

glm::vec2 Sample(const std::vector<Data::Animation::Key>& keys, float time)
{
    // Finds the first key later than the time; outside the keys the nearest one holds. Keys 0 at 0
    // s and 40 at 0.6 s give 20 at 0.3 s. The key before is never later than the time, so the
    // divisor below is above 0. Turns are mixed as plain numbers: from 350 to 10 goes back through
    // 180.
    const auto next = std::ranges::find_if(keys, [time](const auto& key) { return key.time > time; });
    if (next == keys.begin() || next == keys.end())
        return next == keys.end() ? keys.back().value : keys.front().value;
    const auto before = next - 1;
    return glm::mix(before->value, next->value, (time - before->time) / (next->time - before->time));
}

// Adds to the poses instead of replacing them, so several tracks that move one bone add up. Scales
// multiply, and a weight draws their factor towards 1: a scale of 3 at half weight gives 2.
void Apply(const Data::Animation& animation, float time, float weight, std::vector<Data::Pose>& poses)
{
    for (const Data::Animation::Track& track : animation.tracks) {
        const glm::vec2 value = Sample(track.keys, time);
        Data::Pose& pose = poses[size_t(track.bone)];
        if (track.kind == Data::Animation::Turn)
            pose.turn += value.x * weight;
        else if (track.kind == Data::Animation::Move)
            pose.move += value * weight;
        else
            pose.scale *= glm::mix(glm::vec2(1), value, weight);
    }
}

} // namespace

std::vector<std::string> PuppetData::PageNames(std::string_view pages)
{
    // Goes by the same rule as ReadRegions, so a name's index here is the page number in a Region.
    std::vector<std::string> names;
    std::istringstream lines{std::string(pages)};
    bool isAfterEmpty = false;
    for (std::string line; std::getline(lines, line);)
        if (std::exchange(isAfterEmpty, line.empty()) && !line.empty())
            names.push_back(line);
    return names;
}

std::shared_ptr<const PuppetData> PuppetData::FromText(std::string_view figure, std::string_view pages,
                                                       std::string& why)
try {
    // Anything thrown below ends in the handler at the bottom, which puts its text into why; on
    // success why is left alone. Bones, slots and skins must be there, animations may be missing.
    const auto data = std::make_shared<PuppetData>();
    const auto regions = ReadRegions(pages);
    const Json json = Json::parse(figure);
    for (const Json& bone : json.at("bones")) {
        // The parent is looked up among the bones read so far, so it must stand before its
        // children and no circle can arise. PlaceBones depends on this.
        const std::string parent = bone.value("parent", "");
        data->bones.push_back(
            {bone.at("name"), parent.empty() ? -1 : IndexOf(data->bones, parent, "bone"), ReadPose(bone)});
    }
    for (const Json& slot : json.at("slots"))
        data->slots.push_back(
            {slot.at("name"), slot.value("picture", ""), IndexOf(data->bones, slot.at("bone"), "bone")});
    for (const auto& [name, pictures] : json.at("skins").items())
        for (const auto& [picture, place] : pictures.items()) {
            // Without a "region" the picture's own name is looked up on the pages.
            const auto region = regions.find(place.value("region", picture));
            if (region == regions.end())
                throw std::runtime_error(fmt::format("no page has the picture \"{}\"", place.value("region", picture)));
            data->skins[name][picture] = {region->second, ReadPose(place)};
        }
    const Json animations = json.value("animations", Json::object());
    for (const auto& [name, animation] : animations.items())
        data->animations[name] = ReadAnimation(*data, name, animation);
    return data;
} catch (const std::exception& error) {
    why = error.what();
    return nullptr;
}

// ---- What it does

const PuppetData::Animation* Puppet::Find(std::string_view name) const
{
    const auto found = m_data->animations.find(name);
    return found == m_data->animations.end() ? nullptr : &found->second;
}

// Starts at once and drops what was queued on the track. An unknown name changes nothing, as it is
// looked up before the track is touched.
bool Puppet::Play(int track, std::string_view animation, bool loop)
{
    const PuppetData::Animation* const found = Find(animation);
    if (!found)
        return false;
    m_tracks[track].next.clear();
    Start(m_tracks[track], {found, 0, loop, 0});
    return true;
}

bool Puppet::Queue(int track, std::string_view animation, bool loop, float delay)
{
    const PuppetData::Animation* const found = Find(animation);
    if (found)
        m_tracks[track].next.push_back({found, 0, loop, delay});
    return found;
}

void Puppet::SetMix(std::string_view from, std::string_view to, float seconds)
{
    // Holds for this direction only; a pair that was never set switches without a fade.
    m_mixes[{std::string(from), std::string(to)}] = seconds;
}

bool Puppet::SetSkin(std::string_view name)
{
    if (!m_data->skins.contains(name))
        return false;
    m_skin = name;
    return true;
}

void Puppet::Start(Track& track, Playing playing)
{
    // Only one earlier animation is kept. Starting a third one in the middle of a fade drops the
    // oldest at once.
    track.before = std::exchange(track.now, playing);
    track.mix = track.mixed = 0;
    if (track.before.animation) {
        const auto mix = m_mixes.find({track.before.animation->name, playing.animation->name});
        track.mix = mix == m_mixes.end() ? 0 : mix->second;
        m_notices.push_back({Notice::End, track.before.animation->name, {}});
    }
    m_notices.push_back({Notice::Start, playing.animation->name, {}});
}

void Puppet::Advance(Track& track, float seconds)
{
    Playing& now = track.now;
    track.mixed += seconds;
    // The old animation runs on while it fades, but gives no more notices.
    if (track.mixed < track.mix)
        track.before.time += seconds;
    if (!now.animation)
        return;
    const PuppetData::Animation& animation = *now.animation;
    // Keeps fmod from dividing by 0 for an animation without a length.
    const float length = std::max(animation.seconds, 0.001f);
    constexpr float kLong = 1000; // after days a number of this size would stand still
    if (now.loop && now.time > kLong + length)
        now.time = std::fmod(now.time, length) + length; // it has gone round
    float from = now.loop ? std::fmod(now.time, length) : now.time;
    now.time += seconds;
    float left = seconds;
    // Cuts the step at the end of each round. With a length of 1, a loop at 0.75 that moves on by
    // 0.5 covers 0.75 to 1, tells Complete, then covers 0 to 0.25. Each span leaves out its end,
    // so an event on the border of two steps is told once. After four rounds the rest gives no
    // notices, though the time has moved on in full.
    for (int round = 0; round < 4 && left > 0 && from < length; ++round) { // the game may have stood still
        const float to = std::min(from + left, length);
        for (const auto& event : animation.events)
            if (event.time >= from && event.time < to)
                m_notices.push_back({Notice::Event, animation.name, event.name});
        if (to >= length)
            m_notices.push_back({Notice::Complete, animation.name, {}});
        left -= to - from;
        from = now.loop && to >= length ? 0 : to;
    }
}

std::vector<Puppet::Notice> Puppet::Step(float seconds)
{
    for (auto& [number, track] : m_tracks) {
        Advance(track, seconds * speed);
        if (track.next.empty())
            continue;
        // A copy, since pop_front destroys the element. An idle track starts it at once; otherwise
        // it waits for its delay, or for the end of the first round if there is none. Each track
        // starts at most one per Step, from time 0.
        const Playing next = track.next.front();
        if (const PuppetData::Animation* const now = track.now.animation;
            now && track.now.time < (next.delay > 0 ? next.delay : now->seconds))
            continue;
        track.next.pop_front();
        Start(track, next);
    }
    // Also holds what Play has noted since the last Step.
    return std::exchange(m_notices, {});
}

// ---- What it looks like

float Puppet::PlaceOf(const Playing& playing)
{
    // A loop starts over, anything else stays at its end. The animation must not be null.
    const float length = playing.animation->seconds;
    return playing.loop && length > 0 ? std::fmod(playing.time, length) : std::min(playing.time, length);
}

std::vector<Affine> Puppet::PlaceBones() const
{
    std::vector<PuppetData::Pose> poses;
    for (const PuppetData::Bone& bone : m_data->bones)
        poses.push_back(bone.rest);
    for (const auto& [number, track] : m_tracks) {
        // Share of the new animation: 0.125 s into a fade of 0.5 s it is 0.25, and the old one
        // gets 0.75. Without a fade it is 1.
        const float weight = track.mixed < track.mix ? track.mixed / track.mix : 1;
        if (weight < 1 && track.before.animation)
            Apply(*track.before.animation, PlaceOf(track.before), 1 - weight, poses);
        if (track.now.animation)
            Apply(*track.now.animation, PlaceOf(track.now), weight, poses);
    }
    std::vector<Affine> places;
    for (size_t i = 0; i < poses.size(); ++i) {
        const int parent = m_data->bones[i].parent;
        const Affine own = ToAffine(poses[i]);
        // Parents come first in the list, so the parent's place is already there.
        places.push_back(parent < 0 ? own : places[size_t(parent)] * own);
    }
    return places;
}

const PuppetData::Picture* Puppet::PictureOf(size_t slot) const
{
    // The slot's own picture holds until a change has been reached. Changes are sorted by time, so
    // the last one reached wins, and higher tracks win over lower ones. Pictures switch at once,
    // even during a fade.
    std::string_view name = m_data->slots[slot].picture;
    for (const auto& [number, track] : m_tracks)
        if (track.now.animation)
            for (const auto& change : track.now.animation->pictures)
                if (change.slot == int(slot) && change.time <= PlaceOf(track.now))
                    name = change.picture;
    for (const std::string_view skin : {std::string_view(m_skin), std::string_view("default")})
        if (const auto found = m_data->skins.find(skin); found != m_data->skins.end())
            if (const auto picture = found->second.find(name); picture != found->second.end())
                return &picture->second;
    return nullptr;
}

void Puppet::Draw(int page, Mesh& mesh, Pixel colour) const
{
    const std::vector<Affine> places = PlaceBones();
    for (size_t i = 0; i < m_data->slots.size(); ++i) {
        const PuppetData::Picture* const picture = PictureOf(i);
        if (!picture || picture->region.page != page)
            continue;
        const Affine place = places[size_t(m_data->slots[i].bone)] * ToAffine(picture->place);
        // The mesh may hold quads already, so the indices count from its present end.
        const auto first = uint32_t(mesh.VertexCount());
        // The picture is centred on its place, hence the half taken off. The slots' order decides
        // what covers what within a page.
        for (const glm::vec2 corner : {glm::vec2(0, 0), {0, 1}, {1, 1}, {1, 0}})
            mesh.Add({place((corner - 0.5f) * picture->region.size),
                      glm::mix(picture->region.uv.min, picture->region.uv.max, corner), colour});
        mesh.AddTriangle(first, first + 1, first + 2);
        mesh.AddTriangle(first, first + 2, first + 3);
    }
}

void PuppetImage::Show(std::shared_ptr<Puppet> puppet, int page, std::shared_ptr<engine::Texture> picture)
{
    m_puppet = std::move(puppet);
    m_page = page;
    m_picture = std::move(picture);
    // Stepping a puppet tells its images nothing; only showing it marks them here.
    LookChanged();
    MeshChanged();
}

void PuppetImage::FillMesh(engine::Mesh& mesh)
{
    if (m_puppet)
        m_puppet->Draw(m_page, mesh, ToPixel(Colour()));
}

} // namespace engine::ui
