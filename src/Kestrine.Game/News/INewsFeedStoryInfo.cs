namespace Kestrine.Game.News;

/// <summary>A news story, with everything that screens need to show it.</summary>
public interface INewsFeedStoryInfo : IComparable<INewsFeedStoryInfo>
{
    NewsFeedStory? Story { get; set; }
    /// <summary>Whether the player hasn't read the story yet.</summary>
    bool IsNew { get; set; }
    /// <summary>When the story was first offered to the player.</summary>
    DateTime TimeAdded { get; }
    bool ShouldPopup { get; set; }
    bool IsValid { get; }
    bool HasFeedPrefab { get; }
    VantorAsset? FeedPrefab { get; }
    bool HasPopupPrefab { get; }
    VantorAsset? PopupPrefab { get; }
    string HeaderText { get; }
    StreamableImage? FeedImage { get; }
    string? GetNewsFeedSeenRoosterKey();
}

public sealed class LiveopsNewsFeedStoryInfo(
    GameConfig gameConfig, NewsFeedStory story, DateTime timeAdded, List<SharedRequirement> requirements) : INewsFeedStoryInfo
{
    public NewsFeedStory? Story { get; set; } = story;
    public bool IsNew { get; set; }
    public bool ShouldPopup { get; set; }
    public DateTime TimeAdded => timeAdded;
    public List<SharedRequirement> Requirements => requirements;
    public bool IsValid => Story != null;
    public int Order => Story?.order ?? 0;
    public string HeaderText => Story?.title ?? "";

    NewsFeedStoryTemplate? Look => Story switch
    {
        MultiImageTextStory => gameConfig.NewsFeedConfig.LiveopsNewsFeedTemplates,
        ContentStory => gameConfig.NewsFeedConfig.LiveopsContentNewsFeedTemplates,
        _ => null,
    };

    public VantorAsset? FeedPrefab => Look?.feedPrefab;
    public VantorAsset? PopupPrefab => Look?.popupPrefab;
    public bool HasFeedPrefab => FeedPrefab != null;
    public bool HasPopupPrefab => PopupPrefab != null;

    public StreamableImage? FeedImage =>
        Story.GetTitleContent().OfType<StreamableImageNewsFeedStoryContent>().FirstOrDefault()?.image ?? Story?.image;

    /// <summary>Compares two stories for sorting. Stories with a higher order come first.</summary>
    public int CompareTo(INewsFeedStoryInfo? other) => (other?.Story?.order ?? 0).CompareTo(Order);

    public string? GetNewsFeedSeenRoosterKey() => Story.GetSeenRoosterKey();
}

public static class NewsFeedStoryExtensions
{
    public static string? GetSeenRoosterKey(this NewsFeedStory? story) =>
        story == null ? null : UserRoosters.LiveopsNewsHasBeenSeen_Prefix + story.id;

    /// <summary>Returns the first text of the story's title, or else of its body. Empty when there is none.</summary>
    public static string GetBeginning(this NewsFeedStory? story) =>
        story.GetTitleContent().Concat(story.GetBodyContent()).OfType<TextNewsFeedStoryContent>().FirstOrDefault()?.text ?? "";

    public static IReadOnlyList<BaseNewsFeedStoryContent> GetTitleContent(this NewsFeedStory? story) =>
        (story as ContentStory)?.titleContent ?? [];

    /// <summary>Returns the contents below the title.</summary>
    public static IReadOnlyList<BaseNewsFeedStoryContent> GetBodyContent(this NewsFeedStory? story) => story switch
    {
        ContentStory parts => parts.bodyContent,
        MultiImageTextStory whole => [new StreamableImageNewsFeedStoryContent { image = whole.secondaryImage ?? whole.image },
            new TextNewsFeedStoryContent { text = whole.content }],
        _ => [],
    };

    /// <summary>Returns the story's requirements, without those that are no longer in the configuration.</summary>
    public static List<SharedRequirement> GetRequirements(this NewsFeedStory? story, GameConfig gameConfig) =>
        GetRequirementsFromIds(story switch
    {
        MultiImageTextStory text => text.requirements,
        ContentStory content => content.requirements,
        _ => null,
    }, gameConfig.NewsFeedConfig.LiveOpsRequirements);

    public static List<SharedRequirement> GetRequirementsFromIds(string[]? ids, SharedRequirement[]? allowedRequirements) =>
        ids == null || allowedRequirements == null ? []
        : [.. ids.Select(id => Array.Find(allowedRequirements, allowed => allowed.requirement_id == id)).OfType<SharedRequirement>()];
}
