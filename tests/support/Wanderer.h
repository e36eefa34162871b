// For programs that find their own way through the whole game, by what the screen offers.
#pragma once
#include <span>

#include "tests/support/Lesson.h"

class Wanderer : public Lesson {
protected:
    using Lesson::Lesson;

    static bool isClientUp();
    std::string topView() const;  // its path
    static std::string lastName(const std::string& path) { return path.substr(path.rfind('/') + 1); }
    bool isHome() const;  // on the main menu, and nothing lies over it
    void follow(const std::string& link);

    // The control of that name, or with that label on it. The first word counts whose control can be reached; one of
    // more than eight letters may be the beginning of a label.
    const Object* controlFor(std::span<const std::string_view> words, std::string* found = nullptr) const;
    const Object* controlFor(std::initializer_list<std::string_view> words, std::string* found = nullptr) const {
        return controlFor(std::span(words.begin(), words.size()), found);
    }

    // At any table where he plays.
    bool mayShoot() const;
    void playEasiestPot();
};
