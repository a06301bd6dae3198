#include "capacity/assemblies/deletions.h"

#include "platform/not_built.h"

namespace quav {

void UTDELE(TextIn) {
    not_built("UTDELE");
}
void DELCMA(int, int, int&, int&) {
    not_built("DELCMA");
}
void DELCCR(TextIn, TextIn, int&) {
    not_built("DELCCR");
}

} // namespace quav
