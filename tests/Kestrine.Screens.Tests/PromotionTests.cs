using System.Collections;
using Kestrine.Model.Requirements;
using Kestrine.Rules.Execution;
using Kestrine.Rules.Rewards;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Promotions;

namespace Kestrine.Screens.Tests;

public sealed class PromotionTests : MenusTest
{
    static PromoInterstitialTemplate Announcement => Config.GameConfig.PromoInterstitialTemplates[0];

    /// <summary>Shows a single popup if it is due, as home would.</summary>
    void Show<T>() where T : IHomePopup
    {
        var popup = Menus<IHomePopup[]>().OfType<T>().Single();
        if (popup.TryShow() is { } showing) Routine.Start(showing);
    }

    [Fact]
    public void Returning_players_get_their_reactivation_gift_once_even_if_they_press_back()
    {
        var bundle = Config.GameConfig.ReactivationBundles[0];
        var (requirements, wasDebug) = (bundle.requirements, MorvicEnvironment.IsDebug);
        try
        {
            bundle.requirements = null;
            var gifts = Menus<IHomePopup[]>().OfType<ReactivationBundlesController>().Single();
            Assert.Null(gifts.TryShow());
            Menus<Signal<ContextEnabledEvent>>().Dispatch(default);
            Take(gifts.TryShow()!);
            Menus<Signal<ContextEnabledEvent>>().Dispatch(default);
            Assert.Null(gifts.TryShow());

            // A developers' command can show the gift again.
            MorvicEnvironment.IsDebug = true;
            Take(gifts.ShowReactivationBundle(bundle, debugCheat: true));
        }
        finally
        {
            bundle.requirements = requirements;
            MorvicEnvironment.IsDebug = wasDebug;
        }

        void Take(IEnumerator showing)
        {
            var gems = Config.GameConfig.CommonCurrencies.HardCurrency;
            var before = Session<UserCurrencies>().GetActualValue(gems);
            Routine.Start(showing);
            ReactivationBundleDialog? dialog = null;
            Until(() => SceneObject.FindAll<ReactivationBundleDialog>() is [{ State: ScreenState.Active } open] && (dialog = open));
            Assert.False(dialog!.OnBackButton());
            dialog.OnBackButton();
            Until(() => !dialog && !Session<InteractionLocker>().Locked);
            Assert.Equal(before + CountIn(bundle.rewards, gems), Session<UserCurrencies>().GetActualValue(gems));
        }
    }

    [Fact]
    public void An_announcement_leads_to_the_shop_and_is_shown_only_once()
    {
        var (requirement, flags) = (Announcement.showRequirement, Config.GameConfig.FeatureFlags);
        try
        {
            flags.PromoInterstitialsEnabled = new FeatureFlagGroup { matches = [new DeviceFilter()] };
            Announcement.showRequirement = null;
            Show<PromoInterstitialController>();
            PromoInterstitialDialog? dialog = null;
            Until(() => dialog = FindOpen<PromoInterstitialDialog>());
            Press(dialog!.Object, "Go");
            Until(() => Menus<MainMenuModel>().ActiveTab == MainMenuModel.Tab.Shop && IsOpen<Kestrine.Screens.Shop.ShopScreen>());
            Assert.Null(Menus<IHomePopup[]>().OfType<PromoInterstitialController>().Single().TryShow());
        }
        finally { (Announcement.showRequirement, flags.PromoInterstitialsEnabled) = (requirement, null); }
    }

    [Fact]
    public void An_announcement_can_show_the_music_services_dialog()
    {
        Config.GameConfig.FeatureFlags.PromoInterstitialsEnabled = new FeatureFlagGroup { matches = [new DeviceFilter()] };
        (Announcement.showRequirement, Announcement.prefab) = (null, Config.GameConfig.UIConfig.Screens.AppleMusicSyncDialog);
        Show<PromoInterstitialController>();
        MusicKit.AppleMusicSyncDialog? dialog = null;
        Until(() => dialog = FindOpen<MusicKit.AppleMusicSyncDialog>());
        dialog!.TryClose();
        Until(IsHome);
    }

    /// <summary>If the announcement returned at once, the player could never play.</summary>
    [Fact]
    public void An_announcement_without_a_cooldown_is_shown_once_per_visit()
    {
        Config.GameConfig.FeatureFlags.PromoInterstitialsEnabled = new FeatureFlagGroup { matches = [new DeviceFilter()] };
        Config.GameConfig.PromoInterstitialSettings.cooldownBetweenInterstitials = default;
        foreach (var other in Config.GameConfig.PromoInterstitialTemplates) other.enabled = other == Announcement;
        (Announcement.showRequirement, Announcement.cooldown, Announcement.maxShowCount) = (null, default, -1);
        for (var visit = 0; visit < 2; visit++)
        {
            Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();
            PromoInterstitialDialog? dialog = null;
            Until(() => dialog = FindOpen<PromoInterstitialDialog>());
            Press(dialog!.Object, "Later");
            Until(IsHome);
        }
    }
}
