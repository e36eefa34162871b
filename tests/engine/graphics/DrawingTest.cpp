#include <gtest/gtest.h>
#include "engine/graphics/Passes.h"
TEST(A,B){}
