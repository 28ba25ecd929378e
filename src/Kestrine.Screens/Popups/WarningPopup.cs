using System.Collections;

namespace Kestrine.Screens.Popups;

/// <summary>A short notice that goes by itself when its animation ends. Another one in the meantime takes its place.</summary>
public sealed class WarningPopup : UIDialog
{
    [Authored] TamberText text = null!;
    [Authored] FlowMotion anim = null!;

    bool isStarting, isOver;

    protected override void OnStarted() => anim.Settings.OnSequenceComplete.Add(() =>
    {
        // Restarting the animation also completes its previous run.
        if (isStarting) return;
        isOver = true;
        coroutineRunner.StartCoroutine(Leave());
    });

    /// <summary>
    /// Closes the notice, unless the next one has begun: on a slow machine the animation can end before the screen has come in.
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
