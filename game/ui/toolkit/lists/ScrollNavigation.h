// What makes a list a carousel: a selected item, dots, next and previous buttons; and things that follow a scroll view.
#pragma once
#include "engine/async/Promise.h"
#include "engine/canvas/Snappers.h"
#include "engine/data/Instant.h"
#include "game/ui/toolkit/ShaderAnimationPool.h"

class Button;
class RawImage;
class TavGeneralScrollAdapter;
class TavToggle;

enum class AutoScrollType { NONE, INCREMENT, DECREMENT };

// Beside a `TavGeneralScrollAdapter`: the item in the middle is the selected one.
class TavGeneralScrollSnap : public ListSnapper {
public:
    static void describe(TypeDescription<TavGeneralScrollSnap>& type);
    Event<int> onSelectedIndexChangedEvent;  // also when the list has another length
    int scrollSnapSpeedInSeconds = 5;

    Promise<> GotoIndex(int index, bool instant = false);  // rejected while another one runs
    void ScrollToNextItem(AutoScrollType type);            // round from one end to the other
    void ScrollToNext() { ScrollToNextItem(AutoScrollType::INCREMENT); }
    void ScrollToPrevious() { ScrollToNextItem(AutoScrollType::DECREMENT); }
    bool DidReachExtremity(AutoScrollType type) const;

    // Moves on whenever nothing has changed for so long, tested once a second.
    void StartAutoScroll(AutoScrollType type, int secondsUntilScroll);
    void StartAutoScroll(AutoScrollType type) { StartAutoScroll(type, scrollSnapSpeedInSeconds); }
    void PauseAutoScroll() { autoScrollActive = false; }
    void ResumeAutoScroll() { autoScrollActive = true; }

    int GetSelectedIndex() const { return middleItem(); }
    int GetCurrentSnappedIndex() const { return currentSnappedIndex; }
    int GetItemsCount() const;
    int lastItemIndex() const { return GetItemsCount() - 1; }
    void OnEquipSelectedAndUpdate();
    void onUnEquipSelectedAndUpdate();

protected:
    void onWake() override;
    void onEnabled() override { resetItemChangeTime(); }

private:
    void onPositionChanged();
    void onPing();
    void resetItemChangeTime();

    Ref<TavGeneralScrollAdapter> adapter;
    int currentSnappedIndex = -1, previousListSize = -1, lastSeenUpdateSnapIndex = 0;
    AutoScrollType scrollType = AutoScrollType::NONE;
    bool gotoIndexLock = false, autoScrollActive = false;
    Instant nextItemChangeTime;
};

// A dot for each item of the snap on its object; a tap goes there. With fewer than two they are hidden.
class TavGeneralScrollPagination : public Component {
public:
    static void describe(TypeDescription<TavGeneralScrollPagination>& type);
    Ref<TavToggle> paginationTemplate;
    Ref<Object> paginationParent;
    void GotoIndex(int index);

protected:
    void onFrame() override;

private:
    void fitDots(int count);
    std::vector<Ref<TavToggle>> dots;
    std::optional<int> goal;  // its dot is on while the list is on its way there
};

// The events tell whether there is an item in that direction: at first, and whenever that changes.
class TavGeneralScrollButtonNavigation : public Component {
public:
    static void describe(TypeDescription<TavGeneralScrollButtonNavigation>& type);
    Ref<Button> nextButton, prevButton;
    Event<> onNextOn, onNextOff, onPrevOn, onPrevOff;

protected:
    void onFirstFrame() override;

private:
    void update(const TavGeneralScrollSnap& snap);
    std::optional<bool> isNextOn, isPrevOn;
};

// Scrolls the list on its object whenever an animation changes the index.
class TavGeneralScrollTo : public Component {
public:
    static void describe(TypeDescription<TavGeneralScrollTo>& type);
    int scrollToIndex = -1;
    bool makeScrollToRequest = false;

protected:
    void onFirstFrame() override { lastScrollToIndex = scrollToIndex; }
    void onFrame() override;

private:
    int lastScrollToIndex = -1;
};

class ScrollSnapScrollToPage : public Component {
public:
    static void describe(TypeDescription<ScrollSnapScrollToPage>& type);
    Ref<PageSnapper> horizontalScrollSnap;
    int scrollToPage = 0;
    void ScrollToPage() { horizontalScrollSnap->goToPage(scrollToPage); }
    void Enable() { horizontalScrollSnap->setEnabled(true); }
};

// Shifts a picture's texture with a scroll view's normalised position.
class ScrollPositionToRawImageUV : public BasePooledUIShaderAnimationController {
public:
    static void describe(TypeDescription<ScrollPositionToRawImageUV>& type);
    Ref<ScrollView> scrollRect;
    Axis scrollDirection = Axis::vertical;
    Ref<RawImage> rawImage;
    Axis uvAxis = Axis::horizontal;
    float multiplier = 1;
    Vec4 getPoolValue(PooledShaderValueType type) const override;

protected:
    void onFrame() override;

private:
    Rect wantedPart() const;
};

enum class RotationAxes { x, y, z };

class ScrollPositionToTransformRotation : public Component {
public:
    static void describe(TypeDescription<ScrollPositionToTransformRotation>& type);
    Ref<ScrollView> scrollRect;
    Axis scrollDirection = Axis::vertical;
    Ref<Transform> rotateTransform;
    RotationAxes rotateAxis = RotationAxes::x;  // about x it turns the other way
    float maxRotation = 360;

protected:
    void onWake() override { onFrame(); }
    void onFrame() override;

private:
    std::optional<float> lastRotation;
    Vec3 angles;  // kept, since a transform may read the same turn as other angles
};
