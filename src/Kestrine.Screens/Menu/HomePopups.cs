using System.Collections;
using Kestrine.Game.Widgets.Currencies;

namespace Kestrine.Screens.Menu;

/// <summary>Which comes first when several things wait for the player.</summary>
public enum HomePopupOrder
{
    Purchases, ReactivationBundle, DeeplinkRewards, Rewards, AutoShuffle, VenueUnlocked, StarRoadBox, SeasonPremiumPass, BonusCards, News,
    Interstitial, OptionalUpgrade, SeasonChange, FreeSongChoice, DroppedPurchase, EventTracking, DeeplinkToasters, TotaliserBoosterAd,
    ShopAlert,
}

/// <summary>
/// Something that may wait for the player at home. Features bind theirs with <c>container.BindCollection&lt;IHomePopup&gt;()</c>.
/// </summary>
public interface IHomePopup
{
    HomePopupOrder Order { get; }
    /// <summary>
    /// Null when nothing waits. The routine ends when what it showed has gone, however it went; by then that must not wait any more, or it
    /// comes again.
    /// </summary>
    IEnumerator? TryShow();
}

/// <summary>Shows what waits at home, one thing at a time: after each it looks from the top, since one reward may bring the next.</summary>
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
    /// <summary>The player has just begun, is back from a play, or has chosen home themselves: something else hasn't led them there.</summary>
    public bool IsHomeWanted { get; set; }
    /// <summary>Not on the way into a play, for which every dialog closes: another one would keep it waiting, and go unseen.</summary>
    public bool IsPlayerHome => mainMenuModel.ActiveTab == MainMenuModel.Tab.Main && appStateMonitor.appState != AppStateType.RhythmGame;

    /// <summary>A lesson is more important on this visit.</summary>
    FtueFlag? LessonFirst => gameConfig.FtueConfig.songScreenPrioritizeFtueBubbleFlag;
    bool ShouldSkipNonPriorityPopups => ftueFlags.IsFlagSet(LessonFirst);

    /// <summary>The player is only led through home, to something else: no lesson begins on this visit.</summary>
    public bool TriggersNothing { get; set; }
    /// <summary>A new venue waits, unseen.</summary>
    public bool DisableVenueUnlockUI { get; set; }

    /// <summary>To be held while rewards are shown elsewhere: home would find the same ones, and show them too.</summary>
    public QLLocker RewardsOnShow { get; } = new();

    bool isPostponed;
    /// <summary>The player came home again while something was on show.</summary>
    IEnumerator? handed;

    /// <summary>Once nothing waits any more.</summary>
    public event Action? Finished;
    /// <summary>After that, once home's lesson is over too, unless that has led elsewhere.</summary>
    public event Action? Settled;

    /// <param name="first">Comes before all of them.</param>
    public void ShowIfNotAlready(IEnumerator? first = null)
    {
        if (!IsShowing) coroutineRunner.StartCoroutine(ShowAll(first));
        else handed = first ?? handed;
    }

    /// <summary>The player follows what they were just shown: what still waits comes with their next visit.</summary>
    public void PostponeRest() => isPostponed = true;

    IEnumerator ShowAll(IEnumerator? first)
    {
        Logger.LogCh(Channel, "PlaySongScreen - post transition popups started.");
        (IsShowing, isPostponed) = (true, false);
        HashSet<IHomePopup> broken = [];
        try
        {
            // Each on its own, so that one which breaks off holds up nothing.
            handed = first;
            yield return ShowHanded();
            // A popup may lead away; what still waits then does so until the player comes home again.
            while (!isPostponed && IsPlayerHome && FindNext(broken) is var (popup, showing))
            {
                // One that breaks off hasn't taken away what it was there for, and would come for ever.
                broken.Add(popup);
                if (coroutineRunner.StartCoroutine(Show(popup, showing, broken)) is { } running) yield return running;
                // What was won reaches its place before the next thing covers it.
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
    /// For a dialog that can be opened from any tab, when it has gone and nothing follows: at home, lessons go on. Where something else is
    /// on show they would lie beneath it, and count as read.
    /// </summary>
    public void TeachNext()
    {
        if (IsPlayerHome && !IsShowing && !TriggersNothing && !gameCanvas.ShowingDialogs)
            ftueTriggers.Dispatch(new(FtueTriggerEventType.OnMainMenuActive));
    }

    IEnumerator ShowHanded()
    {
        // More may come while a dialog is open.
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

    /// <summary>With nothing else in the way, home may have something to teach.</summary>
    IEnumerator TriggerFtueAndPopups()
    {
        Logger.LogCh("Ftue", "Dispatching OnMainMenuActive event");
        FtueTriggerEvent trigger = new(FtueTriggerEventType.OnMainMenuActive, null, createResult: true);
        ftueTriggers.Dispatch(trigger);
        if (trigger.ResultOutput?.ActionCoroutine is { } lesson) yield return lesson;
        if (IsPlayerHome && trigger.ResultOutput?.ShouldCancelNormalFlow != true) Settled?.Invoke();
    }

    /// <summary>
    /// The player may have opened something meanwhile, or what they were shown has led them there. Input is locked while that loads.
    /// </summary>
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

    /// <summary>These can as well come on another visit.</summary>
    static bool IsNonPriority(HomePopupOrder order) => order is HomePopupOrder.ReactivationBundle or HomePopupOrder.BonusCards
        or HomePopupOrder.News or HomePopupOrder.Interstitial or HomePopupOrder.OptionalUpgrade or HomePopupOrder.FreeSongChoice;

    static IEnumerator Show(IHomePopup popup, IEnumerator showing, HashSet<IHomePopup> broken)
    {
        yield return showing;
        broken.Remove(popup);
    }
}
