#pragma once

#include <cstdint>

// What a clock shows, without the steps back that somebody sets it. Steps ahead count.
class NeverBack {
public:
    int64_t Read(int64_t shown) {
        if (shown >= last) madeUp = 0;
        else if (shown + madeUp < last) madeUp = last - shown;
        return last = shown + madeUp;
    }

private:
    int64_t last = 0, madeUp = 0;
};
