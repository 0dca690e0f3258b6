// The page whose code a messenger scans to log in here.
#pragma once

#include <functional>

// `logIn` is called when the session has account and token. Nothing happens without such a page.
void OpenWeChatPage(std::function<void()> logIn);
