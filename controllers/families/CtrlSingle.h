#pragma once

#include "controllers/link/LinkController.h"

// The single packages and condensing units. Only the sending side of their link is known: thirteen pages are asked
// for in a ring, one a second, and commands take the place of some requests.
//
//   request  page, eleven zeros, sum
//
// The form of the replies is not known, so they are dropped; they only show that a unit is there.
class CtrlSingle : public LinkController
{
public:
    explicit CtrlSingle(const LineRules& line) : LinkController({}, line, {}) {}

    void OnCommunication_() override;
    void OnTick() override;
    bool HoldsBack(const SendArea& area) const override;

protected:
    void AskPage(int page) override;
    int DataPage() const override { return 0; }
    void AskAfterSilence() override {} // the ring goes on whether the unit answers or not

private:
    Frame ControlFrameFor(int page);
    Frame SpecialCommandFor(int page) const;
    bool SendAutoCheck(); // false: none waits
    void SendCommandFrame(Frame frame);

    int m_sinceRequest = 0; // ms
    int m_page = 0;
    bool m_controlActive = false; // this ring has begun with the first control frame
};
