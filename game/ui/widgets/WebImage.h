// Shows a picture from an address, a path or a sprite, and a default one until it has come or when it doesn't. Only the
// newest request changes it; the promise of an older one resolves all the same.
#pragma once
#include "engine/async/Task.h"
#include "engine/scene/Component.h"
#include "game/ui/framework/NewestRequest.h"

class Image;
struct Sprite;
class Texture;

class WebImage : public Component {
public:
    static void describe(TypeDescription<WebImage>& type);

    std::shared_ptr<Sprite> defaultImage;
    std::string imageUrl;
    Image* image();  // that of its own object unless set
    // Whether this address is the one that it shows or waits for.
    bool isFor(const std::string& url) const;

    // An address or the path of a sprite. Rejected for an empty one. Plain HTTP is for the game's own server only.
    Promise<> setImageUrl(std::string url);
    // For who doesn't wait: without an address, or when it fails, the default picture shows. The same one isn't fetched
    // again.
    void showOrDefault(const std::string& url);
    Promise<> updateImage();
    // With whether there is such a sprite. Rejected for an empty path.
    Promise<bool> setResourceImageDefaultOnFail(const std::string& resourceImagePath);
    // The first of the three that exists.
    Promise<> setImageWithDownloadSupport(const std::string& resourceImagePath, const std::string& resourceImagePath2,
                                          const std::string& url);
    void setSprite(std::shared_ptr<Sprite> newSprite);
    void setToDefaultImage();
    void setTexture(std::shared_ptr<Texture> texture2D);  // a load on its way still replaces it

    void activateLoadingUI(bool activate);
    bool isFetching() const { return fetching; }
    std::shared_ptr<Texture> currentAssignedTexture() const { return assignedTexture; }
    void cleanup();  // forgets what is on its way

protected:
    void onWake() override;

private:
    Task<> fetchTexture();
    Task<bool> fetchSprite(std::string path);
    int beginFetch();
    bool endFetch(int request);
    void applySprite(std::shared_ptr<Sprite> sprite);

    Ref<Image> ownImage;
    Ref<Object> loadingSceneObject;
    std::shared_ptr<Texture> assignedTexture;
    NewestRequest newest;
    bool fetching = false;
};
