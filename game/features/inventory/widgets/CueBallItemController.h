// The card of a cue ball, as the store shows it: inventory/CueBallCard. It follows purchases of its ball.
#pragma once
#include <memory>

#include "engine/async/Promise.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"

struct CueBallProgressionItem;
struct InventoryCueBall;
class RarityColor;
class TavButton;
class TavToggle;
class Text;
class ToggleGroup;
class WebImage;

// What all cards of a cue ball have: its picture, name and colour, and a count.
class CueBallFace : public Component {
public:
    static void describe(TypeDescription<CueBallFace>& type);
    const std::shared_ptr<CueBallProgressionItem>& progressionItem() const { return cueBall; }

protected:
    // Resolves with whether there is a picture; that of the ball which it shows already isn't loaded again.
    Promise<bool> showCueBall(std::shared_ptr<CueBallProgressionItem> item);
    void showCount(int quantity);
    void onWake() override;
    virtual void onPurchased() {}

    Ref<Text> itemTitle, countField;

private:
    Ref<WebImage> itemImage;
    Ref<RarityColor> rarityColor;
    std::shared_ptr<CueBallProgressionItem> cueBall;
};

class CueBallItemController : public CueBallFace {
public:
    static void describe(TypeDescription<CueBallItemController>& type);
    Event<CueBallItemController&> OnEquipped, OnClicked;

    void setProgressionItem(std::shared_ptr<CueBallProgressionItem> item, int cueBallQuantity);
    void setInventoryData(std::shared_ptr<InventoryCueBall> owned);
    const std::shared_ptr<InventoryCueBall>& inventoryCueBall() const { return shownBall; }
    void updateCueBall();  // from the inventory, if he has it
    bool selected() const;
    void setSelected(bool isSelected);
    void setToggleGroup(ToggleGroup* toggleGroup);
    void invokeOnClicked() { OnClicked.raise(*this); }

protected:
    void onPurchased() override { updateCueBall(); }

private:
    Ref<TavButton> buyButton;  // shown when he has run out
    Ref<Object> selectedObject;
    Ref<TavToggle> toggle;
    std::shared_ptr<InventoryCueBall> shownBall;
};
