namespace Quillon.Serialisation;

/// <summary>
/// A record whose tables contain the rows to which other records refer. A database that is created without a root gets one of its own.
/// </summary>
public abstract class TesselDatabase : TesselItem
{
    protected TesselDatabase() : this(new TesselRoot(), true) { }

    /// <param name="register">
    /// Whether the database is registered in the root at once. A database that is read from bytes is registered only afterwards.
    /// </param>
    protected TesselDatabase(TesselRoot? root, bool register) : base(root)
    {
        if (register)
            root?.Register(this, false);
    }

    public abstract string GetVersion();

    public abstract void SetVersion(string version);

    /// <summary>Creates missing nested records, so that code that uses the database never finds null.</summary>
    public abstract void AddMissing();

    public void RegisterToRoot(TesselRoot? root, bool canReplaceDupDb)
    {
        AddMissing();
        if (root is null) return;
        root.Register(this, canReplaceDupDb);
        if (root != Root)
            _SetRoot(root);
    }

    public override void Read(ProtoInput input)
    {
        BaseRead(input);
        OnAfterRead();
    }

    /// <summary>Reads the fields in the usual way, for databases that override <see cref="Read"/>.</summary>
    protected void BaseRead(ProtoInput input) => base.Read(input);

    protected virtual void OnAfterRead() { }

    protected virtual void OnBeforeWrite() { }

    protected override void _SetRoot(TesselRoot root)
    {
        base._SetRoot(root);
        root.Register(this, false);
    }
}

/// <summary>Changes databases after they were loaded. Used by tools.</summary>
public interface ITesselDatabaseProcessor
{
    void Process(TesselDatabase? database);
}
