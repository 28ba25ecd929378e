namespace Kestrine.Rules.Songs;

static class SongsRules
{
    public static void Register(CommandsRegistry registry)
    {
        registry.Register<UpdateLikedBeatmaps_MorvicAudit, UpdateLikedBeatmaps_MorvicAuditCmd>();
        registry.Register<ClaimSongRemovalReward_MorvicAudit, ClaimSongRemovalReward_MorvicAuditCmd>();
        registry.Register<ClaimSongsDisabledReward_MorvicAudit, ClaimSongsDisabledReward_MorvicAuditCmd>();
        registry.Register<SetSelectedSong_MorvicAudit, SetSelectedSong_MorvicAuditCmd>();
        registry.Register<SelectFtueStarterSong_MorvicAudit, SelectFtueStarterSong_MorvicAuditCmd>();
        registry.Register<ChooseBeatmapOption_MorvicAudit, ChooseBeatmapOption_MorvicAuditCmd>();
        registry.Register<AnswerQuestionnaire_MorvicAudit, AnswerQuestionnaire_MorvicAuditCmd>();
    }

    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<UserBeatmaps>();
        bindings.Bind<UserLikedBeatmaps>();
        bindings.Bind<LikedBeatmapsSystem>();
        bindings.Bind<UserLocalisedCampaigns>();
        bindings.Bind<LocalisedCampaignSystem>();
        bindings.Bind<CampaignSongsSystem>();
        bindings.Bind<BeatmapFilterSystem>();
        bindings.Bind<BeatmapPickerSystem>();
        bindings.Bind<DeluxeBeatmaps>();
        bindings.Bind<SongLegalStatusUtils>();
        bindings.Bind<SongRemovalSystem>();
    }
}
