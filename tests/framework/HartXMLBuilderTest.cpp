/*
 * Checks HART documents from both sides: CHartXMLBuilder writes them for a selected schema
 * version, and CHartXMLExtractor reads values from the document that it loaded last. Generated
 * documents are compared as XML, and errors by their text. Further tests cover the parsing of a
 * SchemaVersion and reading a document while the program exits.
 */
#include "framework/communication/HartXMLBuilder.h"
#include "common/StringUtilities.h"
#include "framework/communication/HARTStatus.h"
#include "framework/communication/HartXMLExtractor.h"
#include "tests/framework/Failure.h"
#include "tests/framework/SameXml.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace {

Text Document(std::u16string_view content)
{
    return u"<FDT xmlns='x-schema:FDTHARTCommunicationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml'>" +
           Text(content) + u"</FDT>";
}

} // namespace

TEST(HartXMLBuilder, WritesOnlyAttributesOfTheSelectedSchemaVersion)
{
    CHartXMLBuilder builder;
    // This status is not a command response, so its code 144 has to be written as a
    // CommunicationStatus.
    const HARTStatus lineFault{.deviceStatus = 64, .isCommandResponse = false, .responseCode = 144};
    // The version is part of the builder's state and affects the documents built after it is set.
    // The lambdas therefore build a new document on each call.
    const auto request = [&] { return builder.BuildConnectRequest(u"T", 63, u"S<1>"); };
    const auto response = [&] { return builder.BuildDataExchangeResponse(3, u"R", lineFault, u"0102", true); };

    EXPECT_SAME_XML(request(), Document(u"<ConnectRequest fdt:tag='T'><ShortAddress shortAddress='63'/>"
                                        u"</ConnectRequest>"));
    // This version is just below 1.2.1.0. The third number decides, 0 against 1, although the 9
    // after it is greater than 0.
    builder.SetSchemaVersion({1, 2, 0, 9});
    EXPECT_FALSE(CStringUtilities::Contains(response(), u"burstFrame"));

    // From here on, the documents contain the system tag and the burst flag. The angle brackets in
    // the system tag have to be escaped.
    builder.SetSchemaVersion({1, 2, 1, 0});
    EXPECT_SAME_XML(request(), Document(u"<ConnectRequest fdt:tag='T' fdt:systemTag='S&lt;1&gt;'>"
                                        u"<ShortAddress shortAddress='63'/></ConnectRequest>"));
    EXPECT_SAME_XML(response(), Document(u"<DataExchangeResponse commandNumber='3' communicationReference='R' "
                                         u"burstFrame='1'><fdt:CommunicationData byteArray='0102'/>"
                                         u"<Status deviceStatus='64'><CommunicationStatus value='144'/></Status>"
                                         u"</DataExchangeResponse>"));
    EXPECT_SAME_XML(builder.BuildConnectResponse(u"T", 5, true, u"R", 63),
                    Document(u"<ConnectResponse fdt:tag='T' preambleCount='5' primaryMaster='1' "
                             u"communicationReference='R'><ShortAddress shortAddress='63'/></ConnectResponse>"));
}

TEST(HartXMLExtractor, KeepsItsDocumentIfTheNextOneIsInvalid)
{
    CHartXMLExtractor reader;
    EXPECT_EQ(Failure([&] { reader.GetCommandNumber(); }), "528 ");

    reader.LoadXML(Document(u"<DataExchangeResponse commandNumber='255'><Status deviceStatus='64'>"
                            u"<CommandResponse value='32'/><CommunicationStatus value='144'/></Status>"
                            u"</DataExchangeResponse>"));
    EXPECT_TRUE(Failure([&] { reader.LoadXML(u"x"); }).starts_with("526 "));
    EXPECT_EQ(reader.GetCommandNumber(), 255);
    // A missing byte array is read as empty text, but a missing reference is an error that names
    // the path searched for.
    EXPECT_EQ(reader.GetByteArray(), u"");
    // The document contains a command response and a communication status. The communication status takes precedence.
    EXPECT_FALSE(reader.GetStatusBytes().isCommandResponse);
    EXPECT_EQ(Failure([&] { reader.GetCommunicationReference(); }), "545 //@communicationReference");

    // A command number has to fit into one byte. 255 was still valid above, but 256 must raise an
    // error and not wrap around to 0.
    reader.LoadXML(Document(u"<DataExchangeRequest commandNumber='256'/>"));
    EXPECT_NE(Failure([&] { reader.GetCommandNumber(); }), "none");
    EXPECT_EQ(Failure([&] { reader.GetStatusBytes(); }), "545 //Status/@deviceStatus");
}

TEST(SchemaVersion, ParsesEachDigitAfterTheLastDotSeparately)
{
    const auto parse = [](std::u16string_view text) {
        // The nines reveal which numbers Parse() leaves unchanged.
        SchemaVersion version{9, 9, 9, 9};
        version.Parse(text);
        return version;
    };
    // The 2 and the 1 after the dot become two separate numbers, and the last one keeps its 9. In
    // the next case, only the 0 follows the last dot, so it becomes the second number, and the 2.1
    // in the middle is ignored.
    EXPECT_EQ(parse(u"1.21"), (SchemaVersion{1, 2, 1, 9}));
    EXPECT_EQ(parse(u"1.2.1.0"), (SchemaVersion{1, 0, 9, 9}));
    EXPECT_EQ(parse(u"3."), (SchemaVersion{3, 9, 9, 9}));
    // Text without a dot is an error.
    EXPECT_EQ(Failure([&] { parse(u"12"); }), "573 ");
}

// A program may call exit() while its DTMs are still communicating.
TEST(HartXMLExtractor, ReadsDocumentsWhileTheProgramExits)
{
    // Static, so that the exit handler can use it without a capture. std::atexit() accepts only a
    // plain function.
    static constexpr auto c_readCommand = [] {
        CHartXMLExtractor extractor;
        extractor.LoadXML(Document(u"<DataExchangeRequest commandNumber='3'/>"));
        return extractor.GetCommandNumber();
    };
    const auto exitAndRead = [] {
        // This function runs after the destructors of all static objects that the first call to c_readCommand creates.
        std::atexit([] { std::_Exit(c_readCommand()); });
        // Has to come after std::atexit(), because exit handlers and the destructors of static
        // objects run in reverse order of their registration. If it came first, those objects
        // would still exist when the handler reads its document.
        c_readCommand();
        std::exit(0);
    };
    // The process asks for exit code 0, so code 3 can come only from the handler, which returns
    // the command number that it has read.
    EXPECT_EXIT(exitAndRead(), testing::ExitedWithCode(3), "");
}
