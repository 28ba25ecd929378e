namespace Vantor;

/// <summary>Components and the plain values inside them mark with this what a template may set, and what copies take along.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class AuthoredAttribute : Attribute
{
    /// <summary>Templates write the members of this value as if they were its owner's.</summary>
    public bool Inline { get; init; }
}

/// <summary>
/// Templates may leave these out of the names of classes derived from this one: "UIAnimFadeAction" is then written "Fade".
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ShortNameAttribute(string prefix, string suffix) : Attribute
{
    public string Prefix => prefix;
    public string Suffix => suffix;
}
