#include "player/script.h"

#include "common/file.h"
#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/core/input.h"
#include "engine/core/random.h"
#include "engine/core/world.h"
#include "engine/gfx/picture.h"
#include "engine/gfx/surface.h"
#include "player/sight.h"

#include <filesystem>
#include <sstream>

namespace player {
namespace {

using engine::Input;
namespace Key = engine::Key;
using engine::KeyEvent;

// Words are split at blanks; quotes keep a text together. Answers false when a quote isn't closed.
bool Split(const std::string& line, std::vector<std::string>& words)
{
    std::string word;
    bool inWord = false, inQuotes = false;
    for (size_t i = 0; i < line.size(); ++i) {
        const char c = line[i];
        if (inQuotes && c == '\\' && i + 1 < line.size()) {
            word += line[++i] == 'n' ? '\n' : line[i];
        } else if (c == '"') {
            inQuotes = !inQuotes;
            inWord = true;
        } else if (!inQuotes && (c == ' ' || c == '\t' || c == '\r')) {
            if (inWord)
                words.push_back(std::exchange(word, {}));
            inWord = false;
        } else if (!inQuotes && !inWord && c == '#') {
            break;
        } else {
            word += c;
            inWord = true;
        }
    }
    if (inWord)
        words.push_back(word);
    return !inQuotes;
}

struct Command {
    const char* name;
    size_t fewest, most; // words after the name
};
constexpr Command kCommands[] = {
    {"wait", 1, 1},         {"wait-frames", 1, 1},   {"wait-window", 1, 2},   {"wait-gone", 1, 2},
    {"wait-log", 1, 2},     {"tap", 2, 2},           {"tap-on", 1, 3},        {"drag", 4, 5},
    {"touch", 2, 4},        {"scroll", 1, 1},        {"type", 1, 1},          {"key", 1, 1},
    {"resize", 2, 2},       {"expect-window", 1, 1}, {"expect-gone", 1, 1},   {"expect-text", 2, 2},
    {"random", 1, 2},       {"expect-log", 1, 1},    {"expect-no-log", 1, 1}, {"capture", 1, 1},
    {"same-picture", 2, 2}, {"wait-text", 2, 3},     {"host", 1, 2},          {"compose", 1, 1},
    {"quit", 0, 0},         {"die", 0, 0},           {"enter", 2, 3},
};

// The way of each run that looks at something else. What is entered stands for {0} and {1}.
constexpr const char* kLogIn = R"(
    wait-window ServerSelect 20
    wait-frames 20
    tap-on AccountLogin
    wait-window LoginGUI 10
    wait-frames 10
    tap-on LoginGUI/Child/LoginName
    key Control+a
    type "{0}"
    tap-on LoginGUI/Child/LoginPassWord
    key Control+a
    type "{1}"
    tap-on LoginGUI/Child/Confirm
    wait-window SelectRole 10
    wait-frames 20
)";
constexpr const char* kCreateRole = R"(
    tap-on SelectRole/Child/RoleCreateButton0
    wait-window CreateRole 10
    wait-frames 10
    tap-on CreateRole/Child/Create
    wait-window SelectRole 10
    wait-frames 20
)";
constexpr const char* kGoIn = R"(
    tap-on SelectRole/Child/EnterGame
    wait-window GameMainBar 20
)";

double Number(const std::string& word)
{
    return std::strtod(word.c_str(), nullptr);
}

// Scripts count from the upper left corner, the engine from the lower left one.
glm::vec2 Point(const std::string& x, const std::string& y)
{
    return {float(Number(x)), float(engine::Screen::Size().y) - float(Number(y))};
}

void Tap(glm::vec2 at)
{
    Input::Move(0, at);
    Input::Press(0, at);
    Input::Release(0, at);
}

// "Control+Shift+a". Answers false for a key that doesn't exist.
bool PressKey(const std::string& chord)
{
    KeyEvent event{KeyEvent::Down};
    std::istringstream names(chord);
    for (std::string name; std::getline(names, name, '+');) {
        if (name == "Shift")
            event.shift = true;
        else if (name == "Control")
            event.control = true;
        else if (name == "Alt")
            event.alt = true;
        else
            event.key = Key::FromName(name);
    }
    if (!event.key)
        return false;
    const std::pair<bool, int> modifiers[] = {
        {event.shift, Key::LeftShift}, {event.control, Key::LeftControl}, {event.alt, Key::LeftAlt}};
    for (const auto& [on, key] : modifiers)
        if (on)
            Input::Send({KeyEvent::Down, key});
    Input::Send(event);
    event.kind = KeyEvent::Up;
    Input::Send(event);
    for (const auto& [on, key] : modifiers)
        if (on)
            Input::Send({KeyEvent::Up, key});
    return true;
}

} // namespace

std::string Script::Load(const std::string& path)
{
    const std::optional<std::string> text = common::ReadFile(path);
    if (!text)
        return fmt::format("the script {} can't be read", path);
    m_folder = std::filesystem::path(path).parent_path().string();
    m_name = std::filesystem::path(path).filename().string();
    std::istringstream lines(*text);
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number)
        if (const std::string error = Add(number, line); !error.empty())
            return error;
    m_subscription = engine::Log::Subscribe([this](const engine::LogLine& logged) { m_log.emplace_back(logged.text); });
    return {};
}

std::string Script::Add(int number, const std::string& line)
{
    std::vector<std::string> words;
    if (!Split(line, words))
        return fmt::format("{}:{}: a quote isn't closed: {}", m_name, number, line);
    if (words.empty())
        return {};
    const auto command = std::find_if(std::begin(kCommands), std::end(kCommands),
                                      [&](const Command& one) { return words[0] == one.name; });
    if (command == std::end(kCommands) || words.size() - 1 < command->fewest || words.size() - 1 > command->most)
        return fmt::format("{}:{}: no line that scripts know: {}", m_name, number, line);
    if (words[0] != "enter") {
        m_lines.push_back({number, line, std::move(words)});
        return {};
    }
    const bool isNew = words.size() > 3;
    if (isNew && words[3] != "new")
        return fmt::format("{}:{}: after the password there is only \"new\": {}", m_name, number, line);
    std::istringstream steps(fmt::format(kLogIn, words[1], words[2]) + (isNew ? kCreateRole : "") + kGoIn);
    std::string error;
    for (std::string step; error.empty() && std::getline(steps, step);)
        error = Add(number, step);
    return error;
}

void Script::Step()
{
    while (!IsOver() && m_picture.empty()) {
        if (m_since < 0) {
            m_since = engine::Clock::Now();
            m_frames = 0;
        }
        const bool done = Play(m_lines[m_next]);
        ++m_frames;
        if (!done || m_failed)
            return;
        if (m_picture.empty()) {
            ++m_next;
            m_since = -1;
        }
    }
}

void Script::Look()
{
    if (m_picture.empty() || m_failed)
        return;
    const Line& line = m_lines[m_next];
    engine::Surface* surface = engine::Surface::Current();
    if (!surface)
        return Fail("nothing is drawn in this mode");
    const engine::Picture shown = surface->ReadPixels();
    const std::string path = std::filesystem::path(captureFolder) / m_picture;
    if (!shown.SavePng(path))
        return Fail(fmt::format("{} can't be written", path));
    if (line.words[0] == "same-picture") {
        const std::string reference = m_folder + "/" + m_picture;
        std::string error;
        const auto expected = engine::Picture::Decode(common::ReadFile(reference).value_or(""), error);
        if (!expected)
            return Fail(fmt::format("{} can't be read; {} shows the present picture", reference, path));
        const double share = shown.Difference(*expected) * 100;
        if (share > Number(line.words[2]))
            return Fail(fmt::format("{:.2f}% of the pixels differ; {} shows the present picture", share, path));
    }
    m_picture.clear();
    m_looks = false;
    ++m_next;
    m_since = -1;
}

void Script::End()
{
    const bool isLeft = !IsOver() && m_lines[m_next].words[0] == "random"; // its fingers found the way out
    if (!IsOver() && !isLeft)
        Fail("the game ended before it");
}

void Script::Fail(const std::string& why)
{
    const Line& line = m_lines[m_next];
    engine::LogError("{}:{}: {}: {}", m_name, line.number, line.text, why);
    m_failed = true;
}

bool Script::WaitOrFail(bool isThere, const std::string& seconds, const std::string& what)
{
    if (!isThere && engine::Clock::Now() - m_since >= (seconds.empty() ? 10 : Number(seconds)))
        Fail(what);
    return isThere;
}

bool Script::HasLogged(const std::string& text) const
{
    return std::any_of(m_log.begin(), m_log.end(),
                       [&](const std::string& line) { return line.find(text) != std::string::npos; });
}

bool Script::Play(const Line& line)
{
    const std::string& command = line.words[0];
    const auto word = [&](size_t index) { return index < line.words.size() ? line.words[index] : std::string(); };

    if (command == "wait")
        return engine::Clock::Now() - m_since >= Number(word(1)) - 1e-9;
    if (command == "wait-frames")
        return m_frames >= int(Number(word(1)));
    if (command == "wait-window")
        return WaitOrFail(FindVisible(word(1)), word(2), "it didn't come in time");
    if (command == "wait-gone")
        return WaitOrFail(!FindVisible(word(1)), word(2), "it is still there");
    if (command == "wait-text")
        return WaitOrFail(Shows(word(1), word(2)), word(3), "no such text came in time");
    if (command == "wait-log")
        return WaitOrFail(HasLogged(word(1)), word(2), "no such line came in time");

    if (command == "tap" || command == "tap-on") {
        if (m_frames == 0) {
            std::optional<glm::vec2> at = command == "tap" ? Point(word(1), word(2)) : MiddleOf(word(1));
            if (at && command == "tap-on" && !word(3).empty())
                *at += glm::vec2(Number(word(2)), -Number(word(3)));
            if (!at) { // what is made of pictures comes with them
                m_frames = -1;
                return WaitOrFail(false, "", "it isn't on the screen");
            }
            Tap(*at);
        }
        return m_frames > 0 && Input::IsDrained();
    }
    if (command == "drag") {
        const glm::vec2 from = Point(word(1), word(2)), to = Point(word(3), word(4));
        const double span = word(5).empty() ? 0.3 : Number(word(5));
        const double share = span > 0 ? std::min(1.0, (engine::Clock::Now() - m_since) / span) : 1;
        if (m_frames == 0) {
            Input::Press(0, from);
            return false;
        }
        Input::Move(0, from + (to - from) * float(share));
        if (share < 1)
            return false;
        Input::Release(0, to);
        return true;
    }
    if (command == "touch") {
        const int finger = int(Number(word(1)));
        const glm::vec2 at = Point(word(3), word(4));
        if (word(2) == "down")
            Input::Press(finger, at);
        else if (word(2) == "move")
            Input::Move(finger, at);
        else if (word(2) == "up")
            Input::Release(finger, at);
        else
            Fail("a finger goes down, moves or goes up");
        return true;
    }
    if (command == "random") {
        if (m_frames == 0)
            m_random.seed(word(2).empty() ? engine::Random::Source()() : uint32_t(Number(word(2))));
        const bool goesOn = engine::Clock::Now() - m_since < Number(word(1));
        PlayAtRandom(goesOn);
        return !goesOn;
    }
    // These are done when a frame has seen them.
    if (command == "scroll") {
        if (m_frames == 0)
            Input::Scroll(float(Number(word(1))));
        return m_frames > 0;
    }
    if (command == "type") {
        if (m_frames == 0)
            Input::Send({KeyEvent::Text, 0, false, false, false, word(1)});
        return m_frames > 0;
    }
    if (command == "compose") {
        const int caret = int(word(1).size());
        if (m_frames == 0)
            Input::Send({KeyEvent::Composition, 0, false, false, false, word(1), caret});
        return m_frames > 0;
    }
    if (command == "key") {
        if (m_frames == 0 && !PressKey(word(1)))
            Fail("there is no such key");
        return m_frames > 0;
    }
    if (command == "resize") {
        const glm::ivec2 size(int(Number(word(1))), int(Number(word(2))));
        engine::Screen::Report(size, size, engine::Screen::DotsPerInch());
        return true;
    }

    if (command == "host") { // the phone's side calls the game
        engine::Host::Tell(word(1), word(2));
        return true;
    }

    const std::string path = word(1);
    if (command == "expect-window" && !FindVisible(path))
        Fail("it isn't there");
    if (command == "expect-gone" && FindVisible(path))
        Fail("it is there");
    if (command == "expect-text" && !Shows(path, word(2)))
        Fail(fmt::format("it shows {}", TextsOf(path)));
    if (command == "expect-log" && !HasLogged(path))
        Fail("no such line was logged");
    if (command == "expect-no-log" && HasLogged(path))
        Fail("such a line was logged");
    if (command == "capture" || command == "same-picture") {
        constexpr int kBefore = 3; // what nobody saw rests: it has to come to where it would be
        m_looks = true;
        if (m_frames < kBefore)
            return false;
        m_picture = path;
    }
    if (command == "die")
        std::_Exit(0);
    if (command == "quit") {
        m_next = m_lines.size();
        return false;
    }
    return true;
}

void Script::PlayAtRandom(bool goesOn)
{
    constexpr const char* kKeys[] = {"1",     "2",      "5",  "8",  "a",  "s",    "w",       "Tab",
                                     "Space", "Return", "F1", "F3", "Up", "Left", "Shift+a", "Control+d"};
    constexpr int kTap = 2, kHold = 25, kStick = 120; // frames
    const auto roll = [this](int below) { return int(m_random() % uint32_t(below)); };
    const glm::ivec2 size = engine::Screen::Size();
    const auto anywhere = [&] { return glm::vec2(roll(size.x), roll(size.y)); };
    for (size_t i = 0; i < m_fingers.size(); ++i) {
        Finger& finger = m_fingers[i];
        if (finger.frames > 0) {
            finger.at += finger.way;
            Input::Move(int(i), finger.at);
            if (--finger.frames == 0 || !goesOn) {
                Input::Release(int(i), finger.at);
                finger.frames = 0;
            }
        } else if (goesOn && roll(10) == 0) {
            const bool steers = i == 0 && roll(3) == 0; // the stick is at the lower left
            finger.at = steers ? glm::vec2(float(size.x) * 0.12f, float(size.y) * 0.22f) : anywhere();
            finger.frames = steers ? 1 + roll(kStick) : roll(3) ? kTap : 1 + roll(kHold);
            const glm::vec2 goal = steers ? finger.at + glm::vec2(roll(160) - 80, roll(160) - 80) : anywhere();
            finger.way = finger.frames == kTap ? glm::vec2(0) : (goal - finger.at) / float(finger.frames);
            Input::Press(int(i), finger.at);
        }
    }
    if (goesOn && roll(30) == 0)
        PressKey(kKeys[roll(int(std::size(kKeys)))]);
}

} // namespace player
