/*
 * Builds an English sentence for each kind of error, mostly from the fields of the exception and
 * not from its message. The overload is chosen at compile time by the static type: an error caught
 * as misc::vxException gets the general text even if it is of a more special class. A host
 * therefore has to catch the special classes first.
 */
#include <rovan/errors/vxRovanDefaultExceptionHandler.h>

#include <misc/core/numbertext.h>

namespace exceptions
{

using misc::vxstring;

// Serves classes without an overload of their own, too, such as vxRovanParameterException.
vxstring vxRovanDefaultExceptionHandler::BuildCompleteErrorMessage(const misc::vxException& error)
{
    return error.GetMessageWithHistory();
}

vxstring vxRovanDefaultExceptionHandler::BuildCompleteErrorMessage(const rovan::vxRovanMachDefException& error)
{
    vxstring text = error.GetMessage();
    // Each entry gets a space in front, whatever it contains: the entries " (", "X" and ")" add "
    // ( X )" to the message.
    for (const auto& [code, message] : error.GetHistory())
        text += u" " + message;
    return text;
}

// Reads the stored name and mode, so SetFileName and SetAccessMode change this sentence, though
// not the message of the exception.
vxstring vxRovanDefaultExceptionHandler::BuildCompleteErrorMessage(const vxFileAccessException& error)
{
    const vxstring text = u"Couldn't open file: " + error.GetFileName() + u" in ";
    switch (error.GetAccessMode())
    {
    case vxFileAccessException::Read:
        return text + u"READ mode";
    case vxFileAccessException::Write:
        return text + u"Write mode";
    case vxFileAccessException::ReadWrite:
        return text + u"Read/Write mode";
    default:
        return text; // a host may store any number
    }
}

vxstring vxRovanDefaultExceptionHandler::BuildCompleteErrorMessage(const vxRovanConfigMismatchException& error)
{
    // Whatever isn't ValueGet is told as VALUE_SET.
    const bool isGet = error.GetOperation() == vxRovanConfigMismatchException::ValueGet;
    return vxstring(u"Configuration mismatch! Couldn't execute operation: ") + (isGet ? u"VALUE_GET" : u"VALUE_SET") +
           u" on element: " + error.GetElementName();
}

vxstring vxRovanDefaultExceptionHandler::BuildCompleteErrorMessage(const vxRovanInitializationException& error)
{
    switch (error.GetExceptionCause())
    {
    case vxRovanInitializationException::AllocationFailed:
        return u"Allocation failed during INIT of the machine simulator";
    case vxRovanInitializationException::ResourceFileMissing:
        return u"Txt resource file could not be found";
    // Takes UnknownFailure as well as numbers outside the enum.
    default:
        return u"Unknown failure during INIT of the machine simulator";
    }
}

// Uses the names as they are now, including those set after the exception was built.
vxstring vxRovanDefaultExceptionHandler::BuildCompleteErrorMessage(const vxRovanStateException& error)
{
    return u"Operation: " + error.GetFunctionName() + u" is not supported in the state: " + error.GetStateName();
}

vxstring vxRovanDefaultExceptionHandler::BuildCompleteErrorMessage(const vxRovanToolPathFormatSemanticException& error)
{
    return u"Semantic error occurred while parsing the toolpath file: " + error.GetMessage();
}

vxstring vxRovanDefaultExceptionHandler::BuildCompleteErrorMessage(const vxRovanToolPathFormatSyntaxException& error)
{
    // The line number is told as the exception has it, with nothing added for counting from 0 or
    // 1.
    return u"Syntax error occurred while parsing line " + misc::ToString(error.GetLineNumber()) +
           u" of the toolpath file: " + error.GetMessage();
}

vxstring vxRovanDefaultExceptionHandler::BuildCompleteErrorMessage(const vxRovanUIBindingsException& error)
{
    // Other causes aren't named: for them the text ends after the colon and a space.
    const bool isDuplicate = error.GetCause() == vxRovanUIBindingsException::DuplicatedBinding;
    return vxstring(u"Key binding error: ") + (isDuplicate ? u" duplicated binding" : u"");
}

} // namespace exceptions
