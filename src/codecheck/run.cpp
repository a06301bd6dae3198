/*
 * Checks the selected capacity models under the selected resultcases by the current design code
 * and stores what comes out. RUNCCK feeds the models to one Run, finishes it, has it tell what was
 * left out and sorts the results. Pairs of model and resultcase go through two batches that swap
 * roles, so that one is checked while the other is stored and refilled. finish() must come before
 * tell(), since refusals, a full database and the first lost pair become known only when a batch
 * is stored.
 */
#include "codecheck/run.h"

#include "capacity/transfer/outdated.h"
#include "codecheck/api/member.h"
#include "codecheck/api/panel.h"
#include "codecheck/api/plate.h"
#include "codecheck/hkv/girder.h"
#include "codecheck/hkv/plate.h"
#include "codecheck/hkv/stiffener.h"
#include "codecheck/npd/member.h"
#include "codecheck/npd/plate.h"
#include "codecheck/pairs.h"
#include "codecheck/sorting.h"
#include "model/designcodes.h"
#include "model/notes.h"
#include "model/settings/settings.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"
#include "platform/interrupts.h"
#include "services/output/messages.h"

#include <algorithm>
#include <array>
#include <memory>
#include <string>
#include <vector>

namespace quav {

namespace {

constexpr ResultText limit_state_text{"Limstat", "Limit state"};
constexpr ResultText safety_criterion{"Limstat", "Safety Criterion"};

// A name is that of the design code followed by the model type, as HKV and PLT make HKVPLT. The
// names here must match the types that the design codes list, so a new check needs a row too.
constexpr CodeCheck checks[] = {
    {"HKVPLT", HKVPLT, result_texts<hkv::PlateResults>, {"Limstat", ""}},
    {"HKVSTF", HKVSTF, result_texts<hkv::StiffenerResults>, {"", ""}},
    {"HKVGIR", HKVGIR, result_texts<hkv::GirderResults>, {"", ""}},
    {"NPDPLT", NPDPLT, result_texts<npd::PlateResults>, limit_state_text},
    {"NPDSTF", NPDSTF, result_texts<npd::StiffenerResults>, limit_state_text},
    {"NPDGIR", NPDGIR, result_texts<npd::GirderResults>, limit_state_text},
    {"APIPLT", APIPLT, result_texts<api::PlateResults>, safety_criterion},
    {"APISTF", APISTF, result_texts<api::StiffenerResults>, safety_criterion},
    {"APIGIR", APIGIR, result_texts<api::GirderResults>, safety_criterion},
    {"APIUSP", APIUSP, result_texts<api::StiffenedPanelResults>, safety_criterion},
    {"APIOSP", APIOSP, result_texts<api::GriddedPanelResults>, safety_criterion},
};

void warn_of_reduced_section(TextIn model, const std::string& member) {
    tell_lines(1,
               {"WARNING: $$$$$$$$$$$$$$$$", "Section modulus and effective area were",
                "reduced to account for the interaction", "of shear with moment and axial force in",
                member + " (Vsd>0.5*Vrd). AW=0.0", " "},
               model);
}

/// A run over all selected pairs. While one batch is checked, the next is read and the one before is stored.
class Run {
public:
    // Collects the resultcases with tag 1 whose limit state the code knows; the others only set a
    // flag for tell(). The list must not grow afterwards, because pairs point at its elements.
    Run(const DesignCode& code, const CheckOptions& options) : code_(code), options_(options), results_(code.results) {
        static NamedField TAG("RES.TAG"), NAME("RES.NAME"), CPLX("RES.CPLX"), LIM("RES.LIM");
        for (const int record : TAG.records()) {
            if (TAG.integer(record) != 1) continue;
            if (const auto limit = LimitState::current(code, LIM.text<6>(record)))
                resultcases_.push_back({record, NAME.text<8>(record), CPLX.integer(record) > 0, *limit});
            else
                other_limit_states_ = true;
        }
    }

    /// Has a model checked under each resultcase for which it has loads and no result yet. False: the run is at its
    /// end.
    bool add(int record) {
        // Each model has its own allocation, so its address holds while the vector grows: pairs in
        // both batches point at it until they are stored.
        models_.push_back(std::make_unique<CheckedModel>(CapacityModel::read(record), code_.name, options_));
        const CheckedModel& model = *models_.back();
        const Text<16>& name = model.model.name;
        for (const CheckedResultcase& resultcase : resultcases_) {
            // Pairs added before an abort are still checked and stored, since RUNCCK calls
            // finish() after the loop however it ends.
            if (abort_requested()) return false;
            int loads = -1;
            FNDPAR("CML", name, resultcase.name, loads);
            if (loads == -1) continue;
            int result = -1;
            // The look-up is spared if the table was empty at the start. Results stored by this
            // run itself need none, as it meets each pair once.
            if (has_results_) FNDPAR(results_.name, name, resultcase.name, result);
            if (result != -1) {
                existing_ = true;
                continue;
            }
            dispatched_ = true;
            next_->pairs.push_back({&model, &resultcase, ModelLoad::read_values(loads), {}});
            // Storing happens inside check_next(), so a full database shows only after a batch has
            // been passed on.
            if (next_->pairs.size() == most_pairs) check_next();
            if (full_) return false;
        }
        return true;
    }

    /// Waits for all that was added.
    void finish() {
        // The first call stores the batch being checked and starts the last, partly filled one;
        // the second waits for that and stores it. With 5000 pairs, add() has started 4096, the
        // first call stores these and starts 904, and the second stores the 904.
        check_next();
        check_next();
    }

    void tell() const {
        const TextIn code = code_.name;
        if (covered_plates_)
            tell_lines(1,
                       {"WARNING: $$$ code checks of plate capacity", "models (PLT) where not required because plates",
                        "that are parts of stiffened panels are checked",
                        "as a part of the stiffener capacity model check",
                        "(STF). See " + std::string(code_.stiffeners_cover_plates) + ".", " "},
                       code);
        if (other_limit_states_ && !models_.empty())
            tell_lines(1,
                       {"WARNING: Some or all of the resultcases have", "define Limit States which are not compatible",
                        "with the $$$ Code Check.", "These resultcases were not checked.",
                        "See User's Manual: CHANGE RESULTCASE ..."},
                       code);
        if (existing_)
            tell_lines(1,
                       {"WARNING: $$$ Code Check results already existed",
                        "for some of the selected Capacity Models and   ",
                        "Resultcases. These results were not superseded."},
                       code);
        if (!dispatched_) tell_lines(existing_ ? 1 : 2, {"WARNING: No new $$$ Code Check results created."}, code);
        if (full_)
            tell_lines(2, {"ERROR: The database is full. The run ended at", first_lost_,
                           "The results before it are stored and can be printed."});
    }

    void tell_refused() const {
        // With 7 refused loads, five are named and the last line says 2 more.
        constexpr std::size_t most = 5;
        std::vector<std::string> lines(refused_.begin(), refused_.begin() + std::min(refused_.size(), most));
        if (refused_.size() > most) lines.push_back("   and " + std::to_string(refused_.size() - most) + " more");
        warn(note_about("The " + std::string(code_.name) + " Code Check refused these loads:", lines));
    }

private:
    static constexpr std::size_t most_pairs = 4096;

    /// Has the next batch checked, and stores the results of the one before in its order.
    void check_next() {
        // The order matters: a batch is swapped only when its checks have ended, and the new one
        // is started before the old one is stored, so that checks go on during the writes. After
        // the swap next_ is the batch just checked; it is stored, then emptied for refilling.
        checked_->finish();
        std::swap(next_, checked_);
        checked_->start(options_);
        // Once the database is full the rest is skipped, so first_lost_ remains the first pair
        // that found no room.
        for (const Pair& pair : next_->pairs)
            if (pair.result && !full_) store(pair);
        next_->pairs.clear();
    }

    void store(const Pair& pair) {
        const CapacityModel& model = pair.model->model;
        const PairResult& result = *pair.result;
        if (!result.governing) return note_refused(pair);
        if (!store_result(pair, results_)) {
            full_ = true;
            first_lost_ = "   " + name_of(pair);
            return;
        }
        if (result.reduced) warn_of_reduced_section(model.name, model.type == ModelType::GIR ? "girder" : "stiffener");
    }

    // Stays silent if no part of the loads has a value or the code has no check for the type. A
    // plate falls under one general warning where the code leaves plates to their stiffeners;
    // other pairs are listed by name.
    void note_refused(const Pair& pair) {
        const ModelType type = pair.model->model.type;
        const bool acts = std::ranges::any_of(pair.loads.parts, [](const LoadValues& v) { return v != LoadValues(); });
        if (!acts || !code_.checks(type)) return;
        if (type == ModelType::PLT && code_.stiffeners_cover_plates != nullptr)
            covered_plates_ = true;
        else
            refused_.push_back("   " + name_of(pair));
    }

    static std::string name_of(const Pair& pair) {
        return pair.model->model.name.str() + " under " + pair.resultcase->name.str();
    }

    const DesignCode& code_;
    const CheckOptions& options_;
    ResultTable results_;
    // Must be declared after results_, whose name it needs, as members are initialised in order of
    // declaration.
    const bool has_results_ = records_in(results_.name) > 0;
    std::vector<CheckedResultcase> resultcases_;
    std::vector<std::unique_ptr<CheckedModel>> models_;
    bool other_limit_states_ = false; ///< that the code does not know
    // Declared after the models and resultcases, so that it is destroyed before them: its pairs
    // point at both.
    std::array<PairBatch, 2> batches_;
    PairBatch* next_ = &batches_[0];    ///< being filled
    PairBatch* checked_ = &batches_[1]; ///< being checked
    bool covered_plates_ = false;       ///< plates without a result, for which that of their stiffeners stands
    std::vector<std::string> refused_;  ///< other pairs without a result, though a load acts
    bool existing_ = false;             ///< some pairs had results
    bool dispatched_ = false;
    bool full_ = false; ///< no room for further results
    std::string first_lost_;
};

} // namespace

std::span<const CodeCheck> code_checks() {
    return checks;
}

std::vector<CheckResults> check_results() {
    std::vector<CheckResults> all;
    for (const CodeCheck& check : checks) all.push_back({check.name, check.results(), check.limit_state});
    return all;
}

void RUNCCK() {
    const Text<14> code = design_code();
    const CheckOptions options = CheckOptions::current(code);
    if (options.moments != all_moments) {
        MSGPUT(" You have chosen a code check where");
        MSGAPP(1, options.moments.str() + " moments are evaluated in the codecheck of stiffeners and girders.");
        MSGPUT("The moments used in the code check are defined");
        MSGAPP(1, "with the command: DEFINE MOMENT-CHECK-OPTION");
        MSGUSE(1);
    }
    if (records_in("CML") == 0)
        return tell_lines(2,
                          {"WARNING: No Capacity Model Loads exist.", "   Hint: use CREATE LOAD-ON-CAPACITY-MODEL."});

    const DesignCode* known = find_design_code(code);
    int status = 0;
    if (known == nullptr) return SRTPAR(status); // tells that there is no such code
    tell_lines(0, {"Running $$$$$$$$$$$$$$ code check", " "}, code);
    // Comes before the first result is stored; SRTPAR() sorts them together at the end, also when
    // the run was cut short.
    stop_sort_keys(known->results);

    static NamedField TAG("BCM.TAG");
    Run run(*known, options);
    for (const int record : TAG.records())
        if (TAG.integer(record) == 1 && !run.add(record)) break;
    run.finish();
    run.tell();

    SRTPAR(status);
    if (status == -2) tell_lines(2, {"WARNING: No $$$ Code Check results exist."}, known->name);
    run.tell_refused();
    warn(note_of_outdated_loads());
}

} // namespace quav
