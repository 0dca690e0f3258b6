/*
 * Packs loose pictures into one page with a JSON text that describes them, and builds sprites from
 * such a text. PackSprites trims the pictures, finds a page size they fit, copies them and writes
 * the members that FromText reads, so both have to change together. Pictures count rows from the
 * top, but the rectangles in the text count from the lower left corner, as sprites do.
 */
#include "engine/gfx/sprite_atlas.h"

#include "common/json.h"
#include "engine/core/log.h"

#include <algorithm>
#include <numeric>

namespace engine {
namespace {

// Four numbers, or what there is of them.
std::array<float, 4> Four(const OrderedJson& sprite, const char* member)
{
    // A missing member or a short list leaves zeros. A value that isn't a number throws, which
    // FromText catches.
    std::array<float, 4> numbers{};
    if (const auto found = sprite.find(member); found != sprite.end())
        for (size_t i = 0; i < numbers.size() && i < found->size(); ++i)
            numbers[i] = found->at(i).get<float>();
    return numbers;
}

// Left, bottom, right, top: the order in which PackSprites writes them.
Edges ToEdges(const std::array<float, 4>& sides)
{
    return {sides[0], sides[1], sides[2], sides[3]};
}

} // namespace

std::shared_ptr<SpriteAtlas>
SpriteAtlas::FromText(std::string_view name, std::string_view text,
                      const std::function<std::shared_ptr<Texture>(const std::string& page)>& openPage)
{
    // The result is never null; without a page, or with a text that can't be read, the atlas is
    // empty.
    auto atlas = std::make_shared<SpriteAtlas>();
    try {
        const OrderedJson json = OrderedJson::parse(text);
        const std::shared_ptr<Texture> page = openPage(json.at("page").get<std::string>());
        if (!page)
            return atlas;
        const Rect whole{glm::vec2(0), glm::vec2(page->Size())};
        for (const OrderedJson& entry : json.at("sprites")) {
            auto sprite = std::make_shared<Sprite>();
            sprite->name = entry.at("name").get<std::string>();
            const auto [x, y, width, height] = Four(entry, "pixels");
            sprite->pixels = {{x, y}, {x + width, y + height}};
            sprite->padding = ToEdges(Four(entry, "padding"));
            sprite->border = ToEdges(Four(entry, "border"));
            const std::array<float, 4> pivot = Four(entry, "pivot");
            sprite->pivot = {pivot[0], pivot[1]};
            sprite->texture = page;
            if (page == Texture::Placeholder()) {
                sprite->pixels = whole; // the page's own picture is missing, and that shall be seen
            } else if (sprite->pixels.IsEmpty() || !(sprite->pixels.Common(whole) == sprite->pixels)) {
                // The part shared with the page must equal the rectangle itself. On a page 64
                // wide, x 60 with width 8 ends at 68, is cut to 64, and so differs.
                LogWarning("atlas \"{}\": \"{}\" reaches over the page's edge and is left out", name, sprite->name);
                continue;
            }
            // A later sprite of the same name replaces the earlier one.
            atlas->m_sprites[sprite->name] = std::move(sprite);
        }
    } catch (const OrderedJson::exception& error) {
        LogError("atlas \"{}\" can't be read: {}", name, error.what());
        // Drops the sprites read before the error, so a broken text doesn't give half an atlas.
        atlas->m_sprites.clear();
    }
    return atlas;
}

const std::shared_ptr<Sprite>& SpriteAtlas::Find(std::string_view name) const
{
    // Gives the returned reference something lasting to point to when the name is unknown.
    static const std::shared_ptr<Sprite> none;
    const auto found = m_sprites.find(name);
    return found != m_sprites.end() ? found->second : none;
}

namespace {

// Columns and rows of the picture that hold anything, from the upper left corner.
struct Content {
    int left = 0, top = 0, right = 0, bottom = 0; // the last two are behind it
};

Content ContentOf(const LooseSprite& sprite)
{
    const glm::ivec2 size = sprite.picture.Size();
    // A picture with a border is kept whole, transparent sides included.
    if (!(sprite.border == Edges()))
        return {0, 0, size.x, size.y};
    // Starts inside out, so the first visible pixel sets all four sides. Visible columns 3 to 5
    // give left 3 and right 6.
    Content content{size.x, size.y, 0, 0};
    for (int y = 0; y < size.y; ++y)
        for (int x = 0; x < size.x; ++x)
            if (sprite.picture.At(x, y).a) {
                content.left = std::min(content.left, x);
                content.right = std::max(content.right, x + 1);
                content.top = std::min(content.top, y);
                content.bottom = std::max(content.bottom, y + 1);
            }
    // `right` is still 0 only if no pixel is visible. Such a picture keeps its upper left pixel,
    // so that it still gets an entry.
    return content.right ? content : Content{0, 0, std::min(size.x, 1), std::min(size.y, 1)};
}

// Each picture has its own edge once more around it, so that nothing of a neighbour shines in when it is scaled.
constexpr int kGap = 1;

} // namespace

std::optional<PackedSprites> PackSprites(std::vector<LooseSprite> sprites, const std::string& pageFile, int maxSide)
{
    std::vector<Content> contents;
    for (const LooseSprite& sprite : sprites)
        contents.push_back(ContentOf(sprite));
    const auto width = [&](size_t i) { return contents[i].right - contents[i].left + 2 * kGap; };
    const auto height = [&](size_t i) { return contents[i].bottom - contents[i].top + 2 * kGap; };

    // Rows of pictures, the highest first.
    std::vector<size_t> order(sprites.size());
    std::iota(order.begin(), order.end(), size_t(0));
    // Pictures of equal height keep their given order, so the same input gives the same page.
    std::ranges::stable_sort(order, std::greater(), height);
    std::vector<glm::ivec2> places(sprites.size());
    // Fills `places` as it goes. A failed try leaves it half written, and the next try starts over
    // from the first picture.
    const auto fits = [&](glm::ivec2 page) {
        glm::ivec2 at(0);
        int rowHeight = 0;
        for (const size_t i : order) {
            if (at.x + width(i) > page.x) {
                at = {0, at.y + rowHeight};
                rowHeight = 0;
            }
            rowHeight = std::max(rowHeight, height(i));
            // The width is checked again because a picture wider than the page doesn't fit into a
            // fresh row either.
            if (width(i) > page.x || at.y + rowHeight > page.y)
                return false;
            places[i] = at;
            at.x += width(i);
        }
        return true;
    };
    // Grows by one side at a time: 32 x 32, 64 x 32, 64 x 64, 128 x 64.
    glm::ivec2 size(32);
    while (!fits(size)) {
        (size.x <= size.y ? size.x : size.y) *= 2;
        if (size.x > maxSide || size.y > maxSide)
            return std::nullopt;
    }

    PackedSprites packed{Picture(size), {}};
    OrderedJson list = OrderedJson::array();
    for (size_t i = 0; i < sprites.size(); ++i) {
        const Content& content = contents[i];
        const Picture& from = sprites[i].picture;
        // An empty picture has no pixel to copy, and the clamping below would get an upper bound
        // under its lower one. It gets no entry in the text.
        if (from.IsEmpty())
            continue;
        // Clamping repeats the outermost pixels in the gap: x = 0 and x = 1 both read the column
        // content.left.
        for (int y = 0; y < height(i); ++y)
            for (int x = 0; x < width(i); ++x)
                packed.page.At(places[i].x + x, places[i].y + y) =
                    from.At(std::clamp(content.left + x - kGap, content.left, content.right - 1),
                            std::clamp(content.top + y - kGap, content.top, content.bottom - 1));
        const int contentWidth = content.right - content.left, contentHeight = content.bottom - content.top;
        const Edges& border = sprites[i].border;
        // Turns the row from the top into one from the bottom: on a page 64 high, a content of 20
        // rows placed at 10 starts at 64 - 10 - 1 - 20 = 33. The padding records what was trimmed,
        // so that the sprite's full size can be restored.
        list.push_back({
            {"name", sprites[i].name},
            {"pixels", {places[i].x + kGap, size.y - places[i].y - kGap - contentHeight, contentWidth, contentHeight}},
            {"padding", {content.left, from.Size().y - content.bottom, from.Size().x - content.right, content.top}},
            {"border", {border.left, border.bottom, border.right, border.top}},
            {"pivot", {sprites[i].pivot.x, sprites[i].pivot.y}},
        });
    }
    OrderedJson json;
    json["page"] = pageFile;
    json["sprites"] = std::move(list);
    packed.text = json.dump(1);
    return packed;
}

} // namespace engine
