// Prices in the game's own currencies, as words with the currency's icon in them.
#pragma once
#include <string>

#include "game/online/models/CurrencyPrice.h"

// Both are empty for a currency without an inline icon.
std::string getSpriteNameByCurrencyType(CurrencyType currency);
std::string getSpriteTagByCurrencyType(CurrencyType currency);

// "Free", or "1,500" and the icon. Only the store knows a price in real money: without its label that is "???".
std::string getCurrencyText(const CurrencyPrice& cost, const std::string& realMoneyLabel = {});
