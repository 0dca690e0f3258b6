// Every endpoint, for tools and tests that go through all rows.
#pragma once

#include "portal/api/endpoints/account.h"
#include "portal/api/endpoints/app_config.h"
#include "portal/api/endpoints/cloud.h"
#include "portal/api/endpoints/games.h"
#include "portal/api/endpoints/hall.h"
#include "portal/api/endpoints/messages.h"
#include "portal/api/endpoints/points.h"
#include "portal/api/endpoints/reports.h"
#include "portal/api/endpoints/servers.h"
#include "portal/api/endpoints/social.h"
