namespace Quillon.Serialisation;

/// <summary>
/// A record that may refer to rows of databases. It stores their ids, and looks up the rows in its root when they are first read.
/// </summary>
public abstract class TesselItem(TesselRoot? root) : ProtoItem
{
    /// <summary>The root of the live configuration. Records that are created without a root belong to it.</summary>
    public static TesselRoot DefaultRoot { get; } = new();

    public TesselRoot Root { get; private protected set; } = root ?? DefaultRoot;

    public override void Read(ProtoInput input)
    {
        Root = input.Root;
        base.Read(input);
    }

    public override ProtoItem DeepCopy() => ProtoInput.Decode(ToBytes(), GetConstructors(), Root);

    /// <summary>Returns the root's database of that type. Throws if there is none.</summary>
    public T GetDb<T>() where T : TesselDatabase => Root.GetDb<T>() ?? throw new NoTableException(
        $"Database '{typeof(T).FullName}' not found in TesselRoot[{Root.GetHashCode()}], ensure database is registered to root for {this}");

    /// <summary>Moves the record and all its nested records to another root.</summary>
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
    /// Returns the rows with these ids, in the same order, with null for each missing row. Other threads may read the record meanwhile, so
    /// <paramref name="rows"/> is set only when the list is complete.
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

    /// <summary>Returns the rows' ids, without null rows.</summary>
    protected static uint[] _GetListIds<T>(T[]? rows) where T : class, IRow<T, uint> =>
        rows is null ? [] : [.. rows.Where(row => row is not null).Select(row => row.RowId)];

    /// <summary>Returns the rows' ids, with 0 for each null row.</summary>
    protected static List<uint> _GetListIds<T>(List<T>? rows) where T : class, IRow<T, uint> =>
        rows is null ? [] : [.. rows.Select(row => row?.RowId ?? 0)];

    /// <summary>Returns the rows' ids, with an empty text for each null row.</summary>
    protected static string[] _GetListTexts<T>(T[]? rows) where T : class, IRow<T, string> =>
        rows is null ? [] : [.. rows.Select(row => row?.RowId ?? "")];

    protected static List<string> _GetListTexts<T>(List<T>? rows) where T : class, IRow<T, string> =>
        rows is null ? [] : [.. rows.Select(row => row?.RowId ?? "")];
}

/// <summary>Thrown if a referenced database isn't in the record's root.</summary>
public sealed class NoTableException(string message) : Exception(message);
