// Many small pictures on one texture, found by their names.
//
// The text form stands beside the page's picture. Rectangles are left, lower edge, width, height from the page's lower
// left corner; sides are left, lower, right, upper.
//     {"page": "icons.png", "sprites": [
//         {"name": "sword", "pixels": [2, 2, 40, 38], "padding": [1, 0, 0, 3], "border": [8, 8, 8, 8],
//          "pivot": [0, 0]}]}
#pragma once

#include "engine/gfx/picture.h"
#include "engine/gfx/sprite.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

class SpriteAtlas {
public:
    // `openPage` gets the page's file name. Sprites that reach over the page's edge are told and left out; a text that
    // can't be read at all gives an empty atlas.
    static std::shared_ptr<SpriteAtlas>
    FromText(std::string_view name, std::string_view text,
             const std::function<std::shared_ptr<Texture>(const std::string& page)>& openPage);

    // None when there is no such sprite.
    const std::shared_ptr<Sprite>& Find(std::string_view name) const;
    size_t Count() const { return m_sprites.size(); }

private:
    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    std::unordered_map<std::string, std::shared_ptr<Sprite>, Hash, std::equal_to<>> m_sprites;
};

// What an atlas is made of, for those who prepare content.
struct LooseSprite {
    std::string name;
    Picture picture;
    Edges border;
    glm::vec2 pivot{0};
};

struct PackedSprites {
    Picture page;
    std::string text; // the form above
};

// One page with room for all, its sides powers of two. Transparent sides are cut off, but not from pictures with a
// border. None when they don't fit into `maxSide`.
std::optional<PackedSprites> PackSprites(std::vector<LooseSprite> sprites, const std::string& pageFile,
                                         int maxSide = 4096);

} // namespace engine
