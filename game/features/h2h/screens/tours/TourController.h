// A strip with a card for each tour of one kind. A tour that has opened since the last visit is first shown closed, and
// opens when the strip has scrolled to it.
#pragma once
#include <vector>

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "game/features/h2h/api/H2HLoadData.h"
#include "game/ui/framework/locks/InputLock.h"

class Looks;
class PageSnapper;
class ScrollView;
class TavButton;
class Template;
class Text;
class TourCardCommonFront;

class TourController : public Component {
public:
    static void describe(TypeDescription<TourController>& type);
    static constexpr const char* TOUR_SCREEN_LOCK = "tour_screen_lock";

    // The tour to show first counts only if it is of this kind.
    virtual void initialize(const TourSelectLoadData& loadData);
    void showTours();  // its tab has come into view
    void setScrollActivity(bool enable);
    bool CheckDoingUnlockCelebration() const { return doUnlockCelebration; }
    TavButton* getTourOneEnterButton() const;

protected:
    TourController(TourType tourType, const char* highestUnlockTourKey)
        : tourType(tourType), highestUnlockTourKey(highestUnlockTourKey) {}

private:
    using Tours = std::vector<std::shared_ptr<H2HConfigItem>>;

    Tours toursOnOffer(bool isFriend) const;
    static int countOpen(const Tours& tours);
    int celebratedSoFar();
    void storeCelebrated(int tour);
    void addCard(const std::shared_ptr<H2HConfigItem>& tour, const std::optional<std::string>& friendUserId);
    void showPage(int page);
    void scrollToFinished();

    const TourType tourType;
    const char* const highestUnlockTourKey;
    std::shared_ptr<Template> tourCardTemplate, pageDotTemplate;
    Ref<ScrollView> scrollRect;
    Ref<PageSnapper> horizontalSnap;
    std::vector<Ref<TourCardCommonFront>> cards;
    int realHighestTourUnlocked = 0, firstPage = 0;
    bool doUnlockCelebration = false, isScrollingToNewTour = false;
    InputLock celebrationLock;
};

class FastBreakTourController : public TourController {
public:
    static void describe(TypeDescription<FastBreakTourController>& type);
    FastBreakTourController() : TourController(TourType::fastbreak, "highestFastBreakUnlockedTour") {}
};

// Also shows on its tab whether the game itself still waits for trophies.
class EightBallTourController : public TourController {
public:
    static void describe(TypeDescription<EightBallTourController>& type);
    static constexpr const char* EIGHT_BALL_MODE_UNLOCKED = "MODE.EIGHT_BALL_MODE_UNLOCKED";
    EightBallTourController() : TourController(TourType::eightball, "highestUnlockedTour") {}

    Event<> unlock8ball;

    void initialize(const TourSelectLoadData& loadData) override;

private:
    Ref<Looks> tab;
    Ref<Object> eightBallNewBadge;
    Ref<Text> trophyUnlockRequirementTextField;
};
