// A piece of animation: values of fields over time, and calls at certain moments. It belongs to no object; names say
// where it acts, as seen from the object of the animator or clip player. Written like this:
//
//     clip  looped=true
//       Body:CanvasGroup.alpha  0=0  0.3=1
//       Icon.scale              0=(0, 0, 1)  0.2=(1, 1, 1) ease=OutBack
//       Icon.active             0=true
//       at 0.3 -> Body:Panel.close
//
// Numbers and colours move from key to key, by default slowly at both ends; an ease behind a key is that of the way to
// it. Without a key at 0 they begin at the value that is there. All other values step.
#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Ease.h"
#include "engine/motion/Ticks.h"
#include "engine/types/Described.h"

struct TemplateLine;

struct ClipKey {
    Ticks time = 0;
    std::string value;  // as it is written
    Ease ease = Ease::InOutSine;
};
struct ClipTrack {
    int line = 0;
    std::string target, field;  // Body:CanvasGroup, alpha
    std::vector<ClipKey> keys;  // in order of time
};
struct ClipEvent {
    int line = 0;
    Ticks time = 0;
    std::string call;  // Body:Panel.show(3)
};

class AnimationClip {
public:
    static void describe(TypeDescription<AnimationClip>& type);
    // Throws a TemplateError.
    static std::shared_ptr<AnimationClip> fromText(std::string_view text, std::string file = "clip");

    std::string name;  // its path, or the state that it stands in
    std::string file;
    Ticks length = 0;  // up to the last key or event, unless it is given
    bool looped = false;
    std::vector<ClipTrack> tracks;
    std::vector<ClipEvent> events;  // in order of time

    float seconds() const { return toSeconds(length); }
    // Reads one line of a track or an event. Throws an Exception.
    void addLine(const TemplateLine& line);
    void readOptions(class TemplateCursor& rest);
    void finish();  // after the last line
};
