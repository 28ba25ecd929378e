using System.Collections;
using Kestrine.Game.Social;
using Kestrine.Game.Widgets.Leaderboards;

namespace Kestrine.Screens.Leagues;

/// <summary>Shows a ranking whose rows are all known. After a play, the player's row rises past those that were beaten.</summary>
public sealed class FixedListLeaderboardView : BaseLeagueLeaderboardView
{
    [Inject] readonly LastPlayedBeatmapScoreTracking lastBeatmapScore = null!;

    [Authored] GroupChainStep? animateRankChangeChain = null;
    [Authored] ParallelChainStep? animateRankChangeStep = null, animateBragsInStep = null;

    TransformReparenter? userReparenter;

    protected override List<LeagueLeaderboardListData> Entries { get; } = [];
    public IReadOnlyList<LeagueLeaderboardElement> ActiveElements => leaderboardList.ActiveElements;

    public void Setup(IEnumerable<LeagueLeaderboardListData> records)
    {
        LeagueLeaderboardListData[] rows = [.. records];
        Entries.Clear();
        Entries.AddRange(rows);
        RefreshList();
    }

    /// <param name="proxy">A placeholder step in the screen's own animation, to be filled with the rise of the player's row.</param>
    public IEnumerator SetupWithRankChangeAnimations(IEnumerable<LeagueLeaderboardListData> records, ProxyChainStep proxy)
    {
        HandleAnimationComplete();
        Setup(records);
        // Waits until the list has laid out its rows.
        yield return null;
        yield return null;
        MoveToPlayer();
        SetupRankChangeAnimations(proxy);
    }

    void SetupRankChangeAnimations(ProxyChainStep proxy)
    {
        lastBeatmapScore.Reset();
        if (!animateRankChangeStep || !animateBragsInStep) return;

        proxy.ProxyStep = animateRankChangeChain;
        animateRankChangeStep.Steps.Clear();
        animateBragsInStep.Steps.Clear();
        if (FindPlayerElement() is not { Config.RankedUp: true } player) return;

        LeagueLeaderboardElement? lowest = null;
        foreach (var element in ActiveElements)
        {
            var row = element.Config!;
            if (row.CanBragTo || row.AlreadyBraggedTo) element.AddShowBragAnimation(animateBragsInStep);
            if (!row.RankedDown || FindElement(Entries.IndexOf(row) - 1) is not { } above) continue;
            element.AddMoveDownAnimation(animateRankChangeStep, above);
            if (lowest == null || row.Position > lowest.Config!.Position) lowest = element;
        }

        if (lowest == null) return;
        player.SetRankedUpAnimation(animateRankChangeStep, lowest);
        // The player's row flies over the others.
        userReparenter = new(player.Visuals.Object, Object);
    }

    LeagueLeaderboardElement? FindElement(int index)
    {
        foreach (var element in ActiveElements)
            if (Entries.IndexOf(element.Config!) == index) return element;
        return null;
    }

    /// <summary>Puts the player's row back among the others.</summary>
    public void HandleAnimationComplete()
    {
        userReparenter?.Return();
        userReparenter = null;
    }
}
