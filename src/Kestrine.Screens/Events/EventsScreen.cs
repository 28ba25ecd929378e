using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Sound;
using Kestrine.Game.Tutorials;
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Screens.Ads;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Season;
using Kestrine.Screens.Totaliser;

namespace Kestrine.Screens.Events;

/// <summary>What the events' tab shows apart from its panels.</summary>
public sealed class EventsScreenState : TypedFlowMultiToggle<EventsScreenState.State>
{
    public enum State { EventsComingSoon, HasEventCurrencyExpiringSoon }
}

/// <summary>The events' tab, with a panel for each running event. When the last event ends, the home screen opens.</summary>
public sealed class EventsScreen : UIAnimationScreen, IBackButtonHandler
{
    const float RoomAbovePanel = 70;

    [Inject] readonly LiveOpsEventsFrontEnd liveOpsEventsFrontEnd = null!;
    [Inject] readonly MainMenuController mainMenuController = null!;
    [Inject] readonly MainMenuModel mainMenuModel = null!;
    [Inject] readonly InteractionLocker interactionLocker = null!;
    [Inject] readonly BonusCards bonusCards = null!;
    [Inject] readonly FtueTriggersSystem lessons = null!;
    [Inject] readonly KestrineTime time = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;

    [Authored] ScrollView scrollRect = null!;
    [Authored] UIRect elementsContainer = null!;
    [Authored] AudioFocusAreaController audioFocusAreaController = null!;
    /// <summary>Plays the animations of all panels.</summary>
    [Authored] FlowChain animateInChain = null!;
    [Authored] ParallelChainStep animateEventsInChain = null!;
    /// <summary>The exit animation, if it consists of more than one step.</summary>
    [Authored] FlowChain? animateOutChain = null;
    /// <summary>The season's bar. Points from songs that were played for an event fly to it.</summary>
    [Authored] SeasonLevelProgressBar seasonPassHomescreenTotalizer = null!;
    [Authored] MotionChainStep animateXpElementInStep = null!, animateXpElementOutStep = null!;

    /// <summary>A step of the chain that only plays when the player is back from a play.</summary>
    [Authored] ProxyChainStep? animateInFromSongProxy = null;
    [Authored] MotionChainStep? animateInFromSongStep = null;

    [Authored] EventsScreenState? states = null;
    /// <summary>Shows how long the tickets of a finished showdown can still be spent.</summary>
    [Authored] TimeElement? eventCurrencyTimer = null;

    readonly List<EventElement> spawnedElements = [];
    TotaliserEventComingSoonElement? comingSoonElement;
    Rect musicArea;
    bool refreshing;

    public override string AnalayticsTrackingName => "EventsScreen";
    /// <summary>Whether the player comes straight from a play. False after this tab or the home screen has opened.</summary>
    bool IsBackFromPlay => !mainMenuModel.AnimateInFromSongShown;

    protected override IEnumerator TransitionIn()
    {
        seasonPassHomescreenTotalizer.Register();
        yield return Unseen(UpdateElements());
        ScrollToEventToShow();
        yield return base.TransitionIn();
    }

    protected override void OnTransitionInComplete()
    {
        // If the base method starts a tutorial, no cards are offered on this visit.
        var hasLesson = ftueTriggerable != ""
            && lessons.HasAnyPopupsOrDialogEvents(FtueTriggerEventType.OnTriggerableEntered, ftueTriggerable);
        base.OnTransitionInComplete();
        var isBackFromPlay = IsBackFromPlay;
        mainMenuModel.AnimateInFromSongShown = true;
        StartRoutine(ShowWhatIsNew(isBackFromPlay, offersCards: isBackFromPlay && !hasLesson));
    }

    /// <summary>Lets the panels show what is new. After that, may offer cards in return for watching an ad.</summary>
    IEnumerator ShowWhatIsNew(bool isBackFromPlay, bool offersCards)
    {
        yield return AnimateElementsIn(isBackFromPlay);
        if (!offersCards || spawnedElements.Exists(static element => element.ShowsRewards)) yield break;
        // Waits for dialogs that a panel may have opened. Such a dialog may also lead to another tab.
        do yield return null;
        while (State == ScreenState.Active && (gameCanvas.ShowingDialogs || interactionLocker.Locked || morvicClient.WaitingForRpcResult));
        if (State == ScreenState.Active) coroutineRunner.StartCoroutine(OfferCards());
    }

    /// <summary>Offers cards in return for watching an ad. While the box with the cards opens, no panel plays its songs.</summary>
    IEnumerator OfferCards()
    {
        var hasWon = false;
        if (bonusCards.TryShowAtEvents(() =>
            {
                hasWon = true;
                if (this) audioFocusAreaController.SetEnabled(false);
            }) is { } offer)
            yield return offer;
        if (hasWon && this && State == ScreenState.Active) audioFocusAreaController.SetEnabled(true);
    }

    protected override IEnumerator TransitionOut() => animateOutChain ? animateOutChain.PlayCoroutine() : base.TransitionOut();

    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        scrollRect.NormalizedPosition = Vector2.UnitY;
    }

    public override void Close(Action? onComplete = null)
    {
        seasonPassHomescreenTotalizer.Unregister();
        audioFocusAreaController.SetEnabled(false);
        foreach (var element in spawnedElements) element.OnScreenTransitionOut();
        base.Close(onComplete);
    }

    void ScrollToEventToShow()
    {
        var wanted = liveOpsEventsFrontEnd.EventToShow ?? (IsBackFromPlay ? liveOpsEventsFrontEnd.LastStartedRhythmGameForEvent : null);
        var shown = spawnedElements.Find(element => element.BaseEvent.BaseTemplate == wanted?.BaseTemplate);
        liveOpsEventsFrontEnd.EventToShow = null;
        if (!shown) return;
        Layouts.RebuildNow(elementsContainer);
        var above = elementsContainer.Area.Max.Y - shown.Object.LocalPosition.Y - shown.Rect.Area.Max.Y;
        var hidden = elementsContainer.Height - scrollRect.Object.Rect!.Height;
        scrollRect.NormalizedPosition = new(0, hidden > 0 ? 1 - Math.Clamp((above - RoomAbovePanel) / hidden, 0, 1) : 1);
    }

    /// <summary>
    /// Replaces events that end while the tab is open. Does nothing while a dialog is open, since the dialog may still need the event.
    /// </summary>
    protected override void OnUpdate()
    {
        if (State == ScreenState.Active && !refreshing && !animateInChain.IsPlaying
            && !interactionLocker.Locked && !gameCanvas.ShowingDialogs
            && (comingSoonElement && comingSoonElement.IsDue
                || spawnedElements.Exists(static element => element.BaseEvent.CanEndEventNow())))
            StartRoutine(Refresh());
        // If the window's size has changed, the area in which panels play their songs is set up again. This waits while a dialog is open,
        // since the dialog may have its own music.
        if (State != ScreenState.Active || refreshing || gameCanvas.ShowingDialogs || musicArea == Rect.ScreenArea) return;
        musicArea = Rect.ScreenArea;
        audioFocusAreaController.Setup(spawnedElements);
    }

    IEnumerator Refresh()
    {
        audioFocusAreaController.SetEnabled(false);
        yield return UpdateElements();
        if (State == ScreenState.Active) yield return AnimateElementsIn(isBackFromPlay: false);
    }

    IEnumerator UpdateElements()
    {
        refreshing = true;
        try
        {
            yield return liveOpsEventsFrontEnd.UpdateEventStartsAndEnds();
            yield return CreateAndRemoveEventElements();
            yield return CreateOrRemoveComingSoonElement();
            UpdateEventCurrencyTimerDisplay();
            audioFocusAreaController.Setup(spawnedElements);
            mainMenuController.RefreshRoostering();
        }
        finally { refreshing = false; }
        if (spawnedElements.Count == 0 && !comingSoonElement) mainMenuController.Open(MainMenuModel.Tab.Main);
    }

    void UpdateEventCurrencyTimerDisplay()
    {
        var now = time.Timestamp;
        var deadlines = liveOpsEventsFrontEnd.ShownEvents.OfType<LiveOpsLeaderboardEvent>()
            .Where(showdown => showdown.EventEndTime < now && showdown.GachaClaimTicketsLeft > 0)
            .Select(static showdown => showdown.CanEndFromTime).Where(deadline => deadline > now).ToList();
        if (eventCurrencyTimer && deadlines.Count > 0) eventCurrencyTimer.InitialiseWithDebugOffset(deadlines.Min());
        if (!states) return;
        states[EventsScreenState.State.EventsComingSoon] = spawnedElements.Count == 0 && !comingSoonElement;
        states[EventsScreenState.State.HasEventCurrencyExpiringSoon] = deadlines.Count > 0;
    }

    public bool OnBackButton()
    {
        mainMenuController.GoBack();
        return false;
    }

    /// <summary>Plays the panels' animations, and then lets their songs play.</summary>
    IEnumerator AnimateElementsIn(bool isBackFromPlay)
    {
        if (animateInFromSongProxy) animateInFromSongProxy.ProxyStep = isBackFromPlay ? animateInFromSongStep : null;
        animateEventsInChain.Steps.Clear();
        foreach (var element in spawnedElements)
            element.SetupForAnimateIn(animateEventsInChain, animateXpElementInStep, animateXpElementOutStep);
        yield return animateInChain.PlayCoroutine();
        // A dialog may have music of its own.
        while (State == ScreenState.Active && (gameCanvas.ShowingDialogs || interactionLocker.Locked)) yield return null;
        if (State == ScreenState.Active) audioFocusAreaController.SetEnabled(true);
    }

    IEnumerator CreateAndRemoveEventElements()
    {
        IBaseLiveOpsEvent[] events = [.. liveOpsEventsFrontEnd.ShownEvents];
        spawnedElements.RemoveAll(static element => !element);
        foreach (var element in spawnedElements.Where(element => !events.Contains(element.BaseEvent)).ToList())
        {
            spawnedElements.Remove(element);
            element.Object.Destroy();
        }
        foreach (var running in events)
            if (!spawnedElements.Exists(known => known.BaseEvent == running))
                yield return vantorFactory.InstantiateFromVantorAssetAsyncCoroutine<EventElement>(
                    running.ListElementAsset, created => Add(created, running), elementsContainer.Object);
    }

    /// <summary>Shows the panel of a coming event, below those that are running.</summary>
    IEnumerator CreateOrRemoveComingSoonElement()
    {
        var coming = liveOpsEventsFrontEnd.FindComingTotaliser();
        if (comingSoonElement && comingSoonElement.Template == coming) yield break;
        if (comingSoonElement) comingSoonElement.Object.Destroy();
        comingSoonElement = null;
        if (coming != null && gameConfig!.LiveOpsTotaliserEventSettings.comingSoonElement is { } asset)
            yield return vantorFactory.InstantiateFromVantorAssetAsyncCoroutine<TotaliserEventComingSoonElement>(asset, created =>
            {
                comingSoonElement = created;
                if (created) created.Setup(coming);
            }, elementsContainer.Object);
    }

    void Add(EventElement? element, IBaseLiveOpsEvent running)
    {
        if (!element) return;
        element.SetupBase(this, running);
        spawnedElements.Add(element);
        // Orders all panels again, since a panel that was just removed keeps its place until the frame ends.
        foreach (var (place, panel) in spawnedElements.OrderByDescending(static panel => panel.BaseEvent.DisplaySortOrder).Index())
            panel.Object.SiblingIndex = place;
    }
}
