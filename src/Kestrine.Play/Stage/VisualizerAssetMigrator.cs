namespace Kestrine.Play.Stage;

/// <summary>Tells authors which sprites of the visualiser were replaced by which. The game itself doesn't use this.</summary>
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
