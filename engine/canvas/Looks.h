// The named looks of a widget. Each is a list of changes, written as below a `use` line of a template; what no chosen
// look changes any more goes back to what it was.
//
//     Looks
//       looks = {ready: ["borderColor=gold", "Mark active=true"], small: ["size=(96, 96)", "Label fontSize=36"]}
//
// Several hold at once (`look="small ready"`); where they differ, the one that stands later in `looks` counts. A
// control on the same object adds "hover", "pressed", "disabled" and "on" by itself.
#pragma once
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

class Looks : public Component {
public:
    static void describe(TypeDescription<Looks>& type);

    float seconds = 0;  // in which colours, numbers and places blend, once it has been seen

    // Names with blanks between them. Setting an unknown one throws.
    const std::string& look() const { return chosen; }
    void setLook(std::string names);
    // One look, leaving the others as they are.
    void show(const std::string& name, bool isShown);
    void add(const std::string& name) { show(name, true); }
    void remove(const std::string& name) { show(name, false); }
    bool shows(std::string_view name) const;
    bool knows(const std::string& name) const { return looks.find(name) != nullptr; }
    std::vector<std::string> names() const;  // of all that it knows

    // For controls: kept apart from the chosen looks, and without effect where there is no such look.
    void showState(const std::string& name, bool isShown, bool instant);

protected:
    void onFirstFrame() override { isSeen = true; }
    void onTemplateLoaded() override;

private:
    using Table = OrderedMap<std::string, std::vector<std::string>>;
    struct Value;  // of a field, as it is
    using ValuePointer = std::shared_ptr<const Value>;
    struct Change {
        static void describe(TypeDescription<Change>& type);
        bool isOf(const Change& other) const { return target == other.target && field == other.field; }
        std::string target, field, text;
        ValuePointer original = {};
    };
    struct Write {
        Change change;
        ValuePointer value;
        Tween blend = {};
    };

    const Table& table() const { return looks; }
    void setTable(Table all);
    Table noLooks() const { return {}; }
    void addLooks(Table more);
    static void collect(const std::vector<std::string>& lines, std::vector<Change>& changes);
    void refresh(bool instant);
    ValuePointer settledValue(const Change& change) const;
    ValuePointer read(const Change& change) const;
    void write(Write next, bool instant);

    Table looks;
    bool areTried = false;  // also those of a widget that another template uses
    std::string chosen, states;
    std::vector<Change> applied;
    std::vector<Write> blends;
    bool isSeen = false;
};
