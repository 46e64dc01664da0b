// Provides the documents that the frame application prints. A DTM function can have a ready-made document, which is
// registered as XML, or a document that is created from parameters. If the function has both, the registered document
// is printed.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IDocumentationService
{
public:
    virtual ~IDocumentationService() = default;

    // Asks the frame application to print the document of a DTM function. Thread-safe. Logs errors instead of throwing
    // exceptions.
    virtual void RequestPrint(std::int32_t function) = 0;

    // After initialization, call all functions below only on the command worker thread.

    // Returns the document that the frame application prints for a DTM function, as XML. Returns an empty string on
    // failure. If `uploadAllowed` is true, this function may first refresh outdated values from the device.
    virtual Text GetDocumentation(std::int32_t function, bool uploadAllowed) = 0;

    // Like GetDocumentation(), but `functionCall` is an XML document that contains the id of the DTM function.
    virtual Text GetDocumentationForFunctionCall(std::u16string_view functionCall, bool uploadAllowed) = 0;

    // Registers a ready-made XML document, which GetDocumentation() then returns for the DTM function. Returns false if
    // the DTM function already has a registered document.
    virtual bool RegisterFunctionDocumentation(std::int32_t function, const Text& document) = 0;
    virtual bool UnregisterFunctionDocumentation(std::int32_t function) = 0;

    // Creates an empty document for a DTM function. Use AddSectionParameter() to add parameters. They are printed with
    // the values from the DTM's data set, not with values read from the device. Returns false if a document was already
    // created for the DTM function.
    virtual bool CreateDocumentation(std::int32_t function, const Text& title, const Text& rootName) = 0;

    // Creates a document that lists every parameter shown by the user interface of a DTM function. The values come from
    // the parameter store with the id `store`. Returns false if a document was already created for the DTM function.
    virtual bool CreateStoreDocumentation(std::int32_t function, std::uint32_t store, const Text& title,
                                          const Text& rootName) = 0;

    // Sets the name of the section with the id 0, which every created document contains from the start.
    virtual void SetRootSectionName(const Text& name, std::int32_t function) = 0;

    // Returns false if no document was created for the DTM function, or if the document already contains this section.
    virtual bool AddSection(std::uint32_t section, const Text& name, std::int32_t function) = 0;

    // Returns false if no document was created for the DTM function, or if the document does not contain this section.
    virtual bool RemoveSection(std::uint32_t section, std::int32_t function) = 0;

    // Adds a parameter to a section of the document that was created for a DTM function. Returns false if there is no
    // such document. If the document exists but does not contain the section, does nothing and returns true.
    virtual bool AddSectionParameter(std::uint32_t parameter, std::int32_t function, std::uint32_t section) = 0;

    // Returns false if no document was created for the DTM function, or if the document does not contain this section.
    virtual bool RemoveSectionParameter(std::uint32_t parameter, std::int32_t function, std::uint32_t section) = 0;
};
