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

    // The functions below may only be called during initialization or on the command worker thread.

    // Returns an XML document, or an empty string on failure. If `uploadAllowed` is true, this function may first
    // refresh outdated values from the device.
    virtual Text GetDocumentation(std::int32_t function, bool uploadAllowed) = 0;

    // Like GetDocumentation(), but reads the id of the DTM function from `functionCall`, an XML document.
    virtual Text GetDocumentationForFunctionCall(std::u16string_view functionCall, bool uploadAllowed) = 0;

    virtual bool RegisterFunctionDocumentation(std::int32_t function, const Text& document) = 0;
    virtual bool UnregisterFunctionDocumentation(std::int32_t function) = 0;

    // Creates an empty document. Use AddSectionParameter() to add parameters, which are printed with their values from
    // the offline store.
    virtual bool CreateDocumentation(std::int32_t function, const Text& title, const Text& rootName) = 0;

    // Creates a document that lists every parameter shown by the user interface of the DTM function, with the values
    // from `store`.
    virtual bool CreateStoreDocumentation(std::int32_t function, std::uint32_t store, const Text& title,
                                          const Text& rootName) = 0;

    // Every created document contains a root section, which has the id 0.
    virtual void SetRootSectionName(const Text& name, std::int32_t function) = 0;
    virtual bool AddSection(std::uint32_t section, const Text& name, std::int32_t function) = 0;
    virtual bool RemoveSection(std::uint32_t section, std::int32_t function) = 0;

    // Call AddSection() first, except for the root section. If the section does not exist, AddSectionParameter()
    // ignores the parameter, but still returns true.
    virtual bool AddSectionParameter(std::uint32_t parameter, std::int32_t function, std::uint32_t section) = 0;
    virtual bool RemoveSectionParameter(std::uint32_t parameter, std::int32_t function, std::uint32_t section) = 0;
};
