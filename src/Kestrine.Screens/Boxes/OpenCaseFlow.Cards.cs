using System.Collections;
using System.Numerics;
using Kestrine.Game.Sound;
using Kestrine.Screens.Rewards;
using Vantor.Animation;

namespace Kestrine.Screens.Boxes;

// Cards: they come out of the crate, the player takes those of one kind, and these find their case.
public sealed partial class OpenCaseFlow
{
    const float FlightTime = 0.36f, TimeBetweenCards = 0.09f;

    [Inject] readonly CasesSystem casesSystem = null!;
    [Inject] readonly UserCases userCases = null!;
    [Inject(Optional = true)] readonly GenericRewardProcess? rewardProcess = null;

    [Authored] SceneObject cardsPanel = null!;
    [Authored] TamberText cardsTitle = null!;
    [Authored] CardCaseSelectionVisualsElement cardOptionPrefab = null!;
    [Authored] CaseOpeningSequenceCaseElement journeyCase = null!;
    /// <summary>Up, from where the next one falls: a full case comes back to be opened.</summary>
    [Authored] FlowMotion caseLeaves = null!;

    readonly List<CardCaseSelectionVisualsElement> cardOptions = [];

    void HideCards()
    {
        foreach (var option in cardOptions) option.Object.Destroy();
        cardOptions.Clear();
        caseLeaves.RestoreToOriginalState();
        cardsPanel.Active = journeyCase.Object.Active = false;
    }

    IEnumerator PlayGachaBoxCardFlow(GachaBoxBoxProvider box)
    {
        cardsPanel.Active = true;
        int selected = 0, count = 0;
        CaseTemplate? wildCase = null;
        if (box is { HasUnclaimedCards: true, HasOptions: true })
            yield return ChooseCards(box.CardOptions, "opencaseflow-pick-cards", choice => selected = choice);
        else
        {
            ShowCards(box.CardOptions.GetRange(0, 1), "opencaseflow-your-cards", null);
            yield return Wait(0.9f);
            cardOptions[0].SetSelected(true);
        }
        var option = box.CardOptions[selected];
        count = option.count;
        if (box.HasUnclaimedCards && box.IsWildCard(selected))
        {
            // With none that takes more cards, the first one does.
            var cases = box.GetWildCardChoicesForOption(selected);
            List<CaseTemplate> open = [.. cases.Where(casesSystem.CanGetMoreCasesOfType).DefaultIfEmpty(cases[0]).Take(3)];
            HideCards();
            cardsPanel.Active = true;
            yield return ChooseCards([.. open.Select(choice => new CardAndCountTO(gameConfig!.Root) { card = choice.card, count = count })], "opencaseflow-pick-case", choice => selected = choice);
            wildCase = open[selected];
        }
        // The case of wishes gives a song from the wishlist: without enough of them, the box keeps its cards, and comes again.
        if (box.HasUnclaimedCards && option.card is { GiveLikedSong: true } wish && casesSystem.WillUnlockCaseAfterAddingCardCount(wish, count) && rewardProcess is { LacksLikes: true })
        {
            yield return rewardProcess.LetPlayerChooseSongs(casesSystem.GetCaseForCard(wish)?.gachaBoxToGenerate);
            if (rewardProcess.LacksLikes) yield break;
        }
        LeaveStage();

        var claim = box.StepsWithin<CardsClaimedTransactionStep>().FirstOrDefault();
        if (box is { HasUnclaimedCards: true, Step: { } step })
        {
            // By now the option may be another one's place in a list of cases.
            var claimOption = box.CardOptions.IndexOf(option);
            var claimed = morvicClient.ExecuteAndCaptureEvent<Transaction>(
                new ClaimCards_MorvicAudit(gameConfig!.Root) { transactionId = step.Uid, claimOption = claimOption, caseOption = wildCase }).Value;
            // Refused: the box keeps its cards, and comes again.
            if (claimed == null) yield break;
            transactions.Add(claimed);
            claim = claimed.FindStepOfType<CardsClaimedTransactionStep>(YesNoAny.Any);
            foreach (var won in claimed.FindUnseenStepsOfType<GachaBoxTransactionStep>()) AddBoxProvider(new(won));
        }
        if ((wildCase ?? casesSystem.GetCaseForCard(option.card)) is { } caseTemplate) yield return FillCase(caseTemplate, cardOptions[Math.Min(selected, cardOptions.Count - 1)].Cards, count, claim);
        rewardHelper.SendTransactionStepsSeenAudit([.. box.Step is { } shown ? [shown] : (TransactionStep[])[], .. claim is { } own ? [own] : (TransactionStep[])[]]);
        yield return WaitForAccept(HasAnotherBoxToOpen ? "open-record-box-open-next" : "open-record-box-continue");
        if (!HasAnotherBoxToOpen) yield break;
        speed = 1;
        yield return Run(caseLeaves);
    }

    void ShowCards(IReadOnlyList<CardAndCountTO> options, string title, Action<int>? onSelected)
    {
        cardsTitle.SetLoc(TamberLang.GetTranslator(title));
        cardOptionPrefab.Object.Active = true;
        for (var i = 0; i < options.Count; i++)
        {
            var index = i;
            var element = vantorFactory.InstantiateFromPrefab(cardOptionPrefab, cardOptionPrefab.Object.Parent)!;
            element.Setup(options[i].card, options[i].count, onSelected == null ? null : () => onSelected(index));
            cardOptions.Add(element);
            eventBus.Fire(new PostAudioEvent(options[i].card?.FlockSpawnAudio));
        }
        cardOptionPrefab.Object.Active = false;
    }

    IEnumerator ChooseCards(IReadOnlyList<CardAndCountTO> options, string title, Action<int> onSelected)
    {
        var selected = -1;
        ShowCards(options, title, choice => selected = choice);
        while (selected < 0) yield return null;
        cardsTitle.SetLoc(TamberLang.GetTranslator("opencaseflow-your-cards"));
        for (var i = 0; i < cardOptions.Count; i++) cardOptions[i].SetSelected(i == selected);
        onSelected(selected);
    }

    IEnumerator FillCase(CaseTemplate caseTemplate, IReadOnlyList<CardElement> cards, int count, CardsClaimedTransactionStep? claim)
    {
        // As it was before: the rules have put the cards into it already.
        var before = claim?.CardsBefore.Find(entry => entry.card == caseTemplate.card)?.count ?? 0;
        var required = claim?.RequiredCardsBefore.Find(entry => entry.card == caseTemplate.card)?.count ?? userCases.GetCardCountRequiredToOpenCase(caseTemplate);
        journeyCase.Object.Active = true;
        journeyCase.Setup(caseTemplate, before, required);
        yield return Run(journeyCase.AnimateIn);

        var landed = 0;
        for (var i = 0; i < cards.Count; i++)
        {
            var card = cards[i].Object;
            StartRoutine(Fly(card, () =>
            {
                // Few cards may stand for many.
                journeyCase.OnCardLandedInside(count * (landed + 1) / cards.Count - count * landed / cards.Count);
                landed++;
            }));
            yield return Wait(TimeBetweenCards);
        }
        while (landed < cards.Count) yield return null;
        if (journeyCase.WasFilled) yield return Run(journeyCase.OnCaseFilledAnimation);
    }

    IEnumerator Fly(SceneObject card, Action onLanded)
    {
        Vector3 from = card.Position, to = journeyCase.CardTarget.Object.Position, size = card.LocalScale;
        var angle = card.LocalAngles.Z;
        // First up and aside, as if thrown.
        var over = Vector3.Lerp(from, to, 0.3f) + new Vector3((from.X - to.X) * 0.4f, Math.Abs(from.Y - to.Y) * 0.55f, 0);
        for (var time = 0f; time < 1; time += Time.Delta * speed / FlightTime)
        {
            var way = Ease.InQuad.Evaluate(time);
            card.Position = Vector3.Lerp(Vector3.Lerp(from, over, way), Vector3.Lerp(over, to, way), way);
            card.LocalScale = size * (1 - 0.6f * way);
            card.LocalAngles = new(0, 0, angle * (1 - way));
            yield return null;
        }
        card.Active = false;
        onLanded();
    }
}
