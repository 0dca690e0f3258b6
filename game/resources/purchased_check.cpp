#include "game/resources/purchased_check.h"

POOL_INSTANCE(PurchasedCheck)

AssetIdParts::AssetIdParts(std::string_view id)
{
    const size_t end = id.find("Lightmap") == id.npos ? id.find('_') : id.npos;
    head = id.substr(0, end);
    tail = end == id.npos ? std::string_view() : id.substr(end + 1);
}

bool AssetIdParts::Complete(std::string_view id)
{
    if (head.size() == 4 || head.size() == 9)
        head = "0" + head;
    if (head.size() == 5 || head.size() == 10)
        return true;
    CDebug::LogError("LoadAsset id {} is error", id);
    return false;
}

void PurchasedCheck::OnLoadDone()
{
    if (Count() == 0)
        return;
    m_NotPurchasedItems = {Get(0)->Prefixes.item.begin(), Get(0)->Prefixes.item.end()};
    m_known = {};
}

void PurchasedCheck::Clear()
{
    ListDataPool::Clear();
    m_NotPurchasedItems.clear();
    m_known = {};
}

std::string PurchasedCheck::GetAssetName(std::string_view assetId, ResourceKind kind)
{
    if ((kind != ResourceKind::Object && kind != ResourceKind::Sprite) || assetId.find("Lightmap") != assetId.npos)
        return {};
    AssetIdParts parts(assetId);
    return parts.head != Shadow && parts.Complete(assetId) ? parts.head : std::string();
}

bool PurchasedCheck::IsNotPurchasedResource(std::string_view assetId, ResourceKind kind)
{
    if (m_NotPurchasedItems.empty())
        return false;
    const auto [known, isNew] = m_known[size_t(kind)].try_emplace(std::string(assetId));
    if (isNew) {
        const std::string name = GetAssetName(assetId, kind);
        for (size_t length = 1; length <= name.size() && !known->second; ++length)
            known->second = m_NotPurchasedItems.contains(std::string_view(name).substr(0, length));
    }
    return known->second;
}
