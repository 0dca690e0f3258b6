// What is fetched before the game starts, behind the loading screen: packs of movements, maps with their scenery, and
// single bundles. "CheckMPKId.xml" names them.
#pragma once

#include "game/scene/tile.h"

#include "engine/core/routine.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

struct DynamicSceneObj;
class MapData;

class Preload {
public:
    // One after the other. What fails four times is named on the screen and left out.
    engine::Routine Run();

    // The asset that an id of the list stands for; empty for none.
    static std::string GetAssetName(std::string_view id);

    // "reed_town.map(12,34)": a map, and where players come in. Without a place the tile is invalid.
    struct MapEntry {
        explicit MapEntry(std::string_view id);
        std::string name;
        Tile jumpPoint = Tile::invalid;
    };

private:
    // A file that a list names with its check sum.
    struct File {
        std::string path;
        uint32_t crc = 0;
        std::function<std::string(int dirtyCount)> address; // another place after each failure
        std::string unpackTo;                               // a folder, for archives
    };

    void ReadList();
    engine::Routine DownLoadPackLoad();
    engine::Routine DownLoadPreMapLoad();
    engine::Routine DownLoadPreLoad();

    engine::Routine Fetch(File file);
    engine::Routine DownLoad(File file, int dirtyCount);
    engine::Routine FetchMap(MapEntry entry);
    engine::Routine FetchScene(std::string scene, MapEntry entry, MapData* map);
    static engine::Routine PlaceObjects(std::string scene, MapData* map);
    void LoadObject(const DynamicSceneObj& object);
    engine::Routine WaitForObjects();

    void Begin(std::string_view text);
    void ShowProgress(float ofThisOne) const;

    std::vector<std::string> Packloads, PreMaploads, Preloads;
    int m_PreloadTol = 0, m_PreloadCur = 0;            // counted over all three lists
    std::string m_error;                               // of the last download; empty when it is there
    std::unordered_set<std::string> m_PreLoadNameList; // bundles asked for by scenery
    // Objects of the scenery that are still to come; they may come when nobody waits any more.
    std::shared_ptr<int> m_DownloadCount = std::make_shared<int>();
};
