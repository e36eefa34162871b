/*
 * Shows a picture from a web address or a bundled resource in an Image component, with a default
 * picture and a loading sign. Each load takes a number in beginFetch, and endFetch accepts only
 * the newest one, so a slow answer can't replace a later choice. Sprites that are set directly,
 * and the default picture, pass through cleanup, which also takes a number and so overtakes loads
 * under way.
 */
#include "game/ui/widgets/WebImage.h"

#include "engine/canvas/Image.h"
#include "engine/graphics/Sprite.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/Rejected.h"
#include "game/online/assets/AssetManager.h"
#include "game/online/assets/PictureAddress.h"

void WebImage::describe(TypeDescription<WebImage>& type) {
    type.name("WebImage")
        .base<Component>()
        .field("defaultImage", &WebImage::defaultImage)
        .field("imageUrl", &WebImage::imageUrl)
        .field("loadingSceneObject", &WebImage::loadingSceneObject)
        .field("image", &WebImage::ownImage);
}

void WebImage::onWake() {
    // Someone may have given it a picture before it woke. Then image() has filled ownImage or a
    // fetch is under way, and starting over would wipe that picture.
    if (ownImage || fetching) return;
    imageUrl.empty() ? setToDefaultImage() : updateImage().done();
}

Image* WebImage::image() {
    if (!ownImage) ownImage = getComponent<Image>();
    return ownImage.get();
}

// imageUrl holds the converted address, so the argument must be converted too before they can be
// compared.
bool WebImage::isFor(const std::string& url) const { return securedPictureAddress(url) == imageUrl; }

Promise<> WebImage::setImageUrl(std::string url) {
    imageUrl = securedPictureAddress(std::move(url));
    return updateImage();
}

void WebImage::showOrDefault(const std::string& url) {
    if (url.empty()) {
        imageUrl.clear();
        return setToDefaultImage();
    }
    // An address that is already set isn't loaded again, so refreshing a row doesn't flash the
    // default picture. A failure is swallowed here.
    if (!isFor(url)) setImageUrl(url).fail(*this, [](std::exception_ptr) {});
}

Promise<> WebImage::updateImage() {
    // This has to come before the fetch: its cleanup takes a new number and would otherwise
    // overtake the very request that is about to start.
    setToDefaultImage();
    if (imageUrl.empty()) return rejectedWith<void, NonFatalException>("Could not find image - imageUrl is EMPTY");
    return fetchTexture();
}

Task<> WebImage::fetchTexture() {
    const int request = beginFetch();
    const auto texture = co_await AssetManager::instance()->loadTexture(imageUrl);
    // A null texture changes nothing, so the default picture set before the fetch stays.
    if (endFetch(request)) setTexture(texture);
}

Promise<bool> WebImage::setResourceImageDefaultOnFail(const std::string& resourceImagePath) {
    // Nothing is cleared first here: the former picture stays until the sprite has come or proved
    // missing.
    if (!resourceImagePath.empty()) return fetchSprite(resourceImagePath);
    setToDefaultImage();
    return rejectedWith<bool, NonFatalException>("Could not find image path - resourceImagePath is EMPTY");
}

Task<bool> WebImage::fetchSprite(std::string path) {
    const int request = beginFetch();
    const auto sprite = co_await AssetManager::instance()->loadAssetAsync<Sprite>(path);
    if (endFetch(request)) sprite ? setSprite(sprite) : setToDefaultImage();
    // Tells whether the sprite exists, even if a newer request has overtaken this one and it
    // wasn't shown.
    co_return sprite != nullptr;
}

Promise<> WebImage::setImageWithDownloadSupport(const std::string& resourceImagePath,
                                                const std::string& resourceImagePath2, const std::string& url) {
    // Bundled pictures are tried first, in the order given, and shown at once. The download is
    // used only when neither is there.
    for (const std::string& path : {resourceImagePath, resourceImagePath2})
        if (const auto sprite = AssetManager::instance()->load<Sprite>(path)) {
            setSprite(sprite);
            return Promise<>::resolved();
        }
    return url.empty() ? rejectedWith<void, NonFatalException>("Can't find image to download.") : setImageUrl(url);
}

int WebImage::beginFetch() {
    fetching = true;
    activateLoadingUI(true);
    return newest.begin();
}

// False for a request that has been overtaken.
bool WebImage::endFetch(int request) {
    // Being alive is tested first, as the component may have been destroyed during the wait.
    if (!isAlive() || !newest.is(request)) return false;
    fetching = false;
    activateLoadingUI(false);
    return true;
}

void WebImage::setSprite(std::shared_ptr<Sprite> newSprite) {
    // Dropping the pending loads first keeps a late answer from covering this sprite.
    cleanup();
    applySprite(std::move(newSprite));
}

// Without a default picture, the one that is there stays.
void WebImage::setToDefaultImage() {
    cleanup();
    activateLoadingUI(false);
    if (defaultImage) applySprite(defaultImage);
}

void WebImage::setTexture(std::shared_ptr<Texture> texture2D) {
    if (!texture2D) return;
    assignedTexture = texture2D;
    applySprite(Sprite::of(std::move(texture2D)));
}

void WebImage::applySprite(std::shared_ptr<Sprite> sprite) {
    // An object without an Image component is let pass, and the loading sign is still switched
    // off.
    if (image()) image()->setSprite(std::move(sprite));
    activateLoadingUI(false);
}

void WebImage::activateLoadingUI(bool activate) {
    if (loadingSceneObject) loadingSceneObject->setActive(activate);
}

void WebImage::cleanup() {
    // The number is taken and thrown away, which makes every request under way outdated. Their
    // endFetch then returns false, so fetching is cleared here.
    newest.begin();
    fetching = false;
    assignedTexture = nullptr;
}
