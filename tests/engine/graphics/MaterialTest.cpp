// What works without a graphics context: values, pictures on the processor, counted drawing.
#include <gmock/gmock.h>

#include "engine/app/Headless.h"
#include "engine/audio/AudioClip.h"
#include "engine/data/Files.h"
#include "engine/graphics/Passes.h"
#include "engine/graphics/Shader.h"
#include "engine/scene/Resources.h"

namespace {

using namespace std::string_literals;

TEST(Materials, ReadBackWhatWasWrittenElseTheShadersDefault) {
    // The shader's text sets the queue and the defaults that a new material must show before
    // anything is written to it.
    const auto shader = Shader::parse(
        "shader S\nqueue 2600\nproperty color _Tint 1 0.5 0 1\nproperty float _Size 3\npass Main\n", "s", "");
    Material material(shader, "wood");
    const PropertyId size = propertyId("_Size"), tint = propertyId("_Tint"), other = propertyId("_Other");
    EXPECT_EQ(material.renderQueue, 2600);
    EXPECT_EQ(material.getFloat(size), 3);
    EXPECT_EQ(material.getVector(tint), (Vec4{1, 0.5f, 0, 1}));
    EXPECT_FALSE(material.has(other));
    // Set as a whole number but read with getFloat: both reach the same value.
    material.setInt(size, 5);
    // The shader doesn't declare this property; the material keeps it all the same.
    material.setVectorArray(other, {{1, 2, 3, 4}});
    material.setKeyword("_ON", true);
    // Taken between two rounds of writing, so the copy must hold 5, the array and the keyword,
    // whatever happens to the original afterwards.
    const auto copy = material.copy();
    material.setInt(size, 6);
    material.remove(other);
    EXPECT_EQ(copy->getFloat(size), 5);
    EXPECT_EQ(copy->getVectorArray(other), (std::vector<Vec4>{{1, 2, 3, 4}}));
    EXPECT_TRUE(copy->isKeywordOn("_ON"));
    EXPECT_EQ(propertyName(propertyId("_Size")), "_Size");
}

TEST(Textures, PicturesKeepTheirPixelsAndDamagedOnesChangeNothing) {
    Texture picture(3, 2);
    // Low alpha beside distinct colours shows whether saving or loading multiplies the colours by
    // it.
    picture.pixels()[0] = {10, 20, 30, 40};  // lower left
    const std::vector<std::uint8_t> file = picture.encodePng();
    Texture read;
    ASSERT_TRUE(read.loadImage(file));
    EXPECT_EQ(read.width(), 3);
    EXPECT_EQ(read.pixels(), picture.pixels());
    // Nothing at all, less than the eight bytes of a PNG's signature, and a file that breaks off
    // halfway. After each failure the picture loaded before must still be there.
    for (const std::size_t size : {std::size_t{0}, std::size_t{5}, file.size() / 2}) {
        EXPECT_FALSE(read.loadImage({file.data(), size}));
        EXPECT_EQ(read.pixels(), picture.pixels());
    }
    EXPECT_EQ(picture.scaledCopy(6, 4)->pixels()[0], picture.pixels()[0]);
    read.release();
    read.release();
    EXPECT_TRUE(read.isReleased());
}

TEST(Textures, AGreyOf16BitsIsAsBrightAsOneOf8) {
    // The suffix s makes strings that know their length; a plain literal would end at the first
    // zero byte.
    const std::string half = "\x89PNG\r\n\x1a\n\0\0\0\rIHDR\0\0\0\1\0\0\0\1\x10\0\0\0\0j\xeeG\x16"s +
                             "\0\0\0\x0bIDATx\x9c\x63hh\0\0\1\x83\1\1\x18\x35\"\x15\0\0\0\0IEND\xae\x42`\x82"s;
    Texture picture;
    ASSERT_TRUE(picture.loadImage(bytesOf(half)));
    EXPECT_EQ(picture.pixels()[0], (Color32{128, 128, 128, 255}));
}

// Dark in its upper left quarter.
std::string photo(char orientation) {
    // The path is relative, so the tests have to be run from the project's root.
    std::string file = readFile("tests/engine/graphics/photo.jpg");
    // Finds the Exif entry for the orientation: two bytes of tag and two of type, then four of
    // count, then the value. The value's low byte is the tenth, hence the 9.
    file[file.find("\x01\x12\0\x03"s) + 9] = orientation;
    return file;
}

TEST(Textures, APhotoComesUprightHoweverTheCameraWasHeld) {
    // Where the photo's dark corner must end up for orientations 1 to 4; 5 to 8 run through the
    // same corners. Those also exchange width and height, so the picture is then 8 wide and not
    // 16.
    constexpr const char* corners[] = {"upper left", "upper right", "lower right", "lower left"};
    for (char orientation = 1; orientation <= 8; ++orientation) {
        Texture picture;
        ASSERT_TRUE(picture.loadImage(bytesOf(photo(orientation))));
        EXPECT_EQ(picture.width(), orientation <= 4 ? 16 : 8);
        const auto& pixels = picture.pixels();
        // The pixels start at the lower left and go row by row. In a picture 16 wide and 8 high,
        // index 100 is row 6, column 4: upper left.
        const auto darkest = std::ranges::min_element(pixels, {}, &Color32::r) - pixels.begin();
        EXPECT_EQ(std::string(darkest / picture.width() < picture.height() / 2 ? "lower" : "upper") +
                      (darkest % picture.width() < picture.width() / 2 ? " left" : " right"),
                  corners[(orientation - 1) % 4])
            << "orientation " << int(orientation);
    }
}

TEST(Textures, ADamagedPhotoIsRefused) {
    const std::string whole = photo(1);
    // A table of 2,040 codes where 256 are possible.
    const std::string codes =
        "\xFF\xC4\x08\x0B\x13"s + std::string(8, '\0') + std::string(8, '\xFF') + std::string(2040, '\0');
    EXPECT_TRUE(Texture().loadImage(bytesOf(whole)));
    // The last eight bytes are missing, so a picture that merely breaks off near its end is
    // refused too.
    EXPECT_FALSE(Texture().loadImage(bytesOf(whole.substr(0, whole.size() - 8))));
    // The table goes in right behind the two bytes that open a JPEG. What follows is the photo
    // accepted above, so the refusal is due to the table.
    EXPECT_FALSE(Texture().loadImage(bytesOf(whole.substr(0, 2) + codes + whole.substr(2))));
}

TEST(Textures, ADamagedFileIsNamedAndShownGrey) {
    Headless headless({.contentFolder = "tests/data/content"});
    const auto picture = resources().load<Texture>("textures/damaged");
    ASSERT_TRUE(picture);
    // A single grey pixel takes the place of the damaged picture, so whoever asked for it needn't
    // handle null. The damaged sound gives an object as well.
    EXPECT_EQ(picture->pixels(), std::vector({Color32{128, 128, 128, 255}}));
    EXPECT_TRUE(resources().load<AudioClip>("damaged"));
    // Stops the test here if the number is wrong, since both entries are read below.
    ASSERT_EQ(headless.log().size(), 2u);
    EXPECT_THAT(headless.log()[0].text, testing::HasSubstr("damaged.png"));
    EXPECT_THAT(headless.log()[1].text, testing::HasSubstr("damaged"));
}

TEST(Meshes, TrianglesBeyondTheVerticesAreDropped) {
    Mesh mesh;
    mesh.vertices = {{0, 0, 0}, {0, 0, 2}, {2, 0, 0}};
    // The second triangle names vertex 3 where there are three vertices, 0 to 2, and the last
    // index has no partners. Both must go and the first must stay.
    mesh.triangles() = {0, 1, 2, 0, 1, 3, 2};
    mesh.apply();
    mesh.recomputeNormals();
    EXPECT_EQ(mesh.triangles(), (std::vector<std::uint32_t>{0, 1, 2}));
    EXPECT_EQ(mesh.normals[0], Vec3::up()) << "clockwise from above";
    // The vertices reach from 0 to 2 in x and z, and the height is 0.
    EXPECT_EQ(mesh.bounds().center, (Vec3{1, 0, 1}));
}

TEST(Drawing, IsCountedWithoutAContext) {
    Mesh mesh;
    mesh.vertices = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}};
    mesh.triangles() = {0, 1, 2};
    mesh.apply();
    // The first item lies in the view, which ends at 1; the second, with its bounds around x = 9,
    // lies outside and counts as culled. Neither needs a material to be counted.
    const DrawItem items[] = {{.mesh = &mesh, .bounds = mesh.bounds()},
                              {.mesh = &mesh, .world = translation({9, 0, 0}), .bounds = {{9, 0, 0}, {1, 1, 1}}}};
    resetDrawStatistics();
    draw({.projection = orthographic(-1, 1, -1, 1, -5, 5)}, items);
    EXPECT_EQ(drawStatistics().drawCalls, 1);
    EXPECT_EQ(drawStatistics().culled, 1);
    // Without a window the size has to be given by hand, and a captured picture follows it.
    setScreenTarget(200, 100, 1);
    EXPECT_EQ(captureScreen()->width(), 200);
}

}  // namespace
