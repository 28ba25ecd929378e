/*
 * Fills a toast with a title, a message and a picture, from a template or from single values. The
 * Populate overloads all end in SetImage, which chooses between the custom picture and the default
 * one. A template's picture arrives later, so awaitedImage records which one is still wanted.
 */
namespace Kestrine.Screens.Popups;

public sealed class ToasterElement : UIElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] TamberText? title = null;
    [Authored] TamberText? message = null;
    [Authored] SceneObject? defaultImage = null;
    [Authored] Image? customImage = null;

    /// <summary>
    /// Null when no picture is awaited. SetImage clears it, so a picture that arrives after newer
    /// content is ignored.
    /// </summary>
    VantorAsset? awaitedImage;

    public void Populate(ToasterManager.ToasterDisplayEntry entry)
    {
        if (entry.Template is { } template)
            Populate(template);
        else
            Populate(entry.Title, entry.Message, entry.CustomImage);
    }

    public void Populate(ToasterDisplayTemplate template)
    {
        // The texts are shown at once, before the picture is loaded.
        Populate(template.Title, template.Message, null);
        if (template.CustomImage is not { } asset) return;
        // This has to follow the Populate call above, which clears the field through SetImage, and
        // precede the loading, whose callback compares it.
        awaitedImage = asset;
        vantorFactory.LoadAsync<Sprite>(asset, image =>
        {
            // Another toast may be visible by the time the picture is loaded.
            if (awaitedImage == asset)
                SetImage(image);
        });
    }

    public void Populate(Translation? titleLoc, Translation? messageLoc, Sprite? image)
    {
        if (title)
            title.SetLoc(titleLoc);
        if (message)
            message.SetLoc(messageLoc);
        SetImage(image);
    }

    public void Populate(string? titleLoc, string? messageLoc, Sprite? image)
    {
        if (title)
            title.SetLocalisedText(titleLoc);
        if (message)
            message.SetLocalisedText(messageLoc);
        SetImage(image);
    }

    public void SetImage(Sprite? image)
    {
        awaitedImage = null;
        // The default picture is visible exactly when there is no custom one.
        GameObjectUtils.SetActiveIfExists(defaultImage, !image);
        if (!customImage) return;
        customImage.Sprite = image;
        customImage.Object.Active = image;
    }
}
