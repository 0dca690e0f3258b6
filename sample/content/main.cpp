// Makes the sample content from the sources beside this file, and single files of every form that the game reads.
#include "sample/content/commands.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <set>
#include <stdexcept>

namespace sample {
namespace {

// A static inside a function exists from the first call on, so commands that register themselves
// while the program's statics are built find the list ready, whatever the order of the source
// files.
std::vector<const Command*>& Commands()
{
    static std::vector<const Command*> commands;
    return commands;
}

std::vector<const ContentStep*>& Steps()
{
    static std::vector<const ContentStep*> steps;
    return steps;
}

// The first two words are the sources and the folder to fill; the rest, if given, name changed
// source folders.
void Make(const Words& words)
{
    if (words.size() < 2)
        throw std::runtime_error("make needs the folder of the sources and the one to fill");
    const std::set<std::string> changed(words.begin() + 2, words.end());
    const auto isPlain = [](const ContentStep* step) { return *step->madeOf; };
    std::vector<const ContentStep*> steps = Steps();
    // Steps register in no dependable order across source files, so the order number decides.
    // Equal numbers keep the order in which they registered.
    std::ranges::stable_sort(steps, {}, &ContentStep::order);
    // The pictures, sounds and models of the other steps meet in the bundles, so these are made all or not at all.
    const bool isWhole =
        changed.empty() || !std::ranges::all_of(changed, [&](const std::string& folder) {
            return std::ranges::any_of(steps, [&](const ContentStep* step) { return step->madeOf == folder; });
        });
    for (const ContentStep* step : steps) {
        // In a partial run a step with a folder runs if that folder was named, and one without
        // runs from kClosing on. With "tasks" alone, the quests are packed and the maps are left
        // alone only if no named folder forces the whole run.
        if (!isWhole && (isPlain(step) ? !changed.contains(step->madeOf) : step->order < ContentStep::kClosing))
            continue;
        fmt::print("  {}\n", step->what);
        step->run(words[0], words[1]);
    }
}
const Command s_make{"make", "SOURCES OUT [FOLDER...]",
                     "makes the sample content; with FOLDERs only what changes with those of the sources", Make};

void CopyPlainFiles(const std::string& sources, const std::string& out)
{
    constexpr std::pair<const char*, const char*> kFolders[] = {
        {"scenes", "package/scenes"}, {"shaders", "package/shaders"}, {"settings", "package"}};
    for (const auto& [from, to] : kFolders) {
        const std::filesystem::path source = std::filesystem::path(sources) / from;
        if (!std::filesystem::exists(source))
            continue;
        std::filesystem::create_directories(std::filesystem::path(out) / to);
        // Existing files are overwritten, but a file that has gone from the sources stays in the
        // output. The settings land directly in package, beside the two other folders.
        std::filesystem::copy(source, std::filesystem::path(out) / to,
                              std::filesystem::copy_options::recursive |
                                  std::filesystem::copy_options::overwrite_existing);
    }
}
const ContentStep s_copy{10, "scenes and settings", CopyPlainFiles};

} // namespace

Command::Command(const char* name, const char* arguments, const char* purpose, void (*run)(const Words&))
    : name(name), arguments(arguments), purpose(purpose), run(run)
{
    // The list keeps the address, so a command has to live as long as the program, as a static
    // does.
    Commands().push_back(this);
}

ContentStep::ContentStep(int order, const char* what, void (*run)(const std::string&, const std::string&),
                         const char* madeOf)
    : order(order), what(what), run(run), madeOf(madeOf)
{
    Steps().push_back(this);
}

} // namespace sample

int main(int argc, char** argv)
{
    const sample::Words words(argv + 1, argv + argc);
    for (const sample::Command* command : sample::Commands())
        if (!words.empty() && words[0] == command->name) {
            try {
                // The command gets the words after its own name. The exit code is 0 after success,
                // 1 after an exception and 2 when no command matched.
                command->run({words.begin() + 1, words.end()});
                return 0;
            } catch (const std::exception& error) {
                fmt::print(stderr, "{}: {}\n", command->name, error.what());
                return 1;
            }
        }
    for (const sample::Command* command : sample::Commands())
        fmt::print(stderr, "  {} {}\n      {}\n", command->name, command->arguments, command->purpose);
    return 2;
}
