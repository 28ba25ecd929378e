using System.Collections;
using Kestrine.Game.Widgets.Leaderboards;
using Quillon.UI.Lists;

namespace Kestrine.Screens.Leagues;

/// <summary>Shows a ranking in a list. The screen that holds it says when it comes and goes.</summary>
public abstract class BaseLeagueLeaderboardView : Component
{
    [Authored] protected LeagueLeaderboardListElement leaderboardList = null!;
    [Authored] protected FlowListScroll flowListScroll = null!;
    /// <summary>Shown when there is nobody but the player.</summary>
    [Authored] SceneObject[] listEmptyGOs = [];
    [Authored] FlowMotion? animateIn = null, animateOut = null;

    public SceneObject Root => Object;
    protected abstract List<LeagueLeaderboardListData> Entries { get; }

    /// <summary>Comes before the view is shown, so that it can start loading.</summary>
    public virtual void OnTransitionIn() => MoveToPlayer();

    public virtual IEnumerator TransitionIn()
    {
        if (animateIn) yield return animateIn.PlayCoroutine(SequenceEventActions.PlayFromStart);
    }

    /// <summary>Another view takes its place. It comes back as it was.</summary>
    public IEnumerator MakeWay()
    {
        if (animateOut) yield return animateOut.PlayCoroutine(SequenceEventActions.PlayFromStart);
    }

    /// <summary>The screen has gone.</summary>
    public virtual void TransitionOut() => Clear();

    /// <summary>The player's row comes to the middle of the list.</summary>
    public void MoveToPlayer()
    {
        if (FindPlayerIndex() is >= 0 and var index)
            flowListScroll.GoToListItem(index, FlowBaseScroll.ListAnchor.Middle, FlowBaseScroll.ItemAnchor.Middle);
    }

    public void ScrollToPlayer()
    {
        if (FindPlayerIndex() is >= 0 and var index)
            flowListScroll.ScrollToListItem(index, FlowBaseScroll.ListAnchor.Middle, FlowBaseScroll.ItemAnchor.Middle, scrollDelta: 400);
    }

    int FindPlayerIndex() => Entries.FindIndex(static row => row.IsUser);

    protected void RefreshList()
    {
        leaderboardList.Setup(Entries);
        leaderboardList.SetDirty();
        ShowEmpty(Entries is [] or [{ IsUser: true }]);
    }

    protected void ShowEmpty(bool isEmpty)
    {
        foreach (var decoration in listEmptyGOs) decoration.Active = isEmpty;
    }

    protected LeagueLeaderboardElement? FindPlayerElement()
    {
        foreach (var element in leaderboardList.ActiveElements)
            if (element.Config is { IsUser: true }) return element;
        return null;
    }

    public virtual void Clear()
    {
        Entries.Clear();
        RefreshList();
    }
}
