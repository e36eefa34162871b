/*
 * Fills one player's column with name, picture, trophies, coins, ball and cue, and the header with
 * the tour's logo, scene and titles. setUserInfo ties a column to its player: it hands the id to
 * the chat bubbles and shows the trophies, then waits for the name and picture. From the first
 * frame on, chat messages reach the bubbles through subscriptions to two event buses. The counting
 * methods start from an amount that was set earlier, so the matching setter has to come first.
 */
#include "game/features/h2h/screens/MatchupColumnController.h"

#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/events/EventBusRef.h"
#include "game/core/events/EventHub.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/features/friends/api/SocialUserInfo.h"
#include "game/features/h2h/api/H2HEvents.h"
#include "game/features/inventory/api/InventoryServiceApi.h"
#include "game/online/models/CueBallProgressionItem.h"
#include "game/online/models/CueProgressionItem.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/table/hud/AIChatController.h"
#include "game/table/hud/H2HChatBubble.h"
#include "game/ui/widgets/ItemLoaders.h"
#include "game/ui/widgets/ProfilePicController.h"
#include "game/ui/widgets/UIUtil.h"
#include "game/ui/widgets/UserInfoManager.h"
#include "game/ui/widgets/WebImage.h"

namespace {

using Column = MatchupColumnController;

InventoryServiceApi& inventoryService() { return service<InventoryServiceApi>(); }

// Nine-ball has a single scene whatever the tour's number; otherwise tour 3 gives
// "art/scenes/tour-3".
std::string sceneOf(const H2HConfigItem& tour) {
    if (tour.tourType == TourType::nineball) return "art/scenes/nine-ball";
    return "art/scenes/tour-" + std::to_string(tour.tour);
}

}  // namespace

// ---- MatchupColumnController ----

void MatchupColumnController::describe(TypeDescription<MatchupColumnController>& type) {
    type.name("MatchupColumnController")
        .base<Component>()
        .field("userNameField", &Column::userNameField, required)
        .field("userPicAndTrophy", &Column::userPicAndTrophy, required)
        .field("trophiesField", &Column::trophiesField, required)
        .field("userCoinField", &Column::userCoinField)
        .field("cueBallName", &Column::cueBallName)
        .field("cueName", &Column::cueName)
        .field("cueBallImage", &Column::cueBallImage)
        .field("cueImage", &Column::cueImage)
        .field("chatBubble", &Column::chatBubble)
        .field("actionBubble", &Column::actionBubble);
}

void MatchupColumnController::onFirstFrame() {
    // Messages from this bus go to both bubbles, those of the computer opponent below only to
    // chatBubble. A template may leave out either bubble, hence the tests.
    EventHub::instance()->subscribe<H2HChatMessagesUpdatedEvent>(*this, [this](const auto& event) {
        for (const Ref<H2HChatBubble>& bubble : {chatBubble, actionBubble})
            if (bubble) bubble->showNewMessageInList(event.chatMessages);
    });
    EventBusRef::instance()->eventBus().subscribe<H2HAIChatMessagesUpdatedEvent>(*this, [this](const auto& event) {
        if (chatBubble) chatBubble->showNewMessageInList(event.chatMessage);
    });
}

Task<MatchupColumnController::Info> MatchupColumnController::setUserInfo(std::string id, int totalTrophies) {
    userId = id;
    // The bubbles get the id even if it is empty and the call fails just below.
    for (const Ref<H2HChatBubble>& bubble : {chatBubble, actionBubble})
        if (bubble) bubble->setUserId(id);
    if (id.empty()) throw NonFatalException("Failed to set setUserInfo because userId is null or empty.");
    // Shown before the wait, since the number is already known.
    setTrophyAmount(totalTrophies);
    const Info info = co_await UserInfoManager::instance()->getSocialUserInfoData(id);
    // The column may have been destroyed during the wait, and its fields mustn't be touched then.
    if (!isAlive()) throw CancelledException();
    // Text reads markup such as color tags, so a name that contains some is escaped to appear as
    // it was written.
    userNameField->setText(Text::escape(info->name));
    userPicAndTrophy->setUserDetails(*info);
    co_return info;
}

void MatchupColumnController::setEquipment(const InventoryBag& bag) {
    setBall(bag.selectedCueBallId);
    // Not waited for: the cue's picture appears when it has loaded.
    setCue(bag.selectedCueId).forget();
}

void MatchupColumnController::setBall(const std::string& cueBallId) {
    // A ball that the inventory doesn't know leaves the name as it was, but its image is still
    // asked for.
    const auto ball = inventoryService().getCueBallProgressionItem(cueBallId);
    if (ball && cueBallName) cueBallName->setText(ball->getName());
    if (cueBallImage) PoolUIUtil::loadCueBallImageSetDefaultOnFail(cueBallId, *cueBallImage).done();
}

// The id is taken by value, because the coroutine may outlive the caller's string while the sprite
// loads. The name is set before that wait.
Task<> MatchupColumnController::setCue(std::string cueId) {
    const auto cue = inventoryService().getCueProgressionItem(cueId, InventoryCue::DEFAULT_LEVEL);
    if (cue && cueName) cueName->setText(cue->getName());
    try {
        const auto sprite = co_await PoolUIUtil::loadCueSprite(cueId);
        if (cueImage) cueImage->setSprite(sprite);
    } catch (const Exception&) {
        // its name is enough
    }
}

void MatchupColumnController::setCoinAmount(std::int64_t coins) {
    // Kept as a number because deductCoins needs it as the start of its count.
    userCoinAmount = coins;
    userCoinField->setText(localizedNumber(coins));
}

void MatchupColumnController::deductCoins(std::int64_t coins) {
    // With 1000 set and 250 deducted, the text runs from 1000 to 750. The start is whatever
    // setCoinAmount stored last.
    UIUtil::tweenBetweenValues(userCoinAmount, userCoinAmount - coins, 1, *userCoinField, "{0}");
}

void MatchupColumnController::setTrophyAmount(int amount) { userPicAndTrophy->setTrophyCount(amount); }
// Switches off the parent object, so whatever stands beside the number under it disappears as
// well.
void MatchupColumnController::hideTrophies() { trophiesField->object().parent()->setActive(false); }

void MatchupColumnController::setTrophyChange(int delta, float seconds) {
    // The start is the amount held by userPicAndTrophy, so setTrophyAmount has to come first. The
    // end never falls below 0: 3 shown with a change of -5 counts down to 0.
    const int shown = userPicAndTrophy->trophyAmount();
    UIUtil::tweenBetweenValues(shown, std::max(shown + delta, 0), seconds, *trophiesField, "{0}");
}

// ---- MatchupHeader ----

void MatchupHeader::describe(TypeDescription<MatchupHeader>& type) {
    type.name("MatchupHeader")
        .base<Component>()
        .field("tourLogo", &MatchupHeader::tourLogo, required)
        .field("scene", &MatchupHeader::scene, required)
        .field("tourTitle", &MatchupHeader::tourTitle, required)
        .field("tourNumber", &MatchupHeader::tourNumber, required);
}

void MatchupHeader::show(const H2HConfigItem& tour) {
    const bool isNineBall = tour.tourType == TourType::nineball;
    tourTitle->setText(tour.getTourTitle());
    // Nine-ball shows a fixed subtitle in place of a tour number.
    tourNumber->setText(isNineBall ? localized("tourselect.subtitle-nine-ball") : tour.getDistinctTourNumber());
    // Logos are named after the match's config id, scenes after the tour's number, so a new tour
    // needs an image under each.
    tourLogo->setResourceImageDefaultOnFail("Images/tourLogos/" + (isNineBall ? "nine-ball" : tour.matchConfigId))
        .done();
    scene->setResourceImageDefaultOnFail(sceneOf(tour)).done();
}
