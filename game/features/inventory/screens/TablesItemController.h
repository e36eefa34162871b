// A card of the tables screen. It shows a table, a level of a table's part or a table bonus: whichever it was given
// last.
#pragma once
#include <functional>
#include <memory>
#include <optional>

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "game/online/models/ModelEnums.h"

struct CurrencyPrice;
class Looks;
class Slider;
struct TableItem;
struct TablePartsItem;
class Text;
class WebImage;

class TablesItemController : public Component {
public:
    static void describe(TypeDescription<TablesItemController>& type);

    // Set by the card's owner, one handler each, so a new one replaces the last. Through the card
    // they get, they can ask for its table, part or bonus.
    std::function<void(TablesItemController&)> onSelected, onPurchased;

    void setTableData(std::shared_ptr<TableItem> tableItem, bool isEquippedTable);
    void setPartData(std::shared_ptr<TableItem> tableItem, std::shared_ptr<TablePartsItem> partItem);
    void setBonusData(TableBonusType type);
    void updateBonusData();

    // Null until a setter has given one; a card with a part has its table too.
    const std::shared_ptr<TableItem>& table() const { return shownTable; }
    const std::shared_ptr<TablePartsItem>& part() const { return shownPart; }
    std::optional<TableBonusType> bonusType() const { return shownBonus; }
    // As of the last table or part setter or unlock(); the inventory isn't asked again.
    bool canEquip() const { return isOwned; }
    bool isEquipped() const;

    void unlock();  // before his eyes
    void setEquipped(bool value);
    void setSelected(bool value);
    void setLocked(bool isLocked);

    void select();
    void onBuyBtn();

private:
    void showProgress(bool isShown, int pieces, int needed);
    // Null takes the price off the card.
    void showPrice(const CurrencyPrice* price);
    void showCount(int count);
    void showPicture(const std::string& path);

    Ref<Looks> looks;  // equipped, chosen, closed, collecting, forSale, full, off
    Ref<Text> titleField, foundInTextField, shieldTextField, progressBarTextField, priceField, badgeCountTextField;
    Ref<WebImage> iconImage;
    Ref<Slider> progressBar;
    Event<> onUnlock;

    std::shared_ptr<TableItem> shownTable;
    std::shared_ptr<TablePartsItem> shownPart;
    std::optional<TableBonusType> shownBonus;
    // The path asked for last, against which showPicture() compares the next one.
    std::string picturePath;
    // followsInventory turns true at the first setTableData() and stays so, which keeps the card
    // to one subscription.
    bool isOwned = false, followsInventory = false;
};
