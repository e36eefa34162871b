/*
 * Gives textures by web address, from the disk if a usable copy is there, else from the network by
 * way of a file. `loadTexture` shares a running load among its callers; `downloadIfNeededAndLoad`
 * tries the disk, then downloads and reads the file back. File and registry entry go under a hash
 * of the address, while `pendingTextureLoads` uses the address itself.
 */
#include "game/online/assets/TextureDownloader.h"

#include <filesystem>

#include "engine/data/Files.h"
#include "engine/graphics/Texture.h"
#include "game/online/assets/AssetManager.h"
#include "game/online/assets/DownloadPaths.h"
#include "game/online/assets/WebRequestHandler.h"

namespace {
constexpr std::uint64_t largestPicture = 32 << 20;  // bytes
}

TextureDownloader::TextureDownloader(CancellationToken destruction)
    : destruction(destruction),
      textureRegistry(makeOwner<TextureRegistry>(AssetManager::assetDataPath(), destruction)) {}

Task<bool> TextureDownloader::initTextureRegistry() {
    return textureRegistry->initialize(AssetManager::configuration().streamedAssetCacheLifetime);
}

bool TextureDownloader::isTextureCached(const std::string& url) const {
    return textureRegistry->contains(Utils::computeGuidHashFor(url));
}

TextureDownloader::Load TextureDownloader::loadTexture(const std::string& url) {
    if (const auto running = pendingTextureLoads.find(url); running != pendingTextureLoads.end())
        return running->second;
    const Load load = downloadIfNeededAndLoad(url);
    // A load that ended at once is already past the line that erases its entry; adding it now
    // would keep its result for good.
    if (load.isRunning()) pendingTextureLoads.emplace(url, load);
    return load;
}

TextureDownloader::Load TextureDownloader::downloadIfNeededAndLoad(std::string url) {
    std::shared_ptr<Texture> texture;
    if (isTextureCached(url)) texture = co_await loadTextureFromDisk(url);
    // Also reached when a cached file turned out damaged, because that load deleted it and gave
    // none. A failed download gives none, but a file that arrives and can't be decoded gives plain
    // grey.
    if (!texture && co_await downloadTexture(url)) {
        texture = co_await loadTextureFromDisk(url);
        if (!texture) texture = Texture::plain("grey");
    }
    pendingTextureLoads.erase(url);
    co_return texture;
}

Task<bool> TextureDownloader::downloadTexture(std::string url) {
    const RequestParams params{.url = url,
                               .cancellationToken = destruction,
                               .retryPolicy = RetryPolicy::Retry_After_Delay,
                               .file = Utils::getLocalDiskFilePath(url),
                               .largestFile = largestPicture};
    try {
        // The handler is a temporary of this expression, so it is held until the wait is over.
        co_await makeOwner<WebRequestHandler>(params)->send();
        co_return true;
    } catch (const Exception&) {
        logFilteredException(std::current_exception(), url);
        co_return false;
    }
}

TextureDownloader::Load TextureDownloader::loadTextureFromDisk(std::string url) {
    const std::string file = Utils::getLocalDiskFilePath(url), name = Utils::computeGuidHashFor(url);
    try {
        const auto texture = co_await loadUncompressedTextureFromDisk(file, destruction);
        texture->name = url;
        textureRegistry->update(name, false);
        co_return texture;
    } catch (const CancelledException&) {
    } catch (const Exception&) {
        // Cancellation is caught before this, for it says nothing about the file. Here the file
        // and its registry entry both go, so the next request downloads the picture again.
        logFilteredException(std::current_exception(), file);
        std::error_code ignored;
        std::filesystem::remove(file, ignored);
        textureRegistry->remove(name);
    }
    co_return nullptr;
}

TextureDownloader::Load TextureDownloader::loadUncompressedTextureFromDisk(std::string filePath,
                                                                           CancellationToken token) {
    // Runs on a worker, so it captures the path and not `this`.
    const auto decode = [filePath] {
        const auto texture = std::make_shared<Texture>();
        if (!texture->loadImage(bytesOf(readFile(filePath)))) throw Exception("It is no picture");
        texture->setWrap(TextureWrap::clamp);
        return texture;
    };
    return runOnPool(decode, std::move(token));
}
