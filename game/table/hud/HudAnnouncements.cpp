/*
 * Shows messages, bonus rewards and the end of a match, by three components that don't depend on
 * each other. The first two work from a queue: its front entry is the one in progress, the entry
 * that finds the queue empty starts the loop, and the loop ends when nothing is left. The third
 * has no queue; it picks one of three outcomes and plays its event and sounds after fixed waits.
 * The waits hang on the component's life token, so none of them carries on with a HUD that is
 * gone.
 */
#include "game/table/hud/HudAnnouncements.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Text.h"
#include "engine/motion/Animator.h"
#include "engine/types/TypeDescription.h"
#include "game/core/sound/SoundManager.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/NumberExtensions.h"
#include "game/features/h2h/api/H2HMatchSession.h"
#include "game/ui/toolkit/AnimationAudioPlayer.h"
#include "game/ui/widgets/UISpriteManager.h"

// ---- CommonGameMessageController ----

void CommonGameMessageController::describe(TypeDescription<CommonGameMessageController>& type) {
    type.name("CommonGameMessageController")
        .base<Component>()
        .field("positiveMessage", &CommonGameMessageController::positiveMessage, required)
        .field("negativeMessage", &CommonGameMessageController::negativeMessage, required);
}

void CommonGameMessageController::setMessage(const MessageInfo& info) {
    if (info.message.empty()) return;
    messageQueue.push_back(info);
    // A size of one means that the queue was empty and no loop is running. With more, the running
    // loop gets to the new message by itself, and a second loop would show two at once.
    if (messageQueue.size() == 1) showQueue().forget();
}

Task<> CommonGameMessageController::showQueue() {
    // The message leaves the queue only after its time on show. If it were popped earlier,
    // setMessage could find the queue empty meanwhile and start another loop.
    for (; !messageQueue.empty(); messageQueue.pop_front()) {
        const MessageInfo info = messageQueue.front();
        // The delay counts from when the message reaches the front, not from when it was queued.
        // Two messages queued together, each with a delay of 1, appear after about 1 and 4
        // seconds: 1 + 2 on show + 1.
        if (info.delay > 0) co_await seconds(info.delay, TimeKind::unscaled, lifeToken());
        const Ref<Animator> banner = info.isNegative ? negativeMessage : positiveMessage;
        banner->getComponentInChildren<Text>(true)->setText(info.message);
        banner->setBool("on", true);
        onShowing.raise(true);
        co_await seconds(secondsShown, TimeKind::unscaled, lifeToken());
        banner->setBool("on", false);
        onShowing.raise(false);
    }
}

// ---- HudRewardController ----

void HudRewardController::describe(TypeDescription<HudRewardController>& type) {
    type.name("HudRewardController")
        .base<Component>()
        .field("rewardImage", &HudRewardController::rewardImage, required)
        .field("rewardTextField", &HudRewardController::rewardTextField, required)
        .field("bonusTypeField", &HudRewardController::bonusTypeField, required)
        .field("onRefresh", &HudRewardController::onRefresh);
}

std::string HudRewardController::getText(TableBonusType bonusType) {
    switch (bonusType) {
        case TableBonusType::pocket:
            return localized("table.bonus.pocket");
        case TableBonusType::felt:
            return localized("table.bonus.felt");
        case TableBonusType::bumper:
            return localized("table.bonus.bumper");
        default:
            return localized("common.unknown");
    }
}

void HudRewardController::queueRewardDisplay(TableBonusType bonusType, const RewardedItem& rewardedItem) {
    queue.emplace_back(bonusType, rewardedItem);
    // As with the messages, only the entry that finds the queue empty starts the loop.
    if (queue.size() == 1) processQueue().forget();
}

Task<> HudRewardController::processQueue() {
    for (; !queue.empty(); queue.pop_front()) {
        setRewardedItem(queue.front().first, queue.front().second);
        // The entry stays in front during the wait, so a reward that comes meanwhile queues up
        // behind it. Nothing is cleared afterwards: the last reward keeps its text and image until
        // the next one.
        co_await seconds(MIN_DELAY_BEFORE_NEXT_REWARD_DISPLAY, TimeKind::scaled, lifeToken());
    }
}

// When there are several currencies, the last one stays.
void HudRewardController::setRewardedItem(TableBonusType bonusType, const RewardedItem& item) {
    using enum CurrencyType;
    bonusTypeField->setText(getText(bonusType));
    // The order decides which currency stays: with both tickets and premium, the tickets are set
    // first and premium overwrites them at once, and onRefresh is raised twice.
    const std::pair<CurrencyType, int> amounts[] = {
        {Tickets, item.tickets},
        {TicketsH2H, item.ticketsH2H},
        {TicketsBattle, item.ticketsBattle},
        {TicketsTournament, item.ticketsTournament},
        {Premium, item.premium},
        {Virtual, item.virtualCoins},
        {RewardSeasonPoints, item.rewardSeasonPoints},
        {CheckpointChallengeToken, item.checkpointChallengeToken},
        {LuckyShots, item.luckyShots},
        {GuildPoints, item.guildPoints},
    };
    // When all amounts are zero, just the bonus type changes; the former amount and image stay and
    // onRefresh isn't raised.
    for (const auto& [currency, amount] : amounts)
        if (amount != 0) setRewardTypeAndAmount(currency, amount);
}

void HudRewardController::setRewardTypeAndAmount(CurrencyType currency, int amount) {
    // A negative amount passes the test for zero and comes here: it gets no text, but still its
    // image and the refresh.
    rewardTextField->setText(amount < 1 ? "" : "+" + toBigRounded(amount));
    if (auto* const sprites = UISpriteManager::instance())
        rewardImage->setSprite(sprites->getSpriteByCurrencyType(currency));
    onRefresh.raise();
}

// ---- GenericH2HEndGameAnimationController ----

void GenericH2HEndGameAnimationController::describe(TypeDescription<GenericH2HEndGameAnimationController>& type) {
    using C = GenericH2HEndGameAnimationController;
    type.name("GenericH2HEndGameAnimationController")
        .base<Component>()
        .field("onGenericWin", &C::onGenericWin)
        .field("onGenericLoss", &C::onGenericLoss)
        .field("onGenericTie", &C::onGenericTie)
        .field("winTransitionAudio", &C::winTransitionAudio)
        .field("winAudio", &C::winAudio)
        .field("loseTransitionAudio", &C::loseTransitionAudio)
        .field("loseAudio", &C::loseAudio)
        .field("tieTransitionAudio", &C::tieTransitionAudio)
        .field("tieAudio", &C::tieAudio);
}

Task<> GenericH2HEndGameAnimationController::startAnimate(std::shared_ptr<H2HMatchSession> session) {
    if (auto* const sound = SoundManager::instance()) sound->stopAllLoopingSfx(0);
    // The outcome is read here, before the waits in play, so a later change to the session doesn't
    // alter which animation is played. What is neither a tie nor a win counts as a loss.
    if (session->didMatchEndInTie()) return play(&onGenericTie, tieTransitionAudio, tieAudio);
    if (session->didLocalUserWinMatch()) return play(&onGenericWin, winTransitionAudio, winAudio);
    return play(&onGenericLoss, loseTransitionAudio, loseAudio);
}

Task<> GenericH2HEndGameAnimationController::play(Event<>* animation, Ref<AnimationAudioPlayer> transition,
                                                  Ref<AnimationAudioPlayer> sound) {
    // The whole takes about 2 + 1.2 + 0.9 = 4.1 seconds, in unscaled time. The last wait leaves
    // room for the second sound before the task ends; a sound that isn't set is skipped, but its
    // wait remains.
    co_await seconds(DELAY_BEFORE_ANIMATION, TimeKind::unscaled, lifeToken());
    animation->raise();
    if (transition) transition->playClip();
    co_await seconds(1.2f, TimeKind::unscaled, lifeToken());
    if (sound) sound->playClip();
    co_await seconds(0.9f, TimeKind::unscaled, lifeToken());
}
