/*
 * Lets a record refer to a picture whatever its source. The kind of BaseImageAsset decides: one
 * embeds a StreamableImage with a URL, the other refers to a VantorAsset. The template records
 * describe atlas assets and web pictures as TesselItem records.
 */
namespace Kestrine.Model.Assets;

/// <summary>A picture that was shipped with the game, or comes from the web.</summary>
[Family]
public partial class BaseImageAsset : TesselItem;

[Kind(2)]
public partial class StreamableImageImageAsset : BaseImageAsset
{
    [F(1)] public StreamableImage? StreamableImage;
}

[Kind(3)]
public partial class VantorAssetImageAsset : BaseImageAsset
{
    [F(1)] public partial VantorAsset? TextureAsset { get; set; }
}

[Record]
public partial class AtlasAssetTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public string tag;
    [F(4)] public partial VantorAsset? asset { get; set; }
}

[Record]
public partial class StreamableImageTemplate : TesselItem
{
    /// <summary>
    /// The numbers run one lower than in StreamableImage, which begins with an id, so the two
    /// layouts are not interchangeable.
    /// </summary>
    [F(1)] public string url;
    [F(2)] public int width;
    [F(3)] public int height;
    [F(4)] public string clickLink;
    [F(5)] public StreamableImageRectTemplate? rect;
}

[Record]
public partial class StreamableImageRectTemplate : TesselItem
{
    [F(1)] public int x;
    [F(2)] public int y;
    [F(3)] public int width;
    [F(4)] public int height;
}
