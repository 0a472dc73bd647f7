/*
 * Checks how attribute text passes between TinyXML's bytes and UTF-16 strings, and what decides
 * about its encoding. A helper starts with the version and encoding of its constructor;
 * ReadDeclaration then replaces them by what the document declares, so it runs before values are
 * read or text is written.
 */
#include <misc/xml/vxTiXMLReadWriteHelper.h>

#include <tests/support/Exceptions.h>

#include <tinyxml.h>

namespace
{

using Helper = misc::vxTiXMLReadWriteHelper;

/// The attribute "name" of an element "tool", read by way of the document's own declaration.
misc::vxstring ReadName(const std::string& xml)
{
    TiXmlDocument document;
    document.Parse(xml.c_str());
    Helper helper(u"1.0", u"UTF-8");
    helper.ReadDeclaration(document.FirstChild() != nullptr ? document.FirstChild()->ToDeclaration() : nullptr);
    return helper.GetAttribute(document.FirstChildElement("tool"), u"name");
}

TEST(vxTiXMLReadWriteHelper, ReadsValuesInTheirEncoding)
{
    struct Case
    {
        const char* encoding;
        const char* value;
        const char16_t* text;
    };
    for (const Case& example : {
             // The declaration does not settle it alone: the bytes E4 and 80 are not valid UTF-8
             // here, so they are read as windows-1252 even under UTF-8, which gives ä and €.
             Case{"UTF-8", "Fr\xC3\xA4ser", u"Fräser"},
             Case{"utf-8", "Fr\xC3\xA4ser", u"Fräser"},
             Case{"UTF-8", "Fr\xE4ser \x80", u"Fräser €"},
             Case{"windows-1252", "Fr\xE4ser \x80", u"Fräser €"},
             Case{"UTF-8", "\xF0\x9F\x94\xA7", u"🔧"},
         })
        EXPECT_EQ(ReadName("<?xml version=\"1.0\" encoding=\"" + std::string(example.encoding) + "\"?><tool name=\"" +
                           example.value + "\"/>"),
                  example.text);
    // The first child is the tool itself, so ToDeclaration gives null and the encoding of the
    // constructor stays.
    EXPECT_EQ(ReadName("<tool name=\"Fr\xC3\xA4ser\"/>"), u"Fräser");
    EXPECT_EQ(ReadName("<tool/>"), u"");
}

TEST(vxTiXMLReadWriteHelper, TakesOverTheDeclaration)
{
    struct Case
    {
        const char* declared;
        const char16_t* encoding;
        const char* text;
    };
    // An empty encoding counts as UTF-8 and other spellings of it are unified, while ISO-8859-1 is
    // kept and Ä becomes the single byte C4.
    for (const Case& example : {Case{"", u"UTF-8", "\xC3\x84"},
                                Case{"UTF8", u"UTF-8", "\xC3\x84"},
                                Case{"Utf-8", u"UTF-8", "\xC3\x84"},
                                Case{"ISO-8859-1", u"ISO-8859-1", "\xC4"}})
    {
        Helper helper(u"1.0", u"other");
        const TiXmlDeclaration declaration("1.1", example.declared, "");
        helper.ReadDeclaration(&declaration);
        // Null must leave the version and encoding as the first call set them.
        helper.ReadDeclaration(nullptr);
        EXPECT_EQ(helper.GetVersion(), u"1.1");
        EXPECT_EQ(helper.GetEncoding(), example.encoding);
        EXPECT_EQ(helper.ToDocumentText(u"Ä"), example.text);
    }
}

TEST(vxTiXMLReadWriteHelper, WritesUtf8)
{
    TiXmlElement element("tool");
    Helper::SetAttribute(element, u"größe", u"Ä");
    Helper::SetAttribute(element, u"größe", u"€");
    // The literal is split because \x9Fe would be read as one escape.
    EXPECT_STREQ(element.Attribute("gr\xC3\xB6\xC3\x9F"
                                   "e"),
                 "\xE2\x82\xAC");
    EXPECT_EQ(Helper(u"1.0", u"").GetName(&element), u"tool");
}

TEST(vxTiXMLReadWriteHelper, RefusesMissingElements)
{
    const Helper helper(u"1.0", u"UTF-8");
    EXPECT_THAT([&] { std::ignore = helper.GetAttribute(nullptr, u"name"); },
                tests::Raises(0, u"Trying to get attribute value for NULL XML element"));
    EXPECT_THAT([&] { std::ignore = helper.GetName(nullptr); },
                tests::Raises(0, u"Trying to get name for NULL XML element"));
}

} // namespace
