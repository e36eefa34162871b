// The score card of fast break and of tournaments: a pip for each shot, with its points and a shape for what it potted.
#pragma once
#include <deque>
#include <vector>

#include "engine/base/Ref.h"
#include "engine/scene/Component.h"

struct FastbreakStageResults;
class Looks;
class Template;
class Text;
class UISpawnedObjectDestination;

class SimultaneousScoreCardPip : public Component {
public:
    static void describe(TypeDescription<SimultaneousScoreCardPip>& type);

    UISpawnedObjectDestination* getFlyoutTextDestination() const { return flyoutTextDestination.get(); }
    // A cross for no ball, a circle for one, a square for more.
    void setShape(int targetBallSunkCount, bool isAnimated);
    int score() const { return pipScore; }
    void setScore(int score);
    void addScore(int score) { setScore(pipScore + score); }
    void setEmpty();

private:
    Ref<Looks> looks;  // cross, circle, square
    Ref<Text> scoreTextField;
    Ref<UISpawnedObjectDestination> flyoutTextDestination;
    int pipScore = 0;
};

// Shots at or beyond its limit change nothing.
class SimultaneousScoreCardWidget : public Component {
public:
    static void describe(TypeDescription<SimultaneousScoreCardWidget>& type);

    // Makes that many pips.
    void setMaxShotsAllowed(int maxShots);
    int numPips() const { return static_cast<int>(pips.size()); }
    int totalScore() const;  // of its pips
    void reset();
    void setEmpty(int shotIndex);

    void updateScore(int score);  // the total that it shows
    void updatePipScoreImmediately(int score, int shotIndex);
    void setPipScoreImmediately(int score, int shotIndex);
    void updatePipShape(int targetBallSunkCount, int totalPenalty, int shotIndex, bool useTrigger);
    // Points that count when their text has flown to the pip, one entry for each that lands.
    void queueUpPipScore(int score, int shotIndex);
    void updatePipScoreFromQueue();
    UISpawnedObjectDestination* getFlyoutTextDestinationForShot(int shotNumber) const;  // null without a pip

    // As a window over the last shots: the oldest makes room when all pips are taken.
    void setScoreCardUI(int shotIndex, int targetBallSunkCount, int score);

    void showStage(const FastbreakStageResults& stage);  // as the server has counted it
    void setReachedMaxShot();
    void triggerLock();  // the table is cleared
    void toggleWinning(bool value);

private:
    struct ShotData {
        int shotIndex, targetBallSunkCount, score;
    };

    SimultaneousScoreCardPip* pipOf(int shotIndex) const;
    SimultaneousScoreCardPip* reveal(int shotIndex) const;

    Ref<Looks> looks;          // winning, locked, maxShots
    Ref<Text> scoreTextField;  // may be absent
    Ref<Object> pipParent;
    std::shared_ptr<Template> pipTemplate;
    int pipsShownAtFirst = 100;  // the others come when a shot reaches them

    std::vector<Ref<SimultaneousScoreCardPip>> pips;
    std::deque<ShotData> shots, queuedScoreFromFlyoutText;
};
