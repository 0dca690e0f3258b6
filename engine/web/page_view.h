// A web page that lies over the game, in a window of its own that another program shows ("page_window" beside this
// one). Without a window to lie over, or without that program, pages are only written to the log, and count as loaded.
// Main thread only; events arrive in later frames.
#pragma once

#include <glm/vec2.hpp>

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace engine {

class PageView {
public:
    struct Events {
        std::function<void()> ready; // nothing can be loaded before
        std::function<void(const std::string& address)> addressChanged;
        std::function<void(float progress)> progress; // 1: all of it is there
        std::function<void()> failed;
        // The page says something, by the script that RunEverywhere brought. `from` is the address of the page that
        // says it.
        std::function<void(const std::string& type, const std::string& value, const std::string& from)> message;
    };
    static std::unique_ptr<PageView> Open(Events events);
    // Set by tests: makes the view in place of Open.
    static inline std::function<std::unique_ptr<PageView>(Events events)> make;
    virtual ~PageView() = default;

    using Headers = std::map<std::string, std::string>;
    virtual void Load(const std::string& address, const Headers& headers) = 0;
    virtual void Run(const std::string& script) = 0;
    virtual void RunEverywhere(const std::string& script) = 0; // at the start of each page from now on
    // In the screen's pixels, from the lower left, as everything else.
    virtual void Place(glm::vec2 from, glm::vec2 to) = 0;
    virtual void Show(bool on) = 0;
    virtual void AllowCamera(bool on) = 0;       // and the microphone
    virtual bool IsOpen() const { return true; } // false once the page's own program has ended by itself
};

} // namespace engine
