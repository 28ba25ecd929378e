namespace Kestrine.Game.UI.Looks;

public static class TrackSkinExtensions
{
    /// <summary>An unset scale is 1.</summary>
    public static Vector3 TopCircleScale(this LiveOpsTrackSkinTemplate? skin) =>
        new(OrOne(skin?.topCircleScaleX), OrOne(skin?.topCircleScaleY), 1);

    static float OrOne(float? scale) => scale is null or 0 ? 1 : scale.Value;
}
