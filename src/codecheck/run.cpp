#include "codecheck/run.h"

#include "codecheck/drivers.h"
#include "codecheck/sorting.h"
#include "model/settings/settings.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"
#include "services/output/messages.h"

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

namespace quav {

namespace {

/// One message; `value` fills the first field that the lines have.
void tell_lines(int severity, std::initializer_list<std::string_view> lines, TextIn value = {}) {
    for (const std::string_view line : lines) MSGPUT(line);
    if (!value.blank()) MSGFTX(value);
    MSGUSE(severity);
}

std::vector<CheckedResultcase> selected_resultcases() {
    static NamedField TAG("RES.TAG"), NAME("RES.NAME"), CPLX("RES.CPLX");
    std::vector<CheckedResultcase> out;
    for (const int record : TAG.records())
        if (TAG.integer(record) == 1) out.push_back({record, NAME.text<8>(record), CPLX.integer(record) > 0});
    return out;
}

/// The checks of a design code, named after the code and the type of capacity model.
struct {
    const char* name;
    Driver* driver;
} constexpr checks[] = {{"HKVPLT", HKVPLT}, {"HKVSTF", HKVSTF}, {"HKVGIR", HKVGIR}};

Check prepare(TextIn name, const CheckedModel& model, const CheckOptions& options) {
    for (const auto& check : checks)
        if (name == check.name) return check.driver(model, options);
    return {};
}

/// The pairs that were to be checked but have no result.
class Unchecked {
public:
    void add(const CheckedModel& model, const CheckedResultcase& resultcase) {
        if (++count_ <= most_named) names_.push_back("   " + model.name.str() + " under " + resultcase.name.str());
    }
    void warn() const {
        if (count_ == 0) return;
        MSGPUT("WARNING: " + std::to_string(count_) +
               (count_ == 1 ? " check has no result." : " checks have no result."));
        MSGPUT("The code has none for the model's type, or its data");
        MSGPUT("or loads cannot be checked:");
        for (const std::string& name : names_) MSGPUT(name);
        if (count_ > most_named) MSGPUT("   ...");
        MSGUSE(1);
    }

private:
    static constexpr int most_named = 10;
    int count_ = 0;
    std::vector<std::string> names_;
};

void warn_of_reduced_section(TextIn model, std::string_view member) {
    tell_lines(1,
               {"WARNING: $$$$$$$$$$$$$$$$", "Section modulus and effective area were",
                "reduced to account for the interaction", "of shear with moment and axial force in",
                std::string(member) + " (Vsd>0.5*Vrd). AW=0.0", " "},
               model);
}

/// What a run has to tell at its end.
struct Course {
    Unchecked unchecked;
    bool plates_refused = false;
    bool existing = false; ///< some pairs had results
    bool dispatched = false;

    void tell(TextIn code) const {
        if (plates_refused)
            tell_lines(
                1, {"WARNING: HKV code checks of plate capacity", "models (PLT) where not required because plates",
                    "that are parts of stiffened panels are checked", "as a part of the stiffener capacity model check",
                    "(STF). See Section 6.1, HKV RP-K407.", " "});
        if (existing)
            tell_lines(1,
                       {"WARNING: $$$ Code Check results already existed",
                        "for some of the selected Capacity Models and   ",
                        "Resultcases. These results were not superseded."},
                       code);
        if (!dispatched) tell_lines(1, {"WARNING: No new $$$ Code Check results created."}, code);
        unchecked.warn();
    }
};

/// Checks a model of a type under each of the resultcases for which it has loads and no result yet.
void check_model(const CheckedModel& model, TextIn type, TextIn code, const std::vector<CheckedResultcase>& resultcases,
                 const CheckOptions& options, const ResultTable& results, Course& course) {
    const std::string name = code.str() + type.str();
    const Check check = prepare(name, model, options);
    for (const CheckedResultcase& resultcase : resultcases) {
        int loads = -1;
        int result = -1;
        FNDPAR("CML", model.name, resultcase.name, loads);
        if (loads == -1) continue;
        FNDPAR(results.name, model.name, resultcase.name, result);
        if (result != -1) {
            course.existing = true;
            continue;
        }
        course.dispatched = true;
        const Outcome outcome =
            check ? check_pair(model, resultcase, loads, check, options, results, name) : Outcome::not_stored;
        if (outcome == Outcome::refused && type == "PLT") course.plates_refused = true;
        if (outcome == Outcome::stored_with_reduced_section)
            warn_of_reduced_section(model.name, type == "GIR" ? "girder" : "stiffener");
        if (outcome == Outcome::refused || outcome == Outcome::not_stored) course.unchecked.add(model, resultcase);
    }
}

} // namespace

void RUNCCK() {
    const Text<14> code = design_code();
    const CheckOptions options = CheckOptions::current(code);
    if (!(options.moments == "ALL-MOMENTS")) {
        MSGPUT(" You have chosen a code check where");
        MSGAPP(1, options.moments);
        MSGPUT("moments are evaluated in the codecheck of");
        MSGPUT("stiffeners and girders.");
        MSGPUT("The moments used in the code check are defined");
        MSGPUT("with the command: DEFINE MOMENT-CHECK-OPTION");
        MSGUSE(1);
    }
    if (records_in("CML") == 0)
        return tell_lines(1,
                          {"WARNING: No Capacity Model Loads exist.", "   Hint: use CREATE LOAD-ON-CAPACITY-MODEL."});

    const Text<3> short_code = code;
    const std::string table = result_table(code).str();
    if (table != "CCH") return tell_lines(2, {"The $$$ code check is not built yet. Use SELECT CODE HKV."}, short_code);
    tell_lines(0, {"Running $$$$$$$$$$$$$$ code check", " "}, code);
    stop_sort_keys(table.c_str());

    static NamedField TAG("BCM.TAG"), TYP("BCM.TYP");
    const ResultTable results(table);
    const std::vector<CheckedResultcase> resultcases = selected_resultcases();
    Course course;
    for (const int record : TAG.records())
        if (TAG.integer(record) == 1)
            check_model(CheckedModel::read(record), TYP.text<3>(record), short_code, resultcases, options, results,
                        course);
    course.tell(short_code);

    int status = 0;
    SRTPAR(status);
    if (status == -2) tell_lines(1, {"WARNING: No $$$ Code Check results exist."}, short_code);
}

} // namespace quav
