#include "record/Repost.h"

#include "proto/ProtoParser.h"
#include "proto/SystemState.h"

#include <vector>

void RepostFromDecoder(const std::function<bool(const ITEM_MSG&)>& wanted)
{
    Decoder* const decoder = g_Parser.CurrentDecoder();
    if (!decoder)
        return;
    g_ItemQueue.Notify(); // what waits is not ours to sift
    const int newHru = bExistNEWHRU;
    decoder->SetParser({}, Decoder::kAll, Decoder::kAll);
    bExistNEWHRU = newHru; // a change brings other labels once, and those must not be among what is sifted out
    std::vector<ITEM_MSG> items;
    for (ITEM_MSG item; g_ItemQueue.Pop(item);)
        if (!item.bMarker && wanted(item))
            items.push_back(item);
    for (const ITEM_MSG& item : items)
        g_ItemQueue.Post({item.nGroup, item.nSection, item.nSub, item.nCode, item.nKind, item.nUnit, item.nFlag},
                         item.text);
    g_ItemQueue.Notify();
}
