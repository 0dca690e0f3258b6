/*
 * Checks reading, posing, fading and the notices of puppets with one small figure of two bones,
 * whose arm lies on the first page and whose hand lies on the second. Notices are squeezed into
 * short strings, so one comparison covers both their kinds and their order. The last test feeds
 * broken texts and looks for a part of the message.
 */
#include "engine/ui/puppet.h"

#include <gtest/gtest.h>

using namespace engine;
using engine::ui::Puppet;
using engine::ui::PuppetData;

namespace {

// The empty line at the start matters: without it "one.png" would be read as a region and fail.
constexpr const char* kPages = "\none.png\nsize 100 100\narm 10 20 20 40\n\ntwo.png\nsize 50 50\nhand 0 0 10 10\n";
constexpr const char* kFigure = R"({
    "bones": [{"name": "root"}, {"name": "arm", "parent": "root", "x": 10}],
    "slots": [{"name": "arm", "bone": "arm", "picture": "arm"}, {"name": "hand", "bone": "arm", "picture": "hand"}],
    "skins": {"default": {"arm": {}, "hand": {}}, "large": {"arm": {"scale": 2}}},
    "animations": {"turn": {"seconds": 1, "bones": {"arm": {"turn": [[0, 0], [1, 90]]}}, "events": [[0.5, "half"]]},
                   "lift": {"seconds": 1, "bones": {"arm": {"move": [[0, 0, 100]]}}}}})";

glm::vec2 MiddleOf(const Puppet& puppet, int page = 0)
{
    Mesh mesh;
    puppet.Draw(page, mesh, {});
    // Vertices 0 and 2 are opposite corners, so their mean is the middle at any turn or scale.
    // Throws if nothing was drawn.
    return (mesh.Vertices().at(0).position + mesh.Vertices().at(2).position) / 2.f;
}

std::string Names(const std::vector<Puppet::Notice>& notices)
{
    std::string names;
    // The letters follow the order of Notice::Kind: start, end, complete, event.
    for (const Puppet::Notice& notice : notices)
        names += "sec!"[notice.kind] + notice.animation + notice.event + " ";
    return names;
}

std::shared_ptr<const PuppetData> Read()
{
    std::string why;
    const auto data = PuppetData::FromText(kFigure, kPages, why);
    EXPECT_EQ(why, "");
    return data;
}

TEST(Puppet, HangsItsPicturesOnBones)
{
    EXPECT_EQ(PuppetData::PageNames(kPages), (std::vector<std::string>{"one.png", "two.png"}));
    Puppet puppet(Read());
    Mesh mesh;
    puppet.Draw(0, mesh, {});
    ASSERT_EQ(mesh.VertexCount(), 4u) << "the hand lies on another page";
    // The arm is at x 10 and its picture is 20 by 40 around that point, so the lower left corner
    // is at 0, -20. Twice as large it is at -10, -40.
    EXPECT_EQ(mesh.Vertices()[0].position, glm::vec2(0, -20));
    EXPECT_EQ(mesh.Vertices()[0].uv, glm::vec2(0.1f, 0.4f));
    EXPECT_TRUE(puppet.SetSkin("large"));
    EXPECT_FALSE(puppet.SetSkin("none"));
    // Draw only adds, so without this vertex 0 would still be the old one.
    mesh.Clear();
    puppet.Draw(0, mesh, {});
    EXPECT_EQ(mesh.Vertices()[0].position, glm::vec2(-10, -40));
}

TEST(Puppet, MovesFadesAndTells)
{
    Puppet puppet(Read());
    EXPECT_FALSE(puppet.Play(0, "dance", false));
    puppet.SetMix("turn", "lift", 0.5f);
    EXPECT_TRUE(puppet.Play(0, "turn", false));
    EXPECT_TRUE(puppet.Queue(0, "lift", true, 0));
    EXPECT_EQ(Names(puppet.Step(0.4f)), "sturn ");
    EXPECT_EQ(Names(puppet.Step(0.2f)), "!turnhalf ");
    // Turn ends at 1 s, 0.1 s before the step does. Lift still starts at 0, and with its weight at
    // 0 the arm has not risen yet.
    EXPECT_EQ(Names(puppet.Step(0.5f)), "cturn eturn slift ");
    EXPECT_NEAR(MiddleOf(puppet).y, 0, 0.01f) << "the old movement fades";
    puppet.Step(0.25f);
    // Half of the fade of 0.5 s is over, so half of the 100 counts.
    EXPECT_NEAR(MiddleOf(puppet).y, 50, 0.01f);
    puppet.Step(0.25f);
    EXPECT_NEAR(MiddleOf(puppet).y, 100, 0.01f);
    EXPECT_EQ(Names(puppet.Step(1)), "clift ");

    EXPECT_TRUE(puppet.Play(0, "turn", true));
    // At this size neighbouring floats are 0.25 apart, so adding 0.1 would change nothing. The ten
    // steps below cover one round and meet the event only if the time is kept small.
    constexpr float kMonth = 30 * 24 * 3600;
    puppet.Step(kMonth);
    std::string told;
    for (int i = 0; i < 10; ++i)
        told += Names(puppet.Step(0.1f));
    EXPECT_NE(told.find("!turnhalf "), std::string::npos);
}

TEST(Puppet, SaysWhatIsWrongWithItsFile)
{
    for (const auto& [figure, pages, fault] :
         {std::tuple{"{", kPages, "parse error"},
          {R"({"bones": [{"name": "a", "parent": "b"}], "slots": [], "skins": {}})", kPages, "no bone \"b\""},
          {R"({"bones": [], "slots": [], "skins": {"default": {"leg": {}}}})", kPages, "no page has"},
          {kFigure, "\none.png\nsize x\n", "says no region"}}) {
        std::string why;
        EXPECT_FALSE(PuppetData::FromText(figure, pages, why));
        EXPECT_NE(why.find(fault), why.npos) << why;
    }
}

} // namespace
