// The screen after a head-to-head match. The server's grant decides what it shows, so it loads only when that has come
// and has been claimed.
#pragma once
#include "game/features/h2h/api/H2HLoadData.h"
#include "game/table/hud/AIChatController.h"
#include "game/ui/framework/views/UIScreen.h"

class AnimationAudioPlayer;
class AudioClip;
class Looks;
class MacthResultsMysteryBoxesController;
class MatchResultsAddFriendAction;
class MatchResultsExitAction;
class MatchResultsFastBreakModeController;
class MatchResultsRematchAction;
class MatchRewardsTrophyAndCoinSpawner;
class MatchupColumnController;
class MatchupHeader;

class MatchResultsScreen : public UIScreen {
public:
    static void describe(TypeDescription<MatchResultsScreen>& type);
    using LoadData = std::shared_ptr<MatchResultsLoadData>;

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void didShow() override;
    Promise<> onBackButton() override;
    void exit();

private:
    Task<> prepare(LoadData data);
    Task<> waitForGrant();
    void completeTutorial();
    void showPlayers();
    void playSounds();
    void armBot();
    void onChat();

    Ref<Looks> looks;  // won, lost or tied; forfeit; fastBreak
    Ref<MatchupHeader> header;
    Ref<MatchupColumnController> userColumn, opponentColumn;
    Ref<MacthResultsMysteryBoxesController> matchResultsMysteryBoxesController;
    Ref<MatchResultsFastBreakModeController> matchResultsFastBreakModeController;
    Ref<MatchResultsRematchAction> matchResultsRematchAction;
    Ref<MatchResultsExitAction> matchResultsExitAction;
    Ref<MatchResultsAddFriendAction> matchResultsAddFriendAction;
    Ref<MatchRewardsTrophyAndCoinSpawner> matchRewardsTrophyAndCoinSpawner;
    // Each of these may be absent.
    Ref<AnimationAudioPlayer> winTransitionAudio, winAudio, loseTransitionAudio, loseAudio, tieTransitionAudio,
        tieAudio;
    std::shared_ptr<AudioClip> music;

    LoadData results;
    AIChatController aiChatController;
};
