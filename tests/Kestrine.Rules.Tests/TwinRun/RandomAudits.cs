/*
 * Builds commands by reflection, so that new command types are covered without changes here. Next
 * picks a type, CreateRecord makes an instance and fills its public fields, and CreateValue
 * chooses a value by field type, calling CreateRecord and CreateList for nested data. All draws
 * come from one generator, so their order decides the result: an additional draw changes
 * everything after it.
 */
using System.Reflection;
using Quillon.Serialisation;

namespace Kestrine.Rules.Tests.TwinRun;

/// <summary>
/// Creates random commands. Their fields hold what might arrive: ids that exist and ids that don't, empty or missing values, numbers of
/// either sign. The same seed gives the same commands.
/// </summary>
sealed class RandomAudits(TesselRoot root, int seed)
{
    /// <summary>
    /// Records can contain records of their own kind, so nesting has to end somewhere. The command
    /// is at depth 0, and records below depth 3 are null.
    /// </summary>
    const int DeepestRecord = 3;

    static readonly Type[] records = typeof(MorvicCmdAudit).Assembly.GetTypes();
    static readonly string[] texts = ["", "b_1", "s_1", "s_", "campaign", "no such thing"];

    readonly Random random = new(seed);

    /// <summary>
    /// Must stay below records, since static fields are initialised in the order of the text.
    /// Sorting by name makes a random index mean the same command whatever order reflection
    /// returns.
    /// </summary>
    static readonly Type[] commands = [.. records.Where(type => type.IsSubclassOf(typeof(MorvicCmdAudit)) && HasCommand(type))
        .OrderBy(type => type.Name, StringComparer.Ordinal)];

    /// <summary>
    /// Creates the next command. About every third is a cheat, since cheats add the songs and boxes that other commands need.
    /// </summary>
    public MorvicCmdAudit Next() =>
        (MorvicCmdAudit)CreateRecord(random.Next(3) == 0 ? typeof(Cheat_MorvicAudit) : commands[random.Next(commands.Length)], 0)!;

    /// <summary>
    /// Leaves out types that the game's registry has no command for, since those couldn't be
    /// executed.
    /// </summary>
    static bool HasCommand(Type audit) =>
        new MorvicGameSetup(new(), new MorvicSystemTime()).GetCommandsRegistry().GetAuditCommandType(audit) != null;

    object? CreateRecord(Type type, int depth)
    {
        // A field may be declared with a base type, so any type that fits it and can be built from
        // the root is a candidate.
        Type[] kinds = [.. records.Where(kind => type.IsAssignableFrom(kind) && !kind.Name.StartsWith("Unknown", StringComparison.Ordinal)
            && kind.GetConstructor([typeof(TesselRoot)]) != null)];
        if (depth > DeepestRecord || kinds.Length == 0) return null;
        var record = Activator.CreateInstance(kinds[random.Next(kinds.Length)], root)!;
        // One field in eight keeps its default, which stands for missing data. Fields of the
        // common base class are not touched.
        foreach (var field in record.GetType().GetFields(BindingFlags.Public | BindingFlags.Instance))
            if (field.DeclaringType != typeof(MorvicCmdAudit) && random.Next(8) > 0)
                field.SetValue(record, CreateValue(field.FieldType, depth));
        return record;
    }

    object? CreateValue(Type type, int depth)
    {
        if (Nullable.GetUnderlyingType(type) is { } underlying) return random.Next(10) == 0 ? null : CreateValue(underlying, depth);
        if (type.IsEnum) return Enum.GetValues(type) is { Length: > 0 } values ? values.GetValue(random.Next(values.Length)) : null;
        if (type == typeof(bool)) return random.Next(2) == 0;
        // The upper bound is exclusive: this gives -1 to 11, and the ids below are 1 to 5.
        if (type == typeof(int)) return random.Next(-1, 12);
        if (type == typeof(uint)) return (uint)random.Next(1, 6);
        if (type == typeof(long)) return (long)random.Next(6);
        if (type == typeof(float)) return random.Next(-1, 12) / 4f;
        if (type == typeof(double)) return random.Next(-1, 12) / 4d;
        if (type == typeof(string)) return texts[random.Next(texts.Length)];
        // Only records add to the depth. Lists pass it on unchanged, and the records in them are
        // counted here.
        if (type.IsSubclassOf(typeof(ProtoItem))) return CreateRecord(type, depth + 1);
        if (type.IsGenericType) return CreateList(type.GenericTypeArguments[0], depth);
        if (!type.IsArray) return null;
        // The array is made from a typed list, so that it gets the element type which the field
        // requires.
        var list = CreateList(type.GetElementType()!, depth);
        return list.GetType().GetMethod("ToArray")!.Invoke(list, null);
    }

    System.Collections.IList CreateList(Type type, int depth)
    {
        var list = (System.Collections.IList)Activator.CreateInstance(typeof(List<>).MakeGenericType(type))!;
        // Draws up to three items. Values that come out as null are left out, so the list can be
        // shorter than the number drawn.
        for (var count = random.Next(4); count > 0; count--)
            if (CreateValue(type, depth) is { } value) list.Add(value);
        return list;
    }
}
