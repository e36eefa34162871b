// One of the things that a reward holds, as a card shows it.
#pragma once
#include <optional>
#include <variant>

#include "engine/math/Color.h"
#include "game/features/rewards/api/IReward.h"
#include "game/online/models/RewardedItem.h"

struct RewardPart {
    struct Currency {
        CurrencyType type{};
        int count = 0;
    };
    // Becomes a reward when the player has watched a video.
    struct Prize {
        std::string mysteryRewardId;
        int count = 0;
    };
    // The cards or shards that he has, these among them, and what the next step takes.
    struct Progress {
        std::int64_t owned = 0, needed = 0;
    };

    std::variant<Currency, CueCardPack, CueBallCardPack, TablePack, Prize> content;

    // Currencies, cues, cue balls, tables, and the prize last.
    static std::vector<RewardPart> allOf(const RewardedItem& item);

    template<class T>
    const T* as() const {
        return std::get_if<T>(&content);
    }
    std::int64_t count() const;
    std::string name() const;
    std::optional<CardType> rarity() const;  // of cues and cue balls
    Color color() const;
    PromisedSprite picture() const;
    std::optional<Progress> progress() const;  // none where nothing is collected
    // These shards are the ones that were missing.
    bool completes() const;
};
