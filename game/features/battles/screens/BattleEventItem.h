// One card of the lobby: a battle in the chosen division.
#pragma once
#include "engine/base/Event.h"
#include "game/features/battles/screens/BattleUIUtil.h"

enum class BattleEventState { UPCOMING, JOINABLE, JOINED_WAITING_FOR_START, JOINED, IN_PROGRESS, OVER };

class BattleEventItem : public Component {
public:
    static void describe(TypeDescription<BattleEventItem>& type);
    static BattleEventState stateFor(const BattleStanding& standing);

    Event<const BattleDivision&> onEntered;
    Event<> onMissed;  // it has begun without him

    void Setup(BattleDivision shown);
    void setStateOver();  // its battle has left the schedule
    void setSelected(bool isSelected);
    void refreshState();
    const std::string& getId() const { return event.id(); }
    BattleEventState state() const;

private:
    void onEnter();
    std::string caption(BattleEventState now, const BattleStanding& standing) const;

    Ref<Looks> looks;  // side; upcoming, entered, rejoin, inProgress, over
    Ref<Text> timeField, eventTitle, eventDetails, corvaneCupValue, enterField, upcomingField;
    std::vector<Ref<BattleRoundInfoItem>> roundInfoItems;

    BattleDivision event;
    BattleEventState shownState = BattleEventState::UPCOMING;
    bool isGone = false;
};
