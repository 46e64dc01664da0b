// Provides the documents that the frame prints. Each document belongs to a DTM function. You can register a finished
// document, or create one from parameters. If a function has both, the registered document is printed.
#pragma once

#include "platform/Text.h"

#include <cstdint>

class IDocumentationService
{
public:
    virtual ~IDocumentationService() = default;

    // Asks the frame to print the document of a DTM function. Thread-safe. Logs errors instead of throwing exceptions.
    virtual void RequestPrint(std::int32_t function) = 0;

    // After initialization, call the following functions only on the command worker thread.

    // Returns the document as XML, or an empty string on failure. If `uploadAllowed` is true, this function may first
    // read outdated values from the device again.
    virtual Text GetDocumentation(std::int32_t function, bool uploadAllowed) = 0;

    // Like GetDocumentation(), but reads the id of the DTM function from the XML document `functionCall`.
    virtual Text GetDocumentationForFunctionCall(std::u16string_view functionCall, bool uploadAllowed) = 0;

    // Registers a finished XML document. Returns false if the DTM function already has a registered document.
    virtual bool RegisterFunctionDocumentation(std::int32_t function, const Text& document) = 0;
    virtual bool UnregisterFunctionDocumentation(std::int32_t function) = 0;

    // Creates a document that shows the current values of the data set. Returns false if the document already exists.
    virtual bool CreateDocumentation(std::int32_t function, const Text& title, const Text& rootName) = 0;

    // Creates a document with all parameters that the user interface of the DTM function shows. The values come from
    // the parameter store with the id `store`. Returns false if the document already exists.
    virtual bool CreateStoreDocumentation(std::int32_t function, std::uint32_t store, const Text& title,
                                          const Text& rootName) = 0;

    // The root section has the id 0 and exists from the start.
    virtual void SetRootSectionName(const Text& name, std::int32_t function) = 0;

    // Returns false if the document does not exist or already contains this section.
    virtual bool AddSection(std::uint32_t section, const Text& name, std::int32_t function) = 0;

    // Returns false if the document or the section does not exist.
    virtual bool RemoveSection(std::uint32_t section, std::int32_t function) = 0;

    // Has no effect if the section does not exist. Returns false only if the document does not exist.
    virtual bool AddSectionParameter(std::uint32_t parameter, std::int32_t function, std::uint32_t section) = 0;

    // Returns false if the document or the section does not exist.
    virtual bool RemoveSectionParameter(std::uint32_t parameter, std::int32_t function, std::uint32_t section) = 0;
};
