namespace Kestrine.Game.UI.Images;

/// <summary>Shows one picture that the configuration names by its id. Until it is there, nothing is drawn.</summary>
public sealed class StreamableImageUI : Component
{
    [Inject] readonly IStreamableImageController images = null!;

    [Authored] RawImage rawImage = null!;

    StreamableImage? shown;

    protected override void OnCreated() => rawImage.Enabled = shown != null && rawImage.Texture;

    public void Load(StreamableImage? image)
    {
        if (image == shown) return;
        Cleanup();
        shown = image;
        if (image != null) images.LoadImage(image, OnImageLoad);
    }

    void OnImageLoad(Texture? texture)
    {
        rawImage.Texture = texture;
        rawImage.Enabled = texture;
        if (texture && shown?.rect is { width: > 0, height: > 0 } part)
            rawImage.UVArea = new((float)part.x / texture.Width, (float)part.y / texture.Height, (float)part.width / texture.Width, (float)part.height / texture.Height);
    }

    public void Cleanup()
    {
        if (shown != null) images.RemoveInterestInImage(shown, OnImageLoad);
        shown = null;
        rawImage.Texture = null;
        rawImage.Enabled = false;
    }

    protected override void OnDestroyed() => Cleanup();
}
