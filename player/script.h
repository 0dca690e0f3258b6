// Plays the lines of a file as a person would, and looks whether the program answers as it should.
//
//     enter ache lantern1          from the choice of a server into the world, with the account's first role
//     enter achen secret new       with one that is created for it
//     wait 2.5                     seconds of the game's clock
//     wait-frames 60
//     wait-window LoginGUI 10      until it is there, at most so many seconds (default 10)
//     wait-gone LoadGUI 10
//     wait-text PATH "…" 10        until a text at or below the path shows that
//     wait-log "entered" 10
//     tap 640 360                  in pixels from the upper left corner
//     tap-on LoginGUI/OK           the middle of what has that path
//     tap-on LoginGUI/OK 20 -5     so many pixels to the right of it, and below
//     drag 100 300 100 100 0.5     from, to, seconds
//     touch 1 down 100 100         a finger of its own: down, move, up
//     random 600 7                 seconds of taps, drags, held sticks and keys wherever they fall; the number decides.
//                                  They may end the game, and the script with it.
//     scroll -3                    lines of the wheel
//     type "some text"
//     type-from FILE "…"           what follows the text on its last line in a file beside the captures
//     compose "deng"               what an input method is at, in ASCII; "" when it is done
//     key Return                   also key Control+a
//     resize 800 480
//     host OnLogin "{…}"           the phone's side calls the game
//     expect-window PATH           there and visible
//     expect-gone PATH
//     expect-text PATH "…"         a text at or below the path shows that
//     expect-log "…"               a line with that was logged since the start
//     expect-no-log "…"
//     capture a.png
//     same-picture a.png 2%        like the file beside the script, but for that share of the pixels
//     quit
//     die                          at once and without a word, as phones end programs
//
// A line that fails or times out ends the run.
#pragma once

#include "engine/core/log.h"

#include <glm/vec2.hpp>

#include <array>
#include <mutex>
#include <optional>
#include <random>
#include <string>
#include <vector>

namespace player {

class Script {
public:
    // Answers an error text that names the line, empty when the file is good.
    std::string Load(const std::string& path);

    // Once a frame, before the world's frame. Sends input and checks.
    void Step();
    // The program ends: a script that hasn't come to its own end has failed.
    void End();
    // Once a frame, when it is drawn and not yet shown.
    void Look();

    // Whether a picture is about to be taken: else nobody looks.
    bool Looks() const { return m_looks; }
    bool TakesPicture() const { return !m_picture.empty(); } // of this very frame
    bool IsOver() const { return m_failed || m_next >= m_lines.size(); }
    bool HasFailed() const { return m_failed; }

    std::string captureFolder = ".";

private:
    using Words = std::vector<std::string>; // the command's name, then all that it may take: what is missing is empty
    struct Command {
        const char* name;
        size_t fewest, most; // words after the name
        bool (*play)(Script& script, const Words& words);
    };
    static const Command kCommands[];
    struct Line {
        int number;
        std::string text;
        Words words;
        const Command* command;
    };

    // Two fingers of someone who doesn't know what he does.
    struct Finger {
        glm::vec2 at{0}, way{0}; // the latter in a frame
        int frames = 0;          // until it goes up; 0 is up
    };

    std::string Add(int number, const std::string& line); // answers an error text
    void PlayAtRandom(bool goesOn);
    void Fail(const std::string& why);
    // These answer whether the line is done.
    bool WaitOrFail(bool isThere, const std::string& seconds, const std::string& what);
    bool Expect(bool isSo, const std::string& what);
    bool TapOnce(std::optional<glm::vec2> at);
    bool TakePicture(const std::string& name);
    bool HasLogged(const std::string& text) const;

    std::string m_folder;
    std::string m_name;
    std::vector<Line> m_lines;
    size_t m_next = 0;
    double m_since = -1; // when the present line began
    int m_frames = 0;    // that it lasts
    bool m_failed = false;
    std::string m_picture; // to take or compare when the frame is drawn
    bool m_looks = false;
    std::array<Finger, 2> m_fingers;
    std::mt19937 m_random;
    mutable std::mutex m_logLock;
    std::vector<std::string> m_log;
    engine::Log::Subscription m_subscription;
};

} // namespace player
