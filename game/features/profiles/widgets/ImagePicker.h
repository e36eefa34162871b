// Lets the player choose one of his photos, as his own picture or as a club's logo. It stands on the picture that shows
// the choice.
#pragma once
#include <memory>
#include <string>

#include "engine/async/Task.h"
#include "engine/scene/Component.h"

class Texture;

class ImagePicker : public Component {
public:
    static void describe(TypeDescription<ImagePicker>& type);
    static constexpr const char* lockKey = "IMAGE_PICKER_LOCK";
    static constexpr int sideLength = 256;

    struct Response {
        std::shared_ptr<Texture> loadedTexture = {};
        std::string errorMsg = {};
        bool cancelled = false;
    };

    Task<Response> pickImage();  // never fails
    // Explains, picks, uploads, and tells how it went.
    void changeImage() { runProfileFlow().forget(); }
    // The caller uploads it. Cancelled when he has chosen none, also after a failure, of which he has been told.
    Task<std::shared_ptr<Texture>> pickClubImage();

    static int getNumberTimesAndroidPermissionDenied();
    static void setNumberTimesAndroidPermissionDenied(int value);

private:
    Task<> runProfileFlow();
    Task<> uploadNewPicture();
    Task<> removePicture();
    void tellOfFailedClubPick();
    void show(std::shared_ptr<Texture> picture);
};
