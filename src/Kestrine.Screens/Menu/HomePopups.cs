using System.Collections;
using Kestrine.Game.Widgets.Currencies;

namespace Kestrine.Screens.Menu;

/// <summary>The order in which popups are shown when several wait for the player.</summary>
public enum HomePopupOrder
{
    Purchases, ReactivationBundle, DeeplinkRewards, Rewards, AutoShuffle, VenueUnlocked, StarRoadBox, SeasonPremiumPass, BonusCards, News,
    Interstitial, OptionalUpgrade, SeasonChange, FreeSongChoice, DroppedPurchase, EventTracking, DeeplinkToasters, TotaliserBoosterAd,
    ShopAlert,
}

/// <summary>
/// A popup that may wait for the player on the home screen. Features bind theirs with <c>container.BindCollection&lt;IHomePopup&gt;()</c>.
/// </summary>
public interface IHomePopup
{
    HomePopupOrder Order { get; }
    /// <summary>
    /// Returns a routine that shows the popup until it has closed. Null if there is nothing to show. If this method doesn't return null
    /// afterwards, the popup is shown again.
    /// </summary>
    IEnumerator? TryShow();
}

/// <summary>
/// Shows the popups that wait at home, one at a time. After each popup, it starts again with the first in order, since one reward may bring
/// another.
/// </summary>
public sealed class HomePopups
{
    const string Channel = "UI";

    [Inject] readonly DiContainer container = null!;
    [Inject] readonly MainMenuModel mainMenuModel = null!;
    [Inject] readonly AppStateMonitor appStateMonitor = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly FlyingCurrencies flyingCurrencies = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;
    [Inject] readonly InteractionLocker interactionLocker = null!;
    [Inject] readonly Signal<FtueTriggerEvent> ftueTriggers = null!;
    [Inject] readonly UserFtueFlags ftueFlags = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    IReadOnlyList<IHomePopup> Popups => field ??= [.. (container.Resolve<IHomePopup[]>() ?? []).OrderBy(static popup => popup.Order)];

    public bool IsShowing { get; private set; }
    /// <summary>
    /// Whether the player has just started the game, is back from a play, or has chosen home themselves, rather than being led there by
    /// something else.
    /// </summary>
    public bool IsHomeWanted { get; set; }
    /// <summary>Whether the home tab is open. False while a play is about to start, since a dialog would delay the play.</summary>
    public bool IsPlayerHome => mainMenuModel.ActiveTab == MainMenuModel.Tab.Main && appStateMonitor.appState != AppStateType.RhythmGame;

    /// <summary>The flag that is set while a tutorial takes priority over popups that can wait.</summary>
    FtueFlag? LessonFirst => gameConfig.FtueConfig.songScreenPrioritizeFtueBubbleFlag;
    bool ShouldSkipNonPriorityPopups => ftueFlags.IsFlagSet(LessonFirst);

    /// <summary>Whether home starts no tutorial on this visit, since the player is led on to another screen.</summary>
    public bool TriggersNothing { get; set; }
    /// <summary>Whether popups for newly unlocked venues are held back.</summary>
    public bool DisableVenueUnlockUI { get; set; }

    /// <summary>
    /// Locked while rewards are shown elsewhere. Otherwise the home screen would find the same rewards, and show them, too.
    /// </summary>
    public QLLocker RewardsOnShow { get; } = new();

    bool isPostponed;
    /// <summary>The routine that runs before the next popup, if any. Set when the player comes home again while a popup is shown.</summary>
    IEnumerator? handed;

    /// <summary>Raised when no popup is left to show on this visit.</summary>
    public event Action? Finished;
    /// <summary>
    /// Raised after <see cref="Finished"/>, when the home screen's tutorial is over, too. Not raised if the player has left the home tab by
    /// then.
    /// </summary>
    public event Action? Settled;

    /// <param name="first">Runs before all popups.</param>
    public void ShowIfNotAlready(IEnumerator? first = null)
    {
        if (!IsShowing) coroutineRunner.StartCoroutine(ShowAll(first));
        else handed = first ?? handed;
    }

    /// <summary>Shows no further popups until the player comes home again.</summary>
    public void PostponeRest() => isPostponed = true;

    IEnumerator ShowAll(IEnumerator? first)
    {
        Logger.LogCh(Channel, "PlaySongScreen - post transition popups started.");
        IsShowing = true;
        isPostponed = false;
        HashSet<IHomePopup> broken = [];

        try
        {
            // Each routine runs on its own, so that a routine that fails doesn't stop the others.
            handed = first;
            yield return ShowHanded();

            // A popup may lead to another screen. The remaining ones then wait until the player comes home again.
            while (!isPostponed && IsPlayerHome && FindNext(broken) is var (popup, showing))
            {
                // A popup that fails stays in this set. Otherwise it would be shown again and again.
                broken.Add(popup);
                if (coroutineRunner.StartCoroutine(Show(popup, showing, broken)) is { } running) yield return running;
                // Flying currencies reach their counter before the next popup covers it.
                do yield return null;
                while (flyingCurrencies.AnimatingCurrencies);
                yield return ShowHanded();
            }
        }
        finally { IsShowing = false; }

        if (ShouldSkipNonPriorityPopups) ftueFlags.SetLocalClientFlag(LessonFirst, false);
        Logger.LogCh(Channel, "PlaySongScreen - post transition popups done.");
        Finished?.Invoke();
        if (IsPlayerHome && !TriggersNothing) yield return TriggerFtueAndPopups();
    }

    /// <summary>
    /// Continues home's tutorials after a dialog that can be opened from any tab has closed. Does nothing while anything else is shown: a
    /// tutorial would be covered, and still count as read.
    /// </summary>
    public void TeachNext()
    {
        if (IsPlayerHome && !IsShowing && !TriggersNothing && !gameCanvas.ShowingDialogs)
            ftueTriggers.Dispatch(new(FtueTriggerEventType.OnMainMenuActive));
    }

    IEnumerator ShowHanded()
    {
        // Another routine may be passed while a dialog is open.
        do
        {
            while (handed is { } next)
            {
                handed = null;
                if (coroutineRunner.StartCoroutine(next) is { } running) yield return running;
            }
            yield return WaitForDialogs();
        }
        while (handed is not null);
    }

    /// <summary>Starts home's next tutorial, if there is one, now that no popup is in the way.</summary>
    IEnumerator TriggerFtueAndPopups()
    {
        Logger.LogCh("Ftue", "Dispatching OnMainMenuActive event");
        FtueTriggerEvent trigger = new(FtueTriggerEventType.OnMainMenuActive, null, createResult: true);
        ftueTriggers.Dispatch(trigger);
        if (trigger.ResultOutput?.ActionCoroutine is { } lesson) yield return lesson;
        if (IsPlayerHome && trigger.ResultOutput?.ShouldCancelNormalFlow != true) Settled?.Invoke();
    }

    /// <summary>Waits until no dialog is open or loading. While one loads, input is locked.</summary>
    public IEnumerator WaitForDialogs()
    {
        while (IsPlayerHome && (gameCanvas.ShowingDialogs || interactionLocker.Locked || !RewardsOnShow.Unlocked)) yield return null;
    }

    (IHomePopup, IEnumerator)? FindNext(HashSet<IHomePopup> broken)
    {
        var skipsNonPriority = ShouldSkipNonPriorityPopups;
        foreach (var popup in Popups)
            if (!broken.Contains(popup) && !(skipsNonPriority && IsNonPriority(popup.Order)) && popup.TryShow() is { } showing)
                return (popup, showing);
        return null;
    }

    /// <summary>Whether the popup can be postponed to another visit.</summary>
    static bool IsNonPriority(HomePopupOrder order) => order is HomePopupOrder.ReactivationBundle or HomePopupOrder.BonusCards
        or HomePopupOrder.News or HomePopupOrder.Interstitial or HomePopupOrder.OptionalUpgrade or HomePopupOrder.FreeSongChoice;

    static IEnumerator Show(IHomePopup popup, IEnumerator showing, HashSet<IHomePopup> broken)
    {
        yield return showing;
        broken.Remove(popup);
    }
}
