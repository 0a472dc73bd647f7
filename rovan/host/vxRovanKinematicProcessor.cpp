/*
 * Offers machine kinematics to hosts without a simulation, by wrapping a
 * vxMachineKinematicsProcessor. One constructor reads the machine from a file and turns reading
 * errors into one class of exception; the other takes a definition that is already loaded. The
 * remaining methods pass their arguments straight to the processor, whose axis values and
 * transforms are the only state.
 */
#include <rovan/host/vxRovanKinematicProcessor.h>

#include <rovan/errors/vxRovanDefaultExceptionHandler.h>
#include <rovan/kinematics/vxMachineKinematicsProcessor.h>
#include <rovan/machine/v2xml/vxV2XMLReader.h>

namespace
{

using rovan::vxMachineKinematicsProcessor;

std::unique_ptr<vxMachineKinematicsProcessor> Load(const misc::vxstring& fileName,
                                                   const vxRovanKinematicProcessor::Mountings& mountings)
{
    vxIMachineStream files(fileName);
    const auto definition = rovan::vxV2XMLReader(files).Read({.skipPostDefinitions = true});
    auto processor = std::make_unique<vxMachineKinematicsProcessor>(true);
    // Null mountings become an empty list, so a machine without magazines mounted takes the same
    // path.
    processor->SetMachineDefinition(*definition, mountings ? *mountings : vxMachineKinematicsProcessor::Mountings());
    return processor;
}

/// Hosts get one class of errors, with the whole text in the message, whatever went wrong.
template <class Error>
[[noreturn]] void ThrowForUser(const Error& error)
{
    // The error code is kept, so hosts can still tell the cases apart by number.
    throw misc::vxException(error.GetErrorCode(),
                            exceptions::vxRovanDefaultExceptionHandler::BuildCompleteErrorMessage(error));
}

} // namespace

// The try stands before the initialiser list because Load runs there; a try inside the body
// wouldn't catch its exceptions. Both handlers throw again, so no half-built object remains.
vxRovanKinematicProcessor::vxRovanKinematicProcessor(const misc::vxstring& fileName, const Mountings& mountings)
try : m_processor(Load(fileName, mountings)) {}
catch (const rovan::vxRovanMachDefException& error)
{
    ThrowForUser(error);
}
catch (const misc::vxException& error)
{
    ThrowForUser(error);
}

vxRovanKinematicProcessor::vxRovanKinematicProcessor(const misc::vxAutoPointer<rovan::vxRovanMachDef>& definition,
                                                     const Mountings& mountings)
    : m_processor(std::make_unique<vxMachineKinematicsProcessor>(definition, mountings))
{
}

// Defined here because the header only declares the processor's class, and the unique_ptr needs
// the complete type to delete it.
vxRovanKinematicProcessor::~vxRovanKinematicProcessor() = default;

void vxRovanKinematicProcessor::ApplyAxisValues(const std::vector<std::pair<misc::vxstring, double>>& values)
{
    m_processor->ApplyAxisValues(values);
}

double vxRovanKinematicProcessor::GetAxisValue(const misc::vxstring& axisName) const
{
    return m_processor->GetAxisValue(axisName);
}

void vxRovanKinematicProcessor::ResetAxes()
{
    m_processor->ResetAxes();
}

void vxRovanKinematicProcessor::SetCoordinateTransformMatrix(const misc::vxstring& name, const Matrix& matrix)
{
    m_processor->SetCoordinateTransformMatrix(name, matrix);
}

const vxRovanKinematicProcessor::Matrix& vxRovanKinematicProcessor::GetObjectTransform(const misc::vxstring& name) const
{
    return m_processor->GetObjectTransform(name);
}

vxRovanKinematicProcessor::Matrix
vxRovanKinematicProcessor::GetRelativeObjectTransform(const misc::vxstring& name,
                                                      const misc::vxstring& referenceName) const
{
    return m_processor->GetRelativeObjectTransform(name, referenceName);
}
