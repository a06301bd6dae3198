#pragma once
#include "command/testing.h"
#include "femodel/resultsfile.h"
#include "services/output/status.h"
#include "services/store/buffers.h"
#include "services/store/parameters.h"
#include "shell/actions.h"
#include "shell/dialogues/dialogues.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace quav::testing {

/// What the parameter store holds under a key, whatever its type, its values separated by blanks; "-" for nothing.
inline std::string stored(const std::string& key) {
    int count = 0;
    BfSelectBuffer("Tobrin");
    BFGNVL(key, count);
    const auto n = static_cast<std::size_t>(std::max(count, 0));
    std::string text = "-";
    const auto taken = [&] {
        const bool good = MsgStatusCode() == 0;
        MSGSRP(-1);
        return good;
    };
    const auto join = [&](const auto& values, const auto& show) {
        text.clear();
        for (const auto& value : values) text += (text.empty() ? "" : " ") + show(value);
    };
    std::vector<int> integers(n);
    std::vector<float> reals(n);
    if (n == 0) return text;
    BFGIVC(key, 0, 1, count, integers);
    if (taken()) {
        join(integers, [](int value) { return std::to_string(value); });
        return text;
    }
    BFGRVC(key, 0, 1, count, reals);
    if (taken()) {
        join(reals, [](float value) {
            Text<24> shown;
            REASHW(shown, value);
            return shown.str();
        });
        return text;
    }
    join(BfGetTvc(key), [](const std::string& value) { return TextIn(value).str(); });
    taken();
    return text;
}

/// Runs a dialogue on typed lines in place of the program. The result is one line for each action that it named, with
/// the keys asked for as the action would find them: "QUAV+VIEW+ROTA ROTAOPT=Z-AXIS ANGLE=30.0".
class Dialogue {
public:
    /// No results file has been read.
    explicit Dialogue(std::vector<std::string> keys) : keys_(std::move(keys)) { set_results_file(false); }
    ~Dialogue() { set_results_file(false); }
    Dialogue(const Dialogue&) = delete;
    Dialogue& operator=(const Dialogue&) = delete;
    static void set_results_file(bool is_there) { VALVQN("SET", is_there); }

    /// What an action leaves in the store for the dialogue.
    void answer(const std::string& action, std::function<void()> routine) { answers_[action] = std::move(routine); }

    std::vector<std::string> run(const std::function<void()>& dialogue, const std::string& typed) {
        Session session(typed);
        TBRSET();
        std::vector<std::string> actions;
        stand_in_for_actions([&](TextIn name) {
            std::string line = name.str();
            for (const std::string& key : keys_) {
                const std::string value = stored(key);
                if (value != "-") line += " " + key + "=" + value;
            }
            actions.push_back(line);
            const auto found = answers_.find(name.str());
            if (found != answers_.end()) found->second();
        });
        dialogue();
        stand_in_for_actions({});
        screen_ = session.screen();
        journal_ = session.journal();
        return actions;
    }
    /// Of the last run.
    const std::string& screen() const { return screen_; }
    const std::string& journal() const { return journal_; }

private:
    std::vector<std::string> keys_;
    std::map<std::string, std::function<void()>> answers_;
    std::string screen_;
    std::string journal_;
};

} // namespace quav::testing
