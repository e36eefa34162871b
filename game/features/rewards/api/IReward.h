// What one cell of rewards shows: an amount, a name and a picture. `RewardUtil` makes them. Names and pictures are
// fetched when they are asked for; of an item that the catalogue lacks they are empty.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/async/Promise.h"
#include "game/online/models/CardPacks.h"
#include "game/online/models/ModelEnums.h"

struct CueBallProgressionItem;
struct CueProgressionItem;
struct Sprite;
struct TableItem;

struct IReward {
    explicit IReward(std::string id) : id(std::move(id)) {}
    virtual ~IReward() = default;
    const std::string id;  // of the reward that it is a part of
};

using DisplayRewards = std::vector<std::shared_ptr<IReward>>;
using PromisedSprite = Promise<std::shared_ptr<Sprite>>;

struct CaseReward : IReward {
    CaseReward(std::string id, BagType bagType) : IReward(std::move(id)), bagType(bagType) {}
    std::string bagName() const;
    std::string bagImagePath() const;
    std::shared_ptr<Sprite> bagImage() const;

    const BagType bagType;
};

struct CurrencyReward : IReward {
    CurrencyReward(std::string id, int amount, CurrencyType currencyType)
        : IReward(std::move(id)), amount(amount), currencyType(currencyType) {}
    std::string currencyName() const;
    std::shared_ptr<Sprite> currencyImage() const;

    const int amount;
    const CurrencyType currencyType;
};

struct CueItemReward : IReward {
    CueItemReward(std::string id, CueCardPack cuePack) : IReward(std::move(id)), cuePack(std::move(cuePack)) {}
    std::shared_ptr<CueProgressionItem> cueProgressionItem() const;
    std::string cueName() const;
    PromisedSprite promisedSprite() const;

    const CueCardPack cuePack;
};

struct CueBallItemReward : IReward {
    CueBallItemReward(std::string id, CueBallCardPack cueBallPack)
        : IReward(std::move(id)), cueBallPack(std::move(cueBallPack)) {}
    std::shared_ptr<CueBallProgressionItem> cueBallProgressionItem() const;
    std::string cueBallName() const;
    PromisedSprite promisedSprite() const;

    const CueBallCardPack cueBallPack;
};

struct TableItemReward : IReward {
    TableItemReward(std::string id, TablePack tablePack) : IReward(std::move(id)), tablePack(std::move(tablePack)) {}
    std::shared_ptr<TableItem> tableItem() const;
    std::string tableName() const;
    PromisedSprite promisedSprite() const;

    const TablePack tablePack;
};
