// The content tool's commands. Each source file adds its own:
//     static const Command s_make{"make", "OUT", "makes the sample content", Make};
#pragma once

#include <map>
#include <string>
#include <vector>

namespace sample {

using Words = std::vector<std::string>;

// Throws std::exception with a text for people when it can't do its work.
struct Command {
    Command(const char* name, const char* arguments, const char* purpose, void (*run)(const Words& arguments));

    const char* name;
    const char* arguments;
    const char* purpose;
    void (*run)(const Words& arguments);
};

// One step of `make`; they run in the order of their numbers. `out` is the folder that the content goes to:
//     out/package     what comes with the application
//     out/data        what stands on the device before the game starts
//     out/server      what the content server offers for download
struct ContentStep {
    static constexpr int kClosing = 950; // from here on steps work on the files that the others made

    // `madeOf` names the only folder of the sources that the step reads, when it writes nothing but files of its own:
    // after a change there only this step and the closing ones need to run.
    ContentStep(int order, const char* what, void (*run)(const std::string& sources, const std::string& out),
                const char* madeOf = "");

    int order;
    const char* what;
    void (*run)(const std::string& sources, const std::string& out);
    const char* madeOf;
};

// Armours the folder's scripts and layouts and packs them as the game finds them, beside those that are `made`.
void PackScripts(const std::string& folder, const std::string& pack,
                 const std::map<std::string, std::string>& made = {});

} // namespace sample
