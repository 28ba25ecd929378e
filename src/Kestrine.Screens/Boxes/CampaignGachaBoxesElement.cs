using System.Collections;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Boxes;

/// <summary>The row of slots under the song. Coins that are earned by playing fly into them, and each full slot holds a box.</summary>
public sealed class CampaignGachaBoxesElement : AbstractPlaySongScreenAddon
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly CampaignGachaBoxesSystem campaignGachaBoxesSystem = null!;
    [Inject] readonly UserTransactions userTransactions = null!;
    [Inject] readonly FlyingCurrencies flyingCurrencies = null!;
    [Inject] readonly Signal<RefreshCampaignGachaBoxVisuals> visualsRefreshListener = null!;
    [Inject] readonly Signal<FtueTriggerEvent> ftueTriggers = null!;
    [Inject] readonly InteractionLocker interactionLocker = null!;
    [Inject] readonly HomePopups homePopups = null!;

    [Authored] CampaignGachaBoxSlotElement slotPrefab = null!;
    [Authored] float delayBetweenAnimatingCurrencyRewards = 1;

    readonly Dictionary<CampaignGachaBoxSlotTemplate, CampaignGachaBoxSlotElement> slotElements = [];

    [Inject]
    void Listen(Signal<PlaySongScreenAnimationStart> homeAnimationStart, Signal<PlaySongScreenAnimationEnd> homeAnimationEnd)
    {
        foreach (var slot in campaignGachaBoxesSystem.GetActiveSlots())
        {
            if (slot.template is not { } template) continue;
            var element = vantorFactory.InstantiateFromPrefab(slotPrefab, slotPrefab.Object.Parent)!;
            slotElements[template] = element;
            element.Setup(template);
        }
        slotPrefab.Object.Active = false;
        visualsRefreshListener.Add(_ => Refresh(), this);
        homeAnimationStart.Add(_ => SetHomescreenAnimating(true), this);
        homeAnimationEnd.Add(_ => SetHomescreenAnimating(false), this);
    }

    public void Refresh()
    {
        foreach (var (template, element) in slotElements) element.SetNewValue(campaignGachaBoxesSystem.GetCurrentAmount(template));
    }

    protected override void OnEnabled() => RefreshValues();

    /// <summary>Shows the amounts that the player saw last. What was earned since then flies in.</summary>
    public void RefreshValues()
    {
        foreach (var element in slotElements.Values) element.ShowAsLastSeen();
    }

    public void SetNewValue(CampaignGachaBoxSlotTemplate slotTemplate, int newValue)
    {
        if (slotElements.TryGetValue(slotTemplate, out var element)) element.SetNewValue(newValue);
    }

    public UIRect? GetFlyToPosition(CampaignGachaBoxSlotTemplate slotTemplate) =>
        slotElements.TryGetValue(slotTemplate, out var element) ? element.CurrencyFlyToRect : null;

    void SetHomescreenAnimating(bool animating)
    {
        foreach (var element in slotElements.Values) element.HomescreenAnimating = animating;
    }

    public override IEnumerator ShowRewards(PlaySongScreen playSongScreen) =>
        ShowCampaignBoxSlotRewards(playSongScreen.CurrencyRewardSourceRect, isHome: true);

    public IEnumerator ShowCampaignBoxSlotRewards(UIRect currencyRewardSourceRect, bool isHome = false)
    {
        if (campaignGachaBoxesSystem.CurrencyForCampaignGachaBoxes()?.flyingCurrenciesMediumPile is not { } pile) yield break;
        var earned = userTransactions.GetUnseenSteps<CampaignGachaBoxSlotTransactionStep>(RewardSource.SongEnd)
            .GroupBy(static step => step.SlotTemplate).ToList();
        if (earned.Count == 0) yield break;

        if (isHome)
        {
            // The first time, a tutorial is shown before the coins fly. At home, it mustn't cover dialogs that the player has opened.
            yield return homePopups.WaitForDialogs();
            // The player may have started the next song from one of these dialogs.
            if (!homePopups.IsPlayerHome) yield break;
        }

        // The given locker is unlocked during the tutorial. At home, none is given: only the tutorial itself locks the input there, so that
        // the player can't open anything before it begins.
        yield return ftueTriggers.DispatchAndWait(isHome ? null : interactionLocker, FtueTriggerEventType.OnBeforeCashFlyInToRecordBox);

        int started = 0, ended = 0;
        foreach (var (place, steps) in earned.Index())
        {
            if (steps.Key is not { } slot || GetFlyToPosition(slot) is not { } target) continue;
            int from = steps.Min(static step => step.AmountBefore), to = steps.Max(static step => step.AmountAfter);
            if (to <= from) continue;
            started++;
            flyingCurrencies.AnimateCurrency(new()
            {
                FlyingCurrencyDefinition = pile, Source = currencyRewardSourceRect, Destination = target,
                Delay = place * delayBetweenAnimatingCurrencyRewards,
                OnElementFlightEnded = (_, share) => SetNewValue(slot, (int)MathF.Round(float.Lerp(from, to, share))),
                OnComplete = () =>
                {
                    SetNewValue(slot, to);
                    ended++;
                },
            });
        }

        while (ended < started) yield return null;
        foreach (var element in slotElements.Values) element.AllVinylsFlyingInComplete();
    }
}
