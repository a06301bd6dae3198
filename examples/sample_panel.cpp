// Writes PANEL.VQN into the working folder: a stiffened panel with the stresses of three load cases, as a
// finite-element analysis leaves it.
#include "femodel/samples.h"

int main() {
    quav::testing::sample_panel().save("PANEL.VQN");
}
