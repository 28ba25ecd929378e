/*
 * Registers the classes behind the song rules with the dependency container, so that other classes
 * can have them injected, as SkillRatingCalculator does with UserBeatmaps.
 */
namespace Kestrine.Rules.Songs;

static class SongsRules
{
    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<UserBeatmaps>();
        bindings.Bind<UserLikedBeatmaps>();
        bindings.Bind<UserLocalisedCampaigns>();
        bindings.Bind<LocalisedCampaignSystem>();
        bindings.Bind<CampaignSongsSystem>();
        bindings.Bind<BeatmapFilterSystem>();
        bindings.Bind<SongLegalStatusUtils>();
        bindings.Bind<CountryTierSystem>();
        bindings.Bind<GradingSystem>();
        bindings.Bind<SkillRatingCalculator>();
    }
}
