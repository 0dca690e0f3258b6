// Bars that scripts hang over a player, each by a name of its own: a picture filled by value and total, its background,
// and both numbers above.
#pragma once

#include "game/overhead/scene_head.h"

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>

class UIRenderItem : public SceneHead {
public:
    UIRenderItem(int64_t frontImage, int64_t backImage);

    void SetItemFrontImage(int64_t image, const RDColor& color);
    void SetItemBackImage(int64_t image, const RDColor& color);
    void SetItemMaxValue(int value);
    void SetItemCurValue(int value); // at most the total of now
    void SetItemShowText(bool show) { m_text.SetVisibleM(show); }
    RDPoint GetPos() const override { return Position() + Offset(); }

private:
    void ShowValue();
    int m_Value = 0, m_Total = 0;
};

class UIBindToRole {
public:
    // False when there is one of that name.
    bool CreateUIRenderItem(std::string_view id, int64_t frontImage, int64_t backImage, int offsetX, int offsetY);
    void DeleteUIRenderItem(std::string_view id);
    void DeleteAllUIRenderItem() { m_UIRenderItemMap.clear(); }
    UIRenderItem* Find(std::string_view id) const;

    void Render(SceneBase& layer, const glm::vec3& head); // once a frame

private:
    std::map<std::string, std::unique_ptr<UIRenderItem>, std::less<>> m_UIRenderItemMap;
};
