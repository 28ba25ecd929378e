namespace Kestrine.Play.Stage;

/// <summary>
/// Lists replaced sprites of the visualiser and their replacements, as information for authors. The game itself doesn't use this.
/// </summary>
public sealed class VisualizerAssetMigrator : Component
{
    public sealed class AssetToMigrate
    {
        [Authored] public Sprite? From = null;
        [Authored] public Sprite? To = null;
        [Authored] public float ScaleAdjustment = 1;
    }

    [Authored] public AssetToMigrate[] assets = [];
}
