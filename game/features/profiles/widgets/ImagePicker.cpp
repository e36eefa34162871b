/*
 * Runs the dialogue around choosing a photo, in two flows that share pickImage and show. For the
 * player's own picture, runProfileFlow asks first, then uploads a new photo or removes the present
 * one, and the image on screen changes only after the service has accepted it. For a club's logo,
 * pickClubImage shows the photo straight away and hands the texture to its caller. Failed club
 * picks are counted in the preferences, and that count decides which alert the player gets.
 */
#include "game/features/profiles/widgets/ImagePicker.h"

#include "engine/device/Device.h"
#include "engine/graphics/Texture.h"
#include "engine/preferences/Preferences.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/friends/api/SocialUserServiceApi.h"
#include "game/online/Current.h"
#include "game/online/config/Deployment.h"
#include "game/online/models/User.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/widgets/WebImage.h"

namespace {

// The count covers failed club picks of whatever cause, not just refused permissions. A successful
// club pick sets it back to 0; the profile flow doesn't touch it.
constexpr const char* androidPermissionDeniedPrefKey = "_NUM_TIMES_ANDROID_PERMISSION_DENIED";
constexpr int maxAndroidPermissionDenials = 2;

// The title is a key that gets localized here, but the message must be finished text already,
// which lets runProfileFlow append to it.
GenericModalData popup(const std::string& titleKey, std::string message) {
    return {localized(titleKey), std::move(message), true, GenericModalData::EntryMood::Neutral};
}

void tellOfFailure(const std::string& key) {
    UIManager::instance()->openGenericPopup(localized("common.alert"), localized(key), true,
                                            GenericModalData::EntryMood::Sad, true);
}

// Recognizes an uploaded picture by the start of its URL; only then is there something to remove,
// and only then does the question offer it.
bool hasOwnPicture() { return currentUser()->profilePicURL.starts_with(deployment().uploadedPictureUrlBase); }

}  // namespace

void ImagePicker::describe(TypeDescription<ImagePicker>& type) {
    type.name("ImagePicker").base<Component>().operation("changeImage", &ImagePicker::changeImage);
}

Task<ImagePicker::Response> ImagePicker::pickImage() {
    try {
        const std::shared_ptr<Texture> square = co_await device().picturePicker.pick();
        // Picking nothing and losing the component during the wait look the same to callers: both
        // stop without an alert.
        if (!square || !isAlive()) co_return Response{.cancelled = true};
        co_return Response{.loadedTexture = square->scaledCopy(sideLength, sideLength)};
    } catch (const CancelledException&) {
        co_return Response{.cancelled = true};
    } catch (const Exception& failure) {
        // Neither a texture nor the cancelled flag is set here, and callers recognize a failure by
        // just that. They test the flag as well as the texture, since a cancelled pick has no
        // texture either.
        co_return Response{.errorMsg = failure.message()};
    }
}

void ImagePicker::show(std::shared_ptr<Texture> picture) {
    WebImage* const image = getComponent<WebImage>();
    if (!image) return;
    // The default goes in first, so that a null picture leaves it standing; removePicture relies
    // on this.
    image->setToDefaultImage();
    if (picture) image->setTexture(std::move(picture));
}

// ---- the player's own picture ----

Task<> ImagePicker::runProfileFlow() {
    postEnterMenu(AnalyticsWord::MENU_SETTINGS, AnalyticsWord::CHANGE_PROFILE_IMAGE);
    GenericModalData question = popup("settings.change-image.title", localized("settings.change-image.default"));
    if (hasOwnPicture()) {
        question.message += "\n\n" + localized("settings.change-image.custom");
        question.addButton("remove", localized("settings.button.restore-default"));
    }
    question.addButton("continue", localized("common.continue"));
    const auto answer = co_await UIManager::instance()->openGenericPopup(question);
    if (!answer || !isAlive()) co_return;
    // Posted for either answer, before it is known whether the change succeeds.
    postAnalytics(AnalyticsName::CHANGE_SETTINGS,
                  {{AnalyticsKey::SETTING, "profile_image"}, {AnalyticsKey::ACTION, "change_profile_image"}});
    // The answer is compared with the id given to addButton, so "remove" must be spelled alike in
    // both places. Any other answer leads to the upload.
    co_await (answer == "remove" ? removePicture() : uploadNewPicture());
}

Task<> ImagePicker::uploadNewPicture() {
    const Response picked = co_await pickImage();
    if (picked.cancelled) co_return;
    if (!picked.loadedTexture) co_return tellOfFailure("settings.change-image.error-change");
    try {
        // The lock lives only as long as this block. It is gone before a handler below runs, so
        // the failure alert doesn't open under it.
        const InputLock lock(*this, lockKey);
        co_await service<SocialUserServiceApi>().updateUserProfileImage(picked.loadedTexture->encodePng(), {});
    } catch (const CancelledException&) {
        // Caught ahead of the general handler, so that a cancelled upload isn't reported to the
        // player as an error.
        throw;
    } catch (const Exception&) {
        co_return tellOfFailure("settings.change-image.error-change");
    }
    // The image needs a living component, but the message after it doesn't: the upload has
    // succeeded, and the player hears of it even if the picker has gone.
    if (isAlive()) show(picked.loadedTexture);
    tellPlayer("settings.change-image.review", "settings.change-image.title").done();
}

Task<> ImagePicker::removePicture() {
    try {
        const InputLock lock(*this, lockKey);
        // Empty image data in place of a PNG is how the removal is requested.
        co_await service<SocialUserServiceApi>().updateUserProfileImage({}, {});
    } catch (const CancelledException&) {
        throw;
    } catch (const Exception&) {
        co_return tellOfFailure("settings.change-image.error-remove");
    }
    if (isAlive()) show(nullptr);
}

// ---- a club's logo ----

Task<std::shared_ptr<Texture>> ImagePicker::pickClubImage() {
    GenericModalData question = popup("guilds.change-image.title", localized("guilds.change-image.default"));
    question.addButton("continue", localized("common.continue"));
    const auto answer = co_await UIManager::instance()->openGenericPopup(question);
    // The caller awaits a texture, so declining has to surface as a cancellation and not as a null
    // result.
    if (!answer || !isAlive()) throw CancelledException();

    const Response picked = co_await pickImage();
    if (!picked.loadedTexture) {
        // Only a real failure raises the alert and the count; backing out of the picker does
        // neither. The caller gets the same exception in both cases.
        if (!picked.cancelled) tellOfFailedClubPick();
        throw CancelledException();
    }
    setNumberTimesAndroidPermissionDenied(0);
    show(picked.loadedTexture);
    co_return picked.loadedTexture;
}

// When it fails again and again, the game probably isn't allowed to see his photos.
void ImagePicker::tellOfFailedClubPick() {
    const int failures = getNumberTimesAndroidPermissionDenied();
    setNumberTimesAndroidPermissionDenied(failures + 1);
    // Compares the count from before this failure. Starting at 0, the first and second failures
    // read 0 and 1 and get the plain alert; the third reads 2 and is the first to offer the
    // settings.
    const bool offersSettings = failures >= maxAndroidPermissionDenials;
    GenericModalData alert = popup(
        "common.alert",
        localized(offersSettings ? "settings.change-image.error-change" : "guilds.change-image.error-change-first"));
    if (offersSettings)
        alert.addButton("settings", localized("settings.title"), [] { device().picturePicker.openSettings().done(); });
    alert.addButton("ok", localized("common.ok"));
    UIManager::instance()->openGenericPopup(std::move(alert));
}

int ImagePicker::getNumberTimesAndroidPermissionDenied() {
    return preferences().getInt(androidPermissionDeniedPrefKey);
}

void ImagePicker::setNumberTimesAndroidPermissionDenied(int value) {
    preferences().setInt(androidPermissionDeniedPrefKey, value);
    // Saved with every change, because the count has to add up over separate attempts.
    preferences().save();
}
