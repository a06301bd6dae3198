/*
 * Gives reports one object that defines tables, fills rows and reports errors through the table
 * printer. Opening a form defines its table afresh and activates it; values, rows, texts and page
 * requests then go through call(), which hands the status to check(). The first error, or the
 * user's wish to end, sets ended_, after which these calls do nothing, so a report need not test
 * each step. The destructor deletes the tables and tells whether the print file failed.
 */
#include "reports/printer/report.h"

#include "reports/printer/printer.h"
#include "reports/printer/state.h"
#include "reports/printer/wrapping.h"

#include "services/output/messages.h"
#include "services/output/pages.h"

#include <algorithm>
#include <utility>

namespace quav {

Report::Report() {
    PTPAGE();
}

Report::~Report() {
    int ignored = 0;
    for (const std::string& name : tables_) PTDELT(name, ignored);
    // Asked at the end because lines may still be buffered until now, and a failed write would
    // otherwise go unnoticed.
    if (const int iostat = print_file_failure(); iostat != 0) {
        MSGPUT("The print file is not complete:");
        MSGAPP(1, print_file_name());
        MSGOPR(iostat);
        MSGUSE(2);
    }
    // What others print goes to the program's log again, without the headings of this report.
    MAIHDG({}, 0, false);
    SUBHDG({}, 0, false);
    TABHDG({}, 0);
    INIUNI(6);
}

void Report::open(const TableForm& form) {
    if (ended_) return;
    routine_ = form.routine;
    int status = 0;
    define(form, status);
    if (status == printer_ok) {
        // Mode 3 lets a further table go on below the one before it, and is used up by the
        // activation.
        if (!tables_.empty()) PTSHDP(3);
        PTACTV(form.name, table_, status);
    }
    if (status == printer_ok) PTSFLG(table_, form.repeat_heads, status);
    if (status != printer_ok) {
        int ignored = 0;
        // The definition may have stopped halfway, so what exists of the table is removed again.
        PTDELT(form.name, ignored);
    } else if (std::find(tables_.begin(), tables_.end(), form.name) == tables_.end()) {
        tables_.push_back(form.name);
    }
    check(status);
}

void Report::define(const TableForm& form, int& status) {
    bool exists = false;
    PTDELT(form.name, status);
    PTDTAB(form.name, form.mode, table_, exists, status);
    // Runs a step only while the status is good, so the first error is the one that reaches
    // check().
    const auto next = [&](auto routine, auto&&... arguments) {
        if (status == printer_ok) routine(arguments..., status);
    };
    for (const std::string& line : form.headers) next(PTTTXT, table_, line);
    next(PTDREC, table_);
    int lines = 1;
    for (const FormField& field : form.fields) lines = std::max(lines, field.line);
    next(PTRLIN, table_, lines);
    std::vector<int> sequence(static_cast<std::size_t>(lines));
    for (const FormField& field : form.fields) {
        const int number = ++sequence.at(static_cast<std::size_t>(field.line - 1));
        next(PTDFLD, table_, field.line, number, field.name, field.text, field.type);
        if (field.width != 0) next(PTFFMT, table_, field.line, number, field.width, field.decimals);
        if (field.column != 0) next(PTFPOS, table_, field.line, number, field.column);
    }
    blocks_.clear();
    block_sizes_.clear();
    for (const FormBlock& block : form.blocks) {
        int number = 0;
        if (status == printer_ok) PTBDEF(table_, block.title, number, status);
        for (const std::string& name : block.names) next(PTBPAR, number, name, block.title, block.type);
        // Added even when an earlier step failed, with number 0, so that the positions match the
        // blocks of the form.
        blocks_.push_back(number);
        block_sizes_.push_back(static_cast<int>(block.names.size()));
    }
    for (const std::string& line : form.nomenclature) next(PTNTXT, table_, line);
    next(PTEREC, table_);
    next(PTETAB, table_);
}

/// Tells an error of the table printer, the first one only, and asks whether the user wants more.
void Report::check(int status) {
    if (status == file_not_opened) {
        MSGOPR(printer().open_failure);
        tell_print_file_error(status, print_file_name());
    } else if (status != printer_ok) {
        Text<60> text;
        PTMTXT(status, text);
        tell_lines(2, {"Programming error detected in " + routine_ + ", Message from LUDRAX:", text,
                       "Please contact your MIRTO representative"});
    }
    // PTPEND has to stand first: behind the status it would be skipped after an error. It also
    // clears an interruption, without which the next call would be refused and told as a
    // programming error.
    ended_ = PTPEND() || status != printer_ok;
}

// The routines take their status as the last argument, so it is added here behind those of the
// caller.
template <typename Routine, typename... Arguments>
void Report::call(Routine routine, Arguments&&... arguments) {
    if (ended_) return;
    int status = 0;
    routine(std::forward<Arguments>(arguments)..., status);
    check(status);
}

void Report::put(int field, int value, int line) {
    row_filled_ = true;
    call(PTPIVA, table_, line, field, value);
}

void Report::put(int field, float value, int line) {
    row_filled_ = true;
    call(PTPRVA, table_, line, field, value);
}

void Report::put(int field, TextIn value, int line) {
    row_filled_ = true;
    call(PTPCVA, table_, line, field, value);
}

void Report::put_text(int field, TextIn text, bool run_on, int line) {
    row_filled_ = true;
    call(PTPFTX, table_, line, field, text, run_on ? 2 : 1);
}

void Report::row() {
    // A row to which nothing was put counts as a free line, which spares note() another one. The
    // exchange also prepares the flag for the next row.
    after_free_line_ = !std::exchange(row_filled_, false);
    call(PTPREC, table_);
}

void Report::row_with_text(int field, TextIn text, bool run_on) {
    // Without an active table the layout has no lines, and front() would be undefined.
    if (ended_) return;
    const std::vector<PlacedField>& places = printer().active.layout.lines.front();
    const PlacedField& place = places.at(static_cast<std::size_t>(field - 1));
    // A field at column 10 with width 20 ends in 29 and gives 20 columns to wrap in; running on,
    // the text has the columns up to the last slot of the line.
    const int end = run_on ? places.back().slot_end : place.column + place.width - 1;
    for (const std::string& line : wrapped(text.trimmed(), end - place.column + 1)) {
        put_text(field, line, run_on);
        // Each piece is sent as a row of its own, so values put before this call appear beside the
        // first piece only.
        row();
    }
}

void Report::line(TextIn text) {
    after_free_line_ = text.blank();
    call(PTPTXT, table_, text);
}

void Report::nomenclature(bool fields, bool texts) {
    call(PTNOPT, table_, fields, texts);
    call(PTPNOM, table_);
}

void Report::heads() {
    call(PTPNEW, table_, 2);
}

void Report::begin_list(bool fields, bool texts) {
    nomenclature(fields, texts);
    line();
    heads();
}

void Report::begin_page() {
    call(PTPNEW, table_, 1);
}

void Report::keep(int lines, bool heads) {
    call(PTPLNS, table_, lines, heads ? 1 : 0);
}

void Report::keep_section(int lines) {
    if (ended_) return;
    const TableLayout& layout = printer().active.layout;
    // Adds the column heads, one row and a free line: 4 lines with 3 heads and a row of 2 lines
    // ask for 4 + 5 + 1 = 10.
    keep(lines + static_cast<int>(layout.heads.size() + layout.lines.size()) + 1);
}

void Report::keep_with_blocks(int lines) {
    call(PTBFIT, lines, static_cast<int>(block_sizes_.size()), std::span<const int>(block_sizes_));
}

void Report::block(int number, std::span<const float> values) {
    if (ended_) return; // before the block was made
    call(PTBRVA, blocks_.at(static_cast<std::size_t>(number - 1)), static_cast<int>(values.size()), values);
}

void Report::block(int number, TextsIn values) {
    if (ended_) return; // before the block was made
    call(PTBCVA, blocks_.at(static_cast<std::size_t>(number - 1)), static_cast<int>(values.size()), values);
}

void Report::note(const Note& note) {
    if (note.empty()) return;
    // The extra line is the free one before the note, so a note of 2 lines asks for 3 and is not
    // torn apart at a page end.
    keep(static_cast<int>(note.size()) + 1);
    if (!after_free_line_) line();
    // The first line alone carries the mark; the others are written as they were given.
    for (std::size_t i = 0; i < note.size(); ++i) line(i == 0 ? "NOTE!!  " + note[i] : note[i]);
}

void tell_print_file_error(int status, TextIn file) {
    Text<60> text;
    PTMTXT(status, text);
    MSGPUT(text);
    // A blank name, as the screen has, is left out of the message.
    if (!file.blank()) MSGAPP(1, file);
    MSGUSE(2);
}

} // namespace quav
