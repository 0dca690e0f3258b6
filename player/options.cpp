#include "player/options.h"

#include "common/text.h"

#include <fmt/format.h>

#include <cstdio>
#include <tuple>

namespace player {

const char* const Usage = R"(player: runs the game client on this machine

  --scene NAME       scene to start with (start)
  --package DIR      the application's read-only files
  --data DIR         where the game keeps its own files
  --resources DIR    what a new data folder starts with: links to these files, so many can share them
  --library FILE     the game's library, in place of the one beside this program
  --try              only tells whether that library can be loaded
  --host FILE        answers of the phone's side, a JSON object
  --script FILE      plays the lines of the file, then ends
  --captures DIR     where the script's pictures go (.)
  --after FILE       begins when that file is there: another player's picture, say
  --size 1280x720    size of the screen
  --no-window        draws off-screen
  --no-images        draws nothing
  --microphone FILE  a WAV that speaks in place of a microphone
  --platform NAME    folder name of the content (Android)
  --log all          keeps every line of the log
  --road NAME        what comes before the game: launcher, viewer or offline in place of the phone's
  --step MS          each frame counts so many milliseconds
  --time HOST:PORT   the sample server there counts them too, so that nobody sleeps
  --seed N           fixes the random source
  -- WORDS           the rest is the game's command line; row=Item:101 prints a row of a table
)";

std::string ReadOptions(const std::vector<std::string>& words, Options& options)
{
    struct TextOption {
        const char* name;
        std::string* value;
    };
    std::string size, log, step, seed, road;
    const TextOption texts[] = {
        {"--scene", &options.scene},
        {"--package", &options.package},
        {"--data", &options.data},
        {"--resources", &options.resources},
        {"--library", &options.library},
        {"--host", &options.host},
        {"--script", &options.script},
        {"--captures", &options.captures},
        {"--after", &options.after},
        {"--microphone", &options.microphone},
        {"--platform", &options.platform},
        {"--size", &size},
        {"--log", &log},
        {"--step", &step},
        {"--road", &road},
        {"--time", &options.sharedTime},
        {"--seed", &seed},
    };
    for (size_t i = 0; i < words.size(); ++i) {
        if (words[i] == "--help") {
            options.help = true;
            return {};
        }
        if (words[i] == "--no-window") {
            options.window = false;
            continue;
        }
        if (words[i] == "--try") {
            options.onlyTries = true;
            continue;
        }
        if (words[i] == "--no-images") {
            options.window = options.pictures = false;
            continue;
        }
        if (words[i] == "--") {
            while (++i < words.size())
                options.gameWords.push_back(words[i]);
            break;
        }
        std::string* value = nullptr;
        for (const TextOption& text : texts)
            if (words[i] == text.name)
                value = text.value;
        if (!value)
            return fmt::format("{} is no option", words[i]);
        if (i + 1 == words.size())
            return fmt::format("{} needs a value", words[i]);
        *value = words[++i];
    }
    if (!size.empty() && (std::sscanf(size.c_str(), "%dx%d", &options.width, &options.height) != 2 ||
                          options.width < 1 || options.height < 1 || options.width > 8192 || options.height > 8192))
        return fmt::format("--size {}: say it like 1280x720", size);
    if (!road.empty() && road != "launcher" && road != "viewer" && road != "offline")
        return fmt::format("--road {}: it is launcher, viewer or offline", road);
    if (!road.empty())
        options.gameWords.push_back("road=" + road);
    if (!log.empty() && log != "all")
        return fmt::format("--log {}: only \"all\" is known", log);
    options.keepLogLevel = log == "all";
    for (const auto& [name, text, number] :
         {std::tuple("--step", &step, &options.step), std::tuple("--seed", &seed, &options.seed)}) {
        const std::optional<uint32_t> read = common::WholeNumber<uint32_t>(text->empty() ? "0" : *text);
        if (!read)
            return fmt::format("{} {}: it takes a whole number", name, *text);
        *number = *read;
    }
    if (!options.sharedTime.empty() && !options.step)
        return "--time needs --step";
    options.hasSeed = !seed.empty();
    return {};
}

} // namespace player
