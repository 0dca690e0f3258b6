// CL: voice messages, which the scripts' buttons record and play.
#include "common/json.h"
#include "game/framework/managers.h"
#include "game/lua/script_api.h"
#include "game/platform/platform_sdk.h"
#include "game/scene/record_manager.h"

namespace {

// Without the manager nothing is recorded or played.
template <class Ask>
bool With(Ask ask)
{
    RecordManager* const voices = Managers::Record<RecordManager>();
    return voices && ask(*voices);
}

template <bool IsRecognizable>
bool Start(TextOrNil function)
{
    PlatformSDK::Call("requestPermission", {int(ANDROID_PERMISSION::RECORD_AUDIO)});
    return With([&](RecordManager& voices) { return voices.StartRecord(std::string(function), IsRecognizable); });
}

const ClMembers s_voices = {
    Member("StartRecord", Start<false>),
    Member("StartRecognitionRecord", Start<true>), // comes back as text too
    Member("StopRecord", [] { return With([](RecordManager& voices) { return voices.StopRecord(); }); }),
    Member("CancelRecord",
           [] {
               With([](RecordManager& voices) {
                   voices.CancelRecord();
                   return true;
               });
           }),
    Member("IsRecording", [] { return With([](RecordManager& voices) { return voices.IsRecording(); }); }),
    Member("PlayRecord",
           [](TextOrNil name, TextOrNil function) {
               return With(
                   [&](RecordManager& voices) { return voices.PlayRecord(std::string(name), std::string(function)); });
           }),
    Member("StopPlayRecord", [] { return With([](RecordManager& voices) { return voices.StopPlayRecord(); }); }),
    Member("IsPlayRecording", [] { return With([](RecordManager& voices) { return voices.IsPlayRecording(); }); }),
};

} // namespace
