using System.Collections;
using Kestrine.Game.Tutorials;

namespace Kestrine.Screens.Tutorials;

/// <summary>
/// A speech bubble that points at a part of a screen. Any tap on a button closes it. Where closing it leads on, all else is dimmed, and
/// what the bubble speaks of stands in the light.
/// </summary>
public sealed class TutorialPopupBubbleUi : BaseTutorialPopupUi
{
    /// <summary>In front of the dimmed screen, and behind the bubble, which has a canvas of its own.</summary>
    const int OrderInTheLight = 1;

    [Inject] readonly FtueTaggedUis ftueTaggedUis = null!;
    [Inject] readonly ActionsSystem actionsSystem = null!;

    [Authored] UiElementVerticalTracker? tracker = null;
    /// <summary>Covers everything else, for bubbles that a tap anywhere closes.</summary>
    [Authored] UIButton tapCatcher = null!;
    [Authored] TutorialBlackoutBackground darkOverlay = null!;

    public UiElementVerticalTracker? Tracker => tracker;

    Canvas? lifted;
    (int Order, bool Overrides) beforeLift;
    bool isOver;

    [Inject]
    void Listen([Inject] Signal<UIButton.ClickedEvent> anyButtonClicked)
    {
        anyButtonClicked.Add(click =>
        {
            // These two do more than close it.
            if (click.Button != closeBtn && click.Button != tapCatcher) End();
        }, this);
        // What stands in the light would shine through it.
        eventBus.AddListener<UIDialogEnterEvent>(_ => End(), Object);
    }

    /// <summary>One that still comes goes as soon as it is there.</summary>
    void End()
    {
        isOver = true;
        Close();
    }

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        if (isOver) Close();
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        AddExits(CloseBtnClicked, tapCatcher);
    }

    public override void Setup(ShowTutorialPopupAction action, Action<BaseTutorialPopupUi>? onComplete)
    {
        base.Setup(action, onComplete);
        // What it points at closes it, too. A popup without that would stay for ever.
        if (closeBtn) closeBtn.Interactable = !action.blockPopupBubbleClose;
        tapCatcher.Object.Active = action.tapAnywhereToClose || action.onDismissAction.Length > 0;
        darkOverlay.Object.Active = false;
        var id = string.IsNullOrEmpty(action.pointToTriggerable_id) ? action.pointToUiElement : action.pointToTriggerable_id;
        if (!string.IsNullOrEmpty(id)
            && ftueTaggedUis.FindLastActiveElementById(id) is { FtueTaggableGameObject: { ActiveInHierarchy: true } target })
            Track(action, target);
    }

    public void Track(ShowTutorialPopupAction action, SceneObject? gameObjectToTrack)
    {
        if (!tracker || !gameObjectToTrack || gameObjectToTrack.Rect is not { } rect) return;
        if (action.onDismissAction.Length > 0) Lift(gameObjectToTrack);
        tracker.ArrowDirection = action.arrowDirection;
        tracker.StartTracking(rect, new(action.panelOffsetX, action.panelOffsetY), action.panelWidthOverride);
    }

    void Lift(SceneObject target)
    {
        // The bubble before may have spoken of the same, and still be on its way out.
        foreach (var bubble in gameCanvas.Screens.OfType<TutorialPopupBubbleUi>())
            if (bubble.lifted && bubble.lifted.Object == target) bubble.PutBack();
        PutBack();
        lifted = target.AddMissingComponent<Canvas>();
        beforeLift = (lifted.Order, lifted.OverridesOrder);
        (lifted.Order, lifted.OverridesOrder) = (OrderInTheLight, true);
    }

    void PutBack()
    {
        if (lifted) (lifted.Order, lifted.OverridesOrder) = beforeLift;
        lifted = null;
    }

    protected override IEnumerator TransitionIn()
    {
        if (lifted) darkOverlay.Enter();
        return base.TransitionIn();
    }

    protected override IEnumerator TransitionOut()
    {
        if (darkOverlay.CanClose()) darkOverlay.Close();
        return base.TransitionOut();
    }

    /// <summary>The light goes with the bubble, however that ends.</summary>
    protected override void OnDestroyed() => PutBack();

    protected override void CloseBtnClicked()
    {
        if (!CanClose()) return;
        Close();
        if (ActionTemplate is { onDismissAction: { Length: > 0 } next }) actionsSystem.Run(ActionRequest.FromActions(next));
    }
}
