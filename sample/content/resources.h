// Collects what the game finds under "Resource3D". Steps put assets into bundles; the last one packs them and writes
// the index files:
//
//     Resources& all = Resources::The();
//     all.AddAsset("19/19001.enc", "19001.spriteatlas", text);
//     all.AddEntry("19/19001.enc", "19001.png", png);            // inside only: the atlas names it
//     all.AddPicture(1900100100, {16, 40});
//
//     out/data/Resource3D      what stands on the device before the game starts
//     out/server/...           what the content server offers: every bundle
#pragma once

#include "engine/gfx/sprite_atlas.h"

#include <glm/vec2.hpp>

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace sample {

class Resources {
public:
    static Resources& The();

    // Under the name that the game asks for.
    void AddAsset(const std::string& bundle, const std::string& asset, std::string bytes);
    // Another name for the asset.
    void AddName(const std::string& asset, const std::string& otherName);
    void AddEntry(const std::string& bundle, const std::string& entry, std::string bytes);
    void AddDependency(const std::string& bundle, const std::string& dependency);
    // It comes with the game; others are fetched when they are needed.
    void Install(const std::string& bundle) { m_installed.insert(bundle); }

    void AddPicture(int64_t id, glm::ivec2 size) { m_pictures[id] = size; }
    // Pictures named by their ids, as one atlas with its bundle. `key` is the part of the ids that names it.
    void AddAtlas(const std::string& key, std::vector<engine::LooseSprite> sprites);
    // An atlas for each group of ids that begin with the same five digits; all come with the game.
    void InstallPictures(std::vector<engine::LooseSprite> sprites);
    // How finely the pictures of the five-character id are divided into atlases, 1 to 5.
    void AddDivision(const std::string& id, int level) { m_divisions[id] = level; }

    void Pack(const std::string& out) const;

private:
    struct Name {
        std::string bundle, entry;
    };

    std::map<std::string, std::map<std::string, std::string>> m_bundles; // entries by bundle
    std::map<std::string, Name> m_assets;
    std::map<std::string, std::set<std::string>> m_dependencies;
    std::set<std::string> m_installed;
    std::map<int64_t, glm::ivec2> m_pictures;
    std::map<std::string, int> m_divisions;
};

} // namespace sample
