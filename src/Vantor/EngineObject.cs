using System.Diagnostics.CodeAnalysis;

namespace Vantor;

/// <summary>
/// An object that the engine can destroy while other code still has a reference to it. Once destroyed, it equals null, on any thread. But
/// <c>?.</c>, <c>??</c> and <c>is null</c> don't treat it as null, so an analyser rejects them.
/// </summary>
public abstract class EngineObject
{
    static int lastId;

    public virtual string Name { get; set; } = "";
    public int InstanceId { get; } = Interlocked.Increment(ref lastId);
    /// <summary>Whether the object is destroyed. This becomes true after its destroyed callbacks have run.</summary>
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
    /// <summary>
    /// Whether the object exists: not null, and not destroyed. For variables whose type is an interface, <c>object</c> or a type parameter.
    /// </summary>
    public static bool Exists([NotNullWhen(true)] this object? o) => o is EngineObject e ? !e.IsDestroyed : o is not null;
}
