#include "game/gui/texture_ptr.h"

#include "common/file.h"
#include "game/base/debug.h"
#include "game/base/timer_manager.h"
#include "game/data/anim_info.h"
#include "game/gui/tga_loader.h"
#include "game/index/resource_index.h"
#include "game/resources/resource_manager.h"
#include "game/session/user_image_manager.h"

#include <algorithm>
#include <filesystem>

namespace {

constexpr int64_t kFramesPerBlock = 100; // ids that one moving picture may take

// The tables of pictures that windows may show.
bool IsImageID(int64_t id)
{
    constexpr int64_t kClasses[] = {15, 16, 18, 19, 20, 30, 40};
    constexpr int64_t kMostTables = 420;
    return std::ranges::find(kClasses, id / 100'000'000) != std::end(kClasses) && id / 10'000'000 < kMostTables;
}

const TexturePtr::Sprite kNoSprite;

} // namespace

bool TexturePtr::CheckImageID(int64_t id)
{
    const UserImageManager& files = UserImageManager::Instance();
    if (!files.IsFileImageID(id))
        return GUIAtlasDataPool::Instance().Has(id);
    std::error_code error;
    return std::filesystem::is_regular_file(files.GetUserIntImageFileName(id), error);
}

std::optional<uint32_t> TexturePtr::FrameTime(int64_t id)
{
    const int64_t group = id / 100'000;
    if (group < 0 || group > 99'999)
        return std::nullopt;
    char digits[5];
    const auto end = group >= 1000 ? fmt::format_to(digits, "{:05}", group) : fmt::format_to(digits, "{}", group);
    const AnimInfo* found = AnimInfoDataPool::Instance().Get(std::string_view(digits, size_t(end - digits)));
    return found ? std::optional(found->Elipse) : std::nullopt;
}

void TexturePtr::SetImage(int64_t id)
{
    if (id == m_ImageID)
        return;
    const std::optional<uint32_t> frameTime = FrameTime(id);
    if (frameTime)
        Clear(false);
    m_IsAminal = frameTime.has_value();
    m_elapseTime = frameTime.value_or(0);
    m_ImageID = id;
    if (!m_IsAminal)
        return AddImage(id);
    if (id <= 0 || !IsImageID(id))
        return;
    // As many frames as there are ids without a gap.
    const int64_t first = id / kFramesPerBlock * kFramesPerBlock;
    for (int64_t frame = first; frame < first + kFramesPerBlock && CheckImageID(frame); ++frame)
        Load(frame);
}

TexturePtr::Entry* TexturePtr::Find(int64_t id)
{
    const auto found = std::ranges::find(m_UITextureCache, id, &Entry::id);
    return found == m_UITextureCache.end() ? nullptr : &*found;
}

void TexturePtr::AddImage(int64_t id)
{
    if (id > 0 && IsImageID(id) && !Find(id) && CheckImageID(id))
        Load(id);
}

void TexturePtr::DelImage(int64_t id)
{
    if (const Entry* entry = Find(id)) {
        UnLoad(*entry);
        m_UITextureCache.erase(m_UITextureCache.begin() + (entry - m_UITextureCache.data()));
    }
}

void TexturePtr::Load(int64_t id)
{
    const bool isFile = UserImageManager::Instance().IsFileImageID(id);
    // One that can't be read is remembered too, else it would be read in every frame.
    m_UITextureCache.push_back({id, isFile, isFile ? LoadFile(id) : nullptr, !isFile});
    if (!isFile)
        ResourceManager::Instance().LoadAssetAsync<engine::Sprite>(id, {this, &TexturePtr::ImageBack});
}

TexturePtr::Sprite TexturePtr::LoadFile(int64_t id)
{
    const UserImageManager& files = UserImageManager::Instance();
    const std::string file = files.GetUserIntImageFileName(id);
    std::string error = "can't be read";
    std::optional<engine::Picture> picture;
    if (const std::optional<std::string> bytes = common::ReadFile(file))
        picture = files.GetImageFileType(id) == e_image_tga ? TGALoader::LoadTGA(*bytes, error)
                                                            : engine::Picture::Decode(*bytes, error);
    if (picture)
        return engine::Sprite::FromTexture(engine::Texture::Create(file, std::move(*picture)));
    CDebug::LogError("{}: {}", file, error);
    return nullptr;
}

void TexturePtr::UnLoad(const Entry& entry)
{
    if (entry.isFile)
        return;
    if (entry.sprite)
        ResourceManager::Instance().Destroy(entry.sprite);
    else
        ResourceManager::Instance().UnLoadAsset<engine::Sprite>(entry.id, {this, &TexturePtr::ImageBack});
}

void TexturePtr::ImageBack(int64_t id, Sprite sprite)
{
    if (Entry* entry = Find(id)) {
        entry->sprite = std::move(sprite);
        entry->isLoading = false;
    }
}

bool TexturePtr::IsLoading(int64_t id) const
{
    return std::ranges::any_of(m_UITextureCache, [id](const Entry& one) { return one.id == id && one.isLoading; });
}

const TexturePtr::Sprite& TexturePtr::GetTexture(int64_t id)
{
    const Entry* asked = Find(id);
    if (!asked) {
        AddImage(id);
        return kNoSprite;
    }
    if (m_elapseTime == 0)
        return asked->sprite;
    const uint32_t now = TimerManager::Instance().g_curTime;
    if (m_oldTime == 0)
        m_oldTime = now;
    if (now - m_oldTime > m_elapseTime) { // one step, however long ago the last one was
        m_oldTime = now;
        ++m_count;
    }
    return m_UITextureCache[m_count % m_UITextureCache.size()].sprite;
}

void TexturePtr::Clear(bool all)
{
    for (const Entry& entry : std::exchange(m_UITextureCache, {}))
        UnLoad(entry);
    m_ImageID = 0;
    m_oldTime = m_count = 0;
    m_IsAminal = false;
    if (all)
        m_elapseTime = 0;
}
