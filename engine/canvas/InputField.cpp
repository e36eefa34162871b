/*
 * Edits a text in place by mirroring a TextEdit, which holds the typed text, the caret and the
 * anchor of the selection. The field counts as focused exactly while it holds such an edit. Each
 * frame copies the edit's text into the field; the late step then shifts the text to keep the
 * caret in view and draws the marks behind it. Presses and drags move only the edit's caret and
 * anchor. Every end of an edit goes through endEdit, which undoes the shift and raises the closing
 * events. Edits opened elsewhere are taken up by follow, which the keyboard strip uses.
 */
#include "engine/canvas/InputField.h"

#include <algorithm>
#include <cmath>

#include "engine/base/PerRun.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/Rects.h"
#include "engine/canvas/Text.h"
#include "engine/data/Utf.h"
#include "engine/device/Device.h"
#include "engine/math/Numbers.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"

namespace {

constexpr float caretWidth = 4, blinkSeconds = 0.53f, doublePressSeconds = 0.35f;

bool isAllowed(InputContent kind, char32_t character) {
    const bool isDigit = character >= '0' && character <= '9';
    switch (kind) {
        case InputContent::Digits:
            return isDigit;
        case InputContent::IntegerNumber:
            return isDigit || character == '-';
        case InputContent::DecimalNumber:
            return isDigit || character == '-' || character == '.';
        case InputContent::Alphanumeric:
            // The range is checked first because std::isalnum is defined only for values of an
            // unsigned char and EOF; a larger code point must not reach it.
            return character < 128 && std::isalnum(static_cast<int>(character));
        case InputContent::Name:
            return isAllowed(InputContent::Alphanumeric, character) || character == '_' || character == ' ';
        default:
            return true;
    }
}

// Puts one dot for each character that takeCharacter strips from the front, not one for each byte,
// so that caret places counted in characters still fit the masked text. An empty text gives no
// dots.
std::string masked(std::string_view text) {
    std::string dots;
    for (; !text.empty(); takeCharacter(text)) dots += "•";
    return dots;
}

}  // namespace

// The caret or the selection, behind the text and in its coordinates.
class InputField::Marks : public Graphic {
public:
    // The colour is handed on before the comparison, so a new colour counts even when the boxes
    // stay the same. Equal boxes end the call early, which spares a new mesh in the many frames
    // where nothing moves.
    void show(std::vector<Rect> now, Color color) {
        setColor(color);
        if (boxes == now) return;
        boxes = std::move(now);
        markDirty();
    }
    void buildMesh(UiMesh& mesh) override {
        for (const Rect& box : boxes) mesh.addQuad(box, {}, toColor32(shownColor()), uiKind::plain);
    }

private:
    std::vector<Rect> boxes;
};

void describe(EnumDescription<InputContent>& type) {
    type.value("Standard", InputContent::Standard)
        .value("Digits", InputContent::Digits)
        .value("IntegerNumber", InputContent::IntegerNumber)
        .value("DecimalNumber", InputContent::DecimalNumber)
        .value("Alphanumeric", InputContent::Alphanumeric)
        .value("Name", InputContent::Name)
        .value("Password", InputContent::Password);
}

void InputField::describe(TypeDescription<InputField>& type) {
    type.name("InputField")
        .base<Selectable>()
        .field("textComponent", &InputField::textComponent)
        .field("placeholder", &InputField::placeholder)
        .field("focusMark", &InputField::focusMark)
        .field("characterLimit", &InputField::characterLimit)
        .field("contentType", &InputField::contentType)
        .field("readOnly", &InputField::readOnly)
        .field("caretColor", &InputField::caretColor)
        .field("selectionColor", &InputField::selectionColor)
        .field("text", &InputField::content)
        .field("onValueChanged", &InputField::onValueChanged)
        .field("onRefused", &InputField::onRefused)
        .field("onSubmit", &InputField::onSubmit)
        .field("onEndEdit", &InputField::onEndEdit)
        .field("onSelect", &InputField::onSelect)
        .field("onDeselect", &InputField::onDeselect)
        .operation("setText", &InputField::setText)
        .operation("setPlaceholderText", &InputField::setPlaceholderText)
        .operation("activate", &InputField::activate)
        .operation("deactivate", &InputField::deactivate)
        .operation("submit", &InputField::submit)
        .operation("cancel", &InputField::cancel);
}

// ---- the text ----

void InputField::setTextWithoutNotify(std::string text) {
    // The limit counts UTF-16 units while the string is cut in bytes, so the prefix is measured
    // first and its byte length is what the text shrinks to.
    if (characterLimit > 0) text.resize(utf16Prefix(text, static_cast<std::size_t>(characterLimit)).size());
    content = std::move(text);
    // In the usual frame the text comes from the edit itself and nothing is written back. When the
    // limit has shortened it, or code has set another text, the edit must learn of it, or the next
    // frame would bring the old text back.
    if (edit && edit->text() != content) edit->setText(content);
    showText();
}

// The comparison comes after the limit has been applied. With a limit of 3 and the content "abc",
// setting "abcd" is cut back to "abc" and raises nothing.
void InputField::setText(std::string text) {
    const std::string before = content;
    setTextWithoutNotify(std::move(text));
    if (content != before) onValueChanged.raise(content);
}

void InputField::setPlaceholderText(std::string text) {
    if (placeholder) placeholder->setText(std::move(text));
}

void InputField::showText() {
    if (textComponent) textComponent->setLiteralText(contentType == InputContent::Password ? masked(content) : content);
    if (placeholder) placeholder->setEnabled(content.empty());
    if (focusMark) focusMark->setActive(isFocused());
}

void InputField::onEnabled() {
    Selectable::onEnabled();
    Object* const area = textComponent ? textComponent->object().parent() : nullptr;
    // The text is moved about inside its parent during an edit, so the parent has to clip it. The
    // field's own object gets no mask, and an existing one is kept.
    if (area && area != &object() && !area->getComponent<RectMask>()) area->addComponent<RectMask>();
    showText();
}

void InputField::onDisabled() {
    Selectable::onDisabled();
    deactivate();
}

// ---- the edit ----

void InputField::activate() {
    // A running edit is left as it is, so a press into a focused field can call this without
    // losing the text to restore on cancel.
    if (edit || !isActiveAndEnabled() || !isInteractable()) return;
    // The field draws the text itself, and shownByCaller tells updateKeyboardStrip to leave this
    // edit alone.
    follow(device().keyboard.open(content, {.characterLimit = characterLimit,
                                            .accepts = [this](char32_t character) { return accepts(character); },
                                            .readOnly = readOnly,
                                            .secret = contentType == InputContent::Password,
                                            .shownByCaller = true}));
    // Set after follow, which clears it. Only an owned edit ends when the selection moves to
    // another object.
    ownsEdit = true;
    eventSystem().selected = &object();
    onSelect.raise();
}

bool InputField::accepts(char32_t character) {
    const bool isAccepted = isAllowed(contentType, character);
    if (!isAccepted) onRefused.raise();
    return isAccepted;
}

// Takes the edit's text as the content directly, so no onValueChanged is raised here. The same
// text is remembered as the one that a cancelled edit returns to.
void InputField::follow(std::shared_ptr<TextEdit> opened) {
    edit = std::move(opened);
    ownsEdit = false;
    contentBefore = content = edit->text();
    blinkStart = gameClock().unscaledTime();
    showText();
}

void InputField::deactivate() { closeEdit(KeyboardStatus::LostFocus); }
void InputField::submit() { closeEdit(KeyboardStatus::Done); }
void InputField::cancel() { closeEdit(KeyboardStatus::Canceled); }

// The status is set before endEdit reads it to choose between the old and the new text. Without an
// edit the call does nothing, so closing twice raises no second set of events.
void InputField::closeEdit(KeyboardStatus status) {
    if (!edit) return;
    edit->close(status);
    endEdit();
}

void InputField::endEdit() {
    // The field lets go of the edit before any listener runs: they find it unfocused, and a nested
    // call to close it returns at once. The local pointer keeps the edit readable until the end.
    const std::shared_ptr<TextEdit> ended = std::exchange(edit, nullptr);
    if (!isAlive()) return;
    if (marks) destroy(&marks->object());
    // Takes back exactly what bringIntoView has added, so the text returns to its place even if
    // something else has moved it meanwhile.
    if (textComponent) rectOf(*textComponent).setAnchoredPosition(rectOf(*textComponent).anchoredPosition() - shift);
    shift = {};
    // Goes through setText, so a cancel that changes the content is reported like any other
    // change. The order for listeners is value changed, submit, end of edit, deselect.
    setText(ended->status() == KeyboardStatus::Canceled ? contentBefore : ended->text());
    if (ended->status() == KeyboardStatus::Done) onSubmit.raise(content);
    onEndEdit.raise(content);
    onDeselect.raise();
}

void InputField::onFrame() {
    if (!edit) return;
    setText(edit->text());
    if (!edit) return;  // a listener has ended it
    // A followed edit stays open here, since its opener decides about it. An owned one is closed
    // once another object is selected or the field can't be used any more.
    if (ownsEdit && (eventSystem().selected != &object() || !isInteractable())) edit->close(KeyboardStatus::LostFocus);
    // Also catches an edit that was closed from outside the field, for instance by the keyboard.
    if (!edit->isOpen()) endEdit();
}

// ---- pointer ----

void InputField::onPointerDown(PointerEvent& event) {
    Selectable::onPointerDown(event);
    if (event.button != PointerButton::Left) return;
    activate();
    if (!edit || !textComponent) return;
    const double now = gameClock().unscaledTime();
    const int place = placeAt(event);
    // The exchange stands first so that the time of each press is stored whatever the rest yields.
    // Presses at 10.0 and 10.2 on the same place select the word; at 10.5 the second one just sets
    // the caret. The starting value of -1 keeps a press at time 0 from counting as a second one.
    if (now - std::exchange(lastPress, now) < doublePressSeconds && place == edit->caret())
        edit->selectWordAt(place);
    else
        edit->select(place, place);
}

bool InputField::wantsDrag(const PointerEvent& event) const {
    const Vec2 way = event.position - event.pressPosition;
    // Pointers with a negative id may drag in any direction. For the others, a way of (30, 10) is
    // taken as selecting, while (10, 30) is refused.
    return edit && (event.pointerId < 0 || std::abs(way.x) > std::abs(way.y));
}

void InputField::onDrag(PointerEvent& event) {
    if (edit && textComponent) edit->select(edit->anchor(), placeAt(event));
}

// Returns a place from 0 to the number of characters, the last one being behind the text. Of
// equally near places the first wins, and an empty text gives 0. Callers make sure that
// textComponent is set.
int InputField::placeAt(const PointerEvent& event) const {
    const Vec2 point = screenToLocal(rectOf(*textComponent), event.position, event.pressCamera.get()).value_or(Vec2());
    const auto characters = textComponent->characters();
    const auto gapTo = [&](Rect caret) {  // the line counts before the place in it
        const Vec2 way = caret.center() - point;
        // Pairs compare their first member first, so the right line beats a nearer place in
        // another one: (0, 12) is smaller than (20, 3). Rounding keeps tiny differences in height
        // from deciding within a line.
        return std::pair(std::round(std::abs(way.y)), std::abs(way.x));
    };
    const auto gap = [&](int place) {
        const auto own = gapTo(caretRect(place));
        if (place == 0 || place == std::ssize(characters)) return own;
        // Where a word or a script without blanks is broken, the end of a line is the start of the next one.
        const TextCharacter& before = characters[place - 1];
        const bool isBroken = before.baseLine != characters[place].baseLine && before.code != ' ';
        return isBroken ? std::min(own, gapTo(caretAt(before, true))) : own;
    };
    int nearest = 0;
    for (int place = 1; place <= std::ssize(characters); ++place)
        if (gap(place) < gap(nearest)) nearest = place;
    return nearest;
}

// ---- caret and selection ----

Rect InputField::caretRect(int place) const {
    const auto characters = textComponent->characters();
    if (characters.empty()) {
        const Rect room = textComponent->rect();
        const float height = textComponent->fontSize() * 1.3f;
        // Without characters there is nothing to measure, so the caret stands where the alignment
        // would put the text. The number is read as three rows of three: 2 gives the shares (1,
        // 1), the upper right corner, and 4 gives the middle, (0.5, 0.5).
        const int aligned = static_cast<int>(textComponent->alignment()) % 9;
        const Vec2 share{static_cast<float>(aligned % 3) / 2, 1 - static_cast<float>(aligned / 3) / 2};
        return {room.x + (room.width - caretWidth) * share.x, room.y + (room.height - height) * share.y, caretWidth,
                height};
    }
    // A place at or beyond the end uses the far side of the last character.
    const bool isBehind = place >= std::ssize(characters);
    return caretAt(isBehind ? characters.back() : characters[place], isBehind);
}

Rect InputField::caretAt(const TextCharacter& character, bool isBehind) const {
    // The far side of a character is its right edge, but its left one in text that runs from right
    // to left, so the two flags cancel each other out.
    float x = isBehind != character.rightToLeft ? character.topRight.x : character.bottomLeft.x;
    const Rect room = textComponent->rect();
    // Wrapped text is shifted only vertically, so a caret behind a full line has to be pulled
    // inside. The inner max keeps the bounds in order when the rectangle is narrower than the
    // caret.
    if (textComponent->wrap()) x = std::clamp(x, room.x, std::max(room.x, room.max().x - caretWidth));
    return {x, character.bottomLeft.y, caretWidth, character.topRight.y - character.bottomLeft.y};
}

void InputField::bringIntoView(Rect caret) {
    const Rect room = textComponent->rect();
    const Axis axis = textComponent->wrap() ? Axis::vertical : Axis::horizontal;
    // Changes the given shift just as far as the box needs to lie within the room; if it can't
    // fit, its far end wins. With a room from 0 to 100 and a caret from 130 to 134, a shift of 0
    // becomes -34.
    const auto shiftFor = [&](Rect box, float from) {
        return std::min(std::max(from, along(room.min() - box.min(), axis)), along(room.max() - box.max(), axis));
    };
    // No further than the text's end needs, so that a text that gets shorter comes back.
    const float forEnd = shiftFor(caretRect(static_cast<int>(textComponent->characters().size())), 0);
    // The old shift is kept where possible, so that a caret moving inside the visible part doesn't
    // move the text. The bounds are sorted because the end may need a negative or a positive
    // shift.
    const float kept = std::clamp(along(shift, axis), std::min(forEnd, 0.f), std::max(forEnd, 0.f));
    const Vec2 now = withAlong({}, axis, shiftFor(caret, kept));
    if (now == shift) return;
    RectTransform& place = rectOf(*textComponent);
    // Adds only the difference to the last shift, which leaves the rest of the position alone and
    // keeps the field shift equal to what endEdit must take back.
    place.setAnchoredPosition(place.anchoredPosition() + now - std::exchange(shift, now));
}

void InputField::placeMarks() {
    const RectTransform& text = rectOf(*textComponent);
    if (!marks) {
        RectTransform& place = createObject("Caret", text.object().parent())->addComponent<RectTransform>();
        // Taking the text's index puts the marks before it among the siblings, and thus behind it.
        place.object().setSiblingIndex(text.object().siblingIndex());
        place.object().addComponent<LayoutElement>().setIgnoreLayout(true);
        marks = &place.object().addComponent<Marks>();
        marks->raycastTarget = false;
    }
    // The boxes are in the text's coordinates, so the marks must follow each shift; this has to
    // come after bringIntoView.
    if (marks->transform().localPosition() != text.localPosition())
        marks->transform().setLocalPosition(text.localPosition());
}

void InputField::onLate() {
    if (!edit || !textComponent) return;
    const double now = gameClock().unscaledTime();
    // A caret that has just moved starts a new blink and is visible at once.
    if (std::exchange(knownCaret, edit->caret()) != edit->caret()) blinkStart = now;
    bringIntoView(caretRect(edit->caret()));
    placeMarks();

    std::vector<Rect> boxes;
    const auto characters = textComponent->characters();
    // The braces matter: with a list std::minmax returns values, while its form with two arguments
    // would return references to temporaries that are gone after this line.
    const auto [first, end] = std::minmax({edit->anchor(), edit->caret()});
    for (int i = first; i < end && i < std::ssize(characters); ++i)
        boxes.push_back(Rect::fromMinMax(characters[i].bottomLeft, characters[i].topRight));
    // A full blink lasts 1.06 seconds: 0.4 after the start the caret is lit, at 0.7 it is dark, at
    // 1.2 lit again.
    const bool isLit = std::fmod(now - blinkStart, 2 * blinkSeconds) < blinkSeconds;
    if (first == end && isLit && !readOnly) boxes.push_back(caretRect(first));
    marks->show(std::move(boxes), first == end ? caretColor : selectionColor);
}

// ---- the strip ----

void updateKeyboardStrip() {
    struct Strip {
        Ref<Object> object;
        std::weak_ptr<TextEdit> edit;
    };
    static PerRun<Strip> strip;
    std::shared_ptr<TextEdit> edit = device().keyboard.current();
    if (edit && edit->options.shownByCaller) edit = nullptr;
    const bool isShown = edit && edit == strip->edit.lock();
    // Held only here and by the strip's field: whoever opened it has let it go.
    if (isShown && strip->object && edit.use_count() == 2) edit->close(KeyboardStatus::LostFocus);
    if (isShown || (!edit && !strip->object)) return;
    // Noted even if the template can't be loaded, so that the load isn't tried again in every
    // frame of the same edit. The weak pointer doesn't count as a holder above.
    strip->edit = edit;
    destroy(strip->object.get());
    const auto source = edit ? resources().load<Template>("device/KeyboardStrip") : nullptr;
    if (!source) return;
    strip->object = instantiate(source);
    // The template must contain an InputField, as the result is used unchecked. By following, the
    // field doesn't own the edit, so a selection elsewhere won't close it.
    strip->object->getComponentInChildren<InputField>()->follow(edit);
}
