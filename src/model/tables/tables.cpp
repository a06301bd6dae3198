#include "model/tables/tables.h"

#include "platform/not_built.h"

namespace quav {

void QVDTAB(int&) {
    not_built("QVDTAB");
}
void QVDBCM(int&) {
    not_built("QVDBCM");
}
void QVDCMA(int&) {
    not_built("QVDCMA");
}
void QVDCML(int&) {
    not_built("QVDCML");
}
void QVDLTR(int&) {
    not_built("QVDLTR");
}
void QVDLAT(int&) {
    not_built("QVDLAT");
}
void QVDPNT(int&) {
    not_built("QVDPNT");
}
void QVDLIN(int&) {
    not_built("QVDLIN");
}
void QVDSRS(int&) {
    not_built("QVDSRS");
}
void QVDVRS(int&) {
    not_built("QVDVRS");
}
void QVDSUP(int&) {
    not_built("QVDSUP");
}
void QVDELE(int&) {
    not_built("QVDELE");
}
void QVDNOD(int&) {
    not_built("QVDNOD");
}
void QVDGRP(int&) {
    not_built("QVDGRP");
}
void QVDSET(int&) {
    not_built("QVDSET");
}
void QVDRES(int&) {
    not_built("QVDRES");
}
void QVDSEC(int&) {
    not_built("QVDSEC");
}
void QVDMAT(int&) {
    not_built("QVDMAT");
}
void QVDMAS(int&) {
    not_built("QVDMAS");
}
void QVDCCT(int&) {
    not_built("QVDCCT");
}
void QVDCCR(TextIn, int&) {
    not_built("QVDCCR");
}

} // namespace quav
