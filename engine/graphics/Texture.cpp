/*
 * Keeps a picture in main memory and brings it to the GPU when it is prepared for drawing. Changes
 * merely note what is out of date and take a new version; prepare() then uploads the whole picture
 * or just the changed parts. A texture loaded from a file learns its size at once, while its
 * pixels may be decoded on a worker. They are dropped after the upload, because fetchPixels() can
 * read the file again. Once a caller gets writable pixels the source is forgotten, and the copy in
 * memory is the one that counts.
 */
#include "engine/graphics/Texture.h"

#include <algorithm>
#include <array>
#include <bit>
#include <epoxy/gl.h>
#include <mutex>
#include <optional>

#include "engine/async/WorkerPool.h"
#include "engine/base/Log.h"
#include "engine/data/Files.h"
#include "engine/graphics/PictureFile.h"
#include "engine/graphics/Quality.h"
#include "engine/types/TypeDescription.h"

namespace {

constexpr int largestSide = 16384, largestLoadedSide = 4096;

// Also gives the offset of a row: area(columns, y) is where row y begins.
std::size_t area(int width, int height) { return static_cast<std::size_t>(width) * static_cast<std::size_t>(height); }

// The added half makes the cast round to the nearest: mix(10, 20, 0.25) is 12.5 + 0.5, so 13. With
// t from 0 to 1 the result fits a byte, as 255.5 is cut to 255.
std::uint8_t mix(float a, float b, float t) { return static_cast<std::uint8_t>(a + (b - a) * t + 0.5f); }

Color32 mix(Color32 a, Color32 b, float t) {
    return {mix(a.r, b.r, t), mix(a.g, b.g, t), mix(a.b, b.b, t), mix(a.a, b.a, t)};
}

// Between which two rows or columns of the larger picture one of the half as large lies, and how near to the second, in
// sixteenths.
struct Tap {
    std::size_t first, second;
    std::uint32_t share;
};

// Maps the centre of each smaller pixel back to the larger row. Length 4 gives positions 0.5 and
// 2.5, an even mix of two neighbours. Length 5 has a step of 2.5 and gives 0.75 and 3.25: pixels 0
// and 1 with share 12, then 3 and 4 with share 4. Length 1 yields one tap with both indices 0.
std::vector<Tap> tapsOf(int length) {
    std::vector<Tap> taps(static_cast<std::size_t>(std::max(1, length / 2)));
    const float step = static_cast<float>(length) / static_cast<float>(taps.size());
    for (std::size_t i = 0; i < taps.size(); ++i) {
        const float from = std::max(0.0f, (static_cast<float>(i) + 0.5f) * step - 0.5f);
        const auto first = static_cast<std::size_t>(from);
        taps[i] = {first, std::min(first + 1, static_cast<std::size_t>(length - 1)),
                   static_cast<std::uint32_t>((from - static_cast<float>(first)) * 16 + 0.5f)};
    }
    return taps;
}

// Mixes four pixels for each new one, two channels at a time in one 32-bit number. The four
// weights add up to 256, so a channel reaches at most 255 * 256 = 65280, which fits its 16 bits
// and never spills into its neighbour. The upper byte of each sum is the result: 10, 20, 30 and 40
// with weight 64 each make 6400, and so 25.
std::vector<Color32> halved(const std::vector<Color32>& pixels, int width, int height) {
    constexpr std::uint32_t everySecondByte = 0x00FF00FF;
    const std::vector<Tap> across = tapsOf(width), up = tapsOf(height);
    std::vector<Color32> half(across.size() * up.size());
    Color32* out = half.data();
    for (const Tap& y : up) {
        const Color32 *const low = &pixels[y.first * static_cast<std::size_t>(width)],
                             *const high = &pixels[y.second * static_cast<std::size_t>(width)];
        for (const Tap& x : across) {
            std::uint32_t even = 0, odd = 0;  // two channels each
            const auto add = [&](Color32 pixel, std::uint32_t weight) {
                const auto bits = std::bit_cast<std::uint32_t>(pixel);
                even += (bits & everySecondByte) * weight;
                odd += (bits >> 8 & everySecondByte) * weight;
            };
            add(low[x.first], (16 - x.share) * (16 - y.share));
            add(low[x.second], x.share * (16 - y.share));
            add(high[x.first], (16 - x.share) * y.share);
            add(high[x.second], x.share * y.share);
            *out++ = std::bit_cast<Color32>((even >> 8 & everySecondByte) | (odd & ~everySecondByte));
        }
    }
    return half;
}

// As `glGenerateMipmap`, for drivers that draw with the processor: those translate a program for each new kind of
// texture before they begin, which takes much longer than the work itself.
void makeMips(const std::vector<Color32>& picture, int width, int height) {
    std::vector<Color32> pixels;
    // Each level is made from the one before, down to 1 by 1, and goes to the texture that is
    // bound. A picture of 5 by 2 gives 2 by 1, then 1 by 1; a side that has reached 1 waits there
    // for the other.
    for (int level = 1; width > 1 || height > 1; ++level) {
        pixels = halved(level == 1 ? picture : pixels, width, height);
        width = std::max(1, width / 2);
        height = std::max(1, height / 2);
        glTexImage2D(GL_TEXTURE_2D, level, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    }
}

}  // namespace

// A picture that a worker is to read. Who needs it sooner reads it himself.
class Texture::Reading {
public:
    explicit Reading(std::string file) : file(std::move(file)) {}
    void run() {
        // Worker and user both come through here: the first decodes, and the other waits until
        // that is finished.
        std::call_once(once, [this] { picture = decodePicture(bytesOf(file), largestSide); });
    }
    std::optional<DecodedPicture> take() {
        run();
        // Moves the picture out, so it can be taken once; fetchPixels() gives up its reading
        // before it calls this.
        return std::move(picture);
    }

private:
    // The bytes of the file, not its name.
    std::string file;
    std::once_flag once;
    std::optional<DecodedPicture> picture;
};

// Sizes outside the range are clamped rather than refused, so there is at least one pixel.
Texture::Texture(int width, int height, Color32 fill)
    : columns(std::clamp(width, 1, largestSide)),
      rows(std::clamp(height, 1, largestSide)),
      content(area(columns, rows), fill) {}

Texture::~Texture() = default;

bool Texture::loadImage(std::span<const std::uint8_t> file, int longestSide) {
    std::optional<DecodedPicture> picture = decodePicture(file, longestSide);
    if (!picture) return false;
    columns = picture->width;
    rows = picture->height;
    content = std::move(picture->pixels);
    // These pixels have no file to come back from. With the source empty, prepare() keeps them,
    // and fetchPixels() ignores a reading left over from loadFile().
    source.clear();
    apply();
    return true;
}

bool Texture::loadFile(const std::string& file) {
    std::string bytes = readFileIfPresent(file).value_or("");
    const std::optional<DecodedPicture> size = decodePicture(bytesOf(bytes), largestLoadedSide, false);
    if (!size) return false;
    columns = size->width;
    rows = size->height;
    // Empty pixels together with a source tell fetchPixels() that the picture has yet to be
    // brought in.
    content = {};
    source = file;
    reading = std::make_shared<Reading>(std::move(bytes));
    // The job holds its own share of the reading and nothing of the texture, so the texture may go
    // away or load something else meanwhile. Off the main thread the decoding happens right here.
    isMainThread() ? startOnPool(makeJob([reading = reading] { reading->run(); })) : reading->run();
    apply();
    return true;
}

void Texture::fetchPixels() const {
    // Taken out before the test, so that a reading no longer needed is let go as well.
    const std::shared_ptr<Reading> begun = std::exchange(reading, nullptr);
    if (source.empty() || !content.empty()) return;
    std::optional<DecodedPicture> picture =
        begun ? begun->take() : decodePicture(bytesOf(readFileIfPresent(source).value_or("")), largestSide);
    // Size and version were given out before the pixels were decoded. A picture of another size
    // would not match them, so grey of the expected size takes its place.
    const bool isSame = picture && picture->width == columns && picture->height == rows;
    if (!isSame) logError(source + " is damaged, or has changed while it was in use");
    content =
        isSame ? std::move(picture->pixels) : std::vector<Color32>(area(columns, rows), Color32{128, 128, 128, 255});
}

const std::vector<Color32>& Texture::pixels() const {
    fetchPixels();
    return content;
}

std::vector<Color32>& Texture::pixels() {
    fetchPixels();
    // Only after fetching, which needs the source. From here on the file can't replace what the
    // caller writes, and prepare() won't free it. The caller has to call apply() or applyPart()
    // for changes to reach the GPU.
    source.clear();  // they may become others
    return content;
}

// Uploads nothing itself; the next prepare() does. It also brings a released texture back into
// use.
void Texture::apply(bool mips) {
    seen = nextVersion();
    allChanged = true;
    withMips = mips;
    released = false;
}

void Texture::applyPart(int x, int y, int width, int height) {
    // Both edges are clamped, not the width: x = -2 with width 5 becomes 0 to 3. A part wholly
    // outside is not queued.
    const int left = std::clamp(x, 0, columns), right = std::clamp(x + width, 0, columns);
    const int low = std::clamp(y, 0, rows), high = std::clamp(y + height, 0, rows);
    seen = nextVersion();
    if (right > left && high > low) changedParts.push_back({left, low, right - left, high - low});
}

void Texture::resize(int width, int height) {
    columns = std::clamp(width, 1, largestSide);
    rows = std::clamp(height, 1, largestSide);
    // The old picture is not scaled but replaced with white.
    content.assign(area(columns, rows), Color32{255, 255, 255, 255});
    source.clear();
    apply(withMips);
}

std::vector<std::uint8_t> Texture::encodePng() const {
    // The call also brings the pixels into `content`, which is used next. Their number is wrong if
    // a caller resized the vector; the result is then empty.
    if (pixels().size() != area(columns, rows)) return {};
    return ::encodePng(columns, rows, content);
}

std::shared_ptr<Texture> Texture::scaledCopy(int width, int height) const {
    auto copy = std::make_shared<Texture>(width, height);
    if (pixels().size() != area(columns, rows)) return copy;
    const auto at = [this](int x, int y) {
        return content[area(columns, std::clamp(y, 0, rows - 1)) +
                       static_cast<std::size_t>(std::clamp(x, 0, columns - 1))];
    };
    const float stepX = static_cast<float>(columns) / static_cast<float>(copy->columns);
    const float stepY = static_cast<float>(rows) / static_cast<float>(copy->rows);
    Color32* out = copy->content.data();
    for (int y = 0; y < copy->rows; ++y)
        for (int x = 0; x < copy->columns; ++x) {
            // Matches pixel centres: from 4 columns to 2, the positions are 0.5 and 2.5. At the
            // far edge left + 1 may lie outside, which the clamping in `at` catches.
            const float fromX = std::max(0.0f, (static_cast<float>(x) + 0.5f) * stepX - 0.5f);
            const float fromY = std::max(0.0f, (static_cast<float>(y) + 0.5f) * stepY - 0.5f);
            const int left = static_cast<int>(fromX), low = static_cast<int>(fromY);
            const float shareX = fromX - static_cast<float>(left);
            *out++ = mix(mix(at(left, low), at(left + 1, low), shareX),
                         mix(at(left, low + 1), at(left + 1, low + 1), shareX), fromY - static_cast<float>(low));
        }
    return copy;
}

void Texture::setFilter(TextureFilter filter) {
    filtering = filter;
    changeSampling();
}

void Texture::setWrap(TextureWrap wrap) {
    wrapping = wrap;
    changeSampling();
}

// Only marks the change, so the setters make no GL call; prepare() passes the settings on.
void Texture::changeSampling() {
    samplingChanged = true;
    seen = nextVersion();
}

void Texture::release() {
    gpuTexture.release();
    content.clear();
    // clear() alone would keep the memory reserved.
    content.shrink_to_fit();
    source.clear();
    reading = nullptr;
    changedParts.clear();
    seen = nextVersion();
    released = true;
}

unsigned Texture::prepare() {
    // Ends even when the white texture was itself released, since plain() then makes a new one.
    if (isReleased()) return plain("white")->prepare();
    const bool isNew = !gpuTexture.isValid();
    if (isNew) gpuTexture.create(GpuKind::texture);
    if (!isNew && !allChanged && changedParts.empty() && !samplingChanged) return gpuTexture.name();

    glBindTexture(GL_TEXTURE_2D, gpuTexture.name());
    setSampling(GL_TEXTURE_2D, withMips);  // first: it decides for how many sizes the driver keeps room
    if (isNew || allChanged) {
        fetchPixels();
        if (content.size() != area(columns, rows)) content.resize(area(columns, rows));  // a caller resized the pixels
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, columns, rows, 0, GL_RGBA, GL_UNSIGNED_BYTE, content.data());
        if (withMips) quality().isSoftware ? makeMips(content, columns, rows) : glGenerateMipmap(GL_TEXTURE_2D);
    } else {
        // A part's rows lie a whole picture row apart in memory, which GL has to be told. The
        // setting belongs to the context, so it is put back to 0 for other uploads.
        glPixelStorei(GL_UNPACK_ROW_LENGTH, columns);
        for (const Part& part : changedParts)
            glTexSubImage2D(GL_TEXTURE_2D, 0, part.x, part.y, part.width, part.height, GL_RGBA, GL_UNSIGNED_BYTE,
                            &content[area(columns, part.y) + static_cast<std::size_t>(part.x)]);
        glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
    }
    allChanged = false;
    changedParts.clear();
    // Swapping with an empty vector gives the memory back. Pixels without a source stay, as
    // nothing could restore them.
    if (!source.empty()) std::vector<Color32>().swap(content);
    return gpuTexture.name();
}

void Texture::setSampling(unsigned target, bool mips) {
    const bool nearest = filtering == TextureFilter::nearest;
    // Without mips a mipmap filter would leave the texture incomplete for GL, so plain linear is
    // used. Nearest reads the full size even when mips exist.
    const int smaller = nearest                                 ? GL_NEAREST
                        : !mips                                 ? GL_LINEAR
                        : filtering == TextureFilter::trilinear ? GL_LINEAR_MIPMAP_LINEAR
                                                                : GL_LINEAR_MIPMAP_NEAREST;
    const int edge = wrapping == TextureWrap::repeat && target == GL_TEXTURE_2D ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(target, GL_TEXTURE_MIN_FILTER, smaller);
    glTexParameteri(target, GL_TEXTURE_MAG_FILTER, nearest ? GL_NEAREST : GL_LINEAR);
    glTexParameteri(target, GL_TEXTURE_WRAP_S, edge);
    glTexParameteri(target, GL_TEXTURE_WRAP_T, edge);
    samplingChanged = false;
}

std::shared_ptr<Texture> Texture::plain(std::string_view name) {
    struct Plain {
        std::string_view name;
        Color32 color;
        std::shared_ptr<Texture> texture;
    };
    static std::array<Plain, 5> all = {{{"white", {255, 255, 255, 255}, {}},
                                        {"black", {0, 0, 0, 255}, {}},
                                        {"grey", {128, 128, 128, 255}, {}},
                                        {"clear", {0, 0, 0, 0}, {}},
                                        {"flat", {128, 128, 255, 255}, {}}}};
    auto found = std::ranges::find(all, name, &Plain::name);
    if (found == all.end()) return nullptr;
    // Made when first asked for and then shared by all who ask, so writing to its pixels changes
    // it for everyone. An unknown name gives null.
    if (!found->texture || found->texture->isReleased()) {
        found->texture = std::make_shared<Texture>(1, 1, found->color);
        found->texture->name = std::string(name);
    }
    return found->texture;
}

// Size, pixels and sampling are not part of the description.
void Texture::describe(TypeDescription<Texture>& type) { type.name("Texture").field("name", &Texture::name); }
