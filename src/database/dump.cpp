/*
 * Prints the parameters, page pool, directories and data blocks of the database system as numbered
 * sections of text. DSDMPO opens the output if it has to and calls write_section for each section
 * wanted; that picks the printing functions and hands them a fresh Section, which formats the rows
 * and remembers a failed write. The functions read database_system() or the Directory and
 * Catalogue passed to them. Tables and fields are listed through each_defined, while blocks and
 * free_blocks walk raw words with peek and share the checks in block_error.
 */
#include "database/dump.h"

#include "database/system.h"
#include "services/system/files.h"
#include "services/system/units.h"
#include "services/text/iotext.h"

#include <array>
#include <cstdlib>
#include <initializer_list>
#include <iomanip>
#include <sstream>
#include <string>
#include <string_view>

// The dump is written when the run stops because something is wrong. It therefore looks only at what is in memory, and
// trusts no length or link that it meets there.

namespace quav {
namespace {

/// Number of a thing that this pool does not have.
constexpr std::string_view none = "-";

struct Item {
    std::string_view label;
    std::string value;

    Item(std::string_view name, int number) : label(name), value(std::to_string(number)) {}
    // The text is copied, so a temporary such as the result of unpacked can be passed. The label
    // stays a view and has to outlive the item, as the literals used here do.
    Item(std::string_view name, std::string_view text) : label(name), value(text) {}
};

/// Writes a section; after an error the rest of it is left out.
class Section {
public:
    explicit Section(int unit) : unit_(unit) {}

    // The first nonzero result of write_line sets failed_, and later lines of this Section are
    // then dropped without another attempt.
    void line(std::string_view text = "") {
        if (!failed_) failed_ = write_line(unit_, text) != 0;
    }
    void heading(std::string_view text, char underline) {
        line();
        line(text);
        // The underline is as long as the text: "TABLES TABLE" gets 12 characters.
        line(std::string(text.size(), underline));
    }
    void items(std::initializer_list<Item> group) {
        std::string text;
        for (const Item& item : group) {
            // Blanks go between pairs but not before the first, so MXTAB 10 and MXFLD 40 become
            // "MXTAB = 10     MXFLD = 40".
            if (!text.empty()) text += "     ";
            text.append(item.label).append(" = ").append(item.value);
        }
        line(text);
    }
    /// Numbers and their headings take 12 columns, strings 18.
    template <typename... Cells>
    void row(const Cells&... cells) {
        // The type of a cell sets its width, not its content: a std::string gets 18 columns, while
        // literals, numbers and the view `none` get 12. A heading over a text column is therefore
        // wrapped in string(...), or the columns would not line up. setw holds for one output,
        // hence its repetition, and it does not cut: a longer text pushes the rest of the row to
        // the right.
        std::ostringstream text;
        ((text << std::setw(std::is_same_v<Cells, std::string> ? 18 : 12) << cells), ...);
        line(text.str());
    }

private:
    int unit_;
    bool failed_ = false;
};

using std::string;

// Turns packed text back into characters at four per word, so an array of 5 words fills a Text of
// 20. The size comes from the array type, which lets names, descriptions and times go through the
// same function.
template <std::size_t words>
string unpacked(const std::array<std::int32_t, words>& packed) {
    Text<4 * words> text;
    TXUNPK(text, packed, words);
    return text.str();
}

// Compares pointers with the system's list and gives the place counted from 1, so index 0 is slot
// 1. A null pointer, or one that is not in the list, gives 0.
int slot_of(const Directory* directory) {
    const auto& places = database_system().directories;
    for (std::size_t i = 0; i < places.size(); ++i)
        if (directory != nullptr && places[i].get() == directory) return static_cast<int>(i) + 1;
    return 0;
}

void parameters(Section& out) {
    out.line("DATA STRUCTURE SYSTEM (DS)");
    out.line("##########################");
    out.line(unpacked(stamp_now()));
    out.heading("FORTRAN PARAMETERS", '*');
    out.items({{"JMXINT", INT32_MAX}});
    out.items({{"JNBYIN", 4}, {"JNBYRE", 4}, {"JNBYDP", 8}});
    out.items({{"JNALLO", 2}, {"JNGBTS", generation_bits}, {"JMXCKY", 80}});
    // A default FileHeader supplies both values, so they are the ones built into the program and
    // not those of an open database file.
    out.items({{"JCODEW", FileHeader().code_word}, {"JDSVNO", FileHeader().version}});
    out.items({{"JMXPAG", 512}, {"JLNPAG", page_words}, {"JLNFRC", page_words}});
    out.items({{"JSIZIA", 2097152}, {"JSIZRA", 2097152}, {"JSIZDA", 1048576}});
    out.items({{"MTDIR", 80}, {"WDBCT", 28}, {"WDBDR", 23}});
    out.items({{"WCBCT", 48}, {"WDDCT", 30}});
    out.items({{"WWTAB", 29}, {"WWFLD", 31}, {"WWRCA", 10}});
    out.items({{"WWHED", header_words}, {"WWTAL", 1}});
}

void pool(Section& out) {
    const DatabaseSystem& system = database_system();
    int open = 0;
    int in_memory = 0;
    for (const auto& place : system.directories) {
        // The comparison adds 1 for an occupied place and 0 for an empty one. An empty place holds
        // a null pointer, so the next sum has to test again before it asks for the pages.
        open += place != nullptr;
        in_memory += place != nullptr ? place->pages_in_memory() : 0;
    }
    out.heading("COMMON BLOCK CONTROL TABLE", '*');
    out.items({{"SIZIA", system.pool_pages * page_words}});
    out.items({{"MXPAG", system.pool_pages}, {"NOPAG", in_memory}, {"RBPAG", none}});
    out.items({{"ACPAG", none}, {"FLPAG", none}, {"TIMEC", none}});
    out.items({{"ICHCK", check_level()}, {"IEUNI", system.work_unit}, {"IDUNI", system.dump_unit}});
    out.items({{"MCDIR", static_cast<int>(system.directories.size())},
               {"NODIR", open},
               {"CCDIR", slot_of(current_directory())}});
    out.items({{"OFDCT", none}, {"OFTAB", none}, {"OFFLD", none}});
    out.items({{"OFRCA", none}, {"OFDBA", none}, {"OFCMA", none}});

    out.heading("PAGES IN COMMON BLOCK", '=');
    out.row("IDPAG", "ALPAG", string(), "CDPAG", "FXPAG", "TMPAG", "STATE");
    // Frame numbers are given out while printing: pages in memory come first, directory by
    // directory, and the rest of the pool follows as FREE. With 8 pool pages and 3 of them in
    // memory, frames 0 to 2 are DATA and 3 to 7 are FREE.
    int frame = 0;
    for (const auto& place : system.directories) {
        const int slot = slot_of(place.get());
        // The null test has to come before catalogue() is called; an empty place thus ends the
        // loop at once.
        for (int page = 0; place != nullptr && page < place->catalogue().used_pages(); ++page)
            if (place->in_memory(page))
                out.row(frame++, slot, "DATA ICDIR=" + std::to_string(slot), slot, 0, none,
                        place->is_changed(page) ? "DIRTY" : "CLEAN");
    }
    for (; frame < system.pool_pages; ++frame) out.row(frame, 0, string("FREE"), 0, 0, none, "FREE");
}

void directories(Section& out) {
    out.heading("DIRECTORIES IN COMMON BLOCK", '=');
    out.row("ICDIR", "UNDIR", "IDDIR", "CMDIR", "DBDIR", "SZDDT", "SZPAV", "MSDIR", string("TXDIR"));
    for (const auto& place : database_system().directories) {
        if (place == nullptr) continue;
        const Catalogue& catalogue = place->catalogue();
        // Computed from the entries that the catalogue holds. directory_control computes SZDDT
        // from the maxima in the control data instead, so a difference between the two shows that
        // they disagree.
        const int block_words =
            static_cast<int>(Catalogue::word_count(catalogue.tables.size(), catalogue.fields.size()));
        out.row(slot_of(place.get()), place->identity.unit, place->identity.number, none, place->first_file_page(),
                block_words, static_cast<int>(catalogue.pages.size()), place->size(), place->identity.name.str());
    }
}

void directory_control(Section& out, const Directory& directory) {
    // The lookup can give null; LSTRC is then shown as 0.
    const DatabaseFile* const file = database_file(directory.identity.unit);
    const Catalogue& catalogue = directory.catalogue();
    const DirectoryControl& control = catalogue.control;
    const auto& who = directory.identity;
    out.heading("DIRECTORY", '*');
    out.items({{"ICDIR", slot_of(&directory)}, {"UNDIR", who.unit}, {"IDDIR", who.number}});
    out.items({{"DOSTA", directory.open_status}, {"XXUNI", who.work_unit}, {"PMDIR", directory.numbering}});
    out.items({{"NEDIR", directory.description_errors}, {"CMDIR", none}, {"DBDIR", directory.first_file_page()}});
    out.items({{"SZDDT", static_cast<int>(Catalogue::word_count(control.max_tables, control.max_fields))},
               {"MSDIR", directory.size()},
               {"LSTRC", file != nullptr ? file->header().last_page : 0}});
    out.items({{"TXDIR", who.name.str()}});
    out.items({{"ITIME", unpacked(control.created)}});
    out.items({{"CTIME", unpacked(control.reserved)}});
    out.items({{"WTIME", unpacked(control.saved)}});
    out.items({{"RTIME", unpacked(control.opened)}});
    out.items({{"MXTAB", control.max_tables}, {"MXFLD", control.max_fields}});
    out.items({{"IDTBC", control.current_table}, {"IDFLC", control.current_field}});
    out.items({{"SZDIR", control.next_word}, {"SDDIR", control.free_words}, {"NDDIR", control.free_blocks}});
    out.items({{"SZMIN", control.smallest_record}, {"MXDEL", control.largest_free}, {"IADEL", control.free_list}});
}

/// Calls `show` with the number and the entry of each table or field that is defined.
template <typename Entries, typename Show>
void each_defined(const Entries& entries, Show show) {
    // Undefined entries are counted too, so the number stays the IDTAB or IDFLD of the entry: with
    // entries 1 and 3 defined, `show` receives 1 and 3. An entry is taken as defined when the
    // first word of its name is not zero.
    int number = 0;
    for (const auto& entry : entries) {
        ++number;
        if (entry.name[0] != 0) show(number, entry);
    }
}

void tables(Section& out, const Catalogue& catalogue) {
    out.heading("TABLES TABLE", '=');
    out.row("IDTAB", string("NMTAB"), "INIST", "ICODE", "ILTAB", "IFFLD", "IVFLD", "NOKEY", "IFKEY");
    each_defined(catalogue.tables, [&](int number, const TableDescriptor& t) {
        out.row(number, unpacked(t.name), t.inist, t.code, t.record_bytes, t.first_field, t.lists, t.keys, t.first_key);
    });
}

void fields(Section& out, const Catalogue& catalogue) {
    out.heading("FIELDS TABLE", '=');
    out.row("IDFLD", string("NMFLD"), "KDFLD", "IOFLD", "IPFLD", "INFLD", "IDTBF", "LAFLD", "LSFLD", "IKTAB", "LBLCK");
    each_defined(catalogue.fields, [&](int number, const FieldDescriptor& f) {
        out.row(number, unpacked(f.name), f.kind, f.offset, f.previous, f.next, f.table, f.array_length, f.text_length,
                f.key_table, f.key_block);
    });
}

void records(Section& out, const Catalogue& catalogue) {
    // IDTAB counts from 1 and the container from 0. No range is checked, so `states` must have an
    // entry for each table that each_defined reports.
    const auto state = [&](int IDTAB) { return catalogue.states[static_cast<std::size_t>(IDTAB - 1)]; };
    out.heading("RECORD ACCESS TABLE", '=');
    out.row("IDTAB", string("NMTAB"), "NOREC", "IAFST", "IALST", "SZREC", "NDREC", "NAREC");
    each_defined(catalogue.tables, [&](int number, const TableDescriptor& t) {
        const TableState s = state(number);
        out.row(number, unpacked(t.name), s.records, s.first, s.last, s.words, s.deleted, s.requests);
    });
    out.heading("RECORD ACCESS TABLE  -  KEY INFORMATION", '=');
    out.row("IDTAB", string("NMTAB"), "ISKEY", "NLEVL", "IATBL", "IATB2");
    each_defined(catalogue.tables, [&](int number, const TableDescriptor& t) {
        const TableState s = state(number);
        // A table with a negative `orders` gets no row in this part, though it has one in the part
        // above.
        if (s.orders >= 0) out.row(number, unpacked(t.name), s.orders, s.levels, s.forward_root, s.reverse_root);
    });
}

/// The last word of a block that begins at a word in memory, if that is there too.
const std::int32_t* last_word(const Directory& directory, std::uint32_t at, const std::int32_t* block) {
    // The length is read from the block itself. A block at word 600 with length 20 ends at 600 +
    // 20 - 1 = 619. A length of 0 or less gives null, as does an end that peek cannot reach.
    const int length = block[block_size];
    return length > 0 ? directory.peek(at + static_cast<std::uint32_t>(length) - 1) : nullptr;
}

/// What is wrong with the block that begins at a word in memory.
string block_error(const Directory& directory, std::uint32_t at, const std::int32_t* block) {
    // The sign of the address marks a deleted block, so it is dropped to compare the position, but
    // kept below where the closing word must repeat the address exactly.
    if (word_of(std::abs(block[own_address])) != at) return "HEAD-ADR";
    // This comes before the closing word is sought, because the length decides where that word
    // lies. A block must be longer than its header to have room for it.
    if (block[block_size] <= static_cast<int>(header_words)) return "ALLO-LEN";
    const std::int32_t* const last = last_word(directory, at, block);
    // An unreachable end also gives TAIL-ADR, so the mark can simply mean that the last page of
    // the block is not in memory.
    return last == nullptr || *last != block[own_address] ? "TAIL-ADR" : "";
}

string table_name(const Catalogue& catalogue, int IDTAB) {
    // The number may come straight from a block and can be anything, so it is tested before it
    // becomes an index.
    if (IDTAB < 1 || IDTAB > catalogue.control.max_tables) return "?";
    return unpacked(catalogue.tables[static_cast<std::size_t>(IDTAB - 1)].name);
}

void blocks(Section& out, const Directory& directory) {
    const Catalogue& catalogue = directory.catalogue();
    out.heading("VIRTUAL DATA ARRAY", '=');
    out.row("WORD", "ADDRESS", "GENERATION", "LENGTH", string("NMTAB"), "PREVIOUS", "NEXT", "ERROR");
    const auto end = static_cast<std::uint32_t>(catalogue.control.next_word);
    for (std::uint32_t at = 0; at + header_words < end;) {
        const std::int32_t* const block = directory.peek(at);
        if (block == nullptr) {
            at += page_words;
            continue;
        }
        const int own = std::abs(block[own_address]);
        const int length = block[block_size];
        out.row(at, own, generation_of(own), length,
                block[own_address] > 0 ? table_name(catalogue, block[block_table]) : string("(deleted)"),
                block[previous_block], block[next_block], block_error(directory, at, block));
        // The row is already written, so the block with the bad length is the last one shown.
        // Going on with length 0 would print the same block for ever.
        if (length <= static_cast<int>(header_words)) return;
        at += static_cast<std::uint32_t>(length);
    }
}

void free_blocks(Section& out, const Directory& directory) {
    const DirectoryControl& control = directory.catalogue().control;
    out.heading("DELETED AREA LIST", '=');
    out.items({{"IADEL", control.free_list}, {"SDDIR", control.free_words}});
    out.items({{"NDDIR", control.free_blocks}, {"MXDEL", control.largest_free}});
    out.row("HEAD-ADR", "PREVIOUS", "NEXT", "IDTAB", "LENGTH", "TAIL-ADR", "ERROR");
    int address = control.free_list;
    // The count limits the walk, so a chain that leads back to itself still ends after free_blocks
    // rows.
    for (int i = 0; i < control.free_blocks; ++i) {
        const std::uint32_t at = word_of(address);
        // The address is tested before peek, as it comes from the list itself; one that is
        // negative or too close to next_word ends the list without a message.
        if (address < 0 || at + header_words >= static_cast<std::uint32_t>(control.next_word)) return;
        const std::int32_t* const block = directory.peek(at);
        if (block == nullptr) {
            out.line("The next one is not in memory.");
            return;
        }
        const std::int32_t* const last = last_word(directory, at, block);
        out.row(block[own_address], block[previous_block], block[next_block], block[block_table], block[block_size],
                last != nullptr ? *last : 0, block_error(directory, at, block));
        // The sign of the link is dropped, so the test for a negative address above concerns just
        // the start of the list.
        address = std::abs(block[next_block]);
    }
}

void names(Section& out, const Catalogue& catalogue) {
    out.heading("NAME and DESCRIPTION", '=');
    each_defined(catalogue.tables, [&](int IDTAB, const TableDescriptor& table) {
        out.line(unpacked(table.name) + "  " + unpacked(table.text));
        // The fields are searched again for each table, which puts them under their table in order
        // of number. A field whose table is not defined does not appear.
        each_defined(catalogue.fields, [&](int /*IDFLD*/, const FieldDescriptor& field) {
            if (field.table == IDTAB) out.line("    " + unpacked(field.name) + "  " + unpacked(field.text));
        });
    });
}

void write_section(int unit, int number, const Directory* directory) {
    // The failure flag lives in this object, so a failed write ends one section and the next call
    // tries again.
    Section out(unit);
    if (number == 1) {
        parameters(out);
        pool(out);
        directories(out);
    }
    // Section 1 is the one that needs no directory. For the others, an empty place or a missing
    // current directory leaves nothing to write.
    if (directory == nullptr) return;
    const Catalogue& catalogue = directory->catalogue();
    if (number == 2) directory_control(out, *directory);
    if (number == 3) tables(out, catalogue);
    if (number == 4) fields(out, catalogue);
    if (number == 5) records(out, catalogue);
    if (number == 6) blocks(out, *directory);
    if (number == 7) free_blocks(out, *directory);
    if (number == 8) names(out, catalogue);
}

} // namespace

void DSDMPO(int IUNIT, int ISECT) {
    int status = 0;
    if (IUNIT > 0) FILOPN(IUNIT, "", "dsdump", ".dmp", "NEW", "FORMATTED", status);
    // Without a file there is nowhere to write, so the call returns quietly and the error handling
    // that asked for the dump can go on to print its message.
    if (status != 0) return;
    const int unit = std::abs(IUNIT);
    if (ISECT > 0) {
        write_section(unit, ISECT, current_directory());
    } else {
        write_section(unit, 1, nullptr);
        // Empty places are passed on as null and write_section skips them. Section 7 is not in
        // this list; it is written when asked for by number.
        for (const auto& directory : database_system().directories)
            for (const int section : {2, 3, 4, 5, 6, 8}) write_section(unit, section, directory.get());
    }
    // A unit that was opened here is closed here; one passed as a negative number is left open for
    // the caller.
    if (IUNIT > 0) FILCLS(IUNIT, status);
}

} // namespace quav
