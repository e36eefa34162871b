// The gestures with which a new player gets through his lesson, made by a finger and led by the words on the screen.
#pragma once
#include "tests/support/GameTest.h"

class Lesson : public GameTest {
protected:
    explicit Lesson(HeadlessSettings settings = {});

    void goPastWelcome(std::string_view firstWords = "Take aim");
    void lineUp();        // up to "Take the shot"
    void finishLesson();  // from there, to the last word's end

    // Slowly, to the right or left. False when the words don't come.
    bool dragUntil(std::string_view words, float direction, float height = 0.6f);
    bool followHandUntil(std::string_view words);  // drags where and how the lesson's hand does
    void tapBall();
    void pull(float power);
    void pullAndTakeBack();
};
