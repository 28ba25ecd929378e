using System.Collections.Concurrent;
using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;

namespace Quillon.Framework.Bindory;

/// <summary>
/// Finds which kinds of members of a type are marked with [Inject]. Reads the assembly's metadata, since reflection would keep memory for
/// every member.
/// </summary>
static class MarkedMembers
{
    const MemberTypes All = MemberTypes.Field | MemberTypes.Property | MemberTypes.Method;

    /// <summary>
    /// The kinds of marked members, by module and by the type's metadata token. Null if a module's metadata can't be read.
    /// </summary>
    static readonly ConcurrentDictionary<Module, Dictionary<int, MemberTypes>?> modules = new();

    public static MemberTypes Of(Type type) =>
        modules.GetOrAdd(type.Module, Read) is { } marked ? marked.GetValueOrDefault(type.MetadataToken) : All;

    static unsafe Dictionary<int, MemberTypes>? Read(Module module)
    {
        if (!module.Assembly.TryGetRawMetadata(out var start, out var length)) return null;

        var tables = new MetadataReader(start, length);
        Dictionary<int, MemberTypes> marked = [];
        foreach (var handle in tables.CustomAttributes)
        {
            var attribute = tables.GetCustomAttribute(handle);
            var (type, kind) = attribute.Parent.Kind switch
            {
                HandleKind.FieldDefinition =>
                    (tables.GetFieldDefinition((FieldDefinitionHandle)attribute.Parent).GetDeclaringType(), MemberTypes.Field),
                HandleKind.MethodDefinition =>
                    (tables.GetMethodDefinition((MethodDefinitionHandle)attribute.Parent).GetDeclaringType(), MemberTypes.Method),
                HandleKind.PropertyDefinition =>
                    (GetDeclaringType(tables, (PropertyDefinitionHandle)attribute.Parent), MemberTypes.Property),
                _ => default,
            };

            if (kind == default || !IsInject(tables, attribute.Constructor)) continue;
            var token = MetadataTokens.GetToken(type);
            marked[token] = marked.GetValueOrDefault(token) | kind;
        }

        return marked;
    }

    /// <summary>Returns the type that declares a property, which is only known from the property's accessors.</summary>
    static TypeDefinitionHandle GetDeclaringType(MetadataReader tables, PropertyDefinitionHandle property)
    {
        var accessors = tables.GetPropertyDefinition(property).GetAccessors();
        return tables.GetMethodDefinition(accessors.Getter.IsNil ? accessors.Setter : accessors.Getter).GetDeclaringType();
    }

    static bool IsInject(MetadataReader tables, EntityHandle constructor)
    {
        var name = GetTypeName(tables, constructor);
        return !name.IsNil && tables.StringComparer.Equals(name, nameof(InjectAttribute));
    }

    static StringHandle GetTypeName(MetadataReader tables, EntityHandle constructor)
    {
        if (constructor.Kind == HandleKind.MethodDefinition)
        {
            var method = tables.GetMethodDefinition((MethodDefinitionHandle)constructor);
            return tables.GetTypeDefinition(method.GetDeclaringType()).Name;
        }
        var type = tables.GetMemberReference((MemberReferenceHandle)constructor).Parent;
        return type.Kind == HandleKind.TypeReference ? tables.GetTypeReference((TypeReferenceHandle)type).Name : default;
    }
}
