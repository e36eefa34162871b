// Pictures by their address: downloaded once, then read from the device. Who asks for one that is on its way shares
// that load.
#pragma once
#include "game/online/assets/TextureRegistry.h"

class Texture;

class TextureDownloader : public Owner {
public:
    using Load = Task<std::shared_ptr<Texture>>;

    explicit TextureDownloader(CancellationToken destruction);
    // Fails when the file can't be read or is no picture.
    static Load loadUncompressedTextureFromDisk(std::string filePath, CancellationToken token);

    // None when the download fails; the grey texture when what came is no picture. A file that was damaged since is
    // fetched anew.
    Load loadTexture(const std::string& url);
    bool isTextureCached(const std::string& url) const;

    Task<bool> initTextureRegistry();
    Task<bool> pruneDownloadedTextures() { return textureRegistry->pruneAsync(Duration::zero()); }
    void deleteDownloadedTextures() { textureRegistry->deleteAllTextures().forget(); }

private:
    Load downloadIfNeededAndLoad(std::string url);
    Task<bool> downloadTexture(std::string url);
    Load loadTextureFromDisk(std::string url);  // none for a file that can't be used, which is deleted

    const CancellationToken destruction;
    const std::shared_ptr<TextureRegistry> textureRegistry;
    std::map<std::string, Load> pendingTextureLoads;
};
