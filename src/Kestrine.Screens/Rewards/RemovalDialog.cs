namespace Kestrine.Screens.Rewards;

/// <summary>
/// Something of the player's had to go, or came back. For what is gone they get something else, as soon as the dialog closes, however it
/// does.
/// </summary>
public sealed class RemovalDialog : UIDialog
{
    [Authored] TamberText textLabel = null!;
    [Authored] UIButtonText getRewardButton = null!;

    [Inject]
    void Listen() => getRewardButton.AddListener(() =>
    {
        if (CanClose()) Close();
    });

    public static bool IsFor(TransactionStep step) =>
        step is SongRemovedTransactionStep or SongsDisabledTransactionStep or SongsReenabledTransactionStep or CosmeticRemovedTransactionStep;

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
        textLabel.SetLoc(TamberLang.GetTranslator(step switch
        {
            SongsReenabledTransactionStep => "removal-songs-back",
            CosmeticRemovedTransactionStep => "removal-cosmetic",
            SongsDisabledTransactionStep => "removal-songs-disabled",
            // It may be gone with its name.
            _ => names.Length > 0 ? "removal-song" : "removal-song-unknown",
        }).Bind("songs", names));
        getRewardButton.SetLoc(step.StillOwes ? "removal-claim" : "ok");
    }

    /// <summary>Null when there is nothing to claim. The rules give it once, and mark the step seen.</summary>
    public static MorvicCmdAudit? CreateClaim(TransactionStep step) => step switch
    {
        SongRemovedTransactionStep removed =>
            new ClaimSongRemovalReward_MorvicAudit(removed.StepTO!.Root) { forBeatmapRemovedId = removed.BeatmapId },
        SongsDisabledTransactionStep disabled =>
            new ClaimSongsDisabledReward_MorvicAudit(disabled.StepTO!.Root) { disabledBeatmapIds = disabled.BeatmapIds },
        CosmeticRemovedTransactionStep cosmetic =>
            new ClaimCosmeticRemovalReward_MorvicAudit(cosmetic.StepTO!.Root) { cosmeticId = cosmetic.CosmeticId, cosmeticType = cosmetic.CosmeticType },
        _ => null,
    };
}
