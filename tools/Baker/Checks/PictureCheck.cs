namespace Kestrine.Baker.Checks;

/// <summary>Pictures are named by their ids; the game ships them all, since there is no server to send one.</summary>
sealed class PictureCheck : ContentCheck
{
    public override void Run(ContentSet content)
    {
        var shipped = content.Get<AssetsConfig>().assets.Select(asset => asset.id).ToHashSet();
        foreach (var picture in content.Records.OfType<StreamableImage>().Where(picture => !shipped.Contains(picture.id)))
            content.Error(picture, $"There is no picture \"{picture.id}\"");
    }
}
