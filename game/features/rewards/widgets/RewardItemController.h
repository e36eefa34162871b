// A cell of a list of rewards that aren't won yet, as in `views/RewardItem`: a name, an amount and a picture. One that
// shows a line of a store offer, and has a button, tells more at a tap.
#pragma once
#include <functional>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"
#include "game/online/models/StoreItemDefn.h"
#include "game/online/models/TableBonusProgressionItem.h"

class Animator;
class Text;
class WebImage;
struct RewardItem;

class RewardItemController : public Component {
public:
    using ItemInfo = StoreItemDefn::MetaData::ItemInfo;
    static void describe(TypeDescription<RewardItemController>& type);

    void setData(const ItemInfo& info);
    void setData(const RewardItem& item);  // its case, or else its first currency
    void setData(const TableBonusProgressionItem::RewardWeightInfo& weight);

    void setCaseReward(BagType bagType);
    void setCurrencyReward(CurrencyType currency, int amount);
    void setPremiumReward(int amount) { setCurrencyReward(CurrencyType::Premium, amount); }
    void setCoinReward(int amount) { setCurrencyReward(CurrencyType::Virtual, amount); }
    void setTicketReward(int amount) { setCurrencyReward(CurrencyType::Tickets, amount); }
    void setTicketH2HReward(int amount) { setCurrencyReward(CurrencyType::TicketsH2H, amount); }
    void setRewardSeasonPointsReward(int amount) { setCurrencyReward(CurrencyType::RewardSeasonPoints, amount); }
    void setCheckpointChallengeTokenReward(int amount) {
        setCurrencyReward(CurrencyType::CheckpointChallengeToken, amount);
    }
    void setLuckyShotReward(int amount) { setCurrencyReward(CurrencyType::LuckyShots, amount); }

    void setActive(bool isActive);
    void setItemNameColor(Color color);
    void setItemAmountColor(Color color);

    // Each opens the modal that explains such a reward.
    static void onCurrencyClicked(CurrencyType currencyType, int amount);
    static void onCueBallClicked(const std::string& cueBallId);
    static void onTableClicked(const std::string& tableId, std::int64_t amount);
    static void onBagClicked(BagType bagType, int tour);

    static std::string storeNameOf(CurrencyType currency);

protected:
    void onWake() override;

private:
    void showCueBall(const ItemInfo& info);
    void showTable(const ItemInfo& info);
    void showStoreCase(const ItemInfo& info);

    Ref<Animator> animator;
    Ref<Text> itemNameField, itemAmountField;  // the name may be left out
    Ref<WebImage> itemImage;
    std::function<void()> tapAction;
};
