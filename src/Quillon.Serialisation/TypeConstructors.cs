using System.Collections.Concurrent;
using System.Reflection;

namespace Quillon.Serialisation;

/// <summary>Creates records of one type, for code that only gets the type at run time.</summary>
public abstract class TypeConstructors
{
    static readonly ConcurrentDictionary<Type, TypeConstructors> cache = new();

    public abstract Type Type { get; }

    public abstract ProtoItem Create(TesselRoot? root);

    public abstract Array CreateArray(int length);

    /// <summary>Creates a record of the type, or of the subtype that the reader's current message names.</summary>
    internal abstract ProtoItem CreateFor(ProtoInput input);

    /// <summary>Returns the constructors that were generated for the type. They are found by reflection once, then cached.</summary>
    public static TypeConstructors Get(Type type) => cache.GetOrAdd(type, static type =>
    {
        const BindingFlags Declared = BindingFlags.Public | BindingFlags.Static | BindingFlags.DeclaredOnly;
        return type.GetField("_Constructors", Declared)?.GetValue(null) as TypeConstructors
            ?? throw new ArgumentException($"{type.FullName} is no record: it has no generated constructors");
    });
}

/// <param name="create">Creates a record that belongs to a root.</param>
/// <param name="createKind">For the base of a family: creates the subtype with an id.</param>
public sealed class TypeConstructors<T>(Func<TesselRoot?, T> create, Func<int, TesselRoot?, T>? createKind = null) : TypeConstructors
    where T : ProtoItem
{
    public override Type Type => typeof(T);

    public override T Create(TesselRoot? root) => create(root);

    /// <summary>Creates an array to fill. Empty arrays are shared.</summary>
    public override T[] CreateArray(int length) => length == 0 ? [] : new T[length];

    internal override T CreateFor(ProtoInput input) =>
        createKind is null ? create(input.Root) : createKind(input.PeekKind(), input.Root);
}

/// <summary>Marks the records of a family. A field that is declared with the base type may contain one of its subtypes.</summary>
public interface DerivedTesselItem;
