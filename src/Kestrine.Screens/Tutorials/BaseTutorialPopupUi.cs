using System.Collections;

namespace Kestrine.Screens.Tutorials;

/// <summary>A popup with a short text of a tutorial. The player closes it.</summary>
public class BaseTutorialPopupUi : UIAnimationScreen
{
    /// <summary>
    /// The popup can't be closed for this many seconds. Otherwise, the tap that has opened it might close it immediately.
    /// </summary>
    const double ShortestView = 0.2;

    [Inject] readonly FtueBubbleTexts bubbleTexts = null!;

    [Authored] TamberText? text = null;
    [Authored] protected UIButton? closeBtn = null;

    protected ShowTutorialPopupAction? ActionTemplate { get; private set; }

    public override bool ShouldLockInteractionDuringTransition => false;

    protected override void OnStarted() => AddExits(CloseBtnClicked, closeBtn);

    public virtual void Setup(ShowTutorialPopupAction action, Action<BaseTutorialPopupUi>? onComplete)
    {
        ActionTemplate = action;
        OnScreenClose += _ => onComplete?.Invoke(this);
        ShowText(action);
    }

    /// <summary>Shows the text of the action. If there is no such text, shows its id, so that the mistake is noticed.</summary>
    void ShowText(ShowTutorialPopupAction action)
    {
        if (!text) return;
        if (action.text == null)
        {
            text.SetLocalisedText(action.text_id);
            return;
        }
        var translator = TamberLang.GetTranslator(action.text);
        bubbleTexts.TryBindGenericTextReplacements(translator);
        text.SetLoc(translator);
    }

    protected virtual void CloseBtnClicked() => Close();

    public override void Close(Action? onComplete = null)
    {
        if (!CanClose()) return;
        SetDestroyOnTransitionOut(true);
        base.Close(onComplete);
    }

    /// <summary>Destroys the popup when the player leaves the menus, since it explains something there.</summary>
    protected override void OnDeinitialise() => Object.Destroy();

    /// <summary>
    /// Whether this is the hint for players who hesitate. It appears by itself, so it doesn't lock the input: the player may be about to
    /// press a button.
    /// </summary>
    bool OpensByItself =>
        ActionTemplate != null && gameConfig?.FrontEndConfig.showPlaySongBubbleTrigger?.actions.Contains(ActionTemplate) == true;

    protected override IEnumerator TransitionIn()
    {
        using var locked = OpensByItself ? default : eventBus.LockInteraction("tutorialBubble");
        yield return base.TransitionIn();
        yield return new WaitSeconds(ShortestView);
    }
}
