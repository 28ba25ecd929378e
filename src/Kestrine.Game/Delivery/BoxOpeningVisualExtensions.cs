namespace Kestrine.Game.Delivery;

/// <summary>Finds the picture of a box's decal, which is either a streamed image or an asset.</summary>
public static class BoxOpeningVisualExtensions
{
    public static StreamableImage? GetStreamableImage(this BaseImageAsset? image) => (image as StreamableImageImageAsset)?.StreamableImage;
    public static VantorAsset? GetVantorAsset(this BaseImageAsset? image) => (image as VantorAssetImageAsset)?.TextureAsset;
    public static StreamableImage? GetDecalStreamableImage(this BoxOpeningVisual? visual) => visual?.Decal.GetStreamableImage();
    public static VantorAsset? GetDecalVantorAsset(this BoxOpeningVisual? visual) => visual?.Decal.GetVantorAsset();
    public static VantorAsset? GetDecalVantorAsset(this GachaBoxVisual? visual) => visual?.OpeningVisual.GetDecalVantorAsset();
}
