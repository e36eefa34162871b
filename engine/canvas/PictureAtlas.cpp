#include "engine/canvas/PictureAtlas.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/base/PerRun.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/text/Fonts.h"
#include "engine/graphics/Artwork.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Sprite.h"
#include "engine/math/Numbers.h"

namespace {

constexpr int pageWidth = 2048;
constexpr int rim = 1;  // texels around each picture that repeat its edge

// Few sizes, so that a picture which grows isn't made anew for every step.
int sizeFor(float pixels) {
    constexpr int sizes[] = {24, 32, 40, 48, 64, 80, 96, 128, 160, 192, 256, 320, 384};
    const int* const found = std::ranges::lower_bound(sizes, roundToInt(pixels));
    return found == std::end(sizes) ? sizes[std::size(sizes) - 1] : *found;
}

// The mean of a patch. Where it is transparent it takes the colour of its surroundings, so that no dark fringe shows.
Color32 meanOf(const Texture& source, Rect patch) {
    float r = 0, g = 0, b = 0, weight = 0, cover = 0;
    const int right = std::min(ceilToInt(patch.max().x) + 1, source.width());
    const int top = std::min(ceilToInt(patch.max().y) + 1, source.height());
    const std::vector<Color32>& texels = source.pixels();
    const auto shareOf = [](int texel, float from, float to) {
        return std::max(0.f, std::min(static_cast<float>(texel + 1), to) - std::max(static_cast<float>(texel), from));
    };
    for (int y = std::max(static_cast<int>(patch.y) - 1, 0); y < top; ++y) {
        const float row = shareOf(y, patch.y, patch.max().y);
        for (int x = std::max(static_cast<int>(patch.x) - 1, 0); x < right; ++x) {
            const Color32 texel = texels[static_cast<std::size_t>(y) * source.width() + x];
            const float share = row * shareOf(x, patch.x, patch.max().x), counted = (share + 1e-4f) * texel.a;
            r += texel.r * counted;
            g += texel.g * counted;
            b += texel.b * counted;
            weight += counted;
            cover += share * texel.a;
        }
    }
    const auto byte = [](float value) { return static_cast<std::uint8_t>(std::min(value + 0.5f, 255.f)); };
    if (weight <= 0) return {0, 0, 0, 0};
    return {byte(r / weight), byte(g / weight), byte(b / weight), byte(cover / (patch.width * patch.height))};
}

class Atlas {
public:
    template<class Load>
    PlacedPicture find(const std::string& name, float pixels, const Load& load) {
        const std::pair key(name, sizeFor(pixels));
        if (const auto known = places.find(key); known != places.end()) return {page, known->second};
        const std::shared_ptr<Texture> source = load(key.second);
        if (!source) return {};
        const Rect uv = add(*source, key.second);  // may begin a new page
        places.emplace(key, uv);
        return {page, uv};
    }

private:
    struct Shelf {
        int bottom, height, used;
    };

    Rect add(const Texture& source, int longerSide) {
        const float shrink =
            static_cast<float>(longerSide) / static_cast<float>(std::max(source.width(), source.height()));
        const int width = std::max(roundToInt(static_cast<float>(source.width()) * shrink), 1);
        const int height = std::max(roundToInt(static_cast<float>(source.height()) * shrink), 1);
        Shelf& shelf = shelfFor(width + 2 * rim, height + 2 * rim);
        const int left = shelf.used + rim, bottom = shelf.bottom + rim;
        shelf.used += width + 2 * rim;

        const Vec2 step{static_cast<float>(source.width()) / static_cast<float>(width),
                        static_cast<float>(source.height()) / static_cast<float>(height)};
        std::vector<Color32>& texels = page->pixels();
        for (int y = -rim; y < height + rim; ++y)
            for (int x = -rim; x < width + rim; ++x)
                texels[static_cast<std::size_t>(bottom + y) * pageWidth + left + x] =
                    meanOf(source, {static_cast<float>(std::clamp(x, 0, width - 1)) * step.x,
                                    static_cast<float>(std::clamp(y, 0, height - 1)) * step.y, step.x, step.y});
        page->applyPart(left - rim, bottom - rim, width + 2 * rim, height + 2 * rim);
        const Vec2 texel{1.f / pageWidth, 1.f / static_cast<float>(page->height())};
        return {static_cast<float>(left) * texel.x, static_cast<float>(bottom) * texel.y,
                static_cast<float>(width) * texel.x, static_cast<float>(height) * texel.y};
    }

    Shelf& shelfFor(int width, int height) {
        for (Shelf& shelf : shelves)
            if (shelf.height >= height && shelf.height <= height * 3 / 2 && shelf.used + width <= pageWidth)
                return shelf;
        const int top = shelves.empty() ? 0 : shelves.back().bottom + shelves.back().height;
        if (page && top + height <= page->height()) return shelves.emplace_back(top, height, 0);
        beginPage();
        return shelves.emplace_back(0, height, 0);
    }

    void beginPage() {
        // All pictures of a screen have room in it, and new memory is dear.
        const bool isForLargeScreen = Screen::width() * Screen::height() > 1'000'000;
        page = std::make_shared<Texture>(pageWidth, isForLargeScreen ? 2048 : 1024, Color32{0, 0, 0, 0});
        page->name = "pictures";
        page->setFilter(TextureFilter::linear);
        page->setWrap(TextureWrap::clamp);
        page->apply(false);
        shelves.clear();
        places.clear();
    }

    std::shared_ptr<Texture> page;
    std::vector<Shelf> shelves;
    std::map<std::pair<std::string, int>, Rect> places;
};

PerRun<Atlas> atlas;

}  // namespace

PlacedPicture placePicture(const Sprite& sprite, float pixels) {
    const Rect part = shareOfTexture(sprite);
    auto* const artwork = dynamic_cast<Artwork*>(sprite.texture.get());
    if (!artwork || !canDraw()) return {sprite.texture, part};
    pixels /= std::max({part.width, part.height, 0.01f});
    if (pixels > largestSharedPicture) return {artwork->kept(pixels), part};
    const auto [page, whole] =
        atlas->find(artwork->source(), pixels, [&](int size) { return artwork->read(static_cast<float>(size)); });
    return {page, Rect::fromMinMax(whole.pointAt(part.min()), whole.pointAt(part.max()))};
}

PlacedPicture placeEmoji(Font& font, std::uint32_t glyph, float pixels) {
    if (!canDraw()) return {Texture::plain("white"), {0, 0, 1, 1}};
    return atlas->find("emoji " + std::to_string(glyph), pixels, [&](int) { return font.pictureOf(glyph); });
}
