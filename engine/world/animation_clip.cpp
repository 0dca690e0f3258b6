#include "engine/world/animation_clip.h"

#include "engine/world/gltf_tree.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include <algorithm>
#include <cmath>

namespace engine {

AnimationClip::AnimationClip(std::string name, float length, std::vector<Track> tracks, std::vector<BonePose> poses,
                             std::vector<Event> events)
    : m_name(std::move(name)), m_length(length), m_tracks(std::move(tracks)), m_poses(std::move(poses)),
      m_events(std::move(events)), m_frames(m_tracks.empty() ? 0 : m_poses.size() / m_tracks.size())
{
    std::ranges::stable_sort(m_events, {}, &Event::time);
}

std::shared_ptr<AnimationClip> AnimationClip::FromFile(std::string name, std::string bytes, std::string& why)
{
    GltfTree tree;
    if (!tree.Read(bytes, why))
        return nullptr;
    if (tree.clips.empty()) {
        why = "there is no movement in it";
        return nullptr;
    }
    tree.clips[0]->m_name = std::move(name);
    return tree.clips[0];
}

void AnimationClip::Sample(float time, std::vector<BonePose>& poses) const
{
    poses.resize(m_tracks.size());
    if (!m_frames)
        return;
    const float at = std::clamp(time * kFramesPerSecond, 0.f, float(m_frames - 1));
    const size_t frame = std::min(size_t(at), m_frames - 1), next = std::min(frame + 1, m_frames - 1);
    const float part = at - float(frame);
    const BonePose* from = m_poses.data() + frame * m_tracks.size();
    const BonePose* to = m_poses.data() + next * m_tracks.size();
    for (size_t i = 0; i < m_tracks.size(); ++i) {
        const Track& track = m_tracks[i];
        if (track.moves)
            poses[i].position = glm::mix(from[i].position, to[i].position, part);
        if (track.turns) // the stored ones always take the short way to the next
            poses[i].rotation = glm::normalize(from[i].rotation * (1 - part) + to[i].rotation * part);
        if (track.scales)
            poses[i].scale = glm::mix(from[i].scale, to[i].scale, part);
    }
}

} // namespace engine
