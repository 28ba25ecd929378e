using Vantor.Animation;

namespace Kestrine.Game.UI.Looks;

public static class TrackSkinExtensions
{
    /// <summary>The sky behind the track in quiet times.</summary>
    public static Gradient GetBackgroundGradient(this LiveOpsTrackSkinTemplate? skin, GameConfig gameConfig) =>
        skin?.backgroundDefaultGradiant is { colorKeys.Length: > 0 } own ? own.ToGradient()
        : gameConfig.Gameplay.rhythmGameVisuals?.defaultBackgroundColor?.ToGradient() ?? new();

    /// <summary>Its picture in lists: the icon, or else the lane itself. One that is streamed goes before one that came with the game.</summary>
    public static (StreamableImage? Streamed, VantorAsset? Asset) GetIcon(this LiveOpsTrackSkinTemplate skin) =>
        (skin.IconImage ?? skin.laneImage, skin.IconTexture ?? skin.laneTexture);

    /// <summary>An unset scale is 1.</summary>
    public static Vector3 TopCircleScale(this LiveOpsTrackSkinTemplate? skin) =>
        new(OrOne(skin?.topCircleScaleX), OrOne(skin?.topCircleScaleY), 1);

    static float OrOne(float? scale) => scale is null or 0 ? 1 : scale.Value;
}
