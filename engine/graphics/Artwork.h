// A drawing: an SVG file anywhere in the content, which the build has rendered in several sizes. Its width and height
// are those that the file states; pixels are read only when it is drawn, and in the size that is needed.
#pragma once
#include "engine/graphics/Texture.h"

struct ResourceFile;

class Artwork : public Texture {
public:
    explicit Artwork(const ResourceFile& file);

    // The same for all names of one drawing.
    const std::string& source() const { return rendered; }
    // The smallest size with that many pixels along the longer side, or the largest there is; grey when there is none.
    std::shared_ptr<Texture> read(float pixels) const;
    // The same, read once for as long as the artwork lives.
    const std::shared_ptr<Texture>& kept(float pixels);

    unsigned prepare() override;

private:
    std::string rendered;  // the files' path without size and ending
    std::shared_ptr<Texture> largest;
    float largestAsked = 0;
};

// Loaders of `Texture` and `Sprite`, from drawings, PNG and JPEG files; a sprite may also be a record.
void addPictureLoaders();
