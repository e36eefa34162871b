/*
 * Reads, updates and writes the packed JSON file that holds the global game data part by part.
 * `load` unpacks and parses it, `merge` applies a server answer, `toGameData` builds the typed
 * data from the parts, and `save` packs the whole again. The two maps go together by key: a hash
 * should stand only for a part that is held, because the hashes are what the server is told.
 */
#include "game/online/config/DataSnapshot.h"

#include <filesystem>

#include "engine/data/Files.h"
#include "engine/data/Gzip.h"
#include "game/online/models/GlobalGameData.h"

namespace {

constexpr std::size_t largestSize = 32 << 20;  // packed or not

std::string unpackedFile(const std::string& file) {
    if (std::filesystem::file_size(file) > largestSize) throw Exception("too large");
    std::string text;
    GzipReader reader([&](ByteView piece) {
        // Checked before each piece is added, so a small file that unpacks to more than 32 MiB
        // stops here instead of filling the memory.
        if (text.size() + piece.size() > largestSize) throw Exception("too large");
        text += textOf(piece);
    });
    reader.write(bytesOf(readFile(file)));
    reader.finish();
    return text;
}

}  // namespace

void DataSnapshot::describe(TypeDescription<DataSnapshot>& type) {
    type.field("data", &DataSnapshot::data).field("shaHashes", &DataSnapshot::shaHashes);
}

DataSnapshot DataSnapshot::load(const std::string& file) {
    try {
        DataSnapshot snapshot = fromJson<DataSnapshot>(unpackedFile(file));
        // The server wouldn't send a part whose hash it is told.
        std::erase_if(snapshot.shaHashes, [&](const auto& hash) { return !snapshot.data.contains(hash.first); });
        return snapshot;
    } catch (const std::exception&) {
        // A missing file, one that is too large and broken JSON all end here. Without hashes the
        // next request names no part as held.
        return {};
    }
}

void DataSnapshot::save(const std::string& file) const { writeFile(file, gzip(toJson(*this))); }

void DataSnapshot::merge(UpdatedGlobalDataResult update) {
    if (!update.dataParts || !update.invalidKeys) throw Exception("The answer lacks \"dataParts\" or \"invalidKeys\"");
    for (auto& [key, part] : *update.dataParts) {
        data[key] = std::move(part.jsonData);
        shaHashes[key] = std::move(part.shaHash);
    }
    for (const std::string& key : *update.invalidKeys) {
        data.erase(key);
        shaHashes.erase(key);
    }
}

std::shared_ptr<GlobalGameData> DataSnapshot::toGameData() const {
    return fromJson<std::shared_ptr<GlobalGameData>>(toJson(data), JsonSettings::standard, "global game data");
}
