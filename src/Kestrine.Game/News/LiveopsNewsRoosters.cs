using Kestrine.Game.Commands;

namespace Kestrine.Game.News;

/// <summary>Stores in the player's profile which news stories they have read, and when each story first appeared.</summary>
public sealed class LiveopsNewsRoosters(
    NewsFeed newsFeed, UserRoosters userRoosters, UserRoostersClient roostersClient, IMorvicClient morvicClient, KestrineTime time)
{
    const string Seen = UserRoosters.LiveopsNewsHasBeenSeen_Prefix, Date = UserRoosters.LiveopsNewsDate_Prefix;

    /// <summary>Removes the markers of stories that are no longer in the feed.</summary>
    public void RemoveStaleMarkers()
    {
        string[] dates = [.. userRoosters.StringDates.Select(static item => item.key)
            .Where(static key => key.StartsWith(UserRoosters.NewsDate_Prefix, StringComparison.Ordinal)
                || key.StartsWith(Date, StringComparison.Ordinal))
            .Except(newsFeed.NewsFeedStories.OfType<NewsFeedStory>().Select(GetNewsFeedDateRoosterKey))];
        if (dates.Length > 0) morvicClient.Execute(new RemoveSeenStringDatedRooster_MorvicAudit(Config.Root) { queries = dates });
        MarkUnread([.. GetSeenKeys().Except(newsFeed.NewsFeedStories.Select(static story => story.GetSeenRoosterKey()!))]);
    }

    public bool HasRoosterBeenSeen(NewsFeedStory? story) => story == null || userRoosters.Contains(new(story.GetSeenRoosterKey(), false));

    public void SetRoosterSeen(INewsFeedStoryInfo story)
    {
        if (story.GetNewsFeedSeenRoosterKey() is { } key) roostersClient.Add(new(key, false));
    }

    public static string GetNewsFeedDateRoosterKey(NewsFeedStory story) => Date + story.id;

    /// <summary>Returns when the story first appeared. For a new one, the current time is stored.</summary>
    public DateTime GenerateTimeNewsWasFirstIntroducedToClient(NewsFeedStory story)
    {
        var key = GetNewsFeedDateRoosterKey(story);
        if (userRoosters.GetSeenDate(key) is { } known) return known;
        var now = time.Timestamp;
        morvicClient.Execute(new MarkSeenStringDatedRooster_MorvicAudit(Config.Root) { key = key, date = now });
        return now;
    }

    /// <summary>For developers: marks all stories as unread.</summary>
    public void ClearAllSeenRoosters() => MarkUnread([.. GetSeenKeys()]);

    IEnumerable<string> GetSeenKeys() => userRoosters.QueryStrings.Where(static key => key.StartsWith(Seen, StringComparison.Ordinal));

    void MarkUnread(string[] keys)
    {
        if (keys.Length > 0) morvicClient.Execute(new MarkSeenRooster_MorvicAudit(Config.Root) { queries = keys });
    }
}
