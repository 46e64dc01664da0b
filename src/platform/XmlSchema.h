// The declarations from all loaded schemas, in the form used to validate documents. Internal to the platform library.
#pragma once

#include "platform/XmlContentModel.h"
#include "platform/XmlDataType.h"
#include "platform/XmlTree.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>

struct XmlNameView
{
    std::string_view uri;
    std::string_view local;
};

struct XmlNameKey
{
    std::string uri;
    std::string local;

    operator XmlNameView() const { return {uri, local}; }
};

struct XmlNameHash
{
    using is_transparent = void;
    std::size_t operator()(XmlNameView name) const
    {
        const std::hash<std::string_view> hash;
        return hash(name.uri) * 31 + hash(name.local);
    }
};

struct XmlNameEqual
{
    using is_transparent = void;
    bool operator()(XmlNameView left, XmlNameView right) const
    {
        return left.local == right.local && left.uri == right.uri;
    }
};

template <typename T>
using XmlNameMap = std::unordered_map<XmlNameKey, T, XmlNameHash, XmlNameEqual>;

struct XmlAttributeType
{
    XmlDataType dataType;
    bool isRequired = false;
    std::optional<std::string> defaultValue; // Used if the attribute is missing.
};

// Describes how one element type uses an attribute. Several element types can share the attribute's declaration.
struct XmlAttributeUse
{
    const XmlDeclaration* attributeDeclaration;
    std::shared_ptr<const XmlName> name;

    // The attribute is required if either this flag or XmlAttributeType::isRequired is set.
    bool isRequired = false;
    std::optional<std::string> defaultValue; // Overrides the default value of the attribute type.
};

struct XmlElementType
{
    enum class Content
    {
        Empty,
        TextOnly,
        ElementsOnly,
        Mixed
    };

    Content content = Content::Mixed;
    bool allowsUndeclaredContent = true; // Allows attributes and children that are not declared.
    XmlDataType dataType;

    // Indexed by attribute name. The name has no namespace URI if the element's own schema declares the attribute,
    // because such attributes have no prefix in documents.
    XmlNameMap<XmlAttributeUse> attributes;
    XmlContentModel contentModel;
};

// The element type and the attribute type that share a name. A pointer is null if no loaded schema declares that type.
struct XmlDeclaration
{
    std::string name; // The local name.
    std::unique_ptr<const XmlElementType> elementType;
    std::unique_ptr<const XmlAttributeType> attributeType;
};

class XmlDeclarations
{
public:
    // Adds the types that `schema` declares. If the schema is invalid, throws ComError and adds no types.
    void AddSchema(const std::string& uri, const XmlDocument& schema);

    bool HasSchema(std::string_view uri) const { return m_schemaUris.contains(std::string(uri)); }

    // Returns null if the name does not appear in any loaded schema.
    const XmlDeclaration* Find(XmlNameView name) const;

    XmlDeclaration& GetOrCreate(const XmlNameKey& name);

private:
    std::unordered_set<std::string> m_schemaUris;
    XmlNameMap<XmlDeclaration> m_declarationsByName;
};
