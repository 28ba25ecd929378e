using System.Collections.Concurrent;
using System.Reflection;

namespace Quillon.Serialisation;

/// <summary>Creates records of one type for code that knows the type only as a value.</summary>
public abstract class TypeConstructors
{
    static readonly ConcurrentDictionary<Type, TypeConstructors> cache = new();

    public abstract Type Type { get; }

    public abstract ProtoItem Create(TesselRoot? root);

    public abstract Array CreateArray(int length);

    /// <summary>Creates a record of the type, or of the subtype that the reader's current message names.</summary>
    internal abstract ProtoItem CreateFor(ProtoInput input);

    /// <summary>The entry that was generated with the type. The one look-up by reflection is remembered.</summary>
    public static TypeConstructors Get(Type type) => cache.GetOrAdd(type, static type =>
    {
        const BindingFlags Declared = BindingFlags.Public | BindingFlags.Static | BindingFlags.DeclaredOnly;
        return type.GetField("_Constructors", Declared)?.GetValue(null) as TypeConstructors
            ?? throw new ArgumentException($"{type.FullName} is no record: it has no generated constructors");
    });
}

/// <param name="create">Makes a record that belongs to a root.</param>
/// <param name="createKind">On the base of a family: makes the subtype with an id.</param>
public sealed class TypeConstructors<T>(Func<TesselRoot?, T> create, Func<int, TesselRoot?, T>? createKind = null) : TypeConstructors
    where T : ProtoItem
{
    public override Type Type => typeof(T);

    public override T Create(TesselRoot? root) => create(root);

    /// <summary>An array to fill; the empty one is shared.</summary>
    public override T[] CreateArray(int length) => length == 0 ? [] : new T[length];

    internal override T CreateFor(ProtoInput input) =>
        createKind is null ? create(input.Root) : createKind(input.PeekKind(), input.Root);
}

/// <summary>Marks the records of a family: what is declared as the base may be one of its subtypes.</summary>
public interface DerivedTesselItem;
