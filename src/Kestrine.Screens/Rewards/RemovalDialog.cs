namespace Kestrine.Screens.Rewards;

/// <summary>
/// Something of the player's had to go, or came back. For what is gone they get something else, as soon as the dialog closes, however it
/// does.
/// </summary>
public sealed class RemovalDialog : UIDialog
{
    [Inject] readonly SongRemovalSystem songRemovalSystem = null!;

    [Authored] TamberText textLabel = null!;
    [Authored] UIButtonText getRewardButton = null!;

    [Inject]
    void Listen() => AddExits(getRewardButton);

    public static bool IsFor(TransactionStep step) =>
        step is SongRemovedTransactionStep or SongsDisabledTransactionStep or SongsReenabledTransactionStep
            or CosmeticRemovedTransactionStep;

    public void Setup(TransactionStep step)
    {
        var songs = step switch
        {
            SongRemovedTransactionStep { Beatmap: { } removed } => [removed],
            SongsDisabledTransactionStep disabled => disabled.Beatmaps,
            SongsReenabledTransactionStep back => back.Beatmaps,
            _ => [],
        };
        var names = string.Join(
            "\n", songs.Select(static beatmap => beatmap.Song?.SongTitleLoc).OfType<Translation>().Select(Lang.Tran).Distinct());
        // All that there is for songs that come back. Where it is worth nothing, nothing is promised.
        var freePlay = step is SongsDisabledTransactionStep { BeatmapIds.Count: var count }
            ? songRemovalSystem.GetUnlimitedPlayTimeSpanForDisabledSongsCount(count) : default;
        textLabel.SetLoc(TamberLang.GetTranslator(step switch
        {
            SongsReenabledTransactionStep => "removal-songs-back",
            CosmeticRemovedTransactionStep { CosmeticType: CosmeticType.Emoji } => "removal-emote",
            CosmeticRemovedTransactionStep { CosmeticType: CosmeticType.CallingCard } => "removal-banner",
            CosmeticRemovedTransactionStep { CosmeticType: CosmeticType.ProfileIcon } => "removal-picture",
            CosmeticRemovedTransactionStep => "removal-track",
            SongsDisabledTransactionStep when freePlay > TimeSpan.Zero => "removal-songs-disabled-pass",
            SongsDisabledTransactionStep => "removal-songs-disabled",
            // It may be gone with its name.
            _ => names.Length > 0 ? "removal-song" : "removal-song-unknown",
        }).Bind("songs", names).Bind("time", freePlay));
        getRewardButton.SetLoc(step is SongRemovedTransactionStep or CosmeticRemovedTransactionStep ? "removal-claim" : "ok");
    }

    /// <summary>Null when there is nothing to claim. The rules give it once, and mark the step seen.</summary>
    public static MorvicCmdAudit? CreateClaim(TransactionStep step) => step switch
    {
        SongRemovedTransactionStep removed =>
            new ClaimSongRemovalReward_MorvicAudit(removed.StepTO!.Root) { forBeatmapRemovedId = removed.BeatmapId },
        SongsDisabledTransactionStep disabled =>
            new ClaimSongsDisabledReward_MorvicAudit(disabled.StepTO!.Root) { disabledBeatmapIds = disabled.BeatmapIds },
        CosmeticRemovedTransactionStep cosmetic =>
            new ClaimCosmeticRemovalReward_MorvicAudit(cosmetic.StepTO!.Root)
            {
                cosmeticId = cosmetic.CosmeticId, cosmeticType = cosmetic.CosmeticType,
            },
        _ => null,
    };
}
