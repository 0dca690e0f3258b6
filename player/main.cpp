#include "engine/core/log.h"

int main()
{
    engine::LogInfo("nothing to play yet");
}
