// Draws what a player would see and writes it as a PNG; see `help` below.
#include <cmath>
#include <cstdio>
#include <ctime>
#include <fstream>

#include "engine/app/Headless.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/RoundedRect.h"
#include "engine/data/Files.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/LineRenderer.h"
#include "engine/graphics/Passes.h"
#include "engine/graphics/Window.h"
#include "engine/math/Numbers.h"
#include "engine/motion/Animator.h"
#include "engine/scene/Fire.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/types/Json.h"
#include "game/app/GameTypes.h"
#include "game/app/TableServices.h"
#include "game/online/models/GameLayout.h"
#include "game/table/effects/CheapParticleSystemGroup.h"
#include "game/table/effects/GenericPSEffect.h"
#include "game/table/effects/GenericTextEffect.h"
#include "game/table/effects/IGameplayRenderEffect.h"
#include "game/table/render/TableBalls.h"
#include "game/table/render/cue/Cue3DController.h"
#include "tools/Help.h"
#include "tools/StagedTable.h"

namespace {

// Loads a scene, a template or a staged table in a hidden window, lets it run for some frames and
// saves the screen as a PNG. The command line becomes one Options, which the later steps read and
// don't change. Their order matters: the camera is placed once the subject is loaded, since a
// subject may bring its own, and parameters and events follow after some first frames. What a step
// throws ends in main as a message and exit code 1. Failures that are merely recorded while
// running still leave a picture, but give exit code 1 too.
constexpr const char* help = R"(picture OUT.png NAME     any scene of content/scenes/ or template of content/templates/
  --set on=true          sets a parameter of every animator that has it
  --fire Object.event    raises an event, such as Buy.onClick
picture OUT.png table [7|8|9] [Arena|Neon|...]       a table with its balls
  --break  racks them    --aim  shows a shot        --layout FILE.json  puts them as in a match
  --mark TEMPLATE@X,Y,Z  puts a marker there and shows it        --level N  upgrades the table
For both:
  --size 540x960         --frames N  run before the picture      --grey  leaves out the colours
  --eye X,Y,Z --to X,Y,Z --lens DEGREES  place the camera        --time  also measures a frame
Screens with their real data are drawn by their tests: ./check --pictures FOLDER)";

constexpr float radius = TableBalls::radius;

struct Options {
    std::string file, name;
    int feet = 8, level = 0;
    std::string look = "Arena";
    int width = 540, height = 960, frames = 30;
    // Empty unless given: a missing eye leaves a scene its own camera.
    std::optional<Vec3> eye, to;
    float lens = 45;
    bool isBreak = false, isAim = false, isGrey = false, isTimed = false;
    std::string layout;
    std::vector<std::string> marks, parameters, events;
};

// Text after the third number is ignored, while "1,2" yields two numbers and throws.
Vec3 toVector(const std::string& text) {
    Vec3 value;
    if (std::sscanf(text.c_str(), "%f,%f,%f", &value.x, &value.y, &value.z) != 3)
        throw Exception("expected X,Y,Z instead of " + text);
    return value;
}

// Words without dashes count by their order, wherever options stand between them: the file, the
// name, then feet and look, which matter to a table alone.
Options readOptions(int argc, char** argv) {
    Options options;
    std::vector<std::string> names;
    for (int i = 1; i < argc; ++i) {
        const std::string word = argv[i];
        // Moves the loop's own index on, so the value isn't read again as a word. It is taken as
        // it stands, which lets "--eye -1,0.5,0" begin with a minus.
        const auto value = [&] {
            if (++i >= argc) throw Exception(word + " needs a value");
            return std::string(argv[i]);
        };
        if (word == "--eye")
            options.eye = toVector(value());
        else if (word == "--to")
            options.to = toVector(value());
        else if (word == "--lens")
            options.lens = std::stof(value());
        else if (word == "--level")
            options.level = std::stoi(value());
        else if (word == "--frames")
            options.frames = std::stoi(value());
        else if (word == "--size")
            std::sscanf(value().c_str(), "%dx%d", &options.width, &options.height);
        else if (word == "--mark")
            options.marks.push_back(value());
        else if (word == "--set")
            options.parameters.push_back(value());
        else if (word == "--fire")
            options.events.push_back(value());
        else if (word == "--layout")
            options.layout = value();
        else if (word == "--break")
            options.isBreak = true;
        else if (word == "--aim")
            options.isAim = true;
        else if (word == "--grey")
            options.isGrey = true;
        else if (word == "--time")
            options.isTimed = true;
        else if (word.starts_with("--"))
            throw Exception("there is no option " + word);
        else
            names.push_back(word);
    }
    if (names.size() < 2) throw Exception("usage: picture OUT.png table|SCENE|TEMPLATE; --help tells more");
    options.file = names[0];
    options.name = names[1];
    if (names.size() > 2) options.feet = std::stoi(names[2]);
    if (names.size() > 3) options.look = names[3];
    return options;
}

// ---- a staged table ----

void turn(Object& ball, int number) {
    // Gives the balls different turns that are the same in each run, so pictures can be compared.
    // Ball 9 gets 333 % 70 = 53 and 639 % 360 = 279 degrees.
    ball.transform().setEulerAngles({static_cast<float>(number * 37 % 70), static_cast<float>(number * 71 % 360), 0});
}

void rackBalls(TableBalls& balls) {
    // Row by row from the tip: the eight is fifth, in the middle of the third row, and the back
    // corners, 6 and 15, are a solid and a stripe.
    constexpr int order[] = {1, 9, 2, 10, 8, 3, 11, 4, 12, 5, 6, 13, 14, 7, 15};
    balls.ball(0).transform().setPosition({-0.56f, radius, 0.06f});
    for (int row = 0, i = 0; row < 5; ++row)
        for (int column = 0; column <= row; ++column, ++i) {
            Object& ball = balls.ball(order[i]);
            // Rows are a little more than the square root of 3 radii apart, and neighbours in a
            // row 2.002 radii, so that no balls overlap. 2 * column - row centres a row: the third
            // has -2, 0 and 2.
            ball.transform().setPosition({0.56f + static_cast<float>(row) * radius * 1.7325f, radius,
                                          static_cast<float>(2 * column - row) * radius * 1.001f});
            turn(ball, order[i]);
        }
}

void spreadBalls(TableBalls& balls) {
    // The index is the ball's number, and y is the table's z. There must be a place for each of
    // TableBalls::count balls.
    constexpr Vec2 places[] = {{-0.56f, 0.07f},  {0.62f, 0.4f},   {-0.85f, -0.3f}, {0.3f, -0.36f},
                               {0.9f, -0.1f},    {-0.1f, 0.42f},  {0.72f, 0.05f},  {0.05f, -0.12f},
                               {0.48f, 0.14f},   {-0.02f, 0.16f}, {0.2f, 0.3f},    {0.98f, 0.33f},
                               {-0.35f, -0.42f}, {0.56f, -0.22f}, {-0.98f, 0.2f},  {0.38f, -0.06f}};
    for (int i = 0; i < TableBalls::count; ++i) {
        balls.ball(i).transform().setPosition({places[i].x, radius, places[i].y});
        turn(balls.ball(i), i);
    }
}

// Hides all balls first, so that those the layout doesn't mention, such as potted ones, stay out
// of the picture. Positions alone are set; the balls keep the turns they had from the rack or the
// spread.
void layOutBalls(TableBalls& balls, const GameLayout& layout) {
    for (int i = 0; i < TableBalls::count; ++i) balls.ball(i).setActive(false);
    for (const GameLayout::MPoolBall& ball : layout.mPoolBalls) {
        // There is no ball to move for such an id.
        if (ball.id >= TableBalls::count) continue;
        balls.ball(ball.id).setActive(true);
        balls.ball(ball.id).transform().setPosition(ball.position);
    }
}

void drawLine(std::span<const Vec3> points, bool isClosed) {
    auto& line = createObject("Line")->addComponent<LineRenderer>();
    line.setPositions(points);
    line.setClosed(isClosed);
    line.setWidthMultiplier(0.004f);
    line.setColor({1, 1, 1, 0.85f});
    line.setSharedMaterial(resources().load<Material>("materials/table/preview-line"));
    // A closed line has no ends that could fade, and a fade would show as a gap in the ring.
    if (isClosed) line.material().setFloat(propertyId("_SoftEnds"), 0);
}

// The cue ball is to cut the nine into the far corner.
void aim(TableBalls& balls, Vec3 pocket) {
    const Vec3 cueBall = balls.ball(0).transform().position(), target = balls.ball(9).transform().position();
    // The ghost is where the cue ball's centre is when it touches the nine: two radii behind it on
    // the line to the pocket. The pocket's height is replaced by the radius to keep that line
    // level.
    const Vec3 way = normalize(Vec3{pocket.x, radius, pocket.z} - target), ghost = target - way * (2 * radius);
    const Vec3 shot = normalize(ghost - cueBall);
    // Begins a little outside the cue ball and ends at the edge of the ring around the ghost, so
    // that the line doesn't run into either.
    drawLine(std::vector{cueBall + shot * (radius * 1.3f), ghost - shot * radius}, false);
    drawLine(std::vector{target + way * (radius * 1.2f), target + way * 0.4f}, false);
    // The nine takes the part of the motion along its way; the cue ball leaves with the rest, at a
    // right angle to it. For a shot along x and a way 30 degrees off, the rest is (0.25, 0,
    // -0.43), which points 60 degrees to the other side. The two directions must differ, since a
    // full hit leaves no rest to normalize.
    const Vec3 after = normalize(shot - way * dot(shot, way));
    drawLine(std::vector{ghost + after * radius, ghost + after * 0.16f}, false);
    std::vector<Vec3> ring;
    for (int i = 0; i < 40; ++i) {
        const float angle = static_cast<float>(i) / 40 * 2 * pi;
        ring.push_back(ghost + Vec3{std::cos(angle), 0, std::sin(angle)} * radius);
    }
    drawLine(ring, true);

    Object& stick = *createObject("Cue");
    // Puts the stick 5 cm behind the cue ball's surface, on the line of the shot.
    stick.transform().setPosition(cueBall - shot * (radius + 0.05f));
    stick.transform().setForward(shot);
    const auto cue = resources().load<Template>("Prefabs/PoolAssets/CueInGame");
    auto& controller = *instantiate(cue, &stick)->getComponent<Cue3DController>();
    controller.setUserCue("cue_1");
    controller.setCueActive(true);
}

void stageTable(const Options& options, Headless& headless) {
    loadTable(headless, options.look, options.feet);
    upgradeTable(headless, options.level);
    auto& balls = createObject("Balls")->addComponent<TableBalls>();
    options.isBreak ? rackBalls(balls) : spreadBalls(balls);
    // Comes after the rack or the spread, whose positions it replaces.
    if (!options.layout.empty()) layOutBalls(balls, fromJson<GameLayout>(readFile(options.layout)));
    // The corner farthest along x, seen from the default eye at x = -1.95.
    if (options.isAim) aim(balls, {1.14f, 0, 0.58f});
}

void addMark(const std::string& mark) {
    const std::size_t at = mark.find('@');
    if (at == std::string::npos) throw Exception("expected TEMPLATE@X,Y,Z instead of " + mark);
    Object& object = *instantiate(resources().load<Template>(mark.substr(0, at)));
    object.transform().setPosition(toVector(mark.substr(at + 1)));
    // A marker may carry some of these components or none. Each one that is found has to be
    // started in its own way, or the picture might be taken of an effect that hasn't begun.
    if (auto* const effect = object.getComponent<IGameplayRenderEffect>()) effect->animateOn(false);
    if (auto* const words = object.getComponent<GenericTextEffect>())
        words->startAnimation("Bank Shot!", GenericTextEffectAnim::DEFAULT).done();
    if (auto* const burst = object.getComponent<GenericPSEffect>()) burst->activate(true);
    if (auto* const burst = object.getComponentInChildren<CheapParticleSystemGroup>()) burst->playAnimation();
}

// ---- the picture ----

void placeCamera(const Options& options) {
    // A subject's own camera wins unless --eye is given; then --to and --lens change nothing.
    if (Camera::main() && !options.eye) return;
    auto& camera = createObject("Picture camera")->addComponent<Camera>();
    // Looks along the table from beyond one of its ends, slightly downwards.
    const Vec3 eye = options.eye.value_or(Vec3{-1.95f, 0.85f, 0}), to = options.to.value_or(Vec3{0.1f, -0.12f, 0});
    camera.nearClip = 0.03f;
    camera.farClip = 25;
    camera.fieldOfView = options.lens;
    camera.depth = -10;
    // The tag goes to this camera when no other is the main one, so that code which asks for the
    // main camera finds one.
    if (!Camera::main()) camera.object().tag = "MainCamera";
    camera.transform().setPosition(eye);
    // Looking straight down, the usual up would be parallel to the view and give no rotation. Then
    // +z becomes the top of the picture.
    const bool isStraightDown = std::abs(eye.x - to.x) + std::abs(eye.z - to.z) < 0.01f;
    camera.transform().setRotation(lookRotation(to - eye, isStraightDown ? Vec3::forward() : Vec3::up()));
}

// Widgets and screens stand on a canvas; one that brings none gets it here.
Object* canvasFor(const Template& source) {
    const Object& root = source.root();
    // Null means that no canvas is needed: either the template isn't laid out in a rectangle, or
    // its root is a canvas already.
    if (!dynamic_cast<RectTransform*>(&root.transform()) || root.getComponent<Canvas>()) return nullptr;
    Object* const canvas = createObject("Canvas");
    canvas->addComponent<RectTransform>();
    canvas->addComponent<Canvas>();
    // Made before the template is instantiated on the canvas, so it is the first child and the
    // template comes after it.
    Object* const back = createObject("Back", canvas);
    auto& place = back->addComponent<RectTransform>();
    // Anchors at both corners and no extra size stretch it over the whole canvas, whatever the
    // picture's size.
    place.setAnchorMin({0, 0});
    place.setAnchorMax({1, 1});
    place.setSizeDelta({});
    auto& shade = back->addComponent<RoundedRect>();
    shade.setColor(parseColor("background").value_or(Color::black()));
    shade.setLowerColor(parseColor("backgroundLow").value_or(Color::black()));
    return canvas;
}

void load(const Options& options, Headless& headless) {
    // The word "table" is taken before any template or scene of that name.
    if (options.name == "table") return stageTable(options, headless);
    // Templates are tried first, so a scene with the same name as a template isn't reached.
    if (const auto source = resources().load<Template>(options.name)) {
        instantiate(source, canvasFor(*source));
        return;
    }
    const SceneOperation load = scenes().load(options.name, SceneMode::additive);
    // Loading goes on over several frames, so frames are run until it is done. Both running out of
    // patience and a scene that isn't there afterwards count as an unknown name.
    if (!headless.runUntil([&] { return load.isDone(); }) || !scenes().find(options.name))
        throw Exception("there is no scene and no template " + options.name);
}

void setParameter(const std::string& assignment) {
    // The first sign splits the text, so a value may contain another one.
    const std::size_t sign = assignment.find('=');
    if (sign == std::string::npos) throw Exception("expected NAME=VALUE instead of " + assignment);
    const std::string name = assignment.substr(0, sign), value = assignment.substr(sign + 1);
    bool isKnown = false;
    for (Animator* const animator : findAll<Animator>()) {
        if (!animator->hasParameter(name)) continue;
        // Each kind of parameter is set as a number: true is 1, false is 0, and other text must
        // begin with a number, or std::stof throws.
        animator->setFloat(name, value == "true" ? 1 : value == "false" ? 0 : std::stof(value));
        isKnown = true;
    }
    // Otherwise a misspelt name would give a picture that looks right but lacks the change.
    if (!isKnown) throw Exception("no animator has a parameter " + name);
}

void fireEvent(const std::string& path) {
    // The last dot splits the text, so the object's name may contain dots: "Buy.onClick" is the
    // event onClick of Buy.
    const std::size_t dot = path.rfind('.');
    // A text without a dot and an object that isn't found end in the same message.
    Object* const object = dot == std::string::npos ? nullptr : findObject(path.substr(0, dot));
    if (!object) throw Exception("expected an active Object.event instead of " + path);
    fire(*object, path.substr(dot + 1));
}

void write(const Options& options) {
    const std::shared_ptr<Texture> picture = captureScreen();
    // The weights add up to 256, so white stays 255, and pure red becomes 255 * 54 / 256 = 53. The
    // sum is worked out before the first of the three channels is overwritten. Alpha stays as it
    // is.
    if (options.isGrey)
        for (Color32& pixel : picture->pixels())
            pixel.r = pixel.g = pixel.b =
                static_cast<std::uint8_t>((pixel.r * 54 + pixel.g * 183 + pixel.b * 19) / 256);
    const std::vector<std::uint8_t> png = picture->encodePng();
    // A file that can't be opened isn't noticed here but by the check after the writing, as the
    // stream stays in its failed state.
    std::ofstream out(options.file, std::ios::binary);
    out.write(reinterpret_cast<const char*>(png.data()), static_cast<std::streamsize>(png.size()));
    if (!out) throw Exception(options.file + " can't be written");
}

double seconds(clockid_t clock) {
    timespec time;
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// On a busy machine the work says more than the time: the software renderer spreads most of it over all processors.
void measure() {
    constexpr int frames = 20;
    // Time on the wall, work of all threads, work of this thread: the printed line relies on this
    // order.
    constexpr clockid_t clocks[] = {CLOCK_MONOTONIC, CLOCK_PROCESS_CPUTIME_ID, CLOCK_THREAD_CPUTIME_ID};
    double spent[3];
    // Starts from minus the beginning, so that adding the end leaves the difference: -2.0 + 2.5 s
    // over 20 frames are 25 ms each.
    for (int i = 0; i < 3; ++i) spent[i] = -seconds(clocks[i]);
    for (int i = 0; i < frames; ++i) {
        drawCameras();
        readPixels({0, 0, 1, 1});  // waits for the driver
    }
    for (int i = 0; i < 3; ++i) spent[i] = (spent[i] + seconds(clocks[i])) * 1000 / frames;
    std::printf("%.1f ms a frame; work %.1f ms, of it %.1f ms on the main thread; %d draw calls, %d triangles\n",
                spent[0], spent[1], spent[2], drawStatistics().drawCalls, drawStatistics().triangles);
}

}  // namespace

int main(int argc, char** argv) {
    // Stands before all else, so that help needs neither a window nor content.
    offerHelp(argc, argv, help);
    try {
        const Options options = readOptions(argc, argv);
        Headless headless;
        registerGameTypes();
        createTableServices();  // screens ask them for their texts
        Window window({.title = "Picture", .width = options.width, .height = options.height, .visible = false});
        window.update();
        load(options, headless);
        // Needs the loaded subject, as it asks whether there is a main camera.
        placeCamera(options);
        for (const std::string& mark : options.marks) addMark(mark);
        // Gives the loaded objects a first run before parameters and events look for them.
        headless.frames();
        for (const std::string& parameter : options.parameters) setParameter(parameter);
        for (const std::string& event : options.events) fireEvent(event);
        headless.frames(options.frames);
        // Written before the log is printed and failures are counted, so that a faulty scene can
        // still be looked at. Measuring follows, since it draws further frames.
        write(options);
        for (const Headless::Line& line : headless.log())
            if (line.level != LogLevel::info) std::fprintf(stderr, "%s\n", line.text.c_str());
        if (options.isTimed) measure();
        return headless.takeFailures().empty() ? 0 : 1;
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "picture: %s\n", failure.what());
        return 1;
    }
}
