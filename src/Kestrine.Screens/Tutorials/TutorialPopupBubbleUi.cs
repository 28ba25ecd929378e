using System.Collections;
using Kestrine.Game.Tutorials;

namespace Kestrine.Screens.Tutorials;

/// <summary>
/// A speech bubble that points at a part of a screen. Pressing any button closes it. If another action follows when it closes, everything
/// except the bubble's target is darkened.
/// </summary>
public sealed class TutorialPopupBubbleUi : BaseTutorialPopupUi
{
    /// <summary>
    /// The canvas order of the highlighted target. It is in front of the darkened screen, and behind the bubble, which has its own canvas.
    /// </summary>
    const int HighlightedOrder = 1;

    [Inject] readonly FtueTaggedUis ftueTaggedUis = null!;
    [Inject] readonly ActionsSystem actionsSystem = null!;

    [Authored] UiElementVerticalTracker? tracker = null;
    /// <summary>A button that covers the whole screen behind the bubble. Used if a tap anywhere closes the bubble.</summary>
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
            // These two buttons close the bubble themselves, and also start the next action.
            if (click.Button != closeBtn && click.Button != tapCatcher) End();
        }, this);
        // The highlighted target would be drawn in front of the dialog.
        eventBus.AddListener<UIDialogEnterEvent>(_ => End(), Object);
    }

    /// <summary>Closes the bubble. If it is still appearing, it closes immediately after that.</summary>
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
        // The close button can be blocked only for bubbles, since these also close when the player presses their target. Other popups would
        // stay open for ever.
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
        // The previous bubble may have highlighted the same target, and may still be closing.
        foreach (var bubble in gameCanvas.Screens.OfType<TutorialPopupBubbleUi>())
            if (bubble.lifted && bubble.lifted.Object == target) bubble.PutBack();
        PutBack();
        lifted = target.AddMissingComponent<Canvas>();
        beforeLift = (lifted.Order, lifted.OverridesOrder);
        lifted.Order = HighlightedOrder;
        lifted.OverridesOrder = true;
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

    /// <summary>Ends the highlight of the bubble's target, no matter how the bubble has closed.</summary>
    protected override void OnDestroyed() => PutBack();

    protected override void CloseBtnClicked()
    {
        if (!CanClose()) return;
        Close();
        if (ActionTemplate is { onDismissAction: { Length: > 0 } next }) actionsSystem.Run(ActionRequest.FromActions(next));
    }
}
