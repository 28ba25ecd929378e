using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Rewards;

/// <summary>
/// Tells the player that something they had was removed, or has come back. If it was removed, they get a replacement as soon as the dialog
/// closes, no matter how they close it.
/// </summary>
public sealed class RemovalDialog : UIDialog
{
    [Inject] readonly SongRemovalSystem songRemovalSystem = null!;
    [Inject] readonly GachaBoxSystem gachaBoxSystem = null!;
    [Inject] readonly CosmeticRewardsSystem cosmeticRewardsSystem = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly CurrencyCollector currencyCollector = null!;
    [Inject] readonly TransactionStepRewarderHelper rewardHelper = null!;

    [Authored] TamberText? textLabel = null;
    [Authored] UIButton getRewardButton = null!;
    /// <summary>The template for a song's row. Null in dialogs for cosmetics.</summary>
    [Authored] SongInfoElement? songListItemPrefab = null;
    /// <summary>The parent of the songs' rows. If null, the parent of their template is used.</summary>
    [Authored] SceneObject? songListParent = null;
    /// <summary>Labels for the removed song, in templates that don't list songs in rows.</summary>
    [Authored] TamberText? songRemovalInfoTitle = null, songRemovalInfoArtists = null;
    /// <summary>Id of a text with the placeholder "UnlimitedPlayDuration".</summary>
    [Authored] string unlimitedPlayRewardLoc = "songdisableddialog-unlimitedplay";
    /// <summary>Has states for what was removed, and for what the player gets instead: see <see cref="ShowState"/>.</summary>
    [Authored] FlowMultiToggle? state = null;
    /// <summary>The place from which currencies fly. If null, they are shown after the dialog, together with all other rewards.</summary>
    [Authored] UIRect? currencyStartTransform = null;
    /// <summary>Seconds between the start of the currencies' flight and the moment when the dialog begins to close.</summary>
    [Authored] float currencyCloseDelay = 1;
    /// <summary>Played before the dialog closes, even if there is nothing to claim.</summary>
    [Authored] FlowMotion? animationBeforeClaiming = null;

    readonly List<SongInfoElement> entries = [];
    MorvicCmdAudit? claim;
    Action<Transaction>? onClaimed;

    [Inject]
    void Listen()
    {
        GameObjectUtils.SetActiveIfExists(songListItemPrefab, false);
        AddExits(getRewardButton);
    }

    public static bool IsFor(TransactionStep step) =>
        step is SongRemovedTransactionStep or SongsDisabledTransactionStep or SongsReenabledTransactionStep
            or CosmeticRemovedTransactionStep;

    /// <summary>Returns the dialog that the configuration defines for this kind of step. Null if there is none.</summary>
    public static VantorAsset? FindOwn(TransactionStep step, UIConfigScreens templates) => step switch
    {
        SongsDisabledTransactionStep => templates.SongsDisabledDialog,
        SongsReenabledTransactionStep => templates.SongsEnabledDialog,
        CosmeticRemovedTransactionStep => templates.CosmeticRemovalDialog,
        _ => null,
    };

    /// <param name="onClaimed">Called with the transaction that gives the replacement.</param>
    public void Setup(TransactionStep step, Action<Transaction>? onClaimed = null)
    {
        claim = CreateClaim(step);
        this.onClaimed = onClaimed;
        if (step is SongRemovedTransactionStep song)
            Logger.InfoCh("SongRemoval", "Showing SongRemovedDialog - songInfoAvailable:", song.Beatmap != null,
                ", hasSongReward:", HasSongReward);

        var gone = (step as SongRemovedTransactionStep)?.Beatmap?.Song;
        UIUtils.TrySetLoc(songRemovalInfoTitle, gone?.SongTitleLoc);
        UIUtils.TrySetLoc(songRemovalInfoArtists, gone?.SongArtistLoc);
        if (state) ShowState(state, step);

        var beatmaps = step switch
        {
            SongRemovedTransactionStep { Beatmap: { } removed } => [removed],
            SongsDisabledTransactionStep disabled => disabled.Beatmaps,
            SongsReenabledTransactionStep back => back.Beatmaps,
            _ => [],
        };
        ShowSongs([.. beatmaps.DistinctBy(static beatmap => beatmap.Song)]);

        // The player gets free play time only for songs that will come back. If the time is zero, the text doesn't mention it.
        var freePlay = step is SongsDisabledTransactionStep { BeatmapIds.Count: var count }
            ? songRemovalSystem.GetUnlimitedPlayTimeSpanForDisabledSongsCount(count) : default;
        UIUtils.TrySetLoc(textLabel, TamberLang.GetTranslator(step switch
        {
            SongsReenabledTransactionStep => "removal-songs-back",
            CosmeticRemovedTransactionStep { CosmeticType: CosmeticType.Emoji } => "removal-emote",
            CosmeticRemovedTransactionStep { CosmeticType: CosmeticType.CallingCard } => "removal-banner",
            CosmeticRemovedTransactionStep { CosmeticType: CosmeticType.ProfileIcon } => "removal-picture",
            CosmeticRemovedTransactionStep => "removal-track",
            SongsDisabledTransactionStep when freePlay > TimeSpan.Zero => unlimitedPlayRewardLoc,
            SongsDisabledTransactionStep => "removal-songs-disabled",
            // The song's name may have been removed, too.
            _ => gone != null ? "removal-song" : "removal-song-unknown",
        }).Bind("UnlimitedPlayDuration", freePlay));

        if (getRewardButton is UIButtonText labelled)
            labelled.SetLoc(step is SongRemovedTransactionStep or CosmeticRemovedTransactionStep ? "removal-claim" : "ok");
    }

    bool HasSongReward => gachaBoxSystem.IsGachaBoxRewardValid(gameConfig!.Config.SongRemovalGachaBoxReward);

    bool HasBoxFor(CosmeticRemovedTransactionStep step) =>
        cosmeticRewardsSystem.CreateReplacementBox(step.CosmeticType) is { } box && cosmeticRewardsSystem.HasContentToBeRewarded(box);

    void ShowState(FlowMultiToggle toggle, TransactionStep step)
    {
        var kind = (step as CosmeticRemovedTransactionStep)?.CosmeticType switch
        {
            CosmeticType.Emoji => "emoji",
            CosmeticType.CallingCard => "callingCard",
            CosmeticType.ProfileIcon => "profileIcon",
            CosmeticType.TrackSkin => "trackSkin",
            _ => null,
        };

        List<string> on = [];
        if (step is SongRemovedTransactionStep { Beatmap: not null }) on.Add("songInfoAvailable");
        if (step is SongRemovedTransactionStep && HasSongReward) on.Add("songRewardAvailable");
        if (step is CosmeticRemovedTransactionStep removed)
            on.AddRange(kind + "Removed", HasBoxFor(removed) ? kind + "CosmeticBoxRewardAvailable" : "noCosmeticBoxRewardAvailable");

        toggle.Setup();
        foreach (var entry in toggle.States) entry.IsOn = on.Contains(entry.Name);
    }

    void ShowSongs(List<BeatmapTemplate> beatmaps)
    {
        foreach (var entry in entries) entry.Object.Destroy();
        entries.Clear();
        if (!songListItemPrefab) return;
        var list = songListParent ? songListParent : songListItemPrefab.Object.Parent;
        foreach (var beatmap in beatmaps)
        {
            var entry = vantorFactory.InstantiateFromPrefab(songListItemPrefab, list)!;
            entry.Object.Active = true;
            entry.Setup(beatmap);
            entries.Add(entry);
        }
    }

    protected override IEnumerator TransitionOut()
    {
        if (claim != null && morvicClient.ExecuteAndCaptureEvent<Transaction>(claim).Value is { } given)
        {
            onClaimed?.Invoke(given);
            if (currencyStartTransform) yield return SendCurrencies([.. given.FindUnseenStepsOfType<CurrencyTransactionStep>()]);
        }
        if (animationBeforeClaiming) yield return animationBeforeClaiming.PlayCoroutine(SequenceEventActions.PlayFromStart);
        yield return currencyCollector.WaitUntilLanded();
        yield return base.TransitionOut();
    }

    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        if (animationBeforeClaiming) animationBeforeClaiming.RestoreToOriginalState();
    }

    IEnumerator SendCurrencies(List<CurrencyTransactionStep> gains)
    {
        yield return currencyCollector.CollectCurrencies(currencyStartTransform, gains);
        rewardHelper.SendTransactionStepsSeenAudit(gains);
        if (gains.Count > 0) yield return new WaitSeconds(currencyCloseDelay);
    }

    /// <summary>
    /// Returns the command that claims a replacement. Null if there is none. The rules give each replacement only once, and mark the step
    /// as seen.
    /// </summary>
    static MorvicCmdAudit? CreateClaim(TransactionStep step) => step switch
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
