/*
 * Turns facts about classes into generated C# source. Kind, Table and Family encode facts as text
 * with | between the values, and Write splits them again, groups them by family and by row type,
 * and appends code to one StringBuilder. WriteFamily emits a factory from ids to subtypes, and
 * WriteRow emits the lookup of a row in its database. Contradictory facts become #error lines, so
 * they surface when the generated code is compiled.
 */
using System.Collections.Generic;
using System.Linq;
using System.Text;

namespace Quillon.Serialisation.Generator;

/// <summary>
/// Generates code that depends on several classes: the subtypes with their ids, and the tables in which references to rows are looked up.
/// </summary>
static class Relations
{
    /// <summary>
    /// The order of the values fixes their indexes in Write: kind|A.Pet|5|A.Dog gives row[2] = 5
    /// and row[3] = A.Dog. A value must not contain | itself.
    /// </summary>
    public static string Kind(string family, int id, string type) => $"kind|{family}|{id}|{type}\n";

    public static string Table(string row, string idType, string database, string lookup) => $"table|{row}|{idType}|{database}|{lookup}\n";

    public static string Family(string family) => $"family|{family}\n";

    /// <summary>
    /// Expects facts without their closing line break. With it, the name in a family fact would not
    /// equal the one in its kinds.
    /// </summary>
    public static string Write(string[] facts)
    {
        var text = new StringBuilder("#nullable enable\n");
        var rows = facts.Select(fact => fact.Split('|')).ToList();
        var kinds = rows.Where(row => row[0] == "kind").ToLookup(row => row[1]);
        var families = new HashSet<string>(rows.Where(row => row[0] == "family").Select(row => row[1]));
        foreach (var stray in kinds.Where(family => !families.Contains(family.Key)))
            text.Append($"#error {stray.First()[3]} must be in the assembly of its family {stray.Key}\n");
        // Sorting makes the order of families independent of the set. A family without kinds gets
        // an empty list, as a lookup returns an empty sequence for a missing key.
        foreach (var family in families.OrderBy(name => name, System.StringComparer.Ordinal))
            WriteFamily(text, family, kinds[family].OrderBy(row => int.Parse(row[2])).ToList());
        foreach (var table in rows.Where(row => row[0] == "table").GroupBy(row => row[1]))
            WriteRow(text, table.ToList());
        return text.ToString();
    }

    static void WriteFamily(StringBuilder text, string family, List<string[]> kinds)
    {
        // The ids 0 and 1 are reserved for the family itself.
        var byId = kinds.Append(["", "", "0", family]).Append(["", "", "1", family]).GroupBy(row => row[2]);
        // The reserved ids differ, so a conflict involves at least one kind and kinds.Last()
        // exists. The kinds are sorted by id: with 2, 5 and 5, the message suggests 6.
        foreach (var twice in byId.Where(group => group.Count() > 1))
            text.Append($"#error Polymorphic type id conflict {twice.Key}. {twice.First()[3]} vs {twice.Last()[3]}. "
                + $"A new one can take {int.Parse(kinds.Last()[2]) + 1}\n");
        var (space, name) = Split(family);
        text.Append($"namespace {space}\n{{\n    partial class {name}\n    {{\n");
        text.Append(
            $"        static {name} _CreateKind(int kind, global::Quillon.Serialisation.TesselRoot? root) => kind switch\n        {{\n");
        text.Append($"            0 => new Unknown{name}(root),\n            1 => new {name}(root),\n");
        foreach (var kind in kinds)
            text.Append($"            {kind[2]} => new global::{kind[3]}(root),\n");
        text.Append("            _ => new UnknownSubType(root),\n        };\n    }\n}\n");
    }

    static void WriteRow(StringBuilder text, List<string[]> tables)
    {
        // A row type can implement Find once, so with two tables no class is written for it.
        if (tables.Count > 1)
        {
            text.Append($"#error {tables[0][1]} is served by {tables[0][3]}.{tables[0][4]} and {tables[1][3]}.{tables[1][4]}: "
                + "set Serves = false on one\n");
            return;
        }

        var (space, name) = Split(tables[0][1]);
        var id = tables[0][2];
        var database = tables[0][3];
        var lookup = tables[0][4];
        var rowType = $"global::Quillon.Serialisation.IRow<{name}, {id}>";

        text.Append($"namespace {space}\n{{\n    partial class {name} : {rowType}\n    {{\n");
        text.Append($"        static {name}? {rowType}.Find(global::Quillon.Serialisation.TesselItem from, {id} id) => "
            + $"from.GetDb<global::{database}>().{lookup}(id);\n");
        text.Append("    }\n}\n");
    }

    static (string Space, string Name) Split(string type)
    {
        // A.B.Item becomes A.B and Item. Without a dot, the index is -1 and Substring throws.
        var dot = type.LastIndexOf('.');
        return (type.Substring(0, dot), type.Substring(dot + 1));
    }
}
