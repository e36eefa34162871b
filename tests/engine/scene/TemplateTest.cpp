// Templates as files: what they build, and what their mistakes say.
#include "engine/canvas/Button.h"
#include "engine/math/Color.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/TemplateText.h"
#include "engine/types/TypeDescription.h"
#include "tests/support/HeadlessTest.h"

using testing::HasSubstr;

namespace {

// Target of references and wirings. It notes its waking, which must never happen inside a
// template.
class Label : public Component {
public:
    static void describe(TypeDescription<Label>& type) {
        // Files may leave out the part before the dot and write just Label.
        type.name("Test.Label")
            .base<Component>()
            .field("text", &Label::text)
            .field("color", &Label::color)
            .operation("setNumber", &Label::setNumber)
            .operation("setText", &Label::setText);
    }
    void setNumber(int number) { text = std::to_string(number); }
    void setText(std::string given) { text = std::move(given); }
    void onWake() override { hasWoken = true; }
    std::string text;
    Color color;
    bool hasWoken = false;
};

// Has a field of each kind a template can fill: references, lists, an object and an event.
class Panel : public Component {
public:
    static void describe(TypeDescription<Panel>& type) {
        type.name("Test.Panel")
            .base<Component>()
            .field("title", &Panel::title)
            .field("rows", &Panel::rows)
            .field("names", &Panel::names)
            .field("body", &Panel::body)
            .field("onCount", &Panel::onCount)
            .operation("close", &Panel::close);
    }
    void close() { object().setActive(false); }
    // Reads through title, so it also shows that references are set when this is called.
    void onTemplateLoaded() override { loadedWith = title ? title->text : "nothing"; }
    Ref<Label> title;
    std::vector<Ref<Label>> rows;
    std::vector<std::string> names;
    Ref<Object> body;
    Event<int> onCount;
    std::string loadedWith;
};

class TemplateTest : public HeadlessTest {
protected:
    TemplateTest() : HeadlessTest({.contentFolder = "tests/data/content"}) { registerTypes<Label, Panel>(); }
};

// In a path "/" is the root of the template and ":" picks a component. Lines below "use" change
// the inserted widget, and arrows wire an event to an operation.
constexpr std::string_view invite = R"(
object Invite  active=false size=(600, 400)   # a comment
  RectTransform
  Panel
    title = Body/Title
    rows = [Body/Title, Body/Join:Label]
    names = [
      "a # b",   # inside a list
      c
    ]
    body = Body
    onCount -> Body/Title.setNumber
    onCount -> Body.setActive(false)
  object Body  tag=card
    object Title
      Label  text=@guilds.join  color=#204060
    use widgets/button as Join  text="Let me in"
      Button.onClick -> /:Panel.close
      Icon/Mark:Label  text=!
      Label.color = #ff0000
      Icon/Mark/:Label.color = #00ff00
)";

TEST_F(TemplateTest, ATreeWithReferencesWiringsAndAWidget) {
    // Has to be set before the template is read, as text=@guilds.join is looked up while loading.
    setTemplateTexts([](std::string_view key) { return std::optional("text of " + std::string(key)); });
    const auto loaded = Template::fromText(invite);
    Object* const made = instantiate(loaded);
    EXPECT_FALSE(made->isActive());
    made->setActive(true);

    Panel& panel = *made->getComponent<Panel>();
    Object& body = *made->findChild("Body");
    Object& join = *made->findChild("Body/Join");
    EXPECT_EQ(static_cast<RectTransform&>(made->transform()).sizeDelta(), (Vec2{600, 400}));
    EXPECT_TRUE(dynamic_cast<RectTransform*>(&body.transform())) << "below a rectangle there are rectangles";
    EXPECT_EQ(panel.title, body.findChild("Title")->getComponent<Label>());
    EXPECT_EQ(panel.title->text, "text of guilds.join");
    // References lead into the new copy and not back into the template.
    EXPECT_EQ(panel.rows.at(1), join.getComponent<Label>());
    // Inside quotes # is ordinary text; outside, even within a list, it starts a comment.
    EXPECT_EQ(panel.names, (std::vector<std::string>{"a # b", "c"}));
    EXPECT_EQ(join.getComponent<Label>()->text, "Let me in");
    EXPECT_EQ(join.getComponent<Label>()->color, parseColor("#ff0000"));
    EXPECT_EQ(join.findChild("Icon/Mark")->getComponent<Label>()->text, "!");

    // Runs both wirings in turn: setNumber receives the 7, while setActive gets the false written
    // in the file.
    panel.onCount.raise(7);
    EXPECT_EQ(panel.title->text, "7");
    EXPECT_FALSE(body.isActiveSelf());
    // The path "/:Panel.close" starts at the root of the invite, although it is written on a
    // button inside a widget.
    join.getComponent<Button>()->onClick.raise();
    EXPECT_FALSE(made->isActiveSelf());

    EXPECT_EQ(loaded->root().getComponent<Panel>()->title->text, "text of guilds.join") << "the template is as it was";
    EXPECT_EQ(loaded->root().getComponent<Panel>()->loadedWith, "text of guilds.join");
    // Loading calls onTemplateLoaded on the template's own objects but never wakes them.
    EXPECT_FALSE(loaded->root().getComponent<Panel>()->title->hasWoken);
}

TEST_F(TemplateTest, RectanglesHoldOnToTheirParent) {
    const Object& panel = make(R"(
object Panel  size=(600, 400)
  RectTransform
  object Header  anchor=topStrip  size=(-20, 50)  at=(0, -5)
  object Back    anchor=fill
  object Close   anchor=topRight  size=(40, 40)
)");
    // The panel spans -300 to 300 and -200 to 200. Header is 20 narrower, so x ends at 290; its
    // top is 200 - 5 = 195 and its bottom 195 - 50 = 145.
    const struct {
        const char* name;
        Vec2 low, high;
    } cases[] = {
        {"Header", {-290, 145}, {290, 195}},
        {"Back", {-300, -200}, {300, 200}},
        {"Close", {260, 160}, {300, 200}},
    };
    for (const auto& expected : cases) {
        // Corner 0 is the lower left one and corner 2 the upper right one.
        const auto corners = static_cast<RectTransform&>(panel.findChild(expected.name)->transform()).worldCorners();
        EXPECT_EQ(xy(corners[0]), expected.low) << expected.name;
        EXPECT_EQ(xy(corners[2]), expected.high) << expected.name;
    }
}

TEST_F(TemplateTest, ALiveObjectIsCopiedWithWhatTemplatesGaveIt) {
    Object& row =
        make("object Row\n  Panel onCount -> Count.setNumber\n    title=Count\n  object Count\n    Label text=old");
    row.transform().setLocalPosition({1, 2, 3});
    row.getComponent<Panel>()->title->text = "new";
    // Only wirings from a template are copied. If this listener came along, raising the event on
    // the copy would fail the test.
    row.getComponent<Panel>()->onCount.add(headless.application, [](int) { ADD_FAILURE() << "code stays behind"; });
    Object* const shelf = createObject("Shelf");
    shelf->transform().setPosition({10, 0, 0});
    // Keeps the copies asleep until the shelf is switched on below.
    shelf->setActive(false);

    // Given a component, instantiate copies its whole object and returns the matching component of
    // the copy.
    Panel& copy = *instantiate(*row.getComponent<Panel>(), shelf);
    // The local position is kept, so x becomes 10 + 1 = 11. With true, as in the next line, the
    // world position is kept instead.
    EXPECT_EQ(copy.object().transform().position(), (Vec3{11, 2, 3}));
    EXPECT_EQ(instantiate(row, shelf, true)->transform().position(), (Vec3{1, 2, 3}));
    // The copy takes the present value and not the "old" of the text it was built from.
    EXPECT_EQ(copy.title->text, "new");
    EXPECT_FALSE(copy.title->hasWoken);
    shelf->setActive(true);
    EXPECT_TRUE(copy.title->hasWoken);
    copy.onCount.raise(5);
    // The copied wiring leads to the copy's own Count, so the label of row stays untouched.
    EXPECT_EQ(copy.title->text, "5");
    EXPECT_EQ(row.getComponent<Panel>()->title->text, "new");
    EXPECT_THROW(instantiate(std::shared_ptr<Template>()), Exception);
}

TEST_F(TemplateTest, MistakesNameTheLineAndTheChoices) {
    // The prefix "t:5:" is the name given to fromText and the line of the mistake itself: a bad
    // list item is reported on its own line, not where the list begins.
    const struct {
        std::string_view text, problem;
    } cases[] = {
        {"object A\n  Lable", "t:2: there is no component Lable; did you mean Label"},
        {"object A\n  Label  txt=a", "t:2: Test.Label has no field \"txt\"; it has: enabled text color"},
        {"object A\n  Label\n    text = a b", "t:3: b stands alone"},
        {"object A\n  Label text=a\n    color = blue!", "t:3: color: expected a colour"},
        {"object A\n  Panel\n    names = [\n      a,\n      (b)\n    ]", "t:5: names: "},
        {"object A\n  Panel title=B/Title\n  object B",
         "t:2: title: there is no object Title in B, which has: nothing"},
        {"object A\n  Panel title=B\n  object B", "t:2: title: B has no Test.Label; it has: Transform"},
        {"object A\n  Panel onCount -> B.hide\n  object B",
         "t:2: onCount: B has no operation hide; it has: setActive setEnabled"},
        {"object A\n  Panel onCount=3", "onCount: an event is wired with ->"},
        {"object A\n  use widgets/buton", "t:2: there is no template widgets/buton; did you mean Widgets/Button?"},
        {"object A\n  use widgets/button\n    Icn/Mark:Label text=a",
         "there is no object Icn in button, which has: Icon"},
        {"object A\n  use widgets/button\n    object Icn active=false", "there is no object Icn in button"},
        {"object A\n    Label\n  Label", "t:3: this line stands between two depths"},
        {"object A\n\tLabel", "t:2: indent with blanks"},
        {"object A\n  Label text=(", "t:2: a bracket is never closed"},
        {"object A\n  Label text=\"b\n", "t:2: the text ends inside quotes"},
        {"object A\nobject B", "t:2: a template has one object"},
        {"object A layer=Moon", "there is no layer \"Moon\"; there are: Default"},
        {"object A\n  Label\n  Looks looks={on: [\"color=blu\"]}", "t:1: look on, color: expected a colour"},
        {"use loop", "loop.txt uses itself"},
    };
    for (const auto& wrong : cases) {
        try {
            Template::fromText(wrong.text, "t");
            // Reached only when fromText did not throw. An exception of another type is not caught
            // here and fails the test as well.
            ADD_FAILURE() << wrong.text << " was loaded";
        } catch (const TemplateError& error) {
            EXPECT_THAT(error.message(), HasSubstr(std::string(wrong.problem))) << wrong.text;
        }
    }
}

}  // namespace
