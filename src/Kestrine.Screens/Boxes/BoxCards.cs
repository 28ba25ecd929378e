using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.UI.Animation.Chains;
using Kestrine.Screens.PrizeStage;
using Vantor.Animation;

namespace Kestrine.Screens.Boxes;

/// <summary>
/// Shows the cards that come out of a box, lets the player choose if there are options, and puts the cards into their cases.
/// </summary>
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
    /// <summary>
    /// The prefab of the buttons with which the player chooses a case for wild cards. If null, the cards go into the first possible case.
    /// </summary>
    [Authored] CaseOpeningSequenceCaseElement? caseOptionButtonPrefab = null;
    [Authored] CaseOpeningSequenceCaseElement journeyCase = null!;
    [Authored] float delayBetweenCardsIntoCase = 0.09f;
    /// <summary>Moves the case up and out of view. A full case then falls from there to be opened.</summary>
    [Authored] FlowMotion caseLeaves = null!;
    /// <summary>Moves the case aside for the case of the next kind of cards.</summary>
    [Authored] FlowMotion? caseMakesRoom = null;
    /// <summary>
    /// Show and hide the counter for coins or gems. The counter is visible until the last cards that give coins or gems have reached it.
    /// </summary>
    [Authored] FlowMotion? animateStarMilestoneElementIn = null, animateStarMilestoneElementOut = null;
    /// <summary>Tutorials for when the cards are laid out, and for when they are in their case.</summary>
    [Authored] FtueTriggerChainStep cardsLesson = null!, caseLesson = null!;

    readonly List<CardCaseSelectionVisualsElement> cardOptions = [];
    /// <summary>The number of options with coins or gems that haven't reached the counter yet.</summary>
    int moneyLeft;
    int? stars;

    /// <summary>
    /// The option that the player has chosen. If the player gets all options, the one whose cards are now put into their case.
    /// </summary>
    public int SelectedOption { get; private set; }
    /// <summary>The case that the player has chosen for wild cards.</summary>
    public CaseTemplate? SelectedWildcardCase { get; private set; }

    public void ClearCardVisuals()
    {
        foreach (var option in cardOptions) option.Object.Destroy();
        cardOptions.Clear();
        caseLeaves.RestoreToOriginalState();
        if (animateStarMilestoneElementOut) animateStarMilestoneElementOut.RestoreToOriginalState();
        journeyCase.Object.Active = false;
        panel.Active = false;
        GameObjectUtils.SetActiveIfExists(caseOptionButtonPrefab, false);
    }

    /// <param name="isChoice">Whether the player gets only one of the options, rather than all of them.</param>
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
            // The title shows the number of cards only if all are of one kind. Otherwise, and for coins and gems, the numbers are below the
            // cards.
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
    /// Shows the title for won cards. If the player got the cards for stars, the title mentions the number of stars, since the label that
    /// showed it before is hidden now.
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
            // If all cards are of one kind, the title shows their number instead.
            element.ShowCardCount(options.Count > 1 || IsMoney(options[i]));
            cardOptions.Add(element);
        }
        cardOptionPrefab.Object.Active = false;
        // The cards' places are known only when all are laid out.
        Canvas.ForceUpdate();
        foreach (var card in cardOptions.SelectMany(static option => option.Cards)) card.Object.Active = false;
    }

    /// <summary>Selects an option. Later taps are ignored, even while cards are still flying.</summary>
    void Select(int option)
    {
        if (SelectedOption < 0) SelectedOption = option;
    }

    /// <summary>Lets the cards fly out of the box one after another, each to its place in its option's fan.</summary>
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

    /// <summary>Counts up the number in the title while the cards come out. Each visible card may stand for several.</summary>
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

    /// <summary>Lets the player choose a case for wild cards, among those that the box allows.</summary>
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

    /// <param name="caseTemplate">The case that gets the cards. If null, the cards fly to the usual place of a case.</param>
    /// <param name="claim">
    /// Contains the number of cards that were in the case before. Null to show the number that the player saw last.
    /// </param>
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

        // Each flying card may stand for several.
        int CountAt(int landed) => (int)MathF.Round((float)count * landed / cards.Count);
    }

    public IEnumerator Leave() => pace.Run(caseLeaves);
}
