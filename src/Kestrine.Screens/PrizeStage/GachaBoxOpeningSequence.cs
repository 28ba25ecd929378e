using System.Collections;
using Kestrine.Game.Sound;
using Vantor.Animation;

namespace Kestrine.Screens.PrizeStage;

/// <summary>Raised when a box appears on the stage, or disappears.</summary>
public readonly record struct GachaOpeningSequenceVisualChangedEvent(GachaBoxOpeningSequence Element, bool Visible);

/// <summary>Animates a box on the stage: it falls, rattles and bursts open.</summary>
public sealed class GachaBoxOpeningSequence : UIElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly ICoroutineRunner runner = null!;
    [Inject] readonly Signal<GachaOpeningSequenceVisualChangedEvent> visualChangeEvt = null!;
    [Inject(Optional = true)] readonly QuillAudio? quillAudio = null;
    [Inject] readonly ConfigHandle<AudioConfig> audioConfig = null!;

    [Authored] MotionChainStep AnimateDownAndUnlock = null!;
    [Authored] GachaBox3DVisual visual = null!;
    [Authored] ClipPlayer? animator = null;
    [Authored] Clip? closedSingleFrameClip = null, openSingleFrameClip = null;
    [Authored] FlowMotion? leave = null;
    /// <summary>
    /// Played when a card leaves the box: the first for cards of the first kind, the second for those of the second kind, and the third if
    /// there is only one kind.
    /// </summary>
    [Authored] FlowMotion? pulseCardA = null, pulseCardB = null, pulseCentreCard = null;
    /// <summary>Id of the audio trigger that switches to the sounds of this kind of box.</summary>
    [Authored] uint recordBoxSwitch = 0;

    Action? onBoxFlungOpen;
    bool needToDispatchHiding;

    public void Setup(BoxOpeningVisual? visualSetup, CardSelectionTO? cardSelectionTO) =>
        runner.StartCoroutine(SetupCoroutine(visualSetup, cardSelectionTO));

    IEnumerator SetupCoroutine(BoxOpeningVisual? visualSetup, CardSelectionTO? cardSelectionTO)
    {
        if (visualSetup != null) yield return visual.SetupCoroutine(vantorFactory, visualSetup, cardSelectionTO);
        if (!this) yield break;
        needToDispatchHiding = true;
        visualChangeEvt.Dispatch(new(this, true));
        SetAudioSwitch();
    }

    protected override void OnDisabled()
    {
        if (needToDispatchHiding) visualChangeEvt.Dispatch(new(this, false));
    }

    /// <param name="onBoxFlungOpen">Called at the moment when the lid flies open.</param>
    public void AddDropDownAnimation(GroupChainStep step, Action onBoxFlungOpen)
    {
        this.onBoxFlungOpen = onBoxFlungOpen;
        step.Steps.Add(AnimateDownAndUnlock);
    }

    public MotionChainStep GetMotionChainStep() => AnimateDownAndUnlock;

    public void SetOpen()
    {
        SetAudioSwitch();
        Show(openSingleFrameClip);
    }

    public void SetClosed() => Show(closedSingleFrameClip);

    void Show(Clip? pose)
    {
        if (animator && pose) animator.Play(pose);
    }

    public void SetAudioSwitch()
    {
        if (quillAudio && audioConfig.Data.GetAudioTriggerById(recordBoxSwitch) is { } trigger) quillAudio.PostEvent(trigger);
    }

    /// <summary>Moves the box off the stage after its contents have come out.</summary>
    public void Leave(float speed)
    {
        if (leave) leave.PlayFromStart(speed);
    }

    public bool IsPlaying() => animator && animator.IsPlaying;
    public void HandleBoxFlungOpen() => onBoxFlungOpen?.Invoke();

    public void PulseCardA() => Pulse(pulseCardA);
    public void PulseCardB() => Pulse(pulseCardB);
    public void PulseCenterCard() => Pulse(pulseCentreCard);

    static void Pulse(FlowMotion? pulse)
    {
        if (pulse) pulse.PlayFromStart();
    }
}
