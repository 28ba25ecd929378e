using Kestrine.Game.Widgets.Currencies;

namespace Kestrine.Screens.Totaliser;

/// <summary>
/// The counter for an event's points. It begins with the points that the player has already seen, and counts up when new ones arrive. It
/// also updates the elements that show the event's rewards.
/// </summary>
public sealed class TotaliserEvent_CurrencyTotaliser : CurrencyTotalizerElement
{
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly LiveOpsTotaliserEventSettings settings = null!;

    /// <summary>Shows the next reward that the player can reach.</summary>
    [Authored] TotaliserRewardElement? rewardElement = null;
    [Authored] TotaliserRewardsListElement? listElement = null;
    /// <summary>A badge with the number of rewards that can be claimed.</summary>
    [Authored] Rooster? rooster = null;
    /// <summary>Has the states "default", "hasRewards" and "reachedEnd".</summary>
    [Authored] FlowMultiToggle? state = null;

    LiveOpsTotaliserEvent? totaliserEvent;
    CurrencyHUD? currencyHud;

    public override CurrencyDefinition? Currency => settings?.pointsCurrency;

    public void Setup(LiveOpsTotaliserEvent evt, Action<TotaliserRewardElement>? claimClickedCallback = null)
    {
        totaliserEvent = evt;
        if (Currency == null) return;
        if (listElement) listElement.Setup(evt, userCurrencies!.GetLastSeenValue(Currency), claimClickedCallback);
        InitialiseCurrencyValue();
    }

    public override void SetNewValue(int value, CurrencyTotaliserSource source)
    {
        base.SetNewValue(value, source);
        if (totaliserEvent == null) return;
        if (rewardElement) rewardElement.Setup(totaliserEvent, value);
        if (listElement) listElement.UpdateState(value, snapScrollPosition: false, source);
        UpdateState();
    }

    public void UpdateState()
    {
        var claimable = totaliserEvent?.TotaliserProgress.FindNumClaimableRewards() ?? 0;
        if (rooster) rooster.SetAlertRooster(claimable > 0, claimable);
        if (!state || totaliserEvent == null) return;
        var isAtEnd = Value >= totaliserEvent.TotaliserProgress.MaxCollectablePoints;
        state["hasRewards"] = claimable > 0;
        state["default"] = claimable < 1 && !isAtEnd;
        state["reachedEnd"] = claimable < 1 && isAtEnd;
    }

    public void RegisterCurrency() => screenManager.UseScreen<CurrencyHUD>(this, hud =>
    {
        if (Currency == null) return;
        currencyHud = hud;
        hud.RegisterTotalizer(Currency, this);
    });

    public void UnregisterCurrency()
    {
        if (currencyHud) currencyHud.UnregisterTotalizer(this);
        currencyHud = null;
    }

    protected override void OnDestroyed() => UnregisterCurrency();
}
