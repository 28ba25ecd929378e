using System.Reflection;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace Quillon.Serialisation;

/// <summary>
/// Converts records to and from text that people can read, for logs, comparisons and tools. Subtypes of a family are written with their
/// type's name. When they are read, the named type must belong to the family.
/// </summary>
public static class TesselJson
{
    public const string TypeHintName = "_type";

    [ThreadStatic] static TesselRoot? currentRoot;

    static readonly JsonSerializerOptions options = new()
    {
        IncludeFields = true,
        MaxDepth = ProtoInput.MaxDepth * 2,
        NumberHandling = JsonNumberHandling.AllowNamedFloatingPointLiterals,
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        Converters = { new GuidConverter() },
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { Shape } },
    };

    public static bool TypeHintPredicate(Type type) => typeof(DerivedTesselItem).IsAssignableFrom(type);

    public static string Serialize(object? obj) => JsonSerializer.Serialize(obj, KnownTypeOf(obj), options);

    /// <param name="settings">Layout of the text. It doesn't change which fields are written.</param>
    public static string Serialize(object? obj, JsonWriterOptions settings)
    {
        using MemoryStream text = new();
        using (Utf8JsonWriter writer = new(text, settings)) JsonSerializer.Serialize(writer, obj, KnownTypeOf(obj), options);
        return Encoding.UTF8.GetString(text.GetBuffer(), 0, (int)text.Length);
    }

    public static object? Deserialize(string text, Type type, bool resolveOneOfs) => Deserialize(text, type, null, resolveOneOfs);

    public static T? Deserialize<T>(string text, bool resolveOneOfs) => Deserialize<T>(text, null, resolveOneOfs);

    public static T? Deserialize<T>(string text, TesselRoot? root, bool resolveOneOfs) =>
        (T?)Deserialize(text, typeof(T), root, resolveOneOfs);

    /// <param name="root">The root of all records that are read, including nested ones.</param>
    /// <param name="resolveOneOfs">
    /// For the base type of a family: whether the type's name in the text determines which subtype is created.
    /// </param>
    public static object? Deserialize(string text, Type type, TesselRoot? root, bool resolveOneOfs)
    {
        var outer = currentRoot;
        currentRoot = root;
        try
        {
            if (resolveOneOfs || !TypeHintPredicate(type)) return JsonSerializer.Deserialize(text, type, options);
            // Only the outer record's type name is ignored. Nested records keep their types.
            var record = JsonSerializer.Deserialize<JsonObject>(text, options);
            record?.Remove(TypeHintName);
            return record.Deserialize(type, options);
        }
        finally
        {
            currentRoot = outer;
        }
    }

    public static T Copy<T>(T obj) where T : notnull =>
        (T)Deserialize(Serialize(obj), obj.GetType(), (obj as TesselItem)?.Root, true)!;

    /// <summary>Returns the type whose name is written. If the subtype is unknown to this build, that is the family's base type.</summary>
    static Type KnownTypeOf(object? obj)
    {
        var type = obj?.GetType() ?? typeof(object);
        return TypeHintPredicate(type) && type.IsNested ? type.BaseType! : type;
    }

    static void Shape(JsonTypeInfo info)
    {
        if (!typeof(ProtoItem).IsAssignableFrom(info.Type) || info.Kind != JsonTypeInfoKind.Object) return;

        // Only stored fields are written. Properties resolve references, and would add half of the configuration to the text.
        for (var i = info.Properties.Count - 1; i >= 0; i--)
            if (info.Properties[i].AttributeProvider is not FieldInfo)
                info.Properties.RemoveAt(i);

        if (!info.Type.IsAbstract)
            info.CreateObject = () => TypeConstructors.Get(info.Type).Create(currentRoot);

        if (!TypeHintPredicate(info.Type)) return;
        info.PolymorphismOptions = new()
        {
            TypeDiscriminatorPropertyName = TypeHintName,
            UnknownDerivedTypeHandling = JsonUnknownDerivedTypeHandling.FallBackToNearestAncestor,
        };
        foreach (var kind in info.Type.Assembly.GetTypes().Where(type => info.Type.IsAssignableFrom(type) && !type.IsNested))
            info.PolymorphismOptions.DerivedTypes.Add(new(kind, $"{kind.FullName}, {kind.Assembly.GetName().Name}"));
    }

    sealed class GuidConverter : JsonConverter<TesselGuid>
    {
        public override TesselGuid Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
            TesselGuid.FromHexString(reader.GetString());

        public override void Write(Utf8JsonWriter writer, TesselGuid value, JsonSerializerOptions options) =>
            writer.WriteStringValue(value.ToString());
    }
}
