// Short fingerprints of data.
#pragma once
#include <array>

#include "engine/data/Bytes.h"

using Md5 = std::array<uint8_t, 16>;
using Sha256 = std::array<uint8_t, 32>;

Md5 md5(ByteView data);
Sha256 sha256(ByteView data);

std::string hexText(ByteView data);  // lower case
// As names of files have it: the first three groups are numbers whose last byte comes first in the digest.
std::string guidText(const Md5& digest);
