#pragma once
#include "database/catalogue.h"
#include "database/storage.h"
#include "services/text/text.h"

#include <cstdint>
#include <vector>

// How a directory gets from one saved state to the next.
//
// A state is a catalogue in the file and the pages that it names. The directory's entry names the catalogue, and the
// one small write that changes the entry is the step to the next state. Until the system has brought this write onto
// the disk, a cut may still leave the file in the state before. So nothing that either of the two uses is written to:
// changed pages go to free ones, and there are three places for the catalogue. In the third only those pages are
// written in which the next catalogue differs from what stands there.

namespace quav {

class SavedState {
public:
    /// Each routine returns an I/O status, 0 on success.
    SavedState(DatabaseFile& file, int IDDIR, TextIn name, const Catalogue& catalogue);

    bool exists() const { return place().first_page > 0; }
    /// Whether a catalogue is that of the saved state.
    bool has(const Catalogue& catalogue) const { return catalogue.equals(saved_.words); }
    /// Writes the control words again, in which the time of opening stands: nothing else ever changes in a saved state.
    int note_opening(const DirectoryControl& control);

    /// Takes a page that the next state does not use any more. It is free when no state on the disk uses it.
    void give_up(int page) { given_up_.push_back(page); }
    /// Brings the next state's catalogue onto the disk, and with it all pages written so far. After a failure the disk
    /// may have lost pages written since the last step.
    int prepare(const Catalogue& catalogue);
    /// Makes the prepared state the saved one. After a failure the disk may have either.
    int step();
    /// Returns when the saved state is on the disk for certain.
    int settle();

    /// Gives back what no state on the disk uses: the directory is closed.
    void close();
    /// Takes the directory off the file.
    int remove();

private:
    /// A row of pages for a catalogue, and what stands in it.
    struct Copy {
        int first_page = 0; ///< 0: it has no pages yet
        std::vector<std::int32_t> words;
    };
    /// What the disk has of the entry.
    enum class OnDisk : std::uint8_t { certain, soon, unknown };

    const DirectoryEntry& place() const { return file_.entry(number_); }
    int page_count() const { return DatabaseFile::catalogue_pages(entry_); }
    int write_changes(Copy& copy);
    int sync();
    void free(Copy& copy);
    void free(std::vector<int>& pages);

    DatabaseFile& file_;
    int number_;
    DirectoryEntry entry_;
    std::vector<std::int32_t> next_; ///< the catalogue that is being saved
    Copy saved_;
    Copy previous_; ///< of the state before
    Copy spare_;
    std::vector<int> given_up_;       ///< pages that the saved state uses, but not the next one
    std::vector<int> previous_pages_; ///< pages that only the state before uses
    OnDisk on_disk_ = OnDisk::certain;
};

} // namespace quav
