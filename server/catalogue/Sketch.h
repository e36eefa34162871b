// A layout in one line. Squares are named as on a chessboard: a to q along the table, 0 to 8 across, 12.5 cm apart.
//
//     e4        the first square: the cue ball           m4x5    a rack of five, its tip on m4
//     k6 m2>o5  target balls; after > the next in order  (i4)    a ring, which is a mine in fast break
//     #g7       an obstacle; ! dead, * exploding, ~ plain    @0235   only these pockets count
//     once      each of them only once                   turning they move on with each shot
//     flip      the table may be mirrored
#pragma once
#include "game/online/models/GameLayout.h"

namespace server {

// Throws for a word that means nothing.
GameLayout layoutFromSketch(std::string_view sketch);

}  // namespace server
