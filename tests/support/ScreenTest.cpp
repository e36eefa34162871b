/*
 * Lets a test use the game as a player would: it reads the texts in sight, touches what they label
 * and takes pictures. A press goes from the name through `elementsCalled` and `elementCalled` to
 * one element, asks `obstacleTo` whether a touch would reach it, and ends in `tap`. Input takes
 * effect as frames run, so each gesture runs some between its steps. A window exists only when
 * pictures or opening times are wanted; the rest works without one.
 */
#include "tests/support/ScreenTest.h"

#include "engine/async/Frame.h"
#include "engine/base/Exception.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/Selectable.h"
#include "engine/canvas/Text.h"
#include "engine/data/Files.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Passes.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/graphics/Window.h"
#include "engine/input/Input.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "tests/support/OpeningTimes.h"
#include "tests/support/OtherLanguage.h"
#include "tests/support/TextFit.h"

namespace {

constexpr int finger = 1;

// Throws std::bad_cast for an object without a RectTransform.
const RectTransform& placeOf(const Object& element) { return dynamic_cast<const RectTransform&>(element.transform()); }

// Judges by the middle alone: an element that is half outside still counts while its middle is on
// the screen. A scale of zero on either axis hides it.
bool isOnScreen(const RectTransform& place) {
    const Vec3 scale = place.worldScale();
    const Vec2 middle = screenPosition(place), size = Screen::size();
    return scale.x * scale.y != 0 && middle.x >= 0 && middle.y >= 0 && middle.x <= size.x && middle.y <= size.y;
}

std::vector<const Text*> textsInSight() {
    updateCanvasLayout();  // what was made in this frame has its place
    std::vector<const Text*> texts;
    for (Canvas* const canvas : rootCanvases())
        for (const Canvas::Element& element : canvas->elements()) {
            const auto* const text = dynamic_cast<const Text*>(element.graphic);
            // The canvas's alpha and the text's own are multiplied, so fading out either one hides
            // the text. Whether something lies over it isn't asked here.
            if (!text || text->text().empty() || canvas->alphaOf(element) * text->alpha() <= 0) continue;
            const RectTransform& place = placeOf(text->object());
            const Vec2 middle = place.rect().center();
            if (isOnScreen(place) && canvas->isUnclipped(element, place.toWorldPoint({middle.x, middle.y, 0})))
                texts.push_back(text);
        }
    return texts;
}

bool isWithin(const Object& inner, const Object& outer) {
    for (const Object* object = &inner; object; object = object->parent())
        if (object == &outer) return true;
    return false;
}

// What a tap on the element is meant for: the control that it is part of, or else itself.
const Object& controlOf(const Object& element) {
    for (const Object* object = &element; object; object = object->parent())
        if (object->getComponent<Selectable>()) return *object;
    return element;
}

// Why a tap on it wouldn't arrive; nothing where it would.
std::optional<std::string> obstacleTo(const Object& element) {
    // The ray is cast at the element's position, which has to be up to date.
    updateCanvasLayout();
    if (!isOnScreen(placeOf(element))) return "it isn't on the screen";
    const std::vector<PointerHit> hits = eventSystem().raycastAll(screenPosition(placeOf(element)));
    if (hits.empty()) return "nothing takes touches there";
    const Object& top = *hits.front().object;
    // The topmost hit may be another part of the same control, such as an icon beside the label,
    // or something that contains the element, such as the panel behind a text that takes no
    // touches itself.
    if (isWithin(top, controlOf(element)) || isWithin(element, top)) return {};
    return "it lies under " + (top.parent() ? top.parent()->name + '/' : "") + top.name;
}

void collectNamed(const Object& tree, std::string_view name, std::vector<const Object*>& found) {
    // An inactive object hides its whole subtree. One without a RectTransform isn't collected, but
    // its children are still searched.
    if (!tree.isActive()) return;
    if (tree.name == name && dynamic_cast<const RectTransform*>(&tree.transform())) found.push_back(&tree);
    for (int i = 0; i < tree.childCount(); ++i) collectNamed(*tree.child(i), name, found);
}

}  // namespace

ScreenTest::ScreenTest(const HeadlessSettings& settings) : HeadlessTest(settings) {
    WindowSettings shape{.title = "Pictures", .width = 540, .height = 960, .visible = false};
    const char* const size = std::getenv("PICTURE_SIZE");
    // Both numbers have to be read, as from "1080x1920", for the resolution to be set.
    if (size && std::sscanf(size, "%dx%d", &shape.width, &shape.height) == 2)
        Screen::setResolution(shape.width, shape.height, false);
    if (!wantsPictures() && !OpeningTimes::isWanted()) return;
    // One window for the whole test: what is drawn into textures as it loads would be lost with another.
    window = std::make_shared<Window>(shape);
    window->update();
    // Frames then run without drawing; `picture` draws by itself when it needs to.
    gameFrame().skip(Phase::draw, true);
    if (OpeningTimes::isWanted()) openingTimes = std::make_unique<OpeningTimes>(*window);
}

ScreenTest::~ScreenTest() = default;

Object& ScreenTest::open(std::string_view templatePath) {
    const auto source = resources().load<Template>(templatePath);
    if (!source) throw Exception("there is no template " + std::string(templatePath));
    // Each call makes a canvas of its own as the parent, so templates opened one after another
    // don't share one.
    Object& opened = *instantiate(source, &make("object Canvas\n  RectTransform\n  Canvas"));
    frames();
    return opened;
}

// ---- reading ----

std::vector<std::string> ScreenTest::visibleTexts() const {
    std::vector<std::string> all;
    for (const Text* const text : textsInSight()) all.push_back(text->shownText());
    return all;
}

std::string ScreenTest::describeScreen() const {
    std::string all = "the screen shows:";
    for (const std::string& text : visibleTexts()) all += " \"" + text + '"';
    return all;
}

testing::AssertionResult ScreenTest::sees(std::string_view text) const {
    // A part of a text is enough here, while `elementsCalled` wants the label in full.
    for (const std::string& shown : visibleTexts())
        if (shown.find(text) != std::string::npos) return testing::AssertionSuccess() << '"' << shown << "\" is seen";
    return testing::AssertionFailure() << describeScreen();
}

testing::AssertionResult ScreenTest::waitToSee(std::string_view text, int mostFrames) {
    headless.runUntil([&] { return static_cast<bool>(sees(text)); }, mostFrames);
    // Asks again after the wait, so that a failure lists what the screen shows at the end.
    return sees(text);
}

testing::AssertionResult ScreenTest::waitUntilGone(std::string_view text, int mostFrames) {
    headless.runUntil([&] { return !static_cast<bool>(sees(text)); }, mostFrames);
    // Negating an AssertionResult keeps its message, so a failure names the text that is still
    // seen.
    return !sees(text);
}

std::string ScreenTest::textOf(std::string_view nameOrPath) const {
    const Object& object = find(nameOrPath);
    if (const Text* const text = object.getComponentInChildren<Text>()) return text->shownText();
    failWithoutComponent(object);
}

// ---- touching ----

std::vector<const Object*> ScreenTest::elementsCalled(std::string_view labelOrName) const {
    // Candidates come in order of preference: visible labels of controls, then objects of that
    // name, then other visible labels. A path is tried when none of these exists.
    std::vector<const Object*> labels, named;
    for (const Text* const text : textsInSight())
        if (text->shownText() == labelOrName) labels.push_back(&text->object());
    // A title may have the words of a button.
    const auto isOfControl = [](const Object* label) { return controlOf(*label).getComponent<Selectable>(); };
    if (std::ranges::any_of(labels, isOfControl)) {
        std::erase_if(labels, std::not_fn(isOfControl));
        return labels;
    }
    for (const Canvas* const canvas : rootCanvases()) collectNamed(canvas->object(), labelOrName, named);
    if (const Object* const atPath = named.empty() && labels.empty() ? findObject(labelOrName) : nullptr)
        return {atPath};
    return named.empty() ? labels : named;
}

const Object& ScreenTest::elementCalled(std::string_view labelOrName) const {
    const std::string name = '"' + std::string(labelOrName) + '"';
    const std::vector<const Object*> all = elementsCalled(labelOrName);
    if (all.empty()) throw Exception("nothing is called " + name + "; " + describeScreen());
    const Object* reachable = nullptr;
    for (const Object* const element : all) {
        if (obstacleTo(*element)) continue;
        // Two reachable texts of one control are no conflict, but two controls are. Matches that
        // can't be reached don't count.
        if (reachable && &controlOf(*reachable) != &controlOf(*element))
            throw Exception("several things are called " + name);
        reachable = element;
    }
    // With nothing reachable the first match is returned, so that the caller can say what is in
    // its way.
    return reachable ? *reachable : *all.front();
}

void ScreenTest::press(std::string_view labelOrName) {
    const Object& element = elementCalled(labelOrName);
    if (const auto obstacle = obstacleTo(element))
        throw Exception('"' + std::string(labelOrName) + "\" can't be pressed: " + *obstacle);
    press(element);
}

void ScreenTest::press(const Object& element) {
    constexpr int mostTaps = 10;
    const Ref<const Object> wanted = &element;
    // A control may not feel the first tap, so it is repeated up to ten times, 0.1 seconds apart.
    // The obstacle is looked for again before each one, as the screen may have changed meanwhile.
    for (int taps = 0; taps < mostTaps; ++taps) {
        if (const auto obstacle = obstacleTo(*wanted))
            throw Exception(wanted->name + " can't be pressed: " + *obstacle);
        if (tap(*wanted)) return;
        headless.run(0.1f);
    }
}

void ScreenTest::waitAndPress(std::string_view labelOrName, int mostFrames) {
    const auto isReachable = [](const Object* element) {
        const auto* const control = controlOf(*element).getComponent<Selectable>();
        // A disabled control can be free of obstacles, so the wait also asks whether it is
        // interactable. Plain elements need only be reachable.
        return !obstacleTo(*element) && (!control || control->isInteractable());
    };
    headless.runUntil([&] { return std::ranges::any_of(elementsCalled(labelOrName), isReachable); }, mostFrames);
    // Runs after a vain wait too, and then throws with the reason if the element is missing or
    // covered.
    press(labelOrName);
}

bool ScreenTest::tryPress(std::string_view labelOrName) { return tryPress(elementCalled(labelOrName)); }

bool ScreenTest::tryPress(const Object& element) {
    // Asked before the tap, which may change the screen. The touch is sent even if something is in
    // the way.
    const bool arrives = !obstacleTo(element);
    tap(element);
    return arrives;
}

// False when the control never felt it.
bool ScreenTest::tap(const Object& element) {
    // Determined first, since the frames below may change the tree that the element is in.
    const bool isControl = controlOf(element).getComponent<Selectable>();
    gameInput().touch(finger, screenPosition(placeOf(element)));
    frames();
    // Read while the finger is still down, as the release may move the selection on. Anything that
    // isn't a control counts as felt.
    const bool isFelt = !isControl || eventSystem().selected;
    gameInput().releaseTouch(finger);
    frames();
    return isFelt;
}

std::vector<const Object*> ScreenTest::reachableControls() const {
    std::vector<const Object*> controls;
    for (const Canvas* const canvas : rootCanvases())
        for (const Selectable* const control : canvas->object().getComponentsInChildren<Selectable>())
            if (control->enabled() && control->isInteractable() && !obstacleTo(control->object()))
                controls.push_back(&control->object());
    return controls;
}

void ScreenTest::swipe(const std::vector<Vec2>& points) {
    for (std::size_t i = 0; i < points.size(); ++i) {
        // The first point sets the finger down and the others drag it. Frames after each let the
        // game see every step of the way.
        i == 0 ? gameInput().touch(finger, points[i]) : gameInput().moveTouch(finger, points[i]);
        frames();
    }
    gameInput().releaseTouch(finger);
    frames();
}

void ScreenTest::scrollTo(std::string_view text, std::string_view overObject) {
    constexpr int mostNotches = 150, framesToSettle = 20;
    // The wheel acts where the mouse is, so it is put over the given object, or in the middle of
    // the screen without one.
    gameInput().moveMouse(overObject.empty() ? Screen::size() / 2 : screenPosition(placeOf(find(overObject))));
    // The second direction starts where the first ended, so it comes back over the same stretch
    // before it reaches what lay before the start.
    for (const float direction : {-1.f, 1.f})
        for (int notch = 0; notch < mostNotches; ++notch) {
            if (sees(text)) return;
            gameInput().scroll(direction);
            frames(framesToSettle);
        }
    throw Exception("scrolling doesn't bring \"" + std::string(text) + "\"; " + describeScreen());
}

void ScreenTest::type(std::string text) {
    gameInput().type(std::move(text));
    frames();
}

void ScreenTest::pressBack() {
    gameInput().press(Key::Escape);
    // Without frames in between, the key would be down and up again before the game had looked.
    frames();
    gameInput().release(Key::Escape);
    frames();
}

// ---- pictures ----

bool ScreenTest::wantsPictures() { return std::getenv("PICTURES"); }

void ScreenTest::picture(std::string_view name) {
    // Runs before the languages are changed, and also when no pictures are wanted.
    if (TextFit::isWanted()) TextFit::inspect(name);
    if (!wantsPictures()) return;
    const std::set<std::string> languages = OtherLanguage::wanted();
    for (const std::string& language : languages) {
        // Lives for one round: its destructor brings the English words back before the next
        // language is matched against them.
        const OtherLanguage words(language);
        window->update();
        // Other words take other room, so the layout is renewed before drawing.
        updateCanvasLayout();
        drawCameras();
        writeFile(std::string(std::getenv("PICTURES")) + '/' + std::string(name) +
                      (languages.size() > 1 ? '-' + language : "") + ".png",
                  captureScreen()->encodePng());
    }
}

void ScreenTest::pictureAfter(float seconds, std::string_view name) {
    headless.run(seconds);
    picture(name);
}
