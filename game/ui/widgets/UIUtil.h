// Small chores of the game's screens; most of them are the toolkit's.
#pragma once
#include <optional>

#include "game/online/models/ModelEnums.h"
#include "game/ui/toolkit/ToolkitUtil.h"

class ListViewItemData;
template<class T>
class Task;
struct Sprite;

namespace UIUtil {

using UITools::UIUtil::getMeanVector;
using UITools::UIUtil::isInBetween;
using UITools::UIUtil::isViewportPointVisible;
using UITools::UIUtil::resetTransform;
using UITools::UIUtil::tweenAnchoredSize;
using UITools::UIUtil::tweenBetweenValues;
using UITools::UIUtil::tweenBetweenValuesOrdinal;

constexpr int longBalance = 8;  // characters

// Grouped digits while those are fewer than `bigAfterNumCharacters` characters, else 1.23M: how balances are written.
std::string amountText(std::int64_t amount, int bigAfterNumCharacters = longBalance);
// `format` gets the amount's text as {0}.
Tween tweenBetweenValuesWithRounding(std::int64_t fromVal, std::int64_t toVal, float duration, Text& field,
                                     std::string format = "{0}", int bigAfterNumCharacters = longBalance);

// The list lays its rows out anew at each step. It ends with the owner.
Tween tweenListItemSize(const Owner& owner, float fromVal, float toVal, float duration,
                        std::shared_ptr<ListViewItemData> itemData);

// Through the cache of downloaded pictures. Fails when there is none.
Task<std::shared_ptr<Sprite>> loadSprite(std::string imageUrl);

// None for real money and the limit of tickets.
std::optional<std::string> getLocalizedCurrencyName(CurrencyType currencyType);

}  // namespace UIUtil
