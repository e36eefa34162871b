// The one door to the modal that sells the season's pass.
#pragma once

// Says so instead when he has the pass, or when no season runs.
void offerSeasonPass();
