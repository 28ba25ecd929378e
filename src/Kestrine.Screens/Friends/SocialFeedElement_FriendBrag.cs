/*
 * Fills two kinds of feed rows, a score to beat and a shared score. The inherited Refresh passes
 * the row's notification to Setup, and Clear releases what the row showed. The first kind looks
 * its data up by the notification's id and keeps it in friendBrag, which both button handlers read
 * when tapped. The second draws through SetupVisuals, which ShareConfirmDialog also calls directly
 * to preview a score without any notification.
 */
using Kestrine.Game.Social;
using Kestrine.Game.Widgets.Cosmetics;
using Kestrine.Game.Widgets.Players;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.News;

namespace Kestrine.Screens.Friends;

/// <summary>A friend's score that the player can try to beat, with a button that starts the song.</summary>
public sealed class SocialFeedElement_FriendBrag : SocialFeedElementT<Nudge_NotificationHandle>
{
    [Inject] readonly SocialPlayers socialPlayers = null!;
    [Inject] readonly SocialScreenController socialScreenController = null!;
    [Inject] readonly UserFriendBrags userFriendBrags = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly UserSocialFeedData feedData = null!;

    [Authored] FlowMultiToggle state = null!;
    [Authored] string BeatenState = "Beaten", NewState = "New", UnseenScoreState = "UnseenScore";
    [Authored] ProfileElement profileElement = null!;
    [Authored] SongInfoElement songInfoElement = null!;
    [Authored] TamberText scoreLabel = null!;
    [Authored] TamberText? yourScoreLabel = null;
    [Authored] UIButton playButton = null!, closeButton = null!;
    [Authored] EmojiElement? emojiElement = null;

    /// <summary>
    /// Null before the first Setup, after Clear and when the id is unknown. The buttons do nothing
    /// then.
    /// </summary>
    FriendBragTO? friendBrag;

    protected override void OnStarted()
    {
        // Added once, and reads the field at the time of the tap, so a row that is set up again
        // acts on its current entry.
        playButton.AddListener(() =>
        {
            if (friendBrag != null) socialScreenController.ToGame(friendBrag);
        });
        closeButton.AddListener(() =>
        {
            if (friendBrag != null) socialScreenController.HideBrag(friendBrag);
        });
    }

    protected override void Setup(Nudge_NotificationHandle handle)
    {
        friendBrag = userFriendBrags.Get(handle.Notification.id);
        // Without an entry or its beatmap, the method ends before any visual is changed.
        if (friendBrag is not { beatmap: { } beatmap } brag) return;

        state.Setup();
        state[BeatenState] = brag.beaten;
        // The states are set independently, so several can be on at once. If NewSince is 10:00, an
        // entry dated 9:00 and last updated at 11:00 is not new but has an unseen score. A time
        // equal to NewSince counts as seen.
        state[NewState] = brag.date > feedData.NewSince;
        state[UnseenScoreState] = brag.dateOfLastUpdate > feedData.NewSince;

        TrySetDateTime(brag.date);
        profileElement.Setup(socialPlayers.GetOrCreatePlayer(brag.braggerPlayerId));
        songInfoElement.Setup(beatmap);
        scoreLabel.SetLoc(brag.scoreToBeat?.absoluteScore ?? 0);
        if (yourScoreLabel)
        {
            // The player's own score is looked up only once the friend's is beaten. Otherwise, or
            // if no score is found, own is null and the label is hidden.
            var own = brag.beaten ? userBeatmaps.GetOwnedBeatmap(beatmap)?.HighestScore : null;
            yourScoreLabel.Object.Active = own != null;
            yourScoreLabel.SetLoc(own?.absoluteScore ?? 0);
        }
        if (emojiElement) emojiElement.Setup(brag.emote);
    }

    public override void Clear()
    {
        base.Clear();
        // Turns the buttons off for a cleared row, which would otherwise still start or hide the
        // previous entry.
        friendBrag = null;
        profileElement.Clear();
        if (emojiElement) emojiElement.CleanupLoadedAsset();
    }
}

/// <summary>A score that a friend has shared. A like is only shown here, and isn't sent.</summary>
public sealed class SocialFeedElement_FriendShare : SocialFeedElementT<Share_NotificationHandle>
{
    [Inject] readonly SocialPlayers socialPlayers = null!;
    [Inject] readonly UserSocialFeedData feedData = null!;

    [Authored] FlowMultiToggle state = null!;
    [Authored] string NewState = "New", CanLikeState = "CanLike";
    [Authored] ProfileElement profileElement = null!;
    [Authored] SongInfoElement songInfoElement = null!;
    [Authored] TamberText scoreLabel = null!, likeCount = null!;
    [Authored] UIButton likeButton = null!;

    /// <summary>
    /// The like exists only in these visuals. The next SetupVisuals clears the count and sets
    /// CanLike anew from its argument.
    /// </summary>
    protected override void OnStarted() => likeButton.AddListener(() =>
    {
        state[CanLikeState] = false;
        likeCount.SetLoc(1);
    });

    /// <summary>
    /// The player's own shares can't be liked.
    /// </summary>
    protected override void Setup(Share_NotificationHandle handle) => SetupVisuals(
        handle.Player, handle.Notification.beatmap, handle.Notification.score, isNew: handle.Time > feedData.NewSince,
        canLike: handle.Player != socialPlayers.User, handle.Time);

    /// <summary>Shows a score, which needn't have been shared yet.</summary>
    public void SetupVisuals(
        SocialPlayer player, BeatmapTemplate? beatmap, BeatmapScore? score, bool isNew, bool canLike, DateTime? timestamp)
    {
        TrySetDateTime(timestamp);
        state.Setup();
        state[NewState] = isNew;
        state[CanLikeState] = canLike;
        likeCount.ClearLoc();
        profileElement.Setup(player);
        // Without a beatmap the song part is left as it was, whereas a missing score is shown as
        // 0.
        if (beatmap != null) songInfoElement.Setup(beatmap);
        scoreLabel.SetLoc(score?.absoluteScore ?? 0);
    }

    public override void Clear()
    {
        base.Clear();
        profileElement.Clear();
    }
}
