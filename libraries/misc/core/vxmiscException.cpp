/*
 * Gives an exception the fixed text that belongs to its error code. The constructor looks the code
 * up in a table built from the rows below and passes code, text and previous exception on to the
 * base, which turns the previous one into history.
 */
#include <misc/core/vxmiscException.h>

#include <misc/core/CodeTable.h>

namespace
{

using namespace misc::codes;

// One row holds a code and its text. The rows on matrices and vectors use the same codes as
// vxMathException and the words of its prefixes without the colon, so a change of wording there
// belongs here, too.
constexpr misc::CodeText ExceptionTexts[] = {
    {UnexpectedEndOfLog, u"Unexpected end of binary log stream!"},
    {CantWrite, u"Unexpected end of output stream!"},
    {2157, u"Conversion from 64-bit data to 32-bit data failed"},
    {CantMakeText, u"Conversion from value to string failed"},
    {TextTooLong, u"String too big. It can not be stored"},
    {NoNumberInText, u"Conversion from string to value failed"},
    {3600, u"The requested message doesn't exist!"},
    {CantLoadFile, u"The requested file couldn't be loaded!"},
    {3602, u"Failed to unload the resource file!"},
    {3603, u"Failed locking specified resource!"},
    {CantLoadResource, u"Failed loading specified resource!"},
    {ResourceNotFound, u"The requested resource was not found!"},
    {InvalidMessageMap, u"Invalid entry found while parsing custom resource VXMSGMAP!"},
    {NoResourceLibrary, u"Resource dll is not initialized!"},
    {5503, u"No container available, insertion failed."},
    {6000, u"USER_BREAK"},
    {6252, u"Parser not implemented!"},
    {6253, u"Unknown keyword!"},
    {UnknownMathError, u"Undefined MATH EXCEPTION TYPE!!! Please review vxMathException"},
    {DivisionByZero, u"Division by zero exception"},
    {IncompatibleVectors, u"Incompatible vectors"},
    {IncompatibleMatrices, u"Incompatible matrices"},
    {IncompatibleMatrixAndVector, u"Matrix and vector are incompatible"},
    {IncompatibleOperands, u"Incompatible pair of matrices for this operation"},
    {MatrixNotSquare, u"Matrix not square"},
    {InvalidMatrixParameters, u"Matrix creation parameters are invalid"},
    {InvalidVectorParameters, u"Vector creation parameters are invalid"},
    {SingularMatrix, u"Determinant is zero, cannot find matrix inverse"},
    {UnknownAction, u"Unrecognized action string"},
    {ActionHasCommand, u"The given action string is already employed"},
    {ActionNotInSheet, u"Given action was not found in action string sheet"},
    {UnknownFileKeyword, u"No action string found for given file keyword"},
    {ActionWithoutKeyword, u"No keyword found for given action string"},
    {ActionHasKeyword, u"A keyword was already assigned for the given action string"},
    {8006, u"Value is out of range"},
    {Utf8NotSupported, u"UTF-8 encoding is not supported"},
    {10008, u"Unknown file format."},
    {10009, u"Duplicate message IDs found during string table generation for resource dll."},
    {IndexOutOfBounds, u"Index out of bounds"},
    {UnexpectedEndOfInput, u"Unexpected end of input stream!"},
    {10013, u"Conversion to ascii failed"},
};
// constexpr makes the table ready before any code runs, so errors raised while static objects of
// other files are built can use it.
constexpr misc::CodeTable ExceptionTable(ExceptionTexts);

} // namespace

// With code 6000 and a previous exception, GetMessageWithHistory gives USER_BREAK and a colon,
// then the previous text on the next line, indented by one space. The previous exception may be
// null and is needed only during the call.
vxmiscException::vxmiscException(std::uint32_t errorCode, const misc::vxException* previous)
    : vxRaisable(errorCode, ExceptionTable.GetText(errorCode), previous)
{
}
