/*
 * Runs the pause menu and the page of tour rules that it can open. The caller's load data decides
 * what the menu offers: its actions are kept in a member on loading, set the buttons up, and are
 * called when these are pressed. For the rules the menu calls the given action or opens a modal,
 * passing on the tour's config. The rules page turns that config into keys for localized texts and
 * adds a bullet to a region for each text found.
 */
#include "game/table/hud/InGamePauseMenuUIController.h"

#include "engine/canvas/Text.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/NumberedTexts.h"
#include "game/features/battles/api/TemplatePaths.h"
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/online/Current.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/widgets/SmallWidgets.h"
#include "game/ui/toolkit/TavButton.h"

// ---- InGamePauseMenuUIController ----

void InGamePauseMenuUIController::describe(TypeDescription<InGamePauseMenuUIController>& type) {
    using C = InGamePauseMenuUIController;
    type.name("InGamePauseMenuUIController")
        .base<UIScreen>()
        .field("title", &C::title, required)
        .field("forfeitButton", &C::forfeitButton, required)
        .field("retryButton", &C::retryButton, required)
        .field("rulesButton", &C::rulesButton, required)
        .field("retryButtonQuantity", &C::retryButtonQuantity, required)
        .operation("onForfeit", &C::onForfeit)
        .operation("onRetry", &C::onRetry)
        .operation("onRules", &C::onRules);
}

void InGamePauseMenuUIController::afterLoad() {
    UIScreen::afterLoad();
    // Without load data the defaults hold: forfeit and retry are hidden, and the rules can't be
    // pressed.
    if (const auto* const given = optionalLoadData<LoadData>()) data = *given;
    const bool hasClock = data.ConfigItem || data.isBattleRoyale;
    if (hasClock) title->setText(localized("pause.title-online"));
    forfeitButton->object().setActive(data.ForfeitAction != nullptr);
    retryButton->object().setActive(data.RetryAction != nullptr);
    retryButtonQuantity->setText(std::to_string(data.TicketCost));
    // These are the same three cases that onRules tells apart. Its last branch doesn't test for a
    // battle, so a button enabled in a further case would open the battle rules.
    rulesButton->setInteractable(data.RulesAction || data.ConfigItem || data.isBattleRoyale);
}

// The action is called untested, since the button is active only when there is one. Unlike a
// retry, this doesn't close the menu itself.
void InGamePauseMenuUIController::onForfeit() { data.ForfeitAction(); }

void InGamePauseMenuUIController::onRetry() {
    data.RetryAction();
    dismiss();
}

void InGamePauseMenuUIController::onRules() {
    // The order matters: an action goes before the config, and the config before the battle rules,
    // even when several are given.
    if (data.RulesAction) return data.RulesAction();
    if (data.ConfigItem) return openModal(TemplatePaths::InGameH2HRules, data.ConfigItem);
    openModal(TemplatePaths::BattleRulesModal);
}

// Its switches change the settings in memory only.
void InGamePauseMenuUIController::onDestroy() {
    // They are saved here, once, whichever way the menu is closed.
    UIScreen::onDestroy();
    saveClientSettings();
}

// ---- InGameH2HRules ----

void InGameH2HRules::describe(TypeDescription<InGameH2HRules>& type) {
    type.name("InGameH2HRules")
        .base<UIScreen>()
        .field("winRegion", &InGameH2HRules::winRegion, required)
        .field("loseRegion", &InGameH2HRules::loseRegion, required)
        .field("foulRegion", &InGameH2HRules::foulRegion, required)
        .field("rulesRegion", &InGameH2HRules::rulesRegion, required)
        .field("penaltiesRegion", &InGameH2HRules::penaltiesRegion, required)
        .field("foulHeader", &InGameH2HRules::foulHeader, required)
        .field("stateEightBall", &InGameH2HRules::stateEightBall)
        .field("stateFastBreak", &InGameH2HRules::stateFastBreak);
}

void InGameH2HRules::afterLoad() {
    UIScreen::afterLoad();
    // The pointer is followed untested, so the screen must not be opened with a null one.
    const H2HConfigItem& tour = *loadData<std::shared_ptr<H2HConfigItem>>();
    const bool isNineBall = tour.tourType == TourType::nineball;
    // Nine ball has one set of texts for its tours, the others one for each. A foul in eight
    // ball's tour 3 is looked up as "tour-3-foul-1" and on, in nine ball as "tour-foul-1".
    const std::string prefix = isNineBall ? "tour-" : "tour-" + std::to_string(tour.tour) + "-";
    if (tour.tourType == TourType::fastbreak) {
        // Fast break fills the regions for rules and penalties alone, and returns before those for
        // winning, losing and fouls are touched.
        setupFastBreakRegions(tour.tour, *rulesRegion, *penaltiesRegion);
        return stateFastBreak.raise();
    }
    const std::string section = isNineBall ? "tourselect-nineball" : "tourselect-eightball";
    const std::vector<std::string> fouls = getTextForRegion(section, prefix + "foul");
    setupRegion(*winRegion, getTextForRegion(section, prefix + "win"));
    setupRegion(*loseRegion, getTextForRegion(section, prefix + "lose"));
    setupRegion(*foulRegion, fouls);
    // A tour without texts for fouls would otherwise show a header with nothing below it.
    foulHeader->setActive(!fouls.empty());
    stateEightBall.raise();
}

std::vector<std::string> InGameH2HRules::getTextForRegion(const std::string& section, const std::string& prefix) {
    return localizedList(LocManager::getKey(section, prefix + "-"));
}

void InGameH2HRules::setupFastBreakRegions(int tour, Object& rules, Object& penalties) {
    const std::string prefix = "tour-" + std::to_string(tour) + "-";
    setupRegion(rules, getTextForRegion("tourselect-fastbreak", prefix + "rule"));
    setupRegion(penalties, getTextForRegion("tourselect-fastbreak", prefix + "penalties"));
}

void InGameH2HRules::setupRegion(Object& region, const std::vector<std::string>& conditions) {
    for (const std::string& condition : conditions) {
        // Bullets are added to what the region already holds, so filling the same region twice
        // would list its texts twice.
        Object* const bullet = instantiate(resources().load<Template>("hud/RuleBullet"), &region);
        bullet->getComponent<BulletPointUIElement>()->SetText(condition);
    }
}
