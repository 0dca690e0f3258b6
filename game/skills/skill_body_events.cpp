// Events of the body, the camera and the ear.
#include "game/scene/main_camera.h"
#include "game/scene/sound_manager.h"
#include "game/skills/skill_player.h"
#include "game/skills/skill_special_events.h"
#include "game/util/math_util.h"

#include "game/protocol/game_codes.h"

#include "engine/core/clock.h"

namespace {

class SkillAnimationPlayer : public PlayerOf<SkillAnimationData> {
public:
    using PlayerOf::PlayerOf;

private:
    void Start() override
    {
        SkillRole* const role = Subject(m_Data.isTarget);
        const ACTION action = ACTION(m_Data.animation);
        if (role)
            m_Duration = m_Data.duration < 0   ? 1
                         : m_Data.duration > 0 ? m_Data.duration
                                               : role->GetAnimationLength(action);
        if (m_Duration == 0 || role->IsModelHidden())
            return End();
        role->SetCurAction(action);
        role->PlayAnimation(action, Timeline().Speed * (m_Data.speed > 0 ? m_Data.speed : 1));
    }

    void Update() override
    {
        const SkillRole* const role = Subject(m_Data.isTarget);
        const float longest = m_Duration * (m_Data.duration < 0 ? std::max(Timeline().Speed, 1.f) : 1);
        if (!role || !role->IsPlayingAnim(ACTION(m_Data.animation)) || PastTime() > double(longest))
            End();
    }

    float m_Duration = 0;
};

class SkillHidePlayer : public PlayerOf<SkillHideData> {
public:
    using PlayerOf::PlayerOf;

private:
    void Start() override { Hide(true); }
    void Update() override
    {
        if (PastTime() > double(m_Data.duration))
            End();
    }
    void OnEnd() override { Hide(false); }

    void Hide(bool hide)
    {
        if (SkillRole* const role = Subject(m_Data.isTarget))
            role->Hide(hide);
        else if (hide)
            End();
    }
};

class SkillMaterialPlayer : public PlayerOf<SkillMaterialData> {
public:
    using PlayerOf::PlayerOf;

private:
    // As the record has them, read once.
    struct Change {
        const std::string& name;
        bool isColour;
        engine::AnimationCurve curve;
        engine::Gradient colours;
    };

    void Start() override
    {
        const SkillRole* const role = Subject(m_Data.isTarget);
        if (!role || !role->RoleAvatar())
            return End();
        m_Avatar = role->RoleAvatar();
        m_Avatar->BeginUpdateMaterials();
        for (const MaterialProperty& property : m_Data.properties) {
            const bool isColour = property.m_Type == int32_t(eValueType::Color);
            m_Changes.push_back({property.m_Name, isColour, isColour ? engine::AnimationCurve{} : property.Curve(),
                                 isColour ? property.Colours() : engine::Gradient{}});
        }
    }

    void Update() override
    {
        if (PastTime() > double(m_Data.duration) || !m_Avatar)
            return End();
        const float part = m_Data.duration > 0 ? float(PastTime()) / m_Data.duration : 0;
        for (const Change& change : m_Changes) {
            const engine::Color colour = change.isColour ? change.colours.Evaluate(part) : engine::Color{};
            m_Avatar->UpdateMaterials(
                change.name, change.isColour ? glm::vec4(colour.r, colour.g, colour.b, colour.a)
                                             : glm::vec4(MathUtil::CurveEvaluate(change.curve, part), 0, 0, 0));
        }
    }

    void OnEnd() override
    {
        if (m_Avatar)
            m_Avatar->EndUpdateMaterials();
    }

    engine::Ref<Avatar> m_Avatar;
    std::vector<Change> m_Changes;
};

class SkillMovePlayer : public PlayerOf<SkillMoveData> {
public:
    using PlayerOf::PlayerOf;

private:
    void Start() override { End(); }
};

// Takes its time, and nothing is seen of it: no model has a part to take images from.
class SkillBlurPlayer : public PlayerOf<SkillBlurData> {
public:
    using PlayerOf::PlayerOf;

private:
    void Update() override
    {
        if (PastTime() > double(m_Data.duration / Timeline().Speed))
            End();
    }
};

class SkillShakePlayer : public PlayerOf<SkillShakeData> {
public:
    using PlayerOf::PlayerOf;

private:
    void Start() override
    {
        if (m_Data.duration <= 0 || !Timeline().NeedShake)
            End();
    }

    void Update() override
    {
        const double now = engine::Clock::GameTime();
        if (m_LastInterval == 0 || now - m_LastInterval >= double(m_Data.interval)) {
            m_LastInterval = now;
            const float part = float(PastTime()) / m_Data.duration;
            Push(m_Flag * MathUtil::CurveEvaluate(m_Data.strengthX, part),
                 m_Flag * MathUtil::CurveEvaluate(m_Data.strengthY, part));
            m_Flag = -m_Flag;
        }
        if (PastTime() >= double(m_Data.duration))
            End();
    }

    void OnEnd() override { Push(0, 0); }

    static void Push(float x, float y)
    {
        if (MainCamera* const camera = MainCamera::Current())
            camera->ShakeOffset = {x, y, 0};
    }

    double m_LastInterval = 0;
    float m_Flag = 1; // from side to side
};

class SkillSoundPlayer : public PlayerOf<SkillSoundData> {
public:
    using PlayerOf::PlayerOf;

private:
    void Start() override
    {
        const SkillRole* const caster = Caster();
        SoundManager* const sounds = Managers::Sound();
        if (!caster || !sounds || m_Data.soundName.empty())
            return End();
        const std::string& names = m_Data.soundName;
        const size_t comma = names.find(','), second = comma + 1;
        SoundPlayD request;
        request.nType = SOUNDTYPE_3D;
        request.EventFullName = comma != names.npos && caster->Gender() == protocol::gender_female
                                    ? names.substr(second, names.find(',', second) - second)
                                    : names.substr(0, comma);
        request.Pos = caster->GetPosition();
        m_nSoundID = sounds->Play(request, SOUNDEFFECTTYPE_3D_ESE);
    }

    // It plays on when the skill is over.
    void Update() override
    {
        if (!m_nSoundID || !Managers::Sound()->IsPlaying(m_nSoundID))
            End();
    }

    int32_t m_nSoundID = 0;
};

class SkillSpecialEventPlayer : public PlayerOf<SkillSpecialEventData> {
public:
    using PlayerOf::PlayerOf;

private:
    void Start() override { SkillSpecialEventFacade::HandleSkillSpeicalEvent(m_Data.specialEventType, Timeline()); }
    void Update() override
    {
        if (PastTime() >= double(m_Data.duration))
            End();
    }
};

} // namespace

#define MADE_BY(Data, Player)                                                                                          \
    std::unique_ptr<EventPlayer> Data::CreatePlayer(SkillPlayer& owner) const                                          \
    {                                                                                                                  \
        return std::make_unique<Player>(*this, owner);                                                                 \
    }
MADE_BY(SkillAnimationData, SkillAnimationPlayer)
MADE_BY(SkillHideData, SkillHidePlayer)
MADE_BY(SkillMaterialData, SkillMaterialPlayer)
MADE_BY(SkillMoveData, SkillMovePlayer)
MADE_BY(SkillBlurData, SkillBlurPlayer)
MADE_BY(SkillShakeData, SkillShakePlayer)
MADE_BY(SkillSoundData, SkillSoundPlayer)
MADE_BY(SkillSpecialEventData, SkillSpecialEventPlayer)
