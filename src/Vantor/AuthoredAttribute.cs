namespace Vantor;

/// <summary>Components and other engine objects mark with this what a template may set.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class AuthoredAttribute : Attribute;
