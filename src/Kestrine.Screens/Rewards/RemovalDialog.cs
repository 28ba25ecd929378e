using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Rewards;

/// <summary>
/// Something of the player's had to go, or came back. For what is gone they get something else, as soon as the dialog closes, however it
/// does.
/// </summary>
public sealed class RemovalDialog : UIDialog
{
    [Inject] readonly SongRemovalSystem songRemovalSystem = null!;
    [Inject] readonly GachaBoxSystem gachaBoxSystem = null!;

    [Authored] TamberText textLabel = null!;
    [Authored] UIButtonText getRewardButton = null!;
    [Authored] SongInfoElement songListItemPrefab = null!;

    readonly List<SongInfoElement> entries = [];

    [Inject]
    void Listen()
    {
        songListItemPrefab.Object.Active = false;
        AddExits(getRewardButton);
    }

    public static bool IsFor(TransactionStep step) =>
        step is SongRemovedTransactionStep or SongsDisabledTransactionStep or SongsReenabledTransactionStep
            or CosmeticRemovedTransactionStep;

    /// <summary>The configuration may have a dialog of its own for it.</summary>
    public static VantorAsset? FindOwn(TransactionStep step, UIConfigScreens templates) => step switch
    {
        SongsDisabledTransactionStep => templates.SongsDisabledDialog,
        SongsReenabledTransactionStep => templates.SongsEnabledDialog,
        CosmeticRemovedTransactionStep => templates.CosmeticRemovalDialog,
        _ => null,
    };

    public void Setup(TransactionStep step)
    {
        if (step is SongRemovedTransactionStep song)
            Logger.InfoCh("SongRemoval", "Showing SongRemovedDialog - songInfoAvailable:", song.Beatmap != null,
                ", hasSongReward:", gachaBoxSystem.IsGachaBoxRewardValid(gameConfig!.Config.SongRemovalGachaBoxReward));
        var songs = step switch
        {
            SongRemovedTransactionStep { Beatmap: { } removed } => [removed],
            SongsDisabledTransactionStep disabled => disabled.Beatmaps,
            SongsReenabledTransactionStep back => back.Beatmaps,
            _ => [],
        };
        ShowSongs([.. songs.DistinctBy(static beatmap => beatmap.Song)]);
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
            _ => entries.Count > 0 ? "removal-song" : "removal-song-unknown",
        }).Bind("time", freePlay));
        getRewardButton.SetLoc(step is SongRemovedTransactionStep or CosmeticRemovedTransactionStep ? "removal-claim" : "ok");
    }

    void ShowSongs(List<BeatmapTemplate> songs)
    {
        foreach (var entry in entries) entry.Object.Destroy();
        entries.Clear();
        foreach (var song in songs)
        {
            var entry = vantorFactory.InstantiateFromPrefab(songListItemPrefab, songListItemPrefab.Object.Parent)!;
            entry.Object.Active = true;
            entry.Setup(song);
            entries.Add(entry);
        }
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
