// Shows the balls of the running match where its physics has them.
#pragma once
#include "game/table/render/TableBalls.h"

class MatchBalls : public TableBalls {
public:
    static void describe(TypeDescription<MatchBalls>& type);

protected:
    void onLate() override;

private:
    void follow();
};
