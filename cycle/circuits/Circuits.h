#pragma once

#include "cycle/Circuit.h"

// One description a circuit. Which model type has which: cycle/Diagrams.cpp.
namespace Cycle
{
// AirSource.cpp
Circuit Vanta3(), Kadri3(), Vanta4(), Kadri4(), Vanta4Dvi();
Circuit Vanta5(), Vanta5A(), Vanta5H(), Vanta5_34Hp(), Vanta5Ar(), Kadri5(), Kadri5Ar();
// SmallSystems.cpp
Circuit SKadri(), Orbel3(), Orbel4(), Aeris2(), AerisModule(), Pixo(), Pixo4(), Shs();
// SingleUnits.cpp
Circuit Unitary(), UnitaryS(), SingleP(), SingleT(), PixoAwhp(), SingleAwhp(), SystemBoiler();
Circuit Viz2(), Viz2Second(), Viz2HeatPump(), Viz2HeatPumpSecond();
// WaterSource.cpp
Circuit Nerit2(), Nerit2Kadri(), Nerit4(), Nerit4A(), Nerit4Kadri(), NeritPixo();
// Refrigeration.cpp
Circuit VantaCdu(), Cdu2(), CduR(), Cooler(), Jorin(), JorinCooler(), SlimJorin(), SlimJorinCooler();
Circuit VantaJorin(), VantaJorinR();
// Chillers.cpp
Circuit Mchiller(), MchillerShell(), MchillerVanta(), MchillerWater(), QtcPixo(), QtcShell2(), QtcVanta2();
Circuit ScrewChiller(), ScrewWChiller(), TurboChiller();
// Absorption.cpp
Circuit AbsorptionFired(), AbsorptionSteam(), AbsorptionHotWater(), AbsorptionSingleSteam();
// GasHeatPumps.cpp
Circuit Ghp2(), Ghp3(), Ghp3Plain(), Ghp3HotWater();
} // namespace Cycle
