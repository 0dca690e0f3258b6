#include "game/overhead/bind_role_action.h"

#include <algorithm>
#include <unordered_set>

namespace {

std::unordered_set<int32_t> s_tags; // of all living pictures

int32_t NewTag()
{
    constexpr int32_t kLast = 2147483645;
    static int32_t s_tag = 0;
    do
        s_tag = s_tag >= kLast ? 1 : s_tag + 1;
    while (!s_tags.insert(s_tag).second);
    return s_tag;
}

} // namespace

BindRoleAction::ActionHead::ActionHead(const Images& images) : tag(NewTag()), images(images), current(images.first) {}

BindRoleAction::ActionHead::~ActionHead()
{
    s_tags.erase(tag);
}

int32_t BindRoleAction::CreateImageAction(const Images& images)
{
    return m_heads.emplace_back(std::make_unique<ActionHead>(images))->tag;
}

void BindRoleAction::AddAction(int32_t tag, const NodeAction& action)
{
    for (const auto& head : m_heads)
        if (head->tag == tag)
            head->actions.push_back(action);
}

void BindRoleAction::Draw(const glm::vec3& point, uint32_t now)
{
    const uint32_t elapsed = m_lastDraw ? now - m_lastDraw : 0;
    m_lastDraw = now;
    std::erase_if(m_heads, [](const auto& head) { return head->actions.empty(); });
    for (const auto& head : m_heads) {
        Overhead::The().Layer(OverheadLayer::Hurt).Add(head->sprite);
        head->sprite.SetPos(point);
        head->Step(elapsed);
    }
}

void BindRoleAction::ActionHead::Step(uint32_t elapsed)
{
    NodeAction& action = actions.front();
    action.nCurTime = int32_t(std::min<int64_t>(int64_t(action.nCurTime) + elapsed, action.nTime));
    const float part = action.nTime > 0 ? float(action.nCurTime) / float(action.nTime) : 1;
    const auto between = [part](auto from, auto to) { return float(from) * (1 - part) + float(to) * part; };

    glm::vec2 scale(1);
    float angle = 0;
    RDColor color(images.color);
    if (action.IsScaleAction())
        scale = {between(action.nSrcScaleX, action.nTarScaleX), between(action.nSrcScaleY, action.nTarScaleY)};
    if (action.IsRotateAction())
        angle = between(action.nSrcAngle, action.nTarAngle);
    if (action.IsTransAction()) { // and stays there
        images.x = int(between(action.nSrcPosX, action.nTarPosX));
        images.y = int(between(action.nSrcPosY, action.nTarPosY));
    }
    if (action.IsColorAction()) {
        const glm::vec4 mixed =
            glm::mix(RDColor(action.nSrcColor).GetColor(), RDColor(action.nTarColor).GetColor(), part);
        color.SetColor(mixed.r, mixed.g, mixed.b, color.GetColor().a);
    }
    sprite.SetAlpha(action.IsAlphaAction() ? between(action.nSrcAlpha, action.nTarAlpha) / 255 : 1);
    NextImage(elapsed);
    sprite.SetImageID(current);
    sprite.SetScale(scale.x, scale.y);
    sprite.SetAngle(angle);
    sprite.SetPivot(images.anchorX, images.anchorY);
    sprite.SetOffset(images.x, -images.y);
    sprite.SetColor(color);
    if (action.nCurTime >= action.nTime)
        actions.pop_front();
}

void BindRoleAction::ActionHead::NextImage(uint32_t elapsed)
{
    waited += elapsed;
    if (waited < images.delay)
        return;
    waited -= images.delay;
    if (current < images.last)
        ++current;
    else if (images.loops == 0 || ++played < images.loops)
        current = images.first;
    else
        played = images.loops; // it stays at the last one
}
