// The part of the currency bar for the four lesser currencies. The one that the player chose is always there; a tap
// unfolds the others, and a tap on one of those makes it his choice.
#pragma once
#include <optional>

#include "engine/async/Promise.h"
#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ref.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"
#include "game/online/models/ModelEnums.h"

class CurrencySpawnerController;
class Image;
class RectTransform;
class Text;

class CurrencyCustomizerWidgetItem : public Component {
public:
    static void describe(TypeDescription<CurrencyCustomizerWidgetItem>& type);

    void setData(CurrencyType type, std::int64_t amount);
    void updateAmount(std::int64_t amount);  // counts there
    void onClicked();

    Promise<> playGain(RectTransform* origin, std::int64_t value);
    void cancelGain();  // shows the amount at once
    bool isGaining() const;

private:
    Ref<Image> currencyImage, currencySpawnerImage;
    Ref<Text> currencyAmount;
    Ref<CurrencySpawnerController> currencySpawner;
    std::optional<std::int64_t> currentAmount;
    CurrencyType currencyType{};
    Tween counting;
};

class CurrencyCustomizerWidgetController : public Component {
public:
    static void describe(TypeDescription<CurrencyCustomizerWidgetController>& type);

    Event<> onShow, onHide, onShowScrim, onHideScrim;

    void updateCurrenciesUI();
    // A currency that is folded away is shown for as long as its icons fly.
    Promise<> animateCurrencyUI(RectTransform* origin, std::int64_t value, CurrencyType currencyType);
    void cancelCurrencyUI(CurrencyType currencyType);
    CurrencyCustomizerWidgetItem* getCurrencyCustomizerWidgetItem(CurrencyType currencyType) const;

    bool isOn() const { return isUnfolded; }
    void onClicked() { isUnfolded ? hide() : show(false); }
    void show(bool withoutScrim);
    void hide();
    void setNewSelectedItem(CurrencyType currencyType);

protected:
    void onFirstFrame() override { init(); }

private:
    void init();
    void addCurrency(CurrencyType currencyType);
    Task<> playGain(Ref<RectTransform> origin, std::int64_t value, CurrencyType currencyType);

    Ref<CurrencyCustomizerWidgetItem> selectedItem, itemTemplate;
    Ref<Object> content;
    OrderedMap<CurrencyType, Ref<CurrencyCustomizerWidgetItem>> items;
    bool isUnfolded = false;
    int gainsUnderWay = 0;
};
