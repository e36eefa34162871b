// Knows which steps of the first-time experience a player has behind him, and opens their overlays. When a step is
// due is up to the screen that owns its control:
//
//     if (!ftue.isTutorialStepComplete(id)) ftue.openFtueStep(id, {.tutorialTarget = playButton});
#pragma once
#include <vector>

#include "engine/base/OrderedMap.h"
#include "game/core/startup/ComponentSingleton.h"
#include "game/features/tutorial/api/FTUEStep.h"

class UIView;
struct User;

class PoolFTUEManager : public ComponentSingleton<PoolFTUEManager> {
public:
    using Step = std::shared_ptr<FTUEStep>;
    using Steps = std::vector<Step>;
    using Id = const char*;

    // The introduction at the table, then the way to the first match.
    static constexpr Id WELCOME_TO_KRELL = "ftue_welcome", SWIPE_AIM_AT_BALL_SF = "ftue_swipe_aim_at_ball_sf",
                        ZOOM_IN_SF = "ftue_zoom_in_sf",
                        AIM_AT_POCKET_OR_MAKE_SHOT_SF = "ftue_aim_at_pocket_or_make_shot_sf",
                        MAKE_SHOT_SF = "ftue_make_shot_sf", PLAY_H2H_SF = "ftue_play_h2h_sf";
    static constexpr Id TAP_PLAY_POOL = "ftue_tap_play_pool", TAP_ONE_V_ONE = "ftue_tap_one_v_one",
                        TAP_TOUR_ONE_ENTER = "ftue_tap_tour_one_enter", ON_H2H_COMPLETE = "ftue_on_h2h_complete";
    // In no sequence: they count as complete, and opening or marking them does nothing.
    static constexpr Id TAP_LOCKED_MYSTERY_CASE = "ftue_tap_locked_case", UNLOCK_MYSTERY_CASE = "ftue_unlock_case",
                        TAP_UNLOCKED_MYSTERY_CASE = "ftue_tap_unlocked_case",
                        SPEEDUP_MYSTERY_CASE = "ftue_speedup_case", OPEN_MYSTERY_CASE = "ftue_open_case",
                        TAP_INVENTORY_BUTTON = "ftue_tap_inventory_button", TAP_ON_NEW_CUE = "ftue_tap_unlocked_cue",
                        EQUIP_CUE = "ftue_equip_cue", TAP_MAIN_MENU_BUTTON = "ftue_tap_main_menu_button";
    static constexpr Id AIM_AT_BALL = "ftue_tapToAim", AIM_AT_POCKET = "ftue_aim_at_ball", LINED_UP = "ftue_lined_up",
                        CHALK_BUTTON = "ftue_chalk_button", SELECT_CHALK = "ftue_select_chalk",
                        EQUIP_CHALK = "ftue_equip_chalk", LINE_LONGER = "ftue_line_longer",
                        ZOOM_TO_BALL = "ftue_tapToZoom", ZOOM_FINAL_STEP = "ftue_zoom_finalStep",
                        PLAY_H2H = "ftue_play_h2h";
    static constexpr const char* grantLockKey = "FTUE_SERVICE_GRANT_LOCK";

    // Outside all sequences. The first two are only reported; the inventory opens the third.
    static const Step SINK_BALL_USING_CHALK_STEP, H2H_EXIT_STEP, tapMainMenuStep;

    Event<Step> onTutorialStepComplete;

    void setUserData(const std::shared_ptr<User>& user);  // after each login
    Promise<> getFTUEReady() const { return ready; }      // he is logged in, and the global game data is there

    // ---- how far he is. Until the global game data has come there are no sequences. ----

    static bool isTutorialFinished();
    static bool checkIfUserCompletedFtue();  // none of his stored steps says false
    bool isTutorialStepComplete(const std::string& stepId) const;
    bool isTutorialStepComplete(const Step& step) const;
    bool isTutorialActive(const std::string& stepId) const;  // its overlay is up
    static bool isTutorialActive(const Step& step);
    bool anyIncompleteTutorialSteps() const { return getFirstIncompleteTutorialStep() != nullptr; }
    bool isStepSequenceComplete(const Steps& sequence) const;

    // Null where there is none.
    Step getNextIncompletTutorialStepInSequence(const Steps& sequence) const;
    Step getFirstIncompleteTutorialStep() const;
    Step getTutorialStepById(const std::string& id) const;
    const Steps* getStepSequence(const Step& step) const;

    // ---- going on. The server is told at the end of a sequence. ----

    void markTutorialStepComplete(const std::string& stepId, bool notify);
    void markTutorialStepComplete(const Step& step, bool notify);
    void markTutorialStepCompleteDelayed(const Step& step, bool notify);
    Promise<bool> markTutorialAndAllRemainingStepsComplete();  // false when it was finished before
    Promise<bool> markAllButLastTutorialStepsComplete();       // the introduction
    Promise<bool> markAllRemainingTutorialStepsComplete();
    static void sendAnalyticsForStep(const Step& step, bool start);

    // The steps of the long lesson are known only while it is played.
    void useLongLesson(bool isPlayed);

    // ---- overlays ----

    void openFtueStep(const std::string& stepId, FTUEStepLoadData viewData = {});
    void openFtueStep(const Step& step, FTUEStepLoadData viewData = {});
    void openNextFtueStep() { openFtueStep(getFirstIncompleteTutorialStep()); }
    void dismissOpenStep();

    // The one reward for an account that is linked to a network. It always resolves.
    Promise<> doSecureAccountIncentiveStep(bool force);

protected:
    void onFirstFrame() override;

private:
    void activateSequences();
    void checkFtueReady();
    void updateFtueStates();
    Promise<bool> completeSequences(std::size_t count, bool finishes);
    void updateGlobalSettings();
    void ftueViewLoaded(const Ref<UIView>& view);
    Promise<> grantIncentive();

    std::vector<Steps> ftueStepsSequences;
    Steps longLesson;
    OrderedMap<std::string, bool> completedSteps;
    bool knowsUser = false;
    Ref<UIView> openView;
    Promise<> ready{*this};
};
