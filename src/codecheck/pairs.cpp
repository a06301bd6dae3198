#include "codecheck/pairs.h"

#include "database/fields.h"
#include "model/tables/dictionary.h"
#include "model/tables/loadkey.h"
#include "platform/interrupts.h"

namespace quav {

namespace {

Check prepare(TextIn name, const CapacityModel& model, const CheckOptions& options) {
    for (const CodeCheck& check : code_checks())
        if (name == check.name) return check.prepare(model, options);
    return {};
}

/// Checks a model under a resultcase. The angle with the largest UCmax governs, the first of equal ones. UClat and
/// LBstat tell what UCmax leaves out, and must not hide a failure at another angle. Reads no database.
PairResult check_pair(const CheckedModel& model, const CheckedResultcase& resultcase, const PhasedLoad& loads,
                      const CheckOptions& options) {
    static constexpr float at_rest = 0;
    PairResult result;
    if (!model.check) return result;
    float most = 0, least = 0; // UClat, from either side of the plate
    std::string LBstat;        // the first that fails
    for (const float angle : resultcase.complex ? std::span(options.angles) : std::span(&at_rest, 1)) {
        std::optional<Finding> finding = model.check(model.loads.at(loads, angle), resultcase.limit_state);
        if (!finding || !finding->is_finite()) return {};
        if (finding->UClat != 0) {
            most = std::max(most, finding->values[finding->UClat]);
            least = std::min(least, finding->values[finding->UClat]);
        }
        if (LBstat.empty() && finding->LBstat.starts_with("**")) LBstat = finding->LBstat;
        if (finding->nothing_to_check) continue; // a wave may leave a plate without stress for a moment
        result.reduced = result.reduced || finding->reduced;
        if (result.governing && !(finding->UCmax() > result.governing->UCmax())) continue;
        result.governing = std::move(finding);
        result.angle = angle;
    }
    if (!result.governing) return result;
    Finding& governing = *result.governing;
    // A wave often presses as hard from both sides: then the positive one stands, which is sorted first.
    if (governing.UClat != 0) governing.values[governing.UClat] = -least > 1.00001F * most ? least : most;
    if (!LBstat.empty() && !governing.LBstat.starts_with("**")) governing.LBstat = LBstat;
    return result;
}

} // namespace

CheckedModel::CheckedModel(const CapacityModel& model_, TextIn code, const CheckOptions& options)
    : model(model_), check_name(code.str() + name_of(model.type).str()), check(prepare(check_name, model, options)),
      loads(model, moment_option(options.moments)) {}

void PairBatch::work() {
    constexpr std::size_t at_once = 32;
    for (std::size_t first = next_.fetch_add(at_once); first < pairs.size(); first = next_.fetch_add(at_once))
        for (std::size_t i = first; i < std::min(first + at_once, pairs.size()) && !abort_requested(); ++i) {
            Pair& pair = pairs[i];
            pair.result = check_pair(*pair.model, *pair.resultcase, pair.loads, *options_);
        }
}

void PairBatch::start(const CheckOptions& options) {
    constexpr std::size_t worth_a_thread = 64;
    options_ = &options;
    next_ = 0;
    const std::size_t others = std::max(std::thread::hardware_concurrency(), 1U) - 1;
    for (std::size_t i = 0; i < std::min(others, pairs.size() / worth_a_thread); ++i)
        threads_.emplace_back([this] { work(); });
}

void PairBatch::finish() {
    work();
    threads_.clear();
}

bool store_result(const Pair& pair, const ResultTable& table) {
    const auto& [model, resultcase, loads, result] = pair;
    const Finding& finding = *result->governing;
    int record = -1;
    int status = 0;
    const int n = static_cast<int>(finding.count);
    add_pair(table.name, model->model.name, resultcase->name, n, result_text::count, record, status);
    if (status != 0) return false;
    std::array<Text<8>, result_text::count> texts;
    texts[result_text::verdict] = finding.CCstat;
    texts[result_text::limit_state] = resultcase->limit_state.name;
    texts[result_text::local_buckling] = finding.LBstat;
    // The sort keys and the parameter that gave them are 0 in a new record, until the sorting.
    DSXIARRAC(JPUT, table.IDTAB, record, table.RCK, {model->model.record, 0}, 2, 2, table.PHS, result->angle, table.REA,
              std::span(finding.values).first(finding.count), n, n, table.CCT, model->check_name, 8);
    DSXIA(JPUT, table.IDTAB, record, table.RRK, {resultcase->record, 0}, 2, 2);
    DSXCA(JPUT, table.IDTAB, record, table.CHR, texts, result_text::count, result_text::count, 8);
    return true;
}

} // namespace quav
