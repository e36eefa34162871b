// The modals that explain a reward before it is won: a case, shards of a table, an amount of a currency.
#pragma once
#include "game/online/models/ModelEnums.h"
#include "game/ui/framework/views/UIScreen.h"

class Image;
class Text;
class WebImage;

// What a case of a tour can hold, and how likely that is.
class CaseAttributeDistributionUI : public Component {
public:
    static void describe(TypeDescription<CaseAttributeDistributionUI>& type);
    void setData(BagType bagType, int tour, bool isStoreBag);

private:
    Ref<Text> virtualQuantity, premiumQuantity, pointsQuantity, guildPointsQuantity, cueBallsQuantity, cueQuantity;
    Ref<Text> cueCommonCardQuantity, cueRareCardQuantity, cueEpicCardQuantity, tableQuantity, tableBonusQuantity;
    Ref<Object> tableQuantityParent, tableBonusQuantityParent, pointsRow, guildPointsRow;
};

// Opened with a `MysteryBagInfoLoadData`.
class MysteryBagInfoController : public UIScreen {
public:
    static void describe(TypeDescription<MysteryBagInfoController>& type);
    void afterLoad() override;

private:
    Ref<WebImage> caseImage;
    Ref<Text> caseName, tourNumber;
    Ref<CaseAttributeDistributionUI> caseAttributeDistributionUI;
};

// Opened with a `TableInfoLoadData`.
class TableInfoController : public UIScreen {
public:
    static void describe(TypeDescription<TableInfoController>& type);
    void afterLoad() override;

private:
    Ref<WebImage> itemImage;
    Ref<Text> itemName, itemAmount;
};

// Opened with a `CurrencyInfoLoadData`.
class CurrencyInfoController : public UIScreen {
public:
    static void describe(TypeDescription<CurrencyInfoController>& type);
    void afterLoad() override;

private:
    Ref<Image> itemImage;
    Ref<Text> itemName, itemAmount;
};
