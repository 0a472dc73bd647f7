#pragma once

#include <post/vxGenericPostDef.h>

class TiXmlDocument;

/// Reads the post definitions in the file of a machine without the machine. vxV2XMLReader reads them along with it.
///
/// Definitions are in the units of the file. What is wrong in one raises post::vxPostException, or NoNumberInText for
/// what should be a number.
class ROVAN_API vxPostDefXMLReader
{
public:
    using Units = measures::vxMeasurable::Units;

    /// The defaults take the place of the parameters that a file leaves out. Without them, those of a new vxQDLParam
    /// are taken.
    void SetDefaultParams(const post::vxQDLParam& parameters) { m_defaults = parameters; }

    /// All of them, in the order of the file.
    /// @throws misc::vxException with code 0, "Xml file not found." or "Corrupted Xml file."
    [[nodiscard]] std::vector<vxGenericPostDef> ReadPostDefinitions(const misc::vxstring& path) const;
    [[nodiscard]] std::vector<misc::vxstring> ListPostSettingsIds(const misc::vxstring& path) const;

    /// The first one of that id.
    /// @param id empty for the first one at all, which may be missing, or too old to be read
    /// @param check whether its axes must make up a whole machine
    /// @throws misc::vxException with code 0 and the parser's text for a file that can't be read
    [[nodiscard]] vxGenericPostDef ReadPostSettings(const misc::vxstring& path, const misc::vxstring& id,
                                                    bool check) const;
    /// @throws post::vxPostException UnknownPostSettings when there is none of that id, NoUnits and UnknownUnits
    [[nodiscard]] vxGenericPostDef ReadPostDefinition(const TiXmlDocument& document, const misc::vxstring& id,
                                                      bool check) const;

    /// What a machine is loaded with. Without a choice of angles, the best pair is found automatically.
    /// @param selectFirstPair which of the two pairs of rotary angles is always taken
    /// @param startAngles of which one is 0: the other one then decides
    /// @param startAngle for the pair that is selected
    [[nodiscard]] static post::vxQDLParam
    MakeDefaultQDLParam(Units units, post::vxQDLParam::MachineLimits limits = post::vxQDLParam::AllLimits,
                        std::optional<bool> selectFirstPair = {}, bool filterDuplicates = false,
                        std::optional<std::pair<double, double>> startAngles = {},
                        std::optional<double> startAngle = {});

private:
    std::optional<post::vxQDLParam> m_defaults;
};
