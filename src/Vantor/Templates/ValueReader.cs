using System.Collections;
using Vantor.Graphics;

namespace Vantor.Templates;

/// <summary>
/// Reads the value of an attribute. In addition to what <see cref="TemplateValues"/> reads, this can be a list, an asset's id, or a
/// reference to an object of the template.
/// </summary>
static class ValueReader
{
    internal static object? Read(Type type, string text, TemplateScope scope, SceneObject from)
    {
        if (ItemType(type) is { } item) return ReadList(type, item, text, scope, from);
        var isObject = typeof(EngineObject).IsAssignableFrom(type);
        if (text.StartsWith('#') && (isObject || type.IsInterface || type == typeof(object)))
            return ReadReference(type, text[1..], scope, from);
        if (!isObject || TemplateValues.CanRead(type)) return TemplateValues.Read(type, text);
        if (text.Length == 0) return null;
        if (!typeof(Asset).IsAssignableFrom(type)) throw new FormatException($"\"{text}\" should point at an object, as in #Name.");
        if (!text.StartsWith('@')) throw new FormatException($"\"{text}\" should be an asset's id, as in @ui/panel.");
        // A missing picture is replaced, so that the rest of the screen can still be used. The load has logged a warning.
        return Assets.Load(type, text[1..]) ?? (type == typeof(Sprite) ? Sprite.Missing : null);
    }

    internal static Type? ItemType(Type type) =>
        type.IsArray ? type.GetElementType()
        : type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>) ? type.GetGenericArguments()[0]
        : null;

    static object ReadReference(Type type, string path, TemplateScope scope, SceneObject from)
    {
        var target = scope.Resolve(path, from);
        if (type.IsInstanceOfType(target)) return target;
        var o = target as SceneObject ?? ((Component)target).Object;
        if (type == typeof(SceneObject)) return o;
        return o.Get(type) ?? throw new FormatException($"\"{path}\" has no {type.Name}.");
    }

    static object ReadList(Type type, Type item, string text, TemplateScope scope, SceneObject from)
    {
        // Texts, and values that contain spaces, are separated by commas. Other values can be separated by spaces or commas.
        var hasSpaces = item == typeof(string) || item.IsValueType && !item.IsPrimitive && !item.IsEnum;
        var words = text.Split(hasSpaces ? [','] : [' ', ','], StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        var list = type.IsArray ? Array.CreateInstance(item, 0) : Activator.CreateInstance(type)!;
        foreach (var word in words) list = Append(type, list, Read(item, word, scope, from));
        return list;
    }

    /// <summary>Adds an item to a list, or returns a new array that is longer by one.</summary>
    internal static object Append(Type listType, object? current, object? item)
    {
        if (!listType.IsArray)
        {
            var list = (IList)(current ?? Activator.CreateInstance(listType)!);
            list.Add(item);
            return list;
        }
        var old = (Array?)current;
        var array = Array.CreateInstance(listType.GetElementType()!, (old?.Length ?? 0) + 1);
        old?.CopyTo(array, 0);
        array.SetValue(item, array.Length - 1);
        return array;
    }
}
