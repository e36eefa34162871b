// The rows of the store: cards on pages that are turned sideways. Rows and cards are kept from one filling to the next,
// so that a row stays on its page.
#pragma once
#include "engine/data/Instant.h"
#include "engine/scene/Component.h"
#include "game/features/season/api/RewardSeasonUserData.h"
#include "game/features/store/api/StoreServiceApi.h"

class PageSnapper;
class StoreItemController;
class Template;
class Text;
class WebImage;

class StoreSectionController : public Component {
public:
    static void describe(TypeDescription<StoreSectionController>& type);

    // A card for each item, in their order; without any the row is hidden.
    void showItems(const StoreItems& items);
    const std::vector<Ref<StoreItemController>>& getItemControllers() const { return cards; }
    // Turns to that item's page. False when the row doesn't show it.
    bool snapToItem(const std::string& storeItemId);
    int currentPage() const;
    void turnPage();  // from the last one to the first

private:
    void createItem();
    void removeLastItem();
    void updatePagination();

    std::shared_ptr<Template> itemTemplate, pageTemplate, dotTemplate;
    int itemsPerPage = 1;
    Ref<PageSnapper> pager;
    std::vector<Ref<StoreItemController>> cards;
};

// Gives each group of special offers a row, at the top of the list on whose content it stands.
class SpecialOfferSectionsController : public Component {
public:
    static void describe(TypeDescription<SpecialOfferSectionsController>& type);
    static bool canDisplaySpecialOffer(const StoreItemDefn& item, Instant now);

    void updateSpecialOffersSection(const StoreItems& storeItems);
    const std::vector<Ref<StoreSectionController>>& sections() const { return specialOfferSections; }

private:
    std::shared_ptr<Template> specialOffsersSectionTemplate;
    std::vector<Ref<StoreSectionController>> specialOfferSections;
};

// Advertises the season's pass.
class SeasonPassSectionController : public Component {
public:
    static void describe(TypeDescription<SeasonPassSectionController>& type);
    void setData(const RewardSeasonUserData::Entry& activeEntry);
    void onPurchasePass();
    void onInformational();

protected:
    void onWake() override;

private:
    void refresh();

    Ref<WebImage> backgroundLogoImage, logoImage;
    Ref<Text> timerLabel;
    Ref<Object> newTagContainer;
    std::string seasonId;
    std::optional<Instant> seasonPassTimerExpire;
};
