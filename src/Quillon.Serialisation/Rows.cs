namespace Quillon.Serialisation;

/// <summary>A row of a table. The row classes' implementations are generated.</summary>
public interface IRow<out TId>
{
    TId RowId { get; }
}

/// <summary>A row to which other records can refer by its id.</summary>
public interface IRow<TSelf, TId> : IRow<TId>
{
    /// <summary>Finds a row by its id, in the root of the record that refers to it.</summary>
    static abstract TSelf? Find(TesselItem from, TId id);
}

/// <summary>
/// An index of one table's rows by id. It is built at the first look-up, and again when the table's array has been replaced. Threads of a
/// server look up rows at the same time, so an index only becomes visible when it is complete.
/// </summary>
public sealed class ArrayByIdCache<TId, TRow> where TId : notnull where TRow : class, IRow<TId>
{
    Index? index;

    public bool IsValidFor(TRow[] array) => ReferenceEquals(index?.Table, array);

    /// <summary>Builds the index. If two rows have the same id, the later one is found.</summary>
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
