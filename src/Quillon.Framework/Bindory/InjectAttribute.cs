namespace Quillon.Framework.Bindory;

/// <summary>
/// Marks what the container fills in: fields, properties, one method a class, the constructor to use, and parameters that need an id or
/// may be missing.
/// </summary>
[AttributeUsage(
    AttributeTargets.Field | AttributeTargets.Property | AttributeTargets.Method
    | AttributeTargets.Constructor | AttributeTargets.Parameter)]
public sealed class InjectAttribute : Attribute
{
    /// <summary>Stays null when nothing is bound.</summary>
    public bool Optional { get; set; }

    /// <summary>Asks for the binding under this id instead of the main one.</summary>
    public object? Id { get; set; }
}

/// <summary>Injects itself; the container leaves its members alone.</summary>
public interface ISelfInjectable
{
    void SelfInjectUsing(DiContainer container);
}

/// <summary>May be injected more than once, as installers are that serve every session.</summary>
public interface IMultipleInjectable;
