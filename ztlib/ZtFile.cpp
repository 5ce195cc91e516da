#include "ztlib/ZtFile.h"

#include "platform/core/Text.h"

constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";

bool CZtFile::Open(std::string_view path, File::Mode mode)
{
    if (IsOpened() || !m_file.Open(path, mode))
        return false;
    m_mode = mode;
    m_buffer.clear();
    m_at = 0;
    m_failed = false;
    if (mode == File::Mode::Write || mode == File::Mode::Append || UTF8_ReadBOM() || m_file.Seek(0))
        return true;
    m_file.Close();
    return false;
}

bool CZtFile::Close()
{
    return !IsOpened() || m_file.Close();
}

bool CZtFile::UTF8_ReadBOM()
{
    char mark[3];
    if (Seek(0) && m_file.Read(mark) == 3 && std::string_view(mark, 3) == kByteOrderMark)
        return true;
    Seek(0);
    return false;
}

bool CZtFile::UTF8_WriteBOM()
{
    return Seek(0) && m_file.Write(kByteOrderMark);
}

bool CZtFile::WriteString(std::string_view text)
{
    if (!IsOpened() || (m_at < m_buffer.size() && !Seek(Position())))
        return false;
    std::string bytes;
    bytes.reserve(text.size() + 2);
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '\n' && (i == 0 || text[i - 1] != '\r'))
            bytes += '\r';
        bytes += text[i];
    }
    return m_file.Write(bytes);
}

std::int64_t CZtFile::Position() const
{
    return m_file.Position() - std::int64_t(m_buffer.size() - m_at);
}

bool CZtFile::Seek(std::int64_t position)
{
    m_buffer.clear();
    m_at = 0;
    return m_file.Seek(position);
}

bool CZtFile::Fill()
{
    m_buffer.resize(65536);
    m_at = 0;
    const std::int64_t count = m_file.Read(m_buffer);
    m_failed = count < 0;
    m_buffer.resize(std::max<std::int64_t>(count, 0));
    return count > 0;
}

bool CZtFile::ReadString(std::string& line, std::size_t limit)
{
    line.clear();
    m_failed = !IsOpened();
    if (m_failed)
        return false;
    const std::size_t most = std::min(limit, std::string::npos - 2) + 1; // with the CR of the line end
    bool any = false, ended = false;
    while (!ended && line.size() <= most && (m_at < m_buffer.size() || Fill())) {
        any = true;
        const std::size_t end = m_buffer.find('\n', m_at);
        ended = end != std::string::npos;
        line.append(m_buffer, m_at, ended ? end - m_at : end);
        m_at = ended ? end + 1 : m_buffer.size();
    }
    std::size_t length = line.size() - (ended && line.ends_with('\r'));
    if (length > limit) {
        length = std::max<std::size_t>(CutBytes({line.data(), length}, limit).size(), 1);
        if (ended)
            line += '\n';
        m_buffer.replace(0, m_at, line, length);
        m_at = 0;
    }
    line.resize(length);
    return any;
}

bool CZtFile::IdxCreate(int density)
{
    if (!IsOpened() || !m_index.empty() || density < 1 || m_mode == File::Mode::Write || m_mode == File::Mode::Append)
        return false;
    const std::int64_t start = Position();
    std::vector<std::int64_t> index = {start};
    std::int64_t position = start;
    int left = density;
    bool read = Seek(start);
    while (read && Fill()) {
        for (std::size_t at = m_buffer.find('\n'); at != std::string::npos; at = m_buffer.find('\n', at + 1))
            if (--left == 0) {
                index.push_back(position + std::int64_t(at) + 1);
                left = density;
            }
        position += std::int64_t(m_buffer.size());
    }
    if (!read || m_failed || !Seek(start))
        return false;
    if (left < density && position > start)
        index.push_back(position);
    m_index = std::move(index);
    m_density = density;
    return true;
}

void CZtFile::IdxDestroy()
{
    m_index.clear();
    m_density = 0;
}

int CZtFile::IdxCalcLineDensity(int entries) const
{
    return IsOpened() && entries > 0 ? int(m_file.Size() / 1024 / entries + 1) : 0;
}

std::int64_t CZtFile::IdxGetPos(int entry) const
{
    return entry >= 0 && entry < IdxGetMaxCount() ? m_index[entry] : -1;
}

bool CZtFile::IdxSeek(int entry)
{
    const std::int64_t position = IdxGetPos(entry);
    return position >= 0 && IsOpened() && Seek(position);
}
