#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace player {

struct Options {
    std::string scene = "start";
    std::string package; // read-only files of the application
    std::string data;    // what the game writes
    std::string host;    // answers of the phone's side
    std::string script;
    std::string captures = "."; // where the script's pictures go
    std::string after;          // the file whose coming it waits for
    std::string platform = "Android";
    std::string microphone; // a WAV in place of one
    int width = 1280;
    int height = 720;
    bool help = false;
    bool window = true;
    bool pictures = true;
    bool keepLogLevel = false; // --log all
    uint32_t step = 0;         // milliseconds a frame counts
    std::string sharedTime;    // where a server counts them too
    bool hasSeed = false;
    uint32_t seed = 0;
    std::string resources;              // new data folders start with links to the files in it
    std::string library;                // the game's own, in place of the one beside this program
    bool onlyTries = false;             // loads the library and ends
    std::vector<std::string> gameWords; // handed to the game
};

// Answers an error text, empty when all words are understood.
std::string ReadOptions(const std::vector<std::string>& words, Options& options);

extern const char* const Usage;

} // namespace player
