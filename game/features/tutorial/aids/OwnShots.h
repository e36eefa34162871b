// What the teaching aids ask about the match that is played.
#pragma once
#include <functional>
#include <string>

class Owner;

// Each shot of the player in a head-to-head match, and in a challenge of the campaign.
void onOwnMatchShot(const Owner& listener, std::function<void()> count);
void onOwnChallengeShot(const Owner& listener, std::function<void()> count);

bool isHeadToHeadTable();
bool isChallengeTable();
int serverNumber(const std::string& setting, int otherwise);
