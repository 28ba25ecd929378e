using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Events;

/// <summary>A panel for each running event. When the last one ends, the player is led home.</summary>
public sealed class EventsScreen : UIAnimationScreen
{
    [Inject] readonly LiveOpsEventsFrontEnd liveOpsEventsFrontEnd = null!;
    [Inject] readonly MainMenuController mainMenuController = null!;

    [Authored] ScrollView scrollRect = null!;
    [Authored] UIRect elementsContainer = null!;
    [Authored] AudioFocusAreaController audioFocusAreaController = null!;

    readonly List<EventElement> spawnedElements = [];
    bool refreshing;

    public override string AnalayticsTrackingName => "EventsScreen";

    protected override IEnumerator TransitionIn()
    {
        yield return Refresh();
        yield return base.TransitionIn();
    }

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        audioFocusAreaController.SetEnabled(true);
    }

    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        scrollRect.NormalizedPosition = Vector2.UnitY;
    }

    public override void Close(Action? onComplete = null)
    {
        audioFocusAreaController.SetEnabled(false);
        base.Close(onComplete);
    }

    /// <summary>An event that ends meanwhile goes, and what follows it comes.</summary>
    protected override void OnUpdate()
    {
        if (State == ScreenState.Active && !refreshing && spawnedElements.Exists(static element => element.BaseEvent.CanEndEventNow())) StartRoutine(Refresh());
    }

    IEnumerator Refresh()
    {
        refreshing = true;
        try
        {
            yield return liveOpsEventsFrontEnd.UpdateEventStartsAndEnds();
            yield return CreateAndRemoveEventElements();
            audioFocusAreaController.Setup(spawnedElements);
            mainMenuController.RefreshRoostering();
        }
        finally { refreshing = false; }
        if (spawnedElements.Count == 0) coroutineRunner.StartCoroutine(mainMenuController.StartFlow(MainMenuModel.Tab.Main));
    }

    IEnumerator CreateAndRemoveEventElements()
    {
        IBaseLiveOpsEvent[] events = [.. liveOpsEventsFrontEnd.ShownEvents];
        foreach (var element in spawnedElements.Where(element => !events.Contains(element.BaseEvent)).ToList())
        {
            spawnedElements.Remove(element);
            element.Object.Destroy();
        }
        foreach (var running in events)
        {
            if (spawnedElements.Find(known => known.BaseEvent == running) is { } element)
            {
                element.Refresh();
                continue;
            }
            yield return vantorFactory.InstantiateFromVantorAssetAsyncCoroutine<EventElement>(running.ListElementAsset, created => Add(created, running), elementsContainer.Object);
        }
    }

    void Add(EventElement? element, IBaseLiveOpsEvent running)
    {
        if (!element) return;
        element.SetupBase(running);
        element.Object.SiblingIndex = spawnedElements.Count(other => other.BaseEvent.DisplaySortOrder <= running.DisplaySortOrder);
        spawnedElements.Add(element);
    }
}
