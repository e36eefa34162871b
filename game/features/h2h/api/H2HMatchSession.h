// A head-to-head match while it is played: who is in it, and all that the server has told. Its service hands out
// copies: their plain members stay as they were, while the events and each player's latest ones are shared and go on
// growing.
#pragma once
#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/features/h2h/api/H2HMatchEvents.h"
#include "game/features/match/api/MatchEvent.h"
#include "game/features/match/api/MatchInfo.h"
#include "game/features/match/api/MatchSession.h"
#include "game/features/match/api/UserMatchAction.h"
#include "game/features/match/api/UserShotTakenAction.h"

struct H2HConfigItem;
struct Inventory;
struct User;

class ChatChannelSubscription;

// What has last happened in one player's turn; each may be null.
struct PlayerEvents {
    std::shared_ptr<H2HInputStartedEvent> shotInputStartedEvent;
    std::shared_ptr<H2HInputCompleteEvent> shotInputCompleteEvent;
    std::shared_ptr<H2HInputTimerStartedEvent> shotTimerStartedEvent;
    std::shared_ptr<UserShotReadyAction> shotReadyAction;
    std::shared_ptr<UserShotTakenAction> shotTakenAction;

    int getShotIndex() const { return shotInputStartedEvent ? shotInputStartedEvent->shotIndex : 0; }
    int getStageIndex() const { return shotInputStartedEvent ? shotInputStartedEvent->stageIndex : -1; }
};

struct H2HMatchSession : MatchSession {
    // A table, and the inventory that has its parts.
    struct TableChoice {
        std::shared_ptr<Inventory> inventory;
        std::string tableId;
    };

    std::shared_ptr<H2HConfigItem> h2hConfig;
    std::shared_ptr<User> localUser;
    std::string opponentUserId;
    bool isOpponentABot = false;
    int opponentPlayerIndex = 0;
    std::optional<std::string> forfeitUserId;
    std::optional<std::string> winningUserId;  // none after a tie
    bool isInTutorial = false;
    std::shared_ptr<Inventory> hostPlayersInventory;

    // The first entry is null: it stands for the making of the match.
    std::vector<std::shared_ptr<MatchEvent>>& receivedMatchEvents() const { return shared->events; }
    PlayerEvents& getPlayerEvents(int playerIndex) const { return shared->players.at(playerIndex); }
    std::shared_ptr<ChatChannelSubscription>& chatChannelSubscription() const {
        return shared->chat;
    }  // null outside its chat
    std::shared_ptr<H2HMatchSession> shallowCopy() const { return std::make_shared<H2HMatchSession>(*this); }

    bool didMatchEndInTie() const { return !winningUserId; }
    bool didLocalUserWinMatch() const { return winningUserId == localUserId; }
    bool wasMatchForfeited() const { return forfeitUserId.has_value(); }
    bool isFriendMatch() const { return matchInfo->isFriendMatch; }
    bool isLocalPlayersIntroMatch() const { return matchInfo->players.at(localPlayerIndex).isIntroMatch; }
    const std::string& checkpointChallengeMatchId() const { return matchInfo->checkpointChallengeMatchId; }
    bool matchOver() const { return matchCompleteEvent() != nullptr; }
    bool hasLocalPlayerTakenShot() const;  // in the stage that was started last
    std::int64_t getPurse() const;         // what the winner gets, on a day that pays more too
    // The host's table if this device has it, else the player's own, else the one that every device has.
    TableChoice getTableBeingPlayedOn(const std::function<bool(const std::string& tableId)>& isInCatalogue,
                                      const std::function<bool(const TableChoice&)>& isOnDevice) const;

    // ---- its events; null where there is none ----

    std::shared_ptr<H2HStageStartedEvent> lastStageStartedEvent() const { return last<H2HStageStartedEvent>(); }
    std::shared_ptr<H2HStageCompleteEvent> lastStageCompleteEvent() const { return last<H2HStageCompleteEvent>(); }
    std::shared_ptr<H2HMatchCompleteEvent> matchCompleteEvent() const { return last<H2HMatchCompleteEvent>(); }
    std::shared_ptr<H2HInputCompleteEvent> lastInputCompleteEventFor(const std::string& userId) const;
    // These four look only at turns that ended with a shot.
    std::shared_ptr<H2HInputCompleteEvent> lastShotReceivedInputCompleteEvent() const;
    std::shared_ptr<H2HInputCompleteEvent> lastShotReceivedInputCompleteEventFor(const std::string& userId,
                                                                                 int stageIndex) const;
    std::shared_ptr<H2HInputCompleteEvent> getLastShotReceivedInputCompleteEvent(
        const H2HPlayerShotEvent& before) const;
    std::shared_ptr<H2HInputCompleteEvent> getLastShotReceivedInputCompleteEventForUser(
        const H2HPlayerShotEvent& before) const;
    // Whether the turn that was started last is another one than this.
    bool hasReceivedInputStartedEventAfter(const std::string& userId, int stageIndex, int shotIndex) const;

    template<class T>
    std::shared_ptr<T> getLastH2HMatchEvent() const {
        return last<T>();
    }
    template<class T>
    std::shared_ptr<T> getFirstH2HPlayerEvent() const {
        return first<T>([](const T&) { return true; });
    }
    template<class T>
    std::shared_ptr<T> getFirstH2HPlayerEvent(const std::string& userId) const {
        return first<T>([&](const T& event) { return event.userId == userId; });
    }
    // The last one of the stage.
    template<class T>
    std::shared_ptr<T> getH2HMatchEvent(int stageIndex) const {
        return last<T>([&](const T& event) { return event.stageIndex == stageIndex; });
    }
    // His last one of the stage.
    template<class T>
    std::shared_ptr<T> getH2HMatchShotEvent(int stageIndex, const std::string& userId) const {
        return last<T>([&](const T& event) { return event.stageIndex == stageIndex && event.userId == userId; });
    }
    // The first one of that shot.
    template<class T>
    std::shared_ptr<T> getH2HMatchShotEvent(int stageIndex, const std::string& userId, int shotIndex) const {
        return first<T>([&](const T& event) {
            return event.stageIndex == stageIndex && event.userId == userId && event.shotIndex == shotIndex;
        });
    }
    template<class T>
    bool isStageEventQueued(int stageIndex) const {
        return getH2HMatchEvent<T>(stageIndex) != nullptr;
    }

private:
    struct Shared {
        std::vector<std::shared_ptr<MatchEvent>> events;
        std::array<PlayerEvents, 2> players;
        std::shared_ptr<ChatChannelSubscription> chat;
    };

    template<class T, class Iterator, class Test>
    static std::shared_ptr<T> search(Iterator from, Iterator to, Test fits) {
        for (; from != to; ++from)
            if (auto event = std::dynamic_pointer_cast<T>(*from); event && fits(*event)) return event;
        return nullptr;
    }
    template<class T, class Test>
    std::shared_ptr<T> first(Test fits) const {
        return search<T>(shared->events.begin(), shared->events.end(), fits);
    }
    template<class T, class Test>
    std::shared_ptr<T> last(Test fits) const {
        return search<T>(shared->events.rbegin(), shared->events.rend(), fits);
    }
    template<class T>
    std::shared_ptr<T> last() const {
        return last<T>([](const T&) { return true; });
    }

    std::shared_ptr<Shared> shared = std::make_shared<Shared>();
};
