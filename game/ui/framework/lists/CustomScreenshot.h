// Makes pictures to share, on a hidden canvas with a camera of its own: the template "Prefabs/HiddenScreenshot".
#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/async/Routine.h"

class Canvas;
class Image;
class Texture;

namespace CustomScreenshot {

// The picture with a line of text on it, as large as the screen would show it.
std::shared_ptr<Texture> overlayText(std::shared_ptr<Texture> texture, std::string textToAdd);
std::shared_ptr<Texture> captureHiddenScreenshotCanvasImage(Canvas& screenshotCanvas, const Image& img);
// Calls back once; with none when no picture came.
Routine downloadImage(std::string url, std::function<void(std::shared_ptr<Texture>)> callback);

}  // namespace CustomScreenshot
