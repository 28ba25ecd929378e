using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Sound;
using Kestrine.Game.Tutorials;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Payments;
using Kestrine.Screens.PrizeStage;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Boxes;

/// <summary>
/// Opens boxes on a dark stage, one after another. If the dialog is interrupted, it shows the remaining boxes again later: only content
/// that was shown to the end, or claimed, is marked as seen.
/// </summary>
public sealed class OpenCaseFlow : UIDialog, IBackButtonHandler
{
    const string OpeningChannel = "GachaBoxOpening";

    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly TransactionStepRewarderHelper rewardHelper = null!;
    [Inject] readonly CasesSystem casesSystem = null!;
    [Inject(Optional = true)] readonly GenericRewardProcess? rewardProcess = null;
    [Inject(Optional = true)] readonly AppMusicSelector? appMusicSelector = null;
    [Inject(Optional = true)] readonly PlaySongScreenController? playSongScreenController = null;
    [Inject(Optional = true)] readonly MainMenuController? mainMenuController = null;
    [Inject(Optional = true)] readonly Signal<LikedBeatmapsUpdatedEvent>? likedBeatmapsUpdatedEvent = null;
    [Inject(Optional = true)] readonly Signal<FtueTriggerEvent>? ftueTriggers = null;
    [Inject(Optional = true)] readonly Signal<FtueStateInvalidatedEvent>? invalidateFtueElements = null;

    [Authored] PrizeShowControls pace = null!;
    [Authored] BoxStage stage = null!;
    [Authored] BoxCards cards = null!;
    [Authored] SongReveal song = null!;
    /// <summary>Lets the player choose among several songs. If null, boxes with such a choice stay closed.</summary>
    [Authored] OpenCaseFlowBeatmapOptions? beatmapOptions = null;
    [Authored] SceneObject beatmapsLeftObject = null!;
    [Authored] TamberText beatmapsLeftLabel = null!;
    [Authored] OpenCaseFlowState? states = null;
    /// <summary>Says for how many stars the player gets the box. Shown before the box appears, and hidden when its lid opens.</summary>
    [Authored] TamberText? starsLabel = null;
    [Authored] FlowMotion? starsCome = null, starsGo = null;

    readonly List<GachaBoxBoxProvider> boxProviders = [];
    readonly HashSet<Transaction> transactions = [];
    PostOpenRecordBoxDestinationType postOpenRecordBoxDestination;
    QLLocker.LockToken? playSongScreenShowToken;
    int boxIndex;

    /// <summary>The transactions whose content was shown, including those that were added while the dialog was open.</summary>
    public IReadOnlyCollection<Transaction> Transactions => transactions;
    /// <summary>The song that was revealed last.</summary>
    public BeatmapTemplate? CurrentBeatmap { get; private set; }
    public GachaBoxBoxProvider? CurrentBoxProvider => boxProviders.ElementAtOrDefault(boxIndex);
    public int BoxCount => boxProviders.Count;
    public bool HasAnotherBoxToOpen => BoxesLeft > 0;
    int BoxesLeft => BoxCount - boxIndex - 1;

    public void Setup(IEnumerable<GachaBoxBoxProvider> boxes, PostOpenRecordBoxDestinationType destination)
    {
        boxProviders.Clear();
        transactions.Clear();
        foreach (var box in boxes) AddBoxProvider(box);
        postOpenRecordBoxDestination = destination;
        boxIndex = 0;
        CurrentBeatmap = null;
        Clear();
    }

    /// <summary>Adds a box, which is opened after those that are already waiting.</summary>
    public void AddBoxProvider(GachaBoxBoxProvider box)
    {
        boxProviders.Add(box);
        if (box.Step is { } step) transactions.Add(step.ParentTransaction);
    }

    void Clear()
    {
        stage.ClearGachaBoxVisuals();
        cards.ClearCardVisuals();
        song.Hide();
        GameObjectUtils.SetActiveIfExists(beatmapOptions, false);
        beatmapsLeftObject.Active = false;
        if (starsGo) starsGo.RestoreToOriginalState();
        GameObjectUtils.SetActiveIfExists(starsCome, false);
    }

    protected override IEnumerator TransitionIn()
    {
        eventBus.Fire(new StartedOpeningRecordBox(postOpenRecordBoxDestination));
        stage.Open();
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
            pace.Begin();
            for (boxIndex = 0; boxIndex < boxProviders.Count; boxIndex++) yield return OpenBox(boxProviders[boxIndex]);
        }
        finally
        {
            // Closes the dialog even after an error, so that the player isn't stuck in it.
            if (this) TryClose();
        }
    }

    IEnumerator OpenBox(GachaBoxBoxProvider box)
    {
        if (!box.IsValid)
        {
            LogEmpty(box.Step);
            rewardHelper.SendTransactionStepSeenAudit(box.Step);
            yield break;
        }
        Clear();
        if (states) states.ShowBox(box);
        if (box.Songs is [var first, ..]) yield return song.PrepareSong(first);
        yield return stage.SetupBoxVisuals(box.BoxOpeningVisual, box.CardSelection);
        var sounds = gameConfig!.GachaBoxSettings;
        eventBus.Fire(new PostAudioSwitch(
            box.GrantsWishes ? sounds.OpeningSequenceAudioSwitchWishlist : sounds.OpeningSequenceAudioSwitchNormal));
        pace.ShowHint(BoxCount > 1);
        yield return ShowStars(box.Stars);
        yield return stage.DropIn();
        pace.ShowHint(false);
        if (box.Stars != null && starsGo) starsGo.PlayFromStart(pace.Speed);

        if (box.CardOptions.Count > 0) yield return PlayGachaBoxCardFlow(box);
        else if (box.IsBeatmapOptions) yield return ChooseSong(box);
        else yield return PlayBeatmapRewardFlow(box);
    }

    IEnumerator ShowStars(int? stars)
    {
        if (stars is not { } reached || !starsLabel || !starsCome) yield break;
        starsLabel.SetLoc(reached);
        starsCome.Object.Active = true;
        yield return pace.Run(starsCome);
    }

    static void LogEmpty(GachaBoxTransactionStep? step)
    {
        const int NoCards = 117;
        var label = step?.GachaBox?.box?.idLabel ?? "Unknown Box";
        if (step?.GachaBox is not { } box)
            Logger.WarnWithCode("GachaBoxes", NoCards, "Trying to show gacha box reward flow for box that doesn't exist - ", step?.Uid);
        else if (box.box?.DropCards == null) Logger.LogCh(OpeningChannel, "Nothing to show in box", label);
        else if (box.cardSelection == null)
            Logger.WarnWithCode(
                "GachaBoxes", NoCards, "Trying to show case card reward flow for box that doesn't contain any cards - ", label);
        else Logger.WarnCh(OpeningChannel, "Trying to reward cards from gacha box that has non - ", label);
    }

    IEnumerator PlayBeatmapRewardFlow(GachaBoxBoxProvider box)
    {
        stage.Leave();
        if (box.LeadsHome) OpenHomeBeneath();
        var beatmaps = box.Songs;
        for (var i = 0; i < beatmaps.Count; i++) yield return RevealSong(beatmaps[i], beatmaps.Count, beatmaps.Count - i - 1);
        // The player owned these songs already, and has now seen them.
        rewardHelper.SendTransactionStepsSeenAudit(box.StepsOfSongs);
    }

    IEnumerator RevealSong(BeatmapTemplate beatmap, int outOf, int moreInBox, bool isChosen = false)
    {
        Logger.LogCh(OpeningChannel, "Showing gacha box beatmap flow -", beatmap.idLabel);
        CurrentBeatmap = beatmap;
        var isWish = CurrentBoxProvider is { GrantsWishes: true };
        // The song leaves the wishlist, since the player owns it now.
        if (isWish) likedBeatmapsUpdatedEvent?.Dispatch(new(-1, -1));
        yield return song.Show(beatmap, outOf, isChosen, isWish);
        var left = moreInBox + BoxesLeft;
        beatmapsLeftObject.Active = left > 0;
        beatmapsLeftLabel.SetLoc(left);
        yield return pace.WaitForAccept(song.GetAcceptText(beatmap, left));
        if (left == 0) yield break;
        eventBus.Fire(new CloseRecordBoxForNextPull());
        beatmapsLeftObject.Active = false;
        yield return song.Leave();
    }

    /// <summary>Lets the player choose a song. They keep the box until the rules have given them that song.</summary>
    IEnumerator ChooseSong(GachaBoxBoxProvider box)
    {
        Logger.LogCh(OpeningChannel, "Showing gacha box beatmap option flow");
        appMusicSelector?.StopMusic();
        stage.Leave();
        if (!beatmapOptions) yield break;
        OpenHomeBeneath();

        while (box is { Step: { Seen: false } step, BeatmapOptions: { Count: > 0 } options })
        {
            List<uint> offered = [.. options.Select(static option => option.id)];
            yield return beatmapOptions.Choose(options);
            var chosen = beatmapOptions.ChosenOption!;
            ChooseBeatmapOption_MorvicAudit audit = new(gameConfig!.Root) { transactionId = step.Uid, beatmapId = chosen.id };
            var given = morvicClient.ExecuteAndCaptureEvent<Transaction>(audit).Value;
            if (given?.FindStepOfType<SongAddedTransactionStep>(YesNoAny.Any)?.Beatmap == chosen)
            {
                yield return RevealSong(chosen, offered.Count, 0, isChosen: true);
                yield break;
            }

            // The player didn't get the chosen song. If the options have changed, the player chooses again. If they are still the same, the
            // box is shown again later.
            if (step.Seen || box.BeatmapOptions.Select(static option => option.id).SequenceEqual(offered)) yield break;
        }
    }

    /// <summary>
    /// Opens home beneath this dialog. When the dialog closes, the player can play the chosen or featured song there, even if the box was
    /// opened elsewhere.
    /// </summary>
    void OpenHomeBeneath()
    {
        if (mainMenuController != null) playSongScreenController?.OpenBeneath(mainMenuController);
    }

    /// <summary>Shows the cards of a box. Cards that the player hasn't claimed stay in the box, which is shown again later.</summary>
    IEnumerator PlayGachaBoxCardFlow(GachaBoxBoxProvider box)
    {
        Logger.LogCh(OpeningChannel, "Showing gacha box card flow gachaBoxStep.Uid:", box.Step?.Uid.ToString() ?? "Unknown");
        foreach (var one in box.CardOptions) Logger.LogCh(OpeningChannel, "CardOption:", one.card?.idLabel, "-", one.count);
        var claim = box.StepsWithin<CardsClaimedTransactionStep>().FirstOrDefault();
        var isChoice = box is { HasUnclaimedCards: true, HasOptions: true };
        // Shows all kinds of cards if the player chooses one of them, or has already received them all.
        var kinds = isChoice || claim != null ? box.CardOptions : box.CardOptions[..1];
        yield return cards.BringOut(kinds, isChoice, box.Stars);
        stage.Leave();

        var taken = kinds[cards.SelectedOption];
        if (box.HasUnclaimedCards && box.IsWildCard(cards.SelectedOption))
        {
            if (states) states[OpenCaseFlowState.State.ShowingWildCardCaseChoice] = true;
            yield return cards.ChooseCase(box);
        }
        var caseTemplate = cards.SelectedWildcardCase ?? casesSystem.GetCaseForCard(taken.card);
        if (box.HasUnclaimedCards)
        {
            // The case will now give a song from the wishlist. Before that, the player can change the wishlist.
            if (caseTemplate?.card is { GiveLikedSong: true } wish && casesSystem.WillUnlockCaseAfterAddingCardCount(wish, taken.count)
                && rewardProcess is { CanWish: true })
            {
                if (states) states.ShowWishes(isReady: !rewardProcess.LacksLikes);
                yield return rewardProcess.EnsureEnoughSongsLikedForWishlistBox(caseTemplate.gachaBoxToGenerate);
                if (states) states.ShowWishes(null);
                if (rewardProcess.LacksLikes) yield break;
            }
            if (ClaimCards(box.Step!) is not { } claimed) yield break;
            claim = claimed.FindStepOfType<CardsClaimedTransactionStep>(YesNoAny.Any);
        }
        yield return cards.FillCase(caseTemplate, taken, claim);
        if (!isChoice)
            foreach (var next in kinds.Skip(1)) yield return cards.FillNextCase(next, claim);
        rewardHelper.SendTransactionStepsSeenAudit([.. new TransactionStep?[] { box.Step, claim }.OfType<TransactionStep>()]);
        yield return pace.WaitForAccept(song.GetAcceptText(null, BoxesLeft));
        if (HasAnotherBoxToOpen) yield return cards.Leave();
    }

    /// <summary>
    /// Claims the cards of a box, with the options that the player has chosen. If the cards fill a case, its box is opened next. Returns
    /// null if the rules refuse the claim.
    /// </summary>
    Transaction? ClaimCards(GachaBoxTransactionStep step)
    {
        ClaimCards_MorvicAudit audit = new(gameConfig!.Root)
        {
            transactionId = step.Uid, claimOption = cards.SelectedOption, caseOption = cards.SelectedWildcardCase,
        };
        var claimed = morvicClient.ExecuteAndCaptureEvent<Transaction>(audit).Value;
        if (claimed == null) return null;
        transactions.Add(claimed);
        foreach (var won in claimed.FindUnseenStepsOfType<GachaBoxTransactionStep>()) AddBoxProvider(new(won));
        return claimed;
    }

    /// <summary>
    /// At the last box, the back button presses the continue button. Before that, it does nothing, so that no further box is opened.
    /// </summary>
    public bool OnBackButton()
    {
        if (!HasAnotherBoxToOpen) pace.Accept();
        return true;
    }

    protected override IEnumerator TransitionOut()
    {
        playSongScreenShowToken?.Release();
        return base.TransitionOut();
    }

    protected override void OnTransitionOutComplete()
    {
        Clear();
        stage.Close();
        base.OnTransitionOutComplete();
        eventBus.Fire(new FinishedOpeningRecordBox());
        if (CurrentBeatmap is { } beatmap) eventBus.Fire(new BeatmapPurchasedSequenceEnded(beatmap));
        invalidateFtueElements?.Dispatch(default);
        ftueTriggers?.Dispatch(new(FtueTriggerEventType.OnGachaBoxOpeningDialogClosed));
    }

    protected override void OnDestroyed()
    {
        playSongScreenShowToken?.Release();
        base.OnDestroyed();
    }
}
