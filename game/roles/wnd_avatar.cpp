#include "game/roles/wnd_avatar.h"

#include "game/data/item_tables.h"
#include "game/gui/control_factory.h"
#include "game/gui/gui_events.h"
#include "game/roles/role_data_manager.h"
#include "game/util/layer_util.h"

#include "engine/world/scenery.h"

#include <cstdlib>
#include <map>

using namespace protocol;
using engine::GameObject;

namespace {

constexpr eLayer kLayers[] = {eLayer::RolePreview, eLayer::Effects, eLayer::UIChannel1};
constexpr int kRoleChoice = 2; // of these
constexpr glm::vec3 kPartRotation[] = {{0, 180, 0}, {-160, -80, 0}, {-90, 180, 0},
                                       {0, 180, 0}, {0, 180, 0},    {0, 180, 0}};
constexpr uint8_t kLeftHand = 6; // ItemDB::WeaponType

std::map<int, engine::Ref<engine::Light>>& LightsOf(int layer)
{
    static std::map<int, engine::Ref<engine::Light>> s_lights[std::size(kLayers)];
    return s_lights[layer];
}

uint16_t OrHundred(uint32_t percent)
{
    return percent ? uint16_t(percent) : uint16_t(100);
}

} // namespace

RDWndAvatar::RDWndAvatar(std::string ID, RDWndBase* parent, int x, int y) : RDWndBase(std::move(ID), parent, 0)
{
    m_AvatarSize.fill(100);
    m_ModelScale.fill(100);
    m_AvatarSize[Clothes] = BODY_SIZE;
    SetPosM(x, y);
    SetSizeM(SIZE_X, SIZE_Y);
}

RDWndAvatar::~RDWndAvatar()
{
    OnDestroy();
}

// ---- Who is shown

uint16_t RDWndAvatar::BareBody() const
{
    return RoleDataManager::Instance().BareBody(!IsFemale());
}

void RDWndAvatar::SetShowPlayerInfo(int gender, int job)
{
    m_ShowGender = gender;
    m_ShowJob = job;
    InitAvatar();
}

// Who is shown naked wears at least his skin.
void RDWndAvatar::InitAvatar()
{
    if (!m_ShowGender || !m_ShowJob)
        return;
    const RoleDataManager& settings = RoleDataManager::Instance();
    uint32_t& body = m_AvatarItemID[Clothes];
    if (m_Layer == kRoleChoice) {
        if (const size_t figure = size_t(m_ShowJob + m_ShowGender * 4 - 5); figure < kChoiceFigures.size())
            body = uint32_t(std::atoi(kChoiceFigures[figure] + 1));
        return;
    }
    if (body == 0 || body == settings.BareBody(IsFemale()))
        body = BareBody();
    if (m_SelectSize == RDSize())
        m_SelectSize = {205, 288};
}

void RDWndAvatar::SetAvatarItemID(int slot, int itemId)
{
    if (slot < 0 || slot >= SlotCount)
        return;
    m_ItemID[size_t(slot)] = itemId;
    const auto item = [](int id) { return id ? ItemDBMgr::Instance().Get(uint16_t(id)) : nullptr; };
    const auto wingsOf = [this](const ItemDB* clothes) -> uint32_t {
        return !clothes ? 0 : IsFemale() ? clothes->ClothWingWomen : clothes->ClothWingMan;
    };
    const auto wearWings = [&](const ItemDB* clothes) {
        m_AvatarItemID[Wings] = wingsOf(clothes);
        m_ModelScale[Wings] = OrHundred(clothes && m_AvatarItemID[Wings] ? clothes->ModelScale : 0);
    };
    const ItemDB* const row = item(itemId);
    m_ModelScale[size_t(slot)] = OrHundred(row ? row->ModelScale : 0);
    if (!row) {
        m_AvatarItemID[size_t(slot)] = slot == Clothes ? BareBody() : 0;
        if (slot == Wings) // the clothes may have some
            wearWings(item(m_ItemID[Clothes]));
        return;
    }
    if (slot == Wings)
        m_AvatarItemID[Wings] = IsFemale() ? row->WingAvatarWomen : row->WingAvatarMan;
    else
        m_AvatarItemID[size_t(slot)] = IsFemale() ? row->AvatarWomen : row->AvatarMan;
    if (slot == Weapon)
        m_IsLeftWeapon = row->WeaponType == kLeftHand;
    if (slot == Clothes && m_ItemID[Wings] == 0)
        wearWings(row);
}

void RDWndAvatar::SetAvatarModelID(int slot, uint16_t model)
{
    if (slot >= 0 && slot < SlotCount)
        m_AvatarItemID[size_t(slot)] = model;
}

void RDWndAvatar::SetModelScale(int slot, uint16_t scale)
{
    if (slot >= 0 && slot < SlotCount)
        m_ModelScale[size_t(slot)] = OrHundred(scale);
}

void RDWndAvatar::SetEquipMagicList(int part, const std::vector<uint32_t>& magics)
{
    m_EquipMagic.Set(part, magics);
    if (m_RoleObj)
        m_RoleObj->Effects.Set(part, magics);
}

void RDWndAvatar::SetAvatarSize(int slot, uint16_t size)
{
    if (slot >= 0 && slot < SlotCount)
        m_AvatarSize[size_t(slot)] = uint16_t(OrHundred(size) * (slot == Clothes ? BODY_SIZE : 100) / 100);
}

// ---- How

void RDWndAvatar::SetHalfBody(bool on)
{
    m_Update |= m_HalfBody != on;
    m_HalfBody = on;
}

void RDWndAvatar::SetPartType(int type)
{
    if (type == m_PartType || type < 0 || type >= int(std::size(kPartRotation)))
        return;
    m_PartType = type;
    m_HalfBody &= type == 0;
    m_Rotation = kPartRotation[type];
    m_Update = true;
}

void RDWndAvatar::SetRotation(float x, float y, float z)
{
    m_Rotation = {x, y, z};
}

void RDWndAvatar::SetAction(int action, bool loop, float speed)
{
    m_Action = action;
    m_AnimLoop = loop;
    m_AnimSpeed = speed;
}

void RDWndAvatar::SetLayer(int index)
{
    if (index < 0 || index >= int(std::size(kLayers)))
        return;
    m_Layer = index;
    if (index == kRoleChoice && LightsOf(index).empty()) {
        AddLight(index, 0, 2, 248, 206, 176, 50, -45, 0);
        AddLight(index, 1, 2, 104, 137, 243, -160.813f, -32.82001f, 9.646988f);
        AddLight(index, 2, 1, 248, 206, 176, 0, 0, 0);
    }
    InitAvatar();
}

bool RDWndAvatar::AddLight(int layer, int index, float intensity, int r, int g, int b, float x, float y, float z)
{
    if (layer < 0 || layer >= int(std::size(kLayers)))
        return false;
    engine::Ref<engine::Light>& light = LightsOf(layer)[index];
    if (!light) {
        GameObject* const object =
            GameObject::Create("RDWndAvatar" + std::to_string(layer) + "_Light" + std::to_string(index));
        object->KeepAcrossScenes();
        light = object->Add<engine::Light>();
        light->layers = uint32_t(LayerUtil::LayerToMask(kLayers[layer]));
    }
    light->intensity = intensity;
    light->colour = glm::vec3(r, g, b) / 255.f;
    light->Owner().Place().SetEulerDegrees({x, y, z});
    return true;
}

bool RDWndAvatar::DelLight(int layer, int index)
{
    if (layer < 0 || layer >= int(std::size(kLayers)))
        return false;
    const auto found = LightsOf(layer).find(index);
    if (found == LightsOf(layer).end())
        return false;
    if (found->second)
        found->second->Owner().Destroy();
    LightsOf(layer).erase(found);
    return true;
}

// ---- The stage

void RDWndAvatar::OnCreate()
{
    m_Stage.Build(*CreateChildObject("Figure", ComponentTransform), GetIDM());
    m_RoleObj = Node::Make<AvatarRole>();
    m_RoleObj->SetParentGO(m_Stage.Root());
    m_RoleObj->SetLocalPosition(m_Stage.Middle());
    m_RoleObj->Effects = m_EquipMagic;
}

void RDWndAvatar::OnDestroy()
{
    if (const NodeRef<AvatarRole> role = std::exchange(m_RoleObj, nullptr))
        role->Destroy(true);
    m_Stage.Clear();
    RDWndBase::OnDestroy();
}

void RDWndAvatar::UpDatedataM()
{
    if (m_RoleObj && GetVisibleM())
        m_RoleObj->Update();
    RDWndBase::UpDatedataM();
}

void RDWndAvatar::HighDrawM()
{
    if (m_RoleObj && m_Stage) {
        Dress();
        if (m_RoleObj->RoleAvatar()->IsDone())
            UpdateCamera();
        DrawSelectArea();
    }
    RDWndBase::HighDrawM();
}

void RDWndAvatar::Dress()
{
    AvatarRole& role = *m_RoleObj;
    const eLayer layer = kLayers[m_Layer];
    if (role.layer() != int(layer))
        role.SetLayer(int(layer));
    role.SetPlayerInfo(m_ShowGender, m_ShowJob);
    role.SetSizes(SizeOf(Clothes), SizeOf(Weapon), SizeOf(Wings));
    role.SetLeftHandWeapon(m_IsLeftWeapon);
    if (role.Body() != m_AvatarItemID[Clothes]) {
        m_Update = true;
        role.SetModel(m_AvatarItemID[Clothes]);
    }
    const auto wear = [&role](int site, uint32_t model) {
        if (role.Equip(site) != model)
            role.SetEquip(site, model);
    };
    wear(site_weapon, m_AvatarItemID[Weapon]);
    wear(site_wings, m_AvatarItemID[Wings]);
    wear(site_helmet, m_AvatarItemID[Head] ? m_AvatarItemID[Head] : m_HairStyle);
    wear(site_shield, m_AvatarItemID[Shield]);
    role.go()->Place().SetEulerDegrees(m_Rotation);
    role.AnimLoop = m_AnimLoop;
    role.AnimSpeed = m_AnimSpeed;
    if (m_Action != -1 && role.GetCurAction() != m_Action)
        role.SetCurAction(ACTION(m_Action));
}

void RDWndAvatar::UpdateCamera()
{
    const float width = float(GetSizeM().cx), height = float(GetSizeM().cy);
    if (width <= 0 || height <= 0)
        return;
    engine::Camera& camera = *m_Stage.Camera();
    camera.layers = uint32_t(LayerUtil::LayerToMask(kLayers[m_Layer]));
    m_Update |= m_Stage.Film(GetSizeM(), 2);
    // The model may say from where half of it is seen best. The camera only follows: the next model comes any time.
    GameObject* const view = m_HalfBody ? m_RoleObj->RoleAvatar()->Model()->Find("Camera", true) : nullptr;
    if (!std::exchange(m_Update, false) && !view)
        return;
    engine::Transform& place = camera.Owner().Place();
    camera.isOrthographic = !view;
    if (view) {
        place.SetWorldPosition(view->Place().WorldPosition());
        place.SetWorldRotation(view->Place().WorldRotation() * glm::quat(0, 0, 1, 0)); // backwards
        camera.nearest = 0.3f;
    } else {
        const float middle = m_PartType == 0 || m_PartType == 5 ? height * 0.9f / 200
                             : m_PartType == 1                  ? float(m_AvatarSize[Clothes]) * 0.66f / 100
                                                                : 0;
        place.SetPosition({m_Stage.X(), middle, 0});
        place.SetEulerDegrees(glm::vec3(0));
        camera.nearest = 10;
    }
    camera.SetEnabled(true);
    // The control's place is where the feet stand, or the corner of the half figure.
    m_Stage.Image()->Box().SetPosition(view ? glm::vec2(0) : glm::vec2(-width / 2, height * 5 / 8));
    m_Stage.Image()->SetEnabled(true);
}

void RDWndAvatar::DrawSelectArea()
{
    if (!m_SelectDebug) {
        if (m_SelectArea)
            m_SelectArea->Owner().Destroy();
        m_SelectArea = nullptr;
        return;
    }
    if (!m_SelectArea) {
        m_SelectArea = CreateChildObject("Select", ComponentTransform);
        auto* const area = m_SelectArea->Owner().Add<engine::ui::Image>();
        area->isPointerTarget = false;
        area->SetColour({1, 1, 1, 100 / 255.f});
    }
    const RDSize size = m_SelectSize == RDSize() ? GetSizeM() : m_SelectSize;
    const float top = m_SelectSize == RDSize() ? float(size.cy) * 5 / 8 : float(size.cy) / 2;
    m_SelectArea->SetSize({float(size.cx), float(size.cy)});
    m_SelectArea->SetPosition({float(m_SelectPoint.x) - float(size.cx) / 2, top - float(m_SelectPoint.y)});
}

// ---- Fingers

bool RDWndAvatar::PtInWindowM(int x, int y)
{
    if (m_HalfBody)
        return RDWndBase::PtInWindowM(x, y);
    if (m_SelectSize == RDSize())
        return RDWndBase::PtInWindowM(x + GetSizeM().cx / 2 - m_SelectPoint.x,
                                      y + GetSizeM().cy * 5 / 8 - m_SelectPoint.y);
    const int left = x + m_SelectSize.cx / 2 - m_SelectPoint.x, top = y + m_SelectSize.cy / 2 - m_SelectPoint.y;
    return left >= 0 && left < m_SelectSize.cx && top >= 0 && top < m_SelectSize.cy;
}

bool RDWndAvatar::MouseMessageM(int msg, uint32_t flags, float x, float y, int touchID)
{
    if (!m_HalfBody) {
        const RDPoint point = ChangeScreenToClientM(int(x), int(y)) - GetWndOffset();
        if (msg == LBUTTONDOWN) {
            m_DownIn = PtInWindowM(point.x, point.y);
            m_DownPos = point.x;
            m_DownRotation = m_Rotation.y;
        } else if (msg == LBUTTONUP) {
            m_DownIn = false;
        } else if (msg == MOUSEMOVE && m_DownIn) {
            m_Rotation.y = m_DownRotation - float((point.x - m_DownPos) / 2);
        }
    }
    return RDWndBase::MouseMessageM(msg, flags, x, y, touchID);
}
