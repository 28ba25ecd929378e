using Kestrine.Game.Tutorials;

namespace Kestrine.Screens.Tutorials;

/// <summary>A speech bubble that points at a part of a screen. Any tap on a button closes it.</summary>
public sealed class TutorialPopupBubbleUi : BaseTutorialPopupUi
{
    [Inject] readonly FtueTaggedUis ftueTaggedUis = null!;
    [Inject] readonly ActionsSystem actionsSystem = null!;

    [Authored] UiElementVerticalTracker tracker = null!;
    /// <summary>Covers everything else, for bubbles that a tap anywhere closes.</summary>
    [Authored] UIButton tapCatcher = null!;

    public UiElementVerticalTracker Tracker => tracker;

    [Inject]
    void Listen([Inject] Signal<UIButton.ClickedEvent> anyButtonClicked) => anyButtonClicked.Add(_ => Close(), this);

    protected override void OnStarted()
    {
        base.OnStarted();
        tapCatcher.AddListener(CloseBtnClicked);
    }

    public override void Setup(ShowTutorialPopupAction action, Action<BaseTutorialPopupUi>? onComplete)
    {
        base.Setup(action, onComplete);
        tapCatcher.Object.Active = action.tapAnywhereToClose || action.onDismissAction.Length > 0;
        var id = string.IsNullOrEmpty(action.pointToTriggerable_id) ? action.pointToUiElement : action.pointToTriggerable_id;
        if (!string.IsNullOrEmpty(id) && ftueTaggedUis.FindLastActiveElementById(id) is { } target) Track(action, target.FtueTaggableGameObject);
    }

    public void Track(ShowTutorialPopupAction action, SceneObject? gameObjectToTrack)
    {
        if (gameObjectToTrack && gameObjectToTrack.Rect is { } rect)
            tracker.StartTracking(rect, action.arrowDirection, new(action.panelOffsetX, action.panelOffsetY), action.panelWidthOverride);
    }

    protected override void CloseBtnClicked()
    {
        var wasOpen = CanClose();
        base.CloseBtnClicked();
        if (wasOpen && Action is { onDismissAction.Length: > 0 } action) actionsSystem.Run(ActionRequest.FromActions(action.onDismissAction));
    }
}
