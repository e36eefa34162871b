// What a HUD tells the player for a moment: the referee's messages, a table bonus, the end of the match.
#pragma once
#include <deque>
#include <memory>

#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "engine/base/Ref.h"
#include "engine/scene/Component.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/RewardedItem.h"
#include "game/table/modes/MessageInfo.h"

class AnimationAudioPlayer;
class Animator;
class Image;
class Text;
struct H2HMatchSession;

// Each message waits its delay, shows for two seconds, and makes room for the next.
class CommonGameMessageController : public Component {
public:
    static void describe(TypeDescription<CommonGameMessageController>& type);
    static constexpr float secondsShown = 2;
    Event<bool> onShowing;
    void setMessage(const MessageInfo& info);

private:
    Task<> showQueue();

    Ref<Animator> positiveMessage, negativeMessage;  // each has a text, and the flag "on"
    std::deque<MessageInfo> messageQueue;            // the first is under way
};

// The rewards of table bonuses, a second apart.
class HudRewardController : public Component {
public:
    static void describe(TypeDescription<HudRewardController>& type);
    static constexpr float MIN_DELAY_BEFORE_NEXT_REWARD_DISPLAY = 1;
    Event<> onRefresh;

    void queueRewardDisplay(TableBonusType bonusType, const RewardedItem& rewardedItem);
    static std::string getText(TableBonusType bonusType);

private:
    Task<> processQueue();
    void setRewardedItem(TableBonusType bonusType, const RewardedItem& rewardedItem);
    void setRewardTypeAndAmount(CurrencyType currency, int amount);

    Ref<Image> rewardImage;
    Ref<Text> rewardTextField, bonusTypeField;
    std::deque<std::pair<TableBonusType, RewardedItem>> queue;  // the first is on show
};

class GenericH2HEndGameAnimationController : public Component {
public:
    static void describe(TypeDescription<GenericH2HEndGameAnimationController>& type);
    static constexpr float DELAY_BEFORE_ANIMATION = 2;
    Event<> onGenericWin, onGenericLoss, onGenericTie;

    // Ends when the animation has played; cancelled when the HUD goes before that.
    Task<> startAnimate(std::shared_ptr<H2HMatchSession> h2HMatchSession);

private:
    Task<> play(Event<>* animation, Ref<AnimationAudioPlayer> transition, Ref<AnimationAudioPlayer> sound);

    Ref<AnimationAudioPlayer> winTransitionAudio, winAudio, loseTransitionAudio, loseAudio, tieTransitionAudio,
        tieAudio;
};
