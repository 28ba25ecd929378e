using System.Collections;
using System.Reflection;

namespace Kestrine.Game.Commands;

/// <summary>
/// Finds lists that have more or fewer rows than ids. Only the ids are saved, so a change of the rows alone would be lost. The check is
/// slow: it is meant for tests and developers.
/// </summary>
public static class TesselListReferencesValidator
{
    const string IdEnding = "_id";

    /// <summary>Returns a description of the first list that has more or fewer rows than ids. Null if there is none.</summary>
    public static string? Validate(ProtoItem? protoItem)
    {
        if (protoItem == null) return null;

        var type = protoItem.GetType();
        foreach (var field in type.GetFields(BindingFlags.Public | BindingFlags.Instance))
        {
            var problem = field.GetValue(protoItem) switch
            {
                ProtoItem nested => Validate(nested),
                IEnumerable<ProtoItem?> items => items.Select(Validate).FirstOrDefault(static found => found != null),
                IList ids when field.Name.EndsWith(IdEnding, StringComparison.Ordinal) =>
                    Compare(protoItem, field.Name[..^IdEnding.Length], ids),
                _ => null,
            };
            if (problem != null) return problem;
        }

        return null;
    }

    static string? Compare(ProtoItem item, string name, IList ids) =>
        item.GetType().GetProperty(name)?.GetValue(item) is IList rows && rows.Count != ids.Count
            ? $"Reference list in tessel is out of sync with their '_id' counterpart. object list has count {rows.Count}. "
                + $"id list has count {ids.Count}. @ {item.GetType().FullName} -> {name}"
            : null;
}
