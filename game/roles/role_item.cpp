#include "game/roles/role_item.h"

#include "game/data/item_tables.h"
#include "game/data/skill_tables.h"
#include "game/index/font_config.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_effects.h"
#include "game/roles/role_manager.h"
#include "game/scene/main_camera.h"
#include "game/session/cloud_mode.h"
#include "game/session/game_status.h"
#include "game/settings/basic_setting.h"
#include "game/settings/game_setting_parse.h"
#include "game/settings/item_classes.h"
#include "game/settings/item_setting.h"
#include "game/skills/magic_manager.h"
#include "game/stores/ground_item_effects.h"

#include "engine/world/model_renderer.h"

#include <algorithm>

using namespace protocol;

namespace {

constexpr const char* kFont = "ItemName";
constexpr uint32_t kShine = 100000520;             // effect
constexpr float kLow = 0.2f, kHigh = 3.5f;         // of the card above the ground
constexpr float kUpTime = 0.15f, kDownTime = 0.1f; // seconds
constexpr float kCardSize = 0.55f;                 // of its longer side

bool Holds(const std::unordered_map<uint32_t, bool>& list, uint32_t id)
{
    const auto found = list.find(id);
    return found != list.end() && found->second;
}

int64_t GoldIcon(int32_t amount)
{
    constexpr int32_t kPiles[] = {30, 150, 300, 1000};
    return 1990265531 + (std::ranges::upper_bound(kPiles, amount) - std::begin(kPiles));
}

// An upright card with the sprite on it.
std::shared_ptr<engine::ModelMesh> Card(const engine::Sprite& sprite)
{
    const glm::vec2 size = sprite.Size(), half = size / std::max(size.x, size.y) * kCardSize / 2.f;
    const engine::Rect uv = sprite.OuterUv();
    const auto corner = [&](float x, float y) {
        engine::ModelVertex vertex;
        vertex.position = {x * half.x, (y + 1) * half.y, 0};
        vertex.normal = {0, 0, -1};
        vertex.uv = glm::mix(uv.min, uv.max, glm::vec2(x + 1, y + 1) / 2.f);
        return vertex;
    };
    return std::make_shared<engine::ModelMesh>(
        std::vector<engine::ModelVertex>{corner(-1, -1), corner(-1, 1), corner(1, 1), corner(1, -1)},
        std::vector<uint32_t>{0, 1, 2, 2, 3, 0});
}

// On the thing, or on the ground below it, as the effect is made for.
uint64_t ShowOver(RoleItem& item, int64_t id, const glm::vec3& offset)
{
    MagicManager* const magices = Managers::Magic();
    const glm::vec3 place = item.GetPosition() + offset;
    Magic* magic = magices ? magices->CreateTargetMagic(int32_t(id), &item, place) : nullptr;
    if (!magic && magices && (magic = magices->CreateMagic(int32_t(id), 0, nullptr, place)))
        magic->SetAutoHeight(true);
    if (!magic)
        return 0;
    magic->IsPersistent = magic->Loop = true;
    return magic->MagicID;
}

bool Wants(uint16_t item, EPickupConfig attribute)
{
    const GameItemSettingData2* const settings = GameSettingParse::Instance().GetGameItemSettingData2();
    return settings && settings->GetItemAttribute(item, attribute);
}

} // namespace

// ---- Life

void RoleItem::Init(uint64_t id)
{
    DestroyRes();
    Role::Init(id);
    SetName("Item");
    m_TemplateID = 0;
    m_SkillID = m_StackIndex = 0;
    m_ShowItemName.clear();
    m_IsDropAppear = m_IsMagicItem = false;
    m_AppearTick = m_ProtectEndTick = 0;
    m_AskedTick.reset();
    m_ItemOwnerGUID = 0;
    m_ItemNameColorFromAppearNtf.reset();
    m_UpdateName = true;
}

void RoleItem::OnDestroy()
{
    Role::OnDestroy();
    DestroyRes();
}

void RoleItem::DestroyRes()
{
    for (uint64_t* const effect : {&m_Effect, &m_ShineEffect})
        RoleEffects::Remove(std::exchange(*effect, 0));
    for (ObjAction* const jump : GetChildNodes<ObjAction>())
        jump->Destroy();
    if (m_Pannel)
        m_Pannel->DestroyNow();
    m_Pannel = nullptr;
    m_TexturePtr.Clear();
    m_DropIcon = 0;
    m_IconInit = false;
    m_pName.reset();
}

const ItemDB* RoleItem::GetItemDB() const
{
    return ItemDBMgr::Instance().Get(m_TemplateID);
}

bool RoleItem::IsGold() const
{
    return m_TemplateID >= RoleDataManager::GOLD_ITEM_TEMPLATEID;
}

void RoleItem::SetItem()
{
    DestroyRes();
    const ItemDB* const kind = GetItemDB();
    if (kind)
        SetName(kind->Name);
    const SkillDB* const spell =
        kind && kind->Type == item_type_skill && m_SkillID ? SkillDBMgr::Instance().Get(uint16_t(m_SkillID)) : nullptr;
    m_IsMagicItem = spell != nullptr;
    if (spell) {
        m_Effect = RoleEffects::Add(*this, spell->ProEffectID, true);
        return;
    }
    m_DropIcon = IsGold() ? GoldIcon(m_SkillID) : kind ? int64_t(kind->DropIcon) : 0;
    if (CloudMode::CloudUnRenderImages)
        return;
    const GroundItemEffect* const worth = kind && kind->TipDrop ? GroundItemEffect::At(kind->TipDrop) : nullptr;
    if (worth && worth->image)
        m_Effect = ShowOver(*this, worth->image, glm::vec3(worth->x, 0, -worth->y) / 100.f);
    else if (kind && kind->SceneEffectId)
        m_Effect = ShowOver(*this, kind->SceneEffectId, glm::vec3(0));
    SetupIconPannel();
}

void RoleItem::Update()
{
    Node::Update(); // its jump
    Role::Update();
    if (CloudMode::CloudUnRenderImages || m_IsMagicItem)
        return;
    const bool shines = IsOn(ITEMSHINING);
    if (shines && !m_ShineEffect)
        m_ShineEffect = RoleEffects::Add(*this, kShine, true);
    else if (!shines && m_ShineEffect)
        RoleEffects::Remove(std::exchange(m_ShineEffect, 0));
}

// ---- The card

void RoleItem::SetupIconPannel()
{
    if (!go() || m_DropIcon <= 0)
        return;
    m_TexturePtr.AddImage(m_DropIcon);
    m_Pannel = engine::GameObject::Create("Icon", go());
    m_Pannel->layer = go()->layer;
    m_Pannel->Place().SetPosition({0, kLow, 0});
    m_Pannel->SetActive(false);
    if (!m_IsDropAppear)
        return;
    using Jump = ObjMoveBy;
    AddChildNode(Node::Make<ObjSequence>(Node::Make<Jump>(m_Pannel.Get(), kUpTime, glm::vec3(0, kHigh - kLow, 0)),
                                         Node::Make<Jump>(m_Pannel.Get(), kDownTime, glm::vec3(0, kLow - kHigh, 0)))
                     .Get());
}

// Once the picture is there. The card looks towards the camera.
void RoleItem::ShowIcon()
{
    if (!m_Pannel)
        return;
    if (const MainCamera* const camera = MainCamera::Current())
        m_Pannel->Place().SetEulerDegrees({camera->GetEuler().x, camera->GetEuler().y, 0});
    if (m_IconInit)
        return;
    const TexturePtr::Sprite& sprite = m_TexturePtr.GetTexture(m_DropIcon);
    if (!sprite || !sprite->texture)
        return;
    m_IconInit = true;
    const std::shared_ptr<engine::Material> material = engine::Material::Create("UI/Unlit/Detail");
    material->Set("_MainTex", sprite->texture);
    auto* const renderer = m_Pannel->Add<engine::ModelRenderer>();
    renderer->castShadows = engine::CastShadows::Off;
    renderer->SetMesh(Card(*sprite));
    renderer->AddMaterial(material);
    m_Pannel->SetActive(true);
}

std::optional<RoleItem::DrawInfo> RoleItem::GetItemDrawInfo()
{
    if (m_DropIcon <= 0 || !m_TexturePtr.GetTexture(m_DropIcon))
        return std::nullopt;
    return DrawInfo{m_DropIcon, Overhead::The().ToUI(GetPosition()), kCardSize};
}

// ---- Who may have it

bool RoleItem::IsAutoPickUp() const
{
    const RoleManager& roles = *Managers::Role();
    if (roles.m_EnableCustomFilterMethods)
        return Wants(m_TemplateID, E_AUTO_PICKUP);
    const bool takesAll = GameStatus::Instance().m_PickUpAllItem;
    if (roles.m_PickUpAllItemType == 0 ? takesAll : !takesAll)
        return roles.m_PickUpAllItemType == 0;
    return m_TemplateID && Holds(DroppedItems::m_AutoPickNameMap, m_TemplateID);
}

bool RoleItem::IsManualPickUp() const
{
    return !Managers::Role()->m_EnableCustomFilterMethods || Wants(m_TemplateID, E_MANUAL_PICKUP);
}

bool RoleItem::IsRenderName() const
{
    if (Managers::Role()->m_EnableCustomFilterMethods)
        return Wants(m_TemplateID, E_SHOW_NAME);
    return GameStatus::Instance().m_ShowAllItemName || Holds(DroppedItems::m_ShowNameMap, m_TemplateID);
}

// ---- The name

void RoleItem::Render(bool)
{
    if (m_IsMagicItem)
        return;
    ShowIcon();
    const ItemDB* const kind = GetItemDB();
    const bool isNamed = kind && kind->WhetherShowinEarth && !IsJumping() &&
                         (kind->ForceShowName || IsRenderName() || Managers::Role()->ItemMouseOn() == this);
    if (!isNamed) {
        if (m_pName)
            m_pName->SetVisibleM(false);
        return;
    }
    if (!m_pName) {
        m_pName = std::make_unique<SceneName>();
        m_pName->SetCurFont(kFont);
    }
    Overhead::The().Layer(OverheadLayer::Name).Add(*m_pName);
    m_pName->SetVisibleM(true);
    m_pName->SetPos(GetPosition());
    const FontInfo* const font = FontCfgDataPool::Instance().Get(kFont);
    // Those on one tile stand one above the other.
    m_pName->SetOffset(-2, -(font ? font->GetHeight() : FontCfgDataPool::defaultSize) * (m_StackIndex + 1) - 8);
    if (std::exchange(m_UpdateName, false))
        DrawName();
}

// "#" and a colour and "#" may stand before the server's name.
void RoleItem::DrawName()
{
    const ItemDB& kind = *GetItemDB();
    RDColor color = ColorUtility::GetColor(kind.Color);
    if (color == ColorUtility::COLOR_WHITE && Holds(DroppedItems::m_HighLevelItemMap, m_TemplateID))
        color = ColorUtility::COLOR_GOLD;
    std::string_view name = m_ShowItemName.empty() ? std::string_view(kind.Name) : m_ShowItemName;
    if (const size_t first = m_ShowItemName.find('#'); first != std::string::npos) {
        const size_t last = m_ShowItemName.rfind('#');
        color = ColorUtility::GetColor(
            std::string_view(m_ShowItemName).substr(first + 1, std::min<size_t>(last - first, 7)));
        name = std::string_view(m_ShowItemName).substr(last + 1);
    }
    const std::unordered_map<uint32_t, bool>* const lists[] = {
        &DroppedItems::m_HighLevelItemMap, &DroppedItems::m_AutoPickNameMap, &DroppedItems::m_ShowNameMap};
    for (int list = DROP_VALUABLE; list <= DROP_NAMED; ++list)
        if (Holds(*lists[list], m_TemplateID)) {
            const auto chosen = DroppedItems::m_ItemDropColorMap.find(list);
            if (chosen != DroppedItems::m_ItemDropColorMap.end())
                color = RDColor(chosen->second);
            break;
        }
    if (m_ItemNameColorFromAppearNtf)
        color = *m_ItemNameColorFromAppearNtf;
    m_pName->WTextOut(0, 0, name, color, kNameText);
}
