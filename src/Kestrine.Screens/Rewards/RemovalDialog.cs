using System.Collections;
using Kestrine.Game.Commands;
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
    [Inject] readonly CosmeticRewardsSystem cosmeticRewardsSystem = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly CurrencyCollector currencyCollector = null!;
    [Inject] readonly TransactionStepRewarderHelper rewardHelper = null!;

    [Authored] TamberText? textLabel = null;
    [Authored] UIButton getRewardButton = null!;
    /// <summary>A dialog for things to wear needs none.</summary>
    [Authored] SongInfoElement? songListItemPrefab = null;
    /// <summary>Where the rows go, if not beside their template.</summary>
    [Authored] SceneObject? songListParent = null;
    /// <summary>For a template that names the one song that has gone without a row.</summary>
    [Authored] TamberText? songRemovalInfoTitle = null, songRemovalInfoArtists = null;
    /// <summary>With "UnlimitedPlayDuration".</summary>
    [Authored] string unlimitedPlayRewardLoc = "songdisableddialog-unlimitedplay";
    /// <summary>What has gone, and what there is for it: <see cref="ShowState"/>.</summary>
    [Authored] FlowMultiToggle? state = null;
    /// <summary>Currencies fly from here. Without it they are shown after the dialog, with all else.</summary>
    [Authored] UIRect? currencyStartTransform = null;
    /// <summary>Seconds from then until it begins to leave.</summary>
    [Authored] float currencyCloseDelay = 1;
    /// <summary>Before it goes, also when there is nothing to claim.</summary>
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

    /// <summary>The configuration may have a dialog of its own for it.</summary>
    public static VantorAsset? FindOwn(TransactionStep step, UIConfigScreens templates) => step switch
    {
        SongsDisabledTransactionStep => templates.SongsDisabledDialog,
        SongsReenabledTransactionStep => templates.SongsEnabledDialog,
        CosmeticRemovedTransactionStep => templates.CosmeticRemovalDialog,
        _ => null,
    };

    /// <param name="onClaimed">Gets what the player was given for it.</param>
    public void Setup(TransactionStep step, Action<Transaction>? onClaimed = null)
    {
        (claim, this.onClaimed) = (CreateClaim(step), onClaimed);
        if (step is SongRemovedTransactionStep song)
            Logger.InfoCh("SongRemoval", "Showing SongRemovedDialog - songInfoAvailable:", song.Beatmap != null,
                ", hasSongReward:", HasSongReward);
        var gone = (step as SongRemovedTransactionStep)?.Beatmap?.Song;
        UIUtils.TrySetLoc(songRemovalInfoTitle, gone?.SongTitleLoc);
        UIUtils.TrySetLoc(songRemovalInfoArtists, gone?.SongArtistLoc);
        if (state) ShowState(state, step);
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
        UIUtils.TrySetLoc(textLabel, TamberLang.GetTranslator(step switch
        {
            SongsReenabledTransactionStep => "removal-songs-back",
            CosmeticRemovedTransactionStep { CosmeticType: CosmeticType.Emoji } => "removal-emote",
            CosmeticRemovedTransactionStep { CosmeticType: CosmeticType.CallingCard } => "removal-banner",
            CosmeticRemovedTransactionStep { CosmeticType: CosmeticType.ProfileIcon } => "removal-picture",
            CosmeticRemovedTransactionStep => "removal-track",
            SongsDisabledTransactionStep when freePlay > TimeSpan.Zero => unlimitedPlayRewardLoc,
            SongsDisabledTransactionStep => "removal-songs-disabled",
            // It may be gone with its name.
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

    void ShowSongs(List<BeatmapTemplate> songs)
    {
        foreach (var entry in entries) entry.Object.Destroy();
        entries.Clear();
        if (!songListItemPrefab) return;
        var list = songListParent ? songListParent : songListItemPrefab.Object.Parent;
        foreach (var song in songs)
        {
            var entry = vantorFactory.InstantiateFromPrefab(songListItemPrefab, list)!;
            entry.Object.Active = true;
            entry.Setup(song);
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

    /// <summary>Null when there is nothing to claim. The rules give it once, and mark the step seen.</summary>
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
