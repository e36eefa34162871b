// The special shots that a pocket's text praises.
#pragma once

enum class PocketCongratulateType { KICK, BANK, COMBO, CAROM, NONE };
