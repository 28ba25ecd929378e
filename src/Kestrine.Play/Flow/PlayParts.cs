namespace Kestrine.Play.Flow;

/// <summary>The objects that a play is made of. Configuration may name others than the game's own.</summary>
public static class PlayParts
{
    public static SceneObject GetCamera(this GameConfig config) => Load(config.GameModeTemplates.GameModeAsset, "play/camera");
    public static SceneObject GetTrack(this GameConfig config) => Load(config.GameModeTemplates.TrackViewBendy, "play/track");
    public static SceneObject GetStage(this GameConfig config) => Load(config.TopOfFunnelConfig.RhythmGameScene, "play/stage");
    public static SceneObject GetMissMarker(this GameConfig config) =>
        Load(config.GameplayAssets.MissInteractionVisual, "play/miss_marker");
    public static SceneObject GetMaterialProvider(this GameConfig config) =>
        Load(config.GameplayAssets.RhythmGameMaterialProvider, "play/rhythm_game_material_provider");

    static SceneObject Load(VantorAsset? configured, string otherwise) => Assets.Load<Template>(configured?.id ?? otherwise)!.Original;
}
