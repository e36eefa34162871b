/*
 * Reads the text of a clip into tracks and events. fromText splits the text into lines, gives the
 * first one to readOptions and those below it to addLine, and gathers the problems of all of them
 * into one TemplateError. Only a clip without problems reaches finish, which sorts the events and
 * settles the length. Key values and calls are kept as text here; only times, eases and options
 * are turned into values.
 */
#include "engine/motion/AnimationClip.h"

#include <algorithm>

#include "engine/motion/PlainValues.h"
#include "engine/scene/TemplateText.h"
#include "engine/types/TypeDescription.h"

namespace {

// Options name no objects, assets or texts.
class PlainValues final : public TemplateValues {
    Owner* reference(std::string_view path, const ReferenceType&) const override { fail(path); }
    std::shared_ptr<void> asset(std::string_view path, const TypeInfo&) const override { fail(path); }
    std::string text(std::string_view key) const override { fail(key); }
    [[noreturn]] static void fail(std::string_view text) { throw Exception("can't refer to " + std::string(text)); }
};

}  // namespace

void AnimationClip::describe(TypeDescription<AnimationClip>& type) { type.name("AnimationClip"); }

void readPlain(const ValueType& type, void* value, std::string_view text) {
    // The number of characters read must be the whole text, so anything left over behind a value
    // is an error too.
    if (readTemplateValue(type, value, text, PlainValues()) != text.size())
        throw Exception("expected " + type.title() + " instead of " + std::string(text));
}

std::shared_ptr<AnimationClip> AnimationClip::fromText(std::string_view text, std::string file) {
    const auto clip = std::make_shared<AnimationClip>();
    clip->file = clip->name = file;
    std::vector<TemplateProblem> problems;
    // Runs one step and notes its failure instead of passing it on, so that one bad line doesn't
    // hide the mistakes in the next. A TemplateProblem brings its own line number; other
    // exceptions get the number given here.
    const auto attempt = [&](int line, const auto& step) {
        try {
            step();
        } catch (const TemplateProblem& problem) {
            problems.push_back(problem);
        } catch (const std::exception& failure) {
            problems.push_back({line, failure.what()});
        }
    };
    std::vector<TemplateLine> lines;
    attempt(1, [&] { lines = readTemplateLines(text); });
    // The count is checked before front() is used, since an empty text may yield no lines.
    if (problems.empty() && (lines.size() != 1 || !TemplateCursor(lines.front().text).isNext("clip")))
        problems.push_back({1, "a clip begins with the word clip; all else stands deeper"});
    if (problems.empty()) {
        attempt(lines.front().number, [&] {
            TemplateCursor rest(lines.front().text);
            rest.word();
            clip->readOptions(rest);
        });
        // Tracks are read even when the options have failed, so both kinds of mistake show up in
        // one go.
        for (const TemplateLine& line : lines.front().below) attempt(line.number, [&] { clip->addLine(line); });
    }
    if (!problems.empty()) throw TemplateError(clip->file, std::move(problems));
    clip->finish();
    return clip;
}

void AnimationClip::readOptions(TemplateCursor& rest) {
    while (!rest.atEnd()) {
        const std::string_view option = rest.word();
        const bool hasValue = rest.take("=");
        if (hasValue && option == "length")
            length = toTicks(readPlain<float>(rest.value()));
        else if (hasValue && option == "looped")
            looped = readPlain<bool>(rest.value());
        else
            throw Exception("a clip has the options length= and looped=, not " + std::string(option));
    }
}

void AnimationClip::addLine(const TemplateLine& line) {
    // Thrown as a TemplateProblem so that the report points to the line below and not to the
    // track.
    if (!line.below.empty()) throw TemplateProblem{line.below.front().number, "nothing can stand below a track"};
    TemplateCursor rest(line.text);
    const std::string_view head = rest.word();
    if (head == "at") {
        const Ticks time = toTicks(readPlain<float>(rest.word()));
        if (!rest.take("->")) throw Exception("an event is written like this:  at 0.3 -> Body:Panel.close");
        const std::string_view call = rest.value();
        if (call.empty() || !rest.atEnd()) throw Exception("an event has one operation");
        events.push_back({line.number, time, std::string(call)});
        return;
    }
    // The last dot parts the field from its target: Body:CanvasGroup.alpha gives Body:CanvasGroup
    // and alpha. A name without a dot is a field with an empty target.
    const std::size_t dot = head.rfind('.');
    ClipTrack track{line.number,
                    std::string(dot == head.npos ? "" : head.substr(0, dot)),
                    std::string(head.substr(dot == head.npos ? 0 : dot + 1)),
                    {}};
    while (!rest.atEnd()) {
        const std::string_view time = rest.word();
        if (!rest.take("=")) throw Exception("a track is written like this:  Body:CanvasGroup.alpha  0=0  0.3=1");
        const std::string_view value = rest.value();
        // An ease belongs to the key written just before it, so the keys must stay in written
        // order until the loop is done.
        if (time != "ease")
            track.keys.push_back({toTicks(readPlain<float>(time)), std::string(value)});
        else if (!track.keys.empty())
            track.keys.back().ease = readPlain<Ease>(value);
    }
    // finish takes the last key of each track and relies on there being one.
    if (track.keys.empty()) throw Exception("the track has no keys, such as  0=1");
    // Keys may be written in any order. Those at the same time keep the order in which they were
    // written.
    std::ranges::stable_sort(track.keys, {}, &ClipKey::time);
    tracks.push_back(std::move(track));
}

// Must run after the last addLine: that method leaves the events unsorted, and the latest one is
// taken from the end of the list. Keys are already sorted within their track.
void AnimationClip::finish() {
    std::ranges::stable_sort(events, {}, &ClipEvent::time);
    Ticks last = events.empty() ? 0 : events.back().time;
    for (const ClipTrack& track : tracks) last = std::max(last, track.keys.back().time);
    // A given length can only add time at the end. With length=0.2 and a last key at 0.3 the clip
    // lasts 0.3; with length=1 it lasts 1.
    length = std::max(length, last);
}
