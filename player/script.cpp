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

// The way of each run that looks at something else. What is entered stands for {0} and {1}.
constexpr const char* kLogIn = R"(
    wait-window ServerSelect 60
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

// What each line does: it answers whether it is done, and comes again in the next frame when it isn't.
const Script::Command Script::kCommands[] = {
    {"enter", 2, 3, nullptr}, // stands for other lines
    {"wait", 1, 1,
     [](Script& script, const Words& words) {
         return engine::Clock::Now() - script.m_since >= Number(words[1]) - 1e-9;
     }},
    {"wait-frames", 1, 1, [](Script& script, const Words& words) { return script.m_frames >= int(Number(words[1])); }},
    {"wait-window", 1, 2,
     [](Script& script, const Words& words) {
         return script.WaitOrFail(FindVisible(words[1]), words[2], "it didn't come in time");
     }},
    {"wait-gone", 1, 2,
     [](Script& script, const Words& words) {
         return script.WaitOrFail(!FindVisible(words[1]), words[2], "it is still there");
     }},
    {"wait-text", 2, 3,
     [](Script& script, const Words& words) {
         return script.WaitOrFail(Shows(words[1], words[2]), words[3], "no such text came in time");
     }},
    {"wait-log", 1, 2,
     [](Script& script, const Words& words) {
         return script.WaitOrFail(script.HasLogged(words[1]), words[2], "no such line came in time");
     }},

    {"tap", 2, 2, [](Script& script, const Words& words) { return script.TapOnce(Point(words[1], words[2])); }},
    {"tap-on", 1, 3,
     [](Script& script, const Words& words) {
         std::optional<glm::vec2> at;
         if (script.m_frames == 0)
             at = MiddleOf(words[1]);
         if (at)
             *at += glm::vec2(Number(words[2]), -Number(words[3]));
         return script.TapOnce(at);
     }},
    {"drag", 4, 5,
     [](Script& script, const Words& words) {
         const glm::vec2 from = Point(words[1], words[2]), to = Point(words[3], words[4]);
         const double span = words[5].empty() ? 0.3 : Number(words[5]);
         const double share = span > 0 ? std::min(1.0, (engine::Clock::Now() - script.m_since) / span) : 1;
         if (script.m_frames == 0) {
             Input::Press(0, from);
             return false;
         }
         Input::Move(0, from + (to - from) * float(share));
         if (share < 1)
             return false;
         Input::Release(0, to);
         return true;
     }},
    {"touch", 2, 4,
     [](Script& script, const Words& words) {
         const int finger = int(Number(words[1]));
         const glm::vec2 at = Point(words[3], words[4]);
         if (words[2] == "down")
             Input::Press(finger, at);
         else if (words[2] == "move")
             Input::Move(finger, at);
         else if (words[2] == "up")
             Input::Release(finger, at);
         else
             script.Fail("a finger goes down, moves or goes up");
         return true;
     }},
    {"random", 1, 2,
     [](Script& script, const Words& words) {
         if (script.m_frames == 0)
             script.m_random.seed(words[2].empty() ? engine::Random::Source()() : uint32_t(Number(words[2])));
         const bool goesOn = engine::Clock::Now() - script.m_since < Number(words[1]);
         script.PlayAtRandom(goesOn);
         return !goesOn;
     }},

    // These are done when a frame has seen them.
    {"scroll", 1, 1,
     [](Script& script, const Words& words) {
         if (script.m_frames == 0)
             Input::Scroll(float(Number(words[1])));
         return script.m_frames > 0;
     }},
    {"type", 1, 1,
     [](Script& script, const Words& words) {
         if (script.m_frames == 0)
             Input::Send({KeyEvent::Text, 0, false, false, false, words[1]});
         return script.m_frames > 0;
     }},
    {"type-from", 2, 2, // what follows the text in a file beside the captures, up to the line's end
     [](Script& script, const Words& words) {
         if (script.m_frames > 0)
             return true;
         const std::string text = common::ReadFile(script.captureFolder + "/" + words[1]).value_or("");
         const size_t at = text.rfind(words[2]);
         if (at == text.npos) {
             script.m_frames = -1;
             return script.WaitOrFail(false, "", "the file has no such text");
         }
         const size_t begin = at + words[2].size();
         Input::Send({KeyEvent::Text, 0, false, false, false, text.substr(begin, text.find('\n', begin) - begin)});
         return false;
     }},
    {"compose", 1, 1,
     [](Script& script, const Words& words) {
         if (script.m_frames == 0)
             Input::Send({KeyEvent::Composition, 0, false, false, false, words[1], int(words[1].size())});
         return script.m_frames > 0;
     }},
    {"key", 1, 1,
     [](Script& script, const Words& words) {
         if (script.m_frames == 0 && !PressKey(words[1]))
             script.Fail("there is no such key");
         return script.m_frames > 0;
     }},

    {"resize", 2, 2,
     [](Script&, const Words& words) {
         const glm::ivec2 size(int(Number(words[1])), int(Number(words[2])));
         engine::Screen::Report(size, size, engine::Screen::DotsPerInch());
         return true;
     }},
    {"host", 1, 2, // the phone's side calls the game
     [](Script&, const Words& words) {
         engine::Host::Tell(words[1], words[2]);
         return true;
     }},

    {"expect-window", 1, 1,
     [](Script& script, const Words& words) { return script.Expect(FindVisible(words[1]), "it isn't there"); }},
    {"expect-gone", 1, 1,
     [](Script& script, const Words& words) { return script.Expect(!FindVisible(words[1]), "it is there"); }},
    {"expect-text", 2, 2,
     [](Script& script, const Words& words) {
         return script.Expect(Shows(words[1], words[2]), fmt::format("it shows {}", TextsOf(words[1])));
     }},
    {"expect-log", 1, 1,
     [](Script& script, const Words& words) {
         return script.Expect(script.HasLogged(words[1]), "no such line was logged");
     }},
    {"expect-no-log", 1, 1,
     [](Script& script, const Words& words) {
         return script.Expect(!script.HasLogged(words[1]), "such a line was logged");
     }},
    {"capture", 1, 1, [](Script& script, const Words& words) { return script.TakePicture(words[1]); }},
    {"same-picture", 2, 2, [](Script& script, const Words& words) { return script.TakePicture(words[1]); }},

    {"quit", 0, 0,
     [](Script& script, const Words&) {
         script.m_next = script.m_lines.size();
         return false;
     }},
    {"die", 0, 0, [](Script&, const Words&) -> bool { std::_Exit(0); }},
};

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
    m_subscription = engine::Log::Subscribe([this](const engine::LogLine& logged) {
        const std::lock_guard guard(m_logLock); // workers log too
        m_log.emplace_back(logged.text);
    });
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
    words.resize(command->most + 1);
    if (command->play) {
        m_lines.push_back({number, line, std::move(words), command});
        return {};
    }
    const bool isNew = !words[3].empty();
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
        const Line& line = m_lines[m_next];
        const bool done = line.command->play(*this, line.words);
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
    const std::lock_guard guard(m_logLock);
    return std::any_of(m_log.begin(), m_log.end(),
                       [&](const std::string& line) { return line.find(text) != std::string::npos; });
}

bool Script::Expect(bool isSo, const std::string& what)
{
    if (!isSo)
        Fail(what);
    return true;
}

bool Script::TapOnce(std::optional<glm::vec2> at)
{
    if (m_frames > 0)
        return Input::IsDrained();
    if (!at) { // what is made of pictures comes with them
        m_frames = -1;
        return WaitOrFail(false, "", "it isn't on the screen");
    }
    Tap(*at);
    return false;
}

bool Script::TakePicture(const std::string& name)
{
    constexpr int kBefore = 3; // what nobody saw rests: it has to come to where it would be
    m_looks = true;
    if (m_frames < kBefore)
        return false;
    m_picture = name;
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
