using Kestrine.Game.UI.Looks;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Tutorials;
using Quillon.UI.Flow;
using Vantor.Animation;

namespace Kestrine.Screens.Shop;

/// <summary>
/// A speech bubble on the shop's tab. It shows a new offer while the player is on the home screen. Tapping it opens the shop at that offer.
/// </summary>
public sealed class ShopBundleMenuTabBubble : UIElement
{
    [Inject] readonly ShopItemAlerts shopItemAlerts = null!;
    [Inject] readonly ShopScreenController shopScreenController = null!;
    [Inject] readonly MainMenuController mainMenuController = null!;
    [Inject] readonly HomePopups homePopups = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;
    [Inject] readonly UIContainer uiContainer = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly KestrineTime kestrineTime = null!;

    [Authored] SceneObject visuals = null!;
    [Authored] UIButton selectButton = null!;
    [Authored] UIButton[] closeButtons = [];
    [Authored] RewardElement? reward = null;
    /// <summary>The background, which has the colours of the offer's box.</summary>
    [Authored] GradientCore? bundleBackgroundGradientImage = null;
    /// <summary>The bubble disappears after this many seconds, since it covers a part of the screen.</summary>
    [Authored] double secondsShown = 8;

    LegacyShopItem? item;
    double secondsLeft;
    /// <summary>The template's colours. They are used for offers without a box.</summary>
    Gradient? plainColours;

    [Inject]
    void Listen()
    {
        visuals.Active = false;
        if (bundleBackgroundGradientImage) plainColours = bundleBackgroundGradientImage.Gradient;
        selectButton.AddListener(() =>
        {
            if (item is not { } chosen) return;
            Hide();
            shopScreenController.Show(chosen);
        });
        closeButtons.TryAddListener(Hide);
        // The home screen's popups and tutorials come first.
        homePopups.Settled += TryShow;
    }

    protected override void OnDestroyed()
    {
        homePopups.Settled -= TryShow;
        // The bubble's visuals may have been moved into the menu. Then they aren't destroyed together with this component.
        visuals.Destroy();
    }

    /// <summary>
    /// Whether a dialog or a tutorial is open. Tutorials have to be checked here, too, since the home screen's popups don't wait for all of
    /// them.
    /// </summary>
    bool IsLessonOnShow => gameCanvas.ShowingDialogs || gameCanvas.Screens.Any(
        static screen => screen is BaseTutorialPopupUi { State: ScreenState.TransitioningIn or ScreenState.Active });

    void TryShow()
    {
        if (item != null || IsLessonOnShow || !mainMenuController.SongFlowActive
            || uiContainer.GetScreen<MainMenu>() is not { } menu || !menu
            || menu.FindTab(MainMenuModel.Tab.Shop) is not { } tab || shopItemAlerts.FindForBubble() is not { } due) return;
        shopItemAlerts.MarkShown(due);
        item = due;
        secondsLeft = secondsShown;
        if (reward) reward.Setup(due.GetFirstRewardOfType<GachaBoxRewardTemplate>() ?? due.GetFirstRewardOfType<BaseRewardTemplate>());
        // The colours are requested only if there is a background, since a box without colours logs an error.
        if (bundleBackgroundGradientImage
            && (due.GetFirstGachaBoxReward()?.GachaBox?.box?.GetGachaBoxBackgroundGradient(gameConfig) ?? plainColours) is { } colours)
            bundleBackgroundGradientImage.Gradient = colours;
        visuals.SetParent(tab.TabIcon.Object.Parent, keepWorldPlacement: false);
        visuals.Active = true;
        mainMenuController.RefreshRoostering();
    }

    public void Hide()
    {
        item = null;
        visuals.Active = false;
    }

    protected override void OnLateUpdate()
    {
        if (item == null) return;
        // The countdown pauses while a dialog or a tutorial covers the bubble.
        if (!IsLessonOnShow) secondsLeft -= Time.Delta;
        if (secondsLeft < 0 || kestrineTime.Timestamp >= item.ExpiryTime) Hide();
    }
}

/// <summary>
/// Loads the speech bubble that the configuration defines for the shop's tab, and hides it when the player leaves the home screen.
/// </summary>
public sealed class ShopBundleMenuTabBubblePlace : AbstractPlaySongScreenAddon
{
    ShopBundleMenuTabBubble? bubble;

    [Inject]
    void Load(VantorFactory vantorFactory, GameConfig gameConfig)
    {
        if (gameConfig.UIConfig.Screens.ShopBundleMenuTabBubble is { } asset)
            vantorFactory.InstantiateFromVantorAssetAsync<ShopBundleMenuTabBubble>(asset, loaded => bubble = loaded, Object);
    }

    public override void TransitionOut()
    {
        if (bubble) bubble.Hide();
    }
}
