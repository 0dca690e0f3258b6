#include "game/states/launcher_panel.h"

namespace {

using engine::ui::Box;

constexpr glm::vec2 kScreen(1280, 720), kUpperLeft(0, 1);
constexpr glm::vec4 kGround(0.05f, 0.06f, 0.1f, 1), kField(0.1f, 0.12f, 0.19f, 1), kPlain(0.16f, 0.19f, 0.3f, 1),
    kChosen(0.55f, 0.4f, 0.16f, 1), kInk(0.87f, 0.89f, 0.94f, 1), kGold(0.99f, 0.86f, 0.45f, 1);

} // namespace

LauncherPanel::LauncherPanel(const char* name)
{
    Box& root = engine::ui::Create(name);
    root.Owner().KeepAcrossScenes();
    m_canvas = root.Owner().Add<engine::ui::Canvas>();
    m_canvas->SetScaling(engine::ui::Canvas::Scaling::Expand, kScreen);
    m_canvas->SetOrder(900);
    if (!engine::ui::InputModule::Current()) // the game's own comes later
        m_input = root.Owner().Add<engine::ui::InputModule>();
    Box& ground = engine::ui::Create("Ground", &root);
    ground.FillParent();
    ground.Owner().Add<engine::ui::Image>()->SetColour(kGround);
}

LauncherPanel::~LauncherPanel()
{
    if (m_input)
        m_input->SetEnabled(false); // the next panel brings its own
    if (m_canvas)
        m_canvas->Owner().Destroy();
}

engine::GameObject& LauncherPanel::Add(const std::string& name, Place place, Box* parent)
{
    Box& box = engine::ui::Create(name, parent ? parent : &m_canvas->Box());
    box.SetAnchor(parent ? kUpperLeft : glm::vec2(0.5f));
    box.SetPivot(kUpperLeft);
    const glm::vec2 corner = parent ? glm::vec2(0) : glm::vec2(-kScreen.x, kScreen.y) / 2.f;
    box.SetPosition(corner + glm::vec2(place.x, -place.y));
    box.SetSize({place.width, place.height});
    return box.Owner();
}

engine::ui::Text& LauncherPanel::AddText(const std::string& name, Place place, const std::string& string, int size)
{
    auto* const text = Add(name, place).Add<engine::ui::Text>();
    text->isPointerTarget = false;
    text->SetAlign(engine::ui::Align::MiddleCentre);
    text->SetFontSize(size);
    text->SetColour(size > 20 ? kGold : kInk);
    text->SetString(string);
    return *text;
}

engine::ui::Image& LauncherPanel::AddPicture(const std::string& name, Place place)
{
    return *Add(name, place).Add<engine::ui::Image>();
}

engine::ui::Image& LauncherPanel::AddBar(const std::string& name, Place place)
{
    AddPicture(name + "Back", place).SetColour(kField);
    engine::ui::Image& bar = AddPicture(name, place);
    bar.SetColour(kGold);
    bar.SetKind(engine::ui::ImageKind::Filled);
    bar.SetFillAmount(0);
    return bar;
}

engine::ui::InputField& LauncherPanel::AddField(const std::string& name, Place place, bool isSecret)
{
    engine::GameObject& object = Add(name, place);
    object.Add<engine::ui::Image>()->SetColour(kField);
    auto* const label = Add("Text", {10, 0, place.width - 20, place.height}, object.Get<Box>()).Add<engine::ui::Text>();
    label->SetAlign(engine::ui::Align::MiddleLeft);
    label->SetFontSize(20);
    label->SetColour(kInk);
    auto* const field = object.Add<engine::ui::InputField>();
    field->SetLabel(label);
    field->SetMasked(isSecret);
    return *field;
}

LauncherPanel::Choice LauncherPanel::AddButton(const std::string& name, Place place, const std::string& caption,
                                               std::function<void()> onClick)
{
    engine::GameObject& object = Add(name, place);
    Choice choice;
    choice.m_back = object.Add<engine::ui::Image>();
    choice.m_back->SetColour(kPlain);
    auto* const text = Add("Text", {0, 0, place.width, place.height}, object.Get<Box>()).Add<engine::ui::Text>();
    text->isPointerTarget = false;
    text->SetAlign(engine::ui::Align::MiddleCentre);
    text->SetFontSize(20);
    text->SetColour(glm::vec4(1));
    text->SetString(caption);
    choice.m_button = object.Add<engine::ui::Button>();
    choice.m_button->onClick = std::move(onClick);
    return choice;
}

void LauncherPanel::Choice::SetChosen(bool on)
{
    m_isChosen = on;
    if (m_back)
        m_back->SetColour(on ? kChosen : kPlain);
}

void LauncherPanel::Choice::SetEnabled(bool on)
{
    if (m_button)
        m_button->SetEnabled(on);
}
