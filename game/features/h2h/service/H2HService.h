// Turns the answer to a join into a session, fills it with the match's events, and tells screens and drivers of them.
#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "game/features/chat/api/ChatServiceApi.h"
#include "game/features/h2h/api/EndState.h"
#include "game/features/h2h/api/H2HActions.h"
#include "game/features/h2h/api/H2HEvents.h"
#include "game/features/h2h/api/H2HMatchEvents.h"
#include "game/features/h2h/api/H2HMatchSession.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/features/h2h/api/PlayerControls.h"
#include "game/features/h2h/service/H2HTopic.h"
#include "game/features/h2h/service/ZeroTrophiesLost.h"
#include "game/features/leagues/api/LeaderboardTrackingInfo.h"
#include "game/features/match/api/MatchEvent.h"
#include "game/features/match/api/MatchInfo.h"
#include "game/features/match/api/UserMatchAction.h"
#include "game/online/FeatureService.h"
#include "game/online/models/CurrencyPrice.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/User.h"
#include "game/table/rules/fastbreak/FastBreakShotInfo.h"

struct H2HMatchCompleteEvent;
struct H2HMatchRewardGrant;
struct JoinH2HMatchRequest;
struct MatchPlayerStateUpdate;
struct UserMatchAction;

class H2HTopic;

// Callers reach it through H2HServiceApi, while the session, the event list and the caches below
// are its own state. The chat code takes its channel from session, but sends and answers for the
// opponent by way of sessionCopy, so both handles must stand for the same match while one is
// played.
class H2HService : public FeatureService, public H2HServiceApi {
public:
    // Without the developer's tools no table or outcome is forced on a match, by this side or the other.
    explicit H2HService(bool hasDeveloperTools = false);
    void destroy() override;

    MatchPromise joinMatch(Tour tour, CurrencyType currencyType,
                           std::optional<std::string> checkpointChallengeId) override;
    MatchPromise rematch(Tour tour, const std::string& matchId, CurrencyType currencyType) override;
    MatchPromise joinMatchByUserLobbyId(Tour tour, const std::string& userLobbyId, CurrencyType currencyType) override;
    MatchPromise resumeMatch() override;
    Promise<std::string> initiateFriendMatch(Tour tour, const std::string& friendId, CurrencyPrice entryCost,
                                             const std::string& status) override;
    // At the topic a cancel only sends a request and leaves the join waiting. The promise of that
    // join is settled later, by the server's answer or by abandonJoin().
    void cancelMatch() override;
    void rejectRematch(const std::string& matchId) override;

    // Null while there is no session to give, so callers have to test it. A caller shares
    // ownership, and what it holds stays alive when the service lets go.
    std::shared_ptr<H2HMatchSession> getCurrentMatchSession() override { return sessionCopy; }
    void clearMatchData(const std::shared_ptr<H2HMatchSession>& matchSession) override;
    std::optional<Instant> mustReturnBy() override;
    std::optional<std::string> getShotEventLog() override;

    Promise<bool> sendStageReadyAction(const RuzuDuzuPlayer& player, int stageIndex) override;
    Promise<bool> sendShotReadyAction(std::shared_ptr<UserShotReadyAction> action) override;
    Promise<bool> sendStartAimAction(const RuzuDuzuPlayer& player, int stageIndex) override;
    Promise<bool> sendCallShotAction(const RuzuDuzuPlayer& player, int stageIndex, int pocketIndex) override;
    Promise<bool> sendCueBallPlacedAction(const RuzuDuzuPlayer& player, int stageIndex,
                                          const EndState& endState) override;
    void fillShotTakenAction(H2HUserShotTakenAction& action, const FastBreakShotInfo* fastBreakShotInfo) override;
    Promise<std::shared_ptr<H2HUserShotTakenAction>> sendShotTakenAction(std::shared_ptr<H2HUserShotTakenAction> action,
                                                                         const RuzuDuzuPlayer& player) override;
    Promise<bool> sendForfeitMatchAction() override;
    void sendUserStateUpdate(const RuzuDuzuPlayer& player, const H2HPlayerStateUpdate& stateUpdate) override;
    Promise<bool> sendDebugSetStateAction(const RuzuDuzuPlayer& player, int stageIndex,
                                          const EndState& endState) override;
    void forceGameOver(bool localWinner) override;

    // Asks the chat service on the first call and answers from the cache afterwards. The reference
    // leads into that cache and holds until clearInGameChatCache(), so copy whatever must live
    // longer.
    const InGameChatData& getInGameChatData() override;
    // After this, sendInGameChatMessage() sends nothing until getInGameChatData() has filled the
    // cache again.
    void clearInGameChatCache() override { inGameChatData.reset(); }
    // Reports nothing back: an item that may not be sent and a message that fails are both dropped
    // silently.
    void sendInGameChatMessage(const std::shared_ptr<InGameChatItem>& chatItem) override;
    // Works on the session it is given, not on the current one, so the chat of an earlier match
    // can still be left.
    void leaveChat(const std::shared_ptr<H2HMatchSession>& matchSession) override;
    void fakeUserRematch() override;
    void rejectBotRematch() override;

    bool isTourEntryLocked(const User& user, const H2HConfigItem& tour) override;
    int getHighestUserTourUnlock(std::optional<TourType> tourType) override;
    bool isZeroTrophiesLostInEffect() override;
    int coinRewardMultiplier() override { return coinMultiplier; }
    // This refers to the member itself, so a reset shows through it. Read or copy the values
    // before resetLeaderboardTrackingInfo().
    const LeaderboardTrackingInfo& getLeaderboardTrackingInfo() override { return tracking; }
    void resetLeaderboardTrackingInfo() override { tracking.reset(); }

private:
    bool isMatchUnfinished() const;
    MatchPromise join(Tour tour, std::shared_ptr<JoinH2HMatchRequest> request);
    MatchPromise beginSessionWith(Tour tour, const MatchPromise& match);
    void beginSession(Tour tour, const std::shared_ptr<MatchInfo>& info);
    void dropSession();
    std::optional<H2HMatchSessionUpdatedEvent> sessionSoFar() const;

    void handleMatchEvents(const std::vector<std::shared_ptr<MatchEvent>>& events);
    bool passOn(const std::shared_ptr<MatchEvent>& event);
    void passOn(const MatchPlayerStateUpdate& update);
    void handleShotEvent(const std::shared_ptr<H2HPlayerShotEvent>& event);
    void handleMatchComplete(const H2HMatchCompleteEvent& event);
    void publishH2HEvent(H2HEvent event);

    // Has no body here, so it can be used only in a source file that also sees its definition. The
    // pack takes however many indexes an action has, or none.
    template<class Action, class... A>
    std::shared_ptr<Action> actionOf(const RuzuDuzuPlayer& player, A... indexes) const;
    // Static, so it can't reach the session or the event list; what has to be recorded about an
    // action is up to the caller.
    static Promise<bool> send(std::shared_ptr<UserMatchAction> action);

    void joinChat();
    // The sender is taken by value because it is moved into the message.
    void showLineOf(ChatUser sender, const char* phraseId, std::int64_t messageId);

    int countOpenTours(TourType tourType);
    void track(const H2HMatchRewardGrant& grant);
    void watchZeroTrophiesLost(const ZeroTrophiesLost& rule);

    const bool hasDeveloperTools;
    // Lets one join wait at a time. Another one asked for before the answer gets a promise that is
    // already rejected.
    Ref<H2HTopic> h2hTopic;
    std::shared_ptr<H2HMatchSession> session;      // the one that changes
    std::shared_ptr<H2HMatchSession> sessionCopy;  // the one that others get; it outlives the match
    std::vector<H2HEvent> h2hEvents;               // of this session, for late subscribers
    std::shared_ptr<UserConnectionStatusEvent> ownConnection;
    // Empty until somebody asks for it. Sending checks an item against this cache and doesn't fill
    // it.
    std::optional<InGameChatData> inGameChatData;
    LeaderboardTrackingInfo tracking;
    // Stays as it is when resetLeaderboardTrackingInfo() empties the tracking, so a grant noted
    // here is still known after a reset.
    std::set<std::int64_t> trackedGrantIds;
    // By default neither always nor within a window, so a lost match costs trophies until a
    // configuration says otherwise. With a window the answer changes as time passes, without a new
    // configuration.
    ZeroTrophiesLost zeroTrophiesLost;
    // A factor, so 1 changes nothing.
    int coinMultiplier = 1;
    // For example, a timer that remembers 2 when the count has reached 3 belongs to the older
    // configuration.
    int configurationCount = 0;  // tells the timers of an older remote configuration that they are out of date
};
