// The declarations of all loaded schemas, in a form that documents can be checked against. Internal to the platform
// library.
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
    std::optional<std::string> defaultValue; // The value if the attribute is missing.
};

// An attribute in the declaration of an element type. The attribute is required if either this declaration or the
// attribute type says so. `defaultValue` overrides the default value of the attribute type.
struct XmlAttributeUse
{
    const XmlDeclaration* type;
    std::shared_ptr<const XmlName> name; // The name that is used if the attribute must be added.
    bool isRequired = false;
    std::optional<std::string> defaultValue;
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
    bool isOpen = true; // Attributes and children that are not declared are allowed, too.
    XmlDataType dataType;
    // Attributes of the element's own schema have an empty URI here, because documents write them without a prefix.
    XmlNameMap<XmlAttributeUse> attributes;
    XmlContentModel children;
};

// The element type and the attribute type with a given name. Both are null if a schema refers to the name, but no
// schema has declared the name yet.
struct XmlDeclaration
{
    std::string name; // The local name.
    std::unique_ptr<const XmlElementType> element;
    std::unique_ptr<const XmlAttributeType> attribute;
};

class XmlDeclarations
{
public:
    // Adds the declarations of a schema file. If the schema is invalid, throws ComError and adds none of them.
    void AddSchema(const std::string& uri, const XmlDocument& schema);

    bool HasSchema(std::string_view uri) const { return m_schemas.contains(std::string(uri)); }

    // Returns null if no schema contains the name.
    const XmlDeclaration* Find(XmlNameView name) const;

    XmlDeclaration& GetOrCreate(const XmlNameKey& name);

private:
    std::unordered_set<std::string> m_schemas;
    XmlNameMap<XmlDeclaration> m_names;
};
