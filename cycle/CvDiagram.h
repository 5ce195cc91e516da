#pragma once

#include "cycle/CircuitPainter.h"
#include "cycle/Diagrams.h"
#include "ztlib/ZtDialog.h"
#include "ztlib/ZtStatic.h"

#include <deque>

// The circuit of one model with live values: one outdoor unit and one page of indoor units at a time. It only reads
// the item store. What sets the models apart is their row in Diagrams.cpp and their description in circuits/.
class CCvDiagram : public CZtDialog
{
public:
    CCvDiagram(const Cycle::DiagramModel& model, int oduCount, int iduCount);
    ~CCvDiagram() override { DestroyWindow(); }

    void UpdateValues();
    void Rest(); // nothing moves until the next update

    // Direction -1 or 1, round and round. False: there is no other page.
    bool StepOduPage(int direction);
    bool StepIduPage(int direction);
    int GetOduIndex() const { return m_nOduIndex; }
    int GetIduPage() const { return m_nIduPage; }

    const Cycle::DiagramModel& Model() const { return m_model; }
    const Cycle::Circuit& ShownCircuit() const { return *m_circuit; }
    int Background() const { return m_heating ? m_circuit->heatingPicture : m_circuit->coolingPicture; }

    // In ms a frame, 0: it stands.
    static int GetAnimationPeriod(Cycle::IconKind kind, float value);

    // The number of a child is one of these plus its place in the list of the circuit.
    enum Number : int { kReadings = 1000, kLamps = 2000, kIcons = 3000, kIduLines = 4000 };

protected:
    void OnCreate() override;
    void OnPaint(Canvas& canvas) override;

private:
    void ChooseCircuit();
    void CreateChildren();
    void UpdateBackground();
    void RefreshReadings();
    void RefreshLamps();
    void RefreshIcons();
    void RefreshIduLines();

    int Idu(int slot) const { return m_nIduPage * m_model.iduPerPage + slot; }
    int Column() const; // of the outdoor unit shown, from 0
    std::optional<float> ValueOf(const Cycle::Binding& what, int slot = 0) const;

    const Cycle::DiagramModel& m_model;
    int m_nOduCount, m_nIduCount;
    int m_nOduIndex = 0, m_nIduPage = 0;

    std::optional<Cycle::Circuit> m_circuit;
    bool m_second = false, m_heating = false;
    bool m_tellsFlow = false; // only of a mode that the unit has reported
    Cycle::DisplayUnits m_units;
    Picture m_background; // drawn when it is first seen

    struct IconWindow : CZtStatic {
        bool alert = false;
    };
    std::deque<CZtStatic> m_readings, m_lamps, m_iduLines;
    std::deque<IconWindow> m_icons;
};
