// The two faces of a tour's card: what is at stake there, and its rules and rewards. One card serves both kinds of
// game.
#pragma once
#include <memory>

#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "engine/base/Ref.h"
#include "engine/scene/Component.h"

class BulletPointUIElement;
class Image;
class Looks;
class Slider;
class TavButton;
class Text;
class WebImage;
struct CueProgressionItem;
struct H2HConfigItem;
struct TableItem;

class TourCardCommonFront : public Component {
public:
    static void describe(TypeDescription<TourCardCommonFront>& type);
    static std::string getDescriptionText(const H2HConfigItem& config);

    Event<> startUnlock;

    void setData(std::shared_ptr<H2HConfigItem> tour, bool isUnlocked, bool isFriend);
    // Counted in cards from the one in the middle. The pictures are loaded when it comes near.
    void setDistance(int cards);
    void unlock();
    TavButton* GetEnterButtonTavButton() const;

private:
    void showStakes();
    Task<> loadPicture(Ref<Image> image, std::string path);

    Ref<Looks> looks;
    Ref<Image> scene, tourLogo;
    Ref<Text> tourNumber, tourTitle, description, unlockText, trophies;
    Ref<Text> winValue, looseValue, prizeValue, entryFeeCoins, entryFeeTokens;
    Ref<TavButton> enterButton;
    Ref<Slider> progressBar;
    std::shared_ptr<H2HConfigItem> config;
    bool isFriendTourSelection = false, hasPictures = false;
};

class TourCuePrizeUIElement : public Component {
public:
    static void describe(TypeDescription<TourCuePrizeUIElement>& type);
    void setData(const CueProgressionItem& cue);

private:
    Ref<Text> rarityLabel, cueNameLabel;
    Ref<WebImage> cueImage;
};

class TourTableUIElement : public Component {
public:
    static void describe(TypeDescription<TourTableUIElement>& type);
    void setData(const TableItem& table);

private:
    Ref<Text> rewardTableName;
    Ref<WebImage> tableImage;
};

// Made when its card is first turned over.
class TourCardBack : public Component {
public:
    static void describe(TypeDescription<TourCardBack>& type);
    void setData(const H2HConfigItem& tour);

private:
    void addRules(const std::string& section, int tour, const std::string& kind);
    void addRewards(int tour);
    void showGuildPoints(const H2HConfigItem& tour);

    Ref<Text> title, guildPoints;
    Event<> onShowGuildPointsSection;
    Ref<Object> rules, emptyCueTextObject;
    Ref<Object> headingTemplate;
    Ref<BulletPointUIElement> bulletPointUIElementTemplate;
    Ref<TourCuePrizeUIElement> tourCuePrizeUIElementTemplate;
    Ref<TourTableUIElement> tourTableUIElement;
};

// Turns its card over, and back.
class TourCardFlip : public Component {
public:
    static void describe(TypeDescription<TourCardFlip>& type);
    std::shared_ptr<H2HConfigItem> config;

    void loadRulesAndRewards();
    void turn();

private:
    void swapFaces();

    std::shared_ptr<class Template> backTemplate;
    Ref<Object> backHolder;
    Ref<Looks> looks;
    bool rewardInfoLoaded = false;
};
