#include "monitor/AdditionalInfoDlg.h"

#include "proto/CommandState.h"
#include "tests/support/PageTest.h"

namespace
{
using Dialog = CAdditionalInfoDlg;
using AdditionalInfo = PageTest;

// Those of the pages, in the order of their sections.
std::vector<Window*> Tables(const Dialog& dialog)
{
    std::vector<Window*> tables = dialog.Children();
    std::erase_if(tables, [](Window* w) { return !dynamic_cast<CAdditionalTbl*>(w); });
    return tables;
}
} // namespace

TEST_F(AdditionalInfo, ItemsFindTheirCells)
{
    Dialog dialog;
    dialog.Toggle(&window);
    const struct {
        ItemAddress to;
        std::uint32_t answer;
        int table = 0, cell = 0;
    } cases[] = {
        {{10, 1, 1, 5}, 0, 0, 104},   {{10, 1, 2, 302}, 0, 0, 116},  {{10, 2, 1, 101}, 0, 1, 105},
        {{10, 3, 1, 401}, 0, 2, 120}, {{10, 3, 2, 1005}, 0, 3, 154}, {{10, 4, 1, 203}, 0, 4, 112},
        {{9, 1, 1, 101}, kBadGroup},  {{10, 3, 3, 101}, kNoUnit},    {{10, 3, 0, 101}, kNoUnit},
        {{10, 1, 1, 401}, kNoRow},    {{10, 3, 1, 106}, kNoColumn},  {{10, 3, 1, 100}, kNoColumn},
        {{10, 5, 1, 101}, 1},
    };
    for (auto test : cases) {
        const std::string text = std::to_string(test.to.code);
        test.to.kind = kLiteral;
        g_ItemQueue.Post(test.to, text);
        ITEM_MSG item;
        ASSERT_TRUE(g_ItemQueue.Pop(item));
        EXPECT_EQ(dialog.RouteItem(item), test.answer) << text;
        if (test.answer == 0)
            EXPECT_EQ(dynamic_cast<CUxLabel&>(*Tables(dialog)[test.table]->Child(test.cell)).GetText(), text);
    }
    Probe::KeepPicture(dialog, "additional-info");
}

TEST_F(AdditionalInfo, EachButtonRaisesItsRequestAlone)
{
    Dialog dialog;
    dialog.Toggle(&window);
    auto requests = [] {
        return std::array{g_EcuNameRequest, g_EcuNgRequest, g_EcuStateRequest, g_EcuDtcRequest, g_EcuDtcClearRequest};
    };
    g_bPlayback = 1;
    Probe::Click(*dialog.Child(Dialog::kClearCodes));
    EXPECT_EQ(boxes.size(), 1u);
    g_bPlayback = 0;
    g_bModelChosen = 1;
    g_Setup.bIduLink = false;
    std::array<int, 5> expected{};
    for (std::size_t i = 0; i < expected.size(); ++i) {
        EXPECT_EQ(requests(), expected);
        Probe::Click(*dialog.Child(1504 + int(i)));
        expected[i] = 1;
    }
    EXPECT_EQ(requests(), expected);

    g_MiscInfoRequest = 1;
    Probe::Click(*dialog.Child(Dialog::kClose));
    EXPECT_FALSE(dialog.IsShown() || g_MiscInfoRequest);
}
