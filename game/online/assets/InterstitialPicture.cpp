/*
 * Tries the localized address, then the English one, and stores the texture in the item.
 */
#include "game/online/assets/InterstitialPicture.h"

#include "game/core/errors/NonFatalException.h"
#include "game/online/assets/AssetManager.h"
#include "game/online/models/InterstitialItem.h"

namespace {

// None also when a reload has ended the downloads.
Task<std::shared_ptr<Texture>> pictureAt(std::string url) {
    // Checked for each address, since a reload can happen while the first picture is on its way.
    if (AssetManager::instanceInvalid()) co_return nullptr;
    co_return co_await AssetManager::instance()->loadTexture(std::move(url));
}

}  // namespace

Task<std::shared_ptr<Texture>> loadLocalizedImage(std::shared_ptr<InterstitialItem> item) {
    const std::string ofItem = " for interstitial id " + item->interstitialId;
    if (!item->hasImageUrl()) throw NonFatalException("image not specified" + ofItem);
    const std::string localized = item->localizedImageUrl(), english = item->englishImageUrl();
    // A picture from an earlier call goes first, so that a failure leaves the item without one.
    item->imageTexture = nullptr;
    std::shared_ptr<Texture> picture = co_await pictureAt(localized);
    // With equal addresses a second try would repeat the first.
    if (!picture && english != localized) picture = co_await pictureAt(english);
    if (!picture) throw NonFatalException("Can't download image " + localized + ofItem);
    co_return item->imageTexture = picture;
}
