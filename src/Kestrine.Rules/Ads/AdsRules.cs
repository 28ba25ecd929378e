/*
 * Registers the ad states and systems, so that the container can supply them to others.
 */
namespace Kestrine.Rules.Ads;

static class AdsRules
{
    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<UserVideoAds>();
        bindings.Bind<VideoAdsProfileSystem>();
        bindings.Bind<UserAdTotaliser>();
        bindings.Bind<AdTotaliserSystem>();
    }
}
