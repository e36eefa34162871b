/*
 * Runs one text edit from opening the keyboard to reporting its outcome. EditText opens the
 * device's keyboard, or adds an editor on the canvas whose buttons close the same keyboard object,
 * and starts a coroutine that reads the text once a frame. The keyboard's closing ends that loop,
 * whoever closed it, and the coroutine then removes the component and hands over the result.
 */
#include "game/ui/framework/popups/GenericKeyboardController.h"

#include "engine/canvas/Button.h"
#include "engine/canvas/InputField.h"
#include "engine/device/Device.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"

void GenericKeyboardController::EditText(std::string startingMessage, Completion onComplete, Change onMessageChanged,
                                         int characterLimit, bool endsAsDone) {
    // The keyboard is kept after it closes, so a component serves one edit in its whole life and
    // answers a later call with false and an empty text.
    if (keyboard) {
        if (onComplete) onComplete(false, "");
        return;
    }
    const bool needsEditor = !device().keyboard.available;
    keyboard = device().keyboard.open(startingMessage, {.characterLimit = characterLimit,
                                                        .shownByCaller = needsEditor,
                                                        .endsAsDone = endsAsDone});
    if (needsEditor) showEditor();
    edit(std::move(onComplete), std::move(onMessageChanged)).forget();
}

void GenericKeyboardController::showEditor() {
    editor = instantiate(resources().load<Template>("device/TextEditor"));
    editor->getComponentInChildren<InputField>()->follow(keyboard);
    const auto closeWith = [this](std::string_view button, KeyboardStatus status) {
        editor->findChild(button)->getComponent<Button>()->onClick.add(*this,
                                                                       [this, status] { keyboard->close(status); });
    };
    closeWith("Strip/Buttons/OK", KeyboardStatus::Done);
    closeWith("Strip/Buttons/Cancel", KeyboardStatus::Canceled);
}

// The component is gone before the completion runs, which may begin the next edit.
Task<> GenericKeyboardController::edit(Completion onComplete, Change onMessageChanged) {
    try {
        std::string reported;
        do {
            // The text is read before the loop asks whether the keyboard is still open, so what
            // was typed last is reported too. A text that is there on the first pass counts as a
            // change, an empty one doesn't.
            co_await nextFrame(lifeToken());
            const std::string input = keyboard->text();
            if (std::exchange(reported, input) != input && onMessageChanged) onMessageChanged(input);
        } while (keyboard->isOpen());
    } catch (...) {
        // A wait or a change callback that throws still removes the component, but onComplete
        // isn't called.
        destroy(this);
        throw;
    }
    destroy(this);
    if (onComplete) onComplete(keyboard->status() == KeyboardStatus::Done, keyboard->text());
}

void GenericKeyboardController::ForceCancel() {
    if (keyboard) keyboard->close(KeyboardStatus::Canceled);
}

void GenericKeyboardController::onDisabled() {
    ForceCancel();
    destroy(editor.get());
}
