/*
 * Checks what can be done with objects through their type descriptions: filling fields from
 * template text, wiring events to operations, copying trees, finding and creating types by name,
 * and comparing fields. The small widget classes supply inheritance, an interface, a property and
 * overloads. The fixture itself answers the questions that arise on the way: it is passed as *this
 * to turn paths and text keys into values, and to turn originals into their copies. Objects are
 * mostly held as Widget or Owner, so the real type has to be found at run time.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <map>

#include "engine/base/Event.h"
#include "engine/base/Exception.h"
#include "engine/base/Ref.h"
#include "engine/math/Color.h"
#include "engine/math/Curve.h"
#include "engine/math/Vec.h"
#include "engine/types/TemplateValues.h"
#include "engine/types/TypeDescription.h"

using testing::HasSubstr;

namespace {

// Stands for a task or a promise: whoever gets one must say that nobody waits for it.
struct Result {
    // Refers to a flag inside the Caption that returned it, so the Result must not outlive that
    // Caption.
    bool& forgotten;
    void forget() { forgotten = true; }
};

enum class Align { left, center };
// The second name contains a space and starts with an underscore, so it is a name that no C++
// enumerator could have.
void describe(EnumDescription<Align>& type) { type.value("Left", Align::left).value("_2nd row", Align::center); }

// Not an Owner and not the first base of ChestView, so a pointer to it differs from the pointer to
// the whole object and has to be adjusted by a real cast.
struct Closable {
    virtual ~Closable() = default;
    virtual void close() = 0;
};

class Widget : public Owner {
public:
    // isActive isn't described, so through the description it can be changed only by the operation
    // setActive.
    static void describe(TypeDescription<Widget>& type) {
        type.name("Club.UI.Widget").field("size", &Widget::size).operation("setActive", &Widget::setActive);
    }
    void setActive(bool active) { isActive = active; }
    Vec2 size{10, 20};
    bool isActive = true;
};

class Caption : public Widget {
public:
    // As text is a property, writing it goes through setText. The two show functions share one
    // name, and taking picks the overload that each line registers; the wiring later chooses
    // between them by the argument.
    static void describe(TypeDescription<Caption>& type) {
        type.name("Club.UI.Caption")
            .base<Widget>()
            .property("text", &Caption::text, &Caption::setText)
            .field("align", &Caption::align)
            .operation("show", taking<int>(&Caption::show))
            .operation("show", taking<std::string>(&Caption::show))
            .operation("fade", &Caption::fade);
    }
    const std::string& text() const { return shown; }
    void setText(std::string text) {
        shown = std::move(text);
        ++layouts;
    }
    void show(int count) { setText(std::to_string(count) + " chests"); }
    void show(const std::string& text) { setText(text); }
    Result fade() { return {hasForgotten}; }
    Align align = Align::left;
    // Counts the calls of setText, which lets a test see that a property was written through its
    // setter, and how often.
    int layouts = 0;
    // Set when somebody calls forget on the Result of fade, so it shows whether the caller dealt
    // with the result it didn't use.
    bool hasForgotten = false;

private:
    std::string shown;
};

class ChestView : public Widget, public Closable {
public:
    static void describe(TypeDescription<ChestView>& type) {
        type.name("Club.UI.ChestView")
            .base<Widget>()
            .implements<Closable>()
            .field("title", &ChestView::title)
            .field("closer", &ChestView::closer)
            .field("labels", &ChestView::labels)
            .field("tint", &ChestView::tint)
            .field("fade", &ChestView::fade)
            .field("onCount", &ChestView::onCount)
            .operation("close", &ChestView::close);
    }
    // Goes through the inherited setActive, so a closed view is simply an inactive one.
    void close() override { setActive(false); }
    Ref<Caption> title;
    Ref<Closable> closer;
    std::vector<Ref<Caption>> labels;
    Color tint;
    Curve fade;
    Event<int> onCount;
};

class TypeDescriptionTest : public testing::Test, public TemplateValues, public Copier {
protected:
    TypeDescriptionTest() {
        registerTypes<Widget, Caption, ChestView>();
        registerTypes<Widget>();  // again: nothing happens
    }

    // Fails in two ways that lead to different messages: an unknown path throws here, while an
    // object of the wrong type gives null and leaves the complaint to the reader, which knows the
    // type it wanted.
    Owner* reference(std::string_view path, const ReferenceType& wanted) const override {
        const auto found = objects.find(std::string(path));
        if (found == objects.end()) throw Exception("there is no object " + std::string(path));
        return wanted.accepts(*found->second) ? found->second : nullptr;
    }
    // Only there because the interface demands it; the described fields of these classes hold no
    // assets.
    std::shared_ptr<void> asset(std::string_view, const TypeInfo&) const override { return nullptr; }
    std::string text(std::string_view key) const override { return "text of " + std::string(key); }
    // An object without an entry stands for itself, so a reference that leads out of the copied
    // tree stays as it was.
    Owner* counterpart(Owner* original) const override {
        const auto found = copies.find(original);
        return found == copies.end() ? original : found->second;
    }

    // Fills one field from text as a template would. The reader returns how many characters it
    // used, and that has to be the whole text.
    void set(Widget& widget, std::string_view field, std::string_view text) {
        // Looks in the real type of the object, so "title" is found although the parameter is only
        // a Widget.
        const Field* found = typeOf(widget).findField(field);
        ASSERT_TRUE(found) << field;
        // The cast to void* gives the start of the complete object, which is what a field expects,
        // whichever base the reference has.
        found->change(dynamic_cast<void*>(&widget), [&](void* value) {
            EXPECT_EQ(readTemplateValue(*found->type, value, text, *this), text.size());
        });
    }

    std::shared_ptr<Caption> label = makeOwner<Caption>(), other = makeOwner<Caption>();
    std::shared_ptr<ChestView> view = makeOwner<ChestView>();
    // Uses label and view, so it has to be declared after them: members are initialised in the
    // order of their declaration.
    std::map<std::string, Owner*> objects{{"Panel/Title", label.get()}, {"/", view.get()}};
    std::map<Owner*, Owner*> copies;
};

// Lists and references read names from objects, "none" gives an empty reference, a leading @ looks
// up a text, and quotes around a name are taken off.
TEST_F(TypeDescriptionTest, TemplatesFillFieldsOfEveryKind) {
    set(*view, "size", "(600, 400.5)");
    set(*view, "title", "Panel/Title");
    set(*view, "labels", "[Panel/Title, none]");
    set(*view, "closer", "/");  // an interface
    set(*view, "tint", "#204060");
    set(*view, "fade", "[(0, 1), (2, 0)]");
    set(*label, "text", "@shop.title");
    set(*label, "align", "\"_2nd row\"");
    EXPECT_EQ(view->size, (Vec2{600, 400.5f}));
    EXPECT_EQ(view->title, label.get());
    ASSERT_EQ(view->labels.size(), 2u);
    EXPECT_EQ(view->labels[0], label.get());
    EXPECT_FALSE(view->labels[1]);
    // The comparison needs the address of the Closable part; storing the plain address of the view
    // would fail here.
    EXPECT_EQ(view->closer, static_cast<Closable*>(view.get()));
    EXPECT_EQ(view->tint, parseColor("#204060"));
    // The keys are (0, 1) and (2, 0), so halfway between them the curve has fallen to 0.5.
    EXPECT_EQ(view->fade.evaluate(1), 0.5f);
    EXPECT_EQ(label->text(), "text of shop.title");
    EXPECT_EQ(label->layouts, 1);  // through its setter
    EXPECT_EQ(label->align, Align::center);
}

TEST_F(TypeDescriptionTest, AWrongTemplateValueSaysWhatWasExpected) {
    // "/" is a known object of the wrong type and "Panel/Titel" isn't known at all, so the two
    // take the two different ways out of reference. "#20406" has one digit too few.
    const struct {
        Widget& widget;
        std::string_view field, text, problem;
    } cases[] = {
        {*view, "size", "(600)", "expected (x, y), found fewer numbers"},
        {*view, "size", "big", "expected (x, y), found big"},
        {*view, "title", "/", "/ has no Club.UI.Caption"},
        {*view, "title", "Panel/Titel", "there is no object Panel/Titel"},
        {*view, "tint", "#20406", "found #20406"},
        {*label, "align", "Right", "there is no value \"Right\"; there are: Left _2nd row"},
        {*label, "text", "\"open", "ends inside quotes"},
    };
    for (const auto& wrong : cases) {
        const Field& field = *typeOf(wrong.widget).findField(wrong.field);
        try {
            // The reader throws from inside change, which has to let the exception through to the
            // caller.
            field.change(dynamic_cast<void*>(&wrong.widget),
                         [&](void* value) { readTemplateValue(*field.type, value, wrong.text, *this); });
            ADD_FAILURE() << wrong.text << " was read";
        } catch (const Exception& problem) {
            EXPECT_THAT(problem.message(), HasSubstr(std::string(wrong.problem)));
        }
    }
}

// The text "a, b)" contains a comma and a bracket, so the wiring has to respect quotes when it
// splits the arguments. The flag on other also proves that the unused Result of fade was forgotten
// by whoever called it.
TEST_F(TypeDescriptionTest, AnEventCallsWhatWasWiredInOrder) {
    const ValueType* const count = &valueType<int>();
    view->onCount.wired.add(*label, "show", count, *this);             // the event's own argument
    view->onCount.wired.add(*other, "show(\"a, b)\")", count, *this);  // the overload that takes a constant text
    view->onCount.wired.add(*other, "fade", count, *this);             // an argument that isn't taken is dropped
    view->onCount.wired.add(*view, "setActive(false)", count, *this);
    view->onCount.raise(3);
    EXPECT_EQ(label->text(), "3 chests");
    EXPECT_EQ(other->text(), "a, b)");
    EXPECT_TRUE(other->hasForgotten);
    EXPECT_FALSE(view->isActive);

    // Destroys the caption while two calls are still wired to it. Raising the event must skip them
    // and still reach label.
    other.reset();
    EXPECT_NO_THROW(view->onCount.raise(4));
    EXPECT_EQ(label->text(), "4 chests");
}

TEST_F(TypeDescriptionTest, AWrongWiringNamesTheChoices) {
    // In turn: an unknown name, an argument too many, a value that is no bool, twice a missing
    // argument, and an open bracket. The null type says that the event passes nothing, so a plain
    // setActive has nothing to use.
    for (const char* wrong : {"shw", "close(1)", "setActive(1.5)", "setActive", "setActive()", "setActive(true"}) {
        EXPECT_THROW(view->onCount.wired.add(*view, wrong, nullptr, *this), Exception) << wrong;
    }
    // A refused call must not leave a half-made entry behind.
    EXPECT_TRUE(view->onCount.wired.empty());
    try {
        view->onCount.wired.add(*view, "shut", nullptr, *this);
    } catch (const Exception& problem) {
        // The inherited operation comes before the view's own.
        EXPECT_THAT(problem.message(), HasSubstr("it has: setActive(true or false) close"));
    }
}

TEST_F(TypeDescriptionTest, ACopyPointsIntoTheCopiedTree) {
    const auto viewCopy = makeOwner<ChestView>();
    const auto labelCopy = makeOwner<Caption>();
    // Has to be filled before the copying starts, because each reference that is copied is looked
    // up here through counterpart. other is left out on purpose.
    copies = {{view.get(), viewCopy.get()}, {label.get(), labelCopy.get()}};
    view->size = {1, 2};
    view->title = label.get();
    view->closer = view.get();
    view->labels = {label.get(), other.get()};
    view->onCount.wired.add(*label, "show", &valueType<int>(), *this);
    label->setText("Chests");

    typeOf(*view).copy(viewCopy.get(), view.get(), *this);
    typeOf(*label).copy(labelCopy.get(), label.get(), *this);
    EXPECT_EQ(viewCopy->size, (Vec2{1, 2}));
    EXPECT_EQ(viewCopy->title, labelCopy.get());
    EXPECT_EQ(viewCopy->closer, static_cast<Closable*>(viewCopy.get()));
    EXPECT_EQ(viewCopy->labels[1], other.get());  // not part of the tree
    EXPECT_EQ(labelCopy->text(), "Chests");
    // The wired call was copied too and now leads to labelCopy; the original label keeps its text.
    viewCopy->onCount.raise(5);
    EXPECT_EQ(labelCopy->text(), "5 chests");
    EXPECT_EQ(label->text(), "Chests");
}

TEST_F(TypeDescriptionTest, TypesAreFoundTestedAndCreatedByName) {
    // Both the short and the full name lead to the same TypeInfo. There is one for each type, so
    // addresses can be compared.
    const TypeInfo* const type = findType("ChestView");
    ASSERT_EQ(type, &typeOf<ChestView>());
    EXPECT_EQ(findType("Club.UI.ChestView"), type);
    EXPECT_EQ(findType("ChestVeiw"), nullptr);
    EXPECT_TRUE(type->isA(typeOf<Widget>()) && type->isA(typeOf<Closable>()));
    EXPECT_FALSE(type->isA(typeOf<Caption>()));
    const std::shared_ptr<void> created = type->create();
    // create gives a pointer to the complete object without its type, so it must be cast to
    // exactly ChestView before it may be treated as a Widget.
    const Widget& widget = *static_cast<ChestView*>(created.get());
    EXPECT_EQ(&typeOf(widget), type);
}

TEST_F(TypeDescriptionTest, AFieldIsWrittenThroughAHandle) {
    // Caption inherits size, and its description finds the field through base<Widget>.
    const Field* const size = typeOf<Caption>().findField("size");
    const Field* const text = typeOf<Caption>().findField("text");
    ASSERT_EQ(size->type, &valueType<Vec2>());
    size->set(label.get(), Vec2{3, 4});
    text->set(label.get(), std::string("moved"));
    EXPECT_EQ(size->get<Vec2>(label.get()), (Vec2{3, 4}));
    EXPECT_EQ(text->get<std::string>(label.get()), "moved");
    // Writing the handle used the setter once, and reading caused no further layout.
    EXPECT_EQ(label->layouts, 1);
}

TEST_F(TypeDescriptionTest, FieldsAreComparedOneByOne) {
    other->setText("x");
    EXPECT_FALSE(sameFields(*label, *other));
    // The last argument names a field to leave out. The captions also differ in layouts, 0 and 1,
    // but that isn't described and so doesn't count.
    EXPECT_TRUE(sameFields(*label, *other, "text"));
    other->align = Align::center;
    EXPECT_FALSE(sameFields(*label, *other, "text"));
}

}  // namespace
