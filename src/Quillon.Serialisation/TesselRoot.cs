namespace Quillon.Serialisation;

/// <summary>A set of databases, at most one of each type, in which records look up the rows that they refer to.</summary>
public sealed class TesselRoot
{
    readonly List<TesselDatabase> databases = [];

    public TesselRoot() => CreatedInstance?.Invoke(this);

    public static event Action<TesselRoot>? CreatedInstance;

    /// <summary>Called to load and register a database when it is requested for the first time.</summary>
    public Action<Type>? LazyLoadCallback { get; set; }

    public void Register(TesselDatabase? database, bool replaceExisting)
    {
        if (database is null) return;
        var type = database.GetType();
        var index = databases.FindIndex(known => known.GetType() == type);
        if (index < 0)
            databases.Add(database);
        else if (replaceExisting)
            databases[index] = database;
        else if (databases[index] != database)
            throw new InvalidOperationException(
                $"Another instance of database {type.FullName} already register in root (You must Unregister first)");
    }

    public void Unregister<T>() where T : TesselDatabase => Unregister(typeof(T));

    public void Unregister(Type type) => databases.RemoveAll(known => known.GetType() == type);

    /// <summary>Returns the database of exactly that type. Loads it if necessary.</summary>
    public T? GetDb<T>() where T : TesselDatabase => (T?)GetDb(typeof(T));

    public TesselDatabase? GetDb(Type type)
    {
        if (Find(type) is { } database) return database;
        if (LazyLoadCallback is null) return null;
        LazyLoadCallback(type);
        return Find(type);
    }

    /// <summary>Returns all registered databases, in the order of their registration.</summary>
    public IReadOnlyList<TesselDatabase> GetDbs() => databases;

    TesselDatabase? Find(Type type)
    {
        foreach (var database in databases)
            if (database.GetType() == type) return database;
        return null;
    }
}
