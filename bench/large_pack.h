// A pack of 500 MB, and what it costs to unpack one.
#pragma once

#include "common/archive.h"
#include "common/file.h"

#include <fstream>
#include <string>

#include <sys/wait.h>
#include <unistd.h>

// Made by a process of its own, whose memory isn't counted.
inline void MakeLargePack(const std::string& file)
{
    const pid_t maker = fork();
    if (maker != 0) {
        waitpid(maker, nullptr, 0);
        return;
    }
    common::ZipWriter zip(0);
    std::string bytes(50'000'000, 0);
    for (int i = 0; i < 10; ++i) {
        for (size_t at = 0; at < bytes.size(); ++at)
            bytes[at] = char(at * 31 + size_t(i));
        zip.Add("maps/" + std::to_string(i), bytes);
    }
    common::ReplaceFile(file, zip.Finish());
    _exit(0);
}

inline double ResidentMegabytes()
{
    std::ifstream status("/proc/self/status");
    for (std::string line; std::getline(status, line);)
        if (line.starts_with("VmRSS:"))
            return std::stod(line.substr(6)) / 1024;
    return 0;
}
