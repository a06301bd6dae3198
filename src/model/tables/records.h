#pragma once
#include "model/tables/fields.h"

// The fields of tables whose records more than one module reads and writes.

namespace quav {

struct MaterialFields {
    NamedField name{"MAT.NAME"};
    NamedField reference{"MAT.REF"}; ///< superelement and number in the results file
    NamedField type{"MAT.TYP"};
    NamedField parameters{"MAT.PAR"};
    NamedField parameter_names{"MAT.PAR.NAM"};
};

struct SectionFields {
    NamedField name{"SEC.NAME"};
    NamedField reference{"SEC.REF"}; ///< superelement and geometry number in the results file
    NamedField type{"SEC.TYP"};
    NamedField general{"SEC.PAR1"};
    NamedField specific{"SEC.PAR2"}; ///< the kind's own dimensions
};

struct ResultcaseFields {
    NamedField name{"RES.NAME"};
    NamedField text{"RES.TEXT"};
    NamedField number{"RES.IRES"}; ///< in the results file
    NamedField calculation{"RES.CALC"};
    NamedField complex_flag{"RES.CPLX"};
    NamedField selected{"RES.TAG"};
    NamedField limit_state{"RES.LIM"};
    NamedField basic_cases{"RES.CNB"};
    NamedField basic_names{"RES.CNM"};
    NamedField factors{"RES.CFC"};
    NamedField phases{"RES.CPH"};
};

} // namespace quav
