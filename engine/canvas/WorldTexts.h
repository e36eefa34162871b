// Draws the texts that stand in the world, without a canvas above them.
#pragma once
#include <vector>

class Camera;
struct DrawItem;

void prepareWorldTexts();
void addWorldTexts(const Camera& camera, std::vector<DrawItem>& items);
