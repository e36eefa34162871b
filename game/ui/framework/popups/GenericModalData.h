// What the generic popup shows. Every part is optional and closes its gap:
//
//     GenericModalData data{.title = title, .message = message, .showCloseButton = true};
//     data.addButton("store", localized("store.go"));
//     if (co_await UIManager::instance()->openGenericPopup(data) == "store") ...
#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/async/Promise.h"

struct Sprite;

// The id of the accepting button that was pressed; none for every other way of closing. It never rejects.
using PopupPromise = Promise<std::optional<std::string>>;

struct GenericButtonData {
    enum class ActionType { ACCEPT, REJECT };
    enum class ButtonType { NONE, FACEBOOK, APPLE };

    std::string id = {}, text = {};
    ActionType actionType = ActionType::ACCEPT;
    std::function<void()> action = {};  // runs inside the tap
    bool dismissOnClick = true;         // else the answer comes at once, and the popup stays
    ButtonType buttonType = ButtonType::NONE;
    std::string buttonTemplate = {};  // empty: the usual button
};

struct GenericModalData {
    enum class EntryMood { Happy, Neutral, Angry, Sad };

    std::string title = {}, message = {};
    bool showCloseButton = false;  // a tap beside the popup closes it too
    EntryMood entryMood = EntryMood::Happy;
    bool useVerticalLayout = false;

    std::string headline = {}, blackBoxMessage = {};
    std::function<std::string()> changingMessage = {};  // in place of the message, for a countdown
    std::shared_ptr<Sprite> titleSprite = {};
    // The first of the three that is given is the picture.
    std::shared_ptr<Sprite> imageSprite = {};
    std::string imageResourcePath = {}, imageURL = {};

    std::vector<GenericButtonData> buttonData = {};
    PopupPromise alertPromise = {};  // set by the UI manager

    // The reference holds until the next button is added.
    GenericButtonData& addButton(GenericButtonData button) { return buttonData.emplace_back(std::move(button)); }
    GenericButtonData& addButton(std::string id, std::string text, std::function<void()> action = {}) {
        return addButton({.id = std::move(id), .text = std::move(text), .action = std::move(action)});
    }
    GenericButtonData& addRejectButton(std::string text, std::function<void()> action = {}) {
        return addButton({.text = std::move(text),
                          .actionType = GenericButtonData::ActionType::REJECT,
                          .action = std::move(action)});
    }
    const std::vector<GenericButtonData>& getButtonData() const { return buttonData; }
};
