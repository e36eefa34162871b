/*
 * Reads and writes whole files with C streams and turns failures into exceptions that name the
 * path and the reason. Writing goes to a fresh file in the same folder, which is then renamed over
 * the old one.
 */
#include "engine/data/Files.h"

#include <cerrno>
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <memory>
#include <unistd.h>

#include "engine/base/Exception.h"
#include "engine/data/Guid.h"

namespace {

using OpenFile = std::unique_ptr<std::FILE, decltype([](std::FILE* file) { std::fclose(file); })>;

// To be called right after the step that failed. It saves errno first, since building the strings
// may change it.
[[noreturn]] void fail(const char* what, const std::string& path) {
    const int reason = errno;
    const std::string kind = reason == ENOSPC || reason == EDQUOT ? "Disk full. " : "";  // the game tells these apart
    throw Exception(kind + what + " " + path + ": " + std::strerror(reason));
}

// Reads until nothing more comes, without asking for the size. fread() gives 0 both at the end and
// on an error, so ferror() has to tell them apart.
std::string readAll(const OpenFile& file, const std::string& path) {
    std::string content;
    char part[65536];
    while (const size_t size = std::fread(part, 1, sizeof part, file.get())) content.append(part, size);
    if (std::ferror(file.get())) fail("Can't read", path);
    return content;
}

// The steps build on each other: fwrite() fills the stream's buffer, fflush() hands it to the
// system, and fsync() waits for the device.
void writeNew(const std::string& path, std::string_view content, FileAccess access) {
    // The usual rights are still narrowed by the process's umask.
    const mode_t rights = access == FileAccess::ownerOnly ? 0600 : 0666;
    const int descriptor = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, rights);
    // fdopen() must not see a failed descriptor, and errno stays that of open() for the message.
    const OpenFile file(descriptor < 0 ? nullptr : fdopen(descriptor, "wb"));
    if (!file) fail("Can't create", path);
    // Without the last step a device that loses power may keep the new name and lose the content.
    if (std::fwrite(content.data(), 1, content.size(), file.get()) != content.size() || std::fflush(file.get()) != 0 ||
        fsync(fileno(file.get())) != 0)
        fail("Can't write", path);
}

}  // namespace

std::string readFile(const std::string& path) {
    const OpenFile file(std::fopen(path.c_str(), "rb"));
    if (!file) fail("Can't open", path);
    return readAll(file, path);
}

std::optional<std::string> readFileIfPresent(const std::string& path) {
    const OpenFile file(std::fopen(path.c_str(), "rb"));
    if (file) return readAll(file, path);
    // A missing file, or a path that leads through something that isn't a folder, counts as
    // absent. Other reasons, such as missing rights, throw.
    if (errno != ENOENT && errno != ENOTDIR) fail("Can't open", path);
    return std::nullopt;
}

void writeFile(const std::string& path, std::string_view content, FileAccess access) {
    const std::filesystem::path folder = std::filesystem::path(path).parent_path();
    std::error_code ignored;  // a folder that can't be made shows when the file is created
    // A bare file name has no parent, and then there is no folder to make.
    if (!folder.empty()) std::filesystem::create_directories(folder, ignored);

    const std::string fresh = path + "." + newGuid() + ".new";  // two writers don't meet in one file
    try {
        writeNew(fresh, content, access);
        // A rename within one folder replaces the old file in one step, so readers find either the
        // old or the new one.
        if (std::rename(fresh.c_str(), path.c_str()) != 0) fail("Can't replace", path);
    } catch (...) {
        // Takes away the half-made file before the error goes on; it may not exist, so the result
        // is ignored.
        std::remove(fresh.c_str());
        throw;
    }
}
