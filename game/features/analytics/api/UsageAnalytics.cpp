#include "game/features/analytics/api/UsageAnalytics.h"

#include "engine/base/Exception.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/chat/api/ChatMessage.h"
#include "game/features/checkpoint/api/CheckpointChallenge.h"
#include "game/features/checkpoint/api/CheckpointChallengeServiceApi.h"
#include "game/features/checkpoint/api/CheckpointChallengeUserData.h"
#include "game/features/h2h/api/H2HMatchSession.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/online/config/TimingManager.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/User.h"
#include "game/online/Current.h"

namespace GameAnalyticsUtils {

void sendAnalyticsConsumeUseCountEvent(const std::string& gameMode, bool consumedViaShot,
                                       const AnalyticsParameters& own) {
    report("consume-ball", [&](Parameters& data) {
        data.addDictionary(own);
        data.addDictionary({{"MODE", gameMode}, {"SOURCE", consumedViaShot ? "SHOT" : "MENU_SWAP"}});
        fillAnalyticsCommonData(data, "consume-ball");
    });
}

void sendAnalyticsCollectMissionEvent(const std::string& missionId) {
    report("collect-mission", [&](Parameters& data) {
        data.addIfMissing("MISSION_ID", missionId);
        fillAnalyticsCommonData(data, std::nullopt);
    });
    sendUniqueTimeBasedAnalyticsEventIfNecessary("collect-mission-d1", defaultAdjustSendHour, 2);
}

void sendAnalyticsVideoReward(const std::string& location, bool videoWatched, const std::string& reason) {
    postAnalytics("video-reward", {{"LOCATION", location}, {"VIDEO_WATCHED", videoWatched}, {"REASON", reason}});
}

void sendAnalyticsForLoadTimes(const TimingResults& timings) {
    if (timings.results.empty()) return;
    report("load-times", [&](Parameters& data) {
        data.addDictionary(
            {{"DEVICE", timings.device}, {"TOTAL_LOAD_TIME", std::to_string(timings.results.back().miliseconds)}});
        for (const SplitResult& step : timings.results) data.addIfMissing("STEP_" + step.what, step.split);
    });
}

// ---- the tutorial ----

void sendAnalyticsTutorialEvent(bool isEntering, const std::string& resultString) {
    if (isEntering) context().lastMatchId.clear();
    report(isEntering ? "tutorial-enter" : "tutorial-leave", [&](Parameters& data) {
        fillAnalyticsCommonData(data, resultString);
        fillAnalyticsTutorialCommonData(data, std::nullopt);
    });
}

void fillAnalyticsTutorialCommonData(Parameters& data, const std::optional<std::string>& resultString) {
    data.addDictionary({{"RESULT", resultString}, {"MODE", "tutorial"}, {"MATCH_ID", "tutorial"}});
}

// ---- chat ----

// Its words and their kind; of an emoji the name of its picture.
static std::optional<AnalyticsParameters> getChatInfo(const ChatMessage& message) {
    if (const auto* const typed = dynamic_cast<const ChatMessage::TextPayload*>(message.payload.get()))
        return AnalyticsParameters{{"MESSAGE", typed->text}, {"TYPE", "human-text"}};
    const InGameChatItem* const item = message.inGameChatItem();
    if (item && item->isPreCannedText())
        return AnalyticsParameters{{"MESSAGE", item->getPreCannedTextChatItem()->text}, {"TYPE", "pre-canned"}};
    if (!item || !item->isEmoji()) return std::nullopt;
    const std::string& url = item->getEmojiChatItem()->imageUrl;
    const std::string file = url.substr(url.rfind('/') + 1);
    return AnalyticsParameters{{"MESSAGE", file.substr(0, file.find('.'))}, {"TYPE", "emoji"}};
}

void sendAnalyticsH2HChatMessage(const ChatMessage& message) {
    auto* const matches = ServiceLocator::safeGetService<H2HServiceApi>();
    const auto session = matches ? matches->getCurrentMatchSession() : nullptr;
    const auto info = getChatInfo(message);
    if (!session || !session->h2hConfig || !info || !message.sender) return;
    const bool isOwn = message.sender->id == session->localUserId;
    report(isOwn ? "send-chat" : "receive-chat", [&](Parameters& data) {
        data.addDictionary({{"MODE", getH2HGameMode(session->h2hConfig->tourType)},
                            {"SENDER", isOwn ? session->localUserId : session->opponentUserId},
                            {"RECIPIENT", isOwn ? session->opponentUserId : session->localUserId}});
        data.addDictionary(*info);
    });
}

void sendAnalyticsBattleChatMessage(const ChatMessage& message) {
    const auto info = getChatInfo(message);
    if (!info || !currentUser()) return;
    const std::string& sender = message.sender ? message.sender->id : currentUser()->id;
    report(sender == currentUser()->id ? "send-chat" : "receive-chat", [&](Parameters& data) {
        data.addDictionary({{"MODE", "battle"}, {"SENDER", sender.empty() ? "unknown" : sender}});
        data.addDictionary(*info);
    });
}

// ---- checkpoint challenges ----

void fillCheckpointChallengeFields(const std::string& checkpointChallengeId, Parameters& data) {
    data.addIfMissing("SIDE_EVENT", !checkpointChallengeId.empty());
    if (checkpointChallengeId.empty()) return;
    data.addIfMissing("EVENT", checkpointChallengeId);
    auto* const challenges = ServiceLocator::safeGetService<CheckpointChallengeServiceApi>();
    if (const auto own = challenges ? challenges->getUserCheckpointChallenge(checkpointChallengeId) : std::nullopt)
        fillCheckpointChallengeFields(&*own, data);
}

void fillCheckpointChallengeFields(const UserCheckpointChallenge* challenge, Parameters& data) {
    data.addIfMissing("SIDE_EVENT", challenge != nullptr);
    if (!challenge) return;
    data.addDictionary({{"EVENT", challenge->checkpointChallengeId},
                        {"COHORT", challenge->checkpointChallengeCohortId},
                        {"TOTAL_RESETS", challenge->totalResets}});
    if (const CheckpointStage* const stage = challenge->checkpointStage())
        data.addIfMissing("STAGE", stage->checkpointStageId);
}

}  // namespace GameAnalyticsUtils
