namespace Kestrine.Screens.Popups;

public sealed class ToasterElement : UIElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] TamberText? title = null;
    [Authored] TamberText? message = null;
    [Authored] SceneObject? defaultImage = null;
    [Authored] Image? customImage = null;

    public void Populate(ToasterManager.ToasterDisplayEntry entry)
    {
        if (entry.Template is { } template)
            Populate(template);
        else
            Populate(entry.Title, entry.Message, entry.CustomImage);
    }

    public void Populate(ToasterDisplayTemplate template)
    {
        // The texts needn't wait for the picture.
        Populate(Lang.Tran(template.Title), Lang.Tran(template.Message), null);
        if (template.CustomImage is { } asset)
            vantorFactory.LoadAsync<Sprite>(asset, SetImage);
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
        GameObjectUtils.SetActiveIfExists(defaultImage, !image);
        if (!customImage)
            return;
        customImage.Sprite = image;
        customImage.Object.Active = image;
    }
}
