using System.Reflection;

namespace Quillon.Hosting.Objects;

/// <summary>
/// Reads, sets and calls members of any object by their names, private ones too: for scripts and bots. Missing members are no error.
/// </summary>
public static class ReflectionHelper
{
    const BindingFlags Hidden = BindingFlags.Instance | BindingFlags.NonPublic, Open = BindingFlags.Instance | BindingFlags.Public;

    public static FieldInfo? GetFieldInfo(Type objType, string fieldName) => objType.GetField(fieldName, Hidden | Open);
    public static FieldInfo? GetFieldInfo(object obj, string name) =>
        obj.GetType().GetField(name, Hidden) ?? obj.GetType().GetField(name, Open);

    public static PropertyInfo? GetPropertyInfo(Type objType, string fieldName) => objType.GetProperty(fieldName, Hidden | Open);
    public static PropertyInfo? GetPropertyInfo(object obj, string name) =>
        obj.GetType().GetProperty(name, Hidden) ?? obj.GetType().GetProperty(name, Open);

    public static T? GetField<T>(object obj, string name) => GetFieldInfo(obj, name)?.GetValue(obj) is T value ? value : default;
    public static void SetField(object obj, string name, object? value) => GetFieldInfo(obj, name)?.SetValue(obj, value);

    public static object? GetProperty(object obj, string name) => GetPropertyInfo(obj, name)?.GetValue(obj);
    public static T? GetProperty<T>(object obj, string name) => GetProperty(obj, name) is T value ? value : default;
    public static void SetProperty(object obj, string name, object? val) => GetPropertyInfo(obj, name)?.SetValue(obj, val);

    public static object? GetFieldOrProperty(object obj, string name) => GetField<object>(obj, name) ?? GetProperty(obj, name);
    public static T? GetFieldOrProperty<T>(object obj, string name) =>
        GetField<object>(obj, name) is T value ? value : GetProperty<T>(obj, name);
    public static Type? GetFieldOrPropertyType(object obj, string name) =>
        GetFieldInfo(obj, name)?.FieldType ?? GetPropertyInfo(obj, name)?.PropertyType;

    public static object? RunMethod(object obj, string name, params object?[]? parameters) =>
        RunMethod(obj.GetType(), obj, name, parameters);

    /// <summary>Calls a method, which can also be a private one of a base class. Its exceptions aren't wrapped.</summary>
    public static object? RunMethod(Type type, object obj, string name, params object?[]? parameters)
    {
        for (var at = type; at != null; at = at.BaseType)
            if (at.GetMethod(name, Hidden | Open) is { } method)
                return method.Invoke(obj, BindingFlags.DoNotWrapExceptions, null, parameters, null);
        return null;
    }
}
