using System.Collections;
using System.Reflection;

namespace Kestrine.Baker.Stripping;

/// <summary>
/// Calls a function once for every record that can be reached from a given one: nested records, lists, and the rows that references lead
/// to. Only for tools, since this resolves all references.
/// </summary>
public static class TesselVisitor
{
    public static void VisitAllObjects(ProtoItem? record, Action<ProtoItem> callback) =>
        VisitAllObjects(record, new HashSet<object>(ReferenceEqualityComparer.Instance), callback);

    public static void VisitAllObjects(object? target, HashSet<object> visited, Action<ProtoItem> callback)
    {
        // Uses a stack on the heap, since long chains of references could overflow the thread's own.
        var waiting = new Stack<object?>([target]);
        while (waiting.TryPop(out var next))
        {
            if (next is IList items)
                for (var i = items.Count - 1; i >= 0; i--)
                    waiting.Push(items[i] as ProtoItem);
            if (next is not ProtoItem record || !visited.Add(record)) continue;
            callback(record);
            foreach (var value in ValuesOf(record).Reverse())
                waiting.Push(value);
        }
    }

    static IEnumerable<object?> ValuesOf(ProtoItem record)
    {
        const BindingFlags Members = BindingFlags.Public | BindingFlags.Instance;
        foreach (var field in record.GetType().GetFields(Members).Where(field => !field.FieldType.IsPrimitive))
            yield return field.GetValue(record);
        foreach (var property in record.GetType().GetProperties(Members)
            .Where(property => property.CanRead && !property.PropertyType.IsPrimitive))
            // The getter's exceptions aren't wrapped, so that a broken reference reports its own error.
            yield return property.GetValue(record, BindingFlags.DoNotWrapExceptions, null, null, null);
    }
}
