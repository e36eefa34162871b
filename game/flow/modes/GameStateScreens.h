// The screens that belong to game states. Each stands below the driver, loads with it, and shows while its state runs.
#pragma once
#include "engine/motion/Tween.h"
#include "game/ui/framework/views/UIView.h"

class AnimationAudioPlayer;
class Animator;
class GameModeState;
class Text;

class BaseGameStateUI : public UIView {
public:
    static void describe(TypeDescription<BaseGameStateUI>& type);
    // Throws when the template has no such screen.
    template<class T>
    static T* createFor(const GameModeState& state, const char* templatePath) {
        return &dynamic_cast<T&>(load(state, templatePath));
    }

    void enterState(GameModeState& state);  // one that is still loading shows when it has loaded
    void exitState();
    void afterLoad() override;

protected:
    void onViewWake() override;
    virtual void onEnterState() = 0;
    virtual void onExitState() = 0;

    Ref<GameModeState> gameState;

private:
    static BaseGameStateUI& load(const GameModeState& state, const char* templatePath);
    void showState();
    void setOn(bool isOn);

    Ref<Animator> animator;  // without one the object itself is switched
    bool pendingEnterState = false;
    int entries = 0;
};

struct PreShotMessage {
    enum class MessageType { none, preDetermined, readySetGo, closestToPin, timesUp };
    PreShotMessage() = default;
    PreShotMessage(MessageType type, std::string message)
        : messageType(type), message(std::move(message)), holdTime(0) {}

    MessageType messageType = MessageType::none;
    std::string message;
    float holdTime = 3;              // in seconds; with 0 it stays until the state is left
    Ref<Text> externalMessageField;  // of another screen, to write into

    void reset() { *this = {}; }
    bool hasMessage() const { return !message.empty(); }
};

// A state that wants to know when its message has played.
class IStateUIDone {
public:
    virtual ~IStateUIDone() = default;
    virtual void uiDone() = 0;
};

// A few large words that pop up over the table.
class PreAimStateUI : public BaseGameStateUI {
public:
    static void describe(TypeDescription<PreAimStateUI>& type);
    static constexpr float SHOW_HIDE_MESSAGE_LENGTH = 0.3f;

    PreShotMessage preShotMessage;  // for the next entry, which uses it up

    using UIView::hide;
    using UIView::show;
    void show(ViewPromise showPromise) override;
    void hide(ViewPromise hidePromise) override;

protected:
    void onViewWake() override;
    void onEnterState() override {}
    void onExitState() override;

private:
    void chooseWords();
    Task<> playMessage();
    Task<> showMessage(std::string words, Ref<AnimationAudioPlayer> sound);
    Task<> hideMessage();
    Task<> hold(float seconds);
    Task<> scaleTo(float scale);
    void fade(Text& text, float alpha, float seconds, float delay = 0);
    void reportDone();

    Ref<Text> preAimMessage, tieBreakerMessage;
    Ref<AnimationAudioPlayer> goAudio, timerExpiredAudio, shotTextAudio;
    Ref<Text> textField;  // the one that is written into
};
