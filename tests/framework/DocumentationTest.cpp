#include "framework/data/Documentation.h"

#include "framework/base/XMLLoader.h"
#include "tests/framework/Failure.h"
#include "tests/framework/SameXml.h"

TEST(Documentation, NestsListsAndDescribesVariables)
{
    ASSERT_TRUE(GetXMLLoader().LoadSchemaCache(FDT_1_2_1_SCHEMAS));
    CDocumentation documentation;
    documentation.Initialize(u"T", u"N", u"V", u"1", u"D", u"Top");
    documentation.PopVariableList(); // Has no effect on the top-level list.
    documentation.PushVariableList(u"A");
    documentation.AddDocumentVariable(u"x", u"1.5", FdtStatusFlag::Error);
    documentation.AddRange(u"", u"9");
    documentation.AddRange(u"10", u"20");
    documentation.AddUnit(u"");
    documentation.AddUnit(u"bar");
    documentation.PushVariableList(u"B");
    documentation.AddDocumentVariable(u"y", u"2");
    documentation.AddRange(u"", u"");
    documentation.PopVariableList();
    documentation.AddDocumentVariable(u"z", u"3");

    EXPECT_SAME_XML(
        documentation.GetXML(),
        u"<FDT xmlns='x-schema:DTMDocumentationSchema.xml' xmlns:fdt='x-schema:FDTDataTypesSchema.xml' title='T'>"
        u"<fdt:VersionInformation name='N' vendor='V' version='1' date='D'/>"
        u"<DocumentVariables fdt:name='Top'><DocumentVariables fdt:name='A'>"
        u"<DocumentVariables fdt:name='B'><DocumentVariable fdt:name='y' fdt:display='2'/></DocumentVariables>"
        u"<DocumentVariable fdt:name='x' fdt:display='1.5' fdt:statusFlag='error'>"
        u"<fdt:Unit><fdt:EnumeratorVariable><fdt:Variable><fdt:EnumeratorEntry index='1' name='bar'/></fdt:Variable>"
        u"</fdt:EnumeratorVariable></fdt:Unit>"
        u"<fdt:Ranges><fdt:Range><fdt:LowerRange><fdt:NumberData number=''/></fdt:LowerRange>"
        u"<fdt:UpperRange><fdt:NumberData number='9'/></fdt:UpperRange></fdt:Range>"
        u"<fdt:Range><fdt:LowerRange><fdt:NumberData number='10'/></fdt:LowerRange>"
        u"<fdt:UpperRange><fdt:NumberData number='20'/></fdt:UpperRange></fdt:Range></fdt:Ranges></DocumentVariable>"
        u"<DocumentVariable fdt:name='z' fdt:display='3'/></DocumentVariables></DocumentVariables></FDT>");
    EXPECT_EQ(Failure([&] { GetXMLLoader().Validate(u"Test", documentation.GetXML(), true); }), "none");
}

TEST(Documentation, ThrowsIfTheRequiredListOrVariableIsMissing)
{
    CDocumentation documentation;
    EXPECT_EQ(documentation.GetXML(), u"");
    documentation.PopVariableList();
    EXPECT_EQ(Failure([&] { documentation.PushVariableList(u""); }), "528 ");
    EXPECT_EQ(Failure([&] { documentation.AddDocumentVariable(u"", u""); }), "528 ");

    documentation.Initialize(u"", u"", u"", u"", u"", u"");
    EXPECT_EQ(Failure([&] { documentation.SetStatusFlag(FdtStatusFlag::None); }), "528 ");
    documentation.AddDocumentVariable(u"", u"");
    documentation.PushVariableList(u"");
    EXPECT_EQ(Failure([&] { documentation.AddUnit(u"bar"); }), "528 ");
    EXPECT_EQ(Failure([&] { documentation.AddRange(u"1", u"2"); }), "528 ");
}
