#pragma once

#include "proto/Checks.h"
#include "proto/FrameBytes.h"
#include "proto/RxBuffer.h"

#include <functional>
#include <utility>

// How the frames of one kind begin, end and are checked.
struct FrameRules {
    int shortest = 0; // bytes; so many must wait before a head can be told
    // Of the frame that begins at the read place. Less than `shortest`: none does.
    std::function<int(const CRxBuffer&)> length;
    std::function<bool(Bytes)> check;
    int mostSkipped = CRxBuffer::kSize; // bytes in a row without a head
    int mostWaiting = CRxBuffer::kSize; // bytes of a frame that has not come whole
};

// Takes frames out of the ring, in whatever pieces they come. No good frame is thrown away with the rubbish before it.
class FrameReader
{
public:
    enum class Found {
        Nothing, // more must come first
        Good,
        Spoilt,  // its check is wrong
        NoHead,  // too many bytes were skipped
        TooLong, // too many bytes wait for the end of their frame
    };

    explicit FrameReader(FrameRules rules) : m_rules(std::move(rules)) {}

    // To be called until it finds nothing.
    Found Next(CRxBuffer& ring);
    // The good or spoilt frame that was found last. It stands in g_RxFrame.
    FrameBytes Taken() const;

private:
    FrameRules m_rules;
    int m_length = 0;
    int m_skipped = 0;
    int m_doubted = 0; // bytes left of a bad frame that has been reported
};
