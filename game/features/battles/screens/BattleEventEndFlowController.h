// When a battle is over for the player: his place, his prize, the cup, and at last the standings.
#pragma once
#include "game/features/battles/api/BattleLoadData.h"
#include "game/ui/framework/views/UIScreen.h"

class AnimationAudioPlayer;
class Looks;
class ProfilePicController;
class Text;
class WebImage;
struct BattleRewardGrant;

class BattleEventEndFlowController : public UIScreen {
public:
    static void describe(TypeDescription<BattleEventEndFlowController>& type);
    static constexpr const char* standingsPath = "battles/Standings";

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;
    Promise<> onBackButton() override;

private:
    Task<> fetchGrant(std::string battleId);
    Task<> walkThrough(BattleEndFlowLoadData data);
    Task<> showResults(std::string battleId);
    Task<> handOutPrize();

    Ref<UILayer> subViews;
    std::shared_ptr<BattleRewardGrant> rewardGranted;  // null when it is claimed, or didn't come
};

// Opened with a `BattleEventResultsLoadData`.
class EventResultsScreenController : public UIScreen {
public:
    static void describe(TypeDescription<EventResultsScreenController>& type);
    void afterLoad() override;
    void didShow() override;
    Promise<> onBackButton() override;

private:
    Task<> showWinner(std::string userId);
    void onContinue() { dismiss(); }

    Ref<Looks> looks;  // finished, won, winner, case, coins
    Ref<Text> winnerField, placeField, rewardField, coinsField, continueButtonLabel;
    Ref<ProfilePicController> winnerProfile, yourProfile;
    Ref<WebImage> bagImage;
    Ref<AnimationAudioPlayer> finishedAudio;
};
