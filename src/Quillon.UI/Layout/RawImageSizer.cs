namespace Quillon.UI.Layout;

public enum eRawImageFitType { None, FitKeepAspectRatio }

/// <summary>Crops a texture to the proportions of its image, equally on both sides, so that it isn't stretched.</summary>
public sealed class RawImageSizer : Component
{
    [Authored] eRawImageFitType fitType = eRawImageFitType.FitKeepAspectRatio;

    RawImage? image;
    Texture? fitted;

    protected override void OnEnabled() => FitImage();
    protected override void OnRectChanged() => FitImage();

    protected override void OnUpdate()
    {
        if (image && !ReferenceEquals(image.Texture, fitted))
            FitImage();
    }

    public void SetFitType(eRawImageFitType type)
    {
        fitType = type;
        FitImage();
    }

    public void FitImage()
    {
        if (!image)
            image = Object.Get<RawImage>();
        if (!image || !image.Texture) return;
        fitted = image.Texture;
        if (fitType == eRawImageFitType.None)
        {
            image.UVArea = new(0, 0, 1, 1);
            return;
        }
        var area = image.Rect.Area;
        if (area.Width <= 0 || area.Height <= 0) return;
        var wider = area.Width / area.Height / ((float)fitted.Width / fitted.Height);
        image.UVArea = wider > 1 ? new(0, (1 - 1 / wider) / 2, 1, 1 / wider) : new((1 - wider) / 2, 0, wider, 1);
    }
}

public static class RawImageExtensions
{
    /// <summary>Shows a texture, and fits it in the given way. Textures that the image shows later are fitted in the same way.</summary>
    public static void SetImage(this RawImage? rawImage, Texture? texture, eRawImageFitType fitType)
    {
        if (!rawImage) return;
        rawImage.Texture = texture;
        (rawImage.TryGet(out RawImageSizer? sizer) ? sizer : rawImage.Object.Add<RawImageSizer>()).SetFitType(fitType);
    }
}
