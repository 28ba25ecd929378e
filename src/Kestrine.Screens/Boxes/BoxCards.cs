using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.UI.Animation.Chains;
using Kestrine.Screens.PrizeStage;
using Vantor.Animation;

namespace Kestrine.Screens.Boxes;

/// <summary>Cards come out of the box, the player takes those of one kind, and these find their case.</summary>
public sealed class BoxCards : UIElement
{
    const float TimeBetweenCards = 0.09f, TimeBeforeCount = 0.2f, TimeToCount = 0.5f, TimeToLeave = 0.3f;
    const int MaxCaseOptions = 6;

    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly EventBus eventBus = null!;
    [Inject] readonly CasesSystem casesSystem = null!;

    [Authored] PrizeShowControls pace = null!;
    [Authored] BoxStage stage = null!;
    [Authored] SceneObject panel = null!;
    [Authored] TamberText? title = null;
    [Authored] CardCaseSelectionVisualsElement cardOptionPrefab = null!;
    /// <summary>Without it, wild cards go into the first case that there is for them.</summary>
    [Authored] CaseOpeningSequenceCaseElement? caseOptionButtonPrefab = null;
    [Authored] CaseOpeningSequenceCaseElement journeyCase = null!;
    [Authored] float delayBetweenCardsIntoCase = 0.09f;
    /// <summary>The case leaves upwards. A full case then falls from there to be opened.</summary>
    [Authored] FlowMotion caseLeaves = null!;
    /// <summary>The case makes room for the case of the next kind of cards.</summary>
    [Authored] FlowMotion? caseMakesRoom = null;
    /// <summary>Show and hide the counter for coins or gems, which is visible as long as there are cards for it.</summary>
    [Authored] FlowMotion? animateStarMilestoneElementIn = null, animateStarMilestoneElementOut = null;
    /// <summary>Tutorials for when the cards are laid out, and for when they are in their case.</summary>
    [Authored] FtueTriggerChainStep cardsLesson = null!, caseLesson = null!;

    readonly List<CardCaseSelectionVisualsElement> cardOptions = [];
    /// <summary>How many kinds of coins or gems haven't been counted yet.</summary>
    int moneyLeft;
    int? stars;

    /// <summary>The option that the player has chosen. If they get all of them, the one whose cards are put into their case now.</summary>
    public int SelectedOption { get; private set; }
    /// <summary>Where the player puts wild cards.</summary>
    public CaseTemplate? SelectedWildcardCase { get; private set; }

    public void ClearCardVisuals()
    {
        foreach (var option in cardOptions) option.Object.Destroy();
        cardOptions.Clear();
        caseLeaves.RestoreToOriginalState();
        if (animateStarMilestoneElementOut) animateStarMilestoneElementOut.RestoreToOriginalState();
        panel.Active = journeyCase.Object.Active = false;
        GameObjectUtils.SetActiveIfExists(caseOptionButtonPrefab, false);
    }

    /// <param name="isChoice">Whether the player takes only one of the options. Otherwise all are theirs.</param>
    /// <param name="stars">The number of stars for which the player gets the cards, if any.</param>
    public IEnumerator BringOut(IReadOnlyList<CardAndCountTO> options, bool isChoice, int? stars)
    {
        panel.Active = true;
        this.stars = stars;
        SelectedOption = isChoice ? -1 : 0;
        SelectedWildcardCase = null;
        LayOutCards(options, isChoice);

        var hasMoney = options.Any(IsMoney);
        moneyLeft = isChoice ? 1 : options.Count(IsMoney);
        if (hasMoney) Play(animateStarMilestoneElementIn);

        if (isChoice)
        {
            UIUtils.TrySetLoc(title, TamberLang.GetTranslator("opencaseflow-pick-cards"));
            yield return ThrowCards(options);
            yield return cardsLesson.Play(null, 1);
            while (SelectedOption < 0) yield return null;
            ShowAsWon();
        }
        else
        {
            // The title counts only cards of a single kind. Coins, gems and several kinds have their numbers below them.
            if (hasMoney || options.Count > 1) ShowAsWon();
            else StartRoutine(CountReceivedCards(options[0].count));
            yield return ThrowCards(options);
            yield return pace.Wait(TimeToCount);
            yield return cardsLesson.Play(null, 1);
        }

        for (var i = 0; i < cardOptions.Count; i++)
            if (isChoice || i == SelectedOption) cardOptions[i].SetSelected(i == SelectedOption);
        if (isChoice && hasMoney && !IsMoney(options[SelectedOption])) Play(animateStarMilestoneElementOut);
    }

    /// <summary>
    /// Shows the title for won cards. If they are for stars, it says for how many, since the star shown before the box has gone.
    /// </summary>
    void ShowAsWon() => UIUtils.TrySetLoc(title, stars is { } reached
        ? TamberLang.GetTranslator("opencaseflow-for-stars").Bind("stars", reached) : TamberLang.GetTranslator("opencaseflow-your-cards"));

    static bool IsMoney(CardAndCountTO cards) => cards.card?.currency != null;

    void Play(FlowMotion? motion)
    {
        if (motion) motion.PlayFromStart(pace.Speed);
    }

    void LayOutCards(IReadOnlyList<CardAndCountTO> options, bool isChoice)
    {
        cardOptionPrefab.Object.Active = true;
        for (var i = 0; i < options.Count; i++)
        {
            var index = i;
            var element = vantorFactory.InstantiateFromPrefab(cardOptionPrefab, cardOptionPrefab.Object.Parent)!;
            element.Setup(options[i].card, options[i].count, isChoice ? () => Select(index) : null);
            // The title counts cards of a single kind.
            element.ShowCardCount(options.Count > 1 || IsMoney(options[i]));
            cardOptions.Add(element);
        }
        cardOptionPrefab.Object.Active = false;
        // The cards' places are known only when all are laid out.
        Canvas.ForceUpdate();
        foreach (var card in cardOptions.SelectMany(static option => option.Cards)) card.Object.Active = false;
    }

    /// <summary>The first choice holds, even while cards still fly.</summary>
    void Select(int option)
    {
        if (SelectedOption < 0) SelectedOption = option;
    }

    /// <summary>One after another they fly out of the box, each to its place in the hand of its kind.</summary>
    IEnumerator ThrowCards(IReadOnlyList<CardAndCountTO> options)
    {
        var flying = 0;
        for (var i = 0; i < options.Count; i++)
            foreach (var card in cardOptions[i].Cards)
            {
                flying++;
                card.Object.Active = true;
                stage.PulseBox(i, options.Count);
                eventBus.Fire(new PostAudioEvent(options[i].card?.FlockSpawnAudio));
                StartRoutine(ThrowIntoHand(card.Object));
                yield return pace.Wait(TimeBetweenCards / options.Count);
            }
        while (flying > 0) yield return null;

        IEnumerator ThrowIntoHand(SceneObject card)
        {
            yield return stage.InBox.Throw(card, ThrownPose.Of(card), Ease.OutQuad, pace);
            flying--;
        }
    }

    /// <summary>Counts up the number in the title while the cards come out. Each of them may stand for several.</summary>
    IEnumerator CountReceivedCards(int count)
    {
        var duration = TimeToCount + TimeBetweenCards * cardOptions[0].Cards.Count;
        var shown = -1;
        for (var time = -TimeBeforeCount; shown < count; time += pace.Delta)
        {
            var received = Math.Clamp((int)MathF.Round(count * time / duration), 0, count);
            if (received != shown)
            {
                shown = received;
                UIUtils.TrySetLoc(
                    title, TamberLang.GetTranslator("opencaseflow-you-received-cards-fallback").Bind("numCards", received));
            }
            yield return null;
        }
    }

    /// <summary>A wild card goes into any case that the player likes, of those that the box has for them.</summary>
    public IEnumerator ChooseCase(GachaBoxBoxProvider box)
    {
        if (!caseOptionButtonPrefab)
        {
            SelectedWildcardCase = GetCaseOptions(box)[0];
            yield break;
        }

        List<CaseOpeningSequenceCaseElement> elements = [];
        yield return pace.Wait(TimeToLeave);
        UIUtils.TrySetLoc(title, TamberLang.GetTranslator("opencaseflow-pick-case"));
        caseOptionButtonPrefab.Object.Active = true;
        foreach (var choice in GetCaseOptions(box))
        {
            var element = vantorFactory.InstantiateFromPrefab(caseOptionButtonPrefab, caseOptionButtonPrefab.Object.Parent)!;
            element.Setup(choice, box.CardOptions[SelectedOption].count);
            element.ButtonCallback = picked => SelectedWildcardCase = picked.CaseTemplate;
            elements.Add(element);
        }
        caseOptionButtonPrefab.Object.Active = false;

        while (SelectedWildcardCase == null) yield return null;
        foreach (var element in elements) element.Object.Destroy();
        ShowAsWon();
    }

    /// <summary>Returns the cases that wild cards can go into: the same ones whenever this box is opened.</summary>
    List<CaseTemplate> GetCaseOptions(GachaBoxBoxProvider box)
    {
        var all = box.GetWildCardChoicesForOption(SelectedOption);
        List<CaseTemplate> open = [.. all.Where(casesSystem.CanGetMoreCasesOfType)];
        if (open.Count > MaxCaseOptions) open.ShuffleStable(new(box.Seed));
        // If no case takes more cards, the first one is used.
        return open.Count == 0 ? [all[0]] : open[..Math.Min(open.Count, MaxCaseOptions)];
    }

    /// <param name="caseTemplate">The case that gets the cards. Null for cards without a case: they fly to where it would be.</param>
    /// <param name="claim">The step with the number of cards before: the rules have already put the new ones into the case.</param>
    public IEnumerator FillCase(CaseTemplate? caseTemplate, CardAndCountTO taken, CardsClaimedTransactionStep? claim)
    {
        if (caseTemplate != null) yield return BringCase(caseTemplate, taken.count, claim);
        yield return ThrowAllIntoCase(taken.card, taken.count);
        if (IsMoney(taken))
        {
            moneyLeft--;
            if (moneyLeft == 0) Play(animateStarMilestoneElementOut);
        }
        if (caseTemplate == null) yield break;
        if (journeyCase.BoxFilledCount > 0 && journeyCase.OnCaseFilledAnimation) yield return pace.Run(journeyCase.OnCaseFilledAnimation);
        yield return caseLesson.Play(null, 1);
    }

    /// <summary>Puts the next kind of cards into its case, if the player gets all kinds.</summary>
    public IEnumerator FillNextCase(CardAndCountTO next, CardsClaimedTransactionStep? claim)
    {
        if (caseMakesRoom && journeyCase.Object.Active) yield return pace.Run(caseMakesRoom);
        journeyCase.Object.Active = false;
        if (caseMakesRoom) caseMakesRoom.RestoreToOriginalState();
        cardOptions[++SelectedOption].SetSelected(true);
        yield return FillCase(casesSystem.GetCaseForCard(next.card), next, claim);
    }

    IEnumerator BringCase(CaseTemplate caseTemplate, int count, CardsClaimedTransactionStep? claim)
    {
        journeyCase.Object.Active = true;
        if (claim == null) journeyCase.Setup(caseTemplate, count);
        else
            journeyCase.Setup(caseTemplate, claim.CardsBefore.Find(entry => entry.card == caseTemplate.card)?.count ?? 0,
                claim.RequiredCardsBefore.Find(entry => entry.card == caseTemplate.card)?.count ?? 0, count);
        if (journeyCase.AnimateIn) yield return pace.Run(journeyCase.AnimateIn);
    }

    IEnumerator ThrowAllIntoCase(CardTemplate? kind, int count)
    {
        if (kind?.AudioSwitch is { } ownSounds) eventBus.Fire(new PostAudioSwitch(ownSounds));
        eventBus.Fire(new PostAudioEvent(kind?.FlockStartAudio));
        var cards = cardOptions[SelectedOption].Cards;
        StartRoutine(eventBus.PostProgress(
            kind?.FlockSeqPercentAudioRTPC, ThrownPose.FlightTime + delayBetweenCardsIntoCase * (cards.Count - 1), () => pace.Delta));
        ThrownPose inCase = new(journeyCase.CardTarget.Object.Position, 0.4f, 0);
        var landed = 0;
        foreach (var card in cards)
        {
            StartRoutine(ThrowIntoCase(card.Object));
            yield return pace.Wait(delayBetweenCardsIntoCase);
        }
        while (landed < cards.Count) yield return null;
        eventBus.Fire(new PostAudioEvent(kind?.FlockFinishAudio));

        IEnumerator ThrowIntoCase(SceneObject card)
        {
            yield return ThrownPose.Of(card).Throw(card, inCase, Ease.InQuad, pace);
            card.Active = false;
            eventBus.Fire(new PostAudioEvent(kind?.FlockBankAudio));
            landed++;
            if (journeyCase.Object.Active) journeyCase.OnCardLandedInside(CountAt(landed) - CountAt(landed - 1));
        }

        // The few cards that fly may stand for many.
        int CountAt(int landed) => (int)MathF.Round((float)count * landed / cards.Count);
    }

    public IEnumerator Leave() => pace.Run(caseLeaves);
}
