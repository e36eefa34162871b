// The modal of one challenge. Before a play it tells the goals and takes the ticket; after one it shows the stars and
// what they have brought.
#pragma once
#include "game/features/campaign/api/CampaignLoadData.h"
#include "game/online/models/CurrencyPrice.h"
#include "game/ui/framework/views/UIScreen.h"

class AnimationAudioPlayer;
class CampaignObjectiveWidget;
class CampaignPostGameRewardsWidget;
class CampaignRecommendedStatsWidget;
class Image;
class TavButton;
class Text;
class WatchVideoButtonController;

// Both forms share one set of fields; `data` decides which of them are filled and which buttons
// are active.
class CampaignModalControllerV2 : public UIScreen {
public:
    static void describe(TypeDescription<CampaignModalControllerV2>& type);
    using LoadData = ChallengeModalLoadData;
    // Names the input lock that `enter` holds while the service starts or resumes a challenge.
    static constexpr const char* PLAY_CHALLENGE_LOCK = "PLAY_CHALLENGE_LOCK";

    void afterLoad() override;
    void didShow() override;
    Promise<> onBackButton() override;

private:
    // `play` starts this modal's challenge and takes the fee; `resume` returns to the active one
    // and costs nothing.
    enum class Entry { play, resume };

    // A negative count stands for no play yet. Zero is a play that was lost, so it must not be
    // treated as "none".
    bool hasPlayed() const { return data.starsEarned >= 0; }
    void showRules();
    void showOffer();
    void showResults();
    void showButtons(bool hasCaseToOpen);
    Task<> awardStars();

    void HandleOnPlayTapped();
    void HandleOnReplayTapped();
    void HandleOnContinueTapped();
    void HandleOnOpenCaseTapped();
    Task<> prepareEntry();
    Task<std::optional<Entry>> askAboutActiveChallenge();
    Task<bool> chooseCueBall();
    Task<> enter(Entry entry);

    LoadData data;
    // Set once in afterLoad, so that the price on the buttons, the sum deducted and the one
    // reported are the same.
    CurrencyPrice fee;
    Ref<Text> challengeTitle, challengeNameText, challengeDescription, timeLimitField, shotsField;
    Ref<Text> playButtonCost, replayButtonCost;
    Ref<Image> scenery;
    // The sound at a position belongs to the star at that position, and awardStars needs both for
    // each star earned.
    std::vector<Ref<Image>> stars;
    std::vector<Ref<AnimationAudioPlayer>> starSounds;
    std::vector<Ref<CampaignObjectiveWidget>> objectives;
    Ref<CampaignRecommendedStatsWidget> recommendedStats;
    Ref<CampaignPostGameRewardsWidget> postGameRewards;
    Ref<WatchVideoButtonController> watchAndEarnController;
    Ref<TavButton> playButton, continueButton, retryButton, openCaseButton, closeButton;
    // One of the two is raised by showResults, while the modal is still loading.
    Event<> onWon, onLost;
};
