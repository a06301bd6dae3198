#pragma once
#include "services/text/text.h"
#include <span>

// The public routines of the graphics kernel. Positions are user coordinates; the modelling transformation takes
// them to window coordinates, window and viewport take those to normalised device coordinates (NDC), 0 to 1.
// A misuse is reported as a block of numbers on the program's output unit; from severity 3 on the run stops.

namespace quav {

// Devices ------------------------------------------------------------------------------------------------------
/// Opens the device `type + 100 * variant` with the options stored before and makes it current.
void NITDEV(int code);
/// Completes and closes a device; the one that was current before is current again.
void RLSDEV(int code);
/// Makes an open device current.
void SELDEV(int code);
/// Clears an open device: a new page, an empty window. The current device stays current.
void CLRDEV(int code, int mode);
/// Whether there is a driver for a device type: 1 yes, -1 a known type without one, -2 an unknown type.
void INQDRV(int type, int& answer);
/// Integer open options 1 to n (at most 10) for the next NITDEV; the others up to 10 become 0.
void NITOPT(std::span<const int> options, int n);
/// Device options for the next NITDEV. A positive count sets options 1 to count, a negative one, -k, option k alone.
void DEVOPT(std::span<const int> integers, int ni, std::span<const float> reals, int nr, TextsIn texts, int nt);
/// The current device's data: integers 0 and reals 1 where it has none. Real 4 is the length of one NDC unit in
/// metres, reals 5 and 7 are the width and height of a pixel in NDC.
void DATDEV(std::span<int> integers, int ni, std::span<float> reals, int nr);
/// Names or creates a device's output file: the descriptor to pass as its first open option, or minus the I/O status
/// of a failure. A file of that name is kept as ".bak".
int G1OPNF(int type, TextIn name);
/// Records the unit of the error-message file; -1 sets it back to 12.
void SETFNU(int selector, int unit);
/// Starts the kernel afresh; open devices are forgotten.
void VELK();

// Pictures -----------------------------------------------------------------------------------------------------
/// Begins a picture segment; lines, areas, markers, texts and colours need one.
void BGNPIC(int identifier);
void ENDPIC();

// Devices with windows keep their pictures and draw them again when a window changes. With RETAIN(1) a picture can be
// found again by its identifier until it is deleted; others live until their window is cleared.
void RETAIN(int on);
void DELPIC(int identifier);
void VISPIC(int identifier, int visible);
/// Whether the picture can be picked; at first it can.
void LPSPIC(int identifier, int sensitive);
/// 0 to 32767; the picture with the highest priority lies in front.
void PRIPIC(int identifier, int priority);
/// Shows the picture in one colour; 0 gives it its own ones again.
void HGHPIC(int identifier, int colour);
/// Whether what is drawn from now on in the open picture can be picked.
void LPSCTL(int sensitive);
/// Has no effect.
void INSCOL(int on);
/// Draws all windows again.
void REDRAW();
void BACDRW();
/// Pictures belong to the current buffer. Buffers grow as they need, whatever sizes (in words) are asked for.
void ALOBUF(int size, int extension_size, int most_extensions, int& identifier);
void SELBUF(int identifier);
/// The current buffer's free words, the fewest there were, its size, and the number of its extensions.
void DATBUF(std::span<int> values, int n);

// Device windows -----------------------------------------------------------------------------------------------
// Window 1 is there from the start. A window that the device does not know is reported, and the run goes on.
/// Opens a window with the options stored before and selects it. Type 1: on the desktop, 2: in the window `reference`.
void NITDWI(int window, int type, int reference);
/// Empties a window; its pictures are gone.
void CLRDWI(int window);
/// Pictures go to this window from now on.
void SELDWI(int window);
void VISDWI(int window, int visible);
/// Draws a window's pictures again.
void RDRDWI(int window);
/// Unit 0: per cent of the parent's smaller side, 1: pixels. Corner 1 to 4, from the lower left one counter-clockwise:
/// the parent's, from which x and y are measured inwards.
void MOVDWI(int window, int x, int y, int unit, int corner);
void RSZDWI(int window, int width, int height, int unit);

// Input --------------------------------------------------------------------------------------------------------
// Tools have numbers: 3 picks, 201 to 299 are locators, 401 to 499 buttons, 901 is the mouse cursor. A number may
// carry the type of an open device, times 1024, that owns the tool.
/// Whether the current device has a locator; without one REQLOC stops the run.
bool has_locator();
/// Waits until the user has pointed at a place in the selected device window, and gives it in NDC. False when the user
/// broke the wait off: x and y stay as they were.
bool REQLOC(int tool, float& x, float& y);
/// What the user picks in the other windows meanwhile, given as SMPHIT gives it, breaks the wait off when `picked` says
/// so.
void end_request_at(bool (*picked)(std::span<const int> names));
/// Where the locator is now.
void SMPLOC(int& tool, float& x, float& y);
/// Whether a button is pressed now (1) or not (0).
void SMPBUT(int& tool, int& state);
/// Sets a tool: its echo, its aperture or the shape of the cursor.
void ECHTOL(int tool, std::span<const int> integers, int ni, std::span<const float> reals, int nr);
/// Waits for input from one of the tools, a list that ends with -1, and reads it. The answer is the tool's position in
/// the list; 0: the wait ended without input; -1: there is nothing to wait for.
/// @param time_out  in seconds, -1 for none
int INWAIT(float time_out, std::span<const int> tools, std::span<int> integers, int ni, std::span<float> reals, int nr);
void REATOL(int tool, std::span<int> integers, int ni, std::span<float> reals, int nr);
void WRITOL(int tool, std::span<const int> integers, int ni, std::span<const float> reals, int nr);
/// The device window of the input that was read last.
void READWI(int& window);
/// Names what is drawn until ENDNAM, at most 10 names in each other. They tell what was picked.
void BGNNAM(int name);
void ENDNAM();
/// What lies under the locator (tool 3): the picture's identifier and the names around what was hit, outermost first.
void SMPHIT(int& tool, int n, std::span<int> names, int& count);
/// The next hit at the same place; count 0: no more, -1: there was none before.
void NXTHIT(int n, std::span<int> names, int& count);
/// Takes a polygon around the locator for the place to look at.
void HITPOL(std::span<const float> x, std::span<const float> y, int n);
/// Lets a device window take input (mode 1) or not (0). Window 0 stands for all, -1 for the current one alone.
void INPDWI(int window, int mode);

// Window, viewport and modelling transformation ----------------------------------------------------------------
void WINDW(std::span<const float, 4> limits); // x min, x max, y min, y max
void WINDW3(std::span<const float, 6> limits);
void VPORT(std::span<const float, 4> limits); // in NDC; holds from the next picture on
void VPORT3(std::span<const float, 6> limits);
void DATWIN(std::span<float, 6> limits);
void DATVP(std::span<float, 6> limits);
/// Clipping at the window on (1) or off (0).
void CLICTL(int on);
/// A new transformation acts before (0) or after (1) those already there.
void MODTRN(int mode);
void IDEN();
void XLAT(float dx, float dy);
void XLAT3(float dx, float dy, float dz);
/// Scales one axis, or all three with axis 0.
void SCAL(float factor, int axis);
/// Rotates by an angle in degrees about axis 1, 2 or 3.
void ROTAD(float angle, int axis);
/// Composes any 4 by 4 matrix, column by column.
void COMP(std::span<const float, 16> matrix);
void SAVTRN(std::span<float, 16> matrix);
/// Puts the modelling transformation aside (at most 10 deep), and takes it back.
void BGNTRN();
void ENDTRN();
void NDCWIN(float xn, float yn, float zn, float& xw, float& yw, float& zw);
void WINNDC(float xw, float yw, float zw, float& xn, float& yn, float& zn);
void USRWIN(float xu, float yu, float zu, float& xw, float& yw, float& zw);
/// With mode 1 the modelling transformation is inverted first, with mode 0 the last inverse serves again.
void WINUSR(int mode, float xw, float yw, float zw, float& xu, float& yu, float& zu);

// Drawing ------------------------------------------------------------------------------------------------------
/// Draws to a point with line code 1 to 255, or moves there with 0. LINE keeps the current z.
void LINE(float x, float y, int code);
void LINE3(float x, float y, float z, int code);
/// Closed polygon through n points. Style 1 filled, 2 outline, from 3 hatched or patterned.
void POLY(std::span<const float> x, std::span<const float> y, int n, int style);
void POLY3(std::span<const float> x, std::span<const float> y, std::span<const float> z, int n, int style);
/// Marker at the current point.
void MARKER(int type);
void COTIND(int index);
/// Defines n colour-table entries from red, green and blue (0 to 1), or from hue (0 to 360), lightness, saturation.
void COTRGB(int first, std::span<const float> red, std::span<const float> green, std::span<const float> blue, int n);
void COTHLS(int first, std::span<const float> hue, std::span<const float> lightness, std::span<const float> saturation,
            int n);

// Text ---------------------------------------------------------------------------------------------------------
/// Writes a text at the current point, trailing blanks included. After the escape character N begins a new line,
/// C returns to the line's start, L and U switch to lower and upper case, S shifts the next character by 128 and a
/// full stop ends the text.
void CHARC(TextIn text);
void CESCAP(char character);
/// Distance from character to character and from line to line, in user coordinates.
void CSIZES(float advance, float pitch);
/// The parts of the two that a capital letter takes.
void CSIZEL(float width, float height);
void CSHEA(float shear);
/// The kernel strokes the characters (1) or the device draws them (0).
void SOFCHA(int on);
void CFONT(int font);
void CLANG(int language);
/// Integers: software characters, escape character, language, font. Reals: advance, pitch, width and height parts,
/// sine and cosine of the direction, shear, 0, horizontal and vertical justification.
void DATCHR(std::span<int> integers, int ni, std::span<float> reals, int nr);
/// The width of a text's widest line and its number of lines.
void DATCXC(TextIn text, float& width, int& lines);
/// The box of n text lines of a length, the first base line starting at (x, y), from its lower left corner
/// counter-clockwise, and where the last line would go on.
void DATCBX(float x, float y, float length, int n, float& xe, float& ye, std::span<float, 4> xs,
            std::span<float, 4> ys);

} // namespace quav
