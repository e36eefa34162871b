// The described fields of this folder, and the JSON form of the simulation's records: peers and stored shots hold
// fixed-point numbers as raw integers, so that both machines of a match start from the same bits.
#include "engine/audio/AudioClip.h"
#include "engine/base/Exception.h"
#include "engine/base/TypeDescription.h"
#include "engine/data/JsonValue.h"
#include "engine/queries/BoxCollider.h"
#include "engine/queries/SphereCollider.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "game/table/driver/BallIndicator.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/NoStopForce.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/Pocket.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/physics/PoolEngineData.h"
#include "game/table/physics/RailListener.h"
#include "game/table/physics/TablePhysicsTypes.h"
#include "game/table/physics/TemplateParser.h"
#include "game/table/physics/simulation/PoolTableTemplates.h"
#include "game/table/shot/BallInputControl.h"

namespace {

// A decimal number is an error, and so is a vector with a part missing: neither may pass for a place on the table.
Fix64 raw(const JsonValue& json) {
    // The bits are taken over as they stand, with no scaling, so a plain 1 in the JSON means the
    // smallest step of the fixed-point type and not one unit.
    if (const auto* const bits = json.as<std::int64_t>()) return Fix64::fromRaw(*bits);
    throw Exception("expected a raw integer");
}
// Writing and reading are exact inverses, because the integer passes through unchanged and no
// float is involved.
struct RawNumber {
    static JsonValue write(Fix64 number) { return {number.raw()}; }
    static Fix64 read(const JsonValue& json) { return raw(json); }
};
struct RawVector {
    static JsonValue write(const FVector3& v) {
        return {JsonValue::Members{{"x", {v.x.raw()}}, {"y", {v.y.raw()}}, {"z", {v.z.raw()}}}};
    }
    static FVector3 read(const JsonValue& json) { return {raw(json["x"]), raw(json["y"]), raw(json["z"])}; }
};
// The four parts are stored as they are and not normalised on reading, so the rotation that comes
// back has the same bits as the one written.
struct RawQuat {
    static JsonValue write(const FQuat& q) {
        return {JsonValue::Members{{"x", {q.x.raw()}}, {"y", {q.y.raw()}}, {"z", {q.z.raw()}}, {"w", {q.w.raw()}}}};
    }
    static FQuat read(const JsonValue& json) {
        return {raw(json["x"]), raw(json["y"]), raw(json["z"]), raw(json["w"])};
    }
};

// Holds the whole text of a table's JSON file, unparsed. It exists so that the resource system has
// a type to load such files as; the loader is added in registerTablePhysicsTypes.
struct TableFile {
    std::string text;
    static void describe(TypeDescription<TableFile>& type) { type.name("TableFile"); }
};
// The two directions differ. Reading takes a path and gives the content of that file, while
// writing hands out the content itself, since the path is not kept.
struct TextOfTableFile {
    static std::string write(const std::string& text) { return text; }
    static std::string read(const std::string& path) {
        // A path that yields no file ends in an exception that names it, so a table with empty
        // text cannot slip through because of a mistyped path.
        if (const auto file = resources().load<TableFile>(path)) return file->text;
        throw Exception("there is no table " + path);
    }
};

}  // namespace

// From here on, a field of one of these three types is shown in its raw form wherever it is
// described, so the records below need no converter of their own.
void Fix64::describe(TypeDescription<Fix64>& type) { type.shownBy<RawNumber>(); }
void FVector3::describe(TypeDescription<FVector3>& type) { type.shownBy<RawVector>(); }
void FQuat::describe(TypeDescription<FQuat>& type) { type.shownBy<RawQuat>(); }

// Worked out from point on each call, so the float copy cannot drift from the fixed-point value
// that the simulation uses.
Vec3 FImpulse::shotPoint() const { return point.to<Vec3>(); }
void FImpulse::describe(TypeDescription<FImpulse>& type) {
    type.field("point", &FImpulse::point)
        .field("impulse", &FImpulse::impulse)
        .field("shotSpinPower", &FImpulse::shotSpinPower)
        .property("shotPoint", &FImpulse::shotPoint);
}

// The state of one ball before or after a shot. Position and rotation go through the raw forms
// above, so a state that is written and read again is equal to the bit.
void BallMechanicalData::describe(TypeDescription<BallMechanicalData>& type) {
    type.field("id", &BallMechanicalData::id)
        .field("pocketId", &BallMechanicalData::pocketId)
        .field("position", &BallMechanicalData::position)
        .field("rotation", &BallMechanicalData::rotation)
        .field("outOfTable", &BallMechanicalData::outOfTable);
}

void SerializablePoolTableBody::describe(TypeDescription<SerializablePoolTableBody>& type) {
    type.field("boundaryLine", &SerializablePoolTableBody::boundaryLine)
        .field("pocketPositions", &SerializablePoolTableBody::pocketPositions)
        .field("pocketRadius", &SerializablePoolTableBody::pocketRadius);
}

// The outside name is "file" but the member is text: the description holds a path, and the
// converter swaps it for the content on reading. The loader for table files must therefore be
// registered before templates are read.
void TableTemplate::describe(TypeDescription<TableTemplate>& type) {
    type.field("size", &TableTemplate::size).field("file", &TableTemplate::text, convertedBy<TextOfTableFile>);
}

void PoolTableTemplates::describe(TypeDescription<PoolTableTemplates>& type) {
    type.name("PoolTableTemplates").field("templates", &PoolTableTemplates::templates);
}

void NoStopForce::describe(TypeDescription<NoStopForce>& type) {
    type.field("pointOfOrigin", &NoStopForce::pointOfOrigin).field("radius", &NoStopForce::radius);
}

void PoolEngineData::describe(TypeDescription<PoolEngineData>& type) {
    type.name("PoolEngineData")
        .field("ballTemplates", &PoolEngineData::ballTemplates)
        .field("railHighlighter", &PoolEngineData::railHighlighter)
        .field("targetRingController", &PoolEngineData::targetRingController)
        .field("feltMineController", &PoolEngineData::feltMineController)
        .field("cueStickController", &PoolEngineData::cueStickController);
}

// Only what is set up in advance is listed. The link to the ball's listener is missing on purpose
// of its lifetime: PhysicsManager::createBallListener sets it when the collider object is made.
void PoolBall::describe(TypeDescription<PoolBall>& type) {
    type.name("PoolBall")
        .base<Component>()
        .field("id", &PoolBall::id)
        .field("ballHitBallClip", &PoolBall::ballHitBallClip)
        .field("ballHitPocketClip", &PoolBall::ballHitPocketClip)
        .field("ballHitBoardClip", &PoolBall::ballHitBoardClip)
        .field("basicTrailEffect", &PoolBall::basicTrailEffect)
        .field("fireTrailEffect", &PoolBall::fireTrailEffect)
        .field("ballIndicator", &PoolBall::ballIndicator);
}

// These two point at parts of the collider template. The ball and the manager that a listener
// belongs to are not described, because createBallListener fills them in for each new copy.
void BallListener::describe(TypeDescription<BallListener>& type) {
    type.name("BallListener")
        .base<Component>()
        .field("ballSphereCollider", &BallListener::ballSphereCollider)
        .field("ballInputControl", &BallListener::ballInputControl);
}

void DeterminsticBallPhysicsHandler::describe(TypeDescription<DeterminsticBallPhysicsHandler>& type) {
    type.name("DeterminsticBallPhysicsHandler").base<Component>();
}

void BallSounds::describe(TypeDescription<BallSounds>& type) { type.name("BallSounds").base<Component>(); }

void RailListener::describe(TypeDescription<RailListener>& type) {
    type.name("RailListener").base<Component>().field("id", &RailListener::id);
}

// The pocket link has to be set for each listener in the manager's list, as PhysicsManager::init
// goes through it to reach the pocket and does not check it.
void PocketListener::describe(TypeDescription<PocketListener>& type) {
    type.name("PocketListener")
        .base<Component>()
        .field("pocketCollider", &PocketListener::pocketCollider)
        .field("pocket", &PocketListener::pocket);
}

void Pocket::describe(TypeDescription<Pocket>& type) {
    type.name("Pocket")
        .base<Component>()
        .field("id", &Pocket::id)
        .field("physicsManager", &Pocket::physicsManager)
        .field("nodeLocators", &Pocket::nodeLocators);
}

// The cloth space is known outside as "clothSpace" although the member is clothSpaceGO. The string
// is the name that data uses, so the member can be renamed alone, but the string cannot.
void TemplateParser::describe(TypeDescription<TemplateParser>& type) {
    type.name("TemplateParser")
        .base<Component>()
        .field("boundaryCollidersContainer", &TemplateParser::boundaryCollidersContainer)
        .field("clothSpace", &TemplateParser::clothSpaceGO)
        .field("clothCollider", &TemplateParser::clothCollider);
}

// Holds the links and limits that are set up in advance, including one break space for each of
// three table sizes, from which breakSpace picks. The list of ball listeners and their container
// are left out, since they are built anew at run time.
void PhysicsManager::describe(TypeDescription<PhysicsManager>& type) {
    type.name("PhysicsManager")
        .base<Component>()
        .field("pocketListeners", &PhysicsManager::pocketListeners)
        .field("poolTableTemplates", &PhysicsManager::poolTableTemplates)
        .field("templateParser", &PhysicsManager::templateParser)
        .field("ballColliderTemplate", &PhysicsManager::ballColliderTemplate)
        .field("railHighlightContainer", &PhysicsManager::railHighlightContainer)
        .field("table7FtBreakSpace", &PhysicsManager::table7FtBreakSpace)
        .field("table8FtBreakSpace", &PhysicsManager::table8FtBreakSpace)
        .field("table9FtBreakSpace", &PhysicsManager::table9FtBreakSpace)
        .field("ballMaxVelocity", &PhysicsManager::_ballMaxVelocity)
        .field("ballMaxAngularVelocity", &PhysicsManager::_ballMaxAngularVelocity);
}

// Has to run before scenes or templates that use these types are read. The list holds components
// and the two named data types; records without a name, such as FImpulse and TableTemplate, are
// not registered by themselves.
void registerTablePhysicsTypes() {
    GameLayers::nameLayers();
    registerTypes<PoolBall, BallListener, BallSounds, DeterminsticBallPhysicsHandler, RailListener, PocketListener,
                  Pocket, TemplateParser, PhysicsManager, PoolEngineData, PoolTableTemplates>();
    // Keeps the text as read and leaves parsing to others. TextOfTableFile depends on this loader
    // to turn a path into text.
    addResourceLoader<TableFile>(
        "", {".json"}, [](const ResourceFile& file) { return std::make_shared<TableFile>(TableFile{file.read()}); });
}
