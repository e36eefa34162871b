/*
 * Builds the badge rows of a profile from a UserSummary and runs the bubble that explains a badge.
 * A row's setData calls addBadge for each badge, which creates it from the template, gives it its
 * look and words, ties it to the row's bubble and counts it; the label is written last, from those
 * counts. A press on a badge passes it to ProfileBadgeInfo, which sets the text and lets
 * ProfileBubble grow over the badge, follow it and shrink at the next touch. The tournament row
 * stands apart: it has no counts and shows the latest places from all divisions.
 */
#include "game/features/profiles/screens/ProfileBadges.h"

#include <charconv>
#include <ranges>

#include "engine/canvas/Button.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Rects.h"
#include "engine/canvas/Text.h"
#include "engine/data/NumberText.h"
#include "engine/input/Input.h"
#include "engine/scene/Template.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/features/campaign/api/CampaignChallengeConfig.h"
#include "game/features/campaign/api/CampaignProgressionItem.h"
#include "game/features/campaign/api/CampaignUserData.h"
#include "game/features/tournaments/widgets/TournamentHistory.h"
#include "game/online/Current.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/TableItem.h"
#include "game/online/models/User.h"
#include "game/ui/widgets/WebImage.h"

namespace {

// The margin serves twice: as the least distance from the parent's sides and as the gap between
// the bubble and its target.
constexpr float smallestScale = 0.5f, sideMargin = 16;

int numberAtEndOf(std::string_view key) {
    int number = 0;
    // For "level12" the last character that isn't a digit is at 4, so reading starts at 5 and
    // gives 12. A key of digits alone is read from its start, because npos + 1 is 0; one without
    // digits at its end leaves 0.
    std::from_chars(key.data() + (key.find_last_not_of("0123456789") + 1), key.data() + key.size(), number);
    return number;
}

std::map<int, bool> ownLevels() {
    const auto data = currentGameData();
    std::map<int, bool> levels;
    // Each level starts as complete, and a single challenge below full stars turns it to false for
    // good. With two challenges, one at full stars and one not yet unlocked, the level is
    // incomplete.
    for (const auto& item : data->campaignProgressionItems)
        if (item->isLevel()) levels[item->getLevel()] = true;
    for (const auto& challenge : data->campaignChallengeConfigs) {
        const CampaignUserChallenge* const played =
            currentUser()->campaignUserData->unlockedChallenges.find(challenge->id);
        const auto level = levels.find(challenge->getLevel());
        // A challenge whose level isn't among the progression items is passed over, so it adds no
        // level to the map.
        if (level != levels.end() && !(played && played->doesUserHaveMaxStars())) level->second = false;
    }
    return levels;
}

}  // namespace

// ---- bubbles ----

void ProfileBubble::describe(TypeDescription<ProfileBubble>& type) {
    type.base<Component>().field("point", &ProfileBubble::point, required);
}

void ProfileBubble::appearOver(RectTransform& target) {
    anchor = &target;
    isDismissable = false;
    object().setActive(true);
    transform().setLocalScale({smallestScale, smallestScale, 1});
    getComponent<CanvasGroup>()->alpha = 0;
    // Only the finished growth makes the bubble dismissable; until then the touch that opened it
    // can't close it again.
    grow(1, 0.3f, [this] { isDismissable = true; });
}

// It is invisible at its smallest.
void ProfileBubble::grow(float to, float seconds, std::function<void()> then) {
    const auto setScale = [this](float scale) {
        transform().setLocalScale({scale, scale, 1});
        // Maps the scale from 0.5 to 1 onto an alpha from 0 to 1: at 0.75 it is 0.25 / 0.5, so
        // half visible.
        getComponent<CanvasGroup>()->alpha = (scale - smallestScale) / (1 - smallestScale);
    };
    // A shrink may still be running when the bubble is opened anew. Left alive, it would work
    // against the growth and switch the object off at its end.
    motion.kill();
    motion = tweenFrom(*this, transform().localScale().x, to, seconds, setScale,
                       {.ease = Ease::OutCubic, .onComplete = std::move(then)});
}

void ProfileBubble::onLate() {
    if (anchor) follow();
    const bool isTouched = !gameInput().touches().empty() || gameInput().mouseHeld(0);
    // The exchange lets the shrink start once, however many frames the touch lasts.
    if (isTouched && std::exchange(isDismissable, false))
        grow(smallestScale, 0.2f, [this] { object().setActive(false); });
}

// It stays within its parent; only its point goes all the way.
void ProfileBubble::follow() {
    const RectTransform& area = *parentRectOf(object());
    const Rect target = rectIn(*anchor, area);
    const float targetX = target.x + target.width / 2, middle = area.rect().x + area.rect().width / 2;
    // In a parent 400 wide and centred on 0, a bubble 160 wide has a leeway of 120 - 16 = 104. A
    // target at 180 then puts the bubble at 104 and its point 76 to the right. A bubble too wide
    // for the parent gets a leeway of 0 and stays in the middle; a negative one would give clamp
    // its bounds in the wrong order.
    const float leeway = std::max(0.0f, (area.rect().width - rectOf(*this).rect().width) / 2 - sideMargin);
    const float x = std::clamp(targetX, middle - leeway, middle + leeway);
    transform().setLocalPosition({x, target.y + target.height + sideMargin, 0});
    point->setAnchoredPosition({targetX - x, point->anchoredPosition().y});
}

void ProfileBadgeInfo::describe(TypeDescription<ProfileBadgeInfo>& type) {
    type.name("ProfileBadgeInfo").base<ProfileBubble>().field("badgeInfo", &ProfileBadgeInfo::badgeInfo, required);
}

void ProfileBadgeInfo::setData(ProfileBadgeItem& badgeItem, const std::string& locOverride) {
    badgeInfo->setText(locOverride.empty() ? localized("profile.badge.info_" + badgeItem.badgeId()) : locOverride);
    appearOver(rectOf(badgeItem));
}

// ---- a badge ----

void ProfileBadgeItem::describe(TypeDescription<ProfileBadgeItem>& type) {
    type.name("ProfileBadgeItem")
        .base<Component>()
        .field("image", &ProfileBadgeItem::image, required)
        .field("textField", &ProfileBadgeItem::textField, required)
        .operation("onBadgePressed", &ProfileBadgeItem::onBadgePressed);
}

void ProfileBadgeItem::setBadgeId(std::string badgeId) {
    object().name = id = std::move(badgeId);
    image->setResourceImageDefaultOnFail("Images/badges/" + id).done();
}

void ProfileBadgeItem::setEarned(bool earned) {
    image->image()->setGrey(!earned);
    image->image()->setColor(earned ? Color::white() : Color{0.5f, 0.5f, 0.5f, 1});
}

void ProfileBadgeItem::setText(std::string text) {
    // Hides the parent along with the text, so that nothing around an empty text stays visible.
    // The test has to come before the move.
    textField->object().parent()->setActive(!text.empty());
    textField->setText(std::move(text));
}

void ProfileBadgeItem::setInfoData(ProfileBadgeInfo& bubble, std::string badgeInfoLocOverride) {
    badgeInfo = &bubble;
    infoLocOverride = std::move(badgeInfoLocOverride);
}

// ---- rows ----

void ProfileBadgeRow::describe(TypeDescription<ProfileBadgeRow>& type) {
    using C = ProfileBadgeRow;
    type.base<Component>()
        .field("badgesLabelField", &C::badgesLabelField, required)
        .field("content", &C::content, required)
        .field("badgePrefab", &C::badgePrefab)
        .field("badgeInfo", &C::badgeInfo, required);
}

ProfileBadgeItem& ProfileBadgeRow::addBadge(std::string id, bool isEarned, std::string words) {
    ProfileBadgeItem& badge = *instantiate(badgePrefab, content.get())->getComponent<ProfileBadgeItem>();
    badge.setBadgeId(std::move(id));
    badge.setEarned(isEarned);
    badge.setInfoData(*badgeInfo, std::move(words));
    // The counts only ever add up, so a row takes its data once, and its label has to be written
    // after the last badge.
    earned += isEarned;
    ++total;
    return badge;
}

void ProfileBadgeRow::labelAs(const std::string& key) {
    badgesLabelField->setText(localized(key) + formatText(" ({0}/{1})", earned, total));
}

void ProfileBadgeRow::labelByCount(const std::string& key) {
    badgesLabelField->setText(localized(key, {{"current", std::to_string(earned)}, {"total", std::to_string(total)}}));
}

void ProfileGeneralBadgesUIWidget::describe(TypeDescription<ProfileGeneralBadgesUIWidget>& type) {
    using C = ProfileGeneralBadgesUIWidget;
    type.name("ProfileGeneralBadgesUIWidget")
        .base<ProfileBadgeRow>()
        .field("labelLocKey", &C::labelLocKey)
        .field("filter", &C::filter);
}

void ProfileGeneralBadgesUIWidget::setData(const UserSummary& userSummary) {
    // The name of the enum value becomes the badge's id, and with it part of the image path and of
    // the text key. The badges stand in the order of the filter.
    for (const AchievementBadgeType kind : filter) addBadge(enumName(kind), holds(userSummary.achievementBadges, kind));
    labelAs("profile." + labelLocKey);
}

void ProfileBadgeSectionUIWidget::describe(TypeDescription<ProfileBadgeSectionUIWidget>& type) {
    type.name("ProfileBadgeSectionUIWidget").base<ProfileBadgeRow>();
}

void ProfileBadgeSectionUIWidget::setData(const UserSummary& userSummary) {
    // Relies on the values running from 0 without gaps and on completeCueSchool being the last; a
    // value added after it wouldn't be shown.
    for (int value = 0; value <= static_cast<int>(AchievementBadgeType::completeCueSchool); ++value) {
        const auto kind = static_cast<AchievementBadgeType>(value);
        addBadge(enumName(kind), holds(userSummary.achievementBadges, kind));
    }
    labelByCount("profile.badges.earned");
}

void ChallengeBadgesUIWidget::describe(TypeDescription<ChallengeBadgesUIWidget>& type) {
    type.name("ChallengeBadgesUIWidget").base<ProfileBadgeRow>();
}

// Another player's summary may name only the levels that he has reached.
std::map<int, bool> ChallengeBadgesUIWidget::levelsOf(const UserSummary& userSummary) {
    std::map<int, bool> levels = ownLevels();
    if (isOwn(userSummary)) return levels;
    // The player's own map supplies the full list of levels, cleared of his own results before
    // those of the summary are filled in. With levels 1 to 3 and a summary that has only level 1
    // complete, the result is true, false, false.
    for (auto& [level, isComplete] : levels) isComplete = false;
    for (const auto& [key, isComplete] : userSummary.soloLevelsComplete) levels[numberAtEndOf(key)] = isComplete;
    return levels;
}

void ChallengeBadgesUIWidget::setData(const UserSummary& userSummary) {
    for (const auto& [level, isComplete] : levelsOf(userSummary)) {
        const std::string number = std::to_string(level);
        // These badges share one id and so one image; the number on it and the words of the bubble
        // tell them apart.
        addBadge("challengeLevelComplete", isComplete, localized("profile.challenge-badges-info", {{"level", number}}))
            .setText(number);
    }
    labelAs("profile.challenge-badges");
}

void ProfileTableBadgesUIWidget::describe(TypeDescription<ProfileTableBadgesUIWidget>& type) {
    type.name("ProfileTableBadgesUIWidget").base<ProfileBadgeRow>();
}

void ProfileTableBadgesUIWidget::setData(const UserSummary& userSummary) {
    for (const auto& [id, table] : currentGameData()->tables) {
        if (table->configurable && !table->metadata.hidden)
            addBadge(id, userSummary.tableBadges.contains(id),
                     localized("profile.table-badge-info", {{"table", table->getName()}}));
    }
    labelByCount("profile.tables.earned");
}

void TournamentBadgesUIWidget::describe(TypeDescription<TournamentBadgesUIWidget>& type) {
    using C = TournamentBadgesUIWidget;
    type.name("TournamentBadgesUIWidget")
        .base<Component>()
        .field("badge", &C::badge)
        .field("viewAllButton", &C::viewAllButton, required)
        .field("emptyMessage", &C::emptyMessage, required);
}

void TournamentBadgesUIWidget::setData(const UserSummary& userSummary) {
    std::vector<UserSummary::TournamentBadge> recent;
    for (const auto& [division, badges] : userSummary.tournamentStats.recentBadges)
        recent.insert(recent.end(), badges.begin(), badges.end());
    // Newest first across all divisions. The lists have to be joined before the cut, as the latest
    // six may come from any of them; equal dates keep the order in which they were joined.
    std::ranges::stable_sort(recent, std::greater(), &UserSummary::TournamentBadge::dateAwarded);
    for (const auto& place : recent | std::views::take(NUMBER_OF_BADGES))
        instantiate(badge, &object())->getComponent<TournamentBadgeController>()->setData(place).done();
    viewAllButton->setInteractable(!recent.empty());
    emptyMessage->setActive(recent.empty());
}
