// The running season and its pass.
#pragma once

class RewardSeasonServiceApi {
public:
    virtual ~RewardSeasonServiceApi() = default;

    // How much quicker the owner of a pass gets his pin chest and opens his cases; 1 while no season is known.
    virtual float getPinPerkMult() const = 0;
    virtual float getOpenBagPerkMult() const = 0;
};
