using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Sound;
using Kestrine.Game.Tutorials;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Home;
using Kestrine.Screens.PrizeStage;
using Kestrine.Screens.Rewards;
using Quillon.UI.Animation.Chains;
using Vantor.UI;

namespace Kestrine.Screens.Boxes;

/// <summary>A song that was won has been shown.</summary>
public readonly record struct BeatmapPurchasedSequenceEnded(BeatmapTemplate Beatmap);

/// <summary>
/// Opens boxes on a dark stage, one after the other. What they hold is the player's before the show begins, or becomes so by a command during
/// it; only what was shown to its end, or taken, is marked seen. So the show can end at any moment, and the rest comes again.
/// </summary>
public sealed partial class OpenCaseFlow : UIDialog, IBackButtonHandler, IPointerDown
{
    /// <summary>After a tap beside all buttons, the rest of the show goes by so much faster.</summary>
    const float Hurry = 5;
    const string OpeningChannel = "GachaBoxOpening";

    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly TransactionStepRewarderHelper rewardHelper = null!;
    [Inject(Optional = true)] readonly AppMusicSelector? appMusicSelector = null;
    [Inject(Optional = true)] readonly PlaySongScreenController? playSongScreenController = null;
    [Inject(Optional = true)] readonly Signal<FtueTriggerEvent>? ftueTriggers = null;
    [Inject(Optional = true)] readonly Signal<FtueStateInvalidatedEvent>? invalidateFtueElements = null;

    /// <summary>Shows the stage, which stands in a scene of its own.</summary>
    [Authored] RawImage stagePicture = null!;
    [Authored] Template stageTemplate = null!;
    [Authored] GroupChainStep dropInChain = null!;
    [Authored] FlowMotion stageLeaves = null!;
    [Authored] UIButtonText acceptButton = null!;
    [Authored] FlowMotion showAccept = null!;
    [Authored] SceneObject beatmapsLeftObject = null!;
    /// <summary>Tells those who have several boxes that a tap hurries.</summary>
    [Authored] SceneObject hurryHint = null!;
    [Authored] TamberText beatmapsLeftLabel = null!;

    readonly List<GachaBoxBoxProvider> boxProviders = [];
    readonly HashSet<Transaction> transactions = [];
    PostOpenRecordBoxDestinationType postOpenRecordBoxDestination;
    Image3DRender stage = null!;
    QLLocker.LockToken? playSongScreenShowToken;
    GachaBoxOpeningSequence? gachaBoxElement;
    int boxIndex;
    float speed = 1;
    bool accepted;

    /// <summary>All whose content was shown, those among them that came during the show.</summary>
    public IReadOnlyCollection<Transaction> Transactions => transactions;
    /// <summary>The song that was revealed last.</summary>
    public BeatmapTemplate? CurrentBeatmap { get; private set; }
    public GachaBoxBoxProvider? CurrentBox => boxProviders.ElementAtOrDefault(boxIndex);
    bool HasAnotherBoxToOpen => boxIndex < boxProviders.Count - 1;

    [Inject]
    void PostInjectInitialise()
    {
        acceptButton.AddListener(() => accepted = true);
        // Made with the menus, like the dialog itself: a tap on a box is answered at once.
        stage = vantorFactory.InstantiateFromPrefab<Image3DRender>(stageTemplate.Original)!;
        stage.SetTargetRawImage(stagePicture);
        stage.Object.Active = false;
        foreach (var model in gameConfig!.GachaBoxVisualAssets) vantorFactory.LoadAsync<Template>(model.prefab, PrepareShaders);
    }

    static void PrepareShaders(Template? model)
    {
        if (!model) return;
        foreach (var renderer in model.Original.GetAllInChildren<Renderer>(true))
            if (renderer.SharedMaterial is { Shader: { } shader }) shader.Prepare();
    }

    public void Setup(IEnumerable<GachaBoxBoxProvider> boxes, PostOpenRecordBoxDestinationType destination)
    {
        boxProviders.Clear();
        transactions.Clear();
        foreach (var box in boxes) AddBoxProvider(box);
        (postOpenRecordBoxDestination, boxIndex, speed, CurrentBeatmap) = (destination, 0, 1, null);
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
        stagePicture.Object.Active = acceptButton.Object.Active = beatmapsLeftObject.Active = hurryHint.Active = false;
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
        playSongScreenShowToken = playSongScreenController?.HideSongElements();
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
            if (this) TryClose();
        }
    }

    IEnumerator OpenBox(GachaBoxBoxProvider box)
    {
        if (!box.IsValid)
        {
            rewardHelper.SendTransactionStepSeenAudit(box.Step);
            yield break;
        }
        HideAll();
        if (box.Songs is [var first, ..]) yield return PrepareSong(first);
        yield return SetupBoxVisuals(box.BoxOpeningVisual, box.CardSelection);
        yield return DropIn();

        if (box.CardOptions.Count > 0) yield return PlayGachaBoxCardFlow(box);
        else if (box.IsBeatmapOptions) yield return ChooseBeatmap(box);
        else yield return RevealSongs(box);
    }

    /// <summary>A new box for the stage. One without a look of its own is as most are.</summary>
    IEnumerator SetupBoxVisuals(BoxOpeningVisual? visual, CardSelectionTO? cardSelection)
    {
        ClearGachaBoxVisuals();
        visual ??= gameConfig!.GachaBoxSettings.StandardGachaBox?.boxOpeningVisualRef?.OpeningVisual;
        if (visual?.asset?.prefab is not { } model) yield break;
        stage.Object.Active = true;
        var isLoaded = false;
        vantorFactory.InstantiateFromVantorAsset<GachaBoxOpeningSequence>(
            model, box => (gachaBoxElement, isLoaded) = (box, true), stage.ContentTransform);
        while (!isLoaded) yield return null;
        if (!gachaBoxElement) yield break;
        gachaBoxElement.Setup(visual, cardSelection);
        // Without its picture, the stage is drawn behind all screens: what a first time costs is spent there.
        yield return null;
    }

    void ClearGachaBoxVisuals()
    {
        stageLeaves.RestoreToOriginalState();
        dropInChain.Steps.Clear();
        if (gachaBoxElement) gachaBoxElement.Object.Destroy();
        gachaBoxElement = null;
        stage.Object.Active = false;
    }

    /// <summary>Ends when the lid flies open; the rest of the motion goes on under what comes out.</summary>
    IEnumerator DropIn()
    {
        if (!gachaBoxElement) yield break;
        var isOpen = false;
        gachaBoxElement.AddDropDownAnimation(dropInChain, () => isOpen = true);
        dropInChain.Create();
        dropInChain.Prepare();
        stagePicture.Object.Active = true;
        var drop = StartRoutine(dropInChain.Play(null, speed));
        while (!isOpen && drop is { IsDone: false })
        {
            hurryHint.Active = speed == 1 && boxProviders.Count > 1;
            yield return null;
            if (speed > 1) dropInChain.Skip(new(BaseChainStep.SkipType.FastForward, speed));
        }
        hurryHint.Active = false;
    }

    /// <summary>Plays it to its end. A tap only makes it faster, so that nothing is left out.</summary>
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
        // Where there is a button, they press it.
        if (State == ScreenState.Active && !acceptButton.Object.Active
            && (Input.WentDown(Key.Escape) || Input.WentDown(Key.Enter) || Input.WentDown(Key.Space))) speed = Hurry;
    }

    public void OnPointerDown(PointerEvent e)
    {
        if (State == ScreenState.Active && !acceptButton.Object.Active) speed = Hurry;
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

    protected override IEnumerator TransitionOut()
    {
        playSongScreenShowToken?.Release();
        return base.TransitionOut();
    }

    protected override void OnTransitionOutComplete()
    {
        HideAll();
        ClearGachaBoxVisuals();
        // The stage's texture is as large as the screen, too much to keep until the next box.
        stage.CleanRender();
        base.OnTransitionOutComplete();
        eventBus.Fire(new FinishedOpeningRecordBox());
        if (CurrentBeatmap is { } beatmap) eventBus.Fire(new BeatmapPurchasedSequenceEnded(beatmap));
        invalidateFtueElements?.Dispatch(default);
        ftueTriggers?.Dispatch(new(FtueTriggerEventType.OnGachaBoxOpeningDialogClosed));
    }

    void LeaveStage()
    {
        if (gachaBoxElement) gachaBoxElement.Leave(speed);
        stageLeaves.PlayFromStart(speed);
    }

    protected override void OnDestroyed()
    {
        playSongScreenShowToken?.Release();
        if (stage) stage.Object.Destroy();
        base.OnDestroyed();
    }
}
