#pragma once
#include "services/text/text.h"

// Branches of the main commands that have a file of their own.

namespace quav {

void DEFCCO(); ///< DEFINE CODE-CHECK-OPTION
void DEFMOM(); ///< DEFINE MOMENT-CHECK-OPTION
void DEFSRT(); ///< DEFINE SORTING

void create_assembly();   ///< CREATE ASSEMBLY-OF-CAPACITY-MODELS
void create_resultcase(); ///< CREATE RESULTCASE
void change_resultcase(); ///< CHANGE RESULTCASE
void change_model();      ///< CHANGE CAPACITY-MODEL
/// CREATE or CHANGE LOAD-ON-CAPACITY-MODEL, as the mode says.
void ASKCML(TextIn mode);

/// Reads the name of a new object until it is one.
bool ask_new_name(TextOut name, TextIn prompt);
/// Reads the name of a material and offers the one given last.
bool ask_material(Text<8>& name, TextIn prompt);

} // namespace quav
