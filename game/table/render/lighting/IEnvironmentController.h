// How the table tells the room around it of its parts and of pocketed balls.
#pragma once
#include <map>

#include "game/table/render/parts/TableComponentHandle.h"

class BallListener;
enum class BallEnterPocketEventType { CueBall, PlayerBall, OpponentBall };

class IEnvironmentController {
public:
    virtual ~IEnvironmentController() = default;
    virtual void syncWithTable(TableLoadMethod loadMethod,
                               const std::map<TablePartType, TableComponentHandle>& components) = 0;
    virtual void ballEnteredPocket(BallListener* ball, BallEnterPocketEventType eventType) = 0;
};
