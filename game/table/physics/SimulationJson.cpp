// The JSON form of the simulation's records: peers and stored shots hold
// fixed-point numbers as raw integers, so that both machines of a match start from the same bits.
#include "game/table/physics/SimulationJson.h"

#include "engine/base/Exception.h"
#include "engine/math/Vec.h"
#include "engine/scene/Resources.h"
#include "engine/types/JsonValue.h"
#include "engine/types/TypeDescription.h"
#include "game/table/physics/simulation/BallMechanicalData.h"
#include "game/table/physics/simulation/FImpulse.h"
#include "game/table/physics/simulation/PoolTableTemplates.h"
#include "game/table/physics/simulation/SerializablePoolTableBody.h"

namespace {

// A decimal number is an error, and so is a vector with a part missing: neither may pass for a place on the table.
Fix64 raw(const JsonValue& json) {
    // The integer is taken as the bits themselves, without scaling, so 1 means the smallest step
    // of a Fix64 and not the number one.
    if (const auto* const bits = json.as<std::int64_t>()) return Fix64::fromRaw(*bits);
    throw Exception("expected a raw integer");
}
struct RawNumber {
    static JsonValue write(Fix64 number) { return {number.raw()}; }
    static Fix64 read(const JsonValue& json) { return raw(json); }
};
struct RawVector {
    static JsonValue write(const FVector3& v) {
        return {JsonValue::Members{{"x", {v.x.raw()}}, {"y", {v.y.raw()}}, {"z", {v.z.raw()}}}};
    }
    // Each part goes through raw, so its exception ends the reading before a vector is made.
    static FVector3 read(const JsonValue& json) { return {raw(json["x"]), raw(json["y"]), raw(json["z"])}; }
};
struct RawQuat {
    static JsonValue write(const FQuat& q) {
        return {JsonValue::Members{{"x", {q.x.raw()}}, {"y", {q.y.raw()}}, {"z", {q.z.raw()}}, {"w", {q.w.raw()}}}};
    }
    // All four parts are required, and the rotation is taken as written, without being normalised.
    static FQuat read(const JsonValue& json) {
        return {raw(json["x"]), raw(json["y"]), raw(json["z"]), raw(json["w"])};
    }
};

// A resource type of its own, so that loading by this type leads to the loader that
// addTableFileLoader adds.
struct TableFile {
    std::string text;  // the whole file; not in JSON
    static void describe(TypeDescription<TableFile>& type) { type.name("TableFile"); }
};
// Reading takes a path and gives the text of that file; writing gives the text, not the path it
// came from.
struct TextOfTableFile {
    static std::string write(const std::string& text) { return text; }
    static std::string read(const std::string& path) {
        // A load that yields nothing becomes an exception with the path in it, so that a template
        // isn't left with an empty text.
        if (const auto file = resources().load<TableFile>(path)) return file->text;
        throw Exception("there is no table " + path);
    }
};

}  // namespace

// The raw form stands in place of a list of fields, also where such a number is a field of one of
// the records below.
void Fix64::describe(TypeDescription<Fix64>& type) { type.shownBy<RawNumber>(); }
void FVector3::describe(TypeDescription<FVector3>& type) { type.shownBy<RawVector>(); }
void FQuat::describe(TypeDescription<FQuat>& type) { type.shownBy<RawQuat>(); }

// Rounds to floats for use in the scene; the member keeps the exact value.
Vec3 FImpulse::shotPoint() const { return point.to<Vec3>(); }
// The shotPoint property is derived from point and has only a getter, so point is the one that
// carries the exact place.
void FImpulse::describe(TypeDescription<FImpulse>& type) {
    type.field("point", &FImpulse::point)
        .field("impulse", &FImpulse::impulse)
        .field("shotSpinPower", &FImpulse::shotSpinPower)
        .property("shotPoint", &FImpulse::shotPoint);
}

void BallMechanicalData::describe(TypeDescription<BallMechanicalData>& type) {
    type.field("id", &BallMechanicalData::id)
        .field("pocketId", &BallMechanicalData::pocketId)
        .field("position", &BallMechanicalData::position)
        .field("rotation", &BallMechanicalData::rotation)
        .field("outOfTable", &BallMechanicalData::outOfTable);
}

// The edges and cushions come from methods of the body, so they aren't listed as fields here.
void SerializablePoolTableBody::describe(TypeDescription<SerializablePoolTableBody>& type) {
    type.field("boundaryLine", &SerializablePoolTableBody::boundaryLine)
        .field("pocketPositions", &SerializablePoolTableBody::pocketPositions)
        .field("pocketRadius", &SerializablePoolTableBody::pocketRadius);
}

// The key is "file" but the member is the text: the converter loads the file while the template is
// being read. The loader for table files must therefore have been added before.
void TableTemplate::describe(TypeDescription<TableTemplate>& type) {
    type.field("size", &TableTemplate::size).field("file", &TableTemplate::text, convertedBy<TextOfTableFile>);
}

void PoolTableTemplates::describe(TypeDescription<PoolTableTemplates>& type) {
    type.name("PoolTableTemplates").field("templates", &PoolTableTemplates::templates);
}

// The text is kept as it stands in the file; nothing parses it at this point.
void addTableFileLoader() {
    addResourceLoader<TableFile>(
        "", {".json"}, [](const ResourceFile& file) { return std::make_shared<TableFile>(TableFile{file.read()}); });
}
