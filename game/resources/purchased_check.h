// The resources that this edition of the game doesn't have: prefixes of asset ids. They count as absent.
#pragma once

#include "game/util/tables/data_pools.h"

#include <array>
#include <cstdint>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// What game code asks for. The kind decides how an id becomes an asset's name.
enum class ResourceKind : uint8_t { Object, Motion, Sprite, Shader, Audio, Font, Text, Texture, Count };

struct NotPurchasedList {
    std::vector<std::string> item;
    RECORD_FIELDS(NotPurchasedList, {"item", &Self::item, Elements})
};

struct Purchased {
    NotPurchasedList Prefixes;
    RECORD_FIELDS(Purchased, {"pic_res", &Self::Prefixes})
};

class PurchasedCheck : public ListDataPool<Purchased> {
public:
    static PurchasedCheck& Instance();
    static constexpr std::string_view Shadow = "Shadow";

    std::string Path() const override { return "db/not_purchased_resource.xml"; }
    std::string DesName() const override { return "资源检查"; }
    std::string ItemName() const override { return "root"; }
    PathType CfgPathType() const override { return PathType::DB; }
    void OnLoadDone() override;
    void Clear() override;

    // False for everything until the table is loaded.
    bool IsNotPurchasedResource(std::string_view assetId, ResourceKind kind);
    // The id as the prefixes mean it; empty for what is never left out.
    static std::string GetAssetName(std::string_view assetId, ResourceKind kind);

private:
    std::set<std::string, std::less<>> m_NotPurchasedItems;
    std::array<std::unordered_map<std::string, bool>, size_t(ResourceKind::Count)> m_known; // answers given
};

// An asset id's text before its first "_", and what follows it.
struct AssetIdParts {
    explicit AssetIdParts(std::string_view id);
    std::string head; // 4 and 9 characters get a "0" in front with Complete
    std::string_view tail;

    // Makes the head 5 or 10 characters long. False, with a log line, when it can't be.
    bool Complete(std::string_view id);
};
