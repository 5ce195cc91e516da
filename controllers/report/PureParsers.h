#pragma once

#include "common/RefrigTable.h"
#include "controllers/report/DataList.h"
#include "proto/FrameBytes.h"

#include <vector>

// Turns the pages of a report with named fields into items. Degrees C and kPa, whatever the engineer has chosen.
class IPureParser
{
public:
    virtual ~IPureParser() = default;

    // False: refused, and what was there stays.
    bool setData(FrameBytes page);
    bool setCount(int idus);
    // Appends the items of the page that was taken last.
    void parsingToDataList(DataList& list) const;

    virtual bool check(FrameBytes page) const = 0; // its head; the checksum is the controller's matter

protected:
    virtual void Parse(FrameBytes page, int idus, DataList& list) const = 0;

private:
    std::vector<std::uint8_t> m_page;
    int m_idus = 0;
};

// Single packages: 11 '3' length page, 150 bytes. Page 1 is the outdoor unit, 2 to 4 hold four indoor units each.
class ParserForSingle : public IPureParser
{
public:
    bool check(FrameBytes page) const override;

private:
    void Parse(FrameBytes page, int idus, DataList& list) const override;
};

// CtrlPixo4: 02 length code record x 8, 44 bytes. 'x' is the outdoor unit, 'y' and 'z' hold five indoor units each.
class VexilParserForPixo4 : public IPureParser
{
public:
    explicit VexilParserForPixo4(const CRefrigTable& refrigerant) : m_refrigerant(refrigerant) {}
    bool check(FrameBytes page) const override;

private:
    void Parse(FrameBytes page, int idus, DataList& list) const override;

    const CRefrigTable& m_refrigerant;
};
