/*
 * Turns single moments of play, such as a used ball, a collected mission, a visit to the tutorial
 * or a chat line, into analytics reports. A sender names the event to report() and hands it a
 * function that fills in the parameters; the video reward passes a ready list to postAnalytics()
 * instead. The chat senders first reduce a message to its words and kind, and send nothing if that
 * gives no result. The checkpoint functions send nothing themselves: they add fields to parameters
 * that a caller is gathering.
 */
#include "game/features/analytics/api/UsageAnalytics.h"

#include "engine/base/Exception.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/features/chat/api/ChatMessage.h"
#include "game/features/checkpoint/api/CheckpointChallenge.h"
#include "game/features/checkpoint/api/CheckpointChallengeServiceApi.h"
#include "game/features/checkpoint/api/CheckpointChallengeUserData.h"
#include "game/features/h2h/api/H2HMatchSession.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/online/Current.h"
#include "game/online/config/TimingManager.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/User.h"

namespace GameAnalyticsUtils {

void sendAnalyticsConsumeUseCountEvent(const std::string& gameMode, bool consumedViaShot,
                                       const AnalyticsParameters& own) {
    report(Name::CONSUME_BALL, [&](Parameters& data) {
        data.addDictionary(own);
        data.addDictionary({{Key::MODE, gameMode}, {Key::SOURCE, consumedViaShot ? "SHOT" : "MENU_SWAP"}});
        fillAnalyticsCommonData(data, Name::CONSUME_BALL);
    });
}

void sendAnalyticsCollectMissionEvent(const std::string& missionId) {
    report(Name::COLLECT_MISSION, [&](Parameters& data) {
        data.addIfMissing(Key::MISSION_ID, missionId);
        fillAnalyticsCommonData(data, std::nullopt);
    });
    // Stands outside the report above, so the mission event goes out whatever becomes of this
    // second one.
    sendUniqueTimeBasedAnalyticsEventIfNecessary(Name::COLLECT_MISSION_D1, defaultAdjustSendHour, 2);
}

void sendAnalyticsVideoReward(const std::string& location, bool videoWatched, const std::string& reason) {
    postAnalytics(Name::VIDEO_REWARD,
                  {{Key::LOCATION, location}, {Key::VIDEO_WATCHED, videoWatched}, {Key::REASON, reason}});
}

void sendAnalyticsForLoadTimes(const TimingResults& timings) {
    // Without results there is nothing to report, and back() below needs at least one entry.
    if (timings.results.empty()) return;
    report(Name::LOAD_TIMES, [&](Parameters& data) {
        // The last entry's time stands for the total, so the results must be in the order in which
        // the steps ended.
        data.addDictionary(
            {{"DEVICE", timings.device}, {"TOTAL_LOAD_TIME", std::to_string(timings.results.back().miliseconds)}});
        for (const SplitResult& step : timings.results) data.addIfMissing("STEP_" + step.what, step.split);
    });
}

// ---- the tutorial ----

void sendAnalyticsTutorialEvent(bool isEntering, const std::string& resultString) {
    // Only entering forgets the last match; leaving keeps the id as it is.
    if (isEntering) context().lastMatchId.clear();
    report(isEntering ? Name::TUTORIAL_ENTER : Name::TUTORIAL_LEAVE, [&](Parameters& data) {
        // The result text goes to the common data here, which is why the tutorial's own part gets
        // none in the next call.
        fillAnalyticsCommonData(data, resultString);
        fillAnalyticsTutorialCommonData(data, std::nullopt);
    });
}

void fillAnalyticsTutorialCommonData(Parameters& data, const std::optional<std::string>& resultString) {
    // The tutorial has one fixed word, which serves as its mode and as its match id.
    data.addDictionary({{Key::RESULT, resultString}, {Key::MODE, Mode::TUTORIAL}, {Key::MATCH_ID, Mode::TUTORIAL}});
}

// ---- chat ----

// Its words and their kind; of an emoji the name of its picture.
static std::optional<AnalyticsParameters> getChatInfo(const ChatMessage& message) {
    // Typed text is tried first. The cast gives null for another payload and also for a missing
    // one, and then the chat item decides.
    if (const auto* const typed = dynamic_cast<const ChatMessage::TextPayload*>(message.payload.get()))
        return AnalyticsParameters{{Key::MESSAGE, typed->text}, {Key::TYPE, Word::CHAT_TYPE_HUMAN_TEXT}};
    const InGameChatItem* const item = message.inGameChatItem();
    if (item && item->isPreCannedText())
        return AnalyticsParameters{{Key::MESSAGE, item->getPreCannedTextChatItem()->text},
                                   {Key::TYPE, Word::CHAT_TYPE_CANNED_TEXT}};
    if (!item || !item->isEmoji()) return std::nullopt;
    const std::string& url = item->getEmojiChatItem()->imageUrl;
    // For "img/chat/smile.png" this gives "smile.png", and the next line cuts it to "smile".
    // Without a slash rfind() gives npos, and adding 1 makes that 0, so the whole text is kept;
    // without a dot the name stays uncut.
    const std::string file = url.substr(url.rfind('/') + 1);
    return AnalyticsParameters{{Key::MESSAGE, file.substr(0, file.find('.'))}, {Key::TYPE, Word::CHAT_TYPE_EMOJI}};
}

void sendAnalyticsH2HChatMessage(const ChatMessage& message) {
    auto* const matches = ServiceLocator::safeGetService<H2HServiceApi>();
    const auto session = matches ? matches->getCurrentMatchSession() : nullptr;
    const auto info = getChatInfo(message);
    // Needs a running match with its config, a message of a known kind and a sender; if one of
    // them is missing, nothing is reported.
    if (!session || !session->h2hConfig || !info || !message.sender) return;
    // The session knows both players, so this one comparison settles the event's name, the sender
    // and the recipient.
    const bool isOwn = message.sender->id == session->localUserId;
    report(isOwn ? Name::SEND_CHAT : Name::RECEIVE_CHAT, [&](Parameters& data) {
        data.addDictionary({{Key::MODE, getH2HGameMode(session->h2hConfig->tourType)},
                            {Key::SENDER, isOwn ? session->localUserId : session->opponentUserId},
                            {Key::RECIPIENT, isOwn ? session->opponentUserId : session->localUserId}});
        data.addDictionary(*info);
    });
}

void sendAnalyticsBattleChatMessage(const ChatMessage& message) {
    const auto info = getChatInfo(message);
    if (!info || !currentUser()) return;
    // Unlike in a head-to-head match, a message without a sender counts as the user's own and is
    // reported as sent. A sender with an empty id is reported under the word for unknown.
    const std::string& sender = message.sender ? message.sender->id : currentUser()->id;
    report(sender == currentUser()->id ? Name::SEND_CHAT : Name::RECEIVE_CHAT, [&](Parameters& data) {
        data.addDictionary({{Key::MODE, Mode::BATTLE}, {Key::SENDER, sender.empty() ? Word::UNKNOWN : sender}});
        data.addDictionary(*info);
    });
}

// ---- checkpoint challenges ----

void fillCheckpointChallengeFields(const std::string& checkpointChallengeId, Parameters& data) {
    // The flag is added for an empty id too, as false, and then nothing else follows. With an id
    // the flag and the event are there even if the service or the user's progress can't be found.
    data.addIfMissing(Key::CHECKPOINT_CHALLENGE, !checkpointChallengeId.empty());
    if (checkpointChallengeId.empty()) return;
    data.addIfMissing(Key::EVENT, checkpointChallengeId);
    auto* const challenges = ServiceLocator::safeGetService<CheckpointChallengeServiceApi>();
    // A missing service is treated like a challenge the user has no progress in. The other
    // overload is called only with a real challenge, as it would take null to mean that there is
    // none.
    if (const auto own = challenges ? challenges->getUserCheckpointChallenge(checkpointChallengeId) : std::nullopt)
        fillCheckpointChallengeFields(&*own, data);
}

void fillCheckpointChallengeFields(const UserCheckpointChallenge* challenge, Parameters& data) {
    data.addIfMissing(Key::CHECKPOINT_CHALLENGE, challenge != nullptr);
    if (!challenge) return;
    data.addDictionary({{Key::EVENT, challenge->checkpointChallengeId},
                        {Key::COHORT, challenge->checkpointChallengeCohortId},
                        {Key::TOTAL_RESETS, challenge->totalResets}});
    // A challenge may have no current stage; the field is then left out.
    if (const CheckpointStage* const stage = challenge->checkpointStage())
        data.addIfMissing(Key::STAGE, stage->checkpointStageId);
}

}  // namespace GameAnalyticsUtils
