namespace Kestrine.Model.News;

/// <summary>The news feed, whose stories the server sends in the player's language.</summary>
public sealed class NewsFeedHandle(TesselRoot root, TesselRoot bakedRoot) : ConfigHandle<NewsFeed>(root, bakedRoot)
{
    public override string PreferredVariant => Lang.Language;
}
