/*
 * Declares one function that makes a string from a text.
 */
#pragma once
#include <string>
#include <string_view>

std::string withoutEmojis(std::string_view text);
