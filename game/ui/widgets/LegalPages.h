// Opens the game's own pages in the browser.
#pragma once

void goToTerms();
void goToPrivacy();
void goToStorePage();  // to rate the game, or to update it
