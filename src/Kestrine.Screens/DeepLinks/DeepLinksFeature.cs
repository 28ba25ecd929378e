/*
 * Registers the handling of links by lifetime: the app scope stores links, the session claims
 * their rewards, and the menus announce the results and hand out the rewards.
 */
using Kestrine.Screens.DeepLinks;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Rewards;

[assembly: Feature<DeepLinksFeature>]

namespace Kestrine.Screens.DeepLinks;

/// <summary>Rewards that are claimed with a link, or received from the server.</summary>
public sealed class DeepLinksFeature : Feature
{
    public override void BindApp(DiVantorContainer container)
    {
        container.BindSignal<DeepLinkReceivedEvent>();
        container.Bind<DeepLinkManager>();
    }

    public override void BindSession(DiVantorContainer container)
    {
        container.Bind<ClaimableRewardsClientManager>();
        // Bound per session, so that results of claims made during a song stay queued until the
        // menus' DeeplinkRewardClientSystem takes them.
        container.Bind<DeeplinkClaims>();
        container.Bind<GameDeepLinkHandler>();
    }

    public override void BindFrontend(DiVantorContainer container)
    {
        container.Bind<RequirementLangSystem>().Lazy();
        container.Bind<DeeplinkRewardClientSystem>();
        // Resolves the binding above, so the popup shares its record of explained delays with
        // UncollectedRewardToasters.
        container.BindCollection<IHomePopup>().FromMethod(static frontend => frontend.Resolve<DeeplinkRewardClientSystem>()!);
        container.BindCollection<IHomePopup>().From<UncollectedRewardToasters>();
    }

    public override void AddFrontendScreens(ContextScreens screens, UIConfigScreens templates) =>
        screens.AddDialog<PromoRewardClaimDialog>(templates.DeeplinkGenericRewardDialog);
}
