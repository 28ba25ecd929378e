using Vantor.Animation;

namespace Kestrine.Game.UI.Looks;

public static class TrackSkinExtensions
{
    /// <summary>The sky behind the track in quiet times.</summary>
    public static Gradient GetBackgroundGradient(this LiveOpsTrackSkinTemplate? skin, GameConfig gameConfig) =>
        skin?.backgroundDefaultGradiant is { colorKeys.Length: > 0 } own ? own.ToGradient()
        : gameConfig.Gameplay.rhythmGameVisuals?.defaultBackgroundColor?.ToGradient() ?? new();

    /// <summary>An unset scale is 1.</summary>
    public static Vector3 TopCircleScale(this LiveOpsTrackSkinTemplate? skin) =>
        new(OrOne(skin?.topCircleScaleX), OrOne(skin?.topCircleScaleY), 1);

    static float OrOne(float? scale) => scale is null or 0 ? 1 : scale.Value;
}
