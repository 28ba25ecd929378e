using Kestrine.Game.UI.Looks;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Tutorials;
using Quillon.UI.Flow;
using Vantor.Animation;

namespace Kestrine.Screens.Shop;

/// <summary>A new offer lies on the shop's tab while the player is at home. A tap leads to it.</summary>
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
    /// <summary>In the colours of the box that is in it.</summary>
    [Authored] GradientCore? bundleBackgroundGradientImage = null;
    /// <summary>The player would rather see what lies below it.</summary>
    [Authored] double secondsShown = 8;

    LegacyShopItem? item;
    double secondsLeft;
    /// <summary>As the template has them, for an offer without a box.</summary>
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
        // Whatever else waits for the player comes first.
        homePopups.Settled += TryShow;
    }

    protected override void OnDestroyed()
    {
        homePopups.Settled -= TryShow;
        // It may lie in the menu, which stays.
        visuals.Destroy();
    }

    /// <summary>Not every lesson is waited for.</summary>
    bool IsLessonOnShow => gameCanvas.ShowingDialogs || gameCanvas.Screens.Any(
        static screen => screen is BaseTutorialPopupUi { State: ScreenState.TransitioningIn or ScreenState.Active });

    void TryShow()
    {
        if (item != null || IsLessonOnShow || !mainMenuController.SongFlowActive
            || uiContainer.GetScreen<MainMenu>() is not { } menu || !menu
            || menu.FindTab(MainMenuModel.Tab.Shop) is not { } tab || shopItemAlerts.FindForBubble() is not { } due) return;
        shopItemAlerts.MarkShown(due);
        (item, secondsLeft) = (due, secondsShown);
        if (reward) reward.Setup(due.GetFirstRewardOfType<GachaBoxRewardTemplate>() ?? due.GetFirstRewardOfType<BaseRewardTemplate>());
        // Only where they are shown: asking a box for colours that it lacks is an error.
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
        // What covers it takes none of its time.
        if (!IsLessonOnShow) secondsLeft -= Time.Delta;
        if (secondsLeft < 0 || kestrineTime.Timestamp >= item.ExpiryTime) Hide();
    }
}

/// <summary>Brings the bubble that the configuration names, and takes it away when the player leaves home.</summary>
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
