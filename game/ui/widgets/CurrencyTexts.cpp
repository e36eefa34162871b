/*
 * Builds a price text in steps: the currency gives a sprite name, the name a tag, and the tag
 * follows the formatted amount. An empty name is passed along to mean that there is no icon.
 */
#include "game/ui/widgets/CurrencyTexts.h"

#include "engine/data/NumberText.h"
#include "game/core/text/LocManager.h"

std::string getSpriteNameByCurrencyType(CurrencyType currency) {
    switch (currency) {
        case CurrencyType::Premium:
            return "gems";
        case CurrencyType::Virtual:
            return "coins";
        case CurrencyType::Tickets:
            return "tickets";
        case CurrencyType::TicketsH2H:
            return "tokens_h2h";
        case CurrencyType::TicketsBattle:
            return "tokens_royale";
        case CurrencyType::TicketsTournament:
            return "tokens_tournament";
        default:
            return {};
    }
}

std::string getSpriteTagByCurrencyType(CurrencyType currency) {
    const std::string name = getSpriteNameByCurrencyType(currency);
    return name.empty() ? name : "<sprite name=\"" + name + "\">";
}

std::string getCurrencyText(const CurrencyPrice& cost, const std::string& realMoneyLabel) {
    // Checked before the currency, so a real-money price of zero is free too and needs no label.
    if (cost.price <= 0) return localized("common.free");
    if (cost.currency == CurrencyType::RealMoney) return realMoneyLabel.empty() ? "???" : realMoneyLabel;
    // 1500 in Premium gives the number, a space and the gems tag; LuckyShots has no sprite name
    // and gives the number alone.
    const std::string amount = formatNumber(double{cost.price}, "N0"), icon = getSpriteTagByCurrencyType(cost.currency);
    return icon.empty() ? amount : amount + ' ' + icon;
}
