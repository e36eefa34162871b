// Texts that run sideways: an endless strip, content that slides by again and again, and a ticker of messages.
#pragma once
#include <string>
#include <vector>

#include "engine/canvas/PointerEvents.h"
#include "engine/motion/Tween.h"
#include "engine/scene/RectTransform.h"

class ScrollView;
class Text;

class MarqueeItem : public Component {
public:
    static void describe(TypeDescription<MarqueeItem>& type);
    Ref<Text> textField;
    void setData(std::string fieldString);
};

enum class MarqueeDirection { LEFT, RIGHT };

// On a row of equal items: it moves, and jumps back by one item. There must be enough of them to hide the jump.
class MarqueeScroll : public Component {
public:
    static void describe(TypeDescription<MarqueeScroll>& type);
    MarqueeDirection direction = MarqueeDirection::LEFT;
    Ref<MarqueeItem> marqueeItemTemplate;
    float scrollSpeed = 20;

    MarqueeItem& addItem();
    MarqueeItem& addItem(std::string itemString);
    void clearItems();
    const std::vector<Ref<MarqueeItem>>& getItems() const { return items; }

protected:
    void onFrame() override;

private:
    std::vector<Ref<MarqueeItem>> items;
    float itemSize = 0;
};

// The content of a scroll view slides out to the left, in real time, waits and starts again. A finger holds it.
class MarqueeRun : public Component, public BeginDragHandler, public DragHandler, public EndDragHandler {
public:
    static void describe(TypeDescription<MarqueeRun>& type);
    float scrollSpeed = 30, startDelaySeconds = 2, refreshDelaySeconds = 2;

    void pause() { isPaused = true; }
    virtual void play(bool restart);

    void onBeginDrag(PointerEvent&) override { dragging = true; }
    void onDrag(PointerEvent&) override { dragging = true; }
    void onEndDrag(PointerEvent&) override { dragging = false; }

protected:
    virtual ScrollView& scrollView() const = 0;
    virtual void reset() = 0;  // begins a run
    virtual void onRunEnded() {}
    void startOnce();  // after the start delay, unless it has started
    void cleanup();
    void setContentX(float x) const;
    void onFirstFrame() override;
    void onFrame() override;
    void onDisabled() override;

    bool moving = false, isPaused = false;

private:
    void resetAfter(float seconds);
    Tween currentTween;
    bool hasStarted = false, dragging = false;
};

// Beside the scroll view. It starts as soon as it has items.
class MarqueeScrollDrag : public MarqueeRun {
public:
    static void describe(TypeDescription<MarqueeScrollDrag>& type);
    Ref<MarqueeItem> marqueeItemTemplate;
    bool startAtEnd = true;  // beyond the right edge, else at the left one

    const std::vector<Ref<MarqueeItem>>& items() const { return ownItems; }
    void setItems(std::vector<Ref<MarqueeItem>> items);
    MarqueeItem& addItem();
    void reset() override;

protected:
    ScrollView& scrollView() const override;
    void onFrame() override;

private:
    std::vector<Ref<MarqueeItem>> ownItems;
};

struct MarqueTextData {
    MarqueTextData() = default;
    explicit MarqueTextData(std::string body) : body(std::move(body)) {}
    MarqueTextData(std::string header, std::string body) : header(std::move(header)), body(std::move(body)) {}
    std::string header, body;
};

// Shows its messages in turn. The content must be as wide as the text, as a size fitter makes it.
class MarqueText : public MarqueeRun {
public:
    MarqueText() { startDelaySeconds = 6; }
    static void describe(TypeDescription<MarqueText>& type);
    Ref<ScrollView> messageScrollRect;
    Ref<Text> marqueHeaderField, marqueTextField;
    Event<const MarqueTextData&> onMessageInView;  // at the start of its run

    // A run that is going on ends first; no messages stop the ticker.
    void setMessages(std::vector<MarqueTextData> messages);
    void play(bool restart) override;  // restarts with the first message, at once
    void stop();                       // pauses with the text at the left edge
    bool fits() const;                 // the message in view has room without running
    int getCurrentMessageIndex() const { return currentMessage; }
    MarqueTextData getCurrentMessageData() const;  // an empty one without messages

protected:
    ScrollView& scrollView() const override { return *messageScrollRect; }
    void onEnabled() override;
    void reset() override;
    void onRunEnded() override;

private:
    std::vector<MarqueTextData> messages;
    int currentMessage = 0;
};
