namespace Kestrine.Game.Delivery.Files;

public static class StreamableImageExtensions
{
    /// <summary>Whether the picture has a web address. Pictures that aren't shipped with the game can only come from there.</summary>
    public static bool IsValidURL(this StreamableImage image) => Online.Web.IsAddress(image.url);

    public static bool IsValid(this StreamableImageTemplate? image) =>
        image != null && Online.Web.IsAddress(image.url) && image.rect is null or { x: >= 0, y: >= 0, width: > 0, height: > 0 };

    /// <summary>Returns the visible part of the texture, measured from the bottom left. The record measures from the top left.</summary>
    public static Rect GetUVArea(this StreamableImage image)
    {
        if (image.rect is not { width: > 0, height: > 0 } part || image is not { width: > 0, height: > 0 }) return new(0, 0, 1, 1);
        float width = image.width, height = image.height;
        return new(
            part.x % image.width / width, (image.height - part.height - part.y) % image.height / height, part.width / width,
            part.height / height);
    }
}
