#include "game/util/obj_util.h"

#include "engine/core/world.h"

#include <gtest/gtest.h>

using engine::GameObject;

namespace {

class ObjUtilTest : public testing::Test {
protected:
    ~ObjUtilTest() override { engine::World::End(); }
    GameObject* root = GameObject::Create("Role");
};

} // namespace

TEST_F(ObjUtilTest, PathsLeadDownAndBackUp)
{
    GameObject* hand = ObjUtil::AddChildByPath(root, "Body / Arm|Hand", "/|");
    EXPECT_EQ(ObjUtil::AddChildByPath(root, "body/ARM/hand"), hand) << "nothing is made twice";
    EXPECT_EQ(ObjUtil::GetPath(hand, root), "Body/Arm/Hand");
    EXPECT_EQ(ObjUtil::GetPath(hand, hand), "");
    EXPECT_EQ(ObjUtil::GetPath(hand, GameObject::Create("Other")), "Role/Body/Arm/Hand");

    const std::pair<const char*, GameObject*> cases[] = {
        {"Body/Arm/Hand", hand}, {"", root}, {"Body/Leg/Foot", nullptr}, {"Hand", nullptr}, {"body/Arm/Hand", nullptr}};
    for (const auto& [path, expected] : cases)
        EXPECT_EQ(ObjUtil::FindChildByPath(root, path), expected) << path;
    EXPECT_FALSE(ObjUtil::FindChildByPath(nullptr, "Body"));
}

TEST_F(ObjUtilTest, TheNearestOfANameIsFound)
{
    GameObject* deep = ObjUtil::AddChildByPath(root, "Body/Head");
    GameObject* near = ObjUtil::AddChildByPath(root, "HEAD");
    EXPECT_EQ(ObjUtil::FindChildByName(root, "head", true), near) << "children come before what is below them";
    EXPECT_EQ(ObjUtil::FindChildByNameWithCase(root, "Head", true), deep);
    EXPECT_FALSE(ObjUtil::FindChildByNameWithCase(root, "Head", false));
    deep->tag = "Bone";
    EXPECT_EQ(ObjUtil::FindChildByBoneName(root, "head", true), deep);

    ObjUtil::SetLayerRecursive(root, 7);
    EXPECT_EQ(root->layer + deep->layer + near->layer, 21);
}

TEST_F(ObjUtilTest, OneTakesThePlaceOfAnother)
{
    GameObject* place = ObjUtil::AddChildByPath(root, "Place");
    place->Place().SetPosition({1, 2, 3});
    place->Place().SetScale({2, 2, 2});
    GameObject* mover = GameObject::Create("Mover");
    ObjUtil::SetTransfrom(mover, place);
    EXPECT_EQ(mover->Parent(), root);
    EXPECT_EQ(mover->Place().Position(), glm::vec3(1, 2, 3));
    EXPECT_EQ(mover->Place().Scale(), glm::vec3(2));
    ObjUtil::SetTransfrom(mover, nullptr);
    EXPECT_FALSE(mover->Parent());
    EXPECT_EQ(mover->Place().Position(), glm::vec3(0));
}
