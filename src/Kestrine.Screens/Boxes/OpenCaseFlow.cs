using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Boxes;

/// <summary>A song that was won has been shown.</summary>
public readonly record struct BeatmapPurchasedSequenceEnded(BeatmapTemplate Beatmap);

/// <summary>
/// Opens boxes on a dark stage, one after the other. What they hold is the player's before the show begins, or becomes so by a command during
/// it; only what was shown to its end, or taken, is marked seen. So the show can end at any moment, and the rest comes again.
/// </summary>
public sealed partial class OpenCaseFlow : UIDialog, IBackButtonHandler
{
    /// <summary>After a tap, the rest of a box goes by so much faster.</summary>
    const float Hurry = 5;

    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly TransactionStepRewarderHelper rewardHelper = null!;
    [Inject(Optional = true)] readonly AppMusicSelector? appMusicSelector = null;

    [Authored] GachaBoxOpeningSequence crate = null!;
    [Authored] UIButtonText acceptButton = null!;
    [Authored] FlowMotion showAccept = null!;
    [Authored] SceneObject beatmapsLeftObject = null!;
    [Authored] TamberText beatmapsLeftLabel = null!;

    readonly List<GachaBoxBoxProvider> boxProviders = [];
    readonly HashSet<Transaction> transactions = [];
    PostOpenRecordBoxDestinationType postOpenRecordBoxDestination;
    int boxIndex;
    float speed = 1;
    bool accepted;

    /// <summary>All whose content was shown, those among them that came during the show.</summary>
    public IReadOnlyCollection<Transaction> Transactions => transactions;
    /// <summary>The song that was revealed last.</summary>
    public BeatmapTemplate? CurrentBeatmap { get; private set; }
    bool HasAnotherBoxToOpen => boxIndex < boxProviders.Count - 1;

    [Inject]
    void PostInjectInitialise() => acceptButton.AddListener(() => accepted = true);

    public void Setup(IEnumerable<GachaBoxBoxProvider> boxes, PostOpenRecordBoxDestinationType destination)
    {
        boxProviders.Clear();
        transactions.Clear();
        foreach (var box in boxes) AddBoxProvider(box);
        (postOpenRecordBoxDestination, boxIndex, CurrentBeatmap) = (destination, 0, null);
        HideAll();
    }

    /// <summary>It is opened after those that wait already.</summary>
    public void AddBoxProvider(GachaBoxBoxProvider box)
    {
        boxProviders.Add(box);
        if (box.Step is { } step) transactions.Add(step.ParentTransaction);
    }

    void HideAll()
    {
        crate.Object.Active = acceptButton.Object.Active = beatmapsLeftObject.Active = false;
        HideSong();
        HideCards();
        beatmapOptions.Object.Active = false;
    }

    protected override IEnumerator TransitionIn()
    {
        eventBus.Fire(new StartedOpeningRecordBox(postOpenRecordBoxDestination));
        return base.TransitionIn();
    }

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        StartRoutine(OpenBoxes());
    }

    IEnumerator OpenBoxes()
    {
        try
        {
            for (boxIndex = 0; boxIndex < boxProviders.Count; boxIndex++) yield return OpenBox(boxProviders[boxIndex]);
        }
        finally
        {
            // Whatever went wrong, the player isn't left on the stage.
            if (this && CanClose()) Close();
        }
    }

    IEnumerator OpenBox(GachaBoxBoxProvider box)
    {
        speed = 1;
        if (!box.IsValid)
        {
            rewardHelper.SendTransactionStepSeenAudit(box.Step);
            yield break;
        }
        HideAll();
        crate.Object.Active = true;
        crate.Setup(box.BoxOpeningVisual);
        if (box.Songs is [var first, ..]) yield return PrepareSong(first);
        yield return Run(crate.DropDown);
        yield return Run(crate.Unlock);

        if (box.CardOptions.Count > 0) yield return PlayGachaBoxCardFlow(box);
        else if (box.IsBeatmapOptions) yield return ChooseBeatmap(box);
        else yield return RevealSongs(box);
    }

    /// <summary>Plays it to its end. A tap makes everything up to the next box faster, so that nothing is left out.</summary>
    IEnumerator Run(FlowMotion motion)
    {
        motion.PlayFromStart(speed);
        while (motion.IsPlaying)
        {
            yield return null;
            if (motion.Sequence is { } sequence) sequence.TimeScale = speed;
        }
    }

    IEnumerator Wait(float seconds)
    {
        for (var waited = 0f; waited < seconds; waited += Time.Delta * speed) yield return null;
    }

    protected override void OnUpdate()
    {
        if (State != ScreenState.Active) return;
        var hurries = Input.WentDown(Key.Escape) || Input.WentDown(Key.Enter) || Input.WentDown(Key.Space);
        foreach (var touch in Input.TouchEvents) hurries |= touch.Phase == TouchPhase.Began;
        if (hurries) speed = Hurry;
    }

    IEnumerator WaitForAccept(string text)
    {
        acceptButton.SetLoc(text);
        acceptButton.Object.Active = true;
        accepted = false;
        showAccept.PlayFromStart(speed);
        while (!accepted) yield return null;
        acceptButton.Object.Active = false;
    }

    /// <summary>It never ends the show: it presses the button when there is one, and hurries otherwise.</summary>
    public bool OnBackButton()
    {
        if (acceptButton.Object.Active && acceptButton.Interactable) accepted = true;
        return true;
    }

    protected override void OnTransitionOutComplete()
    {
        HideAll();
        base.OnTransitionOutComplete();
        eventBus.Fire(new FinishedOpeningRecordBox());
        if (CurrentBeatmap is { } beatmap) eventBus.Fire(new BeatmapPurchasedSequenceEnded(beatmap));
    }
}
