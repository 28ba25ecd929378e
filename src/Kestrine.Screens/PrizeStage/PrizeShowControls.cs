using System.Collections;
using Kestrine.Game.Tutorials;
using Kestrine.Game.UI.Animation.Chains;

namespace Kestrine.Screens.PrizeStage;

/// <summary>
/// Controls how fast prizes are shown. When the show waits for the player, a button continues it. At any other time, a tap speeds up
/// everything that follows. Nothing is skipped.
/// </summary>
public sealed class PrizeShowControls : UIElement, IPointerDown
{
    const float Hurry = 5;

    [Inject(Optional = true)] readonly FtueTriggersSystem? ftueTriggersSystem = null;

    [Authored] UIButtonText acceptButton = null!;
    [Authored] FlowMotion showAccept = null!;
    /// <summary>Tells the player that they can tap to speed up the show.</summary>
    [Authored] SceneObject hurryHint = null!;
    /// <summary>Steps that may start a tutorial during the show.</summary>
    [Authored] FtueTriggerChainStep[] ftueSteps = [];

    bool accepted;

    /// <summary>Whether a tutorial is about to begin. The player mustn't speed past it.</summary>
    bool IsLessonDue => ftueTriggersSystem is { } lessons
        && Array.Exists(ftueSteps, step => lessons.HasTrigger(new(FtueTriggerEventType.OnTriggerableEntered, step.FtueTriggerableString)));

    public float Speed { get; private set; } = 1;
    /// <summary>Seconds by which the show advances in this frame.</summary>
    public float Delta => Time.Delta * Speed;

    [Inject]
    void Listen() => acceptButton.AddListener(() => accepted = true);

    public void Begin() => Speed = 1;

    public void ShowHint(bool show) => hurryHint.Active = show && Speed == 1;

    protected override void OnUpdate()
    {
        if (KeyNavigation.Hurries) GoFaster();
    }

    public void OnPointerDown(PointerEvent e) => GoFaster();

    void GoFaster()
    {
        // While the button is shown, only the button continues the show.
        if (acceptButton.Object.Active || Speed > 1 || IsLessonDue) return;
        Speed = Hurry;
        hurryHint.Active = false;
    }

    public void ShowAccept(string text)
    {
        acceptButton.SetLoc(text);
        acceptButton.Object.Active = true;
        accepted = false;
        showAccept.PlayFromStart(Speed);
    }

    public IEnumerator WaitForAccept(string text)
    {
        ShowAccept(text);
        try
        {
            while (!accepted) yield return null;
        }
        finally
        {
            if (acceptButton) acceptButton.Object.Active = false;
        }
    }

    /// <summary>Continues the show as if the player had pressed the button. Does nothing while the button is hidden.</summary>
    public void Accept() => accepted |= acceptButton.Object.Active && acceptButton.Interactable;

    public IEnumerator Run(FlowMotion motion)
    {
        motion.PlayFromStart(Speed);
        while (motion.IsPlaying)
        {
            yield return null;
            if (motion.Sequence is { } sequence) sequence.TimeScale = Speed;
        }
    }

    public IEnumerator Wait(float seconds)
    {
        for (var waited = 0f; waited < seconds; waited += Delta) yield return null;
    }
}
