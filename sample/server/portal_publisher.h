// The sample world's publisher of the portal app. Its key is made of a text that everybody can read here: what it signs
// proves nothing outside of this world, and no secret has to be kept.
#pragma once

#include <string>
#include <string_view>

namespace sample {

// The package with its signature, as hosts install it that know the publisher (host.json names the key's public half).
std::string SignedPackage(std::string_view content);

} // namespace sample
