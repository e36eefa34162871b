// The one door to the modal that sells the season's pass.
#pragma once

// A season runs whose pass he lacks, and the store has it: not every server takes money.
bool isSeasonPassForSale();

// Says so instead when he has the pass, or when no season runs.
void offerSeasonPass();
