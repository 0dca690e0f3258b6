// The voice server: keeps what people said and gives it to whoever knows its key. With a token of the speech service it
// also says what was heard.
#pragma once

#include "sample/server/web_server.h"

#include <cstdint>
#include <string>

namespace sample {

// Below that path, "/voice/".
void ServeVoice(WebServer& server, const std::string& path);

// Good for an hour.
std::string SpeechToken(uint64_t role);

} // namespace sample
