// Boards that goods and levels stand on, in the mall and in the window of VIP, and the quests in a person's talk.
#include "sample/content/commands.h"
#include "sample/content/painter.h"
#include "sample/content/resources.h"

namespace sample {
namespace {

// Lacquered wood with a brass edge; lit when it is chosen.
engine::Picture Board(glm::ivec2 size, uint32_t wood, uint32_t edge)
{
    Painter to(size);
    const vec2 half = vec2(size) / 2.f - 1.f;
    const Shape board = Block(vec2(0), half, 9);
    to.Fill(board, Upward(Colour(edge, 0.55f), Colour(edge), -half.y, half.y));
    to.Fill(Grow(board, -1.8f), [=](vec2 at) {
        const float grain = Noise(at.x / 30 + Noise(at.y / 4, 5) * 0.5f, 3) * 0.05f;
        return glm::mix(Colour(wood), Colour(wood) * vec4(1.35f, 1.3f, 1.2f, 1), Smooth(-half.y, half.y, at.y)) +
               vec4(grain, grain, grain, 0);
    });
    return std::move(to.picture);
}

void MakeBoards(const std::string&, const std::string&)
{
    const glm::ivec2 tab(84, 48), level(84, 60), goods(290, 88);
    Resources::The().Install("19/19318.enc");
    Resources::The().AddAtlas("19318", {{"1931800008", Board(tab, 0x3a2b1c, 0x8a6a3a), {}},
                                        {"1931800009", Board(tab, 0x7a5426, 0xffe0a0), {}},
                                        {"1931800010", Board(tab, 0x26282c, 0x555a60), {}},
                                        {"1931800011", Board(tab, 0x26282c, 0x555a60), {}},
                                        {"1931800012", Board(level, 0x3a2b1c, 0x8a6a3a), {}},
                                        {"1931800013", Board(level, 0x7a5426, 0xffe0a0), {}},
                                        {"1931800016", Board(tab, 0x3a2b1c, 0x8a6a3a), {}}, // small buttons
                                        {"1931800017", Board(tab, 0x4c3824, 0xb08a4a), {}},
                                        {"1931800018", Board(tab, 0x7a5426, 0xffe0a0), {}},
                                        {"1931800019", Board(tab, 0x26282c, 0x555a60), {}},
                                        {"1931800020", Board(goods, 0x1f1a15, 0x6d4c22), {}},
                                        {"1931800021", Board(goods, 0x4a3418, 0xffd78a), {}}});
}
// Before a quest in a talk: it can be handed in, is under way, or can be taken.
engine::Picture Mark(int kind)
{
    Painter to({28, 44}); // as high as the row
    const auto gold = Upward(Colour(0xe0a63c), Colour(0xfff0b0), -12, 12), grey = Plain(Colour(0xb0a890));
    to.Fill(Disc({0, 0}, 13), Plain(Colour(0x2a1c12)));
    if (kind == 0)
        to.Fill(Join(Stroke({-6, 0}, {-2, -5}, 3.4f), Stroke({-2, -5}, {7, 6}, 3.4f)), gold);
    else if (kind == 2)
        to.Fill(Join(Stroke({0, 8}, {0, -1}, 4), Disc({0, -7}, 2.4f)), gold);
    for (const float x : {-6.f, 0.f, 6.f})
        if (kind == 1)
            to.Fill(Disc({x, 0}, 2.2f), grey);
    return std::move(to.picture);
}

// Around the reward that was chosen.
engine::Picture Choice()
{
    Painter to({64, 64});
    const Shape edge = Block(vec2(0), vec2(31), 9);
    to.Fill(Without(edge, Grow(edge, -5)), Upward(Colour(0xffc24a), Colour(0xfff2b8), -31, 31));
    const vec2 corner(19, -19);
    to.Fill(Disc(corner, 11), Plain(Colour(0x2a1c12)));
    to.Fill(Disc(corner, 9.5f), Plain(Colour(0xffd56a)));
    to.Fill(Join(Stroke(corner + vec2(-5, 0), corner + vec2(-1, -4), 3),
                 Stroke(corner + vec2(-1, -4), corner + vec2(5, 4), 3)),
            Plain(Colour(0x3a2410)));
    return std::move(to.picture);
}

void MakeQuestRows(const std::string&, const std::string&)
{
    Painter line({64, 4}); // between what is said and the quests
    line.Fill(Plain(Colour(0x8a6a3a, 0.7f)));
    Resources::The().Install("19/19037.enc");
    Resources::The().AddAtlas("19037", {{"1903700015", Board({440, 44}, 0x2c2119, 0x6d4c22), {}},
                                        {"1903700016", Mark(0), {}},
                                        {"1903700017", Mark(1), {}},
                                        {"1903700018", Mark(2), {}},
                                        {"1903700023", Board({52, 52}, 0x1b1712, 0x5a452c), {}},
                                        {"1903700024", Choice(), {}},
                                        {"1903700043", std::move(line.picture), {}}});
}

const ContentStep s_questRows{103, "quests in people's talk", MakeQuestRows};
const ContentStep s_boards{102, "boards of the mall", MakeBoards};

} // namespace
} // namespace sample
