#include "model/tables/loadkey.h"

#include "database/keys.h"
#include "database/names.h"
#include "database/records.h"
#include "model/tables/fields.h"
#include "services/output/fatal.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace quav {
namespace {

struct {
    NamedField complex_flag{"CML.CPX"};
    NamedField reduced_static{"CML.RED"};
    NamedField reduced_real{"CML.REDR"};
    NamedField reduced_imaginary{"CML.REDI"};
    NamedField flags{"CML.AUX.FLG"};
    NamedField auxiliary_static{"CML.AUX.VAL"};
    NamedField auxiliary_real{"CML.AUX.VALR"};
    NamedField auxiliary_imaginary{"CML.AUX.VALI"};
} fields;

constexpr float pi = 3.14159265F;

/// The key and owner of the records that belong to pairs, and the lists of a result record.
struct PairTable {
    const char* name;
    NamedField key, model;
    NamedField integers, reals, texts;
};

PairTable& pair_table(TextIn name) {
    static constexpr NamedField none("");
    static PairTable tables[] = {
        {"CML", NamedField("CML.REF"), NamedField("CML.BCM"), none, none, none},
        {"CCA", NamedField("CCA.REF"), NamedField("CCA.BCM"), NamedField("CCA.INT"), NamedField("CCA.REA"),
         NamedField("CCA.CHR")},
        {"CCH", NamedField("CCH.REF"), NamedField("CCH.BCM"), NamedField("CCH.INT"), NamedField("CCH.REA"),
         NamedField("CCH.CHR")},
        {"CCN", NamedField("CCN.REF"), NamedField("CCN.BCM"), NamedField("CCN.INT"), NamedField("CCN.REA"),
         NamedField("CCN.CHR")},
    };
    for (PairTable& table : tables)
        if (name == table.name) return table;
    MSGSYS("FNDPAR");
}

Text<24> pair_key(TextIn model, TextIn resultcase) {
    Text<24> key;
    CONCBR(3, model, resultcase, key);
    return key;
}

/// A load at a phase angle from its static value and the two parts of its complex one.
float at_phase(int complex_flag, float fixed, float real, float imaginary, float c, float s) {
    if (complex_flag == 1) return real * c - imaginary * s;
    if (complex_flag == 2) return (real * c + fixed) - imaginary * s;
    return fixed;
}

} // namespace

void CONCBR(int mode, TextByMode model, TextByMode resultcase, TextByMode key) {
    if (mode == 3)
        key.set(resultcase.get().str() + ';' + model.get().str());
    else if (mode == 1)
        model.set(TextIn(key.get().trimmed()).sub(static_cast<int>(resultcase.get().trimmed().size()) + 2, 24));
    else if (mode == 2)
        resultcase.set(key.get().view().substr(0, key.get().view().find(';')));
    else
        MSGSYS("CONCBR");
}

void FNDPAR(TextIn table, TextIn model, TextIn resultcase, int& record) {
    PairTable& pairs = pair_table(table);
    const int IDTAB = pairs.key.table();
    const Text<24> key = pair_key(model, resultcase);
    int position = 0;
    DSFNDC(IDTAB, pairs.key.number(), key, position, record);
    while (record != -1 && pairs.model.text<16>(record) != model) {
        int count = 0;
        DSNREC(IDTAB, count);
        record = -1;
        if (++position > count) return;
        DSADIX(IDTAB, pairs.key.number(), JNONE, position, record);
        if (pairs.key.text<24>(record) != key) record = -1;
    }
}

void FOCPAR(TextIn table, TextIn model, TextIn resultcase, int reals, int texts, int& record, int& status) {
    FNDPAR(table, model, resultcase, record);
    status = 1;
    if (record == -1) add_pair(table, model, resultcase, reals, texts, record, status);
}

void add_pair(TextIn table, TextIn model, TextIn resultcase, int reals, int texts, int& record, int& status) {
    PairTable& pairs = pair_table(table);
    const int IDTAB = pairs.key.table();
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
    DSXC2(JPUT, IDTAB, record, pairs.key.number(), pair_key(model, resultcase), 24, pairs.model.number(),
          Text<16>(model), 16);
}

Text<3> result_table(TextIn code) {
    if (code == "API") return "CCA";
    if (code == "HKV" || code == "HKV-wo-UCSHR05") return "CCH";
    if (code == "NPD") return "CCN";
    return "";
}

void CMLVAL(int record, float angle, int& complex_flag, int reduced_count, int auxiliary_count, std::span<int> flags,
            std::span<float> reduced, std::span<float> auxiliary) {
    const int table = fields.complex_flag.table();
    auxiliary_count = std::clamp(auxiliary_count, 0, 10);
    std::array<int, 10> flag{};
    std::array<float, 5> red{}, redr{}, redi{};
    std::array<float, 10> aux{}, auxr{}, auxi{};
    int n = 0;
    DSXI3IA(JGET, table, record, fields.complex_flag.number(), complex_flag, JNONE, 0, JNONE, 0, fields.flags.number(),
            flag, 10, n);
    if (complex_flag != 1)
        DSXRA2(JGET, table, record, fields.reduced_static.number(), red, 5, n, fields.auxiliary_static.number(), aux,
               10, n);
    if (complex_flag == 1 || complex_flag == 2)
        DSXRA4(JGET, table, record, fields.reduced_real.number(), redr, 5, n, fields.reduced_imaginary.number(), redi,
               5, n, fields.auxiliary_real.number(), auxr, 10, n, fields.auxiliary_imaginary.number(), auxi, 10, n);

    const float theta = (pi + pi) * angle / 360;
    const float c = std::cos(theta);
    const float s = std::sin(theta);
    const std::size_t reduced_wanted =
        std::min(static_cast<std::size_t>(std::clamp(reduced_count, 0, 5)), reduced.size());
    for (std::size_t i = 0; i < reduced_wanted; ++i)
        reduced[i] = at_phase(complex_flag, red[i], redr[i], redi[i], c, s);
    const std::size_t auxiliary_wanted = static_cast<std::size_t>(auxiliary_count);
    for (std::size_t i = 0; i < std::min(auxiliary_wanted, flags.size()); ++i) flags[i] = flag[i];
    for (std::size_t i = 0; i < std::min(auxiliary_wanted, auxiliary.size()); ++i)
        auxiliary[i] = flag[i] == 1 ? at_phase(complex_flag, aux[i], auxr[i], auxi[i], c, s) : 0;
}

} // namespace quav
