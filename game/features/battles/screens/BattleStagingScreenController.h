// Where the player waits for a battle that he has entered, and from where its game mode opens.
#pragma once
#include "game/features/battles/screens/BattleUIUtil.h"

class AnimationAudioPlayer;
class LiveChatView;
class RoyaleSelectScreenController;
class WebImage;

class BattleStagingScreenController : public Component {
public:
    static void describe(TypeDescription<BattleStagingScreenController>& type);

    void initStagingScreen(RoyaleSelectScreenController& lobby, BattleDivision entered);
    void stop();
    bool isLive() const { return isBeginning; }  // the game mode is on its way, or the end of a battle that he missed
    Task<> onBack();                             // he stays entered

private:
    void handleScheduleUpdate(const BattleDivision::Battles& schedule);
    void refreshState();
    void tick();
    Task<> beginBattle();
    Task<> showHowItEnded();
    void leaveWith(const std::string& titleKey, const std::string& messageKey);
    void onQuitBattle() { quit().forget(); }
    Task<> quit();

    Ref<Looks> looks;  // creatingGroups, start, urgent
    Ref<BattleRoundInfoItem> firstChallenge;
    Ref<WebImage> headerDivisionLogo;
    Ref<Text> divisionField, numUsersField, timerField;
    Ref<AnimationAudioPlayer> timerAudioPlayer;
    Ref<LiveChatView> liveChatView;
    int timerAudioSeconds = 30;

    Ref<RoyaleSelectScreenController> royaleSelectController;
    BattleDivision event;
    std::shared_ptr<Owner> stay;  // owns what listens and waits while he is here
    bool isBeginning = false, isQuitting = false;
};
