using Kestrine.Game.Play.Hud;
using Quillon.Base.Collections;
using static Kestrine.Game.Play.Hud.RhythmGameTutorialOverlay;

namespace Kestrine.Game.Play.Behaviours;

/// <summary>One tutorial's use of the overlay: it is held once, however often its text changes.</summary>
public sealed class TutorialMessage(RhythmGameTutorialOverlay overlay)
{
    QLLocker.LockToken? overlayToken;
    float overlayCountdown;

    public void Show(TextInstruction text, bool fast)
    {
        overlayToken ??= overlay.Show(fast);
        ChangeText(text);
    }

    public void ShowGeneric(string textLoc)
    {
        overlayToken ??= overlay.Show(true);
        overlay.ShowGenericTextInstruction(textLoc, hideAllOthers: true);
    }

    public void ChangeText(TextInstruction text) => overlay.ShowTextInstruction(text, hideAllOthers: true);
    public void HideText() => overlay.HideTextInstructions();

    /// <summary>Counts the time for which it has been seen. True once that is more than enough.</summary>
    public bool HasLasted(float duration, float deltaTime) => (overlayCountdown += deltaTime) > duration;

    public void RestartCountdown() => overlayCountdown = 0;

    public void Release()
    {
        if (overlayToken != null) overlay.Hide(overlayToken);
        overlayToken = null;
        overlayCountdown = 0;
    }
}
