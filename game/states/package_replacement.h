// Some old packages of the application can't go on with today's game. They fetch the new one, offer it to the phone's
// installer and let the player in meanwhile. Main thread only.
#pragma once

#include <functional>
#include <string>
#include <string_view>

class PackageReplacement {
public:
    // `enter` is called once: at once when nothing is due, else when the new package is there or can't be had.
    static void ReInstallApp(std::function<void()> enter);

    // Of these groups ("m_ReplacedPackages" of the server list, with ";" between them) every version up to the last old
    // one is replaced. A version that is no number counts as old.
    static bool IsDue(std::string_view groupName, std::string_view versionName);
    // Below "m_PackageUrl" of the server list; empty without it. Promoters have packages of their own.
    static std::string GetAppUrl(std::string_view groupName);
};
