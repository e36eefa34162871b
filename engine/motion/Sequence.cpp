/*
 * Plays tweens and calls along one time line as a single run. A Sequence only fills the
 * SequenceRun behind it: its methods work out a start time, and `put` nests the tween, which takes
 * it out of the frame's own list. From then on the sequence moves it: `play` goes through the
 * loops, and within each from stop to stop, while `show` places all runs at once without any call.
 * Both share `loopsDone`, `cursor` and `index`, which say how far the present loop has come.
 */
#include "engine/motion/Sequence.h"

#include <algorithm>

#include "engine/motion/TweenRun.h"

class SequenceRun final : public TweenRun {
public:
    SequenceRun(const Owner& owner, TweenOptions options) : TweenRun(owner, 0, std::move(options)) { extend(0); }

    void add(Ticks at, const std::shared_ptr<TweenRun>& run, std::function<void()> call) {
        latest = at;
        // A run counts with its delay and all its loops: 3 loops of 2 s after a delay of 1 s, put
        // at 4 s, stretch the line to 11 s.
        extend(sum(at, run ? run->total() : 0));
        items.push_back({at, run, std::make_shared<const std::function<void()>>(std::move(call))});
    }
    // Calls alone last no time: a loop of them takes a millisecond.
    void extend(Ticks to) {
        used = std::max(used, to);
        // `play` divides by the length when it goes on to another loop, so it must not be 0 then.
        length = std::max<Ticks>(used, loops == 1 ? 0 : 1'000'000);
    }
    void prepend(Ticks time) {
        for (Item& item : items) item.at = sum(item.at, time);
        latest = sum(latest, time);
        extend(sum(used, time));
    }
    Ticks end() const { return used; }
    Ticks startOfLatest() const { return latest; }

    // Tells an outer sequence when something happens here next, counted with the delay. The end of
    // a loop is a stop too. With endless loops of 10 and no delay, 23 lies in loop 2, which starts
    // at 20: items are looked for from 3 on, and the answer is 30 at the latest.
    Ticks nextStop(Ticks from) const override {
        if (from <= delay) return delay;
        const Ticks local = from - delay, loop = length == 0 || length == forever ? 0 : local / length;
        const Ticks start = delay + loop * length;
        if (loops != 0 && loop >= loops) return from <= total() ? total() : forever;
        return sum(start, std::min(nextItem(from - start), length));
    }

    void killOf(const Owner& owner) override {
        TweenRun::killOf(owner);
        for (std::size_t i = 0; i < items.size(); ++i)
            if (const auto run = items[i].run) run->killOf(owner);
    }

protected:
    void play(Ticks to) override {
        // `era` changes when the run is killed, finishes, fails or jumps. After that the fields
        // belong to the new state, and this pass must leave them alone.
        const unsigned now = era;
        while (true) {
            const Ticks into = length == forever ? to : to - loopsDone * length;
            if (isBackward())
                playBackward(std::min(into, length));
            else
                playItems(std::min(into, length));
            if (era != now || into < length || loopsDone + 1 == loops) return;
            // after a night's sleep the loops that nobody saw are left out
            constexpr Ticks mostLoops = 1000;
            // If an endless sequence has 10 loops done and the time stands at loop 5000, it goes
            // on from loop 4000; otherwise from the next one.
            loopsDone = std::max(loopsDone + 1, loops == 0 || loops > mostLoops ? to / length - mostLoops : 0);
            if (loops != 0) loopsDone = std::min<Ticks>(loopsDone, loops - 1);
            cursor = options.loopType == LoopType::Yoyo ? 1 : 0;  // calls at the turning points came already
            index = 0;
            if (!isBackward()) showItems(0);
        }
    }

    void show(Ticks to, bool atStart) override {
        loopsDone = atStart || length == 0 || length == forever ? 0 : to / length;
        // The very end belongs to the last loop: with 2 loops of 10, time 20 is loop 1 at 10, not
        // loop 2 at 0.
        if (loops != 0) loopsDone = std::min<Ticks>(loopsDone, loops - 1);
        cursor = length == forever ? to : to - loopsDone * length;
        index = 0;
        showItems(isBackward() ? length - cursor : cursor);
    }

    void drop() override {
        for (const Item& item : std::exchange(items, {}))
            if (item.run) item.run->release();
    }

private:
    struct Item {
        Ticks at;
        std::shared_ptr<TweenRun> run;
        std::shared_ptr<const std::function<void()>> call;  // when there is no run
    };

    bool isBackward() const { return options.loopType == LoopType::Yoyo && loopsDone % 2 == 1; }

    Ticks nextItem(Ticks from) const {
        Ticks next = forever;
        for (const Item& item : items) {
            if (item.at >= from)
                next = std::min(next, item.at);
            else if (item.run && !item.run->isOver())
                next = std::min(next, sum(item.at, item.run->nextStop(from - item.at)));
        }
        return next;
    }

    // Goes from stop to stop: at each, every step that has begun is moved up to that time, in order.
    void playItems(Ticks to) {
        const unsigned now = era;
        while (cursor <= to) {
            // With a tween from 0 to 100, a call at 50 and `to` at 80, the stops are 0, 50 and 80:
            // the call finds the tween at 50, not at 80.
            if (index == 0) cursor = std::min(to, nextItem(cursor));
            while (index < items.size()) {
                if (items[index].at > cursor) {
                    ++index;
                    continue;
                }
                // `index` goes up before the item runs: if a call completes the sequence from
                // inside, the inner pass goes on after this item instead of repeating it.
                const Item item = items[index++];  // a copy: a call may add more
                if (item.run)
                    item.run->advance(cursor - item.at);
                else if (item.at == cursor)
                    (*item.call)();
                if (era != now) return;
            }
            ++cursor;
            index = 0;
        }
    }

    // `cursor` counts up here too, from the end of the time line.
    void playBackward(Ticks to) {
        const unsigned now = era;
        std::vector<Item> calls;
        for (const Item& item : items)
            if (!item.run && length - item.at >= cursor && length - item.at <= to) calls.push_back(item);
        std::ranges::stable_sort(calls, std::greater(), &Item::at);
        // Set before the calls, so that an inner pass doesn't repeat them. The values are shown
        // first, so the calls find them as they are at `to`.
        cursor = to + 1;
        showItems(length - to);
        for (const Item& item : calls) {
            (*item.call)();
            if (era != now) return;
        }
    }

    // The later ones go back first, so that each value ends as it was before the first of them.
    void showItems(Ticks to) {
        std::vector<Item> runs;
        for (const Item& item : items)
            if (item.run && !item.run->isKilled && item.run->ownersLive()) runs.push_back(item);
        std::ranges::stable_sort(runs, {}, &Item::at);
        for (auto item = runs.rbegin(); item != runs.rend(); ++item)
            if (item->at >= to) item->run->place(0);
        // In order of time: a run that begins here reads the value that the earlier ones have
        // left.
        for (const Item& item : runs)
            if (item.at < to) item.run->place(to - item.at);
    }

    std::vector<Item> items;
    Ticks used = 0;    // up to the end of the last item
    Ticks latest = 0;  // the start of the one that was added last
    Ticks loopsDone = 0;
    Ticks cursor = 0;       // of this loop: the first tick that is not wholly played
    std::size_t index = 0;  // the first item that has not had its turn in it
};

Sequence::Sequence(const Owner& owner, TweenOptions options)
    : Tween(std::make_shared<SequenceRun>(owner, std::move(options))->start()) {}

SequenceRun* Sequence::steps() const {
    return run && !run->isKilled && !run->isFinished ? static_cast<SequenceRun*>(run.get()) : nullptr;
}

// A tween has one place: one that is nested already, is over or is this sequence itself is left
// out silently. `nest` comes first and takes back a value already written.
static void put(SequenceRun* steps, Ticks at, const std::shared_ptr<TweenRun>& run) {
    if (!steps || !run || run.get() == steps || run->isNested || run->isOver()) return;
    run->nest();
    steps->add(at, run, {});
}

Sequence& Sequence::append(const Tween& tween) {
    if (SequenceRun* const s = steps()) put(s, s->end(), tween.run);
    return *this;
}
Sequence& Sequence::insert(float at, const Tween& tween) {
    put(steps(), toTicks(at), tween.run);
    return *this;
}
// After tweens of 1 s and 2 s were appended, a joined one starts at 1 s. A callback moves that
// point, an interval doesn't.
Sequence& Sequence::join(const Tween& tween) {
    if (SequenceRun* const s = steps()) put(s, s->startOfLatest(), tween.run);
    return *this;
}
Sequence& Sequence::appendCallback(std::function<void()> call) {
    if (SequenceRun* const s = steps()) s->add(s->end(), nullptr, std::move(call));
    return *this;
}
Sequence& Sequence::insertCallback(float at, std::function<void()> call) {
    if (SequenceRun* const s = steps()) s->add(toTicks(at), nullptr, std::move(call));
    return *this;
}
Sequence& Sequence::appendInterval(float seconds) {
    if (SequenceRun* const s = steps()) s->extend(sum(s->end(), toTicks(seconds)));
    return *this;
}
Sequence& Sequence::prependInterval(float seconds) {
    if (SequenceRun* const s = steps()) s->prepend(toTicks(seconds));
    return *this;
}
// Measures the items, not the length: looped calls alone give 0, not the millisecond. Also 0 once
// it is over.
float Sequence::duration() const {
    const SequenceRun* const s = steps();
    return s ? toSeconds(s->end()) : 0;
}
Sequence& Sequence::seek(float time) {
    if (run && run->isUsable()) run->seek(toTicks(time));
    return *this;
}
