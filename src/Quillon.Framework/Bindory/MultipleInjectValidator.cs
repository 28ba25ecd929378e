namespace Quillon.Framework.Bindory;

/// <summary>A check for debugging. It fails if an object is injected a second time, unless that is allowed for its class.</summary>
public sealed class MultipleInjectValidator
{
    public void RegisterTo(DiSettings settings) => settings.AddPreInjectHook(Check);

    static bool Check(DiContainer container, object target)
    {
        if (target is not IMultipleInjectable && WasInjected(target))
            throw new InjectFailureException(
                $"Detected injecting into an object that has been already injected, target: {target} using {container.Name}");
        return false;
    }

    static bool WasInjected(object target)
    {
        var info = DiTypeInfo.Get(target.GetType());
        foreach ((var field, var attribute) in info.Fields)
            if (Answer(field.FieldType, field.GetValue(target), attribute) is { } answer) return answer;
        foreach ((var property, var attribute) in info.Properties)
            if (Answer(property.PropertyType, property.GetValue(target), attribute) is { } answer) return answer;
        return false;
    }

    /// <summary>Whether the member was injected. Null if that can't be seen from its value.</summary>
    static bool? Answer(Type type, object? value, InjectAttribute attribute)
    {
        if (value == null) return attribute.Optional ? null : false;
        return type.IsValueType ? null : true;
    }
}
