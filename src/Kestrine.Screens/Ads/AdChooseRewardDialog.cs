using System.Collections;
using Kestrine.Game.Ads;
using Kestrine.Game.Commands;
using Kestrine.Screens.Boxes;
using Vantor.Animation;
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;

namespace Kestrine.Screens.Ads;

public sealed class AdChooseRewardDialogState : TypedFlowMultiToggle<AdChooseRewardDialogState.State>
{
    public enum State { HasOptions = 0, ShowingOptionA = 1, ShowingOptionB = 2, ShowingAdOptions = 3, HasRandomAmountOfCards = 4 }
}

/// <summary>
/// Offers cards from a box in return for watching an ad. If there are two options, the player chooses one first. The dialog's caller shows
/// the ad.
/// </summary>
public sealed class AdChooseRewardDialog : UIDialog, IBackButtonHandler
{
    /// <param name="OnWatchAdSelected">
    /// Called with the box and the index of the chosen option. The index is -1 if no option was chosen.
    /// </param>
    public readonly record struct AdChooseRewardDialogSetup(
        GachaBoxTO? gachaBoxTO, Action? OnSkipSelected, Action<GachaBoxTO?, int>? OnWatchAdSelected);

    const int NothingToOffer = 117;
    const float SecondsToCentre = 0.3f;

    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly KestrineAppAnalytics analytics = null!;
    [Inject] readonly VideoAdShowHelper videoAdShowHelper = null!;
    [Inject] readonly CasesSystem casesSystem = null!;

    [Authored] AdChooseRewardDialogState states = null!;
    [Authored] UIButton[] skipButtons = [];
    [Authored] UIButton watchAdButton = null!;
    [Authored] TamberText? titleLabel = null;
    [Authored] TamberText? cardRangeText = null;
    /// <summary>The cards of each option, side by side.</summary>
    [Authored] CardCaseSelectionVisualsElement[] options = [];
    [Authored] CaseOpeningSequenceCaseElement[] cases = [];
    /// <summary>Shown instead of a case, for cards that don't go into any case.</summary>
    [Authored] UIRect[] journeyCases = [];
    /// <summary>Where the chosen cards and their case move to. If null, they move midway between the options.</summary>
    [Authored] UIRect? caseCenterTarget = null;
    [Authored] FlowMotion onSelectionMadeFlow = null!;

    /// <summary>The parts that were moved to the centre, with their original positions.</summary>
    readonly List<(UIRect Part, Vector2 Place)> centred = [];
    AdChooseRewardDialogSetup setup;
    int selectedOption;

    [Inject]
    void Listen()
    {
        AddExits(HandleSkipSelected, skipButtons);
        watchAdButton.AddListener(HandleWatchAdSelected);
    }

    public void Setup(AdChooseRewardDialogSetup setup)
    {
        this.setup = setup;
        selectedOption = -1;
        var selection = setup.gachaBoxTO?.cardSelection;
        if (selection == null)
            Logger.WarnWithCode("GachaBoxes", NothingToOffer, setup.gachaBoxTO == null
                ? "Trying to show ad choose reward flow for box that doesn't exist"
                : "Trying to show case card reward flow for box that doesn't contain any cards - " + setup.gachaBoxTO.box?.idLabel);

        var cards = selection?.cardOptions ?? [];
        var picker = selection?.cardPicker;
        var isRandom = cards.Count > 1 && picker != null && picker.cardsMin != picker.cardsMax;

        Set(AdChooseRewardDialogState.State.HasOptions, cards.Count > 0);
        Set(AdChooseRewardDialogState.State.ShowingOptionA, cards.Count > 0);
        Set(AdChooseRewardDialogState.State.ShowingOptionB, cards.Count > 1);
        Set(AdChooseRewardDialogState.State.ShowingAdOptions, false);
        Set(AdChooseRewardDialogState.State.HasRandomAmountOfCards, isRandom);
        if (isRandom && cardRangeText)
            cardRangeText.SetLoc(TamberLang.GetTranslator("ad-choose-rewarddialog-you-will-get")
                .Bind("min", picker!.cardsMin).Bind("max", picker.cardsMax));

        PutBack();
        for (var i = 0; i < Math.Min(options.Length, cards.Count); i++)
        {
            Logger.LogCh("GachaBoxes", "Card Option:", i);
            var option = i;
            var count = isRandom ? picker!.cardsMin : cards[i].count;
            options[i].Setup(cards[i].card, count, selection!.needsToChoose ? () => HandleCardAreaSelected(option) : null);
            // The number of random cards isn't known yet.
            options[i].ShowCardCount(!isRandom);
            options[i].HideCase();
            var found = casesSystem.GetCaseForCard(cards[i].card);
            ShowCase(i, ownCase: found != null, journeyCase: found == null);
            if (found != null && i < cases.Length) cases[i].Setup(found, isRandom ? 0 : count);
        }

        UIUtils.TrySetLoc(titleLabel, selection is { needsToChoose: true } ? "ad-cards-choose" : "ad-cards-title");
        onSelectionMadeFlow.RestoreToOriginalState();
    }

    void ShowCase(int option, bool ownCase, bool journeyCase)
    {
        GameObjectUtils.SetActiveIfExists(cases.ElementAtOrDefault(option), ownCase);
        GameObjectUtils.SetActiveIfExists(journeyCases.ElementAtOrDefault(option), journeyCase);
    }

    void Set(AdChooseRewardDialogState.State state, bool on) => states[state] = on;

    protected override IEnumerator TransitionIn()
    {
        analytics.TrackEvent(analytics.GetEvent<AnalyticsEventDynamicTO>(AppViewEvent).Add(app_funnel_page, "ad_choose_reward_dialog"));
        if (setup.gachaBoxTO?.cardSelection is { needsToChoose: false }) HandleCardAreaSelected(0, skipAnimation: true);
        return base.TransitionIn();
    }

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        videoAdShowHelper.TrackOffer(
            VideoAdInProgressType.BonusCards, VideoAdType.RewardedAd, setup.gachaBoxTO?.box?.idLabel ?? "unknown");
    }

    void HandleCardAreaSelected(int option, bool skipAnimation = false)
    {
        if (selectedOption >= 0) return;
        selectedOption = option;
        var hasTwo = states[AdChooseRewardDialogState.State.ShowingOptionB];
        // If the only option was selected automatically, its name and number stay visible.
        for (var i = 0; i < options.Length && (hasTwo || !skipAnimation); i++)
        {
            options[i].SetSelected(i == option);
            if (i != option) ShowCase(i, ownCase: false, journeyCase: false);
        }
        if (hasTwo || caseCenterTarget) BringToCentre(option, atOnce: skipAnimation);
        UIUtils.TrySetLoc(titleLabel, "ad-cards-title");
        Set(AdChooseRewardDialogState.State.ShowingAdOptions, true);
        onSelectionMadeFlow.PlayFromStart();
        if (skipAnimation) onSelectionMadeFlow.Skip();
    }

    /// <summary>Moves an option's cards and their case to the centre.</summary>
    void BringToCentre(int option, bool atOnce)
    {
        // Before the dialog has been drawn, its elements aren't laid out yet.
        if (atOnce) Canvas.ForceUpdate();
        var centre = caseCenterTarget ? caseCenterTarget.Object.Position.X : options.Average(static one => one.Object.Position.X);
        foreach (var part in GetColumn(option))
        {
            centred.Add((part, part.AnchoredPosition));
            var moved = part.Object;
            void MoveTo(float x) => moved.Position = moved.Position with { X = x };
            if (atOnce) MoveTo(centre);
            else Tweens.To(() => moved.Position.X, MoveTo, centre, SecondsToCentre).SetEase(Ease.InOutQuad).SetOwner(this);
        }
    }

    void PutBack()
    {
        Tweens.KillAll(this);
        foreach (var (part, place) in centred) part.AnchoredPosition = place;
        centred.Clear();
    }

    /// <summary>Returns an option's cards, and the case below them.</summary>
    IEnumerable<UIRect> GetColumn(int option) =>
        new Component?[] { options[option], cases.ElementAtOrDefault(option), journeyCases.ElementAtOrDefault(option) }
            .OfType<Component>().Select(static part => part.Object.Rect!);

    void HandleWatchAdSelected()
    {
        if (!CanClose()) return;
        Close(() => setup.OnWatchAdSelected?.Invoke(setup.gachaBoxTO, selectedOption));
    }

    void HandleSkipSelected()
    {
        if (!CanClose()) return;
        morvicClient.Execute(new ExpireBonusCardsSystem_MorvicAudit(Config.Root) { skipped = true });
        Close(setup.OnSkipSelected);
    }

    public bool OnBackButton()
    {
        HandleSkipSelected();
        return true;
    }
}
