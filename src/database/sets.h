#pragma once
#include "services/text/text.h"

#include <vector>

// Named sets of objects of one type, such as the elements of an element set.

namespace quav {

/// Define the tables of the sets in a new database ("INIT") or find them in an old one ("RESTART").
void DMDEFT(TextIn ACTION);
void D1BDEF(TextIn ACTION);

/// New set; DMADDT gives it the one type that its objects have.
void DMNEW(int& ISET);
void DMADDT(int ISET, int IDIR, int IDIR2, int ITYPE);
/// First set with this name if one of that name has the type; IFOUND -1 found, 0 not found.
void DMFIND(TextIn NAME, int ITYPE, int& ISET, int& IFOUND);
/// Adds an object, unless it is in the set already.
void DMADDO(int ISET, int IDIR, int IDIR2, int ITYPE, int IOBJ);

/// The objects of a set, in ascending order.
std::vector<int> objects_of_set(int ISET);
/// Deletes a set with its list of objects.
void delete_set(int ISET);

} // namespace quav
