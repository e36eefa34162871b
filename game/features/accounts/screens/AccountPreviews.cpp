/*
 * Shows accounts to the player before he decides about them: the owner of a network identity that
 * is already taken, or a list from which he picks one. For the owner, init() blanks the preview
 * and starts lookUp(), whose answers setupProfilePreview() draws. For the list,
 * AccountSelectModalController makes a card for each account, and selecting a card closes the
 * modal with that account's id. Both share the helpers that word dates and stand in for missing
 * values.
 */
#include "game/features/accounts/screens/AccountPreviews.h"

#include "engine/canvas/Image.h"
#include "engine/canvas/Text.h"
#include "engine/data/Culture.h"
#include "engine/data/LocalDateTime.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/features/accounts/screens/AccountServices.h"
#include "game/features/friends/api/SocialUserServiceApi.h"
#include "game/features/leagues/api/LeagueDivisionDefn.h"
#include "game/features/leagues/api/LeagueServiceApi.h"
#include "game/online/UserServiceApi.h"
#include "game/online/models/UserSummary.h"
#include "game/table/layouts/PoolUtils.h"
#include "game/ui/framework/widgets/Hints.h"
#include "game/ui/widgets/ProfilePicController.h"

namespace {

using Preview = AccountAlreadyLinkedController;
using Card = AccountItemController;

// Stands wherever a date, level, name or amount is missing, so that a label isn't left empty or
// with an older text.
const std::string unknown = "--";

std::string dayOf(std::optional<Instant> time) {
    return time ? Culture::current().shortDate(LocalDateTime::at(*time).date) : unknown;
}

// Turns a failed request into an empty value, such as an empty string or a null pointer. So the
// profile can still be shown when the summary fails, and the other way round.
template<class T>
Task<T> orNothing(Promise<T> request) try {
    co_return co_await request;
} catch (const Exception&) {
    co_return T();
}

std::string highestTourText(const UserGameState& account, TourType type, const char* nameKey) {
    const auto state = account.tourState.find(type);
    // No entry for the tour type and a highest tour of 0 count alike as not played: both show
    // "--", while 3 shows "3".
    const bool hasPlayed = state != account.tourState.end() && state->second.maxTour >= 1;
    return localized("common.labelled", {{"label", localized(nameKey)},
                                         {"value", hasPlayed ? std::to_string(state->second.maxTour) : unknown}});
}

}  // namespace

// ---- the owner of an identity ----

void AccountAlreadyLinkedController::describe(TypeDescription<AccountAlreadyLinkedController>& type) {
    type.name("AccountAlreadyLinkedController")
        .base<Component>()
        .field("loadingVisualHelper", &Preview::loadingVisualHelper, required)
        .field("profilePicController", &Preview::profilePicController, required)
        .field("profileName", &Preview::profileName, required)
        .field("date", &Preview::date, required)
        .field("divisionName", &Preview::divisionName, required)
        .field("divisionIcon", &Preview::divisionIcon, required)
        .field("trophyAmount", &Preview::trophyAmount, required)
        .field("premiumCurrencyAmount", &Preview::premiumCurrencyAmount, required)
        .field("warning", &Preview::warning, required);
}

void AccountAlreadyLinkedController::init(const NetworkIdentity& identity) {
    // Has to be set before the lookup starts, because lookUp compares its own identity with it at
    // the end.
    latestNetworkIdentity = identity;
    // Blanks the fields first, so that the owner shown before doesn't stay while the new one is
    // looked up.
    setupProfilePreview(nullptr, nullptr);
    loadingVisualHelper->setData(lookUp(identity).toPromise(), 0.5f);
}

// Takes the identity by value: the coroutine needs its own copy after the waits, when the caller's
// may have gone or changed.
Task<> AccountAlreadyLinkedController::lookUp(NetworkIdentity identity) {
    const std::string userId = co_await orNothing(auth().getUserIdForCredentials(identity));
    // Nobody was found or the request failed; the blank preview from init() stays.
    if (userId.empty()) co_return;
    // The summary is requested before the profile is awaited, so the second request doesn't have
    // to wait for the first answer.
    const auto askedSummary = orNothing(service<UserServiceApi>().getUserSummary(userId));
    const auto profile = co_await orNothing(service<SocialUserServiceApi>().getSocialUserInfo(userId));
    const auto summary = co_await askedSummary;
    // Drops late answers: if init() was called for one identity and then for another, the first
    // lookup no longer matches the latest and must not draw over the second.
    if (isAlive() && identity == latestNetworkIdentity) setupProfilePreview(summary.get(), profile.get());
}

// Either pointer may be null without the other. The profile gives the name and picture, the
// summary gives the date, division, trophies and currency, and each missing part falls back by
// itself.
void AccountAlreadyLinkedController::setupProfilePreview(const UserSummary* summary, const SocialUserInfo* profile) {
    const LeagueServiceApi& leagues = service<LeagueServiceApi>();
    const auto division = summary ? leagues.getDivisionById(summary->division) : nullptr;
    // Escaped, so that characters in a player's name aren't read as markup; the label and the
    // warning both use this form.
    const std::string name = profile ? Text::escape(profile->name) : unknown;
    profile ? profilePicController->setUserAndImage(*profile).done() : profilePicController->reset();
    profileName->setText(name);
    warning->setText(localized("auth.swap-account-warning", {{"profile_name", name}}));
    date->setText(localized("auth.date-created", {{"date", dayOf(summary ? summary->dateJoined : std::nullopt)}}));
    divisionName->setText(division ? division->getDivisionName() : unknown);
    // A missing division clears the icon, so that it doesn't contradict the "--" beside it.
    divisionIcon->setSprite(division ? leagues.getDivisionSprite(division->id) : nullptr);
    trophyAmount->setText(summary ? localizedNumber(summary->getAllTourTrophies()) : unknown);
    premiumCurrencyAmount->setText(summary ? PoolUtils::formatCurrencyAmount(summary->globalProgress.premium)
                                           : unknown);
}

// ---- one of several ----

void AccountSelectModalController::describe(TypeDescription<AccountSelectModalController>& type) {
    type.name("AccountSelectModalController")
        .base<UIScreen>()
        .field("itemTemplate", &AccountSelectModalController::itemTemplate, required)
        .field("pages", &AccountSelectModalController::pages, required);
}

void AccountSelectModalController::afterLoad() {
    UIScreen::afterLoad();
    // Sorted in a vector of its own, not in the data with which the modal was opened.
    std::vector<UserGameState> accounts = loadData<LoadData>().accounts;
    // Oldest account first; accounts created at the same time keep the order in which they came.
    std::ranges::stable_sort(accounts, {}, &UserGameState::createTime);
    for (const UserGameState& account : accounts)
        instantiate(itemTemplate, pages.get())->getComponent<Card>()->setData(account);
}

void AccountItemController::describe(TypeDescription<AccountItemController>& type) {
    type.name("AccountItemController")
        .base<Component>()
        .field("usernameLabel", &Card::usernameLabel, required)
        .field("dateCreatedLabel", &Card::dateCreatedLabel, required)
        .field("lastUsedLabel", &Card::lastUsedLabel, required)
        .field("coinsLabel", &Card::coinsLabel, required)
        .field("trophiesLabel", &Card::trophiesLabel, required)
        .field("maxSoloLabel", &Card::maxSoloLabel, required)
        .field("maxFastBreakTourLabel", &Card::maxFastBreakTourLabel, required)
        .field("maxEightBallTourLabel", &Card::maxEightBallTourLabel, required)
        .operation("OnItemSelected", &Card::OnItemSelected);
}

void AccountItemController::setData(const UserGameState& account) {
    // Kept for OnItemSelected, which hands it back as the modal's result.
    id = account.networkIdentity.socialNetworkUserId;
    // Missing social info and an empty name are treated alike: both show the text for an unknown
    // name.
    const std::string name = account.socialInfo ? account.socialInfo->name : "";
    usernameLabel->setText(name.empty() ? localized("auth.unknown-userName") : Text::escape(name));
    dateCreatedLabel->setText(localized("auth.date-created", {{"date", dayOf(account.dateJoined)}}));
    // A default Instant marks an account without a login. It becomes an empty optional here, so
    // that dayOf gives "--" and not the date of that default.
    const bool hasPlayed = account.lastLoginTime != Instant();
    lastUsedLabel->setText(localized(
        "auth.last-used", {{"date", dayOf(hasPlayed ? std::optional(account.lastLoginTime) : std::nullopt)}}));
    coinsLabel->setText(localizedNumber(account.coins));
    trophiesLabel->setText(localizedNumber(account.trophies()));
    maxEightBallTourLabel->setText(highestTourText(account, TourType::eightball, "tour-select.8-ball-tour"));
    maxFastBreakTourLabel->setText(highestTourText(account, TourType::fastbreak, "tour-select.fast-break-tour"));
    // As with the tours, levels count from 1, and 0 shows as "--".
    maxSoloLabel->setText(
        localized("auth.solo-level", {{"level", account.maxSolo >= 1 ? std::to_string(account.maxSolo) : unknown}}));
}

// The card is created below the modal's pages, so the modal is found among its parents; a card
// placed elsewhere would have nothing to close.
void AccountItemController::OnItemSelected() { getComponentInParent<AccountSelectModalController>()->dismissWith(id); }
