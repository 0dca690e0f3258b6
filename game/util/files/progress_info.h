// How far a download is.
#pragma once

#include <cstdint>

class ProgressInfo {
public:
    enum class UNIT { BYTE, KB, MB, GB };

    explicit ProgressInfo(int64_t totalSize = 0, int64_t completedSize = 0);

    int64_t TotalSize = 0; // bytes
    int TotalCount = 0;    // files
    int CompletedCount = 0;

    int64_t CompletedSize() const { return m_completedSize; }
    // Measures the speed too, over the last one to two seconds.
    void SetCompletedSize(int64_t size);

    float Value() const; // 0 to 1; 0 while the total is unknown
    float GetTotalSize(UNIT unit = UNIT::BYTE) const;
    float GetCompletedSize(UNIT unit = UNIT::BYTE) const;
    float GetSpeed(UNIT unit = UNIT::BYTE) const; // a second

private:
    struct Sample {
        int64_t time;
        int64_t size;
    };
    int64_t m_completedSize;
    float m_speed = 0;
    Sample m_last;
    Sample m_beforeLast;
};
