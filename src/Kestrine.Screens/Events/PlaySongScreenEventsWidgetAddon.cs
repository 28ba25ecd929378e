using System.Collections;
using Kestrine.Screens.Home;

namespace Kestrine.Screens.Events;

/// <summary>Shows the widget of the most important event on the home screen.</summary>
public sealed class PlaySongScreenEventsWidgetAddon : AbstractPlaySongScreenAddon
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly UserLiveOpsEvents liveOpsEvents = null!;
    [Inject] readonly Signal<EventStartedEvent> eventStartedListener = null!;
    [Inject] readonly Signal<EventEndedEvent> eventEndedListener = null!;

    [Authored] UIRect? widgetParent = null;
    [Authored] List<SceneObject> showWhenNoWidget = [];

    BasePlaySongScreenEventWidget? activeWidget;
    /// <summary>The event whose widget is shown, or still loading.</summary>
    IBaseLiveOpsEvent? activeEvt;

    [Inject]
    void Listen()
    {
        eventStartedListener.Add(_ => BeginRefresh(), this);
        eventEndedListener.Add(_ => BeginRefresh(), this);
    }

    void BeginRefresh()
    {
        if (Object.ActiveInHierarchy) StartRoutine(RefreshSoon());
    }

    /// <summary>
    /// Refreshes in the next frame: the command that has begun or ended the event isn't over yet, and a widget may run another command.
    /// </summary>
    IEnumerator RefreshSoon()
    {
        yield return null;
        Refresh();
    }

    public override void TransitionIn() => Refresh();

    public override void OnTransitionInComplete()
    {
        if (activeWidget) activeWidget.OnTransitionInComplete();
    }

    public override void TransitionOut()
    {
        if (activeWidget) activeWidget.TransitionOut();
    }

    public override IEnumerator ShowRewards(PlaySongScreen playSongScreen)
    {
        if (activeWidget) yield return activeWidget.ShowRewards(playSongScreen);
    }

    public void Refresh()
    {
        var evt = FindEventWidget();
        if (evt == activeEvt)
        {
            if (activeWidget) activeWidget.TransitionIn();
            return;
        }
        activeEvt = evt;
        if (activeWidget) activeWidget.Object.Destroy();
        activeWidget = null;
        // While the next widget loads, the objects that replace a missing widget aren't shown. They would only be visible for a moment.
        if (evt == null) ShowStandIns(true);
        else
            vantorFactory.InstantiateFromVantorAssetAsync<BasePlaySongScreenEventWidget>(
                evt.PlaySongScreenWidgetAsset, widget => Show(widget, evt), widgetParent ? widgetParent.Object : Object);
    }

    /// <summary>Returns the event that comes first on the events' tab, among those with a widget.</summary>
    IBaseLiveOpsEvent? FindEventWidget() =>
        liveOpsEvents.ActiveEvents.Where(
            static running => running.PlaySongScreenWidgetAsset != null).MaxBy(static running => running.DisplaySortOrder);

    void Show(BasePlaySongScreenEventWidget? widget, IBaseLiveOpsEvent evt)
    {
        if (evt != activeEvt)
        {
            if (widget) widget.Object.Destroy();
            return;
        }
        ShowStandIns(!widget);
        if (!widget) return;
        activeWidget = widget;
        widget.Setup(evt);
        widget.TransitionIn();
    }

    void ShowStandIns(bool show)
    {
        foreach (var stand in showWhenNoWidget) GameObjectUtils.SetActiveIfExists(stand, show);
    }
}
