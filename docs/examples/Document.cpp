// Example: loads an XML document, validates it against its schema, changes an attribute, and prints the document.
#include "platform/ComError.h"
#include "platform/XmlSchemaCache.h"

#include <iostream>

// Returns 0 on success, 1 if loading, checking or any COM call fails, and 2 if the arguments are
// wrong.
int main(int argc, char** argv)
try {
    if (argc != 2) {
        std::cerr << "usage: document FOLDER   (contains Lamps.xml and LampSchema.xml)\n";
        return 2;
    }
    const std::filesystem::path folder = argv[1];

    // The cache is shared, because loading validates against it and the later check uses it again.
    const auto schemas = std::make_shared<XmlSchemaCache>();
    schemas->AddFile(folder / "LampSchema.xml");

    const auto [document, error] = LoadXmlFile(folder / "Lamps.xml", schemas);
    if (!document) {
        std::cerr << "Lamps.xml, line " << error.line << ": " << ToUtf8(error.reason) << '\n';
        return 1;
    }

    XmlNode lamp = document.SelectOne(u"//Lamp[@room='hall']");
    // The node belongs to the document's tree, so the change appears in the check and in the
    // output below.
    lamp.SetAttribute(u"on", u"1");
    if (const XmlError mistake = schemas->Check(document); mistake.code != 0) {
        std::cerr << "The change is not allowed: " << ToUtf8(mistake.reason) << '\n';
        return 1;
    }

    std::cout << ToUtf8(document.ToXml()) << '\n';
} catch (const ComError& error) {
    std::cerr << ToUtf8(error.Message() + u". " + error.Description()) << '\n';
    return 1;
}
