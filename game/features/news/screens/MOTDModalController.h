// Messages of the day as slides, which go on by themselves. One that must be viewed counts as seen only when its slide
// has shown; the others as soon as the modal opens.
#pragma once
#include "engine/data/Instant.h"
#include "game/features/news/api/NewsLoadData.h"
#include "game/ui/framework/views/UIScreen.h"

class LoadingVisualHelperController;
class PageSnapper;
class Template;
class Text;
class WebImage;

class MOTDImageSlideController : public Component {
public:
    static void describe(TypeDescription<MOTDImageSlideController>& type);
    Event<> onMotdAction;

    void setData(std::shared_ptr<MOTDMessageItem> motd);
    void handleButtonClick() { onMotdAction.raise(); }

private:
    void updateTimeRemaining();

    Ref<WebImage> webImage;
    Ref<Text> headerText, slideText, timerText, buttonText;
    Ref<Object> timerContainer, button;
    Ref<LoadingVisualHelperController> loadingSpinner;
    std::shared_ptr<MOTDMessageItem> motdData;
};

// Beside a snapper: keeps a dot for each page, and goes round from the last page to the first.
class HorizontalScrollSnapPaginationHelper : public Component {
public:
    static void describe(TypeDescription<HorizontalScrollSnapPaginationHelper>& type);

    PageSnapper& snapper() const;
    void addChild(Object& child);
    void scrollToNextScreen() { turn(1); }
    void scrollToPreviousScreen() { turn(-1); }

private:
    void turn(int by);
    std::shared_ptr<Template> paginationTemplate;
};

class MOTDModalController : public UIScreen {
public:
    static void describe(TypeDescription<MOTDModalController>& type);
    using LoadData = MOTDLoadData;
    static constexpr float secondsASlide = 5;

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void afterLoad() override;
    void didShow() override;
    void beginUnload(ViewPromise unloadPromise) override;

protected:
    void onFrame() override;

private:
    void addItemToSlider(int index);
    void handleOnItemSnapped(int index);
    void handleMOTDAction(int index);
    void sendMOTDAnalyticsData(int index, const char* action) const;

    std::shared_ptr<Template> motdSlideItemTemplate;
    Ref<HorizontalScrollSnapPaginationHelper> horizontalScrollSnapHelper;
    Ref<Object> navButtonsContainer;

    std::vector<std::shared_ptr<MOTDMessageItem>> motds;
    std::vector<std::string> viewedSlideIds;  // of those that must be viewed
    std::optional<double> nextAutoTime;       // none while the slides move
    double loadedAt = 0;
    int currentIndex = 0;
    bool wasAutomaticAction = true, hasBeenSelected = false;
};
