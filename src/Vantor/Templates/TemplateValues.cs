using System.Collections.Concurrent;
using System.Globalization;
using Vantor.Animation;

namespace Vantor.Templates;

/// <summary>
/// Converts the texts of attributes into values. A project registers its own types once, before its first template is loaded.
/// </summary>
public static class TemplateValues
{
    static readonly ConcurrentDictionary<Type, Func<string, object?>> Readers = new();

    static TemplateValues()
    {
        Register(static text => text);
        Register(static text => text.Length == 1 ? text[0] : throw new FormatException($"\"{text}\" isn't one character."));
        Register(bool.Parse);
        Register(ReadNumber<float>);
        Register(ReadNumber<double>);
        Register(static text => TimeSpan.FromSeconds(ReadNumber<double>(text)));
        Register(static text => { var n = Numbers(text, 2); return new Vector2(n[0], n[1]); });
        Register(static text => { var n = Numbers(text, 3); return new Vector3(n[0], n[1], n[2]); });
        Register(static text => { var n = Numbers(text, 4); return new Vector4(n[0], n[1], n[2], n[3]); });
        Register(static text => { var n = Numbers(text, 3); return Angles.ToRotation(new(n[0], n[1], n[2])); });
        Register(static text => { var n = Numbers(text, 4); return new Rect(n[0], n[1], n[2], n[3]); });
        Register(static text => Color.TryParse(text, out var color) ? color
            : throw new FormatException($"\"{text}\" isn't a colour like #RRGGBB or #RRGGBBAA."));
        Register(static text => Curve.Parse(text.StartsWith("curve ") ? text[6..] : text));
        Register(Gradient.Parse);
    }

    /// <summary>
    /// Registers a method that reads values of a type. If it can't read a text, it throws a <see cref="FormatException"/> with the reason.
    /// </summary>
    public static void Register<T>(Func<string, T> read) => Readers[typeof(T)] = text => read(text);

    /// <summary>
    /// Registers an assembly, so that templates can use its components and records by name. Assemblies that are already loaded are found
    /// without this.
    /// </summary>
    public static void RegisterAssembly(System.Reflection.Assembly assembly) => TypeNames.Add(assembly);

    /// <summary>
    /// Returns the class of components with this name, short or full, as a template would find it; null when there is none.
    /// </summary>
    public static Type? FindComponentClass(string name) => TypeNames.Find(name, typeof(Component));

    internal static bool CanRead(Type type) => FindReader(Nullable.GetUnderlyingType(type) ?? type) is not null;

    internal static object? Read(Type type, string text)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        var read = FindReader(type) ?? throw new FormatException($"a {type.Name} can't be written as text.");
        return read(text);
    }

    static Func<string, object?>? FindReader(Type type)
    {
        if (Readers.TryGetValue(type, out var reader)) return reader;
        if (type.IsEnum) return Readers[type] = text => ReadEnum(type, text);
        if (type.IsPrimitive) return Readers[type] = text => Convert.ChangeType(text, type, CultureInfo.InvariantCulture);
        return null;
    }

    // Several flags can be separated by spaces, commas or bars.
    static object ReadEnum(Type type, string text)
    {
        var names = string.Join(',', text.Split([' ', ',', '|'], StringSplitOptions.RemoveEmptyEntries));
        return Enum.TryParse(type, names, ignoreCase: true, out var value) && !char.IsDigit(names[0]) ? value
            : throw new FormatException($"\"{text}\" isn't one of {string.Join(", ", Enum.GetNames(type))}.");
    }

    /// <summary>Reads a number that has no thousands separators: if they were allowed, "0,5" would be read as 5.</summary>
    static T ReadNumber<T>(string text) where T : INumberBase<T> => T.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture);

    /// <summary>Reads this many numbers. If the text contains only one, it is used for all.</summary>
    internal static float[] Numbers(string text, int count)
    {
        var words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (words.Length != count && words.Length != 1) throw new FormatException($"\"{text}\" should be {count} numbers.");
        var numbers = new float[count];
        for (var i = 0; i < count; i++) numbers[i] = ReadNumber<float>(words[words.Length == 1 ? 0 : i]);
        return numbers;
    }
}
