// Buffs: what several of them forbid, colour and change together, and what remains when one has gone.
#include "game/data/look_tables.h"
#include "game/protocol/dialog_messages.h"
#include "game/protocol/role_messages.h"
#include "game/roles/role_data_manager.h"
#include "game/roles/testing/test_town.h"

#include "engine/world/model_renderer.h"

#include <gtest/gtest.h>

using namespace protocol;

namespace {

class BuffsTest : public testing::Test, public TestTown {
protected:
    static BuffDB& Know(uint16_t id, std::initializer_list<std::pair<uint16_t, int64_t>> attributes = {})
    {
        BuffDB row;
        row.Id = id;
        u16* const names[] = {&row.Att1, &row.Att2, &row.Att3};
        i64* const values[] = {&row.AttValue1, &row.AttValue2, &row.AttValue3};
        size_t i = 0;
        for (const auto& [name, value] : attributes) {
            *names[i] = name;
            *values[i++] = value;
        }
        BuffDBMgr::Instance().Add(id, row);
        return *BuffDBMgr::Instance().Get(id);
    }
    static RoleBuffState Buff(uint16_t id, uint64_t host = 0, uint32_t life = 10) { return {id, 1, life, 0, host}; }
};

TEST_F(BuffsTest, WhatOthersForbidHolds)
{
    Know(1, {{role_can_walk, -1}, {role_can_run, -1}});
    Know(2, {{role_can_walk, -1}, {role_can_phy_atk, -1}});
    Player& guest = Come(Guest(100, 10, 10));
    guest.AddBuffState(Buff(1));
    guest.AddBuffState(Buff(2));
    guest.EndBuffState(1);
    EXPECT_FALSE(guest.m_EnableWalk);
    EXPECT_TRUE(guest.m_EnableRun);
    EXPECT_FALSE(guest.m_EnableAttack);
    guest.EndBuffState(2);
    EXPECT_TRUE(guest.m_EnableWalk && guest.m_EnableAttack);
}

TEST_F(BuffsTest, ColoursAndHidingAreThoseOfAllTogether)
{
    Know(1).ChangeColor = 2;
    Know(2).ChangeColor = 3;
    Know(3).ChangeColor = 255; // stone
    Know(4, {{role_is_ghost, 1}});
    Know(5, {{role_is_stealth, 1}});
    Player& guest = Come(Guest(100, 10, 10));
    for (const uint16_t buff : {1, 2, 3, 4, 5})
        guest.AddBuffState(Buff(buff));
    EXPECT_TRUE(guest.m_IsStone && guest.IsInVisible());
    guest.EndBuffState(2);
    EXPECT_TRUE(guest.m_IsStone);
    guest.EndBuffState(3);
    EXPECT_FALSE(guest.m_IsStone);
    EXPECT_EQ(guest.m_AvatarRenderColor, RoleDataManager::ROLE_BUFF_COLOR[2]);
    guest.EndBuffState(1);
    EXPECT_EQ(guest.m_AvatarRenderColor, engine::Color::White());
    guest.EndBuffState(4);
    EXPECT_TRUE(guest.IsInVisible());
    guest.EndBuffState(5);
    EXPECT_FALSE(guest.IsInVisible());
}

TEST_F(BuffsTest, BodiesLookAsTheBuffsOfThatMomentWant)
{
    CloudMode::CloudUnRenderImages = false;
    Know(1).ChangeColor = 2;
    Know(2, {{role_is_stealth, 1}});
    Player& guest = Come(Guest(100, 10, 10));
    engine::GameObject* const body = engine::GameObject::Create("body");
    auto* const skin = body->Add<engine::ModelRenderer>();
    const std::shared_ptr<engine::Material> own = engine::Material::Create("Model/rjPlayer");
    skin->SetMaterials({own});
    guest.AddBuffState(Buff(1));
    guest.AddBuffState(Buff(2));
    guest.Update();
    guest.RoleAvatar()->SetModelObject(body); // later than they
    EXPECT_EQ(skin->FirstMaterial()->Get("_StatusColor").r, RoleDataManager::ROLE_BUFF_COLOR[2].r);
    EXPECT_EQ(skin->FirstMaterial()->Get("_Alpha").x, RoleDataManager::Instance().STEALTH_ALPHA);
    guest.EndBuffState(1);
    guest.EndBuffState(2);
    guest.Update();
    EXPECT_EQ(skin->FirstMaterial(), own);
    CloudMode::CloudUnRenderImages = true;
}

TEST_F(BuffsTest, MovementsGoOnForAMoment)
{
    Frame(); // sets the clock
    for (const uint16_t moves : {role_has_repelled, role_has_collide, role_has_shift}) {
        SCOPED_TRACE(moves);
        Know(1, {{moves, 1}});
        Player& guest = Come(Guest(100, 10, 10));
        guest.AddBuffState(Buff(1));
        EXPECT_FALSE(guest.m_EnableWalk);
        guest.EndBuffState(1);
        Pass(180);
        EXPECT_FALSE(guest.m_EnableWalk);
        guest.AddBuffState(Buff(1)); // it comes again before the end of the first
        Pass(400);
        EXPECT_FALSE(guest.m_EnableWalk);
        guest.EndBuffState(1);
        Pass(240);
        EXPECT_TRUE(guest.m_EnableWalk && guest.m_EnableRun && guest.m_EnableAttack && guest.m_EnableTurnDir);
        EXPECT_FALSE(guest.m_InRushState || guest.m_InAttackBackState);
        Vanish(100);
    }
}

TEST_F(BuffsTest, WhoIsPushedSlidesAndLooksBack)
{
    Know(1, {{role_has_repelled, 1}});
    for (Role* const role :
         {static_cast<Role*>(&Come(Guest(100, 10, 10))), static_cast<Role*>(&Come(Creature(1, 10, 20)))}) {
        const ::Tile from = role->Tile, goal = from + ::Tile{2, 0};
        role->AddBuffState(Buff(1));
        MoveNtf push;
        push.guid = role->DBID;
        push.dst_x = uint16_t(goal.x);
        push.dst_y = uint16_t(Town().ToServer(goal).y);
        Tell(push);
        Frame();
        EXPECT_EQ(role->GetCurGridPos(), from) << "on the way";
        EXPECT_EQ(role->GetDir(), Direction8::GetDirectionByOffset(-1, 0));
        Pass(400);
        EXPECT_EQ(role->GetCurGridPos(), goal);
        role->EndBuffState(1);
        Pass(300);
        EXPECT_EQ(role->GetCurStatus(), STATE_IDLE);
    }
}

TEST_F(BuffsTest, EachRoleHasTheShapeOfItsOwnBuff)
{
    Know(1, {{role_avatar, 0}});
    Player &one = Come(Guest(100, 10, 10)), &other = Come(Guest(101, 12, 10));
    one.AddBuffState(Buff(1, 0x50000 + 6101));
    other.AddBuffState(Buff(1, 6102));
    EXPECT_EQ(one.m_AvatarModuleID, 6101u);
    EXPECT_EQ(other.m_AvatarModuleID, 6102u);
    EXPECT_EQ(BuffDBMgr::Instance().Get(uint16_t(1))->AttValue1, 6102) << "scripts read the last one here";
    Know(2).Avatar = 6103;
    one.AddBuffState(Buff(2));
    EXPECT_EQ(one.m_AvatarModuleID, 6103u);
    one.EndBuffState(2);
    EXPECT_EQ(one.m_AvatarModuleID, 6101u);
    one.EndBuffState(1);
    EXPECT_FALSE(one.InAvatarBuffState());
    EXPECT_TRUE(other.InAvatarBuffState());
}

TEST_F(BuffsTest, NothingThatIsPutOnMeanwhileEndsAShape)
{
    constexpr uint16_t kBuff = 1;
    constexpr uint32_t kFox = 6200, kGiven = 6300, kUniform = 6400;
    AvatarDB fox;
    fox.ID = 6104;
    fox.ModelShow = true;
    fox.ModelID = kFox;
    AvatarDBMgr::Instance().Add(fox.ID, fox);
    Know(kBuff).Avatar = u16(fox.ID);
    Player& guest = Come(Guest(100, 10, 10));
    const uint32_t own = guest.m_AvatarPartList[AVATAR_BODY];
    const auto body = [&guest] { return guest.m_AvatarPartList[AVATAR_BODY]; };
    guest.AddBuffState(Buff(kBuff));
    EXPECT_EQ(body(), kFox);

    RoleAppNtf2 dressed;
    dressed.player_guid = 100;
    Tell(dressed);
    EXPECT_EQ(body(), kFox);
    guest.m_CustomData.SetInt("_p_bd_", kGiven);
    guest.RefreshAvatarList();
    EXPECT_EQ(body(), kFox);
    guest.EndBuffState(kBuff);
    EXPECT_EQ(body(), kGiven) << "what the server gave him meanwhile";

    RoleDataManager::Instance().UniformAvatarMale[job_warrior][AVATAR_BODY] = kUniform;
    guest.m_UniformState = true; // all others look alike
    Tell(dressed);
    EXPECT_EQ(body(), kUniform);
    guest.m_UniformState = false;
    guest.m_CustomData.Clear();
    guest.RefreshAvatarList();
    EXPECT_EQ(body(), own);
    RoleDataManager::Instance().UniformAvatarMale[job_warrior][AVATAR_BODY] = 0;
}

TEST_F(BuffsTest, BodiesKeepTheirSizeWhenTheyAreLoaded)
{
    CloudMode::CloudUnRenderImages = false;
    AvatarDB fox;
    fox.ID = 6103;
    fox.Bodysize = 50;
    AvatarDBMgr::Instance().Add(fox.ID, fox);
    Know(1).Avatar = 6103;
    const auto size = [](Role& role) {
        role.UpdateModelScale(); // as when the model comes
        return role.RoleAvatar()->GetScale().y;
    };
    Player& guest = Come(Guest(100, 10, 10));
    guest.AddBuffState(Buff(1));
    EXPECT_EQ(size(guest), 0.5f);
    guest.EndBuffState(1);
    EXPECT_EQ(size(guest), 1);

    NpcDBMgr::Instance().Get(kSmith)->BodySize = 70;
    NPCAppearNtf child;
    child.npc_guid = Id(E_OBJ_NPC, 1);
    child.template_id = kSmith;
    Tell(child);
    EXPECT_FLOAT_EQ(size(*Roles().FindRole(child.npc_guid)), 0.7f);
    CloudMode::CloudUnRenderImages = true;
}

TEST_F(BuffsTest, ShadowsOutlastADeathAsThePlayerWantsThem)
{
    CloudMode::CloudUnRenderImages = false;
    Player& guest = Come(Guest(100, 10, 10));
    guest.RoleAvatar()->SetModelObject(engine::GameObject::Create("body"));
    const auto hasPlain = [&guest] {
        const engine::GameObject* const shadow = guest.go()->Find("Shadow", true);
        return shadow && shadow->IsActive();
    };
    for (const bool isPlain : {true, false}) {
        Roles().SetPlayerStaticShadow(isPlain);
        guest.OnRoleDie();
        EXPECT_EQ(guest.RoleAvatar()->GetEnableShadow(), !isPlain);
        guest.SetRoleAlive(true);
        EXPECT_EQ(guest.RoleAvatar()->GetEnableShadow(), !isPlain);
        for (const bool isHidden : {true, false}) {
            Roles().SetHideOtherPlayer(isHidden);
            Pass(20);
            EXPECT_EQ(hasPlain(), isPlain && !isHidden);
        }
    }
    CloudMode::CloudUnRenderImages = true;
}

TEST_F(BuffsTest, HowLongTheyLast)
{
    Know(1).TimeLimit = 10;
    Know(2);
    Player& guest = Come(Guest(100, 10, 10));
    guest.AddBuffState(Buff(1));
    guest.AddBuffState(Buff(2));
    Pass(2500);
    EXPECT_EQ(guest.GetBuffLeftTime(1), 8u);
    EXPECT_EQ(guest.GetBuffLeftTime(2), 0u) << "without a limit";
    EXPECT_EQ(guest.GetBuffLeftTime(3), 0u);
    guest.AddBuffState(Buff(1, 0, 3)); // a shorter one takes its place
    EXPECT_EQ(guest.m_RoleBuffInfo.size(), 2u);
    EXPECT_EQ(guest.GetBuffLeftTime(1), 3u);
    Pass(4000);
    EXPECT_EQ(guest.GetBuffLeftTime(1), 0u);

    BuffDB& quick = Know(4);
    quick.TimeLimit = quick.BuffUseMsTime = 1;
    guest.AddBuffState(RoleBuffState::From({.id = 4, .stack = 1, .life = 2500, .host = 0}));
    EXPECT_EQ(guest.GetBuffLeftTime(4), 2u) << "the server counts this one in milliseconds";
}

} // namespace
