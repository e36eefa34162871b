/*
 * Shows the challenges of a level as nodes around a wheel, paired with a list of pages that
 * scrolls from one to the next. The base class picks the level and the challenge to visit and then
 * calls showChallenges, which clears the wheel and builds it anew. The last page belongs to the
 * button for the next level, which leads back into the base's onLevelPressed. Whether the level
 * drawer is open is kept in the base's levelSelectShowing, so it can be restored with the place on
 * the map.
 */
#include "game/features/campaign/screens/CampaignHomeScreenController.h"

#include <cmath>
#include <numbers>

#include "engine/canvas/Looks.h"
#include "engine/canvas/Snappers.h"
#include "engine/data/NumberText.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/features/campaign/api/CampaignAnalytics.h"
#include "game/features/campaign/screens/CampaignMapWidgets.h"
#include "game/features/campaign/screens/CampaignWords.h"
#include "game/ui/toolkit/TavButton.h"
#include "game/ui/toolkit/lists/ScrollNavigation.h"

using Screen = CampaignHomeScreenController;

void CampaignHomeScreenController::describe(TypeDescription<CampaignHomeScreenController>& type) {
    type.name("CampaignHomeScreenController")
        .base<CampaignMapScreen>()
        .field("scrollSnap", &Screen::scrollSnap, required)
        .field("wheelRotator", &Screen::wheelRotator, required)
        .field("nodeLayout", &Screen::nodeLayout, required)
        .field("nodeTemplate", &Screen::nodeTemplate, required)
        .field("spacerTemplate", &Screen::spacerTemplate, required)
        .field("continueTemplate", &Screen::continueTemplate, required)
        .field("radius", &Screen::radius)
        .operation("onLevelSelectClicked", &Screen::onLevelSelectClicked);
}

void CampaignHomeScreenController::afterLoad() {
    CampaignMapScreen::afterLoad();
    // Has to follow the base's afterLoad, which may take the drawer's state from the saved place.
    getComponent<Looks>()->show("levelSelect", levelSelectShowing);
}

Promise<> CampaignHomeScreenController::onBackButton() {
    GameAnalyticsUtils::sendAnalyticsCampaignLevelEvent(false, selectedLevel);
    // Leaving by the back button forgets the saved place, so without a link the next visit begins
    // at the first challenge without stars.
    campaignService().saveCampaignMapRestoreData(std::nullopt);
    return CampaignMapScreen::onBackButton();
}

CampaignHomeScreenController::Challenge CampaignHomeScreenController::challengeOfLink(const std::string& place) const {
    const std::vector<Challenge> all = campaignService().getCampaignChallenges();
    std::int64_t index = 0;
    return parseNumber(place, index) && index >= 1 && index < std::ssize(all) ? all[index] : nullptr;
}

// The challenges, then the way on to the next level, each with a page; spacers fill the rest of the rim.
void CampaignHomeScreenController::showChallenges(const std::vector<Challenge>& challenges) {
    for (Object* const page : scrollSnap->removeAllPages()) destroy(page);
    // From last to first, so that removing a child doesn't shift the indices still to come.
    for (int child = nodeLayout->childCount() - 1; child >= 0; --child) destroyNow(nodeLayout->child(child));

    const int nodes = static_cast<int>(challenges.size());
    // Short levels are filled up to 20 nodes, so 7 challenges get 13 spacers; from 20 challenges
    // on there are always 5.
    const int spacers = nodes < MIN_MAP_NODES ? MIN_MAP_NODES - nodes : SPACERS_OF_A_FULL_WHEEL;
    // The extra 1 is the way on. With 30 challenges and 5 spacers there are 36 places, 10 degrees
    // apart.
    const float step = 360.f / static_cast<float>(spacers + nodes + 1);
    // This is the arc from the first challenge to the way on. In the same example it is 360 - 10 -
    // 50 = 300 degrees, or 30 steps.
    wheelRotator->maxRotation = 360 - step - step * static_cast<float>(spacers);
    // Measured from the way on, which stands at 0. With 30 challenges the first is at -300, the
    // last at -10, and the spacers follow at 10 to 50.
    const auto degreesOf = [&](int place) { return step * static_cast<float>(place - nodes); };

    for (int place = 0; place < nodes; ++place) {
        auto& node = *addToWheel(nodeTemplate, degreesOf(place)).getComponent<ChallengeSelectChallengeNodeUIWidget>();
        node.setData(*challenges[place], challenges[place] == visiting);
        // Captures the shared pointer by value, since the vector belongs to the caller and is gone
        // when the node is clicked.
        node.onClicked = [this, challenge = challenges[place]] { openChallenge(challenge); };
    }
    Object& wayOn = addToWheel(continueTemplate, degreesOf(nodes));
    wayOn.getComponent<TavButton>()->onClick.add(*this, [this] { handleOnContinue(); });
    // Relies on showLevel having run before, so that selectedLevel is already the level being
    // shown.
    wayOn.setActive(selectedLevel != levels.back());
    for (int spacer = 1; spacer <= spacers; ++spacer) addToWheel(spacerTemplate, degreesOf(nodes + spacer));

    for (int page = 0; page <= nodes; ++page)
        scrollSnap->addPage(createObject("Page")->addComponent<RectTransform>().object());
    const auto own = std::ranges::find(challenges, visiting);
    // Where the visited challenge belongs to another level, or there is none, the wheel starts at
    // its first page.
    scrollSnap->jumpToPage(own == challenges.end() ? 0 : static_cast<int>(own - challenges.begin()));
}

// At 0 degrees it stands at the wheel's left, where the current page shows.
Object& CampaignHomeScreenController::addToWheel(const std::shared_ptr<Template>& looks, float degrees) {
    Object& added = *instantiate(looks, nodeLayout.get());
    const float angle = degrees * std::numbers::pi_v<float> / 180;
    // The negative radius turns the circle by half: with a radius of 100, 0 degrees gives (-100,
    // 0) and -90 degrees gives (0, 100).
    added.getComponent<RectTransform>()->setAnchoredPosition(Vec2{std::cos(angle), std::sin(angle)} * -radius);
    return added;
}

void CampaignHomeScreenController::onLevelSelectClicked() {
    // The new state is stored as well as shown, because openChallenge saves it with the place on
    // the map.
    getComponent<Looks>()->show("levelSelect", levelSelectShowing = !levelSelectShowing);
}

// Later, since the button that asks is among what goes.
void CampaignHomeScreenController::handleOnContinue() {
    const auto next = std::ranges::find(levels, selectedLevel) + 1;
    // On the last level there is no next one and nothing happens. Otherwise the call is bound to
    // the time the screen is loaded, and onLevelPressed still checks whether the level is locked.
    if (next != levels.end()) delayedCall(whileLoaded(), 0, [this, level = *next] { onLevelPressed(level); });
}
