// The client may run on a cloud device, without anyone in front of it. Set from the command line.
#pragma once

struct CloudMode {
    static inline bool CloudClient = false;
    static inline bool CloudUnRenderImages = false; // nothing is drawn
};
