#pragma once
#include "services/text/text.h"

// The application's own tables. A new database receives their definitions once; every reader reaches a field by
// its name, table name, dot, field name, so these names never change.

namespace quav {

/// Defines every application table of a new database. `status` -1: a definer failed and the rest is missing.
void QVDTAB(int& status);

// One definer a table; the status is always 0.
void QVDBCM(int& status); ///< basic capacity models
void QVDCMA(int& status); ///< capacity-model assemblies
void QVDCML(int& status); ///< capacity-model loads
void QVDLTR(int& status); ///< load transfer points
void QVDLAT(int& status); ///< lateral loads
void QVDPNT(int& status); ///< FE reference points
void QVDLIN(int& status); ///< straight lines
void QVDSRS(int& status); ///< simply refined sections
void QVDVRS(int& status); ///< very refined sections
void QVDSUP(int& status); ///< superelements
void QVDELE(int& status); ///< element tags
void QVDNOD(int& status); ///< node tags
void QVDGRP(int& status); ///< element groups
void QVDSET(int& status); ///< element-set names
void QVDRES(int& status); ///< resultcases
void QVDSEC(int& status); ///< beam sections
void QVDMAT(int& status); ///< materials
void QVDMAS(int& status); ///< settings
void QVDCCT(int& status); ///< code-check parameter dictionary

/// Defines a result table: "CCA" for API, "CCH" for HKV, "CCN" for NPD.
/// `status` 1 for any other prefix; the table is defined all the same.
void QVDCCR(TextIn prefix, int& status);

} // namespace quav
