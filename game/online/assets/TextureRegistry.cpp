/*
 * Keeps, per file name, the time of last use in memory and mirrors that record in one binary file
 * beside the pictures. Loading parses the file, pruning compares the record with the folder and
 * trims both, and saving writes a snapshot of the record. Each of these takes the process-wide
 * lock for itself while its job runs on the pool, so none may be awaited by a coroutine that still
 * holds the permit. Jobs get copies of paths and entries; the record itself is changed outside
 * them.
 */
#include "game/online/assets/TextureRegistry.h"

#include <bit>
#include <cstring>
#include <filesystem>
#include <set>

#include "engine/async/AsyncSemaphore.h"
#include "engine/base/Log.h"
#include "engine/data/Files.h"
#include "game/core/errors/CrashManager.h"
#include "game/core/time/TimeUtil.h"

namespace fs = std::filesystem;

namespace {

// Numbers are copied to and from the file in the machine's own byte order, which matches the
// format only on little-endian hardware.
static_assert(std::endian::native == std::endian::little);

// One lock for the whole process: after a reload the old registry's last job may still run.
AsyncSemaphore registryLock(1);

// Reading goes through here, so this one check covers a file that ends early. It must come before
// remove_prefix, which is undefined for a length beyond the view. The result points into the
// caller's buffer.
std::string_view take(std::string_view& rest, std::uint64_t length) {
    if (length > rest.size()) throw Exception("The file is cut short");
    const std::string_view taken = rest.substr(0, length);
    rest.remove_prefix(length);
    return taken;
}

template<class Number>
Number takeNumber(std::string_view& rest) {
    Number number;
    std::memcpy(&number, take(rest, sizeof number).data(), sizeof number);
    return number;
}

std::string_view takeName(std::string_view& rest) {
    std::uint64_t length = 0;
    // The lowest seven bits come first, and a set high bit means that another byte follows. The
    // bytes AC 02 give 0x2C + (2 << 7) = 300. Five bytes are the most that is accepted.
    for (int shift = 0; shift < 35; shift += 7) {
        const auto group = takeNumber<std::uint8_t>(rest);
        length |= std::uint64_t{group & 0x7Fu} << shift;
        if (group < 0x80) return take(rest, length);
    }
    throw Exception("A name has no length");
}

template<class Number>
void addNumber(std::string& file, Number number) {
    file.append(reinterpret_cast<const char*>(&number), sizeof number);
}

void addName(std::string& file, const std::string& name) {
    std::size_t length = name.size();
    // The cast keeps the low eight bits: 300 | 0x80 is 0x1AC and is written as AC, then 300 >> 7 =
    // 2 ends the loop and is written as it is.
    for (; length >= 0x80; length >>= 7) file += static_cast<char>(length | 0x80);
    file += static_cast<char>(length);
    file += name;
}

struct Pruned {
    std::set<std::string> remaining;
    bool hasDeleted = false;
};

// Works on the pool with copies only. A folder that doesn't exist gives an empty result, which
// makes the caller drop all its entries. A file used exactly at the cutoff stays.
Pruned deleteUnused(const std::string& folder, const std::map<std::string, Instant>& lastUses, Instant cutoff) {
    Pruned pruned;
    if (!fs::exists(folder)) return pruned;
    for (const fs::directory_entry& file : fs::directory_iterator(folder)) {
        const std::string name = file.path().filename();
        // The registry's own file lies in the same folder and is never listed, so without this it
        // would be deleted as unused.
        if (file.is_directory() || name == TextureRegistry::streamedAssetDBFilename) continue;
        const auto used = lastUses.find(name);
        std::error_code problem;
        // A file that can't be deleted gives false here and counts as remaining, so its entry, if
        // it had one, is kept.
        if ((used == lastUses.end() || used->second < cutoff) && fs::remove(file, problem))
            pruned.hasDeleted = true;
        else
            pruned.remaining.insert(name);
        if (problem) logError("Can't delete " + file.path().string() + ": " + problem.message());
    }
    return pruned;
}

}  // namespace

// Entries go into the map one by one, so those before a cut survive the exception. A count of zero
// or less reads none, and a repeated name keeps its last time.
void TextureRegistry::Contents::read(std::string_view file) {
    for (auto count = takeNumber<std::int32_t>(file); count > 0; --count) {
        const std::string name(takeName(file));
        lastUses[name] = Instant::fromUnixTicks(takeNumber<std::int64_t>(file));
    }
    lastPruned = Instant::fromUnixTicks(takeNumber<std::int64_t>(file));
}

std::string TextureRegistry::Contents::written() const {
    std::string file;
    addNumber(file, static_cast<std::int32_t>(lastUses.size()));
    for (const auto& [name, lastUse] : lastUses) {
        addName(file, name);
        addNumber(file, lastUse.unixTicks());
    }
    addNumber(file, lastPruned.unixTicks());
    return file;
}

TextureRegistry::TextureRegistry(std::string assetDataPath, CancellationToken destruction)
    : assetDataPath(assetDataPath),
      dbFilename(assetDataPath + '/' + streamedAssetDBFilename),
      destruction(std::move(destruction)),
      appLoadTime(TimeUtil::now()) {}

Task<bool> TextureRegistry::initialize(Duration lifetime) { return pruneAndSave(lifetime, true); }
Task<> TextureRegistry::deleteAllTextures() { co_await pruneAndSave(Duration::zero(), false); }

// A load that throws skips the prune, so no file is judged by a half-read list. The record is
// saved only when the prune removed something; a new prune time alone isn't written. Cancellation
// gives false without a log entry.
Task<bool> TextureRegistry::pruneAndSave(Duration lifetime, bool loadFirst) {
    try {
        if (loadFirst) co_await loadRegistryAsync();
        if (co_await pruneAsync(lifetime)) co_await saveRegistryAsync();
        co_return true;
    } catch (const CancelledException&) {
    } catch (const std::exception& failure) {
        logError("TextureRegistry: failed to load/prune StreamedAssetCache from " + dbFilename +
                 " ex:" + failure.what());
        CrashManager::sendHandledCrashReport(std::current_exception());
    }
    co_return false;
}

Task<> TextureRegistry::loadRegistryAsync() {
    const auto permit = co_await registryLock.enter();
    const auto file = co_await runOnPool([path = dbFilename] { return readFileIfPresent(path); }, destruction);
    if (file) contents.read(*file);
}

Task<bool> TextureRegistry::pruneAsync(Duration lifetime) {
    const auto permit = co_await registryLock.enter();
    const auto prune = [folder = assetDataPath, lastUses = contents.lastUses, cutoff = TimeUtil::now() - lifetime] {
        return deleteUnused(folder, lastUses, cutoff);
    };
    const Pruned pruned = co_await runOnPool(prune, destruction);
    const auto isGone = [&](const auto& entry) { return !pruned.remaining.contains(entry.first); };
    contents.lastPruned = TimeUtil::now();
    // The erasing stands first because || would skip it once a file had been deleted, and entries
    // without a file would stay.
    co_return std::erase_if(contents.lastUses, isGone) > 0 || pruned.hasDeleted;
}

Task<> TextureRegistry::saveRegistryAsync() {
    const auto permit = co_await registryLock.enter();
    try {
        co_await runOnPool([path = dbFilename, file = contents.written()] { writeFile(path, file); }, destruction);
    } catch (const CancelledException&) {
    } catch (const Exception& failure) {
        logError(failure.message());
        CrashManager::sendHandledCrashReport(std::current_exception());
    }
    // Cleared while the permit is held, and after a failure too. A use recorded under the lock is
    // therefore either in this snapshot or finds the flag down and schedules the next save.
    saveScheduled = false;
}

void TextureRegistry::update(const std::string& name, bool overwriteRegistryEntry) {
    // contains() comes first so that the lookup with [] can't insert an entry. A time from before
    // appLoadTime stems from an earlier run and is renewed once.
    if (overwriteRegistryEntry || !contains(name) || contents.lastUses[name] < appLoadTime)
        scheduleRegistryUpdate(name, TimeUtil::now()).forget();
}

Task<> TextureRegistry::scheduleRegistryUpdate(std::string name, Instant accessTime) {
    auto permit = co_await registryLock.enter();
    contents.lastUses[name] = accessTime;
    if (std::exchange(saveScheduled, true)) co_return;
    // The permit has to go back before the wait: saveRegistryAsync takes the same lock and would
    // otherwise wait for this coroutine forever. Uses that arrive during the delay are added
    // meanwhile and share the save.
    permit.giveBack();
    co_await seconds(SAVE_SCHEDULE_DELAY, TimeKind::unscaled, destruction);
    co_await saveRegistryAsync();
}
