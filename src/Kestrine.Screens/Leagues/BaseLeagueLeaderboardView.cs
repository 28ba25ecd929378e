using System.Collections;
using Kestrine.Game.Widgets.Leaderboards;
using Quillon.UI.Lists;

namespace Kestrine.Screens.Leagues;

/// <summary>Shows a ranking in a list. The screen that contains the view calls its methods for the entrance and the exit.</summary>
public abstract class BaseLeagueLeaderboardView : Component
{
    [Authored] protected LeagueLeaderboardListElement leaderboardList = null!;
    [Authored] protected FlowListScroll flowListScroll = null!;
    /// <summary>Shown when there is nobody but the player.</summary>
    [Authored] SceneObject[] listEmptyGOs = [];
    [Authored] protected FlowMotion? animateIn = null;
    [Authored] FlowMotion? animateOut = null;

    public SceneObject Root => Object;
    public bool IsScrolling => leaderboardList.Scrolling;
    protected abstract List<LeagueLeaderboardListData> Entries { get; }

    protected override void OnCreated() => ShowEmpty(false);

    /// <summary>Called before the view is shown, so that it can start loading.</summary>
    public virtual void OnTransitionIn() => MoveToPlayer();

    public virtual IEnumerator TransitionIn()
    {
        if (animateIn) yield return animateIn.PlayCoroutine(SequenceEventActions.PlayFromStart);
    }

    /// <summary>Plays the exit animation before another view is shown. Keeps the rows, since the player may return to this view.</summary>
    public IEnumerator MakeWay()
    {
        if (animateOut) yield return animateOut.PlayCoroutine(SequenceEventActions.PlayFromStart);
    }

    /// <summary>Clears the view when its screen closes or has closed. The exit animation is only played while the view is active.</summary>
    public virtual void TransitionOut()
    {
        if (animateOut && IsActiveAndEnabled) StartRoutine(LeaveAndClear());
        else Clear();
    }

    IEnumerator LeaveAndClear()
    {
        try { yield return MakeWay(); }
        finally
        {
            if (this) Clear();
        }
    }

    /// <summary>Scrolls the player's row to the middle of the list.</summary>
    public void MoveToPlayer() => MoveToPlayer(FindPlayerIndex());

    public void MoveToPlayer(int index)
    {
        if (index >= 0) flowListScroll.GoToListItem(index, FlowBaseScroll.ListAnchor.Middle);
    }

    public void ScrollToPlayer()
    {
        if (FindPlayerIndex() is >= 0 and var index)
            flowListScroll.ScrollToListItem(index, FlowBaseScroll.ListAnchor.Middle);
    }

    int FindPlayerIndex() => Entries.FindIndex(static row => row.IsUser);

    protected void RefreshList()
    {
        leaderboardList.Setup(Entries);
        leaderboardList.SetDirty();
        ShowEmpty(Entries is [] or [{ IsUser: true } or { Player: null }]);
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
