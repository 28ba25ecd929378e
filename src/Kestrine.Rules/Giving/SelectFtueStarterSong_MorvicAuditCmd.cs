namespace Kestrine.Rules.Giving;

/// <summary>Stores the song that a new player would like to get first. The next box may contain it.</summary>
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
