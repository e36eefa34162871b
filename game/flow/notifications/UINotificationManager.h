// Collects what the player should hear of while he plays: missions, club points, his multiplier, friends who come
// online and their challenges. Once a second it shows at most one of them, if that disturbs nothing. It also carries
// out his answer to a challenge.
#pragma once
#include <deque>
#include <map>

#include "engine/async/Task.h"
#include "game/core/startup/ComponentSingleton.h"
#include "game/flow/api/Toasters.h"

class GameModeBaseDriver;
class IFriendLoginSubscription;
struct CurrencyPrice;
struct H2HConfigItem;

class UINotificationManager : public ComponentSingleton<UINotificationManager> {
public:
    using Invite = std::shared_ptr<FriendMatchLobby>;

    void startup();  // nothing is shown before
    // Nothing is shown while anybody holds what this returns.
    static std::shared_ptr<void> pauseNotifications();

    void addH2HChallengeMultiplierNotification(H2HChallengeMultiplierNotificationEntry entry) { multiplier = entry; }
    void addH2HChallengeProgressNotification(H2HChallengeProgressNotificationEntry entry) { challengePoints = entry; }
    void addGuildPointsNotification(int points) { guildPoints += points; }
    void clearAllMissionNotifications() { missionsNotificationQueue.clear(); }

    // Asks how he wants to pay, and leads to the match.
    void acceptChallengeRequest(Invite lobby) { accept(std::move(lobby)).forget(); }
    void rejectChallengeRequest(const Invite& lobby);
    void processChallengeLater(const Invite& lobby);
    // Each home screen calls it when it has shown: what was put off is offered again.
    static Promise<> processChallengeInvitesAgain();

    static bool isValidInvite(const Invite& lobby);                               // not withdrawn, answered or replaced
    static std::shared_ptr<H2HConfigItem> tourOf(const FriendMatchLobby& lobby);  // null when there is no such tour
    static std::string getGameStateString(const GameModeBaseDriver* driver);

private:
    void tick();
    void showChallengePoints();
    void showMultiplier();
    void showGuildPoints();
    void showMission();
    void offerInvite();
    void showFriendLogin();

    void handleAchievements(const AchievementUserData& missions);
    void noteProgress(const std::string& key, const UserAchievement::Item& item);
    void queueInvite(Invite invite);
    void subscribeToFriendLogin();

    Task<> accept(Invite lobby);
    Task<> enter(Invite lobby, std::shared_ptr<H2HConfigItem> tour, CurrencyPrice fee);
    Task<> tellItIsOver();

    std::optional<H2HChallengeProgressNotificationEntry> challengePoints;  // of the last match
    std::optional<H2HChallengeMultiplierNotificationEntry> multiplier;     // its last change
    int guildPoints = 0;                                                   // of all matches since he was told
    std::deque<MissionsNotificationEntry> missionsNotificationQueue;
    std::deque<Invite> friendsNotificationQueue, processInvitesLaterQueue;
    std::deque<std::string> friendsLoginNotificationsQueue;

    std::vector<std::string> currentAchievementIds;
    std::map<std::string, int> lastMissionUpdatedProgressionItems;
    std::shared_ptr<IFriendLoginSubscription> friendSubscription;
    std::weak_ptr<void> forcedPause;
};
