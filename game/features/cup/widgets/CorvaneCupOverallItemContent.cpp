/*
 * Spreads one cup entry over three buttons. The content passes the same entry to each of them, and
 * a button picks by its kind which rank, score and badge it shows. It then raises one of two
 * events, depending on whether the cup has ended. Taps take a separate path: the view outside
 * stores an action, and the described operation runs it.
 */
#include "game/features/cup/widgets/CorvaneCupOverallItemContent.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/cup/widgets/CorvaneCupUtils.h"
#include "game/online/models/CorvaneCupUserData.h"

void describe(EnumDescription<CorvaneCupButton::Kind>& type) {
    using enum CorvaneCupButton::Kind;
    type.value("overall", overall).value("battle", battle).value("tournament", tournament);
}

void CorvaneCupButton::describe(TypeDescription<CorvaneCupButton>& type) {
    using C = CorvaneCupButton;
    type.name("CorvaneCupButton")
        .base<Component>()
        .field("kind", &C::kind)
        .field("badgeImage", &C::badgeImage, required)
        .field("rank", &C::rank, required)
        .field("points", &C::points, required)
        .field("onInProgress", &C::onInProgress)
        .field("onComplete", &C::onComplete)
        .operation("onTriggerSavedAction", &C::onTriggerSavedAction);
}

// A cup counts as complete from the very moment of its end time, since only an earlier now raises
// onInProgress. Each call raises one of the two events again, even when nothing has changed.
void CorvaneCupButton::setData(const CorvaneCupEntry& entry) {
    using namespace CorvaneCupUtils;
    const auto show = [this](int place, int score, std::shared_ptr<Sprite> badge) {
        rank->setText(placementOrdinalFormatter(place));
        points->setText(corvaneCupPointsFormatter(score));
        badgeImage->setSprite(std::move(badge));
    };
    // The last branch also serves a button whose kind was never set, because the field starts as
    // overall, the first enumerator.
    if (kind == Kind::battle)
        show(entry.battleRank, entry.battleScore, determineRoyaleBadgeSprite(entry.battleRank));
    else if (kind == Kind::tournament)
        show(entry.tournamentRank, entry.tournamentScore, determineTournamentBadgeSprite(entry.tournamentRank));
    else
        show(entry.corvaneCupRank, entry.corvaneCupScore,
             determineCorvaneCupBadgeSprite(entry.corvaneCupRank, entry.bracket));
    (TimeUtil::now() < entry.endTime ? onInProgress : onComplete).raise();
}

// Calling an empty std::function throws, so a button without an action ignores the trigger.
void CorvaneCupButton::onTriggerSavedAction() {
    if (savedAction) savedAction();
}

void CorvaneCupOverallItemContent::describe(TypeDescription<CorvaneCupOverallItemContent>& type) {
    using C = CorvaneCupOverallItemContent;
    type.name("CorvaneCupOverallItemContent")
        .base<Component>()
        .field("overallButton", &C::overallButton, required)
        .field("battleButton", &C::battleButton, required)
        .field("tournamentButton", &C::tournamentButton, required);
}

void CorvaneCupOverallItemContent::setData(const CorvaneCupEntry& entry) {
    // The buttons are used without a null check, which is why the description marks all three as
    // required.
    for (const Ref<CorvaneCupButton>& button : {overallButton, battleButton, tournamentButton}) button->setData(entry);
}
