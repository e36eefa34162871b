#pragma once
#include <string>

class InputField;
class TavButton;

// Empties a field for a code. From now on it writes capitals without blanks, and the button works at just that length.
void expectCode(InputField& field, TavButton& submit, std::size_t length);
