using System.Diagnostics.CodeAnalysis;

namespace Vantor;

/// <summary>
/// Anything the engine can destroy while others still hold it. From the end of its destruction on it compares as null,
/// on any thread; so <c>?.</c>, <c>??</c> and <c>is null</c> lie about it, and an analyser rejects them.
/// </summary>
public abstract class EngineObject
{
    static int lastId;

    public virtual string Name { get; set; } = "";
    public int InstanceId { get; } = Interlocked.Increment(ref lastId);
    /// <summary>True once the object's destroyed callbacks have run.</summary>
    public bool IsDestroyed { get; private protected set; }

    internal void MarkDestroyed() => IsDestroyed = true;

    public static bool operator ==(EngineObject? a, EngineObject? b) =>
        ReferenceEquals(a, b) || (a is null || a.IsDestroyed) && (b is null || b.IsDestroyed);
    public static bool operator !=(EngineObject? a, EngineObject? b) => !(a == b);
    public static implicit operator bool([NotNullWhen(true)] EngineObject? o) => o is not null && !o.IsDestroyed;

    public override bool Equals(object? other) => other is null ? IsDestroyed : other is EngineObject o && this == o;
    public override int GetHashCode() => InstanceId;
    public override string ToString() => $"{Name} ({GetType().Name})";
}

public static class EngineObjectExtensions
{
    /// <summary>The test for existence where the static type is an interface, <c>object</c> or a type parameter.</summary>
    public static bool Exists([NotNullWhen(true)] this object? o) => o is EngineObject e ? !e.IsDestroyed : o is not null;
}
