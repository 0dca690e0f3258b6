#include "game/gui/testing/window_test.h"
#include "game/resources/testing/test_device.h"
#include "game/roles/wnd_avatar.h"
#include "sample/content/model_file.h"

namespace {

// Seen from so high.
std::string Creature(float height)
{
    sample::ModelFile file;
    const int root = file.AddNode("Creature");
    sample::Solid shape;
    shape.Ball({0, 1, 0}, glm::vec3(0.3f), glm::vec3(1), 6);
    file.Draw(root, shape, {});
    file.AddNode("Camera", root, {0, height, 2}, glm::quat(1, 0, 0, 0));
    return file.Bytes();
}

class Figures : protected TestDevice, public WindowTest {};

TEST_F(Figures, TheNextOneIsSeenFromItsOwnPlace)
{
    AddBundle("06/a.enc", {{"06101.prefab", Creature(1)}, {"06102.prefab", Creature(3)}});
    Start();
    auto* const figure = new RDWndAvatar("Figure", Desktop(), 100, 100);
    figure->SetSizeM(200, 200);
    figure->SetHalfBody(true);
    Frame();
    for (const auto& [model, height] : {std::pair{6101, 1.f}, {6102, 3.f}, {6101, 1.f}}) {
        figure->SetModel(uint16_t(model));
        for (int i = 0; i < 500 && int(figure->RoleObj()->RoleAvatar()->modelID) != model; ++i)
            Frame();
        Frame();
        ASSERT_TRUE(figure->Camera());
        const float scale = figure->RoleObj()->go()->Place().Scale().y;
        EXPECT_NEAR(figure->Camera()->Owner().Place().WorldPosition().y, height * scale, 0.01f) << model;
    }
}

TEST_F(Figures, TheirPageEndsWithItsCells)
{
    Start();
    auto* const page = new RDWndBase("Page", Desktop());
    (new RDWndBase("Cell", page))->SetSizeM(300, 200);
    new RDWndAvatar("Figure", page, 150, 180);
    page->CalSize();
    EXPECT_EQ(page->GetSizeM(), (RDSize{300, 200}));
}

} // namespace
