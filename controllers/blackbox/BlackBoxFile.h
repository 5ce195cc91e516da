#pragma once

#include "controllers/blackbox/BlackBoxTable.h"

// The CSV file of one download. Engineers have scripts for these files, so not a byte of their form may change: 8-bit
// text, CR LF, no quoting. The file is appended to, and each download begins with its own head.
//
// Only whole lines are written: a download that breaks off leaves nothing that the next one would continue.
class BlackBoxFile
{
public:
    BlackBoxFile(const BlackBoxTable& table, const CRefrigTable& refrigerant, std::string path);

    // Keeps a frame of the record that is being read. They come in the order of their parts.
    void AddPart(FrameBytes frame);
    // Appends the line of these frames, with the head before it the first time, and where a record has other columns:
    // one side of a combination may have been switched on later. Records count from 0.
    // False: the file cannot be written, and the engineer has been told.
    [[nodiscard]] bool SaveBlackBox(int record);
    // The same when the unit has no more: a record that was begun, or the head of a black box that is empty.
    [[nodiscard]] bool SaveRest(int record);

private:
    bool Append(const BlackBoxLine& line, const std::string& text);
    std::string Head(const std::string& names) const;

    const BlackBoxTable& m_table;
    const CRefrigTable& m_refrigerant;
    std::string m_path;
    BlackBoxRecord m_record;
    std::string m_head; // the last one
};
