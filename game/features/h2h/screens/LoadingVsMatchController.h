// The screen between a tour's card and its table: it asks for an opponent, shows him, lets both stakes run into the
// prize, and loads the match when that is over, the server has started it, and its table is on the device.
#pragma once
#include "engine/base/Event.h"
#include "engine/data/Instant.h"
#include "game/features/h2h/api/H2HLoadData.h"
#include "game/ui/framework/views/UIScreen.h"

class AnimationAudioPlayer;
class CheckpointPrize;
class MatchupColumnController;
class MatchupHeader;
class Text;
struct H2HMatchSessionUpdatedEvent;
struct MatchInvitesReceivedEvent;

class LoadingVsMatchController : public UIScreen {
public:
    static void describe(TypeDescription<LoadingVsMatchController>& type);
    using LoadData = LoadingVsMatchLoadData;

    Event<> onStateSearch, onStateFound, onChallengePending, onChallengeInMatch, onChallengeReady;
    Event<> onRevealStakes, onRollCoins;
    Event<> onRevealCheckpoint;  // which takes the stakes' place
    Event<bool> onSetBackButtonInteractable;

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;
    void didShow() override;
    Promise<> onBackButton() override;

private:
    bool isFriendTourSelection() const { return request.userLobbyId.has_value(); }
    bool hasStakes() const { return request.currencyType != CurrencyType::CheckpointChallengeToken; }

    Task<> joinMatch();
    void report(const char* eventName, bool withTime = true) const;
    void reportEntryFee() const;
    Task<> joinFriendsLobby();
    void onJoined(const MatchInfo& match);
    void onBack();
    void transitionOut();
    void showFriendsState(const MatchInvitesReceivedEvent& event);

    void follow(const std::string& matchId);
    void onSessionUpdated(const H2HMatchSessionUpdatedEvent& event);
    Task<> prepareMatch(std::shared_ptr<H2HMatchSession> session);
    Task<> presentOpponent(std::shared_ptr<H2HMatchSession> session);
    Task<> rollStakesIntoPrize(std::shared_ptr<H2HMatchSession> session);
    void loadGameMode();

    Ref<MatchupHeader> header;
    Ref<MatchupColumnController> userColumn, opponentColumn;
    Ref<Text> prizeField, opponentUserStatusLabel;
    Ref<CheckpointPrize> checkpointPrize;
    Ref<Object> backButton;

    LoadData request;
    bool matchMade = false, matchStarted = false, cancellationRequested = false;
    Instant matchmakingStartTime;
};
