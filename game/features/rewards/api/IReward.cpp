/*
 * Looks up the names and pictures of rewards at the moment they are asked for; the reward itself
 * keeps only an id, a type or a pack. Cues, cue balls and tables go through catalogueRow to the
 * current game data, then through nameOf or a sprite loader. Cases and currencies need no
 * catalogue row and ask the shared helpers directly.
 */
#include "game/features/rewards/api/IReward.h"

#include "engine/graphics/Sprite.h"
#include "engine/scene/Resources.h"
#include "game/core/collections/Collections.h"
#include "game/online/Current.h"
#include "game/online/models/BagTypeUtil.h"
#include "game/online/models/CueBallProgressionItem.h"
#include "game/online/models/CueProgressionItem.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/TableItem.h"
#include "game/ui/widgets/ItemLoaders.h"
#include "game/ui/widgets/UISpriteManager.h"
#include "game/ui/widgets/UIUtil.h"

namespace {

// The member pointer picks the table, so one function serves all three catalogues. Missing game
// data and an unknown id both end in a default Row: a null pointer for balls and tables, an empty
// list for cues.
template<class Row>
Row catalogueRow(OrderedMap<std::string, Row> GlobalGameData::* rows, const std::string& id) {
    const auto data = currentGameData();
    return data ? getOrDefault((*data).*rows, id) : Row();
}

template<class Item>
std::string nameOf(const std::shared_ptr<Item>& item) {
    return item ? item->getName() : std::string();
}

}  // namespace

std::string CaseReward::bagName() const { return BagTypeUtil::getBagTypeDisplayName(bagType); }

std::string CaseReward::bagImagePath() const { return PoolUIUtil::getImagePathForCase(bagType); }

std::shared_ptr<Sprite> CaseReward::bagImage() const { return resources().load<Sprite>(bagImagePath()); }

// A currency without a localized name gives an empty string, so callers needn't handle an
// optional.
std::string CurrencyReward::currencyName() const { return UIUtil::getLocalizedCurrencyName(currencyType).value_or(""); }

std::shared_ptr<Sprite> CurrencyReward::currencyImage() const {
    return UISpriteManager::instance()->getSpriteByCurrencyType(currencyType);
}

std::shared_ptr<CueProgressionItem> CueItemReward::cueProgressionItem() const {
    // A cue's row is a list of levels, unlike the single item of a ball or table. The first entry
    // stands for the whole cue, and the list has to be tested before front() is called.
    const auto levels = catalogueRow(&GlobalGameData::cueProgressionConfig, cuePack.cue);
    return levels.empty() ? nullptr : levels.front();
}

std::string CueItemReward::cueName() const { return nameOf(cueProgressionItem()); }

std::shared_ptr<CueBallProgressionItem> CueBallItemReward::cueBallProgressionItem() const {
    return catalogueRow(&GlobalGameData::cueBallProgressionConfig, cueBallPack.cueBall);
}

std::string CueBallItemReward::cueBallName() const { return nameOf(cueBallProgressionItem()); }

std::shared_ptr<TableItem> TableItemReward::tableItem() const {
    return catalogueRow(&GlobalGameData::tables, tablePack.table);
}

std::string TableItemReward::tableName() const { return nameOf(tableItem()); }

PromisedSprite CueItemReward::promisedSprite() const {
    // The catalogue is asked before any loading starts. An unknown cue yields a promise already
    // resolved with null, so whoever awaits it gets an empty picture and not a failed load.
    return cueProgressionItem() ? PoolUIUtil::loadCueSprite(cuePack.cue) : PromisedSprite::resolved(nullptr);
}

PromisedSprite CueBallItemReward::promisedSprite() const {
    return cueBallProgressionItem() ? PoolUIUtil::loadCueBallSprite(cueBallPack.cueBall)
                                    : PromisedSprite::resolved(nullptr);
}

PromisedSprite TableItemReward::promisedSprite() const {
    // Follows the same rule as cues and balls: without a catalogue entry the loader isn't called.
    return tableItem() ? PoolUIUtil::loadTableSprite(tablePack.table) : PromisedSprite::resolved(nullptr);
}
