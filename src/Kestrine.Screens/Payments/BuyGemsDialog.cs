using Kestrine.Game.Widgets.Currencies;

namespace Kestrine.Screens.Payments;

/// <summary>
/// The result of a dialog that sells gems. <c>GemsBought</c> only means that the player has tried to buy some: check their balance to find
/// out whether the purchase succeeded.
/// </summary>
public enum BuyGemsDialogResult { NothingHappened, GemsBought }

/// <summary>
/// Offers gem packs to a player who lacks gems, and highlights the smallest pack that covers the missing amount. It closes after one
/// attempt to buy.
/// </summary>
public abstract class BuyGemsDialog : UIDialog
{
    [Inject] readonly GemProviders gemProviders = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;

    /// <summary>The elements that show the gem packs. If the store has more packs, the last element is copied.</summary>
    [Authored] GemPackElement[] packs = [];
    /// <summary>The counter to which bought gems fly during a song.</summary>
    [Authored] CurrencyTotalizerElement? gemsCount = null;
    [Authored] TamberText gemsRequiredLabel = null!;
    /// <summary>Id of a text with the placeholder "gems".</summary>
    [Authored] string gemAmountRequiredStringId = "buy-gems-required";
    [Authored] UIButton[] closeButtons = [];

    public override string? AnalayticsTrackingName => "Buy_More_Gems";
    public BuyGemsDialogResult Result { get; private set; }

    [Inject]
    void Listen()
    {
        AddExits(closeButtons);
        foreach (var pack in packs) pack.PurchaseEnded += CloseAfterTry;
    }

    void CloseAfterTry()
    {
        Result = BuyGemsDialogResult.GemsBought;
        TryClose();
    }

    bool CanBuyMoreGemsFromBundlesPopup => featureFlags.CanPurchaseMoreGemsFromBundlesPopup
        && requirements.IsRequirementsMet(gameConfig!.Config.ShowMoreBundlesInGameContinue);

    public void Setup(int gemAmountRequired, IAPTrafficSource trafficSource)
    {
        Result = BuyGemsDialogResult.NothingHappened;
        if (gemsCount) gemsCount.UpdateToLatestValues();
        gemsRequiredLabel.SetLoc(TamberLang.GetTranslator(gemAmountRequiredStringId).Bind("gems", gemAmountRequired));

        var isForContinue = trafficSource == IAPTrafficSource.RhythmGameContinue;
        var providers = gemProviders.SortedByAmount;
        var enough = gemProviders.FindBest(gemAmountRequired, isForContinue);
        // During a song, some players are offered only the one pack that is enough, instead of a choice.
        if (isForContinue && enough != null && !CanBuyMoreGemsFromBundlesPopup)
            providers = [enough];
        else if (enough != null && !providers.Contains(enough)) providers = [enough, .. providers];

        while (packs is [.., var last] && packs.Length < providers.Count)
        {
            packs = [.. packs, vantorFactory.InstantiateFromPrefab(last, last.Object.Parent)!];
            packs[^1].PurchaseEnded += CloseAfterTry;
        }

        for (var i = 0; i < packs.Length; i++)
        {
            packs[i].Object.Active = i < providers.Count;
            if (i >= providers.Count) continue;
            var isOffered = providers[i] == enough;
            packs[i].Setup(
                providers[i], isOffered, isForContinue && !isOffered ? IAPTrafficSource.RhythmGameContinueMoreBundles : trafficSource,
                gemsCount);
        }
    }
}

/// <summary>Sells gems in the menus. During a play, this dialog stays loaded, so the play's own dialog needs another class.</summary>
public sealed class BuyGemsFrontendDialog : BuyGemsDialog;

public sealed class BuyGemsRhythmGameDialog : BuyGemsDialog;
