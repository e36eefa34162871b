// The kinds of head-to-head tours.
#pragma once

enum class TourType { eightball, nineball, fastbreak };
