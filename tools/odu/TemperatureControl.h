#pragma once

// The temperature controller of the single packages: it steps the compressor towards a target.

// The nearest temperature that the air sensor can report, within -25 to 54 degrees C.
double SnapTarget(double celsius);

// `heating`: mode 2 of the unit. 0 Hz stops the compressor, which runs from 15 to 130 Hz.
int NextFrequency(int hertz, int step, double target, double measured, bool heating);
