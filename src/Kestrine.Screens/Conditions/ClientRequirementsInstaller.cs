/*
 * Pairs requirement types with the handles that evaluate them, entirely as a side effect of
 * constructing the object that ConditionsFeature binds for the session, so no later call is needed
 * and no state is kept here.
 */
using Kestrine.Game.Alone;
using Kestrine.Game.Reminders;
using Kestrine.Screens.MusicKit;

namespace Kestrine.Screens.Conditions;

/// <summary>Adds handlers to a session's rules for the requirements that only the client can check.</summary>
public sealed class ClientRequirementsInstaller
{
    public ClientRequirementsInstaller(DiInjector injector, Requirements requirements, LocalServices services)
    {
        // Handles are named as types, not instances, so that the injector can supply constructor
        // dependencies, such as the UIContainer that RequireCardsInGachaBoxHandle takes.
        requirements.Register<RequireActiveLanguage, RequireActiveLanguageHandle>(injector);
        requirements.Register<RequireAppStartupType, RequireAppStartupTypeHandle>(injector);
        requirements.Register<RequireAppleMusicFeatureActive, RequireAppleMusicFeatureActiveHandle>(injector);
        requirements.Register<RequireAppleMusicShouldUpsell, RequireAppleMusicShouldUpsellHandle>(injector);
        requirements.Register<RequireBeatmapHasInteractionType, RequireBeatmapHasInteractionTypeHandle>(injector);
        requirements.Register<RequireBragAvailable, RequireBragAvailableHandle>(injector);
        requirements.Register<RequireCardsInGachaBox, RequireCardsInGachaBoxHandle>(injector);
        requirements.Register<RequireFriends, RequireFriendsHandle>(injector);
        requirements.Register<RequireTaggedUI, RequireTaggedUIHandle>(injector);
        requirements.RegisterReminders(injector);
        services.RegisterRequirements(requirements, injector);
        // Stays last, because types registered by the reminders and local services must also be
        // known before a missing one counts as an error.
        requirements.ErrorOnMissingTypes = true;
    }
}
