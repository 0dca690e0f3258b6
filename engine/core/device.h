// The screen and the phone under the game: facts that the host program knows, and the switches it obeys.
#pragma once

#include <glm/vec2.hpp>

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Screen {
public:
    static glm::ivec2 Size(); // in pixels
    static glm::ivec2 DisplaySize();
    static float DotsPerInch();
    // From the next frame on, everything (pointer positions too) is reported in the new size.
    static void SetSize(glm::ivec2 size);

    // Wishes of the game that the host program obeys where it can.
    static inline int targetFrameRate = 60;
    static inline int verticalSync = 0; // frames of the display for one of ours; 0 is free running
    static inline bool neverSleeps = false;
    static inline bool runsInBackground = false;
    static inline bool showsPointer = true;
    // Where a pixel is on the desktop, counted from its upper left corner. Set by the host program while it has a
    // window.
    static inline std::function<glm::vec2(glm::vec2 pixel)> toDesktop;

    // Set by the host program.
    static void Report(glm::ivec2 size, glm::ivec2 displaySize, float dotsPerInch);
};

class Device {
public:
    // "Android" unless the host says otherwise: content folders and download addresses carry it.
    static const std::string& Platform();
    // What the host knows, by name; empty when it doesn't: "model", "system", "processor", "memory_mb", "graphics",
    // "application_id", "version", "battery", "network" (wifi, mobile, none).
    static std::string Fact(std::string_view name);
    static void SetFact(std::string_view name, std::string_view value);

    // What the program was started with after its own options.
    static const std::vector<std::string>& CommandLine();
    static void SetCommandLine(std::vector<std::string> arguments);

    static void OpenWebAddress(std::string_view address); // http and https only
    static std::string Clipboard();
    static void SetClipboard(std::string_view text);
    static inline std::function<std::string()> readClipboard;             // set by the host program
    static inline std::function<void(const std::string&)> writeClipboard; // likewise

    // Without pictures nothing is drawn: a client on a remote device.
    static inline bool drawsNothing = false;
};

// Where files are. None of them ends with a slash.
class Folders {
public:
    static const std::string& Package(); // read-only, comes with the application
    static const std::string& Data();    // writable, stays
    static const std::string& Temporary();
    static void Set(std::string_view package, std::string_view data);
};

// The phone's own side: the application around the game. Calls go by name with one text (mostly JSON) and come back
// with one; here they are answered from a settings file and kept in the log.
class Host {
public:
    static std::string Call(std::string_view method, std::string_view argument = {});
    // The host calls the game.
    [[nodiscard]] static std::shared_ptr<void>
        OnCall(std::function<void(std::string_view method, std::string_view argument)>);
    static void Tell(std::string_view method, std::string_view argument);

    // A JSON object: method name to answer. A missing or broken file is told and leaves the answers as they were.
    static bool LoadAnswers(const std::string& path);
};

} // namespace engine
