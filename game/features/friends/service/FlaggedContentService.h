// Sends the player's reports to the server.
#pragma once
#include "game/features/friends/api/FlaggedContentServiceApi.h"
#include "game/online/FeatureService.h"

class FlaggedContentService : public FeatureService, public FlaggedContentServiceApi {
public:
    Promise<AddFlaggedContentResult> reportUserContent(const std::string& flaggedUserId,
                                                       const std::vector<ReportedArea>& selectedReportAreas,
                                                       const std::string& infoMessage,
                                                       const std::optional<std::string>& context) override {
        // The braces fill the fields by position, so their order must follow FlaggedContentParams.
        // The promise of the command goes back to the caller unchanged, so he has to handle both
        // its result and its failure.
        const FlaggedContentParams report{flaggedUserId, selectedReportAreas, infoMessage, context};
        return runCommand(AddFlaggedContentCommand(AddFlaggedContentParams{report}));
    }
};
