namespace Kestrine.Model.News;

/// <summary>Sorts stories by the editors' order, the highest first, and then the newest first.</summary>
public sealed class NewsFeedOrder : IComparer<NewsFeedStory>
{
    public int Compare(NewsFeedStory? x, NewsFeedStory? y)
    {
        var byOrder = y!.order.CompareTo(x!.order);
        return byOrder != 0 ? byOrder : y.startTimeMsecs.CompareTo(x.startTimeMsecs);
    }
}

public partial class NewsFeed
{
    /// <summary>
    /// Returns the stories that are valid at <paramref name="utcNow"/>, in the order in which they are shown. With <c>debug</c>, returns
    /// all stories.
    /// </summary>
    public IReadOnlyList<NewsFeedStory> ActiveNewsFeedStories(DateTime utcNow, bool debug = false) =>
        [.. NewsFeedStories.Where(story => debug || story.startTime <= utcNow && utcNow < story.endTime).Order(new NewsFeedOrder())];
}
