namespace Quillon.Serialisation;

/// <summary>A row of a table; generated beside the table that holds it.</summary>
public interface IRow<out TId>
{
    TId RowId { get; }
}

/// <summary>A row that others refer to by its id.</summary>
public interface IRow<TSelf, TId> : IRow<TId>
{
    /// <summary>Asks the database that serves this type, in the root of the record that refers to the row.</summary>
    static abstract TSelf? Find(TesselItem from, TId id);
}

/// <summary>
/// The id index of one table. It is built on the first look-up, and again once the table is another array. A server's players look things
/// up side by side, so an index is seen only when it is complete.
/// </summary>
public sealed class ArrayByIdCache<TId, TRow> where TId : notnull where TRow : class, IRow<TId>
{
    Index? index;

    public bool IsValidFor(TRow[] array) => ReferenceEquals(index?.Table, array);

    /// <summary>Of two rows with one id the later is found.</summary>
    public void Load(TRow[] array) => index = CreateIndex(array);

    public TRow? Find(TRow[] array, TId? id)
    {
        if (id is null) return null;
        var current = index;
        if (!ReferenceEquals(current?.Table, array))
            index = current = CreateIndex(array);
        return current!.Rows.GetValueOrDefault(id);
    }

    public TRow[] FindAll(TRow[] array, TId[] ids) => Array.ConvertAll(ids, id => Find(array, id)!);

    public List<TRow> FindAll(TRow[] array, List<TId> ids) => ids.ConvertAll(id => Find(array, id)!);

    static Index CreateIndex(TRow[] array)
    {
        Dictionary<TId, TRow> rows = new(array.Length);
        foreach (var row in array)
            if (row is not null && row.RowId is not null)
                rows[row.RowId] = row;
        return new(array, rows);
    }

    sealed record Index(TRow[] Table, Dictionary<TId, TRow> Rows);
}
