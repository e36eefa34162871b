// The two ways off the screen of results, and asking the opponent to be a friend.
// A rematch is paid and asked for, and waits for the other player; a computer
// opponent is only asked in a chat bubble, and declines after a while.
#pragma once
#include <memory>

#include "engine/async/Task.h"
#include "engine/scene/Component.h"
#include "game/features/h2h/api/H2HLoadData.h"
#include "game/online/models/CurrencyPrice.h"

class CanvasGroup;
class TavButton;

// On the event bus: whether a request for a rematch waits for the server's answer.
struct RematchInitiatedEvent {
    bool isRematchInitiated = false;
};

class MatchResultsRematchAction : public Component {
public:
    static void describe(TypeDescription<MatchResultsRematchAction>& type);

    void setData(std::shared_ptr<MatchResultsLoadData> data, bool isFriendMatch);
    void rematch() { askForRematch().forget(); }
    void rejectBotRematch();

protected:
    void onDestroy() override;

private:
    Task<> askForRematch();
    Task<std::optional<CurrencyPrice>> askHowToPay();
    Task<> payAndJoin(CurrencyPrice price);
    void onRefused(const Exception& failure);
    void takeRejection();
    void showWaiting(bool waits);
    void setWaiting(bool waits);
    void resetButton();

    Ref<TavButton> rematchButton;
    std::shared_ptr<MatchResultsLoadData> results;
    bool isFriendsMatch = false, matchRejected = false;
    bool needToRejectRematch = false;  // the opponent is to be told when he leaves without one
};

class MatchResultsExitAction : public Component {
public:
    static void describe(TypeDescription<MatchResultsExitAction>& type);

    void setData(bool inTutorial, Ref<IMatchResults> handler);
    // While a rematch is asked for, that is withdrawn first, and the server's answer leads out.
    void exit();

private:
    Ref<CanvasGroup> canvasGroup;
    Ref<IMatchResults> matchResultsHandler;
    bool isInTutorial = false, rematchInitiated = false, isLeaving = false;
};

class MatchResultsAddFriendAction : public Component {
public:
    static void describe(TypeDescription<MatchResultsAddFriendAction>& type);

    void setData(std::string opponentId);
    void addFriend();

private:
    Ref<TavButton> addFriendButton;
    std::string opponentUserId;
};
