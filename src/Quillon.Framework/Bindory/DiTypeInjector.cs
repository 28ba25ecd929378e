/*
 * Constructs and injects objects by reflection, using the members that DiTypeInfo lists and the
 * values that the container resolves. CreateInstance only runs the constructor, so its caller must
 * have the result injected afterwards. InjectUsing asks the settings' hooks first, then lets the
 * object inject itself or sets its members. Constructor arguments, members and method arguments
 * share Resolve, which decides whether a missing value is an error.
 */
using System.Reflection;

namespace Quillon.Framework.Bindory;

static class DiTypeInjector
{
    /// <summary>
    /// Lets exceptions from constructors, setters and methods reach the caller as they are, not
    /// inside a TargetInvocationException.
    /// </summary>
    const BindingFlags ThrowAsIs = BindingFlags.DoNotWrapExceptions;

    /// <summary>Constructs an object, but doesn't inject its members.</summary>
    public static object CreateInstance(DiContainer container, Type type)
    {
        var constructor = DiTypeInfo.Get(type).Constructor;
        return ((ConstructorInfo)constructor.Method).Invoke(ThrowAsIs, null, constructor.Resolve(container), null);
    }

    public static void InjectUsing(DiContainer container, object? target)
    {
        if (target == null || container.Settings.OnPreInject(container, target)) return;

        if (target is ISelfInjectable selfInjectable)
        {
            selfInjectable.SelfInjectUsing(container);
            return;
        }

        // False if an earlier injection already registered the target, so that a failure below
        // removes only a registration made by this call.
        var added = target is IDiDestroyedHandler handler && container.Lifecycle.TryAddDestroyable(handler);
        try
        {
            InjectMembers(container, target);
        }
        catch when (added)
        {
            container.Lifecycle.RemoveDestroyable((IDiDestroyedHandler)target);
            throw;
        }
    }

    /// <summary>Resolves a member or parameter. Throws if it is required but not bound. A binding to null counts as bound.</summary>
    public static object? Resolve(DiContainer container, Type type, InjectAttribute? attribute, MemberInfo member)
    {
        var value = container.Resolve(type, attribute?.Id);
        // BindingExists looks for the exact type, so a required closed generic type whose factory
        // returned null still throws, unless that closed type is bound itself.
        if (value == null && attribute?.Optional != true
            && container.Settings.ThrowOnResolveFailure && !container.BindingExists(type, attribute?.Id))
        {
            var message = $"Failed to resolve {Describe(type, attribute, member)} using {container.Name}";
            throw new InjectFailureException(message) { MemberInfo = member };
        }
        return value;
    }

    static void InjectMembers(DiContainer container, object target)
    {
        var info = DiTypeInfo.Get(target.GetType());
        foreach ((var field, var attribute) in info.Fields)
            field.SetValue(target, Resolve(container, field.FieldType, attribute, field));
        foreach ((var property, var attribute) in info.Properties)
            property.SetValue(target, Resolve(container, property.PropertyType, attribute, property), ThrowAsIs, null, null, null);
        // Methods run last, so that they can use the fields and properties set above.
        foreach (var method in info.Methods)
            method.Method.Invoke(target, ThrowAsIs, null, method.Resolve(container), null);
    }

    static string Describe(Type type, InjectAttribute? attribute, MemberInfo member)
    {
        var wanted = type.FullName + (attribute?.Id == null ? "" : $"(id={attribute.Id})");
        return member switch
        {
            FieldInfo => $"[{wanted} @ {member.DeclaringType?.Name}.{member.Name}]",
            PropertyInfo => $"{{{member.DeclaringType?.Name}.{member.Name} [{wanted}]}}",
            ConstructorInfo => $"'{wanted}' of {member.DeclaringType?.FullName}'s constructor '{member}'",
            _ => $"'{wanted}' of {member.DeclaringType?.FullName}'s method '{member}'",
        };
    }
}
