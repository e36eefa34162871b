/*
 * Ties the tracks and events of a clip to fields and operations below one object, then moves
 * through the clip in ticks. The constructor resolves the names and gathers what fails in
 * `problems`; `start` sets the time and lets tracks pick up their first values; `step` works out
 * the stretch covered, writes the fields and then makes the calls passed. Fields and calls can run
 * code that starts or stops this same run, so both raise `era`, and the loops give up once it
 * differs from what they saw at first.
 */
#include "engine/motion/ClipRun.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Exception.h"
#include "engine/base/Log.h"
#include "engine/motion/Mix.h"
#include "engine/scene/TemplateNames.h"
#include "engine/scene/TemplateText.h"
#include "engine/scene/TreeCopy.h"
#include "engine/types/TypeDescription.h"

namespace {

// Names in a clip are seen from the object that plays it.
class NamesBelow final : public TemplateNames {
public:
    explicit NamesBelow(Object& root) : root(root) {}
    Object& objectAt(std::string_view path) const override {
        // "./arm", "/arm" and "arm" all lead to the same child; a leading slash does not leave the
        // root.
        if (path.starts_with("./")) path.remove_prefix(2);
        if (path.starts_with('/')) path.remove_prefix(1);
        return childAt(root, path);
    }

private:
    Object& root;
};

FoundMember findField(const ClipTrack& track, const NamesBelow& names) {
    const TemplatePath target(track.target);
    // A target without a component part is first tried as a type name, which then means that
    // component on the root itself. A child that is named like a type is therefore not found this
    // way.
    const TypeInfo* const own = target.hasComponent ? nullptr : findType(target.path);
    Object& object = names.objectAt(own ? "" : target.path);
    if (!target.hasComponent && !own) {
        const FoundMember found = findMember(object, track.field);
        if (found.owner) return found;
        throw Exception(object.name + " and its components have no field " + track.field +
                        "; it has:" + componentsOf(object));
    }
    Component& component = componentOf(object, own ? target.path : target.component);
    const Field* const field = templateField(typeOf(component), track.field);
    if (!field)
        throw Exception(typeOf(component).title() + " has no field " + track.field +
                        "; it has:" + fieldsOf(typeOf(component)));
    return {&component, field};
}

// The keys of a track, read for the type of its field.
class Keys {
public:
    virtual ~Keys() = default;
    virtual void begin(const Field&, const void* /*self*/) {}
    // `key` is the one whose value holds now, or -1 on the way between two.
    virtual void write(const Field& field, void* self, Ticks time, int& key) const = 0;
    // Tries what can only be read into the field itself.
    virtual bool needsTrial() const { return false; }
    virtual void tryAll(const Field&, void* /*self*/) const {}
};

// Index of the last key at or before `time`, or -1 before the first. With keys at 0, 10 and 20,
// time 5 gives 0, 10 gives 1 and 25 gives 2. The keys must be sorted by time.
int keyAt(const std::vector<ClipKey>& keys, Ticks time) {
    const auto next = std::ranges::upper_bound(keys, time, {}, &ClipKey::time);
    return static_cast<int>(next - keys.begin()) - 1;
}

// The same pose in those angles that are nearest to where it turns, so that no way is longer than half a turn.
Vec3 nearestAngles(Vec3 pose, Vec3 to) {
    // From 350 to 10 the remainder of 340 is -20, so the start becomes -10 and the way is 20
    // degrees instead of 340.
    const auto nearest = [](float from, float to) { return to + std::remainder(from - to, 360.f); };
    return {nearest(pose.x, to.x), nearest(pose.y, to.y), nearest(pose.z, to.z)};
}

// Reads all values once, up front, and mixes between neighbouring keys. Used for types that `mix`
// can handle.
template<class T>
class MovingKeys final : public Keys {
public:
    MovingKeys(const ClipTrack& track, const TemplateValues& names) : keys(track.keys) {
        for (const ClipKey& key : keys) {
            values.emplace_back();
            if (readTemplateValue(valueType<T>(), &values.back(), key.value, names) != key.value.size())
                throw Exception("expected " + valueType<T>().title() + " instead of " + key.value);
        }
        // A track that begins later than 0 gets an extra key at 0, whose value `begin` fills in at
        // each start. Thus there is always a key at or before a time from 0 on, which `write`
        // relies on. The track needs at least one key here.
        if (keys.front().time == 0) return;
        beginsAnywhere = true;
        keys.emplace(keys.begin());
        values.emplace(values.begin());
    }
    void begin(const Field& field, const void* self) override {
        if (!beginsAnywhere) return;
        values.front() = field.get<T>(self);
        // Only the start value is shifted, towards the first key of the track, which is at index 1
        // behind the extra one. Ways between later keys are mixed as they were written.
        if constexpr (std::is_same_v<T, Vec3>)
            if (field.name == "rotation") values.front() = nearestAngles(values.front(), values[1]);
    }
    void write(const Field& field, void* self, Ticks time, int& key) const override {
        // Past the last key, `next` is `last` itself, and its value holds.
        const auto last = static_cast<std::size_t>(keyAt(keys, time)), next = std::min(last + 1, keys.size() - 1);
        const Ticks start = keys[last].time;
        // A value that holds is set once, when its key is reached, and then left alone until the
        // key changes. It is the exact value of the key, without rounding from a mix.
        if (time == start || last == next || values[last] == values[next]) {
            const int now = static_cast<int>(last);
            if (std::exchange(key, now) != now) field.set(self, values[last]);
            return;
        }
        key = -1;
        // With keys at 100 and 300, time 150 gives 0.25. The ease is that of the key ahead, not of
        // the one behind.
        const double share = static_cast<double>(time - start) / static_cast<double>(keys[next].time - start);
        field.set(self, mix(values[last], values[next], easeValue(keys[next].ease, static_cast<float>(share))));
    }

private:
    std::vector<ClipKey> keys;
    std::vector<T> values;
    bool beginsAnywhere = false;  // the first value is what is there when the clip starts
};

// For fields that can't be mixed: the text of a key is read into the field when that key is
// reached. Before the first key the field stays as it is.
class SteppingKeys final : public Keys {
public:
    SteppingKeys(const ClipTrack& track, Object& root) : keys(track.keys), names(root) {}
    void write(const Field& field, void* self, Ticks time, int& key) const override {
        const int now = keyAt(keys, time);
        if (std::exchange(key, now) != now && now >= 0) set(field, self, keys[static_cast<std::size_t>(now)].value);
    }
    bool needsTrial() const override { return true; }
    // Leaves the value of the last key in the field, so it belongs on a copy of the object.
    void tryAll(const Field& field, void* self) const override {
        for (const ClipKey& key : keys) set(field, self, key.value);
    }

private:
    void set(const Field& field, void* self, const std::string& text) const {
        field.change(self, [&](void* value) {
            if (readTemplateValue(*field.jsonType, value, text, names) != text.size())
                throw Exception("expected " + field.jsonType->title() + " instead of " + text);
        });
    }
    // Refers into the clip, which the run keeps alive through `source`.
    const std::vector<ClipKey>& keys;
    NamesBelow names;
};

// Picks the type in the list that the field has both in memory and as text; if the two differ, or
// none fits, the keys step instead of mixing.
template<class... T>
std::unique_ptr<Keys> readKeys(const ClipTrack& track, const Field& field, Object& root) {
    std::unique_ptr<Keys> keys;
    ((field.type == &valueType<T>() && field.jsonType == field.type
          ? void(keys = std::make_unique<MovingKeys<T>>(track, NamesBelow(root)))
          : void()),
     ...);
    return keys ? std::move(keys) : std::make_unique<SteppingKeys>(track, root);
}

}  // namespace

// `self` is a bare pointer that holds only as long as `owner` does, so `owner` must be tested
// before it is used. `key` is the key written last, or -1 to have the next write go through.
struct ClipRun::Track {
    Ref<Owner> owner;
    void* self;
    const Field* field;
    std::unique_ptr<Keys> keys;
    int key = -1;
};

ClipRun::ClipRun(std::shared_ptr<const AnimationClip> clip, Object& object, bool tryValues)
    : source(std::move(clip)), root(&object) {
    const NamesBelow names(object);
    // A track or event that fails is noted with its line and left out, and the others still work.
    const auto attempt = [&](int line, const auto& step) {
        try {
            step();
        } catch (const std::exception& failure) {
            problems.push_back({line, failure.what()});
        }
    };
    for (const ClipTrack& track : source->tracks)
        attempt(track.line, [&] {
            const FoundMember found = findField(track, names);
            if (!found.field->canBeSet()) throw Exception(track.field + " can't be set");
            auto keys = readKeys<float, double, int, std::int64_t, Vec2, Vec3, Vec4, Color, Quat, Rect>(
                track, *found.field, object);
            // Yields the start of the complete object, whichever base `owner` points to.
            void* const self = dynamic_cast<void*>(found.owner);
            if (tryValues) keys->tryAll(*found.field, self);
            tracks.push_back({found.owner, self, found.field, std::move(keys)});
        });
    for (const ClipEvent& event : source->events)
        attempt(event.line, [&] {
            const auto target = names.operationTarget(event.call, object, object);
            // The target is kept beside the wired call so that `isOutdated` can tell when it has
            // gone.
            Call call{event.time, {}, target.owner};
            call.wired.add(*target.owner, target.operation, nullptr, names);
            calls.push_back(std::move(call));
        });
}
ClipRun::~ClipRun() = default;
ClipRun::ClipRun(ClipRun&&) noexcept = default;
ClipRun& ClipRun::operator=(ClipRun&&) noexcept = default;

void ClipRun::check(const std::vector<std::shared_ptr<const AnimationClip>>& clips, Object& root) {
    std::shared_ptr<Object> copy;
    std::string all;
    for (const auto& clip : clips) {
        ClipRun run(clip, root);
        // The first run only resolves names and changes nothing. Values that must be read into a
        // field are tried in a second run on a copy, which is made once and shared by all clips.
        // The problems of the second run replace those of the first.
        if (std::ranges::any_of(run.tracks, [](const Track& track) { return track.keys->needsTrial(); })) {
            if (!copy) copy = TreeCopy().copy(root);
            run = ClipRun(clip, *copy, true);
        }
        if (!run.problems.empty()) (all += all.empty() ? "" : "\n") += TemplateError(clip->file, run.problems).what();
    }
    if (!all.empty()) throw Exception(all);
}

bool ClipRun::isOutdated() const {
    // A name that wasn't found counts too, so that building the run anew gets another chance to
    // find it.
    return !problems.empty() || std::ranges::any_of(tracks, [](const Track& track) { return !track.owner; }) ||
           std::ranges::any_of(calls, [](const Call& call) { return !call.target; });
}

void ClipRun::start(Ticks at) {
    ++era;
    now = std::clamp<Ticks>(at, 0, source->length);
    // Lets the next step include events at exactly this time; later steps begin one tick further
    // on, so that none is called twice.
    isFresh = true;
    isOver = endedPass = false;
    for (const Track& track : tracks)
        if (track.owner) track.keys->begin(*track.field, track.self);
    refresh();
}

// With no key remembered, values that merely hold are set again as well.
void ClipRun::refresh() {
    letsGo = false;
    for (Track& track : tracks) track.key = -1;
}

void ClipRun::write() {
    const unsigned before = era;
    for (Track& track : tracks) {
        if (!track.owner) continue;
        // A failing field is reported and the remaining tracks are still written.
        try {
            track.keys->write(*track.field, track.self, now, track.key);
        } catch (...) {
            reportFailure(FailureKind::callback, std::current_exception(), source->name);
        }
        if (era != before) return;
    }
}

ClipRun::Way ClipRun::wayFor(Ticks time, double speed) const {
    // Playing backwards is counted from the end. With length 100, now 30 and 20 ticks at speed -1,
    // `played` is 70 and the way goes from 71 to 90, which `step` turns back into time 10.
    const Ticks length = source->length, played = speed < 0 ? length - now : now;
    Way way{.from = played + (isFresh ? 0 : 1),
            .to = sum(played, std::llround(static_cast<double>(time) * std::fabs(speed))),
            .backwards = speed < 0};
    // With length 100, 90 played and 130 more, `to` is 220: two passes and 20 left. Landing
    // exactly on the end gives one more pass and 0, so a looped clip with a length is never over.
    if (source->looped && length > 0) {
        way.passes = way.to / length;
        way.to %= length;
    }
    way.to = isOver ? length : std::min(way.to, length);
    return way;
}

void ClipRun::step(Ticks time, double speed, bool writes) {
    const Way way = wayFor(time, speed);
    // Time and flags are set before anything is written or called, so that code run from there
    // sees the new time and can start the clip again without being overwritten.
    const bool wasOver = std::exchange(isOver, way.to == source->length);
    endedPass = isOver || way.passes > 0;
    now = way.backwards ? source->length - way.to : way.to;
    isFresh = false;

    const unsigned before = era;
    // The last values are written once at the end; later steps leave the fields to others until
    // `start` or `refresh`.
    if (writes && !letsGo) {
        letsGo = isOver;
        write();
    }
    if (era == before && !wasOver) callAlong(way);
}

void ClipRun::callAlong(const Way& way) {
    constexpr Ticks mostPasses = 1000;  // after a night's sleep
    Ticks from = way.from;
    // For the way from 91 with two passes and 20 left, this covers 91 to 100, then 0 to 100, and
    // the line below covers 0 to 20. Passes beyond the limit are dropped.
    for (Ticks pass = std::min(way.passes, mostPasses); pass > 0; --pass)
        if (!call(std::exchange(from, 0), source->length, way.backwards)) return;
    call(from, way.to, way.backwards);
}

bool ClipRun::call(Ticks from, Ticks to, bool backwards) {
    const unsigned before = era;
    const std::size_t count = calls.size();
    for (std::size_t i = 0; i < count; ++i) {
        // Calls run in the order of the clip's events, or in reverse when played backwards. There
        // an event at 30 of 100 counts as 70, to match the way.
        const Call& call = calls[backwards ? count - 1 - i : i];
        const Ticks at = backwards ? source->length - call.time : call.time;
        if (at < from || at > to) continue;
        try {
            WiredCalls(call.wired).call(nullptr);  // a copy: the call may end this run
        } catch (...) {
            reportFailure(FailureKind::callback, std::current_exception(), source->name);
        }
        // False also keeps `callAlong` from going on with further passes.
        if (era != before) return false;
    }
    return true;
}
