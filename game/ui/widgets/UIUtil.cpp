/*
 * Writes balances in full or shortened, counts a label from one amount to another in the same
 * style, names currencies, and makes sprites of downloaded pictures.
 */
#include "game/ui/widgets/UIUtil.h"

#include "engine/canvas/Text.h"
#include "engine/data/Culture.h"
#include "engine/data/NumberText.h"
#include "engine/data/Utf.h"
#include "engine/graphics/Sprite.h"
#include "engine/types/EnumName.h"
#include "game/core/text/LocManager.h"
#include "game/core/text/NumberExtensions.h"
#include "game/online/assets/AssetManager.h"

std::string UIUtil::amountText(std::int64_t amount, int bigAfterNumCharacters) {
    const std::string whole = localizedNumber(amount);
    // The length includes the separators. With comma grouping and a limit of 8, 999,999 has seven
    // characters and stays whole, while 1,234,567 has nine and is shortened.
    return static_cast<int>(utf16Length(whole)) < bigAfterNumCharacters ? whole : toBigRounded(amount, "N1");
}

Tween UIUtil::tweenBetweenValuesWithRounding(std::int64_t fromVal, std::int64_t toVal, float duration, Text& field,
                                             std::string format, int bigAfterNumCharacters) {
    // Format and limit are captured by value, because the tween goes on calling this after the
    // function has returned.
    const auto show = [format, bigAfterNumCharacters](Text& label, std::int64_t value) {
        label.setText(formatText(format, amountText(value, bigAfterNumCharacters)));
    };
    return tweenFrom(field, fromVal, toVal, duration, show);
}

std::optional<std::string> UIUtil::getLocalizedCurrencyName(CurrencyType currencyType) {
    using enum CurrencyType;
    if (currencyType == RealMoney || currencyType == TicketMax) return std::nullopt;
    if (currencyType == Premium) return localized("base.cash-currency");
    // Virtual has a text key of its own; the remaining currencies use their enum name in lower
    // case after "base.".
    return localized(currencyType == Virtual ? "base.coins" : "base." + toLower(enumName(currencyType)));
}

Task<std::shared_ptr<Sprite>> UIUtil::loadSprite(std::string imageUrl) {
    const auto texture = co_await AssetManager::instance()->loadTexture(imageUrl);
    // A null texture becomes an exception, so the caller's task fails and doesn't go on without a
    // picture.
    if (!texture) throw NonFatalException("There is no picture at " + imageUrl);
    co_return Sprite::of(texture);
}
