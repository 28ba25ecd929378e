using System.Reflection;

namespace Quillon.Framework.Bindory;

/// <summary>Thrown if a binding contradicts another, or if its object can't be created.</summary>
public sealed class BindingFailureException(string message, Exception? inner = null) : Exception(message, inner);

/// <summary>Thrown if a required dependency isn't bound.</summary>
public sealed class InjectFailureException(string message, Exception? inner = null) : Exception(message, inner)
{
    public MemberInfo? MemberInfo { get; init; }
}
