/*
 * Draws one row of a ranking from its Config, and supplies the animations with which rows change
 * places. Refresh is the centre: it switches the visual states, fills the parts that the row's own
 * data covers, and goes on to the player's parts only once the entry is loaded. A friend nudge
 * changes the row's data and then refreshes, so the data remains the source of what is shown. The
 * animation methods play nothing themselves; they append steps to a chain that the caller owns.
 */
using Kestrine.Game.Social;
using Kestrine.Game.Tutorials;
using Kestrine.Game.Widgets.Players;
using Kestrine.Game.Widgets.Songs;
using Quillon.UI.Lists;

namespace Kestrine.Game.Widgets.Leaderboards;

/// <summary>The visual states of a ranking's row.</summary>
public sealed class LeagueLeaderboardElementState : TypedFlowMultiToggle<LeagueLeaderboardElementState.State>
{
    public enum State
    {
        IsLoading, IsUserEntry, CanBrag, AlreadyBragged, RankedUp, RankedDown, ShowPercentile, ShowScore, ShowPoints, ShowReward,
        ShowBeatmapRanks,
        ShowTotalStars, IsShowdown, BragBackground, ShowGrades,
    }
}

/// <summary>A row of any ranking. The template can leave out every part.</summary>
public sealed class LeagueLeaderboardElement : BaseListItem<LeagueLeaderboardListData>
{
    [Inject] readonly GradingSystem gradingSystem = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly Signal<FriendNudgeSent> friendNudgeSent = null!;

    [Authored] ProfileElement? profileElement = null;
    /// <summary>
    /// Used without a null check, unlike the labels and buttons, so the template must assign it.
    /// </summary>
    [Authored] LeagueLeaderboardElementState state = null!;
    [Authored] TamberText? positionLabel = null, percentileLabel = null, scoreLabel = null, pointsLabel = null, rewardsLabel = null;
    [Authored] UIButton? bragButton = null, viewProfileButton = null;
    /// <summary>The place of the visuals within the row. During animations, they can move away from it.</summary>
    [Authored] UIRect? visualsTarget = null;
    [Authored] UIRect visuals = null!;
    /// <summary>One trophy for each of the first positions in the ranking.</summary>
    [Authored] SceneObject[] trophies = [];
    /// <summary>The counts of the player's medals, the best medal first.</summary>
    [Authored] GradeSummaryEntry[] grades = [];
    [Authored] FtueUiElement? ftueElement = null;
    [Authored] MotionChainStep? moveDownAnimation = null, userRankedUpAnimation = null, rankedDownAnimation = null,
        showBragAnimation = null;
    [Authored] MoveCurveCustomAction? moveDownCurveAction = null, userRankUpCurveAction = null;

    public SocialPlayer? SocialPlayer => Config?.Player;
    public UIRect Visuals => visuals;

    /// <summary>Sets the id by which tutorials point at the row.</summary>
    public void SetFtueUiElementId(string id)
    {
        if (ftueElement) ftueElement.SetElementId(id);
    }

    protected override void OnStarted()
    {
        // Config is read at the tap, not when the listener is added, so a row that has been given
        // other data calls that data's callback.
        if (bragButton) bragButton.AddListener(() => Config?.OnBragSelected?.Invoke(Config.Player!));
        if (viewProfileButton) viewProfileButton.AddListener(() => Config?.OnViewProfileSelected?.Invoke(Config.Player!));
        friendNudgeSent.Add(HandleNudgeSent, this);
    }

    void HandleNudgeSent(FriendNudgeSent nudge)
    {
        // The signal reaches this row whoever was nudged, so a row without data or with another
        // player ignores it.
        if (Config is not { } row || row.Player != nudge.Target) return;
        // Stored in the data and not in the widget, so that later refreshes with the same data
        // still show it.
        row.AlreadyBraggedTo = true;
        Refresh();
    }

    public override void Clear()
    {
        base.Clear();
        if (profileElement) profileElement.Clear();
    }

    public override void Refresh()
    {
        if (Config is not { } row) return;
        ShowStates(row);

        // Without a callback a tap would have no effect, so the button is disabled then, as it is
        // while the row loads or the feature is off.
        if (viewProfileButton)
            viewProfileButton.Interactable = featureFlags.PlayerViewingEnabled && row is { Loaded: true, OnViewProfileSelected: not null };
        // Points, rewards and grades are filled before the check for a loaded player, so they can
        // appear while the rest of the row is loading.
        if (row is { ShowPoints: true, Points: > 0 } && pointsLabel)
            pointsLabel.SetLoc(TamberLang.GetTranslator("league-leaderboard-element-points").Bind("points", row.Points));
        if (row is { ShowRewards: true, StarsRewards: > 0 } && rewardsLabel) rewardsLabel.SetLoc(row.StarsRewards);
        if (row.ShowGrades && grades.Length > 0) ShowGrades(row);

        // Until the player is there, the parts below keep their earlier content and the custom
        // drawer isn't called. The condition is the opposite of the IsLoading state, and the two
        // must stay in step.
        if (row is not { Loaded: true, Player: { } player }) return;
        if (profileElement) profileElement.Setup(player);
        if (row.ShowPercentile && percentileLabel)
        {
            if (row.Percentile < 1) percentileLabel.SetLoc("rank-not-set-dash");
            else percentileLabel.SetLoc(TamberLang.GetTranslator("league-leaderboard-element-percent").Bind("percent", row.Percentile));
        }

        // False only if scores are shown and this one is 0 or less. With ShowScore off, a row at
        // position 4 with score 0 still shows 4; with it on, the row shows a dash and no trophy.
        var hasPlace = row is not { ShowScore: true, Score: <= 0 };
        if (positionLabel)
        {
            if (hasPlace) positionLabel.SetLoc(row.Position);
            else positionLabel.SetLoc("rank-not-set-dash");
        }
        // Positions count from 1 and the array from 0: position 1 turns on trophies[0], and with
        // three trophies position 4 turns all of them off.
        for (var i = 0; i < trophies.Length; i++) trophies[i].Active = hasPlace && row.Position == i + 1;

        if (scoreLabel) scoreLabel.SetLoc(row.Score);
        // Runs last, so that the drawer can override anything set above.
        row.CustomDrawer?.SetupVisuals(this);
    }

    void ShowStates(LeagueLeaderboardListData row)
    {
        state.Setup();
        // An entry that is loaded but has no player also counts as loading.
        state[LeagueLeaderboardElementState.State.IsLoading] = row is not { Loaded: true, Player: not null };
        state[LeagueLeaderboardElementState.State.IsUserEntry] = row.IsUser;
        state[LeagueLeaderboardElementState.State.CanBrag] = row.CanBragTo;
        state[LeagueLeaderboardElementState.State.AlreadyBragged] = row.AlreadyBraggedTo;
        state[LeagueLeaderboardElementState.State.RankedUp] = row.RankedUp;
        state[LeagueLeaderboardElementState.State.RankedDown] = row.RankedDown;
        state[LeagueLeaderboardElementState.State.ShowPercentile] = row.ShowPercentile;
        state[LeagueLeaderboardElementState.State.ShowScore] = row.ShowScore;
        // Uses the same condition as the label in Refresh, so the points area isn't shown with a
        // text that wasn't set. ShowReward below follows the same rule.
        state[LeagueLeaderboardElementState.State.ShowPoints] = row is { ShowPoints: true, Points: > 0 };
        state[LeagueLeaderboardElementState.State.ShowReward] = row is { ShowRewards: true, StarsRewards: > 0 };
        state[LeagueLeaderboardElementState.State.ShowBeatmapRanks] = row.ShowBeatmapRanks;
        state[LeagueLeaderboardElementState.State.ShowTotalStars] = !row.ShowBeatmapRanks;
        state[LeagueLeaderboardElementState.State.IsShowdown] = row.IsShowdown;
        // The background is shared by both brag states, so it stays when a row goes from one to
        // the other.
        state[LeagueLeaderboardElementState.State.BragBackground] = row.CanBragTo || row.AlreadyBraggedTo;
        state[LeagueLeaderboardElementState.State.ShowGrades] = row.ShowGrades;
    }

    void ShowGrades(LeagueLeaderboardListData row)
    {
        var sorted = gradingSystem.GetSortedGradesDescending(row.BeatmapType);
        // The player's HighestGrades are used both when there is no FindGrades and when it returns
        // null. Without a player the list is empty, which hides every entry below.
        var reached = row.Player is { } player ? row.FindGrades?.Invoke(player) ?? player.HighestGrades : [];
        for (var i = 0; i < grades.Length; i++)
        {
            // Entries beyond the known grades count as 0: with five entries and three grades, the
            // last two are hidden.
            var count = i < sorted.Count ? reached.GetGradeCount(sorted[i]) : 0;
            if (count > 0) grades[i].Setup(sorted[i], count);
            grades[i].Show(count > 0);
        }
    }

    /// <summary>Adds an animation in which this row moves down from another row's place.</summary>
    public void AddMoveDownAnimation(ParallelChainStep chain, LeagueLeaderboardElement? from) =>
        AddMove(chain, from, moveDownAnimation, moveDownCurveAction);
    /// <summary>Adds an animation in which this row climbs from another row's place.</summary>
    public void SetRankedUpAnimation(ParallelChainStep chain, LeagueLeaderboardElement? from) =>
        AddMove(chain, from, userRankedUpAnimation, userRankUpCurveAction);
    public void AddRankedDownAnimation(ParallelChainStep chain) => Add(chain, rankedDownAnimation);
    public void AddShowBragAnimation(ParallelChainStep chain) => Add(chain, showBragAnimation);

    /// <summary>
    /// Points the curve at the other row's place and adds the step to the chain. If the curve, the
    /// step, the other row or a starting place is missing, nothing is added and the chain plays
    /// without this move.
    /// </summary>
    void AddMove(ParallelChainStep chain, LeagueLeaderboardElement? from, MotionChainStep? step, MoveCurveCustomAction? way)
    {
        if (!way || !step || !from) return;
        // If the other row has no target, this row's own target is the start.
        var start = from.visualsTarget ? from.visualsTarget : visualsTarget;
        if (!start) return;
        // Must be set before ForceCache, which reads the positions again.
        way.From = start.Object;
        // Create clears the positions between which the row moves, so they are read again.
        step.Create();
        way.ForceCache();
        Add(chain, step);
    }

    /// <summary>
    /// The template may lack an animation; a null step is left out, so the chain never receives
    /// one.
    /// </summary>
    static void Add(ParallelChainStep chain, MotionChainStep? step)
    {
        if (step) chain.Steps.Add(step);
    }
}

/// <summary>The scrolling list of a ranking's rows.</summary>
public sealed class LeagueLeaderboardListElement : TamberListFiller<LeagueLeaderboardElement, LeagueLeaderboardListData>;
