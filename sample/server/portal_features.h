// Requests whose answers depend on what people did before. A feature is a source with rows: a path and the function
// that answers it. Whatever it remembers lies in the store, by the user's name.
#pragma once

#include "sample/server/world_store.h"

#include <algorithm>
#include <span>

namespace sample {

struct PortalCall {
    const nlohmann::json& arguments;
    const std::string& user;    // "": nobody is logged in
    const nlohmann::json& rows; // what answers.json has for it
    WorldStore& store;
};

struct PortalRow {
    const char* path;
    nlohmann::json (*answer)(const PortalCall& call);
};

std::span<const PortalRow> GameRows();   // played and followed
std::span<const PortalRow> DeviceRows(); // in the cloud
std::span<const PortalRow> CommentRows();

} // namespace sample
