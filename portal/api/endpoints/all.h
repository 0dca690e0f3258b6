// Every endpoint, for tools and tests that go through all rows. The build makes the list from the headers beside this
// one, so no row can be missing.
#pragma once

#include "portal/api/endpoint.h"

namespace portal {

const std::vector<AnyEndpoint>& allEndpoints();

} // namespace portal
