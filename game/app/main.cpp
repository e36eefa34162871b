// Starts the game.
#include <cstdio>

int main() {
    std::puts("There is no picture yet.");
    return 0;
}
