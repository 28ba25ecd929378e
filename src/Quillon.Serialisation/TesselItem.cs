namespace Quillon.Serialisation;

/// <summary>
/// A record that may refer to rows of databases. It keeps their ids, and asks its root for the rows when they are read first.
/// </summary>
public abstract class TesselItem(TesselRoot? root) : ProtoItem
{
    /// <summary>The live configuration, to which records belong that were made without a root.</summary>
    public static TesselRoot DefaultRoot { get; } = new();

    public TesselRoot Root { get; private protected set; } = root ?? DefaultRoot;

    public override void Read(ProtoInput input)
    {
        Root = input.Root;
        base.Read(input);
    }

    public override ProtoItem DeepCopy() => ProtoInput.Decode(ToBytes(), GetConstructors(), Root);

    /// <summary>The root's database of that type; without one, references into it can't be read.</summary>
    public T GetDb<T>() where T : TesselDatabase => Root.GetDb<T>() ?? throw new NoTableException(
        $"Database '{typeof(T).FullName}' not found in TesselRoot[{Root.GetHashCode()}], ensure database is registered to root for {this}");

    /// <summary>Moves the record and everything nested in it to another root.</summary>
    public TesselItem SetRoot(TesselRoot? root)
    {
        if (root is not null)
            _SetRoot(root);
        return this;
    }

    protected virtual void _SetRoot(TesselRoot root) => Root = root;

    protected static void _SetRootOnItems(TesselRoot root, IReadOnlyList<TesselItem?>? items)
    {
        for (var i = 0; i < items?.Count; i++)
            items[i]?._SetRoot(root);
    }

    protected T? _Resolve<T>(ref T? row, uint? id) where T : class, IRow<T, uint>
    {
        if (row is null && id is { } known)
            row = T.Find(this, known);
        return row;
    }

    protected T? _Resolve<T>(ref T? row, string? id) where T : class, IRow<T, string>
    {
        if (row is null && !string.IsNullOrEmpty(id))
            row = T.Find(this, id);
        return row;
    }

    /// <summary>
    /// Returns the rows with these ids. Missing rows are null, so that the positions are the same. Other threads may read the same record:
    /// they see all rows or none.
    /// </summary>
    protected T[] _Resolve<T, TId>(ref T[]? rows, TId[] ids) where T : class, IRow<T, TId>
    {
        if (rows is not null) return rows;
        var found = ids.Length == 0 ? [] : new T[ids.Length];
        for (var i = 0; i < ids.Length; i++)
            found[i] = T.Find(this, ids[i])!;
        return rows = found;
    }

    protected List<T> _Resolve<T, TId>(ref List<T>? rows, List<TId> ids) where T : class, IRow<T, TId>
    {
        if (rows is not null) return rows;
        List<T> found = new(ids.Count);
        foreach (var id in ids)
            found.Add(T.Find(this, id)!);
        return rows = found;
    }

    /// <summary>Numbers of absent rows are left out of an array, and stand as 0 in a list.</summary>
    protected static uint[] _GetListIds<T>(T[]? rows) where T : class, IRow<T, uint> =>
        rows is null ? [] : [.. rows.Where(row => row is not null).Select(row => row.RowId)];

    protected static List<uint> _GetListIds<T>(List<T>? rows) where T : class, IRow<T, uint> =>
        rows is null ? [] : [.. rows.Select(row => row?.RowId ?? 0)];

    /// <summary>Absent rows stand as empty texts.</summary>
    protected static string[] _GetListTexts<T>(T[]? rows) where T : class, IRow<T, string> =>
        rows is null ? [] : [.. rows.Select(row => row?.RowId ?? "")];

    protected static List<string> _GetListTexts<T>(List<T>? rows) where T : class, IRow<T, string> =>
        rows is null ? [] : [.. rows.Select(row => row?.RowId ?? "")];
}

/// <summary>A referenced database isn't in the record's root.</summary>
public sealed class NoTableException(string message) : Exception(message);
