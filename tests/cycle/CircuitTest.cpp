// The descriptions of all circuits: what a refrigeration engineer would check on paper.

#include "common/TextTable.h"
#include "cycle/CircuitPainter.h"
#include "cycle/Diagrams.h"
#include "platform/core/Text.h"
#include "res/Pictures.h"
#include "tests/support/WindowTest.h"

#include <set>

namespace Cycle
{
namespace
{
class Circuits : public WindowTest
{
protected:
    void SetUp() override
    {
        WindowTest::SetUp();
        setenv("VARO_HOME", SOURCE_DIR "/res", 1);
        ASSERT_TRUE(LoadTextTable("Lang.ini"));
    }

    template <class Check>
    static void ForEach(Check check)
    {
        for (const DiagramModel& model : AllDiagrams())
            for (const auto describe : {model.circuit, model.second})
                if (describe) {
                    SCOPED_TRACE(Format("type %d%s", model.types.front(), describe == model.second ? ", second" : ""));
                    check(describe());
                }
    }
};

std::string Told(Point p)
{
    return Format("(%d, %d)", p.x, p.y);
}

bool Overlap(Rect a, Rect b)
{
    return !a.Shared(b).Empty();
}

bool OnAPipe(const Circuit& circuit, Point p)
{
    return std::ranges::any_of(circuit.pipes, [&](const Pipe& pipe) { return LiesOn(pipe, p); });
}

// Large parts carry cards and words; the small ones must stay free.
bool Carries(const Part& part, Rect r)
{
    return r.Shared(part.place) == r && part.kind != Kind::Vessel;
}

TEST_F(Circuits, EveryItemHasItsPlace)
{
    ForEach([](const Circuit& circuit) {
        for (const Binding& binding : circuit.bindings) {
            auto same = [&](const Binding& b) { return b.key == binding.key && &b.spot == &binding.spot; };
            EXPECT_EQ(std::ranges::count_if(circuit.readings, same, &Reading::what) +
                          std::ranges::count_if(circuit.lamps, same, &Lamp::what),
                      std::ranges::count_if(circuit.bindings, same))
                << binding.Caption();
        }
    });
}

TEST_F(Circuits, NothingCoversAnything)
{
    ForEach([](const Circuit& circuit) {
        struct Box {
            Rect place;
            std::string name;
            Shown shown = Shown::Always;
        };
        std::vector<Box> boxes;
        for (const Reading& reading : circuit.readings) {
            boxes.push_back({reading.card, reading.what.Caption(), reading.what.shown});
            const int needs = MeasureText(GetText(reading.what.Caption()), kCaptionFont).width;
            EXPECT_TRUE(reading.bare || needs <= reading.card.Width() - 2) << reading.what.Caption() << " is too long";
        }
        for (const Note& note : circuit.notes)
            boxes.push_back({PlaceOf(note), note.key ? note.key : "number", note.shown});
        for (const Icon& icon : circuit.icons)
            if (icon.follows)
                boxes.push_back({icon.Place(), "icon"});

        for (const Box& box : boxes) {
            SCOPED_TRACE(box.name + " at " + Told(box.place.Corner()));
            EXPECT_EQ(box.place.Shared({0, 0, kSheet.width, kLegendTop}), box.place) << "leaves the sheet";
            for (const Box& other : std::span(boxes.data(), &box))
                if (box.shown == Shown::Always || other.shown == Shown::Always || box.shown == other.shown)
                    EXPECT_FALSE(Overlap(box.place, other.place)) << other.name;
            bool carried = false;
            for (const Part& part : circuit.parts) {
                carried |= Carries(part, box.place);
                EXPECT_TRUE(Carries(part, box.place) || !Overlap(box.place, part.place))
                    << "part at " << Told(part.place.Corner());
            }
            for (const Pipe& pipe : circuit.pipes)
                for (std::size_t i = 1; !carried && i < pipe.through.size(); ++i)
                    EXPECT_FALSE(Overlap(box.place, Between(pipe.through[i - 1], pipe.through[i]).Shrunk(-2)))
                        << "pipe to " << Told(pipe.through[i]);
        }
    });
}

TEST_F(Circuits, PipesRunAtRightAnglesAndEndAtSomething)
{
    ForEach([](const Circuit& circuit) {
        std::vector<Rect> laid;
        for (const Pipe& pipe : circuit.pipes) {
            for (std::size_t i = 1; i < pipe.through.size(); ++i) {
                const Rect piece = Between(pipe.through[i - 1], pipe.through[i]);
                EXPECT_NE(piece.Width() == 0, piece.Height() == 0) << Told(pipe.through[i]);
                for (const Rect other : laid) {
                    const Rect both = piece.Shared(other);
                    EXPECT_FALSE(std::min(both.Width(), both.Height()) == 0 &&
                                 std::max(both.Width(), both.Height()) > 0)
                        << "two pipes on one line at " << Told(both.Corner());
                }
                laid.push_back(piece);
            }
            for (const Point end : {pipe.through.front(), pipe.through.back()})
                EXPECT_TRUE(
                    std::ranges::any_of(circuit.parts, [&](const Part& p) { return Touches(p.place, end); }) ||
                    std::ranges::any_of(circuit.pipes, [&](const Pipe& p) { return &p != &pipe && LiesOn(p, end); }))
                    << Told(end);
        }
        for (const Part& part : circuit.parts)
            if (part.kind == Kind::Valve || part.kind == Kind::Eev || part.kind == Kind::Pump)
                EXPECT_TRUE(OnAPipe(circuit, CentreOf(part.place))) << Told(part.place.Corner());
        for (const Reading& reading : circuit.readings)
            EXPECT_TRUE(!reading.sensor || OnAPipe(circuit, *reading.sensor)) << reading.what.Caption();
    });
}

// Follows the arrows: through pipes, into the pipes that branch off, and through parts.
class Stream
{
public:
    Stream(const Circuit& circuit, bool heating) : m_circuit(circuit)
    {
        for (const Pipe& pipe : circuit.pipes) {
            if (pipe.run.In(heating) > Flow::Injection) // no refrigerant
                continue;
            m_pipes.push_back(pipe);
            if (heating && pipe.run.reverses)
                std::ranges::reverse(m_pipes.back().through);
        }
    }

    // The pipes that the stream out of the compressors does not reach; backwards: those that do not lead to one.
    std::vector<std::string> Unreached(bool backwards)
    {
        std::vector<Pipe> open = m_pipes, reached;
        if (backwards)
            for (Pipe& pipe : open)
                std::ranges::reverse(pipe.through);
        for (bool more = true; more;) {
            const auto rest = std::ranges::partition(open, [&](const Pipe& pipe) { return !Fed(pipe, reached); });
            more = !rest.empty();
            reached.insert(reached.end(), rest.begin(), rest.end());
            open.erase(rest.begin(), rest.end());
        }
        std::vector<std::string> told;
        for (const Pipe& pipe : open)
            told.push_back(Told(pipe.through.front()));
        return told;
    }

private:
    bool Fed(const Pipe& pipe, const std::vector<Pipe>& reached) const
    {
        const Point start = pipe.through.front();
        for (const Part& part : m_circuit.parts)
            if (Touches(part.place, start) &&
                (part.kind == Kind::Compressor || part.kind == Kind::Impeller ||
                 std::ranges::any_of(reached, [&](const Pipe& p) { return Touches(part.place, p.through.back()); })))
                return true;
        return std::ranges::any_of(reached, [&](const Pipe& p) { return LiesOn(p, start); });
    }

    const Circuit& m_circuit;
    std::vector<Pipe> m_pipes;
};

TEST_F(Circuits, RefrigerantGoesRoundInBothModes)
{
    ForEach([](const Circuit& circuit) {
        if (std::ranges::any_of(circuit.pipes, [](const Pipe& p) { return p.run.cooling == Flow::WeakSolution; }))
            return; // absorption: no compressor
        for (const bool heats : {false, true}) {
            Stream stream(circuit, heats && circuit.Reversible());
            EXPECT_EQ(stream.Unreached(false), std::vector<std::string>()) << "nothing comes; heating " << heats;
            EXPECT_EQ(stream.Unreached(true), std::vector<std::string>()) << "nothing leaves; heating " << heats;
        }
        if (circuit.coolingPicture != circuit.heatingPicture)
            EXPECT_TRUE(circuit.Reversible());
    });
}

TEST_F(Circuits, EveryBackgroundHasOne)
{
    std::set<int> drawn = {IDB_CYNULL_COLD_BK};
    ForEach([&](const Circuit& circuit) { drawn.insert({circuit.coolingPicture, circuit.heatingPicture}); });
    std::set<int> pictures;
    for (const PictureRow& row : AllPictures())
        if (row.paint == FindPicture(IDB_CYNULL_COLD_BK)->paint)
            pictures.insert(row.number);
    EXPECT_EQ(drawn, pictures);
    for (const int number : drawn)
        EXPECT_EQ(FindPicture(number)->width, kSheet.width) << FindPicture(number)->name;

    // The gas line to the indoor units.
    InstallPictures();
    InstallCircuitPictures();
    EXPECT_EQ(GetPicture(IDB_CYVANTA5_COLD_BK).At({700, 282}), ColourOf(Flow::Suction));
    EXPECT_EQ(GetPicture(IDB_CYVANTA5_HEAT_BK).At({700, 282}), ColourOf(Flow::HotGas));
}
} // namespace
} // namespace Cycle
