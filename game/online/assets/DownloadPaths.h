// Where downloadable content lies, on the server and on the device. Main thread only.
#pragma once
#include <string>

#include "engine/async/Task.h"

namespace Utils {

std::string getBundleUrl(const std::string& bundleFilePath);
std::string getManifestUrl();  // of the released manifest's id

std::string getDownloadedBundlesFolder();  // of all platforms
std::string getLocalBundleFolder();
std::string getLocalManifestFilePath();
// Throws for a name that could lead out of the bundle folder.
std::string getLocalFilePathForDownloadedBundle(const std::string& entryName);

// The name and the path of the file that keeps a picture from that address.
std::string computeGuidHashFor(const std::string& input);
std::string getLocalDiskFilePath(const std::string& webUrl);

// What `Resources` calls an asset: a bundle path without its root and ending, any other as it is.
std::string resourcePathOf(const std::string& assetPath);

// At once, but for this the same as the next one, which comes too late for the first texts.
void deleteCachedLocFilesOfOtherBuilds();
// Texts that another build downloaded go. True when this build is a new one; a failure is tried again at the next
// start.
Task<bool> deleteObsoleteCachedLocFiles(CancellationToken token);

}  // namespace Utils
