#pragma once
#include <span>

// Records of fixed length in memory, in the order of an integer key of fixed length. Several records may share a key;
// the tag, 1 for the first of them, tells them apart. A handle of 0 means no store.

namespace quav {

/// Creates an empty store. A store that the handle names already is not freed.
/// @param key_length   words of a key, compared from the first on as signed integers
/// @param data_length  words of data a record; 0 makes a set of keys
void KRSNEW(int& handle, int key_length, int data_length, bool unique, int keep_order = 0);
/// Frees the store; the handle becomes 0.
void KRSFRE(int& handle);
/// Inserts a record: status 1, or 0 when keys are unique and this one is there, which changes nothing.
void KRSPUT(int handle, std::span<const int> key, std::span<const int> data, int& status);
/// Finds the record with that key and tag; tag 0 (or below) finds the last one of the key and gives its tag.
void KRSGET(int handle, std::span<const int> key, int& tag, std::span<int> data, bool& found);
/// Walk in the order of key and tag: the first record, and the one after that key and tag. The record just given may
/// be deleted before the next step. Nothing but `found` is set at the end.
void KRSFST(int handle, std::span<int> key, int& tag, std::span<int> data, bool& found);
void KRSNXT(int handle, std::span<int> key, int& tag, std::span<int> data, bool& found);
/// Deletes a record; nothing happens when there is none.
void KRSDEL(int handle, std::span<const int> key, int tag);

} // namespace quav
