using System.Collections.Concurrent;
using System.Globalization;
using Vantor.Animation;

namespace Vantor.Templates;

/// <summary>
/// Turns the texts of attributes into values. Types that a project adds are registered once, before its first template loads.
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

    /// <summary>Teaches templates to read a type; what can't be read throws a <see cref="FormatException"/> that says why.</summary>
    public static void Register<T>(Func<string, T> read) => Readers[typeof(T)] = text => read(text);

    /// <summary>Components and records of these assemblies can be named in templates. Loaded assemblies are found without it.</summary>
    public static void RegisterAssembly(System.Reflection.Assembly assembly) => TypeNames.Add(assembly);

    /// <summary>The class of components with this name, short or full, as a template would find it; null when there is none.</summary>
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

    // Flags are separated by spaces, commas or bars.
    static object ReadEnum(Type type, string text)
    {
        var names = string.Join(',', text.Split([' ', ',', '|'], StringSplitOptions.RemoveEmptyEntries));
        return Enum.TryParse(type, names, ignoreCase: true, out var value) && !char.IsDigit(names[0]) ? value
            : throw new FormatException($"\"{text}\" isn't one of {string.Join(", ", Enum.GetNames(type))}.");
    }

    /// <summary>Without this style, 0,5 would be read as 5.</summary>
    static T ReadNumber<T>(string text) where T : INumberBase<T> => T.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture);

    /// <summary>Reads this many numbers, or a single one that counts for all.</summary>
    internal static float[] Numbers(string text, int count)
    {
        var words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (words.Length != count && words.Length != 1) throw new FormatException($"\"{text}\" should be {count} numbers.");
        var numbers = new float[count];
        for (var i = 0; i < count; i++) numbers[i] = ReadNumber<float>(words[words.Length == 1 ? 0 : i]);
        return numbers;
    }
}
