/*
 * Fills both faces of a tour's card and turns it over. The front gets its texts at once in
 * setData, its stakes again after each VantelUpdatedEvent, and its two pictures when setDistance
 * first finds it near enough. The back costs nothing until TourCardFlip needs it: turn builds it
 * once from the config, which must have been set by then, and swaps the faces while the card
 * stands edgewise. Rows for rules, cues and tables are copies of template rows, made by addRow.
 */
#include "game/features/h2h/screens/tours/TourCard.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Looks.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Sprite.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "engine/types/EnumName.h"
#include "game/core/events/EventHub.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/features/guilds/widgets/GuildMatchPoints.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/features/h2h/widgets/TourWidgets.h"
#include "game/online/Current.h"
#include "game/online/config/VantelServiceApi.h"
#include "game/online/models/CueProgressionItem.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/TableItem.h"
#include "game/ui/framework/widgets/SmallWidgets.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/widgets/GameColors.h"
#include "game/ui/widgets/ItemLoaders.h"
#include "game/ui/widgets/WebImage.h"

namespace {

constexpr const char* trophySprite = "<sprite name=\"trophy\">";
constexpr const char* coinsSprite = "<sprite name=\"coins\">";
constexpr const char* tokensSprite = "<sprite name=\"tokens_h2h\">";

std::string amountOf(int amount, const char* sprite) { return localizedNumber(amount) + ' ' + sprite; }

std::string feeOf(int amount, const char* sprite) {
    return localized("tourselect.label.entry-fee", {{"value", amountOf(amount, sprite)}});
}

// Picks one text for a set of flags, so the order of the checks decides which rule is named. A
// call rule comes first, callAllShots before call8Ball, and takes a cushion rule along:
// callAllShots with cushionShotAll gives rules_call_all_and_cushion-shot_all. The two
// continueOnPocket flags are named only when no call or cushion rule is set.
std::string rulesKey(const Rules& rules) {
    if (rules.callAllShots || rules.call8Ball) {
        const std::string call = rules.callAllShots ? "rules_call_all" : "rules_call_8ball";
        if (rules.cushionShotAll) return call + "_and_cushion-shot_all";
        return rules.cushionShot8Ball ? call + "_and_cushion-shot_8ball" : call;
    }
    // Without a call rule the 8-ball cushion flag is asked first; in the branch above it is the
    // one for all shots.
    if (rules.cushionShot8Ball) return "rules_cushion-shot_8ball";
    if (rules.cushionShotAll) return "rules_cushion-shot_all";
    if (rules.continueOnPocket8BallAndFoul) return "rules_non-standard-8ballfoul";
    return rules.continueOnPocket8BallAndScratch ? "rules_non-standard-8ball" : "rules_standard";
}

// The copy lands beside its template, under the same parent. It is switched on explicitly, so the
// template itself can stay hidden in the layout.
template<class T>
T& addRow(const T& row) {
    T& added = *instantiate(row, row.object().parent());
    added.object().setActive(true);
    return added;
}

}  // namespace

// ---- the front ----

void TourCardCommonFront::describe(TypeDescription<TourCardCommonFront>& type) {
    using C = TourCardCommonFront;
    // All fields are required except the event startUnlock, which may go without a listener.
    type.name("TourCardCommonFront")
        .base<Component>()
        .field("looks", &C::looks, required)
        .field("scene", &C::scene, required)
        .field("tourLogo", &C::tourLogo, required)
        .field("tourNumber", &C::tourNumber, required)
        .field("tourTitle", &C::tourTitle, required)
        .field("description", &C::description, required)
        .field("unlockText", &C::unlockText, required)
        .field("trophies", &C::trophies, required)
        .field("winValue", &C::winValue, required)
        .field("looseValue", &C::looseValue, required)
        .field("prizeValue", &C::prizeValue, required)
        .field("entryFeeCoins", &C::entryFeeCoins, required)
        .field("entryFeeTokens", &C::entryFeeTokens, required)
        .field("enterButton", &C::enterButton, required)
        .field("progressBar", &C::progressBar, required)
        .field("startUnlock", &C::startUnlock);
}

// Fast-break tours bring their own description. For the others the text follows from the rules:
// with no flag set the key is tourselect.rules_standard.
std::string TourCardCommonFront::getDescriptionText(const H2HConfigItem& config) {
    if (config.tourType == TourType::fastbreak) return config.getFastBreakDescription();
    return localized("tourselect." + rulesKey(config.rules));
}

// config and isFriendTourSelection are stored first because showStakes reads them, both at the end
// of this method and later from the event.
void TourCardCommonFront::setData(std::shared_ptr<H2HConfigItem> tour, bool isUnlocked, bool isFriend) {
    config = std::move(tour);
    isFriendTourSelection = isFriend;
    looks->show("locked", !isUnlocked);
    tourNumber->setText(config->getTourNumber());
    tourTitle->setText(config->getTourTitle());
    description->setText(getDescriptionText(*config));
    unlockText->setText(
        localized("tourselect.label.locked",
                  {{"value", localizedNumber(config->trophiesRequiredToUnlock)}, {"icon", trophySprite}}));
    entryFeeCoins->setText(feeOf(config->getCoinCost(isFriend), coinsSprite));
    entryFeeTokens->setText(feeOf(config->tokenCost, tokensSprite));

    const int own = ownTrophiesIn(*config);
    // With 150 of 600 trophies the bar stands at 0.25. The max keeps a tour with maxTrophies 0
    // from dividing by zero.
    progressBar->setValue(static_cast<float>(own) / static_cast<float>(std::max(1, config->maxTrophies)));
    trophies->setText(formatText("{0:N0}<color=inkSoft>/{1:N0}</color>", own, config->maxTrophies));
    showStakes();
    // The coin multiplier and the loss-free state come from the service and can change while the
    // card is on view, so the stakes are worked out anew. The other texts stay as they are.
    EventHub::instance()->subscribe<VantelUpdatedEvent>(*this, [this](const auto&) { showStakes(); });
}

// Against a friend no trophies are won or lost and the coin multiplier is left out. Otherwise a
// purse of 500 with a multiplier of 2 shows 1000.
void TourCardCommonFront::showStakes() {
    auto& h2h = service<H2HServiceApi>();
    const bool isLossFree = isFriendTourSelection || config->trophiesLost == 0 || h2h.isZeroTrophiesLostInEffect();
    const int multiplier = isFriendTourSelection ? 1 : h2h.coinRewardMultiplier();
    winValue->setText(amountOf(isFriendTourSelection ? 0 : config->trophiesEarned, trophySprite));
    // The loss-free case has its own branch so that a loss of nothing reads 0 and not -0.
    looseValue->setText(isLossFree ? amountOf(0, trophySprite) : '-' + amountOf(config->trophiesLost, trophySprite));
    prizeValue->setText(amountOf(multiplier * config->getPurse(isFriendTourSelection), coinsSprite));
}

void TourCardCommonFront::setDistance(int cards) {
    looks->show("side", cards != 0);
    const int farthest = Screen::width() > Screen::height() ? 4 : 2;  // in sight, and one more
    // The distance is tested before the exchange, so a card too far away does not use up its one
    // load. On an upright screen a card at distance 3 is skipped with hasPictures still false, and
    // loads when it comes to 2.
    if (cards > farthest || std::exchange(hasPictures, true)) return;
    loadPicture(scene, "art/scenes/tour-" + std::to_string(config->tour)).forget();
    loadPicture(tourLogo, "Images/tourLogos/" + config->matchConfigId).forget();
}

// Image and path are taken by value because the coroutine outlives the call and its temporary
// strings. After the wait the image may be gone or the sprite missing; then nothing is changed.
Task<> TourCardCommonFront::loadPicture(Ref<Image> image, std::string path) {
    const std::shared_ptr<Sprite> sprite = co_await resources().loadAsync<Sprite>(path);
    if (image && sprite) image->setSprite(sprite);
}

// The closed look goes first, so whoever listens to startUnlock finds the card already open.
void TourCardCommonFront::unlock() {
    looks->remove("locked");
    startUnlock.raise();
}

TavButton* TourCardCommonFront::GetEnterButtonTavButton() const { return enterButton.get(); }

// ---- the back ----

void TourCuePrizeUIElement::describe(TypeDescription<TourCuePrizeUIElement>& type) {
    type.name("TourCuePrizeUIElement")
        .base<Component>()
        .field("rarityLabel", &TourCuePrizeUIElement::rarityLabel, required)
        .field("cueNameLabel", &TourCuePrizeUIElement::cueNameLabel, required)
        .field("cueImage", &TourCuePrizeUIElement::cueImage, required);
}

void TourCuePrizeUIElement::setData(const CueProgressionItem& cue) {
    // The name of the card type serves twice: as the end of a text key and as the name of the
    // colour theme.
    const std::string rarity = enumName(cue.cardType);
    rarityLabel->setText(localized("common." + rarity));
    rarityLabel->setColor(GameColors::getThemeByName(rarity).backgroundColor);
    cueNameLabel->setText(cue.getName());
    // The texts are in place at once; the picture follows when it has loaded.
    PoolUIUtil::loadCueSprite(cue.cueId).done(
        *this, [this](const std::shared_ptr<Sprite>& sprite) { cueImage->setSprite(sprite); });
}

void TourTableUIElement::describe(TypeDescription<TourTableUIElement>& type) {
    type.name("TourTableUIElement")
        .base<Component>()
        .field("rewardTableName", &TourTableUIElement::rewardTableName, required)
        .field("tableImage", &TourTableUIElement::tableImage, required);
}

void TourTableUIElement::setData(const TableItem& table) {
    rewardTableName->setText(table.getName());
    PoolUIUtil::loadTableImageSetDefaultOnFail(table.id, *tableImage).done();
}

void TourCardBack::describe(TypeDescription<TourCardBack>& type) {
    using C = TourCardBack;
    type.name("TourCardBack")
        .base<Component>()
        .field("title", &C::title, required)
        .field("rules", &C::rules, required)
        .field("guildPoints", &C::guildPoints, required)
        .field("onShowGuildPointsSection", &C::onShowGuildPointsSection)
        .field("emptyCueTextObject", &C::emptyCueTextObject, required)
        .field("headingTemplate", &C::headingTemplate, required)
        .field("bulletPointUIElementTemplate", &C::bulletPointUIElementTemplate, required)
        .field("tourCuePrizeUIElementTemplate", &C::tourCuePrizeUIElementTemplate, required)
        .field("tourTableUIElement", &C::tourTableUIElement, required);
}

// The order of the kinds is the order in which their headings and rows are added.
void TourCardBack::setData(const H2HConfigItem& tour) {
    title->setText(tour.getTourTitle());
    if (tour.tourType == TourType::fastbreak) {
        for (const char* const kind : {"rule", "penalties"}) addRules("tourselect-fastbreak", tour.tour, kind);
    } else {
        for (const char* const kind : {"win", "lose", "foul"}) addRules("tourselect-eightball", tour.tour, kind);
    }
    addRewards(tour.tour);
    showGuildPoints(tour);
}

// Without a club, or without an answer, the section stays hidden.
void TourCardBack::showGuildPoints(const H2HConfigItem& tour) {
    const auto show = [this](const std::optional<GuildLeagueSeason::PointsConfig::H2HPointMap>& points) {
        // The loss stands before the win, so 1 point for a loss and 3 for a win read 1 - 3. A win
        // worth 0 shows a single 0, whatever the loss gives.
        guildPoints->setText(!points            ? "--"
                             : points->win == 0 ? "0"
                                                : formatText("{0} - {1}", points->loss, points->win));
        // Raised after the text is set, so the section does not open with an old value.
        onShowGuildPointsSection.raise();
    };
    // The empty second handler takes up a failed request quietly, and the rest of the back is not
    // affected.
    guildPointsOfTour(tour.tourType, tour.tour).toPromise().done(*this, show, [] {});
}

// The texts are numbered from 1, up to the first gap. Without any there is no heading either.
void TourCardBack::addRules(const std::string& section, int tour, const std::string& kind) {
    // For the eight-ball section, tour 3 and kind win the first key is
    // tourselect-eightball.tour-3-win-1. If numbers 1, 2 and 4 have texts, only 1 and 2 are shown.
    const auto keyOf = [&](int number) { return formatText("{0}.tour-{1}-{2}-{3}", section, tour, kind, number); };
    for (int number = 1; LocManager::instance()->hasTranslation(keyOf(number)); ++number) {
        // The heading is made before the first row, and only once a first text is known to exist.
        // It goes under rules, while the rows go under the parent of their own template.
        if (number == 1) {
            Object& heading = *instantiate(*headingTemplate, rules.get());
            heading.setActive(true);
            heading.getComponentInChildren<Text>(true)->setText(localized("tourselect.heading-" + kind));
        }
        addRow(*bulletPointUIElementTemplate).SetText(localized(keyOf(number)));
    }
}

void TourCardBack::addRewards(int tour) {
    // One catalogue serves both loops, so cues and tables come from the same state of the game
    // data.
    const auto catalogue = currentGameData();
    for (const auto& [id, levels] : catalogue->cueProgressionConfig) {
        // The first level alone decides where a cue is found, and it is also the one shown. The
        // test for empty has to come first, since front() on an empty list is undefined.
        if (levels.empty() || levels.front()->metadata.foundInTour != tour) continue;
        addRow(*tourCuePrizeUIElementTemplate).setData(*levels.front());
        // One cue is enough to hide the note about having none. Tables do not touch it.
        emptyCueTextObject->setActive(false);
    }
    // tourTableUIElement is itself the template here: each table gets a copy of it.
    for (const auto& [id, table] : catalogue->tables)
        if (table->metadata.foundInTour == tour) addRow(*tourTableUIElement).setData(*table);
}

void TourCardFlip::describe(TypeDescription<TourCardFlip>& type) {
    type.name("TourCardFlip")
        .base<Component>()
        .field("backTemplate", &TourCardFlip::backTemplate, required)
        .field("backHolder", &TourCardFlip::backHolder, required)
        .field("looks", &TourCardFlip::looks, required)
        .operation("turn", &TourCardFlip::turn);
}

// The flag makes repeated calls harmless, so this may also run ahead of the first turn. config
// must be set, as it is dereferenced here.
void TourCardFlip::loadRulesAndRewards() {
    if (std::exchange(rewardInfoLoaded, true)) return;
    instantiate(backTemplate, backHolder.get())->getComponent<TourCardBack>()->setData(*config);
}

void TourCardFlip::turn() {
    // A press during the first half of a turn is ignored; otherwise a second swap would be
    // scheduled and bring the old face back.
    if (looks->shows("edgewise")) return;
    // Built before the turn starts, so that the back is filled when the faces change.
    loadRulesAndRewards();
    looks->add("edgewise");
    // Waits as long as the looks give in seconds, so the faces change when the card has reached
    // its edge.
    delayedCall(*this, looks->seconds, [this] { swapFaces(); });
}

void TourCardFlip::swapFaces() {
    // Toggling serves both directions. Taking edgewise away lets the card open out again and makes
    // turn accept the next press.
    looks->show("turned", !looks->shows("turned"));
    looks->remove("edgewise");
}
