// Browses all cue balls, as a grid or a carousel, and equips one. It is a modal, and a tab of the inventory.
#pragma once
#include "game/ui/framework/views/UIScreen.h"

class CueBallAttributesController;
class CueBallItemModel;
struct CueBallProgressionItem;
class Looks;
class SortAndFilterWidget;
class TavButton;
class TavGeneralScrollAdapter;
class TavGeneralScrollSnap;

class CueBallEquipModalController : public UIScreen {
public:
    static void describe(TypeDescription<CueBallEquipModalController>& type);
    static constexpr int GRID_PAGE_SIZE = 10;
    using CueBall = std::shared_ptr<CueBallProgressionItem>;

    // The balls that the choices let through, in their order. In a match the ball in use is listed even if none is
    // left.
    static std::vector<CueBall> getSortedCueBallList(const SortAndFilterWidget& choices, const std::string& ballInPlay);

    void afterLoad() override;
    void afterUnload() override;

    void onEquip() { equip().forget(); }
    void onPurchase();
    void setGridView(bool enabled);
    void toggleGridView() { setGridView(!isInGridView); }
    void updateButtonStates();

private:
    void setupChoices();
    void follow();
    void setupLists(bool startsAtEquipped);
    void select(int index);
    void scrollToSelection();
    void handleTap(int index);
    void handleCarouselIndex(int index);
    void redraw();
    Task<> equip();
    void dismissIfAsked();

    Ref<CueBallAttributesController> cueBallAttributes;
    Ref<TavButton> equipButton, buyButton;
    Ref<TavGeneralScrollAdapter> carouselAdapter, gridAdapter;
    Ref<TavGeneralScrollSnap> carouselScrollSnap;
    Ref<SortAndFilterWidget> sortAndFilterWidget;
    Ref<Looks> looks;  // carousel, empty, tagged
    bool dismissOnEquip = true, isInGridView = true;

    std::vector<std::shared_ptr<CueBallItemModel>> items;
    CueBall selectedCueBall;
    int selectedIndex = 0;
    bool isEquipping = false;
};
