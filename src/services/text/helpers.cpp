#include "services/text/helpers.h"

#include "platform/not_built.h"

namespace quav {

int TRIMLN(TextIn) {
    not_built("TRIMLN");
}
int LENTRM(TextIn) {
    not_built("LENTRM");
}
void UPCASE(TextOut) {
    not_built("UPCASE");
}
char UPCHAR(char) {
    not_built("UPCHAR");
}
void MIXCAS(TextOut) {
    not_built("MIXCAS");
}
int FSTNBL(TextIn) {
    not_built("FSTNBL");
}
int NBLPOS(TextIn) {
    not_built("NBLPOS");
}
void APPTXT(TextOut, int&, int, TextIn, int) {
    not_built("APPTXT");
}
bool WLDMAT(TextIn, int, TextIn, int) {
    not_built("WLDMAT");
}
int INTMIN() {
    not_built("INTMIN");
}
std::string CF77StrFromF77(TextIn) {
    not_built("CF77StrFromF77");
}
int CF77StrToF77(std::string_view, TextOut) {
    not_built("CF77StrToF77");
}
std::vector<std::string> CF77StrVecFromF77(int, TextsIn) {
    not_built("CF77StrVecFromF77");
}
int CF77StrVecToF77(int, std::span<const std::string>, TextsOut) {
    not_built("CF77StrVecToF77");
}
bool StrIsBlank(std::string_view) {
    not_built("StrIsBlank");
}
std::string StrUpperDup(std::string_view) {
    not_built("StrUpperDup");
}
std::string StrLowerDup(std::string_view) {
    not_built("StrLowerDup");
}
bool StrEqualNoCase(std::string_view, std::string_view) {
    not_built("StrEqualNoCase");
}
bool StrNEqualNoCase(std::string_view, std::string_view, int) {
    not_built("StrNEqualNoCase");
}
int StrAbbrevMatch(std::string_view, std::string_view) {
    not_built("StrAbbrevMatch");
}
int StrListResolve(std::span<const std::string_view>, int, std::string_view) {
    not_built("StrListResolve");
}
int StrListIndex(std::string_view, std::span<const std::string_view>, int) {
    not_built("StrListIndex");
}
bool StrWildMatch(std::string_view, std::string_view, bool) {
    not_built("StrWildMatch");
}
bool StrToReal(std::string_view, double&) {
    not_built("StrToReal");
}
bool StrToInt(std::string_view, int&) {
    not_built("StrToInt");
}

} // namespace quav
