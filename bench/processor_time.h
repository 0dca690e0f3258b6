// What the calling thread has worked, in milliseconds: a machine that does other things too doesn't lengthen it.
#pragma once

#include <ctime>

inline double ProcessorTime()
{
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}
