// The one head-to-head match that the player is joining or playing, and the tours that are open to him. What happens in
// the match is told by the events of H2HEvents.h.
#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/async/Promise.h"
#include "engine/data/Instant.h"
#include "game/online/models/ModelEnums.h"

struct CurrencyPrice;
struct EndState;
struct FastBreakShotInfo;
struct H2HConfigItem;
struct H2HMatchSession;
struct H2HPlayerStateUpdate;
struct H2HUserShotTakenAction;
struct InGameChatData;
struct InGameChatItem;
struct LeaderboardTrackingInfo;
struct MatchInfo;
struct User;
struct UserShotReadyAction;

class RuzuDuzuPlayer;

class H2HServiceApi {
public:
    using Tour = std::shared_ptr<H2HConfigItem>;
    using MatchPromise = Promise<std::shared_ptr<MatchInfo>>;

    // The ids of the chat's lines that ask for a rematch and turn one down.
    static constexpr const char* requestedRematchChatId = "private-chat-text-1";
    static constexpr const char* rejectedRematchChatId = "private-chat-text-2";

    virtual ~H2HServiceApi() = default;

    // ---- getting into a match: refused while one is unfinished, and the server may take as long as it likes ----

    virtual MatchPromise joinMatch(Tour tour, CurrencyType currencyType,
                                   std::optional<std::string> checkpointChallengeId = {}) = 0;
    virtual MatchPromise rematch(Tour tour, const std::string& matchId, CurrencyType currencyType) = 0;
    virtual MatchPromise joinMatchByUserLobbyId(Tour tour, const std::string& userLobbyId,
                                                CurrencyType currencyType) = 0;
    // The match that he was in before the game was started.
    virtual MatchPromise resumeMatch() = 0;
    // Resolves with the id of a lobby to join. `status` is the friend's presence as the caller saw it.
    virtual Promise<std::string> initiateFriendMatch(Tour tour, const std::string& friendId, CurrencyPrice entryCost,
                                                     const std::string& status) = 0;
    // Asks the server to give up the join that waits. Its answer may be a match all the same.
    virtual void cancelMatch() = 0;
    virtual void rejectRematch(const std::string& matchId) = 0;

    // A copy, perhaps of a match that is over; null before the first.
    virtual std::shared_ptr<H2HMatchSession> getCurrentMatchSession() = 0;
    // Lets go of that match if it is the current one and over.
    virtual void clearMatchData(const std::shared_ptr<H2HMatchSession>& matchSession) = 0;
    // While he is cut off in a match: from then on it does without him. None if the server hasn't told.
    virtual std::optional<Instant> mustReturnBy() = 0;
    // The turns so far in a short form, for reports.
    virtual std::optional<std::string> getShotEventLog() = 0;

    // ---- playing: each promise tells whether the server took the action, and is rejected without a match ----

    virtual Promise<bool> sendStageReadyAction(const RuzuDuzuPlayer& player, int stageIndex) = 0;
    virtual Promise<bool> sendShotReadyAction(std::shared_ptr<UserShotReadyAction> action) = 0;
    virtual Promise<bool> sendStartAimAction(const RuzuDuzuPlayer& player, int stageIndex) = 0;
    virtual Promise<bool> sendCallShotAction(const RuzuDuzuPlayer& player, int stageIndex, int pocketIndex) = 0;
    virtual Promise<bool> sendCueBallPlacedAction(const RuzuDuzuPlayer& player, int stageIndex,
                                                  const EndState& endState) = 0;
    // Gives the action the match's id, and in fast break the shot's record.
    virtual void fillShotTakenAction(H2HUserShotTakenAction& action, const FastBreakShotInfo* fastBreakShotInfo) = 0;
    // Resolves with the action, or null when the server didn't take it.
    virtual Promise<std::shared_ptr<H2HUserShotTakenAction>> sendShotTakenAction(
        std::shared_ptr<H2HUserShotTakenAction> action, const RuzuDuzuPlayer& player) = 0;
    virtual Promise<bool> sendForfeitMatchAction() = 0;
    virtual void sendUserStateUpdate(const RuzuDuzuPlayer& player, const H2HPlayerStateUpdate& stateUpdate) = 0;
    // These two send nothing unless the developer's tools are on.
    virtual Promise<bool> sendDebugSetStateAction(const RuzuDuzuPlayer& player, int stageIndex,
                                                  const EndState& endState) = 0;
    virtual void forceGameOver(bool localWinner) = 0;

    // ---- the match's chat, which is joined when the match starts and stays open on its results ----

    virtual const InGameChatData& getInGameChatData() = 0;
    virtual void clearInGameChatCache() = 0;
    // Only an item of that very data is sent.
    virtual void sendInGameChatMessage(const std::shared_ptr<InGameChatItem>& chatItem) = 0;
    virtual void leaveChat(const std::shared_ptr<H2HMatchSession>& matchSession) = 0;
    // Where nobody is asked for a rematch, these two only show the request and the refusal.
    virtual void fakeUserRematch() = 0;
    virtual void rejectBotRematch() = 0;

    // ---- tours ----

    virtual bool isTourEntryLocked(const User& user, const H2HConfigItem& tour) = 0;
    // How many tours of that kind are open; without a kind, of the one with more of them, and at least 1.
    virtual int getHighestUserTourUnlock(std::optional<TourType> tourType = {}) = 0;
    // The remote configuration says that a lost match costs no trophies just now.
    virtual bool isZeroTrophiesLostInEffect() = 0;
    // How many times its purse a match pays that begins now, by the remote configuration. Friends play for the plain
    // one.
    virtual int coinRewardMultiplier() = 0;
    // What his matches have brought since the last reset.
    virtual const LeaderboardTrackingInfo& getLeaderboardTrackingInfo() = 0;
    virtual void resetLeaderboardTrackingInfo() = 0;
};
