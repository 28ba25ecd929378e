/*
 * Presents the booster offer of one event and closes itself once a purchase is settled. Listen
 * connects the buttons on injection, then Setup looks up the event's shop item, fills the labels
 * from its rewards and calls UpdateState. That method chooses between available, sold out and
 * ended, and OnUpdate calls it again if the offer expires while the dialog is open.
 */
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Screens.Shop;

namespace Kestrine.Screens.Totaliser;

/// <summary>Offers boosters for the event's next songs.</summary>
public sealed class TotaliserEvent_BoostBundleDialog : UIDialog, IUnsolicitedOffer
{
    [Inject] readonly LiveOpsTotaliserEventSettings settings = null!;
    [Inject] readonly TotaliserEvtBoosterShopSystem boosterShop = null!;

    /// <summary>Has the states "bundleAvailable", "bundleUnavailable", "bundleEventEnding" and "backAvailable".</summary>
    [Authored] FlowMultiToggle? state = null;
    [Authored] ShopItemElement shopItemElement = null!;
    [Authored] UIButton[] closeButtons = [];
    [Authored] TamberText songBoostsText = null!, pointMultiplierText = null!;
    /// <summary>Labels for the gems and the minutes of unlimited play that are in the bundle.</summary>
    [Authored] TamberText? numberOfGemsText = null, minsOfUnlimitedPlayText = null;
    [Authored] SceneObject? gemsElement = null, unlimitedPlayElement = null;

    TotaliserEvtBoosterShopItem? boostShopItem;

    /// <summary>Whether the dialog has appeared by itself before a song. The song starts when it closes.</summary>
    public bool HasOpenedByItself { get; private set; }

    [Inject]
    void Listen()
    {
        AddExits(closeButtons);
        // A purchase that isn't settled leaves the dialog open, so the player can still buy or
        // close it.
        shopItemElement.PurchaseEnded += isSettled =>
        {
            if (isSettled) TryClose();
        };
    }

    public void Setup(LiveOpsTotaliserEventTemplate template, bool backAvailable = true)
    {
        HasOpenedByItself = !backAvailable;
        if (state) state["backAvailable"] = backAvailable;
        // Null if the event has no offer. The dialog then shows 0 boosters, hides the gems and the
        // unlimited play, and UpdateState treats the offer as ended.
        boostShopItem = boosterShop.GetShopItemForEvent(template);
        if (boostShopItem != null) shopItemElement.Setup(boostShopItem);

        songBoostsText.SetLoc(
            TamberLang.GetTranslator("totaliserevent-boostbundledialog-songboostcount")
                .Bind("BoostCount", boostShopItem?.BoosterCount ?? 0));
        pointMultiplierText.SetLoc(TamberLang.GetTranslator("totaliserevent-boostbundledialog-boostmultipliercount")
            .Bind("Multiplier", settings.boosterPointsMultiplier));

        var rewards = boostShopItem?.Rewards ?? [];
        // Boosters are a currency reward too, so they have to be skipped here. With 5 boosters and
        // 100 gems in the bundle, the label shows 100.
        var gems = rewards.OfType<CurrencyRewardTemplate>().FirstOrDefault(reward => reward.Currency != settings.boostersCurrency);
        GameObjectUtils.SetActiveIfExists(gemsElement, gems != null);
        if (gems != null && numberOfGemsText)
            numberOfGemsText.SetLoc(TamberLang.GetTranslator("totaliserevent-boostbundledialog-gems").Bind("GemCount", gems.Amount));

        var pass = rewards.OfType<HardGatePassRewardTemplate>().FirstOrDefault();
        GameObjectUtils.SetActiveIfExists(unlimitedPlayElement, pass != null);
        if (pass != null && minsOfUnlimitedPlayText)
            minsOfUnlimitedPlayText.SetLoc(TamberLang.GetTranslator("totaliserevent-boostbundledialog-unlimitedplay")
                .Bind("UnlimitedPlayDuration", TimeElement.GenerateTextForTimeSpan(pass.duration).ToString().ToUpperInvariant()));

        UpdateState();
    }

    public void UpdateState()
    {
        if (!state) return;
        // Also true if there is no offer, since null doesn't match the pattern. Expiry takes
        // precedence over being sold out, so exactly one of the three states below is on.
        var hasExpired = boostShopItem is not { HasExpired: false };
        var isSoldOut = boostShopItem != null && boosterShop.IsSoldOut(boostShopItem);
        state["bundleAvailable"] = !hasExpired && !isSoldOut;
        state["bundleUnavailable"] = !hasExpired && isSoldOut;
        state["bundleEventEnding"] = hasExpired;
    }

    /// <summary>Shows that the offer has ended if this happens while the dialog is open.</summary>
    protected override void OnUpdate()
    {
        // Checking the state first means that the toggle is switched once on expiry and not in
        // each frame. A missing offer doesn't match here, but Setup has already shown it as ended.
        if (boostShopItem is { HasExpired: true } && state && !state["bundleEventEnding"]) UpdateState();
    }
}
