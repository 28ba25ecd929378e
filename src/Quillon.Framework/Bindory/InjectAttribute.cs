namespace Quillon.Framework.Bindory;

/// <summary>
/// Marks the members that a container uses to inject an object: fields and properties that it sets, one method per class that it calls, and
/// the constructor. Parameters are marked if they need an id or are optional.
/// </summary>
[AttributeUsage(
    AttributeTargets.Field | AttributeTargets.Property | AttributeTargets.Method
    | AttributeTargets.Constructor | AttributeTargets.Parameter)]
public sealed class InjectAttribute : Attribute
{
    /// <summary>Whether the value may stay null if nothing is bound.</summary>
    public bool Optional { get; set; }

    /// <summary>The id of the binding to use. If it is null, the type's binding without an id is used.</summary>
    public object? Id { get; set; }
}

/// <summary>An object that injects itself. The container doesn't inject its members.</summary>
public interface ISelfInjectable
{
    void SelfInjectUsing(DiContainer container);
}

/// <summary>An object that may be injected more than once, such as an installer that is used for every session.</summary>
public interface IMultipleInjectable;
