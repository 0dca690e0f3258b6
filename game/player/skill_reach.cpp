#include "game/player/skill_reach.h"

#include "common/text.h"
#include "game/lua/lua_manager.h"
#include "game/player/around_player.h"
#include "game/player/player_self.h"
#include "game/util/values/utility.h"

#include <algorithm>
#include <cmath>

using namespace around;
using namespace protocol;

// ---- Shapes

bool SkillShapes::Line(::Tile way, int length)
{
    const int x = std::abs(way.x), z = std::abs(way.z);
    return std::max(x, z) <= length && (x == 0 || z == 0 || x == z);
}

bool SkillShapes::Rect(::Tile from, ::Tile to, uint16_t halfWidth, uint16_t halfHeight)
{
    return std::abs(to.x - from.x) <= halfWidth && std::abs(to.z - from.z) <= halfHeight;
}

int SkillShapes::GetAttackDir(::Tile way)
{
    constexpr float kFlat = 0.414f, kSteep = 2.414f;
    if (way.x == 0)
        return way.z > 0 ? 4 : 0;
    const float slope = std::abs(float(way.z) / float(way.x));
    if (slope <= kFlat)
        return way.x > 0 ? 2 : 6;
    if (slope > kSteep)
        return way.z > 0 ? 4 : 0;
    return way.x > 0 ? (way.z < 0 ? 1 : 3) : (way.z > 0 ? 5 : 7);
}

bool SkillShapes::FrontRect(::Tile way, int rows, int side)
{
    static constexpr ::Tile frontadd[] = {{0, -1}, {1, -1}, {1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}};
    static constexpr ::Tile leftadd[] = {{-1, 0}, {-1, 0}, {0, -1}, {0, -1}, {1, 0}, {1, 0}, {0, 1}, {0, 1}};
    static constexpr ::Tile rightadd[] = {{1, 0}, {0, 1}, {0, 1}, {-1, 0}, {-1, 0}, {0, -1}, {0, -1}, {1, 0}};
    const int direction = GetAttackDir(way);
    const bool isSlanted = direction % 2 != 0;
    ::Tile middle = ::Tile::zero;
    for (int row = 0; row < rows; ++row) {
        middle = middle + frontadd[direction];
        if (middle == way)
            return true;
        ::Tile left = middle, right = middle;
        for (int i = 0; i < (isSlanted ? std::min(side, 2 * row + 1) : side); ++i) {
            left = left + leftadd[direction];
            right = right + rightadd[direction];
            if (left == way || right == way)
                return true;
        }
    }
    return false;
}

// ---- Skills

bool SkillReach::IsInScriptRange(::Tile way, uint16_t skill) const
{
    constexpr const char* kScript = "GetCustomSkillRange";
    auto known = m_CustomSkillRange.find(skill);
    if (known == m_CustomSkillRange.end()) {
        const std::string text = LuaManager::FunctionExist(kScript)
                                     ? LuaManager::CallFunctionAndReturn<std::string>(kScript, int(skill))
                                     : std::string();
        if (text.empty())
            return false;
        known = m_CustomSkillRange.try_emplace(skill).first;
        Utility::Texts numbers;
        Utility::SplitStringBy(text, numbers, ',');
        for (size_t i = 0; i + 1 < numbers.size(); i += 2)
            known->second.push_back({Utility::Atoi(numbers[i]), Utility::Atoi(numbers[i + 1])});
    }
    return std::ranges::count(known->second, way) > 0;
}

bool SkillReach::Test(Role* target, const SkillDB& skill, bool isNew) const
{
    if (!target)
        return false;
    const ::Tile from = m_Self.GetCurGridPos(), to = target->GetServerPos(), way = to - from;
    const int distance = from.Distance(to);
    const bool isInCast = skill.MinCastDistance <= distance && distance <= skill.MaxCastDistance;
    switch (skill.Shape) {
    case shape_type_null:
        return isInCast;
    case shape_type_line:
        return SkillShapes::Line(way, skill.ShapeParam1);
    case shape_type_rect:
        return isNew ? isInCast : SkillShapes::Rect(from, to, skill.ShapeParam1, skill.ShapeParam2);
    case shape_type_fan:
    case shape_type_fan_ex:
        return isNew ? isInCast : SkillShapes::Rect(from, to, skill.ShapeParam2, skill.ShapeParam2);
    case shape_type_script:
        return IsInScriptRange(way, skill.Id);
    case shape_type_front_rect:
        return SkillShapes::FrontRect(way, skill.ShapeParam1, skill.ShapeParam2);
    case shape_type_fan_ex_dir_priority:
        return SkillShapes::Rect(from, to, skill.ShapeParam2, skill.ShapeParam2);
    default:
        return false;
    }
}

bool SkillReach::TestSkillAttacLength(Role* target, const SkillDB& skill) const
{
    return Test(target, skill, false);
}

bool SkillReach::TestSkillAttacLengthNew(Role* target, const SkillDB& skill) const
{
    return Test(target, skill, true);
}

bool SkillReach::InAttacLength(const Aim& target, int length, bool line) const
{
    if (!target)
        return false;
    const ::Tile way = target.ServerPos() - m_Self.GetServerPos();
    return line ? SkillShapes::Line(way, length) : std::max(std::abs(way.x), std::abs(way.z)) <= length;
}

bool SkillReach::InSkillAttacLength(const Aim& target, uint16_t skill) const
{
    const SkillDB* const row = Row(skill);
    return row && target && target.Where().Distance(m_Self.Tile) <= row->MaxCastDistance;
}

int SkillReach::GetAttackLength() const
{
    const Aim target = m_Self.AttackObject();
    if (m_Self.Job() == job_mage || m_Self.Job() == job_tao || !target || !target.IsAlive() || InAttacLength(target, 1))
        return 1;
    return m_Self.Auto.GetWarriorAutoSkill() && m_Self.CheckChiShaEnable(target) ? 2 : 1;
}

bool SkillReach::CheckFlySkillEnable(uint16_t skill, Role* target) const
{
    const SkillDB* const row = Row(skill);
    if (!m_Self.Settings.m_AutoAttacCheckFlySkill || !row)
        return true;
    if (m_Self.Costs.SkillForbidInCurMap(skill))
        return false;
    if (!row->Block || !row->Fly || !target || row->DamageType == damage_type_phy)
        return true;
    const Map& map = World();
    const ServerTile goal = map.ToServer(target->GetServerPos());
    ServerTile at = map.ToServer(m_Self.GetServerPos());
    for (int left = m_Self.GetServerPos().Distance(target->GetServerPos()); left > 1; --left) {
        const ::Tile step = Direction8::GetDirectionOffset(eDirection8(Direction8::GetServerDirection(at, goal)));
        at = {at.x + step.x, at.y - step.z};
        if (map.IsMForbid(map.ToClient(at)))
            return false;
    }
    return true;
}
