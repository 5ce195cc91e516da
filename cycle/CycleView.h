#pragma once

#include "cycle/CvDiagram.h"
#include "ztlib/ZtButton.h"

#include <set>

// The page of the second tab: the diagram of the connected model, and the buttons that page through its units.
// While it is hidden it reads nothing and moves nothing.
class CCycleView : public CZtDialog
{
public:
    CCycleView();
    ~CCycleView() override { DestroyWindow(); }

    void Refresh();
    CCvDiagram* Diagram() const { return m_pDiagram.get(); }

    enum Number : int { kTitle = 1000, kOduPage, kIduPage };

protected:
    void OnCreate() override;
    void OnCommand(int number) override;
    void OnShow(bool shown) override;

private:
    class CUxGrpButton : public CZtButton
    {
    public:
        int Direction() const; // of the arrow that was clicked; 0 between them
    };

    void CreateDiagram();
    void FollowModelType();
    void ShowPages();

    CZtStatic m_stcTitle, m_noOutdoorValues;
    CUxGrpButton m_btnOduPage, m_btnIduPage;
    std::unique_ptr<CCvDiagram> m_pDiagram;
    std::set<Cycle::Late> m_replaced;
};
