// A cup's row on the cup's screen, and what it shows of one standing when it is opened.
#pragma once
#include <functional>

#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "game/online/models/CorvaneCupUserData.h"

class CorvaneCupButton;
class Template;
class Text;

struct CupPlace {
    int rank = 0, score = 0;  // no rank: 0
};
CupPlace placeIn(const CorvaneCupEntry& entry, CorvaneCupType type);
// Places gained; 0 unless he has both ranks.
int getRankChange(int currentRank, int previousRank);
std::string cupDateText(Instant time);  // 2/28/2025, 28/2/2025

struct CorvaneCupModel {
    std::string userId;
    CorvaneCupEntry currentCorvaneCupEntry;
    int previousRank = 0;  // in the same standing of the cup before
    CorvaneCupType corvaneCupType{};
    std::function<void(CorvaneCupType)> buttonAction;  // with the standing of the button
};

// It has the buttons of all three standings, or one of them and that standing's figures.
class CorvaneCupItemContent : public Component {
public:
    static void describe(TypeDescription<CorvaneCupItemContent>& type);
    // Ends when it is filled; without figures if they couldn't be fetched.
    Task<> setData(CorvaneCupModel model);

private:
    Task<> showBattles(CorvaneCupModel model);
    Task<> showTournaments(CorvaneCupModel model);

    Ref<CorvaneCupButton> overallButton, battleButton, tournamentButton;
    Ref<Text> tieBreakerPoints, firstPlaceFinishes, topTenFinishes, avgCupPoints;
    Ref<Text> avgFinishPosition, avgBattlesDay, royalesPlayedTotal, avgScore;
    Ref<Object> tournamentRows;
    std::shared_ptr<Template> tournamentItemTemplate;
};

class CorvaneCupTournamentItemContentRow : public Component {
public:
    static void describe(TypeDescription<CorvaneCupTournamentItemContentRow>& type);
    Ref<Text> rankLabel, nameLabel, cupPointsLabel, tiebreakerScoreLabel;
};

class CorvaneCupItem : public Component {
public:
    static void describe(TypeDescription<CorvaneCupItem>& type);
    Event<> onExpanded;  // when it begins to load, and once it is open

    void setData(CorvaneCupModel shown);
    // It opens once its content is filled.
    Task<> expand();
    void collapse();

private:
    void toggle();
    void updateTimer();

    Ref<Text> rank, rankChange, name, timer;
    std::shared_ptr<Template> overallContent, battleContent, tournamentContent;
    Ref<Object> content;  // while it is open or about to be
    CorvaneCupModel model;
};
