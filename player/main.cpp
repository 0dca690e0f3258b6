// The host program: makes the window (or none), loads the library that the start scene names and drives it.
#include "common/file.h"
#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/core/log.h"
#include "engine/core/preferences.h"
#include "engine/core/random.h"
#include "engine/core/scene_file.h"
#include "engine/core/shared_time.h"
#include "engine/core/world.h"
#include "engine/gfx/surface.h"
#include "engine/web/request.h"
#include "player/options.h"
#include "player/script.h"
#include "player/window_events.h"

#include <dlfcn.h>
#include <malloc.h>

#include <chrono>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <thread>

namespace player {
namespace {

using engine::LogError;

volatile std::sig_atomic_t s_interrupted = 0;

// The folder of this program, where its libraries are too.
std::string OwnFolder()
{
    std::error_code failed;
    return std::filesystem::read_symlink("/proc/self/exe", failed).parent_path().string();
}

// What the game replaces later becomes its own file, the others stay links.
void LinkAll(const std::filesystem::path& from, const std::filesystem::path& to, std::error_code& error)
{
    namespace fs = std::filesystem;
    fs::create_directories(to, error);
    for (const auto& entry : fs::recursive_directory_iterator(from, error)) {
        const fs::path place = to / entry.path().lexically_relative(from);
        if (entry.is_directory())
            fs::create_directory(place, error);
        else
            fs::create_symlink(entry.path(), place, error);
        if (error)
            return;
    }
}

// On a phone the launcher has filled the data folder before the game starts. A new one here gets the sample's.
void FillNewData(const Options& options)
{
    namespace fs = std::filesystem;
    const bool isShared = !options.resources.empty();
    const fs::path from = fs::absolute(isShared ? options.resources : options.package + "/../data") / "Resource3D";
    const fs::path to = fs::path(options.data) / "Resource3D", half = to.string() + ".new";
    std::error_code error;
    if (fs::exists(to, error) || (!isShared && !fs::exists(from, error)))
        return;
    fs::remove_all(half, error); // a copy that broke off
    fs::create_directories(options.data, error);
    if (isShared) {
        LinkAll(from, half, error);
    } else {
        fs::copy(from, half, fs::copy_options::recursive, error);
        common::SyncDisk(half); // under its own name it counts as whole
    }
    if (!error)
        fs::rename(half, to, error);
    if (error)
        LogError("the resources of {} can't be put into {}: {}", from.string(), options.data, error.message());
}

bool StartScene(const Options& options)
{
    const std::string path = options.package + "/scenes/" + options.scene + ".json";
    const std::optional<std::string> text = common::ReadFile(path);
    if (!text) {
        LogError("there is no scene {}: {} can't be read", options.scene, path);
        return false;
    }
    std::string error;
    const std::string library = engine::SceneLibrary(*text, error);
    if (!error.empty()) {
        LogError("{}: {}", path, error);
        return false;
    }
    if (!library.empty()) {
        const bool isGiven = library == "halvric" && !options.library.empty();
        const std::string file = isGiven ? options.library : OwnFolder() + "/lib" + library + ".so";
        if (!dlopen(file.c_str(), RTLD_NOW | RTLD_GLOBAL)) {
            LogError("the scene's library can't be loaded: {}", dlerror());
            return false;
        }
    }
    if (error = engine::LoadScene(*text); !error.empty())
        LogError("{}: {}", path, error);
    return error.empty();
}

// Sleeps the rest of the frame's time. Counted frames run as fast as they can.
class Rhythm {
public:
    void Wait()
    {
        if (engine::Clock::Step())
            return;
        const auto span =
            std::chrono::duration_cast<Steady::duration>(std::chrono::duration<double>(1.0 / FramesPerSecond()));
        m_next = std::max(m_next + span, Steady::now() - span);
        std::this_thread::sleep_until(m_next);
    }

private:
    // What nobody sees needs no more than the game's own steps do.
    static int FramesPerSecond()
    {
        constexpr int kUnseen = 10;
        const int wanted = std::max(1, engine::Screen::targetFrameRate);
        return engine::Device::drawsNothing ? std::min(wanted, kUnseen) : wanted;
    }

    using Steady = std::chrono::steady_clock;
    Steady::time_point m_next = Steady::now();
};

// Of many clients beside each other each gives back, now and then, what it no longer needs: a third of its memory is
// left over from the start.
class Thrift {
public:
    void Step()
    {
        constexpr auto kSpan = std::chrono::seconds(20);
        if (const auto now = std::chrono::steady_clock::now(); engine::Device::drawsNothing && now >= m_next) {
            m_next = now + kSpan;
            malloc_trim(0);
        }
    }

private:
    std::chrono::steady_clock::time_point m_next;
};

int Run(const Options& options)
{
    if (options.keepLogLevel)
        engine::Log::KeepEverything();
    FillNewData(options);
    engine::Folders::Set(options.package, options.data);
    engine::Device::SetFact("platform", options.platform);
    engine::Device::SetFact("microphone", options.microphone);
    engine::Device::SetCommandLine(options.gameWords);
    engine::Device::drawsNothing = !options.pictures;
    mallopt(M_ARENA_MAX, 1); // threads that share their memory keep less of what each picture took while it was read
    mallopt(M_MMAP_THRESHOLD, 4 << 20); // larger ones go back as a whole: a night of cut lines leaves no holes
    engine::Screen::Report({options.width, options.height}, {options.width, options.height}, 96);
    engine::Clock::SetStep(options.step);
    if (!options.sharedTime.empty())
        if (const std::string error = engine::SharedTime::Join(options.sharedTime); !error.empty()) {
            LogError("{}", error);
            return 2;
        }
    if (options.hasSeed)
        engine::Random::Seed(options.seed);
    if (!options.host.empty() && !engine::Host::LoadAnswers(options.host))
        return 2;

    Script script;
    script.captureFolder = options.captures;
    if (!options.script.empty())
        if (const std::string error = script.Load(options.script); !error.empty()) {
            LogError("{}", error);
            return 2;
        }

    std::unique_ptr<engine::Surface> surface;
    if (options.pictures) {
        const glm::ivec2 size(options.width, options.height);
        surface = options.window ? engine::Surface::Window("halvric", size) : engine::Surface::Offscreen(size);
        if (!surface)
            return 2;
    }
    std::unique_ptr<WindowEvents> events;
    if (options.window)
        events = std::make_unique<WindowEvents>(surface->Handle());

    engine::World& world = engine::World::The();
    const engine::World::Hook look = world.OnFrameStep(engine::FrameStep::Present, [&] {
        script.Look();
        if (surface)
            surface->Present();
    });
    Rhythm rhythm;
    Thrift thrift;
    while (!options.after.empty() && !std::filesystem::exists(options.after) && !s_interrupted) {
        engine::Clock::BeginFrame(); // for those who count the frames with it
        rhythm.Wait();
    }
    const bool started = StartScene(options);
    while (started && !world.HasQuit()) {
        if (events)
            events->Pump();
        script.Step();
        if (script.HasFailed()) {
            world.RequestQuit(); // ends the game's threads before what they use
            break;
        }
        if (s_interrupted || (!options.script.empty() && script.IsOver())) {
            world.RequestQuit();
            if (!world.HasQuit()) {
                engine::LogWarning("the game refuses to quit; it ends all the same");
                break;
            }
        }
        // Off-screen only the pictures that the script takes are worth the drawing.
        engine::Surface::isLookedAt = options.window || options.script.empty() || script.Looks();
        if (surface && !options.window)
            surface->LeaveOutPixels(script.Looks() && !script.TakesPicture());
        world.Frame();
        thrift.Step();
        rhythm.Wait();
    }

    script.End();
    engine::WebRequest::AbortAll();
    engine::World::End();
    engine::Preferences::Save();
    return started && !script.HasFailed() ? 0 : 1;
}

} // namespace
} // namespace player

int main(int argc, char** argv)
{
    player::Options options;
    const std::string error = player::ReadOptions({argv + 1, argv + argc}, options);
    if (!error.empty()) {
        std::fprintf(stderr, "%s\n\n%s", error.c_str(), player::Usage);
        return 2;
    }
    if (options.help) {
        std::fputs(player::Usage, stdout);
        return 0;
    }
    if (options.onlyTries) {
        if (dlopen(options.library.c_str(), RTLD_NOW | RTLD_GLOBAL))
            return 0;
        std::fprintf(stderr, "%s\n", dlerror());
        return 1;
    }
    if (options.package.empty())
        options.package = player::OwnFolder() + "/../content/package";
    if (options.data.empty())
        options.data = player::OwnFolder() + "/../data";
    std::signal(SIGINT, [](int) { player::s_interrupted = 1; });
    std::signal(SIGTERM, [](int) { player::s_interrupted = 1; });
    return player::Run(options);
}
