#pragma once

#include "common/TextTable.h"
#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "proto/Model.h"
#include "record/DataLoad.h"
#include "record/DataSave.h"
#include "tests/support/TempFolder.h"

#include <gtest/gtest.h>

#include <map>
#include <tuple>

// Recorder and player without windows. In place of the view, every good item goes into the store.
class Recordings : public testing::Test, Receiver
{
protected:
    void SetUp() override
    {
        ResetState();
        SetClock(&clock); // Monday, 2 March 2026, 9:00
        setenv("VARO_HOME", SOURCE_DIR "/res", 1);
        LoadTextTable("Lang.ini");
        g_ItemQueue.RemoveAll();
        g_ItemQueue.SetNotify(this, kItemsMessage);
        g_ItemStore.ClearAll();
    }
    void TearDown() override { g_ItemQueue.SetNotify(nullptr, 0); }

    static void Connect(int type, UnitCounts counts)
    {
        SetModelByName(GetModelType(type).family, GetModelType(type).model);
        g_Setup.Ref = "R410A";
        g_Setup.Period = 2;
        g_System.UnitOfODU = counts.odu;
        g_System.UnitOfIDU = counts.idu;
        g_System.UnitOfHRU = counts.hru;
    }
    static void Put(CellPlace cell, std::string_view text, int kind = kNumber, int unit = 0)
    {
        ItemAddress address = cell.Address(kind);
        address.unit = unit;
        g_ItemQueue.Post(address, text);
        g_ItemQueue.Notify();
    }
    static void Label(CellPlace cell, std::string_view text, int kind = kNumber)
    {
        Put(cell, text, kLiteral, 80 + kind);
    }

    // Rows whose outdoor air and first indoor unit tell their number.
    static constexpr CellPlace kAir{1, 5, 1, 1, 2}, kRoom{1, 2, 1, 1, 6};
    void Record(int rows, std::string_view base = "Site")
    {
        ASSERT_TRUE(recorder.BeginRecording(folder.Path(), base));
        for (int row = 1; row <= rows; ++row) {
            Put(kAir, std::to_string(row));
            Put(kRoom, std::to_string(row));
            ASSERT_TRUE(recorder.WriteRow());
            clock.Advance(2000);
        }
        ASSERT_TRUE(recorder.CloseFiles());
    }
    // "1/1 2/2": what the steps up to the end post into these two cells.
    std::string Play()
    {
        std::string seen;
        for (g_ItemStore.ClearAll(); player.Step(); g_ItemStore.ClearAll())
            seen += (seen.empty() ? "" : " ") + kAir.Text() + '/' + kRoom.Text();
        return seen;
    }

    std::string Bytes(std::string_view name) const { return ReadWholeFile(folder / name).value_or("no such file"); }
    std::vector<std::string> Lines(std::string_view name) const
    {
        std::vector<std::string> lines;
        const std::string bytes = Bytes(name);
        for (std::size_t at = 0, end; (end = bytes.find("\r\n", at)) != bytes.npos; at = end + 2)
            lines.push_back(bytes.substr(at, end - at));
        return lines;
    }
    std::string Names() const
    {
        std::string all;
        for (const std::string& name : ListFolder(folder.Path()))
            all += (all.empty() ? "" : " ") + name;
        return all;
    }
    void Change(std::string_view name, std::string_view what, std::string_view by)
    {
        std::string bytes = Bytes(name);
        ASSERT_NE(bytes.find(what), bytes.npos) << what;
        ReplaceAll(bytes, what, by);
        Write(name, bytes);
    }
    void Write(std::string_view name, std::string_view bytes)
    {
        File file;
        ASSERT_TRUE(file.Open(folder / name, File::Mode::Write) && file.Write(bytes));
    }

    ManualClock clock;
    TempFolder folder;
    CDataSave recorder;
    CDataLoad player;

private:
    Param OnMessage(int, Param, Param) override
    {
        for (ITEM_MSG item; g_ItemQueue.Pop(item);)
            if (item.Good())
                g_ItemStore.Store(item);
        return 1;
    }
};
