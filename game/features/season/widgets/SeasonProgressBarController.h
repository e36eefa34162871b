// The stage of the season that the player works on, and his points towards it. New points fill the bar stage by stage.
#pragma once
#include <deque>
#include <optional>

#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class BasicProgressBarController;
class Text;
struct RewardSeasonUserData;

class SeasonProgressBarController : public Component {
public:
    static void describe(TypeDescription<SeasonProgressBarController>& type);
    Event<> onRankUp, onStartAnim, onEndAnim;

    void updateSeasonProgress(const RewardSeasonUserData& data, bool updateInstantly);
    // While it is off, new fills wait: for points that are still flying here. Switching it on starts them.
    void SetAutoStartFillAnim(bool isOn);
    void startFillAnim() { SetAutoStartFillAnim(true); }

private:
    struct Place {
        int stage = 0, points = 0;
        bool operator==(const Place&) const = default;
    };
    struct Fill {
        int from = 0, to = 0, required = 1;
        int stageAfterwards = 0;
        bool isInstant = false, completesSeason = false;
    };

    Task<> runQueue();
    void showStage(int stage);

    Ref<BasicProgressBarController> progressBar;
    Ref<Text> currentStageLabel;
    std::string stageKey;  // of a text around the stage's {value}; empty: the bare number
    std::deque<Fill> progressFillDataQueue;
    std::optional<Place> previous;
    std::optional<int> currentStageValue;
    bool automaticallyStartFillAnim = true, isFilling = false;
};
