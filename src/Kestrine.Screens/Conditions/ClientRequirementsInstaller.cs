namespace Kestrine.Screens.Conditions;

/// <summary>Tells a session's rules who decides on what only the client knows.</summary>
public sealed class ClientRequirementsInstaller
{
    readonly DiInjector injector;
    readonly Requirements requirements;

    public ClientRequirementsInstaller(DiInjector injector, Requirements requirements)
    {
        (this.injector, this.requirements) = (injector, requirements);
        Register<RequireActiveLanguage, RequireActiveLanguageHandle>();
        Register<RequireAppStartupType, RequireAppStartupTypeHandle>();
        Register<RequireBeatmapHasInteractionType, RequireBeatmapHasInteractionTypeHandle>();
        Register<RequireBragAvailable, RequireBragAvailableHandle>();
        Register<RequireCardsInGachaBox, RequireCardsInGachaBoxHandle>();
        Register<RequireFriends, RequireFriendsHandle>();
        Register<RequireTaggedUI, RequireTaggedUIHandle>();
        Register<RequireHyidLogin, RequireHyidLoginHandle>();
        Register<RequirePushNotificationPermission, RequirePushNotificationPermissionHandle>();
        Register<RequireVideoAds, RequireVideoAdsHandle>();
        Register<RequireVideoAdsInitialisation, NotHereHandle<RequireVideoAdsInitialisation>>();
        Register<RequireAppleMusicFeatureActive, NotHereHandle<RequireAppleMusicFeatureActive>>();
        Register<RequireAppleMusicShouldUpsell, NotHereHandle<RequireAppleMusicShouldUpsell>>();
        requirements.ErrorOnMissingTypes = true;
    }

    void Register<TItem, THandle>() where TItem : RequirementItem where THandle : AbstractRequirementItemHandleT<TItem> =>
        requirements.Register<TItem>(injector.CreateInstance<THandle>());
}
