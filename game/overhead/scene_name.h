// All words and small pictures around a name. Each stands in a slot of its own; those that a new layout doesn't write
// are gone with its end.
//
//     name.BeginLayout();
//     name.WTextOut(0, -20, "阿澈", white, kNameText);
//     name.EndLayout();
#pragma once

#include "game/overhead/scene_items.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

enum kLayer : int32_t {
    kNameText = 103,
    kLevelText = 104,
    kAvatarNameText = 105,
    kMasterNameText = 106,
    kMultiNameText = 110, // further lines
    kMultiAvatarNameText = 120,
    kNpcNameImg = 301,
    kNpcNameText = 302,
    kNpcSubNameText = 303,
    kNpcMultiNameText = 310, // further lines
    kVipImage = 400,
    kNearNameText = 401,
    kSideText = 402, // on the left; on the right kRightSide more
    kSideImage = 403,
    kSideMagic = 404,
    kMasterText = 405,
    kAliasText = 406,
    kLoverText = 407,
    kFamilyText = 408,
    kTitleText = 409,
    kCustomName = 410, // and further parts
    kRightSide = 1000,
};

class SceneName : public SceneBase {
public:
    void SetCurFont(std::string_view font) { m_Font = font; } // of the texts that are written from now on
    const std::string& CurFont() const { return m_Font; }

    void BeginLayout();
    void EndLayout();

    SceneText& WTextOut(int offx, int offy, std::string_view text, const RDColor& color, int layer);
    SceneImage& DrawSprite(int offx, int offy, int64_t image, int layer, glm::vec2 scale = glm::vec2(1));
    // Every text that is seen, from the first slot that was ever used on.
    std::vector<std::string_view> Texts() const;

protected:
    RDRect Words() const override;

private:
    template <class Item>
    struct Slot {
        int layer;
        std::unique_ptr<Item> item;
        bool isUsed = true;
    };
    template <class Item>
    Item& In(std::vector<Slot<Item>>& slots, int layer);

    std::vector<Slot<SceneText>> m_NameTexts;
    std::vector<Slot<SceneImage>> m_NameImages;
    std::string m_Font = "system";
    mutable RDRect m_words;
    mutable bool m_isMeasured = false; // until the next layout
};
