namespace Vantor;

/// <summary>Marks a member that templates may set and copies take along, in a component or a plain value inside one.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class AuthoredAttribute : Attribute
{
    /// <summary>Templates write the members of this value as if they were its owner's.</summary>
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
