// Packs the bundles that content/bundles/ lists, and writes their manifest. The build runs it:
//
//     pack-bundles CONTENT_FOLDER OUT_FOLDER
//
// A bundle's name ends in its digest, since a client compares only names and sizes. The server gives the manifest its
// id.
#include <filesystem>
#include <iostream>
#include <sstream>

#include "engine/data/Culture.h"
#include "engine/data/Digest.h"
#include "engine/data/Files.h"
#include "engine/graphics/Artwork.h"
#include "engine/scene/Bundle.h"
#include "game/online/assets/AssetManager.h"
#include "game/online/assets/BundleManifest.h"

namespace {

// Turns each list into one bundle file in the output folder and keeps an index of them. A list
// holds beginnings of content paths; the files that match are gathered in one map, packed into one
// string and written under the list's name and a digest of that string. The same step enters the
// bundle and its assets in the manifest that main carries through all lists. The manifest is saved
// after the last bundle is written, and files it doesn't know are removed after that, so a
// manifest on disk doesn't lose its bundles before the next one replaces it.
constexpr float drawingPixels = 1024;
constexpr std::size_t digestDigits = 12;
const ResourceLoader lists{"bundles/", {".list"}, nullptr};

// A drawing travels as a picture.
void addFilesBeginningWith(const std::string& start, Bundle::Files& files) {
    // Compared at the end, so that a beginning which adds nothing stops the build.
    const std::size_t before = files.size();
    // Up to the last slash: "templates/hud/Sc" gives "templates/hud/". Without a slash, npos + 1
    // wraps to 0 and the folder is empty.
    const std::string folder = start.substr(0, start.rfind('/') + 1);
    for (const std::string ending : {".txt", ".png", ".jpg", ".ogg", ".svg"}) {
        const ResourceLoader loader{"", {ending}, nullptr};
        for (const std::string& name : resources().list({toLower(folder), {ending}, nullptr})) {
            const std::string path = folder + name;
            // The ending takes part in the comparison, so a list can name one exact file:
            // "a/b.png" leaves out a/b.txt.
            if (!(path + ending).starts_with(start)) continue;
            const ResourceFile file = *resources().find(loader, path);
            // Stored as .png. As .svg is the last ending, a drawing replaces a picture of the same
            // path.
            if (ending == ".svg")
                files[path + ".png"] = textOf(Artwork(file).read(drawingPixels)->encodePng());
            else
                files[path + ending] = file.read();
        }
    }
    if (files.size() == before) throw Exception("No file of the content begins with " + start);
}

// What the game asks for: a scene by its name, all else by its bundle path.
std::string assetPathOf(const std::string& name, const std::string& bytes) {
    // "scenes/Hall.txt" becomes "Hall", and "templates/a/B.txt" becomes the root, "a/B" and the
    // template extension. A text that begins as a sprite record swaps its ending for the picture
    // extension; other files keep theirs.
    constexpr std::string_view scenes = "scenes/", templates = "templates/";
    const std::string root(AssetManager::rootSrcDlcAssetPath), path = name.substr(0, name.rfind('.'));
    if (path.starts_with(scenes)) return path.substr(scenes.size());
    if (path.starts_with(templates)) return root + path.substr(templates.size()) + AssetManager::templateExtension;
    return root + (bytes.starts_with("record Sprite") ? path + AssetManager::pictureExtension : name);
}

void packBundle(const std::string& list, const std::string& outFolder, BundleManifest& manifest) {
    Bundle::Files files;
    std::istringstream lines(resources().find(lists, list)->read());
    // Read word by word, so a beginning can't contain a space.
    for (std::string start; lines >> start;) addFilesBeginningWith(start, files);

    const std::string packed = Bundle::pack(files);
    // Taken over the packed bytes: equal content keeps its name from build to build, and changed
    // content gets a new one. Twelve hex digits are 48 bits of the digest.
    const std::string name = toLower(list) + '-' + hexText(sha256(bytesOf(packed))).substr(0, digestDigits);
    writeFile(outFolder + '/' + name, packed);

    BundleEntry& entry = manifest.deployedBundles[name] = {name, std::ssize(packed), {}, {}};
    for (const auto& [file, bytes] : files) {
        entry.assets.push_back(toLower(assetPathOf(file, bytes)));
        // An asset that several bundles hold is mapped to the one packed last.
        manifest.assetToBundleMap[entry.assets.back()] = name;
    }
}

void removeOlderBundles(const std::string& outFolder, const BundleManifest& manifest) {
    // The output folder must serve nothing else: apart from the manifest, a file without an entry
    // is deleted, in subfolders too. Names are compared relative to the folder, as the entries
    // are.
    for (const auto& file : std::filesystem::recursive_directory_iterator(outFolder)) {
        const std::string name = file.path().lexically_relative(outFolder);
        if (!file.is_directory() && name != AssetManager::assetBundleFilename && !manifest.getDeployedBundleEntry(name))
            std::filesystem::remove(file);
    }
}

}  // namespace

int main(int argc, char** argv) try {
    if (argc != 3) throw Exception("Usage: pack-bundles CONTENT_FOLDER OUT_FOLDER");
    const std::string outFolder = argv[2];
    // Comes before the first look at the lists, which are found in this folder.
    resources().setContentFolder(argv[1]);
    BundleManifest manifest;
    for (const std::string& list : resources().list(lists)) packBundle(list, outFolder, manifest);
    manifest.saveManifest(outFolder + '/' + AssetManager::assetBundleFilename);
    removeOlderBundles(outFolder, manifest);  // last, for a server that runs meanwhile
} catch (const std::exception& failure) {
    std::cerr << failure.what() << '\n';
    return 1;
}
