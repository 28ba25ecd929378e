using System.Collections;
using Kestrine.Game.Alone;
using Kestrine.Game.Social;
using Kestrine.Game.Widgets.Leaderboards;
using Kestrine.Game.Widgets.Players;
using Kestrine.Screens.Home;
using Kestrine.Screens.News;
using Kestrine.Screens.Profile;
using static Kestrine.Screens.Profile.PublicViewProfileScreen;

namespace Kestrine.Screens.Leagues;

/// <summary>
/// The player's place among all their rivals. More rows are loaded while the player scrolls. Their own row is pinned to the edge of the
/// list until its real place is visible.
/// </summary>
public sealed class GlobalLeaderboardView : BaseLeagueLeaderboardView
{
    /// <summary>More rows are loaded when the player is this many rows from the end.</summary>
    const int RowsAhead = 5;
    /// <summary>Seconds to wait if the view has no entrance of its own, since the screen's entrance may still be running.</summary>
    const double SecondsToComeIn = 0.5;

    [Inject] readonly SocialLeaderboards leaderboards = null!;
    [Inject] readonly SocialPlayers socialPlayers = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly GradingSystem gradingSystem = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly DeluxeBeatmaps deluxeBeatmaps = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly ProfileStatsDataProvider profiles = null!;
    [Inject] readonly SocialScreenController socialScreenController = null!;
    [Inject] readonly IReadOnlyGameService gameService = null!;

    /// <summary>Shown while this ranking is switched off.</summary>
    [Authored] SceneObject[] disabledGOs = [];
    [Authored] LeagueLeaderboardElement? pinnedPlayerElement = null;
    /// <summary>The best players, in their order. Hidden if the ranking has fewer players.</summary>
    [Authored] ProfileElement[] podium = [];
    [Authored] SceneObject? podiumRoot = null;
    /// <summary>Where the pinned row is placed, and where it has merged with the player's real row.</summary>
    [Authored] UIRect? unpinAnimationStartPosition = null, unpinAnimationEndPosition = null;

    /// <summary>Never played. Its position shows how far the player's real row has merged with the pinned row.</summary>
    [Authored] FlowMotion? unpinningAnimation = null;
    /// <summary>The number of rows up to which <see cref="listFewGOs"/> are visible. 0 for never.</summary>
    [Authored] int fewCountThreshold = 0;
    [Authored] SceneObject[] listFewGOs = [];
    /// <summary>Says why there is nobody else in the ranking.</summary>
    [Authored] TamberText? emptyLabel = null;
    /// <summary>Shown instead of <see cref="emptyLabel"/>. Says at which venue deluxe songs are unlocked.</summary>
    [Authored] DeluxeModeFeatureUnlocksElement? deluxeOpening = null;
    /// <summary>How much lower <see cref="emptyLabel"/> is placed on a page that is otherwise empty.</summary>
    [Authored] float emptyPageOffset = 0;
    /// <summary>Buttons that invite friends, in the empty places of a short ranking among friends. The last place comes first.</summary>
    [Authored] UIButton[] addFriendsButtons = [];

    LeaderboardInfo leaderboardInfo;
    LeaderboardDataEntry? playerEntry;
    bool needToLoadMore, isComingIn, needsRefresh = true;
    /// <summary>Whether more pages are loaded until one contains the player's row.</summary>
    bool isLookingForPlayer;
    /// <summary>The upper edge of the list below the podium, and the usual position of <see cref="emptyLabel"/>.</summary>
    float listTop, emptyTop;

    protected override List<LeagueLeaderboardListData> Entries { get; } = [];
    public string AppViewString { get; private set; } = "";

    [Inject]
    void Listen(Signal<LeaderboardListChangedEvent> listChanged)
    {
        listChanged.Add(OnLeaderboardListChanged, this);
        addFriendsButtons.TryAddListener(() => socialScreenController.Open(SocialScreen.TabState.Friends));
        foreach (var decoration in listFewGOs) decoration.Active = false;
        listTop = leaderboardList.Object.Rect!.OffsetMax.Y;
        if (emptyLabel) emptyTop = emptyLabel.Object.Rect!.AnchoredPosition.Y;
        leaderboardList.SigItemFilled += row => needToLoadMore |= row.Config!.Position >= Entries.Count - RowsAhead;
    }

    /// <param name="appViewString">The name under which views of this ranking are reported.</param>
    public void Setup(LeaderboardInfo leaderboardInfo, string appViewString)
    {
        this.leaderboardInfo = leaderboardInfo;
        AppViewString = appViewString;
    }

    bool IsOn => leaderboardInfo.FriendsOnly ? featureFlags.FriendsLeaderboardEnabled : featureFlags.GlobalLeaderboardEnabled;

    public override void OnTransitionIn()
    {
        foreach (var decoration in disabledGOs) decoration.Active = !IsOn;
        if (!IsOn)
        {
            ShowEmpty(false);
            return;
        }
        if (leaderboards.ClearLeaderboardIfExpired(leaderboardInfo) || !leaderboards.HasLeaderboardCached(leaderboardInfo) || needsRefresh)
            TryLoadNext();
        base.OnTransitionIn();
        isLookingForPlayer = true;
        LookForPlayer();
    }

    public override IEnumerator TransitionIn()
    {
        needToLoadMore |= IsOn;
        // Rows that load during the entrance are usually shown only afterwards, since they would disturb its animation.
        isComingIn = true;
        try { yield return animateIn ? base.TransitionIn() : new WaitSeconds(SecondsToComeIn); }
        finally { isComingIn = false; }
        if (needsRefresh && IsOn) Refresh();
    }

    public override void TransitionOut()
    {
        base.TransitionOut();
        needsRefresh = true;
    }

    void TryLoadNext()
    {
        needToLoadMore = false;
        var result = leaderboards.TryLoadNext(
            leaderboardInfo, leaderboardInfo.FriendsOnly ? -1 : gameConfig.leaderboardsConfig.maxGlobalLeaderboardRows, loaded =>
        {
            // The rows that were requested won't arrive, so the known ones are shown.
            if (loaded.WasResultError && this) Refresh();
        });
        if (result.WasResultError) return;
        playerEntry = result.PlayerEntry ?? playerEntry;
        if (result.AvailableResults.Count != Entries.Count || needsRefresh) Refresh();
    }

    void OnLeaderboardListChanged(LeaderboardListChangedEvent change)
    {
        if (!change.Leaderboard.AreTheSame(leaderboardInfo)) return;
        playerEntry = change.PlayerEntry ?? playerEntry;
        var isFirst = Entries.TrueForAll(static row => !row.Loaded);
        needsRefresh = true;
        if (!IsActiveAndEnabled) return;
        var isWhole = featureFlags.FriendLeaderboardRefreshBugfix
            && leaderboards.GetDataForLeaderboard(leaderboardInfo) is { ReachedEnd: true };
        if (!isComingIn || isFirst || isWhole || isLookingForPlayer) Refresh();
        LookForPlayer();
    }

    void LookForPlayer()
    {
        if (!isLookingForPlayer || playerEntry == null) return;
        MoveToPlayer();
        isLookingForPlayer = playerEntry.Position > Entries.Count
            && playerEntry.Position <= gameConfig.leaderboardsConfig.maxGlobalLeaderboardRows;
        needToLoadMore |= isLookingForPlayer;
    }

    void Refresh()
    {
        needsRefresh = false;
        Entries.Clear();
        Entries.AddRange(leaderboards.GetDataForLeaderboard(leaderboardInfo)?.List.Select(CreateRow) ?? []);
        ShowPodium();
        ShowShortList();
        RefreshList();
        if (!pinnedPlayerElement || playerEntry == null) return;
        var isFarOff = playerEntry.Position < 1 || playerEntry.Position >= gameConfig.leaderboardsConfig.maxGlobalLeaderboardRows;
        pinnedPlayerElement.Config = new()
        {
            BeatmapType = leaderboardInfo.BeatmapType, Data = playerEntry, IsUser = true, ShowGrades = HasMedals, FindGrades = FindGrades,
            ShowScore = playerEntry.Score > 0, ShowPercentile = isFarOff,
        };
    }

    void ShowShortList()
    {
        foreach (var decoration in listFewGOs) decoration.Active = fewCountThreshold > 0 && Entries.Count <= fewCountThreshold;

        // If there are too few players for the podium, the list takes its place. If the player is alone, a text is shown there.
        var list = leaderboardList.Object.Rect!;
        list.OffsetMax = list.OffsetMax with { Y = podiumRoot && Entries.Count > 1 && Entries.Count < podium.Length ? 0 : listTop };

        var canInvite = leaderboardInfo.FriendsOnly && featureFlags.FriendListEnabled;
        if (emptyLabel)
        {
            SayWhyEmpty(emptyLabel);
            var place = emptyLabel.Object.Rect!;
            place.AnchoredPosition = place.AnchoredPosition with
            {
                Y = Entries.Count > 0 || canInvite ? emptyTop : emptyTop - emptyPageOffset,
            };
        }
        for (var i = 0; i < addFriendsButtons.Length; i++)
            addFriendsButtons[i].Object.Active = canInvite && i < addFriendsButtons.Length - Entries.Count + 1;
    }

    /// <summary>Says why the ranking is empty. Deluxe songs have to be unlocked and won before they can be played.</summary>
    void SayWhyEmpty(TamberText label)
    {
        var ownedBeatmaps = userBeatmaps.Songs.FindAll(owned => owned.template.GetBeatmapType() == leaderboardInfo.BeatmapType);
        if (leaderboardInfo.BeatmapType == BeatmapVariantType.Regular
            || ownedBeatmaps.Exists(static owned => owned.HighestScore?.absoluteScore > 0))
            label.SetLoc("league-empty");
        else if (ownedBeatmaps.Count > 0) label.SetLoc("league-deluxe-unplayed");
        else if (deluxeOpening && !deluxeBeatmaps.IsDeluxeFeatureUnlocked()) deluxeOpening.Setup();
        else label.SetLoc("league-deluxe-empty");
    }

    void ShowPodium()
    {
        if (!podiumRoot) return;
        podiumRoot.Active = Entries.Count >= podium.Length && Entries.Take(podium.Length).All(static row => row.Loaded);
        if (!podiumRoot.Active) return;
        for (var i = 0; i < podium.Length; i++) podium[i].Setup(Entries[i].Player!);
    }

    /// <summary>
    /// Finds a player's medals in this ranking's songs. Null with a server, which only knows the medals of all songs together.
    /// </summary>
    Func<SocialPlayer, IReadOnlyList<GradeCountTO>>? FindGrades =>
        gameService is LocalRivals rivals ? player => rivals.GetMedals(player, leaderboardInfo.BeatmapType) : null;

    /// <summary>
    /// Whether the rows show medals. With a server, a ranking of deluxe songs shows them only if these songs have medals of their own,
    /// since the server counts the medals of all songs together.
    /// </summary>
    bool HasMedals => FindGrades != null || leaderboardInfo.BeatmapType == BeatmapVariantType.Regular
        || !gradingSystem.GetSortedGradesDescending(leaderboardInfo.BeatmapType)
            .Intersect(gradingSystem.GetSortedGradesDescending(BeatmapVariantType.Regular)).Any();

    LeagueLeaderboardListData CreateRow(LeaderboardDataEntry entry) => new()
    {
        BeatmapType = leaderboardInfo.BeatmapType, Data = entry, ShowGrades = HasMedals, FindGrades = FindGrades, ShowScore = true,
        IsUser = entry.Player == socialPlayers.User,
        OnViewProfileSelected = player => screenManager.ShowProfile(profiles, player, ProfileSource),
    };

    SourceScreen ProfileSource => !leaderboardInfo.FriendsOnly ? SourceScreen.Leaderboard_Local
        : leaderboardInfo.Beatmap == null ? SourceScreen.Leaderboard_Friends
        : SourceScreen.Leaderboard_BeatmapFriends;

    protected override void OnLateUpdate()
    {
        if (needToLoadMore) TryLoadNext();
        if (!pinnedPlayerElement) return;
        var pinned = pinnedPlayerElement.Config != null ? GetUnpinnedPart() : 1;
        pinnedPlayerElement.Object.Active = pinned < 1;
        if (unpinningAnimation)
        {
            // The animation is never played, so nothing else builds it.
            if (!unpinningAnimation.IsCreated) unpinningAnimation.Create(true);
            unpinningAnimation.SetPosition(pinned * unpinningAnimation.Duration);
        }
        if (unpinAnimationStartPosition && unpinAnimationEndPosition)
            pinnedPlayerElement.Object.Position = Vector3.Lerp(
                unpinAnimationStartPosition.Object.Position, unpinAnimationEndPosition.Object.Position, pinned);
    }

    /// <summary>Returns how far the player's real row has merged with the pinned one, from 0 to 1.</summary>
    float GetUnpinnedPart()
    {
        if (!unpinAnimationStartPosition || !unpinAnimationEndPosition || FindPlayerElement() is not { } row) return 0;
        float start = unpinAnimationStartPosition.Object.Position.Y, end = unpinAnimationEndPosition.Object.Position.Y;
        return start == end ? 0 : Math.Clamp((row.Object.Position.Y - start) / (end - start), 0, 1);
    }
}
