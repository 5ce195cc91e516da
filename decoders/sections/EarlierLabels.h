#pragma once

// The rows of the monitoring page that are known of a model of the earlier series: those that its diagram reads.
void PostEarlierLabels(int modelType);
