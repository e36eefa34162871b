// Pictures of the screen: as a frosted backdrop, and as files for developers.
#pragma once
#include <string>
#include <vector>

#include "engine/scene/Component.h"

class Image;
class Texture;

// When enabled it shows the screen, shrunk and blurred, in its images.
class ScreenshotToImage : public Component {
public:
    static void describe(TypeDescription<ScreenshotToImage>& type);
    std::vector<Ref<Image>> images;
    int blurriness = 5;  // the radius, in pixels of the shrunken picture
    float resolution = 0.1f;

    void UpdateScreenshot();  // at the end of the frame
    void Cleanup();
    static void BlurTexture(Texture& texture, int radius);

protected:
    void onEnabled() override { UpdateScreenshot(); }
    void onDisabled() override { Cleanup(); }

private:
    Routine capture();
    std::shared_ptr<Texture> runtimeTexture;
};

// Saves numbered pictures into the folder Screenshots on the desktop.
class SimpleScreenshot : public Component {
public:
    static void describe(TypeDescription<SimpleScreenshot>& type);
    std::string screenshotName = "screenshot";
    int screenshotNumber = 1;
    void CaptureScreenshot();
};
