// What stands over the table between the stages: a stage's rules, the word on how it ended, and its results.
#pragma once
#include "game/features/battles/api/BattleLoadData.h"
#include "game/features/battles/screens/BattleUIUtil.h"
#include "game/ui/framework/views/UIScreen.h"

class AnimationAudioPlayer;
class BattleStandingsList;

// Opened with a `BattleStageLoadData`. It stays until the server opens the stage.
class BattleIntroStateUI : public UIScreen {
public:
    static void describe(TypeDescription<BattleIntroStateUI>& type);
    void afterLoad() override;

private:
    void updateCountdown();

    Ref<BattleRoundInfoItem> challenge;
    Ref<Text> titleField, rulesField, scoringField, cutLineField, timeField, timeRemainingField;
};

// Opened with a `BattleStageResult`, for which its template has a look and perhaps a sound.
class BattleStageOverModalController : public UIScreen {
public:
    static void describe(TypeDescription<BattleStageOverModalController>& type);
    static BattleStageResult resultOf(const BattleStageLoadData& stage, std::optional<int> rank);

    void afterLoad() override;
    void setState(BattleStageResult result);

private:
    Ref<Looks> looks;  // timesUp, advanced, eliminated, winner, top10, top25
    Ref<AnimationAudioPlayer> goodAudio, badAudio;
    Event<> onChanged;
};

// Opened with a `BattleStageLoadData` that has the stage's standings.
class BattleRoundResultsScreen : public UIScreen {
public:
    static void describe(TypeDescription<BattleRoundResultsScreen>& type);
    struct Stat {
        std::string labelKey, value;
        bool operator==(const Stat&) const = default;
    };
    static std::vector<Stat> statsOf(const BattleStageLoadData& stage, const std::string& userId);

    Event<> onContinued;
    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;

private:
    void onContinue() { onContinued.raise(); }

    Ref<Looks> looks;  // over
    Ref<BattleRoundInfoItem> challenge;
    Ref<Text> titleField, divisionField, loadingRoundText;
    std::vector<Ref<Object>> statCells;  // each a `widgets/Stat`
    Ref<BattleStandingsList> standingsList;
};
