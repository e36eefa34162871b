/*
 * Decodes PNG and JPEG files into RGBA pixels, bottom row first, and encodes such pixels as PNG.
 * The signature picks the PNG decoder; anything else goes to the JPEG reader, which fails on what
 * it doesn't know. Both learn the size from the head of the file and compare it with the limit
 * before they make room for pixels, and stop there if just the size is wanted. A failure gives an
 * empty result, never half a picture.
 */
#include "engine/graphics/PictureFile.h"

#include <algorithm>
#include <csetjmp>
#include <cstdio>
#include <jpeglib.h>
#include <memory>
#include <png.h>
// after the library's settings
#include <jerror.h>

namespace {

// `longestSide` mustn't be negative, since it is compared as unsigned. A side of just that length
// still passes.
bool isTooLarge(unsigned width, unsigned height, int longestSide) {
    return std::max(width, height) > static_cast<unsigned>(longestSide);
}

std::size_t area(const DecodedPicture& picture) {
    return static_cast<std::size_t>(picture.width) * static_cast<std::size_t>(picture.height);
}

// ---- PNG ----

// Its rows run downwards, ours upwards.
int pngRowStep(int width) { return -width * static_cast<int>(sizeof(Color32)); }

bool isPng(ByteView file) {
    constexpr std::size_t signatureLength = 8;
    // The length is compared first, so that the signature is never read past the end.
    // `png_sig_cmp` gives 0 for a match.
    return file.size() > signatureLength && !png_sig_cmp(file.data(), 0, signatureLength);
}

std::optional<DecodedPicture> decodePng(ByteView file, int longestSide, bool withPixels) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) return {};
    // Releases libpng's state on every way out from here, also when just the size was asked for.
    const std::unique_ptr<png_image, decltype(&png_image_free)> end(&image, &png_image_free);
    if (isTooLarge(image.width, image.height, longestSide)) return {};
    DecodedPicture picture{static_cast<int>(image.width), static_cast<int>(image.height), {}};
    if (!withPixels) return picture;
    image.format = PNG_FORMAT_RGBA;
    image.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;  // unless the file says otherwise
    picture.pixels.resize(area(picture));
    if (!png_image_finish_read(&image, nullptr, picture.pixels.data(), pngRowStep(picture.width), nullptr)) return {};
    return picture;
}

// ---- JPEG ----

// The library tells of damage by a call that mustn't return. It jumps back into `readHead` or `readPixels`, past the
// end of whatever was made since: so these two make nothing that has a destructor.
class JpegReader {
public:
    JpegReader() {
        jpeg.err = jpeg_std_error(&errors);
        jpeg.client_data = this;
        // `client_data` leads from the library's struct back to the reader, whose `damage` holds
        // the place to jump to.
        errors.error_exit = [](j_common_ptr own) {
            std::longjmp(static_cast<JpegReader*>(own->client_data)->damage, 1);
        };
        errors.emit_message = &JpegReader::hearWarning;
        progress.progress_monitor = &JpegReader::countScans;
    }
    // Also right if `readHead` never ran: the struct is zeroed then, and there is nothing to
    // release.
    ~JpegReader() { jpeg_destroy_decompress(&jpeg); }
    // The struct points into its own object, at `errors` and the reader itself; a copy would point
    // into the old one.
    JpegReader(const JpegReader&) = delete;

    bool readHead(ByteView file) {
        // Each method that calls the library sets its own place to return to, because a jump into
        // a function that has ended is undefined. After damage, execution goes on here with a
        // value other than 0.
        if (setjmp(damage)) return false;
        jpeg_create_decompress(&jpeg);
        // Creating zeroes the struct except for `err` and `client_data`, so this can't move to the
        // constructor.
        jpeg.progress = &progress;
        // The library reads from these bytes without a copy; they must stay until `readPixels` is
        // done.
        jpeg_mem_src(&jpeg, file.data(), file.size());
        // Keeps the APP1 segments, where EXIF lies, for `orientation`. It must come before the
        // header is read, since the library skips them otherwise.
        jpeg_save_markers(&jpeg, JPEG_APP0 + 1, 0xFFFF);
        return jpeg_read_header(&jpeg, true) == JPEG_HEADER_OK;
    }

    bool readPixels(Color32* pixels) {
        if (setjmp(damage)) return false;
        // Pictures with four inks can't be had as RGBA from the library. CMYK also has four bytes
        // a pixel, so the row fits and is converted in place.
        const bool isForPrint = jpeg.num_components == 4;
        jpeg.out_color_space = isForPrint ? JCS_CMYK : JCS_EXT_RGBA;
        jpeg_start_decompress(&jpeg);
        while (jpeg.output_scanline < jpeg.output_height) {
            Color32* const row =
                pixels + std::size_t{jpeg.output_width} * (jpeg.output_height - 1 - jpeg.output_scanline);
            auto* samples = reinterpret_cast<JSAMPROW>(row);
            jpeg_read_scanlines(&jpeg, &samples, 1);
            if (isForPrint) std::transform(row, row + jpeg.output_width, row, withoutBlack);
        }
        // `jpeg_finish_decompress` isn't called: it would free the saved markers, which
        // `decodeJpeg` still asks for the orientation afterwards.
        return true;
    }

    unsigned width() const { return jpeg.image_width; }
    unsigned height() const { return jpeg.image_height; }

    // EXIF's number for how the camera was held, from 1 to 8; 1, which is upright, where nothing is told.
    unsigned orientation() const {
        constexpr std::string_view exif("Exif\0\0", 6);
        for (const jpeg_marker_struct* marker = jpeg.marker_list; marker; marker = marker->next)
            if (const ByteView data(marker->data, marker->data_length); textOf(data).starts_with(exif))
                return orientationIn(data.subspan(exif.size()));
        return 1;
    }

private:
    // These leave pixels grey or wrong. After others the picture is whole.
    static void hearWarning(j_common_ptr own, int) {
        constexpr int damages[] = {JWRN_HIT_MARKER, JWRN_HUFF_BAD_CODE, JWRN_ARITH_BAD_CODE, JWRN_JPEG_EOF,
                                   JWRN_MUST_RESYNC};
        if (std::ranges::count(damages, own->err->msg_code)) own->err->error_exit(own);
    }

    // Each goes over the whole picture, and a few bytes are enough for one: a small file could take minutes.
    static void countScans(j_common_ptr own) {
        constexpr int mostScans = 100;  // usual are 10
        // Scan 100 still passes; the next one ends the reading by the same jump as damage.
        if (reinterpret_cast<j_decompress_ptr>(own)->input_scan_number > mostScans) own->err->error_exit(own);
    }

    // Inks are stored as the light that they leave over.
    static Color32 withoutBlack(Color32 inks) {
        // 255 means no ink. A colour of 200 under a black of 128 becomes 200 * 128 / 255 = 100.
        const auto lit = [&](int ink) { return static_cast<std::uint8_t>(ink * inks.a / 255); };
        return {lit(inks.r), lit(inks.g), lit(inks.b), 255};
    }

    static unsigned orientationIn(ByteView tiff) {
        const bool isBigEndian = textOf(tiff).starts_with("MM");
        // Puts the bytes together in the file's order: 01 12 in a big-endian file and 12 01 in a
        // little-endian one both give 0x0112. Bytes beyond the end count as 0, so a wrong offset
        // reads nothing outside.
        const auto number = [&](std::size_t place, std::size_t size) {
            std::size_t value = 0;
            for (std::size_t i = 0; i < size; ++i) {
                const std::size_t next = place + (isBigEndian ? i : size - 1 - i);
                value = value << 8 | (next < tiff.size() ? tiff[next] : 0);
            }
            return value;
        };
        constexpr std::size_t entrySize = 12, orientationTag = 0x0112;
        // The offset of the first folder stands at byte 4. A folder starts with the number of its
        // entries in two bytes; each entry has its tag at the start and its value at byte 8. The
        // clamp keeps the result a valid index for `turns`.
        const std::size_t folder = number(4, 4);
        for (std::size_t entry = folder + 2, left = number(folder, 2); left > 0; entry += entrySize, --left)
            if (number(entry, 2) == orientationTag) return std::clamp<std::size_t>(number(entry + 8, 2), 1, 8);
        return 1;
    }

    jpeg_decompress_struct jpeg{};
    jpeg_error_mgr errors{};
    jpeg_progress_mgr progress{};
    std::jmp_buf damage;
};

// How the picture lies in the file: whether rows and columns have changed places, and at which ends its lower left
// corner is. By EXIF's number.
struct Turn {
    bool isSideways = false, isRight = false, isTop = false;
};
// The index is EXIF's number; entry 0 just fills the place before 1.
constexpr Turn turns[] = {{},
                          {},
                          {.isRight = true},
                          {.isRight = true, .isTop = true},
                          {.isTop = true},
                          {.isSideways = true, .isRight = true, .isTop = true},
                          {.isSideways = true, .isRight = true},
                          {.isSideways = true},
                          {.isSideways = true, .isTop = true}};

// Takes the pixels from a picture of that width.
void fill(DecodedPicture& picture, const std::vector<Color32>& held, std::ptrdiff_t width, Turn turn) {
    // Walks the held pixels from the upright picture's lower left corner. For number 6 and a held
    // picture 4 wide and 3 high, the corner is index 3, a step to the right adds 4 and a step up
    // takes 1 away. `picture` must have its final width and height already.
    const std::ptrdiff_t right = turn.isRight ? -1 : 1, up = turn.isTop ? -width : width;
    const std::ptrdiff_t stepX = turn.isSideways ? up : right, stepY = turn.isSideways ? right : up;
    const Color32* const corner =
        held.data() + (turn.isRight ? width - 1 : 0) + (turn.isTop ? std::ssize(held) - width : 0);
    picture.pixels.reserve(held.size());
    for (std::ptrdiff_t y = 0; y < picture.height; ++y)
        for (std::ptrdiff_t x = 0; x < picture.width; ++x) picture.pixels.push_back(corner[x * stepX + y * stepY]);
}

std::optional<DecodedPicture> decodeJpeg(ByteView file, int longestSide, bool withPixels) {
    JpegReader reader;
    if (!reader.readHead(file) || isTooLarge(reader.width(), reader.height(), longestSide)) return {};
    DecodedPicture picture{static_cast<int>(reader.width()), static_cast<int>(reader.height()), {}};
    const Turn turn = turns[reader.orientation()];
    if (turn.isSideways) std::swap(picture.width, picture.height);
    if (!withPixels) return picture;
    // Made here and not in `readPixels`, so that a jump never skips its destructor. Swapped sides
    // leave the area the same.
    std::vector<Color32> held(area(picture));
    if (!reader.readPixels(held.data())) return {};
    if (reader.orientation() == 1)
        picture.pixels = std::move(held);
    else
        fill(picture, held, reader.width(), turn);
    return picture;
}

}  // namespace

std::optional<DecodedPicture> decodePicture(ByteView file, int longestSide, bool withPixels) {
    return isPng(file) ? decodePng(file, longestSide, withPixels) : decodeJpeg(file, longestSide, withPixels);
}

Bytes encodePng(int width, int height, const std::vector<Color32>& pixels) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<unsigned>(width);
    image.height = static_cast<unsigned>(height);
    image.format = PNG_FORMAT_RGBA;
    // An upper limit for the encoded file, so one pass is enough; writing sets `size` to the
    // length used.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    Bytes file(size);
    png_image_write_to_memory(&image, file.data(), &size, false, pixels.data(), pngRowStep(width), nullptr);
    file.resize(size);
    return file;
}
