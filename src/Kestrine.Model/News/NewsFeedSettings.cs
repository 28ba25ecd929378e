/*
 * Configures how news is presented: which prefabs show a story, and which entries appear on the
 * HUD. NewsFeedConfigTemplate is the entry point and refers to the story templates and HUD
 * elements, while the other records describe single assets.
 */
namespace Kestrine.Model.News;

[Record]
public partial class NewsFeedConfigTemplate : TesselItem
{
    [F(1)] public SharedRequirement? NewsActiveRequirement;
    [F(3)] public partial NewsFeedStoryTemplate? LiveopsNewsFeedTemplates { get; set; }
    [F(4)] public SharedRequirement[] LiveOpsRequirements;
    [F(5)] public partial NewsFeedStoryTemplate? LiveopsContentNewsFeedTemplates { get; set; }
    [F(6)] public partial NewsFeedHudElementTemplate[] NewsFeedsToShowOnHUD { get; set; }
}

[Record]
public partial class NewsFeedStoryTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2, Always)] public string idLabel;
    /// <summary>
    /// Separate from popupPrefab, and either can be null, so check the one that is about to be
    /// used.
    /// </summary>
    [F(3)] public partial VantorAsset? feedPrefab { get; set; }
    [F(4)] public partial VantorAsset? popupPrefab { get; set; }
}

[Record]
public partial class NewsFeedHudElementTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    /// <summary>
    /// A bare number rather than an object reference, so the reader has to look up its target. It
    /// isn't this element's own id.
    /// </summary>
    [F(3)] public uint NewsFeedId;
    [F(4)] public StreamableImage? Image;
    [F(5)] public partial Translation? Title { get; set; }
}

[Record]
public partial class NewsFeedStoryImage : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2, Always)] public string idLabel;
    [F(3)] public partial VantorAsset? asset { get; set; }
}
