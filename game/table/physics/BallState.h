// What a ball is told of itself by the match.
#pragma once

enum class BallState {
    Non,
    SetState,
    StartMove,
    Move,
    HitBall,
    HitBoard,
    EnterInPocket,
    MoveInPocket,
    ExitFromPocket,
    EndMove
};
