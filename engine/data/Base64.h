// Bytes as text of 64 letters and signs.
#pragma once
#include "engine/data/Bytes.h"

std::string base64(ByteView data);
// Spaces and line breaks are skipped; throws for anything else that doesn't belong.
Bytes fromBase64(std::string_view text);

// The form for addresses: - and _ in place of + and /, nothing at the end.
std::string base64Url(ByteView data);
Bytes fromBase64Url(std::string_view text);
