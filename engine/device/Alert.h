// The system's own message box, for when the game's interface can't tell the player something.
#pragma once
#include <functional>
#include <string>
#include <vector>

class Alert {
public:
    // The text goes to the terminal too. The box holds the game until its one button is pressed; a desktop without such
    // boxes gets a `Sheet`. `onPressed` runs in a later frame.
    void show(const std::string& title, const std::string& text, const std::string& button,
              std::function<void()> onPressed);

    bool usesDesktop = false;                                          // else the button counts as pressed
    const std::vector<std::string>& shown() const { return history; }  // the texts, the oldest first

private:
    std::vector<std::string> history;
};
