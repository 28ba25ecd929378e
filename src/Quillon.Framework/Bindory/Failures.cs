using System.Reflection;

namespace Quillon.Framework.Bindory;

/// <summary>A binding that contradicts another, or that can't be made into an object.</summary>
public sealed class BindingFailureException(string message, Exception? inner = null) : Exception(message, inner);

/// <summary>An injection point that nothing is bound for.</summary>
public sealed class InjectFailureException(string message, Exception? inner = null) : Exception(message, inner)
{
    public MemberInfo? MemberInfo { get; init; }
}
