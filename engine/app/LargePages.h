#pragma once

// The first call of a program. From then on the main thread's memory comes in large pages: whoever touches a small one
// first pays for a fault, and a picture has thousands of them.
void useLargePages();
