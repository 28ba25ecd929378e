namespace Quillon.Serialisation;

/// <summary>A record whose tables hold the rows that other records refer to. One made by itself gets a root of its own.</summary>
public abstract class TesselDatabase : TesselItem
{
    protected TesselDatabase() : this(new TesselRoot(), true) { }

    /// <param name="register">Whether it enters the root at once; one that is being read does so when it is complete.</param>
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

    /// <summary>For databases that read themselves in their own way.</summary>
    protected void BaseRead(ProtoInput input) => base.Read(input);

    protected virtual void OnAfterRead() { }

    protected virtual void OnBeforeWrite() { }

    protected override void _SetRoot(TesselRoot root)
    {
        base._SetRoot(root);
        root.Register(this, false);
    }
}

/// <summary>A tool that changes databases once they are loaded.</summary>
public interface ITesselDatabaseProcessor
{
    void Process(TesselDatabase? database);
}
