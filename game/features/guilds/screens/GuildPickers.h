// The two pickers of the club forms: a place in the world, and a crest or a photo.
#pragma once
#include <functional>

#include "game/features/guilds/screens/GuildScreenParts.h"
#include "game/ui/framework/lists/LazyRows.h"
#include "game/ui/framework/views/UIScreen.h"

class GuildPicController;
class ImagePicker;
class TavGeneralScrollAdapter;
class Texture;

// Answers with the location's code; an empty one stands for any.
class GuildLocationSelectModalController : public UIScreen {
public:
    static void describe(TypeDescription<GuildLocationSelectModalController>& type);
    struct LoadData {
        std::string clubLocation;
        bool showAnyOption = false;
    };

    Event<bool> onCanSave;

    void afterLoad() override;
    const std::string& getSelectedClubLocation() const { return selectedClubLocation; }
    void setSelectedClubLocation(std::string location);
    void onSaveBtn() { dismissWith(selectedClubLocation); }

private:
    Ref<TavGeneralScrollAdapter> adapter;
    std::string selectedClubLocation;
};

// `onLocationSaved` runs only when the player has saved a choice.
void pickGuildLocation(const Owner& owner, GuildLocationSelectModalController::LoadData data,
                       std::function<void(const std::string&)> onLocationSaved);

class GuildLocationItem : public LazyGeneralItem {
public:
    static void describe(TypeDescription<GuildLocationItem>& type);

    Event<> onSelected, onDeselected;

    void setData(LazyGeneralItemModel& model) override;
    void onItemClicked();

private:
    Ref<GuildLocationLabel> location;
    Ref<GuildLocationSelectModalController> picker;
    std::string clubLocation;
};

// One of the two, or neither.
struct GuildLogoChoice {
    std::string stockLogoId = {};
    std::shared_ptr<Texture> texture = {};
};

class GuildLogoItem : public Component {
public:
    static void describe(TypeDescription<GuildLogoItem>& type);

    Ref<GuildPicController> logoImage;
    Event<> onSelected, onDeselected, clicked;

    void onItemClicked() { clicked.raise(); }
};

// Opened with the `GuildLogoChoice` so far, and answers with the new one.
class GuildLogoSelectModalController : public UIScreen {
public:
    static void describe(TypeDescription<GuildLogoSelectModalController>& type);

    Event<bool> onCanSave;

    void afterLoad() override;
    void onCustomClubLogoBtn();
    void onSaveLogoBtn() { dismissWith(selected); }

private:
    void select(GuildLogoChoice choice);

    Ref<GuildPicController> logoPreview;
    Ref<ImagePicker> clubCustomImagePicker;
    Ref<GuildLogoItem> itemTemplate;
    OrderedMap<std::string, Ref<GuildLogoItem>> items;  // by logo id
    GuildLogoChoice selected;
};

// An id that the game doesn't know shows the default crest.
void showGuildLogo(GuildPicController& preview, const GuildLogoChoice& choice);
