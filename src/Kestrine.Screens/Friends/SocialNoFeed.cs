/*
 * Covers two parts of the social pages that work independently. SocialNoFeed picks a random song
 * once, when it starts, and keeps it from then on. SocialNewRequestsRooster adds up the counts
 * selected by countType on each update, but touches its rooster only when the sum has changed.
 */
using Kestrine.Game.Social;
using Kestrine.Screens.News;

namespace Kestrine.Screens.Friends;

/// <summary>Replaces an empty feed: asks who else plays one of the player's songs, and leads to the friends' page.</summary>
public sealed class SocialNoFeed : UIElement
{
    [Inject] readonly SocialScreenController socialScreenController = null!;
    [Inject] readonly UserLikedBeatmaps userLikedBeatmaps = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;

    [Authored] UIButton Friends = null!;
    [Authored] TamberText songTitle = null!;

    protected override void OnStarted()
    {
        Friends.AddListener(() => socialScreenController.Open(SocialScreen.TabState.Friends));
        var beatmaps = userLikedBeatmaps.GetOwnedLikedBeatmaps();
        // Without liked songs, any owned song will do; entries without a template are dropped.
        if (beatmaps.Count == 0) beatmaps = [.. userBeatmaps.Songs.Select(static owned => owned.template).OfType<BeatmapTemplate>()];
        // With no songs at all the label is emptied. If the chosen beatmap has no Song, the label
        // stays as it is.
        if (beatmaps.Count == 0) songTitle.ClearLoc();
        else if (beatmaps[Random.Shared.Next(beatmaps.Count)].Song is { } song)
            songTitle.SetLoc(TamberLang.GetTranslator("social-no-feed-song")
                .Bind("title", song.SongTitleLoc).Bind("artist", song.SongArtistLoc));
    }
}

/// <summary>Shows the number of new items on a page.</summary>
public sealed class SocialNewRequestsRooster : Component
{
    /// <summary>
    /// The values are bits and can be combined: 5 is Friends and Activity, without News.
    /// </summary>
    [Flags]
    public enum CountType { Friends = 1, News = 2, Activity = 4 }

    [Inject] readonly UserSocialFeedData socialFeed = null!;
    [Inject] readonly Game.News.LiveopsNewsController newsController = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;

    [Authored] Rooster? rooster = null;
    [Authored] CountType countType = CountType.Friends;

    /// <summary>
    /// The sum shown last. It starts at 0, so the rooster isn't touched until there is something to
    /// count.
    /// </summary>
    int count;

    public int GetRoosterCount()
    {
        var sum = 0;
        if (countType.HasFlag(CountType.Friends) && featureFlags.FriendListEnabled) sum += socialFeed.NewFriendRequestsCount;
        if (countType.HasFlag(CountType.News)) sum += newsController.NewStoryCount;
        if (countType.HasFlag(CountType.Activity)) sum += socialFeed.GetNumUnseenItems();
        return sum;
    }

    protected override void OnUpdate()
    {
        if (!rooster) return;
        var now = GetRoosterCount();
        if (now == count) return;
        count = now;
        if (count < 1) rooster.DisableAll();
        else rooster.SetNewRooster(true, count);
    }
}
