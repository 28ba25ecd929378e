using Kestrine.Game.Widgets.Currencies;

namespace Kestrine.Screens.Payments;

/// <summary>Whether the player has tried to buy gems. Whether they succeeded, their balance tells.</summary>
public enum BuyGemsDialogResult { NothingHappened, GemsBought }

/// <summary>
/// Offers gem packs to a player who lacks gems, and highlights the smallest one that is enough. It closes after one attempt to buy.
/// </summary>
public abstract class BuyGemsDialog : UIDialog
{
    [Inject] readonly GemProviders gemProviders = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;

    /// <summary>If the store has more packs, the last element is copied.</summary>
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
        foreach (var pack in packs) pack.Decided += CloseAfterTry;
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
        // During a song, some players are offered only the pack that is enough, instead of a choice.
        if (isForContinue && enough != null && !CanBuyMoreGemsFromBundlesPopup)
            providers = [enough];
        else if (enough != null && !providers.Contains(enough)) providers = [enough, .. providers];

        while (packs is [.., var last] && packs.Length < providers.Count)
        {
            packs = [.. packs, vantorFactory.InstantiateFromPrefab(last, last.Object.Parent)!];
            packs[^1].Decided += CloseAfterTry;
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

/// <summary>The dialog of the menus. They are kept during a play, which has a dialog of its own.</summary>
public sealed class BuyGemsFrontendDialog : BuyGemsDialog;

public sealed class BuyGemsRhythmGameDialog : BuyGemsDialog;
