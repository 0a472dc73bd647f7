#include <misc/core/vxmiscException.h>

#include <misc/core/CodeTable.h>

namespace
{

constexpr misc::CodeText Texts[] = {
    {2018, u"Unexpected end of binary log stream!"},
    {2149, u"Unexpected end of output stream!"},
    {2157, u"Conversion from 64-bit data to 32-bit data failed"},
    {2576, u"Conversion from value to string failed"},
    {2578, u"String too big. It can not be stored"},
    {2579, u"Conversion from string to value failed"},
    {3600, u"The requested message doesn't exist!"},
    {3601, u"The requested file couldn't be loaded!"},
    {3602, u"Failed to unload the resource file!"},
    {3603, u"Failed locking specified resource!"},
    {3604, u"Failed loading specified resource!"},
    {3605, u"The requested resource was not found!"},
    {3606, u"Invalid entry found while parsing custom resource VXMSGMAP!"},
    {3607, u"Resource dll is not initialized!"},
    {5503, u"No container available, insertion failed."},
    {6000, u"USER_BREAK"},
    {6252, u"Parser not implemented!"},
    {6253, u"Unknown keyword!"},
    {7100, u"Undefined MATH EXCEPTION TYPE!!! Please review vxMathException"},
    {7101, u"Division by zero exception"},
    {7103, u"Incompatible vectors"},
    {7104, u"Incompatible matrices"},
    {7105, u"Matrix and vector are incompatible"},
    {7109, u"Incompatible pair of matrices for this operation"},
    {7110, u"Matrix not square"},
    {7111, u"Matrix creation parameters are invalid"},
    {7112, u"Vector creation parameters are invalid"},
    {7113, u"Determinant is zero, cannot find matrix inverse"},
    {8000, u"Unrecognized action string"},
    {8001, u"The given action string is already employed"},
    {8002, u"Given action was not found in action string sheet"},
    {8003, u"No action string found for given file keyword"},
    {8004, u"No keyword found for given action string"},
    {8005, u"A keyword was already assigned for the given action string"},
    {8006, u"Value is out of range"},
    {8007, u"UTF-8 encoding is not supported"},
    {10008, u"Unknown file format."},
    {10009, u"Duplicate message IDs found during string table generation for resource dll."},
    {10011, u"Index out of bounds"},
    {10012, u"Unexpected end of input stream!"},
    {10013, u"Conversion to ascii failed"},
};
constexpr misc::CodeTable Table(Texts);

} // namespace

vxmiscException::vxmiscException(std::uint32_t errorCode, const misc::vxException* previous)
    : vxRaisable(errorCode, Table.GetText(errorCode), previous)
{
}
