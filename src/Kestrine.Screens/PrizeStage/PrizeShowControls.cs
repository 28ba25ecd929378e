using System.Collections;
using Kestrine.Game.Tutorials;
using Kestrine.Game.UI.Animation.Chains;

namespace Kestrine.Screens.PrizeStage;

/// <summary>
/// Lets the player set the pace of a show: a button takes them on, and a tap while there is no button speeds up all that follows. Nothing
/// is left out.
/// </summary>
public sealed class PrizeShowControls : UIElement, IPointerDown
{
    const float Hurry = 5;

    [Inject(Optional = true)] readonly FtueTriggersSystem? ftueTriggersSystem = null;

    [Authored] UIButtonText acceptButton = null!;
    [Authored] FlowMotion showAccept = null!;
    /// <summary>Tells the player that a tap speeds up the show.</summary>
    [Authored] SceneObject hurryHint = null!;
    /// <summary>Lessons that may come during the show.</summary>
    [Authored] FtueTriggerChainStep[] ftueSteps = [];

    bool accepted;

    /// <summary>Whether a lesson is about to begin, which the player shouldn't rush past.</summary>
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
        // If the button is shown, the player has to press it.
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

    /// <summary>Continues as if the player had pressed the button, if it is shown.</summary>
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
