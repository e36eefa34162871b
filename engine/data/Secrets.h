// Making, keeping and checking what nobody may guess. Works on any thread.
#pragma once
#include "engine/data/Digest.h"

Bytes secretBytes(std::size_t count);

// 32 random bytes as hex text, made once and kept in a file that only its owner reads. A damaged file gets a new
// secret; one that can't be written, or an empty path, gives a secret for this run alone.
std::string keptSecret(const std::string& path);

Sha256 hmacSha256(ByteView key, ByteView message);
// Takes as long wherever the two differ.
bool isSameSecret(std::string_view a, std::string_view b);
