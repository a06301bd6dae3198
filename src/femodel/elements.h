#pragma once

// The elements of the ELE table: which of them are in the scope, one after the other, by their numbers.

namespace quav {

/// Tags the elements of a superelement whose internal numbers lie from `first` to `last`; last -1: to the end.
void ELETAG(int superelement, int first, int last, int tag, int& status);

/// The next element after the cursor (0 or -1 begins) with this tag, -1: any. Behind the last one all are 0 and the
/// cursor is -1.
void ELETGI(int& cursor, int tag, int& superelement, int& external, int& internal, int& status);
/// The same over the mesh, without damaged elements and those of unknown types.
void ELENXT(int& cursor, int tag, int& superelement, int& internal, int& status);

/// Action: finds the internal number of the node "IENOD" of superelement "ITYPE", "INDEX" and leaves "IHREF", "IINOD".
void NODINT();

} // namespace quav
