#include "game/skills/bullet_magic.h"

#include "game/framework/managers.h"
#include "game/scene/game_scene_manager.h"
#include "game/scene/main_camera.h"
#include "game/skills/magic_cache.h"
#include "game/util/math_util.h"

#include "engine/world/particles.h"

#include <glm/geometric.hpp>

#include <algorithm>

using enum eBulletMagicType;

namespace {

glm::vec3 Flat(const glm::vec3& way)
{
    return {way.x, 0, way.z};
}

glm::vec3 Unit(const glm::vec3& way)
{
    return way == glm::vec3(0) ? way : glm::normalize(way);
}

} // namespace

NodeRef<BulletMagic> BulletMagic::Create(std::shared_ptr<const BulletMagicCfg> cfg, SkillRole* start, SkillRole* end,
                                         const glm::vec3& point)
{
    if (!cfg || !start)
        return nullptr;
    NodeRef<BulletMagic> bullet = MagicCache::The().Take<BulletMagic>(cfg->id);
    if (!bullet)
        bullet = Make<BulletMagic>();
    if (bullet->Model())
        bullet->Model()->SetActive(true);
    if (bullet->Init(std::move(cfg), start, end, point))
        return bullet;
    bullet->Destroy();
    return nullptr;
}

bool BulletMagic::Init(std::shared_ptr<const BulletMagicCfg> cfg, const SkillRole* start, const SkillRole* end,
                       const glm::vec3& point)
{
    m_Data = std::move(cfg);
    m_Flight.type = m_Data->targetType;
    m_Flight.startRole = start->GetID();
    m_Flight.endRole = end ? end->GetID() : 0;
    m_Flight.end = point;
    m_Flight.start = start->GetBonePos(m_Data->startBone);
    return Magic::Init(m_Data, 0, nullptr, m_Flight.start);
}

void BulletMagic::OnRestart()
{
    m_Flight = {};
    RefTarget = 0;
    Magic::OnRestart();
}

// ---- Where to

glm::vec3 BulletMagic::EndPos() const
{
    if (m_Flight.endRole) {
        const SkillRole* const role = SkillRole::Find(m_Flight.endRole);
        if (!role)
            return m_Flight.end;
        return m_Data->endBone.empty() ? role->GetPosition() + glm::vec3(0, role->GetColliderHeight() / 2, 0)
                                       : role->GetBonePos(m_Data->endBone);
    }
    if (m_Data->distance <= 0)
        return m_Flight.end;
    glm::vec3 way = m_Flight.end - m_Flight.start;
    if (glm::length(way) < 0.1f) {
        const SkillRole* const caster = SkillRole::Find(m_Flight.startRole);
        if (!caster)
            return m_Flight.end;
        const Tile step = Direction8::GetDirectionOffset(caster->GetDir());
        way = glm::vec3(step.x, 0, step.z);
    }
    return m_Flight.start + Unit(way) * m_Data->distance;
}

bool BulletMagic::OnStart()
{
    const SkillRole* const caster = SkillRole::Find(m_Flight.startRole);
    if (!caster)
        return false;
    Flight& flight = m_Flight;
    if (flight.type == CameraFollow && !caster->IsPlayerSelf())
        flight.type = TargetPos;
    flight.start = flight.now = caster->GetBonePos(m_Data->startBone);
    SetPosition(flight.start);
    flight.end.y = flight.start.y;
    const glm::vec3 from(caster->GetPosition().x, flight.start.y, caster->GetPosition().z);
    if (flight.type == TargetDir) {
        const glm::quat turn = glm::angleAxis(glm::radians(m_Data->angle), glm::vec3(0, 1, 0));
        flight.end = from + turn * Unit(flight.end - from) * m_Data->distance;
    } else {
        flight.end = EndPos();
        // The target stands between the role and the hand that throws.
        flight.flies = glm::dot(flight.end - from, flight.end - flight.start) >= 0;
    }
    LookAt(flight.end);
    if (const glm::vec3 way = Flat(flight.end - flight.start); way != glm::vec3(0)) {
        flight.forward = glm::normalize(way);
        flight.right = glm::cross(glm::vec3(0, 1, 0), flight.forward);
    }
    if (!Magic::OnStart())
        return false;
    if (!m_Data->trailPrefab.empty())
        m_TrailMagic = Magic::Create(m_Data->trailPrefab, 0, go(), glm::vec3(0));
    if (!IsDone())
        Loop = true;
    return true;
}

float BulletMagic::CalcDuration() const
{
    if (m_Data->speed <= 0 || !SkillRole::Find(m_Flight.startRole))
        return 0;
    return m_Data->startDelay + glm::length(EndPos() - m_Flight.start) / m_Data->speed +
           std::max(m_Data->trailDuration, 0.f);
}

// ---- The flight

bool BulletMagic::OnUpdate()
{
    Flight& flight = m_Flight;
    if (flight.type == eBulletMagicType::FollowTarget || flight.type == MultiFollowTarget)
        flight.end = EndPos();
    if (flight.flies && currentTime >= m_Data->startDelay)
        UpdateFlying(currentTime - m_Data->startDelay);
    if (m_TrailMagic)
        m_TrailMagic->Update();
    return flight.flies || UpdateLanded();
}

void BulletMagic::UpdateFlying(float time)
{
    Flight& flight = m_Flight;
    const glm::vec3 before = flight.now;
    const float step = (currentTime - std::max(lastTime, m_Data->startDelay)) * m_Data->speed;
    flight.now += Unit(flight.end - flight.now) * step;
    float part = 1;
    if (m_Data->speed > 0 && glm::dot(Flat(flight.end - before), flight.end - flight.now) < 0.001f) {
        flight.hitTime = time;
        flight.flies = false;
        flight.now = flight.end;
    } else {
        const float done = glm::length(flight.now - flight.start), left = glm::length(flight.end - flight.now);
        part = done + left > 0 ? done / (done + left) : 0;
    }
    const glm::vec3 shown = flight.now + flight.right * MathUtil::CurveEvaluate(m_Data->curveX, part) +
                            glm::vec3(0, MathUtil::CurveEvaluate(m_Data->curveY, part), 0) +
                            flight.forward * MathUtil::CurveEvaluate(m_Data->curveZ, part);
    if (shown != GetPosition()) {
        if (time > 0)
            LookAt(shown);
        SetPosition(shown);
        if (MainCamera* const camera = MainCamera::Current(); camera && flight.type == CameraFollow)
            camera->SetCameraTargetPos(shown);
    }
    if (m_Data->collide && HitsAnything()) {
        flight.collided = true;
        flight.hitTime = time;
        flight.flies = false;
    }
}

bool BulletMagic::HitsAnything() const
{
    const GameSceneManager* const scene = Managers::Scene();
    if (!scene || !scene->Map.Data())
        return false;
    const Tile tile = scene->Map.WorldToTile(GetPosition());
    const SkillRole* const role = RefTarget && RefTarget != m_Flight.startRole ? SkillRole::Find(RefTarget) : nullptr;
    if (role && role->GetCurGridPos() == tile && role->IsAlive() && !role->IsPlayerSelf() && !role->IsItem() &&
        !role->IsMyServant())
        return true;
    return scene->Map.IsMForbid(tile);
}

// ---- After it. False when nothing is left to see.

bool BulletMagic::UpdateLanded()
{
    PlayEnd();
    if (m_EndMagic)
        m_EndMagic->Update();
    const float since = currentTime - m_Data->startDelay - m_Flight.hitTime;
    if (Model() && since >= m_Data->endDelay)
        Model()->SetActive(false);
    if (m_TrailMagic && m_TrailMagic->go()) {
        std::vector<engine::ParticleSystem*> systems;
        m_TrailMagic->go()->GetAll(systems);
        for (engine::ParticleSystem* const system : systems)
            system->StopEmitting();
        if (since >= m_Data->endDelay + m_Data->trailDuration)
            std::exchange(m_TrailMagic, nullptr)->Destroy();
    }
    return (Model() && Model()->IsActive()) || (m_EndMagic && !m_EndMagic->isEnded()) ||
           (m_TrailMagic && !m_TrailMagic->isEnded());
}

void BulletMagic::PlayEnd()
{
    if (std::exchange(m_Flight.hasEnded, true) || m_Data->endPrefab.empty() ||
        !(m_Data->alwaysPlayEnd || m_Flight.type != TargetDir || m_Flight.collided))
        return;
    m_EndMagic = Magic::Create(m_Data->endPrefab, m_Data->endDuration, nullptr, Position());
}

void BulletMagic::OnEnd()
{
    Magic::OnEnd();
    for (NodeRef<Magic>* const part : {&m_EndMagic, &m_TrailMagic})
        if (const NodeRef<Magic> magic = std::exchange(*part, nullptr))
            magic->Destroy();
    if (MainCamera* const camera = MainCamera::Current(); camera && m_Flight.type == CameraFollow)
        camera->SetCameraTargetPos(glm::vec3(0));
}
