// Stands for whatever a phone would lay over the game. One shows at a time, above all layers; it takes all input,
// counts real time and outlasts a reload.
//
//     if (co_await device().sheet.show({.text = "Use this picture?", .buttons = {"Use", "Cancel"}}) == 0) ...
//
// What the engine itself asks there has its words from the game: `templateText("device.ask-picture")`.
#pragma once
#include <deque>
#include <string>
#include <vector>

#include "engine/base/Ref.h"
#include "engine/device/Script.h"

class Input;
class Object;
class Texture;

struct SheetContent {
    std::string text;
    std::vector<std::string> buttons = {"OK"};  // three at most; Escape presses the last one
    float countdownSeconds = 0;                 // after which it closes by itself; 0: it doesn't
    std::shared_ptr<Texture> picture = nullptr;
};

class Sheet : public StandIn {
public:
    static constexpr int timeIsUp = -1, withdrawn = -2;

    // Gives the number of the button that was pressed, or one of the two above. It waits for the sheets before it.
    Promise<int> show(SheetContent content);
    void show(SheetContent content, std::function<void(int)> onAnswer);
    // For a sign-in that needs a phone. `then` runs when the player has read it.
    void tellUnavailable(std::function<void()> then);
    void withdraw(const Promise<int>& answer);

    bool isOpen() const { return !queue.empty(); }
    void press(int button);  // of the sheet that shows

    // Once a frame, before anything else reads the input.
    void update(Input& input);

private:
    struct Entry {
        SheetContent content;
        Promise<int> answer{};
        float shownSeconds = 0;
    };
    void draw(const SheetContent& content);
    void countDown(Entry& entry);
    void removeView();

    std::deque<Entry> queue;
    Ref<Object> view;     // of the first entry
    Ref<Object> leaving;  // of the one before
    double leavingUntil = 0;
};
