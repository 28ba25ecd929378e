namespace Quillon.UI.Animation.Custom;

/// <summary>Moves the target along a path that bulges to one side. The further the markers are apart, the wider it bulges.</summary>
public sealed class MoveCurveCustomAction : MarkerCustomAction
{
    [Authored] Curve curve = new(new(0, 0, 1, 1), new(0.5f, 0.3f, 1, 1), new CurveKey(1, 0, 1, 1));
    [Authored] Curve curve2 = new(new(0, 0, 1, 1), new(0.5f, -0.3f, 1, 1), new CurveKey(1, 0, 1, 1));
    /// <summary>Whether the path is chosen at random between <see cref="curve"/> and <see cref="curve2"/>.</summary>
    [Authored] bool randomBetween = false;
    float perpOffset;

    public override void ForceCache()
    {
        base.ForceCache();
        perpOffset = Random.Shared.NextSingle();
    }

    public void SetOffsetLerpValue(float value) => perpOffset = value;

    protected override Vector3 GetPosition(float progress)
    {
        var way = PosTo - PosFrom;
        var height = BulgingPath.GetHeight(progress, curve, curve2, randomBetween ? perpOffset : 0);
        return PosFrom + way * progress + BulgingPath.GetOffset(way, height);
    }
}
