// One clip as it plays on one object. Inside this folder only.
#pragma once
#include <memory>
#include <optional>

#include "engine/base/Ref.h"
#include "engine/base/WiredCalls.h"
#include "engine/motion/AnimationClip.h"
#include "engine/scene/Object.h"
#include "engine/scene/TemplateText.h"

class ClipRun {
public:
    // Names that aren't there are left out: the object may have changed. `check` finds them in templates.
    ClipRun(std::shared_ptr<const AnimationClip> clip, Object& root) : ClipRun(std::move(clip), root, false) {}
    ~ClipRun();
    ClipRun(ClipRun&&) noexcept;
    ClipRun& operator=(ClipRun&&) noexcept;

    // Tries every name and value, and changes nothing. Throws an Exception with all mistakes.
    static void check(const std::vector<std::shared_ptr<const AnimationClip>>& clips, Object& root);

    const std::shared_ptr<const AnimationClip>& clip() const { return source; }
    // Something that it moves or calls is gone, or was not there yet.
    bool isOutdated() const;

    // From here on, at most from its end; what happens at just that time is still ahead.
    void start(Ticks at);
    // Backwards with a negative speed. Writes the values, unless told otherwise, then makes the calls that were passed:
    // each once a pass, in order. A call that starts or stops the clip ends the step.
    void step(Ticks time, double speed, bool writes);
    void stop() { ++era; }
    // All values are written anew with the next step, also when the clip has ended.
    void refresh();

    Ticks time() const { return now; }
    bool hasEnded() const { return isOver; }         // stays true; never for looped clips
    bool hasEndedPass() const { return endedPass; }  // in the last step, or it has ended altogether

private:
    struct Track;
    struct Call {
        Ticks time;
        WiredCalls wired;
        Ref<Owner> target;
    };
    ClipRun(std::shared_ptr<const AnimationClip> clip, Object& root, bool tryValues);
    // What one step covers, counted in the direction of play.
    struct Way {
        Ticks from, to;
        Ticks passes = 0;  // how often a looped clip begins again between the two
        bool backwards;
    };
    Way wayFor(Ticks time, double speed) const;
    void callAlong(const Way& way);
    void write();
    bool call(Ticks from, Ticks to, bool backwards);

    std::shared_ptr<const AnimationClip> source;
    Ref<Object> root;
    std::vector<Track> tracks;
    std::vector<Call> calls;
    std::vector<TemplateProblem> problems;
    Ticks now = 0;
    bool isFresh = true;  // nothing has happened at `now` yet
    bool isOver = false, endedPass = false;
    bool letsGo = false;  // the last values are written
    unsigned era = 0;
};
