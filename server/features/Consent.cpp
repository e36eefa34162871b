// What the law of the player's country asks before ads are chosen for him, and what he has answered.
#include <algorithm>

#include "engine/types/TypeDescription.h"
#include "game/online/accounts/UserCommands.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/TargetedAdsConsentState.h"
#include "game/online/models/User.h"
#include "server/catalogue/Catalogue.h"
#include "server/core/Events.h"
#include "server/core/Refusal.h"
#include "server/core/Routes.h"
#include "server/core/ServerSettings.h"
#include "server/core/Transaction.h"
#include "server/features/Features.h"

namespace server {

namespace {

// By their codes of two letters. All others leave it to the game.
struct CountriesData {
    static constexpr const char* file = "countries";
    static void describe(TypeDescription<CountriesData>& type) {
        type.field("gdpr", &CountriesData::gdpr).field("ccpa", &CountriesData::ccpa);
    }
    std::vector<std::string> gdpr;  // asks before the first ad
    std::vector<std::string> ccpa;  // lets him refuse at any time
};

// Who comes from elsewhere is asked anew.
void applyRules(Transaction& tx, const UserLoaded& event) {
    using enum TargetedAdsConsentCode;
    const CountriesData& countries = tx.catalogue().data<CountriesData>();
    const auto isIn = [&](const std::vector<std::string>& list) {
        return std::ranges::find(list, tx.settings().country) != list.end();
    };
    TargetedAdsConsentState& state = *event.user.targetedAdsConsentState;
    const bool wasAsked = state.requiresGDPRPolicy && !state.requiresGDPRModal;
    state.requiresGDPRPolicy = isIn(countries.gdpr);
    state.requiresGDPRModal = state.requiresGDPRPolicy && !wasAsked;
    state.requiresCCPAPolicy = isIn(countries.ccpa);
    state.targetedAdsConsentCode = state.requiresGDPRPolicy   ? TargetedAds
                                   : state.requiresCCPAPolicy ? TargetedAdsCCPA
                                                              : None;
}

// Beside his own record, and what is read with it.
constexpr std::string_view readAtLogin[] = {"friends",  "lastSeen",         "missions",   "presenceWatch",
                                            "sentCode", "tournamentCareer", "trophyScore"};

// The first that a device asks. If the login failed instead, it would sign him out.
GetPrivacyConsentRequiredResult isConsentRequired(Transaction& tx, const Empty&) {
    const User* const user = tx.findUser(tx.userId());
    const auto canRead = [&](std::string_view kind) { return tx.canRead(tx.userId(), kind); };
    const bool isInMatch = user && user->h2hUserData->activeMatch;  // whose end needs more of them
    require(isInMatch ? canRead("") : std::ranges::all_of(readAtLogin, canRead), "INTERNAL_ERROR");
    return {user && user->targetedAdsConsentState->needToShowPrivacyPolicy()};
}

Empty storeConsent(Transaction& tx, const UpdateTargetedAdsConsentStateParams& asked) {
    User* const user = tx.findUser(tx.userId());
    if (!user) return {};
    user->targetedAdsConsentState->allow = asked.allow;
    if (asked.hasSeenGDPRModal) user->targetedAdsConsentState->requiresGDPRModal = false;
    return {};
}

}  // namespace

void addConsent(Routes& routes, const Catalogue& catalogue) {
    catalogue.data<CountriesData>();
    routes.on<UserLoaded>(applyRules);
    routes.command<GetPrivacyConsentRequiredCommand>(isConsentRequired, {.needsUser = false});
    routes.command<UpdateTargetedAdsConsentStateCommand>(storeConsent, {.needsUser = false});
}

}  // namespace server
