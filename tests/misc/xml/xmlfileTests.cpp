/*
 * Checks that whole XML documents are parsed strictly, with limits on depth and attributes and
 * errors that name their line, and that files give back what was written. Documents come from text
 * or from a temporary folder, and their values are compared through a helper that has first taken
 * over the declaration. The writer is held to the reader's limit of depth, so that its files can
 * be read again.
 */
#include <misc/core/codes.h>
#include <misc/xml/vxTiXMLReadWriteHelper.h>
#include <misc/xml/xmlfile.h>

#include <tests/support/Exceptions.h>
#include <tests/support/TemporaryFolder.h>

#include <string>
#include <tinyxml.h>

namespace
{

// The value holds /> and >, so a scan that ignores quotes would take the element for closed and
// get the depth wrong.
std::string Nest(std::size_t depth)
{
    std::string xml;
    for (std::size_t count = 0; count < depth; ++count)
        xml += "<axis id=\"/>\">";
    for (std::size_t count = 0; count < depth; ++count)
        xml += "</axis>";
    return xml;
}

// The names a0, a1 and so on differ, so a duplicate cannot be the reason for a refusal. The quoted
// = would double the count of a scan that ignores quotes.
std::string WithAttributes(std::size_t count)
{
    std::string xml = "<axis";
    for (std::size_t number = 0; number < count; ++number)
        xml += " a" + std::to_string(number) + "='='";
    return xml + "/>";
}

misc::vxstring ReadAttribute(const TiXmlDocument& document, const misc::vxstring& name)
{
    misc::vxTiXMLReadWriteHelper helper(u"", u"other");
    helper.ReadDeclaration(document.FirstChild()->ToDeclaration());
    return helper.GetAttribute(document.RootElement(), name);
}

TEST(ParseXml, ReadsEachValueInItsEncoding)
{
    struct Case
    {
        std::string encoding;
        std::string value;
        const char16_t* text;
    };
    // A parser that takes the last letter for the start of a longer one loses the quote behind it.
    for (const Case& example : {Case{"UTF-8", "Ma\xC3\x9F", u"Maß"},
                                Case{"UTF-8", "Ma\xDF", u"Maß"},
                                Case{"utf-8", "\xE4", u"ä"},
                                Case{"windows-1252", "Ma\xDF", u"Maß"},
                                Case{"windows-1252", "Ma\xC3\x9F", u"Maß"},
                                Case{"ISO-8859-1", "&#x20AC; &quot;&lt;", u"€ \"<"},
                                Case{"UTF-8", "R&#D &#x &#x41;", u"R&#D &#x A"},
                                Case{"UTF-8", "1\r\n2\r3\n4", u"1\n2\n3\n4"}})
    {
        // The second attribute is UTF-8 whatever is declared, so the encoding has to be found for
        // each value by itself: DF alone is read as ß, and C3 9F is ß even under windows-1252.
        const auto document = misc::ParseXml("<?xml version=\"1.0\" encoding=\"" + example.encoding +
                                             "\"?><tool name=\"" + example.value +
                                             "\" gr\xC3\xB6\xC3\x9F"
                                             "e=\"\xC3\xA4\"/>");
        EXPECT_EQ(ReadAttribute(*document, u"name"), example.text) << example.encoding;
        EXPECT_EQ(ReadAttribute(*document, u"größe"), u"ä") << example.encoding;
    }
    // Without a declaration, and behind a byte order mark, the value is still converted to UTF-8.
    EXPECT_STREQ(misc::ParseXml("\xEF\xBB\xBF<tool name=\"\xDF\"/>")->RootElement()->Attribute("name"), "\xC3\x9F");
}

TEST(ParseXml, RefusesWhatItCannotReadWhole)
{
    using namespace std::string_literals;
    // The s suffix keeps the null character inside the text, where a plain literal would end. The
    // million levels must end in an exception too, not in an exhausted stack.
    for (const std::string& xml : {""s,
                                   " "s,
                                   "<?xml version=\"1.0\"?>"s,
                                   "text <tool/>"s,
                                   "<tool>"s,
                                   "<tool name=\""s,
                                   "<tool/>\0<tool/>"s,
                                   "<?xml"s,
                                   Nest(misc::DeepestXmlElement + 1),
                                   WithAttributes(misc::MostXmlAttributes + 1),
                                   Nest(1'000'000)})
        EXPECT_THAT([&] { std::ignore = misc::ParseXml(xml); }, tests::Raises(0)) << xml.substr(0, 100);
    // Both limits are themselves still allowed.
    EXPECT_NO_THROW(std::ignore = misc::ParseXml(Nest(misc::DeepestXmlElement)));
    EXPECT_NO_THROW(std::ignore = misc::ParseXml(WithAttributes(misc::MostXmlAttributes)));
}

TEST(ParseXml, TellsTheLineOfAnError)
{
    // A \r\n counts as one line end. For the quote that is never closed, the line of its element
    // is told, not the end of the text.
    const std::pair<const char*, const char16_t*> cases[] = {
        {"<a></b>", u"Line 1: Error reading end tag."},
        {"<a>\r\n<b/>\r\n</b>\r\n</a>", u"Line 3: Error reading end tag."},
        {"<a>\n<b>\n</a>", u"Line 3: Error reading end tag."},
        {"<a>\n\n<b c=1 =2/></a>", u"Line 3: Error reading Attributes."},
        {"<a>\n<b c=\"1/>\n</a>\n", u"Line 2: Error parsing Element."},
        {"<a>\n<b>\n<!--", u"Line 3: Error reading Element value."},
        {"<a>\n<b/>", u"Line 2: Error reading Element value."},
    };
    for (const auto& [xml, message] : cases)
        EXPECT_THAT([&] { std::ignore = misc::ParseXml(xml); }, tests::Raises(0, message)) << xml;
}

TEST(WriteXmlFile, KeepsEveryCharacter)
{
    const tests::TemporaryFolder folder;
    const misc::vxstring fileName = folder.Path().string() + "/Fr\xC3\xA4ser.xml";
    // &#x41; has to come back as these six characters and not as A, and \r\n as both characters,
    // although ParseXml turns a raw \r\n in a value into \n.
    const misc::vxstring text = u" \"<&>' &#x41; &#x \t1\r\n2  ä € 🔧 ";
    TiXmlDocument document;
    document.InsertEndChild(TiXmlDeclaration("1.0", "UTF-8", ""));
    TiXmlElement tool("tool");
    misc::vxTiXMLReadWriteHelper::SetAttribute(tool, u"name", text);
    document.InsertEndChild(tool);

    misc::WriteXmlFile(fileName, document);
    EXPECT_EQ(ReadAttribute(*misc::ReadXmlFile(fileName), u"name"), text);

    const misc::vxstring missing = folder.Path().string() + "/missing/tool.xml";
    EXPECT_THAT([&] { misc::WriteXmlFile(missing, document); }, tests::Raises(misc::codes::CantWrite));
    EXPECT_THAT([&] { std::ignore = misc::ReadXmlFile(missing); }, tests::Raises(0));
}

TEST(WriteXmlFile, RefusesWhatCouldNotBeReadAgain)
{
    const tests::TemporaryFolder folder;
    const misc::vxstring fileName = folder.Path().string() + "/tool.xml";
    TiXmlDocument document;
    TiXmlNode* node = &document;
    // InsertEndChild returns the copy it has put into the tree, so each round goes one level
    // deeper.
    for (std::size_t depth = 0; depth < misc::DeepestXmlElement; ++depth)
        node = node->InsertEndChild(TiXmlElement("tool"));
    // A comment is no element and may stand below the deepest one.
    node->InsertEndChild(TiXmlComment("deepest"));
    misc::WriteXmlFile(fileName, document);
    EXPECT_NO_THROW(std::ignore = misc::ReadXmlFile(fileName));

    node->InsertEndChild(TiXmlElement("deeper"));
    EXPECT_THAT([&] { misc::WriteXmlFile(fileName, document); }, tests::Raises(0));
    // The refused document must not have spoilt the file written before.
    EXPECT_NO_THROW(std::ignore = misc::ReadXmlFile(fileName));
}

} // namespace
