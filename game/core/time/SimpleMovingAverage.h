// The average of the latest samples.
#pragma once
#include <deque>

#include "engine/base/Exception.h"

// Keeps a running total beside a queue of at most maxSamples values, so the average needs no pass
// over the samples; addSample drops the oldest once the queue is full, and the average of none is
// 0.
class SimpleMovingAverage {
public:
    explicit SimpleMovingAverage(int numSamples) : maxSamples(numSamples) {
        if (numSamples < 1) throw Exception("numSamples can't be negative or 0.");
    }

    void addSample(double sample) {
        if (Count() == maxSamples) {
            // With room for 2, holding 1 and 3, adding 5 takes the total from 4 to 3 to 8, and the
            // average is 4.
            total -= samples.front();
            samples.pop_front();
        }
        samples.push_back(sample);
        total += sample;
    }
    void clearSamples() {
        samples.clear();
        total = 0;
    }
    double average() const { return samples.empty() ? 0 : total / static_cast<double>(samples.size()); }
    int Count() const { return static_cast<int>(samples.size()); }

private:
    const int maxSamples;
    std::deque<double> samples;
    double total = 0;
};
