/*
 * Queues questions to the player and shows the front one in a view made from a template. The view
 * is drawn by update, not by show, so a waiting sheet starts its time only when it reaches the
 * front. A press, the back key, the end of the countdown or a withdrawal takes the entry out of
 * the queue and posts its answer to the main queue. The old view lingers briefly without its box,
 * to catch stray clicks.
 */
#include "engine/device/Sheet.h"

#include <cmath>

#include "engine/async/Clock.h"
#include "engine/async/MainQueue.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Text.h"
#include "engine/graphics/Sprite.h"
#include "engine/input/Input.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/TemplateNames.h"

// Used twice: for how long a closed sheet still catches clicks, and for how long a new one ignores
// them.
static constexpr double doubleClickSeconds = 0.4;

static Text& textAt(const Object& view, std::string_view path) {
    return *view.findChild(path)->getComponentInChildren<Text>(true);
}

Promise<int> Sheet::show(SheetContent content) {
    note(content.text);
    // The caller gets a copy of the entry's promise. Both share one id, by which withdraw finds
    // the entry again.
    return queue.emplace_back(Entry{std::move(content)}).answer;
}

void Sheet::show(SheetContent content, std::function<void(int)> onAnswer) {
    show(std::move(content)).done(owner(), std::move(onAnswer));
}

// The number is ignored, so `then` also runs if the sheet is withdrawn.
void Sheet::tellUnavailable(std::function<void()> then) {
    show({.text = templateText("device.no-network")}, [then = std::move(then)](int) { then(); });
}

void Sheet::withdraw(const Promise<int>& answer) {
    // An answered sheet has already left the queue, so withdrawing it does nothing.
    const auto entry = std::ranges::find(queue, answer.id(), [](const Entry& other) { return other.answer.id(); });
    if (entry == queue.end()) return;
    // Only the front entry can have a view; withdrawing a waiting one must leave the visible sheet
    // alone.
    if (entry == queue.begin()) removeView();
    postToMain([answer] { answer.resolve(withdrawn); });
    queue.erase(entry);
}

void Sheet::press(int button) {
    if (queue.empty()) return;
    // The promise is copied into the task before pop_front destroys its entry.
    postToMain([answer = queue.front().answer, button] { answer.resolve(button); });
    queue.pop_front();
    removeView();
}

// It stays for a moment, unseen: the second half of a double click isn't meant for what lies behind.
void Sheet::removeView() {
    // The view moves into leaving and whatever was leaving before is destroyed, so at most one old
    // view remains. If the front entry was never drawn, leaving ends up empty.
    destroy(std::exchange(leaving, std::exchange(view, {})).get());
    if (!leaving) return;
    leaving->findChild("Box")->setActive(false);
    leaving->findChild("Scrim")->getComponent<Graphic>()->setColor(Color::clear());
    leavingUntil = gameClock().unscaledTime() + doubleClickSeconds;
}

void Sheet::update(Input& input) {
    if (leaving && gameClock().unscaledTime() > leavingUntil) destroy(std::exchange(leaving, {}).get());
    if (queue.empty()) return;
    Entry& entry = queue.front();
    // The frame that draws the view counts as zero, since its delta covers time before the sheet
    // could be seen.
    const float lastFrame = view ? gameClock().unscaledDeltaTime() : 0;
    if (!view) draw(entry.content);
    // Nor is it meant for a sheet that came in between. What is clicked now, he saw as it was a frame ago.
    view->findChild("Box")->getComponent<CanvasGroup>()->blocksRaycasts = entry.shownSeconds > doubleClickSeconds;
    entry.shownSeconds += lastFrame;
    // Back answers with the last button: 0 for a lone OK, 1 for two buttons. The return matters,
    // because press removes the entry that the reference points to.
    if (input.takeBack()) return press(static_cast<int>(entry.content.buttons.size()) - 1);
    if (entry.content.countdownSeconds > 0) countDown(entry);
}

void Sheet::draw(const SheetContent& content) {
    view = instantiate(resources().load<Template>("device/Sheet"));
    keepAcrossScenes(*view);
    textAt(*view, "Box/Words").setText(Text::escape(content.text));
    view->findChild("Box/Countdown")->setActive(content.countdownSeconds > 0);

    Object& picture = *view->findChild("Box/Picture");
    picture.setActive(content.picture != nullptr);
    if (content.picture) picture.getComponent<Image>()->setSprite(Sprite::of(content.picture));

    // A button's place in the template is its number in the answer. Those beyond the given labels
    // are hidden.
    const std::vector<Button*> buttons = view->getComponentsInChildren<Button>(true);
    for (int number = 0; number < std::ssize(buttons); ++number) {
        Button& button = *buttons[number];
        button.object().setActive(number < std::ssize(content.buttons));
        if (!button.object().isActiveSelf()) continue;
        textAt(button.object(), "Label").setText(Text::escape(content.buttons[number]));
        button.onClick.add(button, [this, number] { press(number); });
    }
}

void Sheet::countDown(Entry& entry) {
    const float left = entry.content.countdownSeconds - entry.shownSeconds;
    if (left <= 0) return press(timeIsUp);
    // Rounded up, 2.3 seconds show as 3, and 1 stays until the time is up.
    textAt(*view, "Box/Countdown").setText(std::to_string(static_cast<int>(std::ceil(left))));
}
