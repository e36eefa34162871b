/*
 * Shows a note on the main menu when the new friends and friend requests differ from those last
 * announced. Each view shown on the Screen layer either starts the check or hides the note. The
 * check hashes the ids, compares the result with the hash kept in the client settings, and on a
 * change sets the text and starts the timer that hides the note again.
 */
#include "game/features/friends/widgets/NewFriendToolTip.h"

#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/friends/api/FriendServiceApi.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/ui/framework/UIManager.h"

namespace {

// The same on every device, since it is kept among his settings.
int hashOf(std::string_view text) {
    std::uint32_t hash = 0;
    // Unsigned bytes and wrapping 32-bit arithmetic give the same value whether char is signed or
    // not: "ab" gives 97 * 31 + 98 = 3105.
    for (const unsigned char letter : text) hash = hash * 31 + letter;
    return static_cast<int>(hash);
}

std::string keyFor(std::size_t requests, std::size_t friends) {
    if (requests > 0 && friends > 0) return "new-friend-activity";
    // One request gives new-friend-request, two friends give new-friend-plural.
    return std::string(requests > 0 ? "new-friend-request" : "new-friend") + (requests + friends > 1 ? "-plural" : "");
}

bool isOnMainMenu() {
    const UIView* const screen = layerOf(LayerType::Screen).getCurrentView();
    return screen && screen->path == TemplatePaths::MainMenuScreen;
}

}  // namespace

void NewFriendToolTip::describe(TypeDescription<NewFriendToolTip>& type) {
    type.name("NewFriendToolTip")
        .base<Component>()
        .field("newFriendsTitle", &NewFriendToolTip::newFriendsTitle, required)
        .field("onShow", &NewFriendToolTip::onShow)
        .field("onHide", &NewFriendToolTip::onHide)
        .operation("show", &NewFriendToolTip::processAndDisplayTooltipIfRequired);
}

void NewFriendToolTip::onWake() {
    layerOf(LayerType::Screen).onViewShow.add(*this, [this](UIView&) {
        isOnMainMenu() ? processAndDisplayTooltipIfRequired() : hide();
    });
}

void NewFriendToolTip::processAndDisplayTooltipIfRequired() {
    if (!isOnMainMenu()) return;
    const auto* const service = ServiceLocator::safeGetService<FriendServiceApi>();
    // Leaving here keeps the stored hash as it was, so the news can still be told once the feature
    // is unlocked.
    if (!service || !isFeatureUnlocked(CueSchoolUnlock::Friends)) return;
    const auto requests = service->getNewFriendRequests();
    const auto friends = service->getNewFriends();
    std::string ids;
    for (const auto& [time, senderId] : requests) ids += senderId;
    for (const FriendData::Friend& one : friends) ids += one.friendId;
    // The exchange stores the new hash and returns the old one, so unchanged ids stop here; with
    // no ids the test ends before the exchange and the stored hash stays.
    if (ids.empty() || std::exchange(editableClientSettings().newFriendsHash, hashOf(ids)) == hashOf(ids)) return;
    saveClientSettings();

    newFriendsTitle->setTextKey("social-tooltip." + keyFor(requests.size(), friends.size()));
    // A note still on show gets the new text, but neither a second onShow nor more time.
    if (dismissToolTipTween.isActive()) return;
    onShow.raise();
    dismissToolTipTween = delayedCall(*this, DISPLAY_TIME, [this] { hide(); });
}

void NewFriendToolTip::hide() {
    // Stops the timer, so that hiding early on another screen is not followed by a second hide.
    dismissToolTipTween.kill();
    onHide.raise();
}
