// For the tests of plain records: reading them, and moments that are easy to tell apart.
#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/data/DateText.h"
#include "engine/types/JsonValue.h"
#include "game/app/GameTypes.h"

// As the link reads it: behind a pointer, with all families known.
template<class T>
std::shared_ptr<T> readRecord(std::string_view json) {
    registerGameTypes();
    return fromJson<std::shared_ptr<T>>(json);
}

// A time such as "10:30" on 1 January 2026.
inline Instant newYearAt(const std::string& time) { return parseInstant("2026-01-01T" + time + ":00Z").value(); }
