namespace Kestrine.Rules.Giving;

/// <summary>A new player picks the song that they would like first. The next box may hold it.</summary>
sealed class SelectFtueStarterSong_MorvicAuditCmd(
    UserBeatmaps userBeatmaps, GachaBoxSystem gachaBoxSystem, UserCampaignGachaBoxSlots userCampaignGachaBoxSlots)
    : AuditCommand<SelectFtueStarterSong_MorvicAudit>
{
    public override MorvicResult Execute(SelectFtueStarterSong_MorvicAudit audit)
    {
        if (audit.Beatmap == null) return MorvicResult.CreateFail(ErrorCodes.NullObject, "audit.Beatmap is null.");
        userBeatmaps.Data.selectedFtueBeatmap = audit.Beatmap;
        gachaBoxSystem.Cmd_RefreshNextGachaBox();
        userCampaignGachaBoxSlots.Cmd_RefreshNextGachaBox();
        return MorvicResult.SuccessfulResult;
    }
}
