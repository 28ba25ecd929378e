using System.Collections;

namespace Kestrine.Screens.Popups;

/// <summary>A short notice that disappears when its animation ends. The next notice replaces it.</summary>
public sealed class WarningPopup : UIDialog
{
    [Authored] TamberText text = null!;
    [Authored] FlowMotion anim = null!;

    bool isStarting, isOver;

    protected override void OnStarted() => anim.Settings.OnSequenceComplete.Add(() =>
    {
        // Restarting the animation completes its previous run. That must not close the new notice.
        if (isStarting) return;
        isOver = true;
        coroutineRunner.StartCoroutine(Leave());
    });

    /// <summary>
    /// Closes the screen after the notice's animation, unless the next notice is shown already. On a slow device, the animation can end
    /// before the screen has fully appeared, so this waits for the screen first.
    /// </summary>
    IEnumerator Leave()
    {
        while (this && (IsAwaited || State == ScreenState.TransitioningIn)) yield return null;
        if (this && isOver) TryClose();
    }

    public void Setup(TamberLangTranslator? message)
    {
        text.SetLoc(message);
        isOver = false;
        isStarting = true;
        anim.PlayFromStart();
        isStarting = false;
    }

    public override void Enter(Action? onTransitionComplete = null)
    {
        if (CanEnter()) base.Enter(onTransitionComplete);
        else onTransitionComplete?.Invoke();
    }
}

public static class Warnings
{
    public static void ShowWarning(this ScreenManager screenManager, TamberLangTranslator message) =>
        screenManager.RequestScreen<WarningPopup>(popup =>
        {
            if (!popup) return;
            popup.Setup(message);
            popup.Enter();
        });
}
