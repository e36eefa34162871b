/*
 * Loads textures and sprites from picture files. A drawing states its size in the SVG, but its
 * pixels come from PNG files rendered beforehand, of which Artwork picks one by the size asked
 * for. A texture made from a drawing is read at once in the usual size, whereas a sprite keeps the
 * Artwork and leaves the choice until it is drawn.
 */
#include "engine/graphics/Artwork.h"

#include <cstdio>
#include <filesystem>

#include "engine/base/Log.h"
#include "engine/data/Files.h"
#include "engine/graphics/Sprite.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"

namespace {

// Must ascend, because Artwork::read stops at the first size that is large enough.
constexpr int renderedSizes[] = {256, 512, 1024, 2048};  // as in tools/render-art.sh
constexpr float usualSize = 512;                         // where nobody knows how large it will be seen

// Bytes in `given` take the place of the file, whose name then serves only the log. The grey pixel
// is there for when reading fails.
std::shared_ptr<Texture> readTexture(const std::string& file, const std::string* given = nullptr) {
    auto texture = std::make_shared<Texture>(1, 1, Color32{128, 128, 128, 255});
    const bool isRead = given
                            ? texture->loadImage({reinterpret_cast<const std::uint8_t*>(given->data()), given->size()})
                            : texture->loadFile(file);
    if (!isRead) logError("This is no picture: " + file);
    return texture;
}

// A link is another name of the drawing that it leads to.
std::string renderedPath(const ResourceFile& file) {
    namespace fs = std::filesystem;
    // Cuts the resource's own path off to find the content folder. For /game/content/ui/star.svg
    // with the path ui/star, 7 + 4 characters go, and the result is
    // /game/content/.rendered/ui/star.
    const std::size_t ownLength = file.path.size() + std::string_view(".svg").size();
    const fs::path content = fs::canonical(file.file.substr(0, file.file.size() - ownLength));
    return (content / ".rendered" / fs::canonical(file.file).lexically_relative(content).replace_extension()).string();
}

std::shared_ptr<Texture> loadTexture(const ResourceFile& file) {
    const auto texture =
        file.file.ends_with(".svg") ? Artwork(file).read(usualSize) : readTexture(file.file, file.text.get());
    texture->name = file.path;
    return texture;
}

std::shared_ptr<Sprite> loadSprite(const ResourceFile& file) {
    if (file.file.ends_with(".svg")) return Sprite::of(std::make_shared<Artwork>(file));
    // Goes through the resources rather than reading the picture here, so the Texture loader does
    // the work.
    if (!file.file.ends_with(".txt")) return Sprite::of(resources().load<Texture>(file.path));
    auto sprite = std::make_shared<Sprite>();
    readRecord(typeOf<Sprite>(), sprite.get(), file.read(), file.file);
    return sprite;
}

}  // namespace

Artwork::Artwork(const ResourceFile& file) : rendered(renderedPath(file)) {
    name = file.path;
    const std::string text = file.read();
    const std::size_t box = text.find("viewBox=");
    float width = 0, height = 0;
    // The first two numbers are skipped and not counted, so 2 means that width and height were
    // both read: viewBox="0 0 24 32" gives 24 by 32.
    if (box == text.npos || std::sscanf(text.substr(box, 80).c_str(), "viewBox=\"%*f %*f %f %f", &width, &height) != 2)
        throw Exception(file.file + " has no viewBox");
    columns = std::max(roundToInt(width), 1);
    rows = std::max(roundToInt(height), 1);
}

std::shared_ptr<Texture> Artwork::read(float pixels) const {
    std::string chosen = rendered + ".png";
    for (const int size : renderedSizes) {
        const std::string file = rendered + '.' + std::to_string(size) + ".png";
        // A missing size ends the search, so larger ones after a gap aren't considered. If the
        // first is missing, the name without a size is tried.
        if (!std::filesystem::exists(file)) break;
        chosen = file;
        // A picture may be stretched by 5 percent before the next size is taken: 530 pixels still
        // get 512, 540 get 1024.
        if (static_cast<float>(size) * 1.05f >= pixels) break;
    }
    const auto texture = readTexture(chosen);
    texture->setFilter(TextureFilter::linear);
    texture->setWrap(TextureWrap::clamp);
    return texture;
}

// Returns a reference to the member, so a later call for more pixels changes what it refers to.
const std::shared_ptr<Texture>& Artwork::kept(float pixels) {
    if (largest && pixels <= largestAsked) return largest;
    largest = read(pixels);
    const auto side = static_cast<float>(std::max(largest->width(), largest->height()));
    // Remembers up to which request this picture will do: 512 serves up to 537.6. If even the
    // picture just read falls short, there is no larger one, and infinity keeps later calls from
    // reading it again.
    largestAsked = side * 1.05f < pixels ? INFINITY : side * 1.05f;
    return largest;
}

unsigned Artwork::prepare() { return kept(usualSize)->prepare(); }

void addPictureLoaders() {
    addResourceLoader<Texture>("", {".png", ".jpg", ".svg"}, loadTexture, true);
    addResourceLoader<Sprite>("", {".txt", ".svg", ".png", ".jpg"}, loadSprite);
}
