/*
 * Packs small copies of drawings and emoji onto shared pages, in rows called shelves. placePicture
 * and placeEmoji ask the atlas by name and size; it looks on the current page, then on full pages
 * that are still alive, and only then loads the source and shrinks it. When a page has no room
 * left, a new one begins and the old one is held only weakly. leaveFullPages asks the graphics to
 * let go of such pages, which frees them once nobody holds them.
 */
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
#include "engine/scene/Scene.h"

namespace {

// The same for every page, as texelAt counts rows by it on old and new ones; only the height
// differs.
constexpr int pageWidth = 2048;
// Linear filtering reads past the edge of a picture, where its neighbour's colours would otherwise
// mix in.
constexpr int rim = 1;  // texels around each picture that repeat its edge

// Few sizes, so that a picture which grows isn't made anew for every step.
int sizeFor(float pixels) {
    // Must stay in rising order for the search. 50 pixels give 64, and anything above 384 gives
    // 384.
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
    // Goes one texel beyond the patch on each side. For x from 2.5 to 4 it visits texels 1 to 4,
    // with shares of 0, 0.5, 1 and 0.
    for (int y = std::max(static_cast<int>(patch.y) - 1, 0); y < top; ++y) {
        const float row = shareOf(y, patch.y, patch.max().y);
        for (int x = std::max(static_cast<int>(patch.x) - 1, 0); x < right; ++x) {
            const Color32 texel = texels[static_cast<std::size_t>(y) * source.width() + x];
            // The small addition lets texels just outside the patch give their colour where
            // nothing inside has any. Alpha comes from the plain share, so they don't make the
            // result less transparent.
            const float share = row * shareOf(x, patch.x, patch.max().x), counted = (share + 1e-4f) * texel.a;
            r += texel.r * counted;
            g += texel.g * counted;
            b += texel.b * counted;
            weight += counted;
            cover += share * texel.a;
        }
    }
    const auto byte = [](float value) { return static_cast<std::uint8_t>(std::min(value + 0.5f, 255.f)); };
    // Nothing visible in or around the patch; the divisions below would be by zero.
    if (weight <= 0) return {0, 0, 0, 0};
    return {byte(r / weight), byte(g / weight), byte(b / weight), byte(cover / (patch.width * patch.height))};
}

// places and shelves describe the current page only and must change together with it. There is no
// page until the first picture needs room.
class Atlas {
public:
    template<class Load>
    PlacedPicture find(const std::string& name, float pixels, const Load& load) {
        const Key key(name, sizeFor(pixels));
        auto known = places.find(key);
        if (known == places.end()) {
            Place place;  // comes first: it may begin a new page
            // Copying from an old page saves loading and shrinking again. The shared pointer keeps
            // that page alive meanwhile.
            if (const auto [texture, old] = findOnFullPages(key); texture) {
                place = copy(*texture, old);
            } else {
                const std::shared_ptr<Texture> source = load(key.second);
                // Nothing is remembered about a failure, so the next request tries to load again.
                if (!source) return {};
                place = add(*source, key.second);
            }
            known = places.emplace(key, place).first;
        }
        const Vec2 texel{1.f / pageWidth, 1.f / static_cast<float>(page->height())};
        const auto [left, bottom, width, height] = known->second;
        // The rim stays out of the result: a place at left 0 with a width of 66 gives u from
        // 1/2048 to 65/2048.
        return {page,
                {static_cast<float>(left + rim) * texel.x, static_cast<float>(bottom + rim) * texel.y,
                 static_cast<float>(width - 2 * rim) * texel.x, static_cast<float>(height - 2 * rim) * texel.y}};
    }

    // The full pages that are still shown.
    std::vector<std::shared_ptr<Texture>> fullPagesInUse() {
        std::erase_if(fullPages, [](const FullPage& full) { return full.texture.expired(); });
        std::vector<std::shared_ptr<Texture>> pages;
        for (const FullPage& full : fullPages) pages.push_back(full.texture.lock());
        return pages;
    }

private:
    using Key = std::pair<std::string, int>;
    struct Place {  // in texels, with the rim
        int left = 0, bottom = 0, width = 0, height = 0;
    };
    using Places = std::map<Key, Place>;
    struct FullPage {
        // Weak, so that a page lives only as long as someone outside the atlas still holds it.
        std::weak_ptr<Texture> texture;
        Places places;
    };
    struct Shelf {
        int bottom, height, used;
    };

    std::pair<std::shared_ptr<Texture>, Place> findOnFullPages(const Key& key) const {
        for (const FullPage& full : fullPages)
            if (const auto known = full.places.find(key); known != full.places.end())
                if (auto texture = full.texture.lock()) return {std::move(texture), known->second};
        return {};
    }

    Place copy(const Texture& from, const Place& old) {
        const Place place = makeRoom(old.width, old.height);
        for (int row = 0; row < place.height; ++row)
            std::copy_n(&from.pixels()[texelAt(old.left, old.bottom + row)], place.width,
                        &page->pixels()[texelAt(place.left, place.bottom + row)]);
        page->applyPart(place.left, place.bottom, place.width, place.height);
        return place;
    }

    Place add(const Texture& source, int longerSide) {
        // A source of 300 by 200 with a longer side of 96 becomes 96 by 64, and each texel is the
        // mean of 3.125 by 3.125 source texels. Very thin pictures keep at least one texel.
        const float shrink =
            static_cast<float>(longerSide) / static_cast<float>(std::max(source.width(), source.height()));
        const int width = std::max(roundToInt(static_cast<float>(source.width()) * shrink), 1);
        const int height = std::max(roundToInt(static_cast<float>(source.height()) * shrink), 1);
        const Place place = makeRoom(width + 2 * rim, height + 2 * rim);

        const Vec2 step{static_cast<float>(source.width()) / static_cast<float>(width),
                        static_cast<float>(source.height()) / static_cast<float>(height)};
        std::vector<Color32>& texels = page->pixels();
        // Runs over the rim as well; the clamped coordinates make it repeat the nearest edge
        // texel.
        for (int y = -rim; y < height + rim; ++y)
            for (int x = -rim; x < width + rim; ++x)
                texels[texelAt(place.left + rim + x, place.bottom + rim + y)] =
                    meanOf(source, {static_cast<float>(std::clamp(x, 0, width - 1)) * step.x,
                                    static_cast<float>(std::clamp(y, 0, height - 1)) * step.y, step.x, step.y});
        page->applyPart(place.left, place.bottom, place.width, place.height);
        return place;
    }

    static std::size_t texelAt(int x, int y) {
        return static_cast<std::size_t>(y) * pageWidth + static_cast<std::size_t>(x);
    }

    Place makeRoom(int width, int height) {
        // The reference holds only until another shelf is added, so it is used at once. With sides
        // of at most 384 and the rim, a picture always fits on an empty page.
        Shelf& shelf = shelfFor(width, height);
        return {std::exchange(shelf.used, shelf.used + width), shelf.bottom, width, height};
    }

    Shelf& shelfFor(int width, int height) {
        // A shelf may be up to half as high again as the picture, which limits wasted space: a
        // height of 66 takes shelves from 66 to 99.
        for (Shelf& shelf : shelves)
            if (shelf.height >= height && shelf.height <= height * 3 / 2 && shelf.used + width <= pageWidth)
                return shelf;
        // Shelves are stacked upwards, so the last one marks where free space begins.
        const int top = shelves.empty() ? 0 : shelves.back().bottom + shelves.back().height;
        if (page && top + height <= page->height()) return shelves.emplace_back(top, height, 0);
        beginPage();
        return shelves.emplace_back(0, height, 0);
    }

    void beginPage() {
        // Must come before page is replaced, as the recorded places belong to the old texture.
        if (page) fullPages.push_back({page, std::move(places)});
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
    Places places;
    std::vector<FullPage> fullPages;
};

PerRun<Atlas> atlas;

}  // namespace

PlacedPicture placePicture(const Sprite& sprite, float pixels) {
    const Rect part = shareOfTexture(sprite);
    auto* const artwork = dynamic_cast<Artwork*>(sprite.texture.get());
    if (!artwork || !canDraw()) return {sprite.texture, part};
    // From the size of the sprite to that of the whole drawing: a sprite that takes half of it and
    // is seen at 60 pixels needs the drawing at 120, which sizeFor makes 128.
    pixels /= std::max({part.width, part.height, 0.01f});
    if (pixels > largestSharedPicture) return {artwork->kept(pixels), part};
    const auto [page, whole] =
        atlas->find(artwork->source(), pixels, [&](int size) { return artwork->read(static_cast<float>(size)); });
    return {page, Rect::fromMinMax(whole.pointAt(part.min()), whole.pointAt(part.max()))};
}

PlacedPicture placeEmoji(Font& font, std::uint32_t glyph, float pixels) {
    if (!canDraw()) return {Texture::plain("white"), {0, 0, 1, 1}};
    // The loader ignores the size, because add scales whatever picture the font gives.
    return atlas->find("emoji " + std::to_string(glyph), pixels, [&](int) { return font.pictureOf(glyph); });
}

void leaveFullPages() {
    // These pointers keep the pages alive while the graphics leave them; the pages can go when
    // this function ends.
    const std::vector<std::shared_ptr<Texture>> pages = atlas->fullPagesInUse();
    if (pages.empty()) return;
    for (Graphic* const graphic : findAll<Graphic>(true)) graphic->leave(pages);
}
