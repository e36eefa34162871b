/*
 * Plays the show of an opened case. Each revealed part goes through `noteUnlock` once, then onto
 * the big card and into the list of review cards; `revealAll` skips the big card and moves the
 * whole list into the summary. What a part unlocks is collected in `unlocked`, and each call of
 * `onExit` takes one entry from it, loads its model or picture and announces it. When none is
 * left, `onExitPressed` is raised. A prize claimed by video later joins the same path, so it too
 * can add something to unlock.
 */
#include "game/features/rewards/screens/OpenCaseSceneManager.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Text.h"
#include "engine/motion/Animator.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/collections/Collections.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/features/inventory/api/Equipment.h"
#include "game/features/inventory/api/InventoryServiceApi.h"
#include "game/features/inventory/widgets/CueItemController.h"
#include "game/features/rewards/screens/MysteryRewardController.h"
#include "game/online/Current.h"
#include "game/online/assets/AssetManager.h"
#include "game/online/models/BagTypeUtil.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/ui/widgets/GameColors.h"
#include "game/ui/widgets/ItemLoaders.h"

namespace {

constexpr float cardFlightSeconds = 0.45f, rareFlightSeconds = 1.05f, tintSeconds = 0.3f;
constexpr Color lampColor = colorOfBytes(0xFFB85CFF);

std::shared_ptr<InventoryCue> ownCue(const std::string& cueId) {
    return getOrDefault(currentUser()->inventory->cues, cueId);
}

// Once for each cue: when his cards are enough to take it into his hands.
bool noteFirstFind(const std::string& cueId) {
    // True only if the cue is still locked, its upgrade is affordable, and its id isn't yet in the
    // saved list. The id is stored at once, so a second pack of the same cue, now or in a later
    // session, gives false.
    const auto cue = ownCue(cueId);
    std::vector<std::string>& found = editableClientSettings().firstTimeCueUnlock;
    if (!InventoryServiceApi::isInventoryCueUpgradeableAndAffordable(cue) || !cue->isLocked() || holds(found, cueId))
        return false;
    found.push_back(cueId);
    saveClientSettings();
    return true;
}

// The yellow of what is epic would look olive in the dark room.
Color lightOf(const RewardPart& part) { return part.rarity() == CardType::epic ? lampColor : part.color(); }

bool isRareFind(const RewardPart& part, bool isNew) { return isNew || part.rarity() == CardType::epic; }

// Cues, then parts, then tables.
int placeInShow(const RewardPart& part) {
    // Whatever is no table pack counts as a cue here, as only cues and tables get into `unlocked`.
    const auto* const pack = part.as<TablePack>();
    return !pack ? 0 : pack->tablePartType ? 1 : 2;
}

void empty(Object& holder) {
    while (holder.childCount() > 0) {
        // The child is detached before it is destroyed, so `childCount` falls in each round and
        // the loop ends, whenever the destruction itself takes place.
        Object* const child = holder.child(0);
        child->setParent(nullptr, false);
        destroy(child);
    }
}

}  // namespace

void OpenCaseSceneManager::describe(TypeDescription<OpenCaseSceneManager>& type) {
    using C = OpenCaseSceneManager;
    type.name("OpenCaseSceneManager")
        .base<Component>()
        .field("looks", &C::looks, required)
        .field("animator", &C::animator, required)
        .field("boxTarget", &C::boxTarget, required)
        .field("lidTarget", &C::lidTarget, required)
        .field("scrollContainer", &C::scrollContainer, required)
        .field("summaryContainer", &C::summaryContainer, required)
        .field("cueParent", &C::cueParent, required)
        .field("tableParent", &C::tableParent, required)
        .field("reviewStrip", &C::reviewStrip, required)
        .field("rewardController", &C::rewardController, required)
        .field("openCaseRewardTemplate", &C::openCaseRewardTemplate, required)
        .field("caseNameLabel", &C::caseNameLabel, required)
        .field("titleLabel", &C::titleLabel, required)
        .field("rewardsRemainingLabel", &C::rewardsRemainingLabel, required)
        .field("itemTypeUnlockHeadline", &C::itemTypeUnlockHeadline, required)
        .field("itemNameUnlockHeadline", &C::itemNameUnlockHeadline, required)
        .field("tablePartImage", &C::tablePartImage, required)
        .field("cueComparison", &C::cueComparison, required)
        .field("lights", &C::lights)
        .field("onExitPressed", &C::onExitPressed)
        .operation("onExit", &C::onExit);
}

// ---- the case ----

void OpenCaseSceneManager::setBagType(std::optional<BagType> bagType) {
    // Without a bag type the case borrows the model of a pin bag, but its label reads as plain
    // rewards.
    const BagType model = bagType.value_or(BagType::pin);
    instantiate(resources().load<Template>(PoolUIUtil::getBoxPathForCase(model)), boxTarget.get());
    instantiate(resources().load<Template>(PoolUIUtil::getLidPathForCase(model)), lidTarget.get());
    setState("waiting");
    caseNameLabel->setText(bagType ? BagTypeUtil::getBagTypeDisplayName(*bagType) : localized("opencase.rewards"));
}

void OpenCaseSceneManager::setItemsReceived(int count) {
    // One item has its own wording. With none the title is blank instead of announcing zero.
    const char* const key = count == 1 ? "opencase.you-received-one" : "opencase.you-received";
    titleLabel->setText(count > 0 ? localized(key, {{"numItems", localizedNumber(count)}}) : "");
}

void OpenCaseSceneManager::setRewardsRemaining(int count, bool isEmpty) {
    rewardsRemainingLabel->setText(localized("opencase.items-remaining", {{"numItems", localizedNumber(count)}}));
    // The two arguments can disagree: with only a video prize left, `count` is 0 and `isEmpty` is
    // false, so the counter hides while the case still looks full.
    looks->show("counting", count > 0);
    setState(isEmpty ? "empty" : "full");
}

void OpenCaseSceneManager::setFailed() { setState("failed"); }

void OpenCaseSceneManager::setState(const char* look) {
    // Exactly the named look stays on. The `string_view` makes this a comparison of the text, not
    // of pointers.
    for (const std::string_view state : {"waiting", "full", "empty", "failed"})
        looks->show(std::string(state), state == look);
}

void OpenCaseSceneManager::playOpenCaseAnim() {
    looks->add("opened");
    animator->setTrigger("open");
}

void OpenCaseSceneManager::tintLights(Color color) {
    for (const Ref<Graphic>& light : lights) {
        // An earlier tint would otherwise pull the light towards its old colour at the same time.
        // The alpha is kept from the light, so only the hue changes.
        killTweensOf(*light);
        tween(*light, &Graphic::color, &Graphic::setColor, Color{color.r, color.g, color.b, light->color().a},
              tintSeconds);
    }
}

// ---- its cards ----

void OpenCaseSceneManager::revealItem(const RewardPart& part) {
    // Asked once and handed to both cards, because asking again about the same cue would give
    // false and would drop the mark of a new find.
    const bool isNew = noteUnlock(part);
    showOnBigCard(part, isNew);
    addReviewCard(part, isNew);
    // The big card flies longer for a rare find, so its review card is told to come later too.
    reviewCards.back()->getComponent<Animator>()->setBool("late", isRareFind(part, isNew));
    // The strip scrolls to its end, where the new card has just been added.
    tween(*reviewStrip, &ScrollView::horizontalNormalizedPosition, &ScrollView::setHorizontalNormalizedPosition, 1,
          tintSeconds, {.delay = tintSeconds});
}

void OpenCaseSceneManager::revealAll(const std::vector<RewardPart>& parts) {
    for (const RewardPart& part : parts) addReviewCard(part, noteUnlock(part));
    // This runs over earlier cards as well as the new ones, so those already revealed by single
    // taps move into the summary with the rest.
    for (const auto& card : reviewCards) {
        card->object().setParent(summaryContainer.get(), false);
        card->getComponent<Looks>()->add("large");
        // The prize goes to the front of the summary.
        if (card->rewardItem()->as<RewardPart::Prize>()) card->object().setSiblingIndex(0);
    }
    looks->add("opened");
    looks->add("summary");
    animator->setTrigger("openAll");
    tintLights(lampColor);
}

bool OpenCaseSceneManager::noteUnlock(const RewardPart& part) {
    const auto* const cue = part.as<CueCardPack>();
    const auto* const table = part.as<TablePack>();
    // A cue counts by its first find. A table pack counts when this part completes it, unless it
    // is a bonus for a table.
    const bool isNew = cue ? noteFirstFind(cue->cue) : table && !table->tableBonusType && part.completes();
    // `upper_bound` keeps the show sorted and puts equals in order of arrival: with places 0, 1, 2
    // waiting, another part (1) lands between the 1 and the 2.
    if (isNew) unlocked.insert(std::ranges::upper_bound(unlocked, placeInShow(part), {}, placeInShow), part);
    return isNew;
}

void OpenCaseSceneManager::showOnBigCard(const RewardPart& part, bool isNew) {
    const bool isRare = isRareFind(part, isNew);
    rewardController->setData(part, [this](const RewardedItem& won) { onClaimingAdReward(won); });
    rewardController->markAsNew(isNew);
    // The count starts when the card's flight is over and lasts a tenth of a second for each item,
    // within limits: 3 items take 0.3 seconds, 25 take 1 second, a single one 0.1.
    rewardController->rollUp(isRare ? rareFlightSeconds : cardFlightSeconds,
                             std::clamp(0.1f * static_cast<float>(part.count()), 0.1f, 1.0f));
    // A new find or an epic part gets the longest entrance, whatever its rarity; a rare one that
    // isn't new gets the middle one.
    animator->setTrigger(isRare ? "rareCard" : part.rarity() == CardType::rare ? "goodCard" : "card");
    tintLights(lightOf(part));
}

// It joins the list when the big card has turned.
void OpenCaseSceneManager::addReviewCard(const RewardPart& part, bool isNew) {
    MysteryRewardController& card = *instantiate(*openCaseRewardTemplate, scrollContainer.get());
    card.object().setActive(true);
    card.setData(part, [this](const RewardedItem& won) { onClaimingAdReward(won); });
    card.markAsNew(isNew);
    reviewCards.emplace_back(&card);
}

// Whichever of its two cards he has tapped, the prize turns into its reward on both.
void OpenCaseSceneManager::onClaimingAdReward(const RewardedItem& won) {
    const std::vector<RewardPart> parts = RewardPart::allOf(won);
    // If nothing came, or again a prize, both cards stay as they are.
    if (parts.empty() || parts.front().as<RewardPart::Prize>()) return;
    const RewardPart& reward = parts.front();
    const bool isNew = noteUnlock(reward);
    const auto showsPrize = [](const Ref<MysteryRewardController>& card) {
        return card->rewardItem() && card->rewardItem()->as<RewardPart::Prize>();
    };
    // The big card may already show a later part, and then only the review card changes. In the
    // summary the big card isn't used, so it is left alone there.
    if (showsPrize(rewardController) && !looks->shows("summary")) showOnBigCard(reward, isNew);
    if (const auto review = std::ranges::find_if(reviewCards, showsPrize); review != reviewCards.end()) {
        (*review)->setData(reward);
        (*review)->markAsNew(isNew);
        (*review)->getComponent<Animator>()->setTrigger("refresh");
    }
}

// ---- what was unlocked ----

void OpenCaseSceneManager::onExit() {
    // A tap while the next thing is still loading is ignored; it would take a second entry from
    // `unlocked` and start two shows at once.
    if (isChangingShow) return;
    if (unlocked.empty()) return onExitPressed.raise();
    // Copied before the pop, which destroys the entry in the queue.
    const RewardPart next = unlocked.front();
    unlocked.pop_front();
    displayUnlocked(next).forget();
}

Task<> OpenCaseSceneManager::displayUnlocked(RewardPart part) {
    CrashManager::leaveBreadcrumb("Showing what a case has unlocked: " + part.name());
    isChangingShow = true;
    looks->add("fetching");
    bool isShown = true;
    try {
        if (const auto* const cue = part.as<CueCardPack>())
            co_await displayUnlockedCue(cue->cue);
        else if (part.as<TablePack>()->tablePartType)
            co_await displayUnlockedTableItem(part);
        else
            co_await displayUnlockedTable(*part.as<TablePack>());
    } catch (const Exception&) {
        isShown = false;  // its download has failed; he owns it all the same
    }
    // The stage may have been destroyed during the wait, and then none of its members may be
    // touched.
    if (!isAlive()) co_return;
    // This has to be cleared before `onExit` below, which returns at once while it is set.
    isChangingShow = false;
    looks->remove("fetching");
    if (isShown)
        tintLights(part.rarity() ? lightOf(part) : lampColor);
    else
        onExit();
}

Task<> OpenCaseSceneManager::displayUnlockedCue(std::string cueId) {
    const auto cue = ownCue(cueId);
    // The unlock is requested before the model is loaded, so a failed download doesn't hold it
    // back.
    service<InventoryServiceApi>().unlockCueIfLocked(cue);
    empty(*cueParent);
    co_await PoolUIUtil::loadCueIntoTransform(cueId, cueParent);
    cueComparison->SetCueId(cueId);
    announce("open-case.unlocked-cue", cue->config->getName(), "newCue");
}

Task<> OpenCaseSceneManager::displayUnlockedTableItem(RewardPart part) {
    const auto picture = co_await part.picture();
    if (!isAlive()) co_return;
    // Thrown so that `displayUnlocked` passes over this part instead of showing an empty frame.
    if (!picture) throw Exception("There is no picture of " + part.name());
    tablePartImage->setSprite(picture);
    announce("open-case.unlocked-table-part", part.name(), "newTablePart");
}

Task<> OpenCaseSceneManager::displayUnlockedTable(TablePack pack) {
    const auto table = TableItemReward("", pack).tableItem();
    // A table whose asset is `Oak` is loaded from `PoolTables/Oak8Foot/EntireTable`.
    const std::string path = "PoolTables/" + table->asset + "8Foot/EntireTable";
    const auto model = co_await AssetManager::instance()->loadAssetAsyncOrThrow<Template>(
        AssetManager::constructAssetPath(false, path, AssetManager::templateExtension));
    if (!isAlive()) co_return;
    if (!model) throw Exception("There is no model " + path);
    // The previous table is removed only now, when the new model is there to take its place.
    empty(*tableParent);
    instantiate(model, tableParent.get())->findChild("Shadow")->setActive(false);
    announce("open-case.unlocked-table", table->getName(), "newTable");
}

void OpenCaseSceneManager::announce(const char* what, const std::string& name, const char* look) {
    // Called last by each of the three shows, when their content is in place, so headline, look
    // and animation change together.
    itemTypeUnlockHeadline->setText(localized(what));
    itemNameUnlockHeadline->setText(name);
    looks->setLook(std::string("showcase ") + look);
    animator->setTrigger("showcase");
}
