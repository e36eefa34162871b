// One edit of one text, for `UIManager::openGenericKeyboard`: through the device's keyboard, or where there is none
// through a field with OK and CANCEL. The component removes itself at the end.
#pragma once
#include <functional>
#include <string>

#include "engine/async/Task.h"
#include "engine/base/Ref.h"
#include "engine/scene/Component.h"

class TextEdit;

class GenericKeyboardController : public Component {
public:
    using Completion = std::function<void(bool success, const std::string& text)>;
    using Change = std::function<void(const std::string& text)>;

    // Both callbacks may be empty. A second edit fails at once.
    void EditText(std::string startingMessage, Completion onComplete, Change onMessageChanged, int characterLimit,
                  bool endsAsDone = false);
    void ForceCancel();

protected:
    void onDisabled() override;

private:
    Task<> edit(Completion onComplete, Change onMessageChanged);
    void showEditor();

    std::shared_ptr<TextEdit> keyboard;
    Ref<Object> editor;
};
