// A picture for shaders and sprites. Its pixels stay readable without a graphics context; they reach the driver when
// something is drawn with them.
#pragma once
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/graphics/GpuObject.h"
#include "engine/graphics/Version.h"
#include "engine/math/Color.h"
#include "engine/types/Described.h"

enum class TextureFilter { nearest, linear, trilinear };
enum class TextureWrap { repeat, clamp };

class Texture {
public:
    explicit Texture(int width = 1, int height = 1, Color32 fill = {255, 255, 255, 255});
    virtual ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    static void describe(TypeDescription<Texture>& type);

    std::string name;

    int width() const { return columns; }
    int height() const { return rows; }

    // Reads PNG or JPEG and takes the picture's size. False, with the texture unchanged, when the bytes are no picture,
    // or one with a longer side: a small file can hold a huge one.
    bool loadImage(std::span<const std::uint8_t> file, int longestSide = 4096);
    // The same, but a worker reads the pixels meanwhile, and they are given up once the driver has them: whoever asks
    // for them later reads the file again.
    bool loadFile(const std::string& file);
    // Row by row from the lower left corner. Changes are drawn after the next `apply`.
    std::vector<Color32>& pixels();
    const std::vector<Color32>& pixels() const;
    void apply(bool mips = true);
    // Only a part has changed; the smaller pictures are not made anew.
    void applyPart(int x, int y, int width, int height);
    unsigned version() const { return seen; }  // changes with whatever is seen of it; no other texture has it
    // Changes the size; the content is white afterwards.
    void resize(int width, int height);

    std::vector<std::uint8_t> encodePng() const;
    std::shared_ptr<Texture> scaledCopy(int width, int height) const;

    TextureFilter filter() const { return filtering; }
    void setFilter(TextureFilter filter);
    TextureWrap wrap() const { return wrapping; }
    void setWrap(TextureWrap wrap);

    // Frees the memory. The texture draws white from now on and materials read it as none. Twice is harmless.
    virtual void release();
    virtual bool isReleased() const { return released; }

    // For the drawing code: the driver's texture, brought up to date. Needs a context.
    virtual unsigned prepare();
    virtual bool isCube() const { return false; }

    // Shared plain textures: "white", "black", "grey" (the stand-in for missing pictures), "clear", "flat" (a normal
    // map).
    static std::shared_ptr<Texture> plain(std::string_view name);

protected:
    void setSampling(unsigned target, bool mips);
    GpuObject gpuTexture;
    int columns, rows;
    unsigned seen = nextVersion();
    bool released = false;
    bool samplingChanged = true;

private:
    void changeSampling();
    void fetchPixels() const;
    struct Part {
        int x, y, width, height;
    };
    class Reading;
    mutable std::vector<Color32> content;
    mutable std::shared_ptr<Reading> reading;
    std::string source;  // the file that has the same content; empty when there is none
    std::vector<Part> changedParts;
    TextureFilter filtering = TextureFilter::trilinear;
    TextureWrap wrapping = TextureWrap::repeat;
    bool allChanged = true;
    bool withMips = true;
};
