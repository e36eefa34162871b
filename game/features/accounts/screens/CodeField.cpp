/*
 * Rewrites a code as it is typed and lets its button follow the length.
 */
#include "game/features/accounts/screens/CodeField.h"

#include "engine/canvas/InputField.h"
#include "engine/data/Culture.h"
#include "game/ui/toolkit/TavButton.h"

void expectCode(InputField& field, TavButton& submit, std::size_t length) {
    field.onValueChanged.removeCodeListeners();
    field.setText("");
    submit.setInteractable(false);
    field.onValueChanged.add(submit, [&field, &submit, length](std::string typed) {
        std::erase(typed, ' ');
        // Set without notifying, because this handler would otherwise call itself again.
        field.setTextWithoutNotify(toUpper(typed));
        submit.setInteractable(typed.size() == length);
    });
}
