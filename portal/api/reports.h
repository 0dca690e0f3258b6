// What the operators see: failed calls and what users do. Reports never fail their caller.
#pragma once

#include "portal/api/model.h"
#include "portal/app/core/task.h"

#include <exception>

namespace portal {

enum class ApiReportKind;

constexpr int cloudFailure = 52; // the sub-type of failed cloud calls

// An event's particulars, as far as it has them.
struct ReportDetails {
    Num serverId = 0;
    Text serverName;
    Num gameAgentId = 0;
    Num gameGroupId = 0;
    Num advertId = 0;
    Text represent;
    Text searchTerm;
    Text searchLabel;
    std::optional<Text> sourceId;
};

namespace ReportService {

struct GameIds {
    Num serverId = 0, agentId = 0, groupId = 0;
};
Task<> reportError(int type, int subType, QString content, QString pageName, GameIds game);
Task<> reportError(int type, int subType, QString content, QString pageName);

// A user's step: a page visit, a start.
Task<> sendReport(int type, int subType, QString pageName, ReportDetails details);
Task<> sendReport(int type, int subType, QString pageName);
// What the search page was asked for: a typed word, or one that it offered.
Task<> reportSearchTerm(QString term);
Task<> reportSearchLabel(QString label);

} // namespace ReportService

// A failed call. Started without waiting.
void reportApiError(const std::exception_ptr& error, int subType);

// Changes once a minute.
QString reportSignature();

} // namespace portal
