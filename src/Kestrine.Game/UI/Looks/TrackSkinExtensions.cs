using Vantor.Animation;

namespace Kestrine.Game.UI.Looks;

public static class TrackSkinExtensions
{
    /// <summary>Returns the default colours of the background behind the track.</summary>
    public static Gradient GetBackgroundGradient(this LiveOpsTrackSkinTemplate? skin, GameConfig gameConfig) =>
        skin?.backgroundDefaultGradiant is { colorKeys.Length: > 0 } own ? own.ToGradient()
        : gameConfig.Gameplay.rhythmGameVisuals?.defaultBackgroundColor?.ToGradient() ?? new();

    /// <summary>
    /// Returns the skin's picture for lists: its icon, or else its lane. If both a streamed picture and a shipped asset are returned,
    /// callers show the streamed one.
    /// </summary>
    public static (StreamableImage? Streamed, VantorAsset? Asset) GetIcon(this LiveOpsTrackSkinTemplate skin) =>
        (skin.IconImage ?? skin.laneImage, skin.IconTexture ?? skin.laneTexture);

    /// <summary>
    /// Returns the scale of the skin's picture <see cref="LiveOpsTrackSkinTemplate.topCircleImage"/>. It is 1 by default.
    /// </summary>
    public static Vector3 TopCircleScale(this LiveOpsTrackSkinTemplate? skin) =>
        new(OrOne(skin?.topCircleScaleX), OrOne(skin?.topCircleScaleY), 1);

    static float OrOne(float? scale) => scale is null or 0 ? 1 : scale.Value;
}
