namespace Vantor;

/// <summary>
/// Marks a member that templates can set, and that is copied with its object. It is a member of a component, or of a plain value in a
/// component.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class AuthoredAttribute : Attribute
{
    /// <summary>Whether templates write the members of this value as if they belonged to its owner.</summary>
    public bool Inline { get; init; }
}

/// <summary>
/// A prefix and suffix that templates may omit from the names of classes derived from this one: "UIAnimFadeAction" is then written "Fade".
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ShortNameAttribute(string prefix, string suffix) : Attribute
{
    public string Prefix => prefix;
    public string Suffix => suffix;
}
