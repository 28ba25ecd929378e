namespace Quillon.UI.Animation.Custom;

/// <summary>
/// Moves a target from one marker to another. The markers' positions are read when the sequence is built or, with <see
/// cref="CacheAtStart"/>, when the step begins to play: until then, the target stays where it is.
/// </summary>
public abstract class MarkerCustomAction : UIAnimCustomActionComponent
{
    [Authored] SceneObject? target = null, from = null, to = null;
    [Authored] bool CacheAtStart = false;
    [Authored] bool UseLocalPosition = false;

    Vector3 original;
    bool cached;

    public SceneObject? Target { get => target; set => target = value; }
    public SceneObject? From { get => from; set => from = value; }
    public SceneObject? To { get => to; set => to = value; }
    protected Vector3 PosFrom { get; private set; }
    protected Vector3 PosTo { get; private set; }
    /// <summary>The target's position while the sequence isn't playing.</summary>
    protected virtual Vector3 RestingPlace => original;

    public override void CacheValues()
    {
        if (!CacheAtStart && !cached)
            ForceCache();
    }

    /// <summary>Reads the markers' current positions.</summary>
    public virtual void ForceCache() => ReadPlaces();

    void ReadPlaces()
    {
        if (!from || !to || !target) return;
        PosFrom = GetPlace(from);
        PosTo = GetPlace(to);
        original = GetPlace(target);
        cached = true;
    }

    public void ClearCache() => cached = false;

    public override void ResetToCache()
    {
        if (cached)
            Place(RestingPlace);
        cached = false;
    }

    public override void PrepareState()
    {
        if (CacheAtStart) return;
        // If the sequence was reset after it was built, the positions must be read again. ForceCache might also choose another random path.
        if (!cached) ReadPlaces();
        if (cached) Place(PosFrom);
    }

    public override void PerformAction(float easedValue)
    {
        if (!cached)
            ForceCache();
        if (cached)
            Place(GetPosition(easedValue));
    }

    protected abstract Vector3 GetPosition(float progress);

    Vector3 GetPlace(SceneObject o) => UseLocalPosition ? o.LocalPosition : o.Position;

    void Place(Vector3 position)
    {
        if (!target) return;
        if (UseLocalPosition)
            target.LocalPosition = position;
        else
            target.Position = position;
    }
}
