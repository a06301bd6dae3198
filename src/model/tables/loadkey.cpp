/*
 * Ties a resultcase and a model together by a key and finds or makes the record that belongs to
 * both. FNDPAR searches by the key and then compares the model name in the record, because a key
 * that was cut can stand for several models. FOCPAR calls FNDPAR first and add_pair only when
 * nothing was found. All of them get the fields of their table from pair_table.
 */
#include "model/tables/loadkey.h"

#include "database/keys.h"
#include "database/names.h"
#include "database/records.h"
#include "model/designcodes.h"
#include "model/tables/fields.h"
#include "services/output/fatal.h"

#include <array>
#include <deque>
#include <string>

namespace quav {
namespace {

/// The key and owner of the records that belong to pairs, and the lists of a result record.
struct PairTable {
    explicit PairTable(const std::string& table) : name(table) {}
    // Must stay before the fields: members are initialised in the order of their declaration, and
    // the field names are made from this one.
    std::string name;
    NamedField key{name + ".REF"}, model{name + ".BCM"};
    NamedField integers{name + ".INT"}, reals{name + ".REA"}, texts{name + ".CHR"};
};

PairTable& pair_table(TextIn name) {
    // Filled at the first call and kept for the run, so the field numbers need not be looked up
    // each time. A reference into the deque stays valid.
    static std::deque<PairTable> tables;
    if (tables.empty()) {
        tables.emplace_back("CML");
        for (const DesignCode& code : design_codes()) tables.emplace_back(code.results);
    }
    for (PairTable& table : tables)
        if (name == table.name) return table;
    MSGSYS("FNDPAR");
}

/// RESULTCASE;MODEL, as far as it fits.
Text<24> pair_key(TextIn model, TextIn resultcase) {
    std::array<char, 24> characters{};
    std::size_t n = 0;
    // Each part takes only the room that is left. LOADCASE;PANELNAMP100.100 would have 25
    // characters, so the last 0 is lost.
    for (const std::string_view part : {resultcase.trimmed(), std::string_view(";"), model.trimmed()})
        n += part.copy(characters.data() + n, characters.size() - n);
    return TextIn(std::string_view(characters.data(), n));
}

/// What stands in a key before ";" and the model's name, as far as the key holds that. Both names may hold a ";".
std::string_view resultcase_in(std::string_view key, std::string_view model) {
    constexpr std::size_t longest_key = 24;
    // Each ";" is tried from the left until the model's name follows. In "SAG;1;A;B" with the
    // model "A;B" the first leaves "1;A;B", the second "A;B", which gives "SAG;1".
    for (std::size_t end = key.find(';'); end != std::string_view::npos; end = key.find(';', end + 1)) {
        const std::string_view rest = key.substr(end + 1);
        // Only a key of full length can have been cut, so only there does the beginning of the
        // model's name suffice.
        if (rest == model || (key.size() == longest_key && model.starts_with(rest))) return key.substr(0, end);
    }
    return {};
}

} // namespace

void CONCBR(int mode, TextByMode model, TextByMode resultcase, TextByMode key) {
    if (mode == 3)
        key.set(pair_key(model.get(), resultcase.get()));
    else if (mode == 1)
        model.set(TextIn(key.get().trimmed()).sub(static_cast<int>(resultcase.get().trimmed().size()) + 2, 24));
    else if (mode == 2)
        resultcase.set(resultcase_in(key.get().trimmed(), model.get().trimmed()));
    else
        MSGSYS("CONCBR");
}

void FNDPAR(TextIn table, TextIn model, TextIn resultcase, int& record) {
    PairTable& pairs = pair_table(table);
    const int IDTAB = pairs.key.table();
    const Text<24> key = pair_key(model, resultcase);
    int position = 0;
    DSFNDC(IDTAB, pairs.key.number(), key, position, record);
    // The record found may belong to another model with the same key. The search then moves on by
    // position in the key's order until the model fits, the key changes or the records end.
    while (record != -1 && pairs.model.text<16>(record) != model) {
        int count = 0;
        DSNREC(IDTAB, count);
        record = -1;
        if (++position > count) return;
        DSADIX(IDTAB, pairs.key.number(), JNONE, position, record);
        if (pairs.key.text<24>(record) != key) record = -1;
    }
}

bool has_pair(TextIn table, TextIn model, TextIn resultcase) {
    int record = -1;
    FNDPAR(table, model, resultcase, record);
    return record != -1;
}

void FOCPAR(TextIn table, TextIn model, TextIn resultcase, int reals, int texts, int& record, int& status) {
    FNDPAR(table, model, resultcase, record);
    status = 1;
    if (record == -1) add_pair(table, model, resultcase, reals, texts, record, status);
}

void add_pair(TextIn table, TextIn model, TextIn resultcase, int reals, int texts, int& record, int& status) {
    PairTable& pairs = pair_table(table);
    const int IDTAB = pairs.key.table();
    // A load record has no lists whose lengths must be given; a result record gets 0 integers and
    // the lengths that the caller wants.
    if (table == "CML")
        DENREC(IDTAB, record, status);
    else
        DSRECV(IDTAB, 3, std::array{0, reals, texts},
               std::array{pairs.integers.number(), pairs.reals.number(), pairs.texts.number()}, record, status);
    if (status != 0) {
        record = -1;
        status = -1;
        return;
    }
    // FNDPAR needs both values to recognise the record: the key to reach it and the model name to
    // accept it.
    DSXC2(JPUT, IDTAB, record, pairs.key.number(), pair_key(model, resultcase), 24, pairs.model.number(),
          Text<16>(model), 16);
}

} // namespace quav
