#pragma once

#include "controllers/families/Page14Controller.h"
#include "controllers/report/DataList.h"

// The 14-byte conversation with a test-run report of its own:
//   versions, serial numbers -> 17 records of the outdoor unit -> of indoor units 1 to 5 -> of indoor units 6 to 10
class Pixo4Controller : public Page14Controller
{
public:
    explicit Pixo4Controller(const Page14Class& of);

    bool StartItrReport() override;

private:
    bool ReportWaits() const override { return Reads(); }
    void AskReport() override;
    void TakeReport() override;

    FrameReader m_records;
    DataList m_items;
};
