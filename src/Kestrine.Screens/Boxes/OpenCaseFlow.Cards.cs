/*
 * Plays the card part of opening a box as nested coroutines, led by PlayGachaBoxCardFlow. Hands of
 * cards fly out, the player picks one if there is a choice, the claim is executed, and the picked
 * hand flies into its case. The claim comes before the filling, so the case is drawn from the
 * counts that the claim recorded. One index serves both box.CardOptions and cardOptions, so their
 * order must agree. HideCards has to empty cardOptions between boxes, because BringOutCards only
 * appends.
 */
using System.Collections;
using System.Numerics;
using Kestrine.Game.Sound;
using Kestrine.Screens.Rewards;
using Vantor.Animation;
using Vantor.UI;

namespace Kestrine.Screens.Boxes;

// Cards: they come out of the box, the player takes those of one kind, and these find their case.
public sealed partial class OpenCaseFlow
{
    /// <summary>Where a card is, how large, and how far it leans.</summary>
    readonly record struct CardPose(Vector3 Place, float Size, float Angle);

    /// <summary>
    /// Fly and CountReceivedCards scale time by speed: at speed 2, a flight takes 0.18 instead of
    /// 0.36.
    /// </summary>
    const float FlightTime = 0.36f, TimeBetweenCards = 0.09f, TimeToCount = 0.5f, TimeToLeave = 0.3f, SmallCard = 0.2f;
    const int MaxCaseOptions = 6;

    [Inject] readonly CasesSystem casesSystem = null!;
    [Inject] readonly UserCases userCases = null!;
    [Inject(Optional = true)] readonly GenericRewardProcess? rewardProcess = null;

    [Authored] SceneObject cardsPanel = null!;
    [Authored] TamberText cardsTitle = null!;
    [Authored] CardCaseSelectionVisualsElement cardOptionPrefab = null!;
    /// <summary>The open box, as seen on the screen: what was in it comes from here.</summary>
    [Authored] UIRect cardBoxTarget = null!;
    [Authored] CaseOpeningSequenceCaseElement caseOptionButtonPrefab = null!;
    [Authored] CaseOpeningSequenceCaseElement journeyCase = null!;
    /// <summary>Up, from where the next one falls: a full case comes back to be opened.</summary>
    [Authored] FlowMotion caseLeaves = null!;

    readonly List<CardCaseSelectionVisualsElement> cardOptions = [];

    /// <summary>
    /// Worked out at each read, so a flight starts from where the box is at that moment.
    /// </summary>
    CardPose InBox => new(cardBoxTarget.Object.Position, SmallCard, 0);

    void HideCards()
    {
        foreach (var option in cardOptions) option.Object.Destroy();
        cardOptions.Clear();
        caseLeaves.RestoreToOriginalState();
        cardsPanel.Active = journeyCase.Object.Active = caseOptionButtonPrefab.Object.Active = false;
    }

    IEnumerator PlayGachaBoxCardFlow(GachaBoxBoxProvider box)
    {
        Logger.LogCh(OpeningChannel, "Showing gacha box card flow gachaBoxStep.Uid:", box.Step?.Uid.ToString() ?? "Unknown");
        foreach (var one in box.CardOptions) Logger.LogCh(OpeningChannel, "CardOption:", one.card?.idLabel, "-", one.count);
        cardsPanel.Active = true;
        var selected = 0;
        // Without a choice, or if the cards are claimed already, option 0 is taken and only its
        // hand is laid out, so index 0 fits both lists.
        if (box is { HasUnclaimedCards: true, HasOptions: true })
        {
            // -1 means that nothing is picked yet. The callback may set the index while cards
            // still fly; the wait below then ends at once.
            selected = -1;
            cardsTitle.SetLoc(TamberLang.GetTranslator("opencaseflow-pick-cards"));
            yield return BringOutCards(box.CardOptions, choice => selected = choice);
            while (selected < 0) yield return null;
            cardsTitle.SetLoc(TamberLang.GetTranslator("opencaseflow-your-cards"));
        }
        else
        {
            // Not awaited, so the number in the title rises while the cards come out.
            StartRoutine(CountReceivedCards(box.CardOptions[0].count));
            yield return BringOutCards(box.CardOptions.GetRange(0, 1), null);
            yield return Wait(TimeToCount);
        }
        for (var i = 0; i < cardOptions.Count; i++) cardOptions[i].SetSelected(i == selected);
        LeaveStage();

        var option = box.CardOptions[selected];
        var count = option.count;
        CaseTemplate? wildCase = null;
        // Asked before the claim, because the audit carries the chosen case along with the option.
        // For other cards wildCase stays null.
        if (box.HasUnclaimedCards && box.IsWildCard(selected)) yield return ChooseCase(box, selected, chosen => wildCase = chosen);
        // The case of wishes gives a song from the wishlist: without enough of them, the box keeps its cards, and comes again.
        if (box.HasUnclaimedCards && option.card is { GiveLikedSong: true } wish
            && casesSystem.WillUnlockCaseAfterAddingCardCount(wish, count) && rewardProcess is { LacksLikes: true })
        {
            yield return rewardProcess.LetPlayerChooseSongs(casesSystem.GetCaseForCard(wish)?.gachaBoxToGenerate);
            // Tested again after the choice: if likes are still lacking, the flow ends before
            // anything is claimed.
            if (rewardProcess.LacksLikes) yield break;
        }

        // Finds the claim of a box whose cards were claimed earlier. For a fresh claim, the step
        // from the new transaction takes its place below.
        var claim = box.StepsWithin<CardsClaimedTransactionStep>().FirstOrDefault();
        if (box is { HasUnclaimedCards: true, Step: { } step })
        {
            ClaimCards_MorvicAudit audit = new(gameConfig!.Root) { transactionId = step.Uid, claimOption = selected, caseOption = wildCase };
            var claimed = morvicClient.ExecuteAndCaptureEvent<Transaction>(audit).Value;
            // Refused: the box keeps its cards, and comes again.
            if (claimed == null) yield break;
            transactions.Add(claimed);
            claim = claimed.FindStepOfType<CardsClaimedTransactionStep>(YesNoAny.Any);
            // Boxes won by this claim are added before HasAnotherBoxToOpen is read for the
            // button's text and for the way out.
            foreach (var won in claimed.FindUnseenStepsOfType<GachaBoxTransactionStep>()) AddBoxProvider(new(won));
        }
        // The player's pick for a wild card goes before the card's own case. If there is neither,
        // nothing flies.
        if ((wildCase ?? casesSystem.GetCaseForCard(option.card)) is { } caseTemplate)
            yield return FillCase(caseTemplate, cardOptions[selected].Cards, count, claim);
        // Either step can be null, and OfType drops nulls. The early exits above skip this, so a
        // box that keeps its cards isn't reported as seen here.
        rewardHelper.SendTransactionStepsSeenAudit([.. new TransactionStep?[] { box.Step, claim }.OfType<TransactionStep>()]);
        yield return WaitForAccept(HasAnotherBoxToOpen ? "open-record-box-open-next" : "open-record-box-continue");
        if (!HasAnotherBoxToOpen) yield break;
        yield return Run(caseLeaves);
    }

    /// <summary>One after another they fly out of the box, each to its place in the hand of its kind.</summary>
    IEnumerator BringOutCards(IReadOnlyList<CardAndCountTO> options, Action<int>? onSelected)
    {
        // Copies are made while the prefab is active, since nothing here switches the copies on by
        // themselves.
        cardOptionPrefab.Object.Active = true;
        for (var i = 0; i < options.Count; i++)
        {
            // A for loop has one variable for all rounds, so a callback that captured i would
            // report options.Count instead of its own option.
            var index = i;
            var element = vantorFactory.InstantiateFromPrefab(cardOptionPrefab, cardOptionPrefab.Object.Parent)!;
            element.Setup(options[i].card, options[i].count, onSelected == null ? null : () => onSelected(index));
            cardOptions.Add(element);
        }
        cardOptionPrefab.Object.Active = false;
        // Their places are known only when all are laid out.
        Canvas.ForceUpdate();
        // Hidden only after the layout; each card is switched on again just before its place is
        // read and its flight begins.
        foreach (var card in cardOptions.SelectMany(static option => option.Cards)) card.Object.Active = false;

        var flying = 0;
        for (var i = 0; i < options.Count; i++)
            foreach (var card in cardOptions[i].Cards)
            {
                // Counted up before the flight starts and down on landing, so that zero at the end
                // means that all cards are in place.
                flying++;
                card.Object.Active = true;
                PulseBox(i, options.Count);
                eventBus.Fire(new PostAudioEvent(options[i].card?.FlockSpawnAudio));
                CardPose inHand = new(card.Object.Position, 1, card.Object.LocalAngles.Z);
                StartRoutine(Fly(card.Object, InBox, inHand, Ease.OutQuad, () => flying--));
                // The hands come out one after another, so the pause is shared: with 3 options it
                // is 0.03 instead of 0.09, and the whole takes about as long as one hand.
                yield return Wait(TimeBetweenCards / options.Count);
            }
        while (flying > 0) yield return null;
    }

    void PulseBox(int option, int options)
    {
        // The first of several options pulses as A, all later ones as B, and a single option as
        // the centre.
        if (!gachaBoxElement) return;
        if (option > 0) gachaBoxElement.PulseCardB();
        else if (options > 1) gachaBoxElement.PulseCardA();
        else gachaBoxElement.PulseCenterCard();
    }

    IEnumerator CountReceivedCards(int count)
    {
        var shown = -1;
        // Counts up evenly and ends on the exact count. For 10 cards the full time is 0.5 + 0.09 *
        // 10 = 1.4, so 5 is shown at 0.7. For 0 cards it shows 0 once and ends.
        for (var time = 0f; shown < count; time += Time.Delta * speed)
        {
            var received = Math.Min(count, (int)MathF.Round(count * time / (TimeToCount + TimeBetweenCards * count)));
            if (received != shown)
                cardsTitle.SetLoc(TamberLang.GetTranslator("opencaseflow-you-received-cards-fallback").Bind("numCards", shown = received));
            yield return null;
        }
    }

    /// <summary>A wild card goes into any case that the player likes, of those that the box has for them.</summary>
    IEnumerator ChooseCase(GachaBoxBoxProvider box, int option, Action<CaseTemplate> onChosen)
    {
        CaseTemplate? chosen = null;
        List<CaseOpeningSequenceCaseElement> elements = [];
        yield return Wait(TimeToLeave);
        cardsTitle.SetLoc(TamberLang.GetTranslator("opencaseflow-pick-case"));
        caseOptionButtonPrefab.Object.Active = true;
        foreach (var choice in GetCaseOptions(box, option))
        {
            var element = vantorFactory.InstantiateFromPrefab(caseOptionButtonPrefab, caseOptionButtonPrefab.Object.Parent)!;
            // Shows the count that the player saw last, with the gain in the pre-fill bar: 3 cards
            // of 10 and a gain of 4 fill it to 0.7.
            element.Setup(choice, box.CardOptions[option].count);
            element.ButtonCallback = picked => chosen = picked.CaseTemplate;
            elements.Add(element);
        }
        caseOptionButtonPrefab.Object.Active = false;
        while (chosen == null) yield return null;
        // The buttons are copies made for this choice only, so they go before the flow continues.
        foreach (var element in elements) element.Object.Destroy();
        cardsTitle.SetLoc(TamberLang.GetTranslator("opencaseflow-your-cards"));
        onChosen(chosen);
    }

    /// <summary>The same ones whenever this box is opened.</summary>
    List<CaseTemplate> GetCaseOptions(GachaBoxBoxProvider box, int option)
    {
        var all = box.GetWildCardChoicesForOption(option);
        List<CaseTemplate> open = [.. all.Where(casesSystem.CanGetMoreCasesOfType)];
        // Shuffled only if some must be left out, with the box's seed, so the same open cases give
        // the same six. Otherwise they keep their order.
        if (open.Count > MaxCaseOptions) open.ShuffleStable(new(box.Seed));
        // With none that takes more cards, the first one does.
        return open.Count == 0 ? [all[0]] : open[..Math.Min(open.Count, MaxCaseOptions)];
    }

    IEnumerator FillCase(CaseTemplate caseTemplate, IReadOnlyList<CardElement> cards, int count, CardsClaimedTransactionStep? claim)
    {
        // As it was before: the rules have put the cards into it already.
        var before = claim?.CardsBefore.Find(entry => entry.card == caseTemplate.card)?.count ?? 0;
        // The present requirement is only a fallback, if the claim is missing or doesn't list this
        // card. It may have changed when the claim filled the case.
        var required = claim?.RequiredCardsBefore.Find(entry => entry.card == caseTemplate.card)?.count
            ?? userCases.GetCardCountRequiredToOpenCase(caseTemplate);
        journeyCase.Object.Active = true;
        // The case starts from the old count, and the pre-fill bar shows it with all the new
        // cards. Setup also resets BoxFilledCount, which is read at the end.
        journeyCase.Setup(caseTemplate, before, required, count);
        yield return Run(journeyCase.AnimateIn!);

        var kind = caseTemplate.card;
        if (kind?.AudioSwitch is { } ownSounds) eventBus.Fire(new PostAudioSwitch(ownSounds));
        eventBus.Fire(new PostAudioEvent(kind?.FlockStartAudio));
        var landed = 0;
        foreach (var card in cards)
        {
            var at = card.Object;
            // Both poses are fixed at take-off; a card doesn't follow the case if that moves
            // during the flight.
            CardPose inHand = new(at.Position, at.LocalScale.X, at.LocalAngles.Z), inCase = new(journeyCase.CardTarget!.Object.Position, 0.4f, 0);
            StartRoutine(Fly(at, inHand, inCase, Ease.InQuad, () =>
            {
                at.Active = false;
                eventBus.Fire(new PostAudioEvent(kind?.FlockBankAudio));
                // Few cards may stand for many.
                journeyCase.OnCardLandedInside(count * (landed + 1) / cards.Count - count * landed / cards.Count);
                // Must rise after the share is worked out from it. Shares are differences of
                // running totals, so rounding loses nothing: 10 over 4 cards lands as 2, 3, 2, 3.
                landed++;
            }));
            yield return Wait(TimeBetweenCards);
        }
        while (landed < cards.Count) yield return null;
        eventBus.Fire(new PostAudioEvent(kind?.FlockFinishAudio));
        // Complete only when the last card has landed, hence the wait above.
        if (journeyCase.BoxFilledCount > 0) yield return Run(journeyCase.OnCaseFilledAnimation!);
    }

    IEnumerator Fly(SceneObject card, CardPose from, CardPose to, Ease ease, Action? onLanded = null)
    {
        // First up and aside, as if thrown.
        var way = to.Place - from.Place;
        // A point that bends the path and isn't reached itself. Abs makes it bend upwards in
        // either direction: for a way of (1, -2) it lies at (-0.1, 0.5) from the start.
        var over = from.Place + 0.3f * way + new Vector3(-0.4f * way.X, 0.55f * Math.Abs(way.Y), 0);
        for (var time = 0f; time < 1; time += Time.Delta * speed / FlightTime)
        {
            Show(ease.Evaluate(time));
            yield return null;
        }
        // The loop ends without drawing the last moment, so this puts the card exactly on its
        // target before onLanded runs. The callers' counters rely on one call for each flight.
        Show(1);
        onLanded?.Invoke();

        void Show(float part)
        {
            // Three nested lerps make a quadratic curve: halfway, the card is at a quarter of the
            // start, half of the bend and a quarter of the target.
            card.Position = Vector3.Lerp(Vector3.Lerp(from.Place, over, part), Vector3.Lerp(over, to.Place, part), part);
            card.LocalScale = new(float.Lerp(from.Size, to.Size, part));
            card.LocalAngles = new(0, 0, float.Lerp(from.Angle, to.Angle, part));
        }
    }
}
