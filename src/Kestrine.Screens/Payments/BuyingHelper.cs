using System.Collections;
using Kestrine.Screens.Popups;

namespace Kestrine.Screens.Payments;

/// <summary>
/// Checks whether the player can pay. Everything that sells uses it, so that the player gets the same message wherever they lack something.
/// </summary>
public sealed class BuyingHelper
{
    [Inject] readonly UserCurrencies userCurrencies = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject(Optional = true)] readonly GemProviders? gemProviders = null;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly InteractionLocker interactionLocker = null!;
    [Inject] readonly AppStateMonitor appStateMonitor = null!;
    [Inject] readonly Signal<ShowPopupWithButtonsEvent> popupSignal = null!;

    /// <summary>Whether the player can pay the cost. False if there is none.</summary>
    public bool CanAfford(CurrencyAmountTO? cost) => cost != null && CanAfford(cost.currency, cost.amount);
    public bool CanAfford(CurrencyDefinition? currency, int amount) =>
        currency != null && amount != 0 && userCurrencies.CanAfford(currency, amount);

    /// <summary>Whether a player who lacks the currency can buy it at once, for money.</summary>
    public bool CanOffer(CurrencyDefinition? currency) => featureFlags.NotEnoughGemsShowIAPPopup
        && currency == gameConfig.CommonCurrencies.HardCurrency && gemProviders?.SortedByAmount.Count > 0;

    public bool CanAffordOrShowDialog(CurrencyAmountTO? cost, IAPTrafficSource trafficSource, Action<bool>? onBack = null) =>
        cost?.currency is not { } currency || CanAffordOrShowDialog(currency, cost.amount, trafficSource, onBack);

    /// <summary>
    /// Whether the player can pay. If not, they are told what is missing, or offered gems where a store sells them. Even if they buy some,
    /// the result is false, and they have to press the button again.
    /// </summary>
    /// <param name="onBack">Called when the player returns from the offer of gems, with true if they have enough now.</param>
    public bool CanAffordOrShowDialog(CurrencyDefinition currency, int amount, IAPTrafficSource trafficSource, Action<bool>? onBack = null)
    {
        if (amount == 0 || CanAfford(currency, amount)) return true;
        if (CanOffer(currency))
        {
            coroutineRunner.StartCoroutine(OfferGems(currency, amount, trafficSource, onBack));
            return false;
        }
        ShowSimpleNotEnoughGemsPopup(currency, amount);
        return false;
    }

    /// <summary>Whether a single gem pack covers what is missing, since a song can't wait for several purchases.</summary>
    public bool CanOfferForContinue(CurrencyAmountTO cost) => cost.currency == gameConfig.CommonCurrencies.HardCurrency
        && gemProviders?.HasEnoughForContinue(cost.amount - userCurrencies.GetActualValue(cost.currency)) == true;

    /// <param name="onBack">Called when the player returns from the offer of gems, with true if they have enough now.</param>
    public void OfferGemsForContinue(CurrencyAmountTO cost, Action<bool> onBack) =>
        coroutineRunner.StartCoroutine(OfferGems(cost.currency!, cost.amount, IAPTrafficSource.RhythmGameContinue, onBack));

    void ShowSimpleNotEnoughGemsPopup(CurrencyDefinition currency, int amount)
    {
        var owned = userCurrencies.GetActualValue(currency);
        screenManager.ShowWarning(TamberLang.GetTranslator("currency-not-enough").Bind("currency", currency.NameLoc)
            .Bind("amount", amount).Bind("owned", owned).Bind("required", amount - owned));
    }

    IEnumerator OfferGems(CurrencyDefinition currency, int amount, IAPTrafficSource trafficSource, Action<bool>? onBack)
    {
        var hasCome = false;
        void SetUp(BuyGemsDialog dialog)
        {
            hasCome = true;
            dialog.Setup(amount - userCurrencies.GetActualValue(currency), trafficSource);
        }

        yield return appStateMonitor.appState == AppStateType.RhythmGame
            ? screenManager.ShowDialog<BuyGemsRhythmGameDialog>(SetUp) : screenManager.ShowDialog<BuyGemsFrontendDialog>(SetUp);
        if (!hasCome) ShowSimpleNotEnoughGemsPopup(currency, amount);
        if (onBack == null) yield break;
        // The gems are still on their way.
        while (interactionLocker.Locked) yield return null;
        onBack(CanAfford(currency, amount));
    }

    /// <summary>Whether the game has a web page with the probability of each prize.</summary>
    public bool CanShowDropRateInfoDialog => DropRateURL.Length > 0;

    public string DropRateURL => URLUtils.GetDropRatesInfoURL(gameConfig);

    public void ShowGachaBoxDropRateInfoDialog() => ShowDropRateDialog("GachaBox-DropRatesInfo");

    public void ShowTotaliserDropRateInfoDialog() => ShowDropRateDialog("TotaliserEvent-DropRatesInfo");

    void ShowDropRateDialog(string textId) => popupSignal.Dispatch(new()
    {
        PrefabAsset = gameConfig.UIConfig.Screens.DropRateInfoDialog, DisableBlurBackground = true,
        TitleLoc = TamberLang.GetTranslator(textId + "Title"), DescriptionLoc = TamberLang.GetTranslator(textId),
        ButtonALoc = TamberLang.GetTranslator(textId + "Btn"), ActionA = () => URLUtils.Open(DropRateURL),
        ButtonBLoc = TamberLang.GetTranslator("ok"),
    });
}
