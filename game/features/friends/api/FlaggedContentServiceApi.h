// Reporting another player's name, picture, club or chat.
#pragma once
#include "engine/async/Promise.h"
#include "game/features/friends/api/AddFlaggedContentCommand.h"

class FlaggedContentServiceApi {
public:
    virtual ~FlaggedContentServiceApi() = default;

    // The context of a report about chat is the message, as JSON.
    virtual Promise<AddFlaggedContentResult> reportUserContent(const std::string& flaggedUserId,
                                                               const std::vector<ReportedArea>& selectedReportAreas,
                                                               const std::string& infoMessage,
                                                               const std::optional<std::string>& context) = 0;
};
