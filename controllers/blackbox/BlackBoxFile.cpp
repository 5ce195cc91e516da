#include "controllers/blackbox/BlackBoxFile.h"

#include "common/Messages.h"
#include "common/TextTable.h"
#include "platform/core/File.h"

#include <utility>

BlackBoxFile::BlackBoxFile(const BlackBoxTable& table, const CRefrigTable& refrigerant, std::string path)
    : m_table(table), m_refrigerant(refrigerant), m_path(std::move(path))
{
}

void BlackBoxFile::AddPart(FrameBytes frame)
{
    m_record.parts.emplace_back(frame.Bytes().begin(), frame.Bytes().end());
}

bool BlackBoxFile::SaveBlackBox(int record)
{
    BlackBoxLine line(m_refrigerant);
    m_table.FormatBlackBoxRow(line, std::exchange(m_record, {}));
    return Append(line, std::to_string(record + 1) + line.Fields() + "\r\n");
}

bool BlackBoxFile::SaveRest(int record)
{
    if (!m_record.parts.empty())
        return SaveBlackBox(record);
    BlackBoxLine line(m_refrigerant);
    m_table.FormatBlackBoxRow(line, {});
    return !m_head.empty() || Append(line, "");
}

bool BlackBoxFile::Append(const BlackBoxLine& line, const std::string& text)
{
    const std::string head = Head(line.Names());
    if (!AppendToFile(m_path, (head == m_head ? "" : head) + text)) {
        const std::string why = LastFileError();
        MessageBoxF("%s\n%s\n%s", GetText("TXT_BLACK_BOX_NOT_WRITTEN").c_str(), m_path.c_str(), why.c_str());
        return false;
    }
    m_head = head;
    return true;
}

std::string BlackBoxFile::Head(const std::string& names) const
{
    std::string head = "Black Box Data,Time Interval:10sec,,System info: ";
    if (m_table.namesFamily)
        head += g_Setup.Model1 + "/";
    head += g_Setup.Model2 + "\r\nCount";
    if (m_table.secondLine == BlackBoxTable::Units)
        head +=
            Format(",VARO8,User's Unit: %s %s", reading::FilePressureUnit().name, reading::InFahrenheit() ? "F" : "C");
    if (m_table.secondLine != BlackBoxTable::Columns)
        head += "\r\n";
    return head + names + "\r\n";
}
