// Arithmetic on single numbers whose edge rules the game relies on. Every operation is done in single precision and in
// a fixed order, so that two machines get the same bits.
#pragma once

constexpr float pi = 3.14159274f;
constexpr float degreesToRadians = 0.0174532924f;
constexpr float radiansToDegrees = 57.29578f;

// Equal but for rounding: within a millionth of the larger number.
bool approximately(float a, float b);

constexpr float clamp01(float x) { return x < 0 ? 0 : x > 1 ? 1 : x; }
// From a to b, never beyond.
constexpr float lerp(float a, float b, float t) { return a + (b - a) * clamp01(t); }
constexpr float lerpUnclamped(float a, float b, float t) { return a + (b - a) * t; }
// Where x lies between a and b, from 0 to 1; 0 when a and b are equal.
constexpr float inverseLerp(float a, float b, float x) { return a == b ? 0 : clamp01((x - a) / (b - a)); }
// Like lerp, slow at both ends.
float smoothStep(float a, float b, float t);
// A step of at most `maxStep` towards the target.
float moveTowards(float from, float to, float maxStep);

// What is left of x after whole lengths, from 0 to below `length`, also for negative x.
float repeat(float x, float length);
float pingPong(float x, float length);

// Angles in degrees, the short way round.
float deltaAngle(float from, float to);  // above -180, up to 180
float lerpAngle(float from, float to, float t);
float moveTowardsAngle(float from, float to, float maxStep);

// The whole part; numbers that no int can hold become the nearest int, NaN becomes 0.
int saturatedInt(float x);
int saturatedInt(double x);
// Halves go to the even neighbour.
float roundToEven(float x);
double roundToEven(double x);
int roundToInt(float x);
int floorToInt(float x);
int ceilToInt(float x);

// Sine and cosine of an angle in radians: the same bits on every machine, which the C library doesn't promise. Seeded
// layouts cut the sine to whole numbers, so its last bit moves balls.
float stableSin(float x);
float stableCos(float x);
