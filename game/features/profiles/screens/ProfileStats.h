// The panels of figures in a player's profile.
#pragma once
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "game/features/cup/api/CupLoadData.h"

class CorvaneCupOverallItemContent;
struct GuildInfo;
struct SocialUserInfo;
class Text;
struct UserSummary;

// A part of the profile that fills itself from the summary alone.
class ProfilePanel : public Component {
public:
    virtual void setData(const UserSummary& userSummary) = 0;

protected:
    static bool isOwn(const UserSummary& userSummary);
};

class GeneralShotStatsUIWidget : public ProfilePanel {
public:
    static void describe(TypeDescription<GeneralShotStatsUIWidget>& type);
    void setData(const UserSummary& userSummary) override;

private:
    Ref<Text> ballsPottedTextField, bankShotsTextField, scratchesTextField, foulsTextField;
};

class PoolRoyaleStatsUIWidget : public ProfilePanel {
public:
    static void describe(TypeDescription<PoolRoyaleStatsUIWidget>& type);
    void setData(const UserSummary& userSummary) override;

private:
    Ref<Text> finalRoundsTextField, winsTextField;
    Ref<Text> challengeOneHighTextField, challengeTwoTextField, challengeThreeTextField;
};

class SoloStatsUIWidget : public ProfilePanel {
public:
    static void describe(TypeDescription<SoloStatsUIWidget>& type);
    void setData(const UserSummary& userSummary) override;

private:
    Ref<Text> starTotalTextField, threeStarFirstTryTextField, levelsCompletedAllStarsTextField;
};

class TournamentStatsUIWidget : public ProfilePanel {
public:
    static void describe(TypeDescription<TournamentStatsUIWidget>& type);
    void setData(const UserSummary& userSummary) override;

private:
    Ref<Text> tournamentsEnteredTextField, roundsCompletedTextField, singleRoundTournamentsCompletedTextField,
        multiRoundTournamentsCompletedTextField, topTenFinishesTextField, tournamentsWonTextField;
};

// His latest cup; outside a match it leads to the cup's screen.
class CorvaneCupStatsWidget : public Component {
public:
    static void describe(TypeDescription<CorvaneCupStatsWidget>& type);
    void setData(const std::string& userId, const UserSummary& userSummary, const SocialUserInfo& socialUserInfo);
    static void goToCorvaneCup(const std::string& userId, CorvaneCupLoadData::View view);

private:
    Ref<CorvaneCupOverallItemContent> corvaneCupOverallItemContent;
    Ref<Text> corvaneCupInactiveLabel;
    Event<> onActive, onInActive;
};

// What one kind of play brought his club, and its share of all that he brought.
class GuildSectionUIBarWidget : public Component {
public:
    static void describe(TypeDescription<GuildSectionUIBarWidget>& type);
    void setData(std::int64_t earned, std::int64_t totalPoints);

private:
    Ref<Text> points;
    Event<float> onSetSlider;
    Event<std::string> onSetCCPoints;
};

// His club points, a season a page: the running one first.
class GuildSectionUIWidget : public Component {
public:
    static void describe(TypeDescription<GuildSectionUIWidget>& type);

    void startLoading() { onLoading.raise(); }
    void setData(const GuildInfo* guildInfo, const std::string& userId);
    void nextSectionPage() { turnPage(1); }
    void previousSectionPage() { turnPage(-1); }
    void setSectionPage(int index);

private:
    struct GuildUserSeasonSummary {
        std::string title;
        std::vector<std::int64_t> points;  // one for each bar
    };
    void turnPage(int by);

    std::vector<Ref<GuildSectionUIBarWidget>> bars;  // head to head, tournaments, battles, side events, the rest
    Ref<Text> sectionTitle;
    Event<> onLoading, onResult, onNoResult;
    int currentIndex = 0;
    std::vector<GuildUserSeasonSummary> seasonSummaries;
};
