namespace Kestrine.Game.News;

/// <summary>Selects the news stories that this player can see now, and determines which of them are unread.</summary>
public sealed class LiveopsNewsController : iPlayerPrefChangedListener<NewsViewerType>, IDiDestroyedHandler
{
    [Inject] readonly NewsFeed newsFeed = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly UserLocalisedCampaigns userLocalisedCampaigns = null!;
    [Inject] readonly KestrineTime time = null!;
    [Inject] readonly Signal<NewsContentChanged> newsContentChangedSignal = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly LiveopsNewsRoosters liveopsNewsRoosters = null!;
    [Inject] readonly LiveopsNewsFeedContentStoryUtils liveopsNewsFeedContentStoryUtils = null!;
    [Inject] readonly UserBasicInfo userBasicInfo = null!;

    List<INewsFeedStoryInfo> activeNewsFeed = [];

    /// <summary>The visible stories, in the order in which they are shown.</summary>
    public IReadOnlyList<INewsFeedStoryInfo> ActiveNewsFeedStories => activeNewsFeed;
    public int NewStoryCount { get; private set; }
    public bool ShouldShowNewsFeedHudWidget => featureFlags.NewsFeedHudWidgetEnabled;
    public bool CanSeeDraftNews => deviceSettings.Developer.NewsViewerType.Value == NewsViewerType.DraftViewer;
    public bool CanSeeFutureNews => deviceSettings.Developer.NewsViewerType.Value == NewsViewerType.FutureViewer;

    [Inject]
    void Listen(IDiDestroyer destroyer)
    {
        destroyer.AddDestroyable(this);
        deviceSettings.Developer.NewsViewerType.AddListener(this, false);
    }

    public void OnDiDestroyed() => deviceSettings.Developer.NewsViewerType.RemoveListener(this);

    public void PlayerPrefChanged(PlayerPrefKeyItem<NewsViewerType> item) => RefreshNews();

    public void RefreshNews()
    {
        liveopsNewsRoosters.RemoveStaleMarkers();
        var isActive = gameConfig.NewsFeedConfig.NewsActiveRequirement?.requirement is { } active && requirements.IsRequirementsMet(active);
        activeNewsFeed = isActive ? [.. newsFeed.NewsFeedStories.Select(CreateInfo).OfType<INewsFeedStoryInfo>().Order()] : [];
        Recount();
        newsContentChangedSignal.Dispatch(default);
    }

    void Recount() => NewStoryCount = activeNewsFeed.Count(static info => info.IsNew);

    /// <summary>Returns null if the player can't see the story now.</summary>
    LiveopsNewsFeedStoryInfo? CreateInfo(NewsFeedStory? original)
    {
        if (original == null) return null;
        var story = liveopsNewsFeedContentStoryUtils.ConvertNewsfeedStoryToContentStoryIfNecessary(original);
        // A story of any other kind would open as an empty page.
        if (story is not MultiImageTextStory && !(story is ContentStory && featureFlags.NewsFeedContentTypeEnabled)) return null;
        var conditions = story.GetRequirements(gameConfig);
        var isVisibleDraft = story.status == NewsFeedStoryStatus.Draft && CanSeeDraftNews;
        if (!isVisibleDraft && (story.status != NewsFeedStoryStatus.Live || !IsItsTime(story))) return null;
        if (!IsForPlayersCampaign(conditions)) return null;
        if (!(isVisibleDraft && !deviceSettings.Developer.NewsViewerAlwaysChecksRequirements.Value)
            && !conditions.TrueForAll(condition => requirements.IsRequirementsMet(condition.requirement))) return null;

        var isNew = !liveopsNewsRoosters.HasRoosterBeenSeen(story);
        // Copied, so that the feed's own record isn't changed.
        if (ReferenceEquals(story, original)) story = (NewsFeedStory)story.DeepCopy();
        AddressPlayer(story);
        return new(
            gameConfig, story, liveopsNewsRoosters.GenerateTimeNewsWasFirstIntroducedToClient(story),
            conditions) { IsNew = isNew, ShouldPopup = isNew && story.popup };
    }

    bool IsItsTime(NewsFeedStory story) => time.Timestamp < story.endTime && (CanSeeFutureNews || time.Timestamp >= story.startTime);

    bool IsForPlayersCampaign(List<SharedRequirement> conditions)
    {
        if (!deviceSettings.Developer.NewsViewerAlwaysChecksRequirements.Value) return true;
        return conditions.TrueForAll(condition => condition.requirement.FindRequirementItem<RequireLocalisedCampaign>() is not { } wanted
            || (wanted.Campaign == null || wanted.Campaign == userLocalisedCampaigns.GetCurrentCampaign())
            && (string.IsNullOrEmpty(wanted.BaseLocation) || wanted.BaseLocation == userLocalisedCampaigns.GetBaseLocation())
            && (string.IsNullOrEmpty(wanted.ActiveLocation) || wanted.ActiveLocation == userLocalisedCampaigns.GetActiveLocation()));
    }

    /// <summary>Replaces [clide] in a story with the player's account id, since some stories link to web forms that need this id.</summary>
    void AddressPlayer(NewsFeedStory story)
    {
        string Address(string text) => text.Replace("[clide]", userBasicInfo.Clide);
        if (story is MultiImageTextStory plain) plain.content = Address(plain.content);
        foreach (var part in (story as ContentStory)?.bodyContent ?? [])
            switch (part)
            {
                case TextNewsFeedStoryContent text: text.text = Address(text.text); break;
                case ActionButtonNewsFeedStoryContent action: action.buttonText = Address(action.buttonText); break;
                case URLButtonStoryContent link:
                    link.buttonText = Address(link.buttonText);
                    link.url = Address(link.url);
                    break;
            }
    }

    public void SetNewsFeedStorySeen(INewsFeedStoryInfo info)
    {
        if (!info.IsValid) return;
        liveopsNewsRoosters.SetRoosterSeen(info);
        info.IsNew = false;
        info.ShouldPopup = false;
        Recount();
    }

    /// <summary>
    /// Returns the story to show next in a popup. The least important story comes first, so that the most important one is read last.
    /// </summary>
    public INewsFeedStoryInfo? GetNewsFeedToPopup() => activeNewsFeed.FindLast(static info => info.ShouldPopup);

    public INewsFeedStoryInfo? GetNewsFeedForPlaySongScreenWidget() => gameConfig.NewsFeedConfig.NewsFeedsToShowOnHUD
        .Select(hud => activeNewsFeed.Find(info => info.Story?.id == hud?.NewsFeedId)).FirstOrDefault(static found => found != null);

    public NewsFeedHudElementTemplate? GetHudElementsForNewsStoryId(uint storyId) =>
        Array.Find(gameConfig.NewsFeedConfig.NewsFeedsToShowOnHUD, hud => hud?.NewsFeedId == storyId);
}

public readonly record struct NewsContentChanged;
