// Fetches the picture of an offer that fills the screen.
#pragma once
#include <memory>

#include "engine/async/Task.h"

class Texture;
struct InterstitialItem;

// In the player's language, else in English; the item keeps it. Fails with a `NonFatalException` when there is none.
Task<std::shared_ptr<Texture>> loadLocalizedImage(std::shared_ptr<InterstitialItem> item);
