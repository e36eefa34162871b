// What tells the player where to look, or what he is waiting for.
#pragma once
#include "engine/async/Promise.h"
#include "engine/base/Event.h"
#include "engine/base/Ref.h"
#include "engine/canvas/Layout.h"
#include "engine/motion/Sequence.h"

class AnimationAudioPlayer;
class CanvasGroup;
class RectTransform;
class Text;

// A hint that pops in and out. It begins hidden.
class TutorialBox : public Component {
public:
    static void describe(TypeDescription<TutorialBox>& type);

    void setBodyText(std::string text);
    void setHintText(std::string text);
    // Each resolves at its end, or when the other cuts it short.
    Promise<> show();
    Promise<> hide();

protected:
    void onWake() override;

private:
    Ref<Text> body, hint;
    Ref<AnimationAudioPlayer> enterAudio;
    float SHOW_HIDE_MESSAGE_LENGTH = 0.3f;
    Ref<CanvasGroup> frameCanvas;
    Sequence sequence;
    bool isWanted = false;
};

// Keeps a hole over its target, and up to four panels around the hole. All of them are its children.
class SpotlightController : public Component {
public:
    static void describe(TypeDescription<SpotlightController>& type);

    Padding padding;  // around the target
    void spotlightOnRect(RectTransform* rect);

protected:
    void onLate() override;

private:
    Ref<RectTransform> center, top, right, bottom, left, spotlightRect;
};

// On a layer that lies above the popups: shows the look "yielding" while one of them is open.
class YieldsToPopups : public Component {
public:
    static void describe(TypeDescription<YieldsToPopups>& type);

protected:
    void onFrame() override;
};

// One line, while the game waits for the server or the opponent. Its template says how it comes and goes.
class WaitForServerWidget : public Component {
public:
    static void describe(TypeDescription<WaitForServerWidget>& type);

    Event<> onShow, onHide;

    void setData(std::string text);
    void show() { onShow.raise(); }
    void hide() { onHide.raise(); }

private:
    Ref<Text> label;
};

// Hides some content while a task runs and fades it in at its end. Only a long wait gets an animation.
class LoadingVisualHelperController : public Component {
public:
    static void describe(TypeDescription<LoadingVisualHelperController>& type);

    Event<> loadingOn, loadingOff;

    // A task that fails leaves the animation on until `cancel`. A newer task replaces the older one.
    void setData(Promise<> taskPromise, float showLoadingVisualInSeconds);
    void cancel();  // the content stays hidden

protected:
    void onFirstFrame() override;
    void onFrame() override;
    void onDisabled() override { cancel(); }

private:
    void hideContent();
    void showContent();

    std::vector<Ref<CanvasGroup>> componentsToHide;
    std::optional<double> dueTime;  // of the animation
    int taskNumber = 0;
    bool hasHadTask = false;
};
