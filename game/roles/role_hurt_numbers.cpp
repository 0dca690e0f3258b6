#include "game/roles/role_hurt_numbers.h"

#include "game/index/font_config.h"
#include "game/overhead/hurt_info.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/role_manager.h"

#include "engine/core/random.h"

#include <algorithm>

namespace {

constexpr size_t kMost = 30;
constexpr int kStraightStyle = 3; // of RoleManager::m_HurtNumStyle; others burst

// How a kind of number looks. Without a font there is only the label.
struct Look {
    const std::string* font = nullptr;
    int64_t label = 0;
    bool isAdd = false;
    int fixedPlace = -1; // of RoleDataManager::IsFixedCriticalHitOffset
};

Look LookOf(const HurtInfo& hurt, const Role& role)
{
    const RoleManager& roles = *Managers::Role();
    static const std::string s_experienceFont = "8300.png";
    const int type = hurt.m_HurtType;
    const auto attached = [&](const auto& fonts, const auto& labels, size_t index, const std::string& otherwise) {
        return Look{fonts[index].empty() ? &otherwise : &fonts[index], labels[index]};
    };
    const auto label = [&](int64_t image) { return Look{nullptr, hurt.m_HurtNumber == 0 ? image : 0}; };
    switch (type) {
    case other_small_num:
        return role.IsPlayerSelf() ? Look{&roles.m_PlayerHurtImageName}
               : role.IsMonster()  ? Look{&roles.m_MonsterHurtImageName}
                                   : Look{};
    case other_zhiming_num:
        return {&roles.m_PlayerBigHurtImageName, roles.m_OtherKnockingImageID, false, 1};
    case self_small_num:
        return {&roles.m_PlayerSelfHurtImageName};
    case self_zheming_num:
        return {&roles.m_PlayerSelfBigHurtImageName, roles.m_KnockingImageID, false, 0};
    case add_hp_num:
        return {&roles.m_AddHpImageName, 0, true};
    case add_exp_num:
        return {&s_experienceFont, roles.m_ExpImageID, true};
    case other_miss:
    case self_miss:
        return label(roles.m_MissImageID);
    case other_mianyi:
        return label(roles.m_OtherMianYiImageID);
    case self_mianyi:
        return label(roles.m_MianYiImageID);
    case self_zheming_num2:
        return {&roles.m_PlayerSelfBigHurtImageName, roles.m_KnockingImageID};
    case other_zhiming_num2:
        return {&roles.m_PlayerBigHurtImageName, roles.m_OtherKnockingImageID};
    case self_attach_num:
        return {&roles.m_PlayerSelfBigHurtImageName, roles.m_AttachHurtImageID};
    case mp_num:
    case mp_num_add:
        return {&roles.m_MpImageName, 0, type == mp_num_add};
    default:
        if (type >= other_attach_num && type <= other_attach_num9)
            return attached(roles.m_OtherAttachHurtNumImg, roles.m_OtherAttachHurtImageID,
                            size_t(type - other_attach_num), roles.m_PlayerBigHurtImageName);
        if (type >= other_attach_ex_num1 && type <= other_attach_ex_num10)
            return attached(roles.m_OtherAttachHurtNumImgEx, roles.m_OtherAttachHurtImageIDEx,
                            size_t(type - other_attach_ex_num1), roles.m_PlayerSelfBigHurtImageName);
        return {};
    }
}

// When many come at once, each is shorter.
struct Pace {
    size_t upTo;
    uint32_t life, fade, stagger; // milliseconds
};
constexpr Pace kBurst[] = {{10, 600, 0, 100}, {20, 400, 0, 50}, {~size_t(0), 200, 0, 30}};
constexpr Pace kStraight[] = {{10, 933, 700, 100}, {20, 700, 500, 50}, {~size_t(0), 500, 300, 30}};

bool IsOverSelf(int type)
{
    constexpr int kSelf[] = {self_small_num, self_zheming_num,  self_miss,
                             self_mianyi,    self_zheming_num2, self_attach_num};
    return std::ranges::find(kSelf, type) != std::end(kSelf);
}

void Start(HurtInfo& hurt, const Pace& pace, bool isStraight, uint32_t now, size_t index)
{
    hurt.m_IsStarted = true;
    hurt.m_HurtStartTime = now + pace.stagger * uint32_t(index);
    hurt.m_LifeTime = pace.life;
    const bool isSelf = IsOverSelf(hurt.m_HurtType);
    if (isStraight)
        hurt.m_HurtYOffset = isSelf ? -20 : engine::Random::Int(0, 21) - 50;
    else
        hurt.m_HurtYOffset = isSelf ? 20 : 50;
}

// To the right and up, paler from a moment on. Experience stays where it is.
void Drift(HurtInfo& hurt, const Pace& pace, uint32_t now)
{
    constexpr float kWay = 25;
    const float time = float(now - hurt.m_HurtStartTime), life = float(hurt.m_LifeTime);
    hurt.m_HurtPosX = hurt.m_HurtPosY = hurt.m_HurtType == add_exp_num ? 0 : int(kWay * time / life);
    hurt.m_Alpha = time <= float(pace.fade) ? 1 : std::max(0.f, (life - time) / (life - float(pace.fade)));
}

void Place(HurtInfo& hurt, const Look& look, bool isStraight)
{
    const RoleManager& roles = *Managers::Role();
    const RoleDataManager& settings = RoleDataManager::Instance();
    SceneImage& label = hurt.m_Sprite.m_Hurt;
    SceneText& number = hurt.m_Sprite.m_Num;
    label.SetImageID(look.label);
    if (look.font) {
        number.SetCurFont(*look.font);
        hurt.SetText(look.isAdd);
        hurt.m_CurLength = number.GetSize().cx;
    }
    hurt.m_Sprite.SetAlpha(hurt.m_Alpha);
    for (SceneBase* const part : std::initializer_list<SceneBase*>{&label, &number}) {
        part->SetScale(hurt.m_HurtScale, hurt.m_HurtScale);
        part->SetPivot(0, 0.5f);
    }
    if (look.fixedPlace >= 0 && settings.IsFixedCriticalHitOffset(uint32_t(look.fixedPlace))) {
        const RDPoint picture = settings.GetFixedCriticalHitPicOffset(uint32_t(look.fixedPlace));
        const RDPoint words = settings.GetFixedCriticalHitNumOffset(uint32_t(look.fixedPlace));
        label.SetPivot(0.5f, 0.5f);
        label.SetOffset(picture.x, picture.y);
        number.SetPivot(0.5f, 0.5f);
        number.SetOffset(words.x, words.y);
        return;
    }
    const auto& [pictureX, pictureY, numberX, numberY] = roles.m_PictureNumOffset[size_t(hurt.m_HurtType)];
    const float scale = hurt.m_HurtScale;
    const int width = look.label ? label.GetSize().cx : 0;
    const int y = hurt.m_HurtYOffset - hurt.m_HurtPosY;
    if (isStraight) {
        const int x = hurt.m_HurtXOffset + hurt.m_HurtPosX;
        label.SetOffset(x + pictureX, y + pictureY);
        return number.SetOffset(x + width + numberX, y + numberY);
    }
    // The number is centred, its label stands left of it; a label alone is centred too.
    const int x = hurt.m_HurtXOffset + int(scale * (float(hurt.m_HurtPosX) - float(hurt.m_CurLength) / 2));
    const int before = look.font ? int(scale * float(width)) + 5 : int(scale * float(width)) / 2;
    label.SetOffset(x - before + pictureX, y + pictureY);
    number.SetOffset(x + numberX, y + numberY);
}

} // namespace

RoleHurtNumbers::RoleHurtNumbers() = default;
RoleHurtNumbers::~RoleHurtNumbers() = default;

void RoleHurtNumbers::Add(int64_t number, HurtType type, int direction)
{
    if (type < 0 || type >= hurt_type_end)
        return;
    auto hurt = std::make_unique<HurtInfo>();
    hurt->m_HurtType = type;
    hurt->m_HurtNumber = number;
    hurt->m_CurDirection = direction;
    hurt->m_Sprite.SetVisibleM(false);
    m_HurtInfoLst.push_back(std::move(hurt));
}

void RoleHurtNumbers::Hide()
{
    for (const auto& hurt : m_HurtInfoLst)
        hurt->m_Sprite.SetVisibleM(false);
}

void RoleHurtNumbers::Draw(const Role& role, const glm::vec3& head, uint32_t now)
{
    const bool isStraight = Managers::Role()->m_HurtNumStyle == kStraightStyle;
    const Pace* pace = isStraight ? kStraight : kBurst;
    while (m_HurtInfoLst.size() > pace->upTo)
        ++pace;
    if (m_HurtInfoLst.size() > kMost)
        m_HurtInfoLst.erase(m_HurtInfoLst.begin(), m_HurtInfoLst.end() - kMost);
    for (size_t i = 0; i < m_HurtInfoLst.size(); ++i) {
        HurtInfo& hurt = *m_HurtInfoLst[i];
        if (!hurt.m_IsStarted)
            Start(hurt, *pace, isStraight, now, i);
        if (int32_t(now - hurt.m_HurtStartTime) < 0)
            continue; // its turn comes
        if (now - hurt.m_HurtStartTime >= hurt.m_LifeTime) {
            hurt.m_Alpha = 0;
            continue;
        }
        if (isStraight)
            Drift(hurt, *pace, now);
        else
            hurt.Updata(now);
        const Look look = LookOf(hurt, role);
        hurt.m_Sprite.SetVisibleM(look.label || (look.font && FontCfgDataPool::Instance().Get(*look.font)));
        Overhead::The().Layer(OverheadLayer::Hurt).Add(hurt.m_Sprite);
        hurt.m_Sprite.SetPos(head);
        Place(hurt, look, isStraight);
    }
    std::erase_if(m_HurtInfoLst, [](const auto& hurt) { return hurt->m_Alpha <= 0; });
}
