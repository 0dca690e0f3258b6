// Flat figures of many pictures that hang on bones and move. Animations play on tracks, later tracks over earlier ones,
// and fade into each other. Main thread only.
//
//     {"bones": [{"name": "hips", "x": 0, "y": 90}, {"name": "arm", "parent": "hips", "x": 20, "y": 60, "turn": -30}],
//      "slots": [{"name": "sleeve", "bone": "arm", "picture": "sleeve"}],           from the back to the front
//      "skins": {"default": {"sleeve": {"region": "sleeve-red", "x": 0, "y": -20, "turn": 0, "scale": 1}}},
//      "animations": {"wave": {"seconds": 1.2,
//          "bones": {"arm": {"turn": [[0, 0], [0.6, 40], [1.2, 0]], "move": [[0, 0, 0]], "scale": [[0, 1, 1]]}},
//          "pictures": {"sleeve": [[0, "sleeve"], [0.6, "fist"]]}, "events": [[0.6, "rustle"]]}}}
//
// Keys come on top of the bones at rest. A skin says what a picture's name looks like; what it lacks, "default" has.
// The pictures lie on pages, and a text says where:
//
//     (an empty line)
//     figure.png
//     size 512 256
//     sleeve-red 10 20 64 48        x, y, width, height, from the upper left corner
#pragma once

#include "engine/gfx/texture.h"
#include "engine/ui/graphic.h"

#include <deque>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine::ui {

struct PuppetData {
    struct Region {
        int page = 0;
        Rect uv;
        glm::vec2 size{0};
    };
    struct Pose {
        glm::vec2 move{0}, scale{1};
        float turn = 0; // degrees, counter-clockwise
    };
    struct Bone {
        std::string name;
        int parent = -1;
        Pose rest;
    };
    struct Slot {
        std::string name, picture;
        int bone = 0;
    };
    struct Picture {
        Region region;
        Pose place; // on its bone
    };
    using Skin = std::map<std::string, Picture, std::less<>>;
    struct Animation {
        enum Kind : uint8_t { Turn, Move, Scale };
        struct Key {
            float time;
            glm::vec2 value;
        };
        struct Track {
            int bone;
            Kind kind;
            std::vector<Key> keys;
        };
        struct Change {
            float time;
            int slot;
            std::string picture; // none for an empty one
        };
        struct Event {
            float time;
            std::string name;
        };
        std::string name;
        float seconds = 0;
        std::vector<Track> tracks;
        std::vector<Change> pictures; // by time
        std::vector<Event> events;
    };

    std::vector<Bone> bones; // parents first
    std::vector<Slot> slots;
    std::map<std::string, Skin, std::less<>> skins;
    std::map<std::string, Animation, std::less<>> animations;

    // None with a text that says what is wrong.
    static std::shared_ptr<const PuppetData> FromText(std::string_view figure, std::string_view pages,
                                                      std::string& why);
    // The pages' names: each line behind an empty one.
    static std::vector<std::string> PageNames(std::string_view pages);
};

// One figure and what it does.
class Puppet {
public:
    explicit Puppet(std::shared_ptr<const PuppetData> data) : m_data(std::move(data)) {}

    float speed = 1;

    // False for an unknown animation.
    bool Play(int track, std::string_view animation, bool loop);
    // After what plays there: that many seconds after its beginning, or when it is over for 0.
    bool Queue(int track, std::string_view animation, bool loop, float delay);
    void SetMix(std::string_view from, std::string_view to, float seconds);
    bool SetSkin(std::string_view name);

    struct Notice {
        enum Kind : uint8_t { Start, End, Complete, Event } kind;
        std::string animation, event;
    };
    // What happened meanwhile, in its order.
    std::vector<Notice> Step(float seconds);

    void Draw(int page, Mesh& mesh, Pixel colour) const;

private:
    struct Playing {
        const PuppetData::Animation* animation = nullptr;
        float time = 0;
        bool loop = false;
        float delay = 0;
    };
    struct Track {
        Playing now, before;
        float mix = 0, mixed = 0; // seconds
        std::deque<Playing> next;
    };
    const PuppetData::Animation* Find(std::string_view name) const;
    void Start(Track& track, Playing playing);
    void Advance(Track& track, float seconds);
    static float PlaceOf(const Playing& playing);
    std::vector<Affine> PlaceBones() const;
    const PuppetData::Picture* PictureOf(size_t slot) const;

    std::shared_ptr<const PuppetData> m_data;
    std::map<int, Track> m_tracks;
    std::map<std::pair<std::string, std::string>, float> m_mixes;
    std::string m_skin = "default";
    std::vector<Notice> m_notices;
};

// Shows what of a figure lies on one page.
class PuppetImage : public Graphic {
public:
    void Show(std::shared_ptr<Puppet> puppet, int page, std::shared_ptr<engine::Texture> picture);

protected:
    void FillMesh(engine::Mesh& mesh) override;
    engine::Texture* ShownTexture() override { return m_picture.get(); }

private:
    std::shared_ptr<Puppet> m_puppet;
    int m_page = 0;
    std::shared_ptr<engine::Texture> m_picture;
};

} // namespace engine::ui
